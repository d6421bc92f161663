/*
 * Lists the tabs of the stays screen, in array order, each with an id, a translated label and a
 * loader that fetches its component by dynamic import when called.
 */
import { traduire } from "@/core/i18n/traduire";
import { type OngletEcran, ongletsVisibles } from "@/ui/blocks/ongletsEcran";
import type { ProprietesOnglet } from "./proprietesOnglet";

const ONGLETS: readonly OngletEcran<object, ProprietesOnglet>[] = [
  {
    id: "jour",
    libelle: traduire("Aujourd’hui"),
    charger: () => import("./OngletJour").then((m) => m.OngletJour),
  },
  {
    id: "planning",
    libelle: traduire("Planning¦hébergement"),
    charger: () => import("./PlanningChambres").then((m) => m.PlanningChambres),
  },
  {
    id: "registre",
    libelle: traduire("Registre"),
    charger: () => import("./RegistreVoyageurs").then((m) => m.RegistreVoyageurs),
  },
  {
    id: "rapport",
    libelle: traduire("Rapport"),
    charger: () => import("./RapportHebergement").then((m) => m.RapportHebergement),
  },
];

/**
 * Worked out once, when the module loads. No tab in the list sets a condition, so an empty object
 * is enough as context.
 */
export const ongletsChambres = ongletsVisibles(ONGLETS, {});
