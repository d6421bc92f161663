/** What every stored record carries. `creeLe` and `appareil` are stamped when it is put. */
export interface DocumentBase {
  _id: string;
  _rev?: string;
  type: string;
  /** Creation instant, ISO 8601 in UTC with milliseconds: compared as text. */
  creeLe: string;
  appareil?: string;
  parId?: string;
}

/** A record as a writer hands it to the database. */
export type ADocument<D extends DocumentBase> = Omit<D, "creeLe" | "appareil" | "_rev">;

export type Canal = "especes" | "mtn" | "orange" | "momo" | "carte" | "virement" | "cheque";
/** Who carries a payment request to the customer's phone. */
export type Operateur = "mtn" | "orange" | "mpesa" | "mcx";
export type ModeEncaissement = "especes" | "momo" | "carte" | "virement" | "cheque";
export type ModePaiement = ModeEncaissement | "ardoise";

/** Name, phone and account of a person served, as several documents keep it. */
export interface BlocClient {
  nom: string;
  telephone?: string;
  clientId?: string;
}

export interface ConsommationArticle {
  articleId: string;
  quantite: number;
}

export interface NumeroSerie {
  articleId: string;
  numero: string;
}
