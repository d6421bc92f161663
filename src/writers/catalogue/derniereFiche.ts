import { derniereVersion } from "@/core/data/dernieresVersions";
import type { DocumentsParCollection } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { demanderVersions } from "@/replication/demanderVersions";

/** The lists of the catalogue whose records are saved whole. */
export type ListeFiches =
  | "articles"
  | "categories"
  | "forfaits"
  | "fournisseurs"
  | "modeles"
  | "produits"
  | "promotions"
  | "ressources"
  | "tables"
  | "utilisateurs";

/** A record as it stands by now, wherever it was changed last; nothing of one that is gone. */
export async function derniereFiche<L extends ListeFiches>(
  liste: L,
  id: string,
): Promise<DocumentsParCollection[L] | undefined> {
  const trouver = () =>
    indexerParId<DocumentsParCollection[L]>(donneesLocales.getState()[liste] as never).get(id);
  const connue = trouver();
  await demanderVersions(connue ? [connue] : []);
  return derniereVersion(id, trouver());
}
