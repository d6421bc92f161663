import { encode } from "uqr";

/** Bytes of the largest symbol. */
const CAPACITE = 2_331;

/** Nothing for a text that no symbol holds: it must not keep a ticket from printing. */
export const symboleQr = (texte: string) =>
  new TextEncoder().encode(texte).length <= CAPACITE ? encode(texte, { ecc: "M", border: 0 }) : undefined;
