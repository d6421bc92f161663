import type { Collections } from "@/core/data/documents/collections";
import type { ModeEncaissement, ModePaiement } from "@/core/data/documents/commun";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import type { Paiement, Reglement } from "@/core/data/documents/ventes";
import { sommeMontants } from "@/core/data/listes";
import { montantFrais } from "@/domain/payments/canaux";
import { MODES_ENCAISSEMENT } from "@/domain/payments/modesPaiement";

export type CompteSuivi = "momo" | "banque";

export interface SoldeCompte {
  compte: CompteSuivi;
  /** Starting balance, when one is set: only what happened since its day counts. */
  depart?: { montant: number; le: string };
  entrees: number;
  sorties: number;
  frais: number;
  solde: number;
  detail: {
    ventes: number;
    ardoises: number;
    remboursements: number;
    depots: number;
    fournisseurs: number;
    frais: number;
  };
}

const COMPTES: Readonly<
  Record<
    CompteSuivi,
    { modes: readonly ModePaiement[]; frais: "momo" | "carte"; fournisseurs: readonly string[] }
  >
> = {
  momo: { modes: ["momo"], frais: "momo", fournisseurs: ["momo"] },
  banque: { modes: ["carte", "virement", "cheque"], frais: "carte", fournisseurs: ["banque", "cheque"] },
};

/**
 * Without a starting balance, what happened before the day `premier` is left out: a device that keeps some days would
 * count payments to suppliers, which it has for ever, against sales that it has no more.
 */
export function soldeCompte(
  compte: CompteSuivi,
  donnees: Collections,
  tresorerie: ReglagesTresorerie = {},
  jourDe: (instant: string) => string = (instant) => instant.slice(0, 10),
  premier?: string,
): SoldeCompte {
  const depart = tresorerie.soldes?.[compte];
  const depuis = depart?.le ?? premier;
  const { modes, frais: modeFrais, fournisseurs: modesFournisseurs } = COMPTES[compte];
  const compter = <D extends { creeLe: string }>(documents: readonly D[], garder: (document: D) => boolean) =>
    documents.filter((document) => garder(document) && (!depuis || jourDe(document.creeLe) >= depuis));
  const duCompte = ({ mode }: { mode: string }) => modes.includes(mode as ModePaiement);

  const paiements = compter(donnees.paiements, duCompte);
  const reglements = compter(donnees.reglements, duCompte);
  const ventes = sommeMontants(paiements);
  const ardoises = sommeMontants(reglements);
  const remboursements = sommeMontants(compter(donnees.retours, duCompte));
  const depots =
    compte === "banque"
      ? sommeMontants(
          compter(donnees.mouvementsCaisse, ({ sens, nature }) => sens === "sortie" && nature === "depot"),
        )
      : 0;
  const fournisseurs = sommeMontants(
    compter(donnees.reglementsFournisseurs, ({ mode }) => modesFournisseurs.includes(mode)),
  );
  const taxes = [...paiements, ...reglements].filter(({ mode }) => mode === modeFrais);
  const frais = montantFrais(sommeMontants(taxes), tresorerie.frais?.[modeFrais]);

  const entrees = ventes + ardoises + depots;
  const sorties = remboursements + fournisseurs;
  return {
    compte,
    ...(depart && { depart }),
    entrees,
    sorties,
    frais,
    solde: (depart?.montant ?? 0) + entrees - sorties - frais,
    detail: { ventes, ardoises, remboursements, depots, fournisseurs, frais },
  };
}

export interface TotalMode {
  mode: ModeEncaissement;
  brut: number;
  frais: number;
  net: number;
}

/** Takings of a period per mode, refunds not deducted. */
export function totauxParMode(
  paiements: readonly Paiement[],
  reglements: readonly Reglement[],
  { frais: taux = {} }: ReglagesTresorerie = {},
): TotalMode[] {
  return MODES_ENCAISSEMENT.map((mode) => {
    const brut = sommeMontants([...paiements, ...reglements].filter((recu) => recu.mode === mode));
    const frais = mode === "momo" || mode === "carte" ? montantFrais(brut, taux[mode]) : 0;
    return { mode, brut, frais, net: brut - frais };
  }).filter(({ mode, brut }) => (mode !== "virement" && mode !== "cheque") || brut > 0);
}
