/** Rows of the closing report: what it says of each document, with its texts. */

import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Canal } from "@/core/data/documents/commun";
import type { MotifPerte, Mouvement } from "@/core/data/documents/stock";
import type { Annulation, Ligne, Paiement, Reglement, Remise, Retour } from "@/core/data/documents/ventes";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { comparerTextes } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { type CanalMobile, canalOperateur, estCanalMobile } from "@/domain/payments/canaux";
import { coutLe, type EtatsStock } from "@/domain/stock/niveaux";
import type { Libelles } from "./libellesRapport";

/**
 * Turns stored payments, settlements, returns, discounts, cancellations, losses and cash movements
 * into flat rows, with ids replaced by texts through the functions of `Libelles`. Choosing which
 * documents belong in a list is mostly left to the caller, here `calculerRapportCloture`, which
 * also works out the payment channel first. `mouvementsMobiles` differs from the one-document
 * mappers in that it merges three lists and sorts the result. Loss rows carry no amount, so
 * `valeursAvaries` works it out separately from the stock states.
 */
export interface Fait {
  creeLe: string;
  montant: number;
}

/**
 * The channel is worked out before the document gets here. Null is accepted: such a receipt drops
 * out of the mobile list but can still appear as a settlement row.
 */
export type AvecCanal<D> = D & { canal: Canal | null };

export interface MouvementMobile extends Fait {
  canal: CanalMobile;
  nature: "vente" | "reglement" | "avance" | "remboursement";
  /** Table or client. */
  pour: string;
  /**
   * Neither the reference nor the telephone is filled in for a refund.
   */
  reference?: string;
  telephone?: string;
  caissier: string;
}

/**
 * The type predicate matters as much as the filter: after it `canal` can't be null, so totals can
 * be indexed by it without another check.
 */
const enMobile = <D extends { canal: Canal | null }>(recus: readonly D[]) =>
  recus.filter((recu): recu is D & { canal: CanalMobile } => estCanalMobile(recu.canal));

/** Refunds count below 0. */
export function mouvementsMobiles(
  paiements: readonly AvecCanal<Paiement>[],
  reglements: readonly AvecCanal<Reglement>[],
  retours: readonly Retour[],
  { table, client, personne }: Libelles,
): MouvementMobile[] {
  // The part that payments and settlements share. A receipt without `momo` details gets an
  // undefined telephone.
  const recu = (document: (Paiement | Reglement) & { canal: CanalMobile }) => {
    const { creeLe, canal, montant, reference, momo, caissierId } = document;
    return { creeLe, canal, montant, reference, telephone: momo?.telephone, caissier: personne(caissierId) };
  };
  // Payments and settlements are filtered by channel here, but returns are taken whole, so the
  // caller must pass mobile ones alone: a cash return would come out as a mobile refund. An
  // operator without a channel falls back to "momo". A return of 1000 becomes -1000, so that
  // adding up the rows gives the net amount.
  const mouvements: MouvementMobile[] = [
    ...enMobile(paiements).map(
      (paiement) => ({ ...recu(paiement), nature: "vente", pour: table(paiement.commandeId) }) as const,
    ),
    ...enMobile(reglements).map((reglement) => ({
      ...recu(reglement),
      nature: reglement.nature ? ("avance" as const) : ("reglement" as const),
      pour: client(reglement.clientId),
    })),
    ...retours.map(({ creeLe, operateur, montant, commandeId, parId }) => ({
      creeLe,
      canal: canalOperateur(operateur) ?? "momo",
      montant: -montant,
      nature: "remboursement" as const,
      pour: table(commandeId),
      caissier: personne(parId),
    })),
  ];
  // Sorting in place is harmless because the array was just built. The sort is stable: at the same
  // instant payments come before settlements, and settlements before refunds.
  return mouvements.sort((a, b) => comparerTextes(a.creeLe, b.creeLe));
}

export interface VenteSurCompte extends Fait {
  client: string;
  table: string;
  caissier: string;
}

/**
 * Serves both tab sales and prepaid ones; the caller separates them by payment mode before
 * mapping.
 */
export const venteSurCompte = (
  { creeLe, clientId, montant, commandeId, caissierId }: Paiement,
  { client, table, personne }: Libelles,
): VenteSurCompte => ({
  creeLe,
  client: client(clientId),
  montant,
  table: table(commandeId),
  caissier: personne(caissierId),
});

export interface ReglementRapport extends Fait {
  client: string;
  canal: Canal | null;
  caissier: string;
}

export const reglementRapport = (
  { creeLe, clientId, montant, canal, caissierId }: AvecCanal<Reglement>,
  { client, personne }: Libelles,
): ReglementRapport => ({
  creeLe,
  client: client(clientId),
  montant,
  canal,
  caissier: personne(caissierId),
});

/**
 * The keys define `NatureRemise`, so a new nature starts here and then needs a case in
 * `natureRemise`.
 */
export const LIBELLES_REDUCTIONS = {
  remise: traduire("Remise"),
  offert: traduire("Offert"),
  fidelite: traduire("Fidélité"),
  promotion: traduire("Promotion"),
} as const;

