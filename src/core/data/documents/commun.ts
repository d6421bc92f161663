import type { IdPersonne } from "@/core/data/documents/formes";
import { choix, date, facultatif, jour, liste, nombre, objet, personne, type TypeDe, texte } from "./formes";

/** What every stored record carries. `creeLe` and `appareil` are stamped when it is put. */
export interface DocumentBase {
  _id: string;
  _rev?: string;
  type: string;
  /** Creation instant, ISO 8601 in UTC with milliseconds: compared as text. */
  creeLe: string;
  appareil?: string;
  parId?: IdPersonne;
}

/** An id begins with the type of its document; its key tells it from the others. */
export type IdDe<T extends string> = `${T}:${string}`;
export const typeId = (id: string): string => id.slice(0, id.indexOf(":"));
export const cleId = (id: string): string => id.slice(id.indexOf(":") + 1);

/** A record as a writer hands it to the database. */
export type ADocument<D extends DocumentBase> = D extends unknown
  ? Omit<D, "_id" | "_rev" | "creeLe" | "appareil"> & { _id: IdDe<D["type"]> }
  : never;

export const canal = choix("especes", "mtn", "orange", "momo", "carte", "virement", "cheque");
export type Canal = TypeDe<typeof canal>;

/** Who carries a payment request to the customer's phone. */
export const operateur = choix("mtn", "orange", "mpesa", "mcx");
export type Operateur = TypeDe<typeof operateur>;

export const modeEncaissement = choix("especes", "momo", "carte", "virement", "cheque");
export type ModeEncaissement = TypeDe<typeof modeEncaissement>;

export const modePaiement = choix(...modeEncaissement.valeurs, "ardoise");
export type ModePaiement = TypeDe<typeof modePaiement>;

/** Name, phone and account of a person served, as several documents keep it. */
export const blocClient = objet({ nom: texte, telephone: facultatif(texte), clientId: facultatif(texte) });
export interface BlocClient extends TypeDe<typeof blocClient> {}

export const consommationArticle = objet({ articleId: texte, quantite: nombre });
export interface ConsommationArticle extends TypeDe<typeof consommationArticle> {}

/** Goods of one lot, as they move. Those that have neither number nor date are undated. */
const partLot = objet({
  articleId: texte,
  lot: facultatif(texte),
  peremption: facultatif(jour),
  qte: nombre,
});
export interface PartLot extends TypeDe<typeof partLot> {}
/** Missing where nobody noted them. */
export const lots = facultatif(liste(partLot));

export const numeroSerie = objet({ articleId: texte, numero: texte });
export interface NumeroSerie extends TypeDe<typeof numeroSerie> {}

/**
 * Of a change: the one that its author saw and put it in place of. It comes after that one, whatever the clocks of both
 * devices said.
 */
export const remplace = facultatif(texte);

/** Of an appointment, an event, a stay or a job: when somebody had their say, if the clock alone would tell it wrongly. */
export const decideLe = facultatif(date);

/** A change repeats the whole record. What it doesn't name, its author left as it was. */
export const changement = { modifies: facultatif(liste(texte)), valideParId: facultatif(personne), decideLe };
