/** Turns the example establishment, a restaurant, into another business. */

import type { ParametresEtablissement } from "@/core/data/documents/parametres";
import type { Terrain } from "./terrain";

/** Its own menu and tables go, the staff stays. */
export function changerMetier(
  { serveur, etablissement }: Terrain,
  reglages: Partial<ParametresEtablissement>,
  /** Its catalogue: documents by id, whose type the id tells. */
  documents: Readonly<Record<`${string}:${string}`, object>> = {},
): void {
  const { plateforme } = serveur;
  const catalogue = plateforme.catalogue(etablissement.id);
  const menu = ["produit", "categorie", "table", "article"].flatMap((type) => catalogue.documents(type));
  const creeLe = plateforme.heure();
  catalogue.ecrire([
    { ...catalogue.lire("parametres:etablissement"), ...reglages } as never,
    ...menu.map(({ _id, _rev }) => ({ _id, _rev, _deleted: true }) as never),
    ...Object.entries(documents).map(
      ([_id, champs]) =>
        ({ _id, type: _id.split(":")[0], actif: true, creeLe, appareil: "serveur", ...champs }) as never,
    ),
  ]);
}