export type NatureRemise = keyof typeof LIBELLES_REDUCTIONS;

/**
 * Matched anywhere in the reason and in any case, so "Cadeau de la MAISON" counts as offered.
 * `casa` alone needs word boundaries, which keeps a word like "casamento" out. Don't add the `g`
 * flag: `test` would then remember its position from one call to the next.
 */
const MOTIF_OFFERT = /offert|maison|cadeau|gratuit|free|on the house|\bcasa\b|ofert|invita|regal|gr[aá]tis/i;

/**
 * The order of the checks is the rule: a lot wins over loyalty, and loyalty over the wording. A
 * loyalty discount whose reason says "offert" is therefore "fidelite".
 */
export function natureRemise({
  lot,
  fidelite,
  motif,
}: Pick<Remise, "lot" | "fidelite" | "motif">): NatureRemise {
  if (lot) return "promotion";
  if (fidelite) return "fidelite";
  return MOTIF_OFFERT.test(motif) ? "offert" : "remise";
}

export interface ReductionRapport extends Fait {
  table: string;
  motif: string;
  nature: NatureRemise;
  par: string;
  /**
   * Present when someone other than the giver approved the discount.
   */
  validePar?: string;
}

/**
 * The name of the lot replaces the reason and is shown as stored, while a reason goes through
 * `traduireStocke`.
 */
export function reductionRapport(remise: Remise, { table, personne }: Libelles): ReductionRapport {
  const { creeLe, commandeId, montant, motif, lot, parId, valideParId } = remise;
  return {
    creeLe,
    table: table(commandeId),
    montant,
    motif: lot?.nom ?? traduireStocke(motif),
    nature: natureRemise(remise),
    par: personne(parId),
    ...(valideParId && valideParId !== parId && { validePar: personne(valideParId) }),
  };
}

export interface AnnulationRapport extends Fait {
  nom: string;
  qte: number;
  table: string;
  motif: string;
  par: string;
  /**
   * Unlike for a discount, the approver is filled in even when it is the person who cancelled.
   */
  validePar: string;
}

/**
 * The amount comes from the cancelled line, so `ligne` must be the one that the cancellation
 * points to: 9 pieces at 500 give 4500.
 */
export const annulationRapport = (
  { creeLe, commandeId, motif, parId, valideParId }: Annulation,
  ligne: Ligne,
  { table, personne }: Libelles,
): AnnulationRapport => ({
  creeLe,
  nom: ligne.nom,
  qte: ligne.qte,
  montant: montantLigne(ligne),
  table: table(commandeId),
  motif: traduireStocke(motif),
  par: personne(parId),
  validePar: personne(valideParId),
});

/**
 * Keeps `articleId` beside the name because `valeursAvaries` needs it to find the cost.
 */
export interface AvarieRapport {
  creeLe: string;
  articleId: string;
  nom: string;
  unite: string;
  quantite: number;
  motif: MotifPerte;
  par: string;
  note?: string;
}

/**
 * One movement gives a row per article line, each with the movement's instant, reason and author.
 * A missing reason becomes "autre", and an empty note is left out.
 */
export const avariesMouvement = (
  { creeLe, lignes, motif = "autre", parId, note }: Mouvement,
  { article, personne }: Libelles,
): AvarieRapport[] =>
  lignes.map(({ articleId, quantite }) => ({
    creeLe,
    articleId,
    ...article(articleId),
    quantite,
    motif,
    par: personne(parId),
    ...(note && { note }),
  }));

/** What lost articles cost, in their order: nothing for those that the stock no longer knows. */
export const valeursAvaries = (avaries: readonly AvarieRapport[], etats: EtatsStock): number[] =>
  avaries.map(({ creeLe, articleId, quantite }) =>
    Math.round(quantite * coutLe(etats.get(articleId), creeLe)),
  );

export interface RemboursementRapport extends Fait {
  client: string;
  motif: string;
  par: string;
}

/**
 * The amount stays positive here, whereas a mobile refund is negated in `mouvementsMobiles`.
 */
export const remboursementRapport = (
  { creeLe, clientId, montant, motif, parId }: MouvementCaisse,
  { client, personne }: Libelles,
): RemboursementRapport => ({
  creeLe,
  client: client(clientId),
  montant,
  motif: traduireStocke(motif),
  par: personne(parId),
});

export interface EspecesRapport extends Fait {
  libelle: string;
  motif: string;
  par: string;
  validePar?: string;
}

/**
 * The label is made from the whole movement, not from one field. An approver is shown for money
 * going out, even if it is the author, and is dropped for money coming in.
 */
export function especesRapport(mouvement: MouvementCaisse, libelles: Libelles): EspecesRapport {
  const { creeLe, sens, montant, motif, parId, valideParId } = mouvement;
  return {
    creeLe,
    montant,
    libelle: libelles.mouvement(mouvement),
    motif: traduireStocke(motif),
    par: libelles.personne(parId),
    ...(sens === "sortie" && valideParId && { validePar: libelles.personne(valideParId) }),
  };
}
