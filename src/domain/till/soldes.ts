import type { Collections } from "@/core/data/documents/collections";
import type { ModeEncaissement } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import { memoriserListes, sommeDe, sommeMontants } from "@/core/data/listes";
import { creerJourDe, type Journees } from "@/core/settings/fuseaux";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { fraisRecus } from "@/domain/payments/canaux";
import { MODES_ENCAISSEMENT } from "@/domain/payments/modesPaiement";
import { type CompteSuivi, compteSuivi, debutSuivi, FAITS_ARGENT } from "./faitsArgent";
import { reglementsRecus, ventesPayees } from "./passagesArgent";

/** What moves a balance, in the order in which it is told. */
const NATURES = [
  "ventes",
  "reglements",
  "especes",
  "remboursements",
  "fournisseurs",
  "frais",
  "tresorerie",
  "ecartsJournees",
] as const;
export type NatureSolde = (typeof NATURES)[number];

export interface SoldeCompte {
  /** Starting balance, when one is set: only what happened since its day counts. */
  depart?: { montant: number; le: Jour };
  solde: number;
  /** Below 0 for what left. */
  detail: ReadonlyMap<NatureSolde, number>;
}

/** What Mobile Money and the bank hold. `premier`: the first day that this device keeps. */
export const soldesComptes = memoriserListes(
  (
    donnees,
    reglages: Pick<Reglages, "tresorerie"> & Journees,
    premier: string | undefined,
  ): Record<CompteSuivi, SoldeCompte> => {
    const { tresorerie, fuseau } = reglages;
    const contexte = { tresorerie, fuseau, premier, jourDe: creerJourDe(reglages) };
    const details = { momo: new Map<NatureSolde, number>(), banque: new Map<NatureSolde, number>() };
    for (const nature of NATURES)
      for (const { compte, jour, montant } of FAITS_ARGENT[nature](donnees, contexte)) {
        const suivi = compteSuivi(compte);
        if (!suivi || jour < debutSuivi(suivi, contexte)) continue;
        details[suivi].set(nature, (details[suivi].get(nature) ?? 0) + montant);
      }
    const solder = (compte: CompteSuivi): SoldeCompte => {
      const depart = tresorerie.soldes?.[compte];
      const detail = details[compte];
      const passe = sommeDe([...detail.values()], (montant) => montant);
      return { ...(depart && { depart }), solde: (depart?.montant ?? 0) + passe, detail };
    };
    return { momo: solder("momo"), banque: solder("banque") };
  },
);

/** The treasury settings, where these starting balances tell what the accounts hold now, with what they held when their day opened. */
export function soldesAOuverture(
  donnees: Collections,
  reglages: Parameters<typeof soldesComptes>[1],
  comptes: readonly CompteSuivi[],
): ReglagesTresorerie {
  const { tresorerie } = reglages;
  const soldes = { ...tresorerie.soldes };
  const calcules = soldesComptes(donnees, reglages, undefined);
  for (const compte of comptes) {
    const { depart, solde } = calcules[compte];
    if (depart) soldes[compte] = { ...depart, montant: depart.montant - (solde - depart.montant) };
  }
  return { ...tresorerie, soldes };
}

export interface TotalMode {
  mode: ModeEncaissement;
  brut: number;
  frais: number;
  net: number;
}

/** Takings of a day per mode, refunds not deducted, under the fees of that day. */
export function totauxParMode(
  recus: Pick<Collections, "paiements" | "reglements">,
  tresorerie: ReglagesTresorerie = {},
): TotalMode[] {
  const moyens = moyensPaiement(tresorerie);
  const passages = [...ventesPayees(recus, moyens), ...reglementsRecus(recus, moyens)];
  return MODES_ENCAISSEMENT.map((mode) => {
    const siens = passages.filter(({ source }) => source.mode === mode);
    const brut = sommeMontants(siens);
    const frais = sommeDe(fraisRecus(siens, tresorerie.frais), ([, montant]) => montant);
    return { mode, brut, frais, net: brut - frais };
  }).filter(({ mode, brut }) => (mode !== "virement" && mode !== "cheque") || brut > 0);
}
