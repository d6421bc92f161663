/*
 * Holds the list of accounting tabs and hands over those that `ongletsVisibles` keeps for a given
 * context. An entry joins a translated label to a dynamic import, so the code of a tab is fetched
 * when its `charger` is called. The context serves twice: `si` reads `voit` to decide on a tab,
 * and `compte` reads `points` to put a number on one.
 */
import { traduire } from "@/core/i18n/traduire";
import { type OngletEcran, ongletsVisibles } from "@/ui/blocks/ongletsEcran";
import type { Comptes } from "./comptes";
import type { ProprietesOnglet } from "./proprietesOnglet";

interface ContexteOnglets {
  /** The books may be seen: who only closes days has that tab alone. */
  voit: boolean;
  points: Comptes["points"];
}

interface OngletComptable extends OngletEcran<ContexteOnglets, ProprietesOnglet> {
  /** It reads what happens now, not the books of a moment. */
  direct?: true;
  /** It has days of its own. */
  sansPeriode?: true;
}

/**
 * Shared condition of the tabs that show the books. The closing of days goes without it, which
 * leaves that tab to those for whom `voit` is false.
 */
const voitLivre = ({ voit }: ContexteOnglets) => voit;

const ONGLETS: readonly OngletComptable[] = [
  {
    id: "synthese",
    libelle: traduire("Synthèse"),
    si: voitLivre,
    charger: () => import("./overview/OngletSynthese").then((m) => m.OngletSynthese),
  },
  {
    id: "flux",
    libelle: traduire("Entrées et dépenses"),
    si: voitLivre,
    direct: true,
    charger: () => import("./flow/OngletFlux").then((m) => m.OngletFlux),
  },
  {
    id: "journees",
    libelle: traduire("Clôture des journées"),
    direct: true,
    sansPeriode: true,
    charger: () => import("./closing/OngletCloturesJournees").then((m) => m.OngletCloturesJournees),
  },
  {
    id: "resultat",
    libelle: traduire("Compte de résultat"),
    si: voitLivre,
    charger: () => import("./statements/OngletResultat").then((m) => m.OngletResultat),
  },
  {
    id: "bilan",
    libelle: traduire("Bilan"),
    si: voitLivre,
    charger: () => import("./statements/OngletBilan").then((m) => m.OngletBilan),
  },
  {
    id: "balance",
    libelle: traduire("Balance et grand livre"),
    si: voitLivre,
    charger: () => import("./ledger/OngletBalance").then((m) => m.OngletBalance),
  },
  {
    id: "ecritures",
    libelle: traduire("Écritures"),
    si: voitLivre,
    charger: () => import("./entries/OngletEcritures").then((m) => m.OngletEcritures),
  },
  {
    id: "verifier",
    libelle: traduire("À vérifier"),
    si: voitLivre,
    // Points of another tone are left out, and `||` turns a count of zero into undefined: two
    // alerts and one info give 2, one info alone gives undefined.
    compte: ({ points }) => points.filter(({ ton }) => ton === "alerte").length || undefined,
    charger: () => import("./checks/OngletVerifications").then((m) => m.OngletVerifications),
  },
];

export const ongletsComptabilite = (contexte: ContexteOnglets) => ongletsVisibles(ONGLETS, contexte);
