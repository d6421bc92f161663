/** What guests do from the page that the QR code of their table opens. */
import { randomUUID } from "node:crypto";
import type { DocumentCouch } from "./baseDocuments";
import { type Demande, Refuse } from "./http";
import type { Plateforme } from "./plateforme";

/** `c`: public address of the establishment, the first one without it. `t`: id of the table. */
function lieu(plateforme: Plateforme, parametres: URLSearchParams) {
  const [c, t] = [parametres.get("c"), parametres.get("t") ?? ""];
  const etablissement = plateforme.etat.etablissements.find(({ adresse }) => !c || adresse === c);
  const table = etablissement && plateforme.catalogue(etablissement.id).lire(t);
  if (table?.type !== "table") throw new Refuse(404, "table_inconnue", "Ce QR code n'est plus valable.");
  return { id: etablissement!.id, table };
}

const nouveau = (plateforme: Plateforme, type: string, table: DocumentCouch, champs: object) => ({
  _id: `${type}:${randomUUID()}`,
  type,
  tableId: table._id,
  ...champs,
  creeLe: plateforme.heure(),
  appareil: "serveur",
});

export function servirCarte(
  plateforme: Plateforme,
  { methode, corps, parametres }: Demande,
  action?: string,
) {
  const { id, table } = lieu(plateforme, parametres);
  const operations = plateforme.operations(id);
  if (methode === "GET") {
    const etapes = new Map(
      operations
        .documents<DocumentCouch & { statut?: string; motif?: string }>("demande_etape")
        .map((etape) => [etape.demandeId, etape]),
    );
    // What is cooked was accepted, whatever somebody out of touch decided at the same moment.
    const servies = new Set(operations.documents("ligne").map(({ demandeId }) => demandeId));
    const actifs = plateforme
      .catalogue(id)
      .documents("produit")
      .filter(({ actif }) => actif);
    return {
      etablissement: plateforme.fiche(id).nom,
      table: table.nom,
      produits: actifs.map(({ _id, nom, prix, options = [] }) => ({ produitId: _id, nom, prix, options })),
      demandes: operations
        .documents("demande_table")
        .filter(({ tableId }) => tableId === table._id)
        .sort((a, b) => String(a.creeLe).localeCompare(String(b.creeLe)))
        .map(({ _id, creeLe }) => {
          const { statut = "attente", motif } = etapes.get(_id) ?? {};
          return servies.has(_id)
            ? { id: _id, creeLe, statut: "acceptee" }
            : { id: _id, creeLe, statut, motif };
        }),
    };
  }
  // Kept as typed: the application has to do with whatever comes.
  const { articles, nom, motif, paiement } = corps;
  const document =
    action === "appel"
      ? nouveau(plateforme, "appel_table", table, { motif, ...(paiement ? { paiement } : {}) })
      : nouveau(plateforme, "demande_table", table, { articles, ...(nom ? { nom } : {}) });
  operations.ecrire([document]);
  return { id: document._id };
}
