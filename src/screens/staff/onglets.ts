/*
 * Declares the tabs of the staff screen in a fixed list, then lets ongletsVisibles choose from it
 * with the headcount figures. Each tab carries its own loader and, for some, a function that draws
 * a count from those figures.
 */
import { traduire } from "@/core/i18n/traduire";
import { type OngletEcran, ongletsVisibles } from "@/ui/blocks/ongletsEcran";
import type { ProprietesOnglet } from "./proprietesOnglet";

/** People under contract today. */
interface Effectif {
  employes: number;
  presents: number;
  absents: number;
}

const ONGLETS: readonly OngletEcran<Effectif, ProprietesOnglet>[] = [
  {
    id: "synthese",
    libelle: traduire("Synthèse"),
    // The import sits inside a function, so a tab's code is requested only when its loader is
    // called.
    charger: () => import("./attendance/OngletSynthese").then((m) => m.OngletSynthese),
  },
  {
    id: "effectif",
    libelle: traduire("Effectif"),
    compte: ({ employes }) => employes,
    charger: () => import("./employee/OngletEffectif").then((m) => m.OngletEffectif),
  },
  {
    id: "presences",
    libelle: traduire("Présences"),
    // Zero becomes undefined, so that no count is given when nobody is present. The headcount tab
    // differs and returns its zero.
    compte: ({ presents }) => presents || undefined,
    charger: () => import("./attendance/OngletPresences").then((m) => m.OngletPresences),
  },
  {
    id: "planning",
    libelle: traduire("Planning"),
    charger: () => import("./planning/OngletPlanning").then((m) => m.OngletPlanning),
  },
  {
    id: "conges",
    libelle: traduire("Absences et retards"),
    compte: ({ absents }) => absents || undefined,
    charger: () => import("./attendance/OngletAbsences").then((m) => m.OngletAbsences),
  },
  {
    id: "paie",
    libelle: traduire("Paie"),
    charger: () => import("./payroll/OngletPaie").then((m) => m.OngletPaie),
  },
];

export const ongletsPersonnel = (effectif: Effectif) => ongletsVisibles(ONGLETS, effectif);
