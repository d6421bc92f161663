/*
 * Declares the workshop tabs and picks the ones to show for the current data, sector and day.
 * Conditions and counts are functions of that context, so they are worked out anew on each call.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { formulesLavage } from "@/domain/workshop/tablesAtelier";
import { rappelsAFaire } from "@/domain/workshop/travailSaisi";
import { type OngletEcran, ongletsVisibles } from "@/ui/blocks/ongletsEcran";
import type { ProprietesOnglet } from "./proprietesOnglet";

interface ContexteOnglets {
  donnees: Collections;
  secteur: string;
  aujourdhui: Jour;
}

const ONGLETS: readonly OngletEcran<ContexteOnglets, ProprietesOnglet>[] = [
  {
    id: "atelier",
    libelle: traduire("Atelier"),
    // The import sits inside a function, so the tab's code is fetched only when this is called.
    charger: () => import("./TableauAtelier").then((m) => m.TableauAtelier),
  },
  {
    id: "lavage",
    libelle: traduire("Lavage"),
    // An establishment without any wash formula does not get this tab.
    si: ({ donnees }) => formulesLavage(donnees).length > 0,
    charger: () => import("./washes/OngletLavage").then((m) => m.OngletLavage),
  },
  {
    id: "rappels",
    libelle: traduire("Rappels¦entretien"),
    si: ({ secteur }) => secteur === "auto",
    // Zero becomes undefined, which means no count rather than a count of 0.
    compte: ({ donnees, aujourdhui }) => rappelsAFaire(donnees, aujourdhui).length || undefined,
    charger: () => import("./OngletRappels").then((m) => m.OngletRappels),
  },
  {
    id: "termines",
    libelle: traduire("Terminés"),
    charger: () => import("./OngletTermines").then((m) => m.OngletTermines),
  },
];

export const ongletsAtelier = (contexte: ContexteOnglets) => ongletsVisibles(ONGLETS, contexte);
