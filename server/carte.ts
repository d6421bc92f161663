/** What guests do from the page that the QR code of their table opens. */

import { randomUUID } from "node:crypto";
import type { DocumentCouch } from "./baseDocuments";
import { type Demande, Refuse } from "./http";
import { listesCatalogue } from "./listesCatalogue";
import type { Plateforme } from "./plateforme";

/** What the QR code of a table of an establishment holds: it can't be guessed, and others follow when the owner asks. */
export const jetonTable = (plateforme: Plateforme, id: string, nom: string, serie: unknown): string =>
  plateforme.signer({ e: id, t: nom, s: serie }).slice(-24);

/**
 * `c`: code of a published menu. `t`: token of a table, which orders while the owner lets it, or its name, which doesn't.
 * Without a menu code `t` is the id of a table, for development.
 */
function lieu(plateforme: Plateforme, parametres: URLSearchParams) {
  const [c, t] = [parametres.get("c"), parametres.get("t") ?? ""];
  for (const { id, adresse } of plateforme.etat.etablissements) {
    const { parametres: reglages, tables } = listesCatalogue(plateforme.catalogue(id));
    const { actif, code, commandes, serie } = reglages[0]?.menuPublic ?? {};
    if (!c || c === adresse) {
      const table = tables.find(({ _id }) => _id === t);
      if (table) return { id, table, commande: true };
    } else if (actif && c === code) {
      const assise = commandes
        ? tables.find(({ nom }) => jetonTable(plateforme, id, nom, serie) === t)
        : undefined;
      return { id, table: assise ?? tables.find(({ nom }) => nom === t), commande: !!assise };
    }
  }
  throw new Refuse(404, "table_inconnue", "Ce QR code n'est plus valable.");
}

const nouveau = (plateforme: Plateforme, type: string, table: { _id: string }, champs: object) => ({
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
  const { id, table, commande } = lieu(plateforme, parametres);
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
      table: table?.nom,
      commande,
      produits: actifs.map(({ _id, nom, prix, options = [] }) => ({ produitId: _id, nom, prix, options })),
      demandes: operations
        .documents("demande_table")
        .filter(({ tableId }) => tableId === table?._id)
        .sort((a, b) => String(a.creeLe).localeCompare(String(b.creeLe)))
        .map(({ _id, creeLe }) => {
          const { statut = "attente", motif } = etapes.get(_id) ?? {};
          return servies.has(_id)
            ? { id: _id, creeLe, statut: "acceptee" }
            : { id: _id, creeLe, statut, motif };
        }),
    };
  }
  if (!table || !commande)
    throw new Refuse(403, "commande_fermee", "La commande depuis la table est fermée.");
  // Kept as typed: the application has to do with whatever comes.
  const { articles, nom, motif, paiement } = corps;
  const document =
    action === "appel"
      ? nouveau(plateforme, "appel_table", table, { motif, ...(paiement ? { paiement } : {}) })
      : nouveau(plateforme, "demande_table", table, { articles, ...(nom ? { nom } : {}) });
  operations.ecrire([document]);
  return { id: document._id };
}
