import type { Collections } from "@/core/data/documents/collections";
import type { Canal, ModeEncaissement } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import type { Paiement, Reglement } from "@/core/data/documents/ventes";
import { grouper, sommeDe, sommeMontants, sommesPar } from "@/core/data/listes";
import { jourIso } from "@/core/settings/jours";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { canalPaiement, montantFrais } from "@/domain/payments/canaux";
import { MODES_ENCAISSEMENT } from "@/domain/payments/modesPaiement";
import { ecartLigneCloture } from "./clotureJournee";
import { estRemiseAuCoffre } from "./especesHorsTiroirs";

export type CompteSuivi = "momo" | "banque";

export interface SoldeCompte {
  compte: CompteSuivi;
  /** Starting balance, when one is set: only what happened since its day counts. */
  depart?: { montant: number; le: Jour };
  solde: number;
  detail: {
    ventes: number;
    ardoises: number;
    depots: number;
    remboursements: number;
    fournisseurs: number;
    frais: number;
    /** Outside of the tills: what came in less what left. */
    mouvements: number;
    /** Found when days were closed. */
    ecarts: number;
  };
}

const COMPTES: Readonly<
  Record<
    CompteSuivi,
    {
      modes: readonly string[];
      frais: "momo" | "carte";
      fournisseurs: readonly string[];
      canaux: readonly string[];
    }
  >
> = {
  momo: { modes: ["momo"], frais: "momo", fournisseurs: ["momo"], canaux: ["mtn", "orange", "momo"] },
  banque: {
    modes: ["carte", "virement", "cheque"],
    frais: "carte",
    fournisseurs: ["banque", "cheque"],
    canaux: ["banque", "carte", "virement", "cheque"],
  },
};

type JourDe = (instant: string) => Jour;

/** What an operator or the bank keeps of the takings of a day. */
export interface FraisJournee {
  jour: Jour;
  canal: Canal;
  montant: number;
}

/** Rounded by day and operator, as they take it. `depuis`: the first day that counts. */
export function fraisEncaissements(
  compte: CompteSuivi,
  { paiements, reglements }: Collections,
  tresorerie: ReglagesTresorerie,
  { jourDe, depuis = "" }: { jourDe: JourDe; depuis?: string },
): FraisJournee[] {
  const mode = COMPTES[compte].frais;
  const taux = tresorerie.frais?.[mode];
  if (!taux) return [];
  const moyens = moyensPaiement(tresorerie);
  const recus = [...paiements, ...reglements].filter((recu) => recu.mode === mode);
  return [...grouper(recus, ({ creeLe }) => jourDe(creeLe))].flatMap(([jour, duJour]) =>
    jour < depuis
      ? []
      : Array.from(
          sommesPar(
            duJour,
            (recu) => canalPaiement(recu, moyens) ?? mode,
            ({ montant }) => montant,
          ),
          ([canal, montant]) => ({ jour, canal, montant: montantFrais(montant, taux) }),
        ),
  );
}

/**
 * Without a starting balance, what happened before the day `premier` is left out: a device that keeps some days would
 * count payments to suppliers, which it has for ever, against sales that it has no more.
 */
export function soldeCompte(
  compte: CompteSuivi,
  donnees: Collections,
  tresorerie: ReglagesTresorerie = {},
  { jourDe = (instant) => jourIso(Date.parse(instant)), premier }: { jourDe?: JourDe; premier?: string } = {},
): SoldeCompte {
  const depart = tresorerie.soldes?.[compte];
  const depuis = depart?.le ?? premier ?? "";
  const { modes, fournisseurs: modesFournisseurs, canaux } = COMPTES[compte];
  const total = <D extends { creeLe: string; montant: number }>(
    documents: readonly D[],
    garder: (document: D) => boolean,
  ) => sommeMontants(documents.filter((document) => garder(document) && jourDe(document.creeLe) >= depuis));
  const duCompte = ({ mode }: { mode: string }) => modes.includes(mode);
  const passe = (canal: string | undefined, montant: number) =>
    canal && canaux.includes(canal) ? montant : 0;

  const detail = {
    ventes: total(donnees.paiements, duCompte),
    ardoises: total(donnees.reglements, duCompte),
    depots:
      compte === "banque"
        ? total(donnees.mouvementsCaisse, (un) => un.nature === "depot" && !estRemiseAuCoffre(un))
        : 0,
    remboursements: total(donnees.retours, duCompte),
    fournisseurs: total(donnees.reglementsFournisseurs, ({ mode }) => modesFournisseurs.includes(mode)),
    frais: sommeMontants(fraisEncaissements(compte, donnees, tresorerie, { jourDe, depuis })),
    mouvements: sommeDe(donnees.mouvementsTresorerie, ({ jour, de, vers, montant }) =>
      jour >= depuis ? passe(vers, montant) - passe(de, montant) : 0,
    ),
    ecarts: sommeDe(donnees.cloturesJournee, (cloture) =>
      cloture.jour >= depuis
        ? sommeDe(cloture.canaux, (ligne) => passe(ligne.canal, ecartLigneCloture(ligne, tresorerie.frais)))
        : 0,
    ),
  };
  const entrees = detail.ventes + detail.ardoises + detail.depots;
  const sorties = detail.remboursements + detail.fournisseurs;
  const { frais, mouvements, ecarts } = detail;
  return {
    compte,
    ...(depart && { depart }),
    solde: (depart?.montant ?? 0) + entrees - sorties - frais + mouvements + ecarts,
    detail,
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
