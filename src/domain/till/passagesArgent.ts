/** What each document brought to an account of money or took from it: whoever counts money begins here. */

import type { MouvementCaisse, MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Canal } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import type { ReglementFournisseur } from "@/core/data/documents/stock";
import { normaliserTexte } from "@/core/settings/textes";
import { canalPaiement, type VoieArgent } from "@/domain/payments/canaux";
import { COMPTES_TRESORERIE, type CompteTresorerie } from "./mouvementsTresorerie";

export interface PassageArgent<S, C extends string = string> {
  id: string;
  source: S;
  le: string;
  /** The business day that it was told for, where the instant doesn't say it. */
  jour?: Jour | undefined;
  canal: C;
  /** Below 0 for what left. */
  montant: number;
}

/** Cards, transfers and cheques end up at the bank. */
export const compteDuCanal = (canal: string): CompteTresorerie =>
  (COMPTES_TRESORERIE as readonly string[]).includes(canal) ? (canal as CompteTresorerie) : "banque";

/** Tabs and credit notes move none. One at a time: a year has hundreds of thousands. */
function* deClients<S extends VoieArgent & { _id: string; creeLe: string; montant: number }>(
  documents: readonly S[],
  moyens: readonly MoyenPaiement[],
  sens: 1 | -1 = 1,
): Generator<PassageArgent<S, Canal>> {
  for (const source of documents) {
    const canal = canalPaiement(source, moyens);
    if (!canal) continue;
    const { _id: id, creeLe: le, montant } = source;
    yield { id, source, le, jour: undefined, canal, montant: sens * montant };
  }
}

type Moyens = readonly MoyenPaiement[];

export const ventesPayees = ({ paiements }: Pick<Collections, "paiements">, moyens: Moyens) =>
  deClients(paiements, moyens);
export const reglementsRecus = ({ reglements }: Pick<Collections, "reglements">, moyens: Moyens) =>
  deClients(reglements, moyens);
export const remboursements = ({ retours }: Pick<Collections, "retours">, moyens: Moyens) =>
  deClients(retours, moyens, -1);

/** The till has one movement for what goes to the safe or to the bank: what people say of it tells which. */
export const estRemiseAuCoffre = ({ nature, motif }: Pick<MouvementCaisse, "nature" | "motif">): boolean =>
  nature === "depot" && /\b(coffre|safe|cofre|caja fuerte)\b/.test(normaliserTexte(motif));

/**
 * Cash that entered the drawers or left them without a sale. Change and the safe are cash too; what paid a supplier is
 * told with that payment.
 */
export function especesPassees({
  mouvementsCaisse,
  reglementsFournisseurs,
}: Collections): PassageArgent<MouvementCaisse>[] {
  const regles = new Set(reglementsFournisseurs.map(({ mouvementCaisseId }) => mouvementCaisseId));
  return mouvementsCaisse.flatMap((source) => {
    const { _id, creeLe: le, nature, sens } = source;
    if (nature === "appoint" || estRemiseAuCoffre(source) || regles.has(_id)) return [];
    const montant = sens === "entree" ? source.montant : -source.montant;
    const tiroir = { id: _id, source, le, canal: "especes", montant };
    const banque = { id: `${_id}:banque`, source, le, canal: "banque", montant: -montant };
    return nature === "depot" ? [tiroir, banque] : tiroir;
  });
}

export const fournisseursPayes = ({
  reglementsFournisseurs,
}: Collections): PassageArgent<ReglementFournisseur>[] =>
  reglementsFournisseurs.map((source) => ({
    id: source._id,
    source,
    le: source.creeLe,
    canal: source.mouvementCaisseId ? "especes" : (source.operateur ?? source.mode),
    montant: -source.montant,
  }));

/** Outside of the tills: from one account to another, or between one and the world. */
export const argentDeplace = ({ mouvementsTresorerie }: Collections): PassageArgent<MouvementTresorerie>[] =>
  mouvementsTresorerie.flatMap((source) => {
    const { _id, jour, le, de, vers, montant } = source;
    return [
      ...(de ? [{ id: `${_id}:de`, source, jour, le, canal: de, montant: -montant }] : []),
      ...(vers ? [{ id: `${_id}:vers`, source, jour, le, canal: vers, montant }] : []),
    ];
  });
