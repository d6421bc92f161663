/*
 * Counts the bills still to settle, as a map from a function of the till to a number. Open orders
 * are walked once: one counts when a session on it still runs, or when its active lines leave
 * something to pay. A function without such a bill is absent from the map instead of standing at
 * 0.
 */
import type { Collections } from "@/core/data/documents/collections";
import { indexer, indexerParId, memoriserListes } from "@/core/data/listes";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import { tableDeCommande } from "@/domain/orders/commandes";
import { estEmporter } from "@/domain/orders/emporter";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { dossierDeCommande, type GenreDossier, genreDossier } from "./dossiers";

const MODULES_DOSSIERS: Readonly<Partial<Record<GenreDossier, string>>> = {
  rdv: "agenda",
  evenement: "evenements",
  sejour: "hebergement",
  travail: "atelier",
};

/** The function of the till at which an order is found again. */
function moduleDeCommande(donnees: Collections, commandeId: string): string {
  const dossier = dossierDeCommande(donnees, commandeId);
  const table = tableDeCommande(donnees, commandeId);
  // The file goes first, then the session, then the table: a visit whose order also sits on a
  // table stays with "agenda". A kind of file without an entry above falls back to "epicerie".
  if (dossier) return MODULES_DOSSIERS[genreDossier(dossier)] ?? "epicerie";
  if (indexer(donnees.seances, "commandeId").has(commandeId)) return "temps";
  return indexerParId(donnees.tables).has(table) || estEmporter(table) ? "restauration" : "epicerie";
}

/** How many bills each function of the till still has to settle; a game that runs has no price yet. */
export const notesOuvertes = memoriserListes((donnees): ReadonlyMap<string, number> => {
  const notes = new Map<string, number>();
  // Sessions aren't changed when they end: a "fin" step says it, so one without that step still
  // runs.
  const joues = new Set(
    donnees.seanceEtapes.filter(({ etape }) => etape === "fin").map(({ seanceId }) => seanceId),
  );
  for (const { _id } of additionsEnCours(donnees)) {
    // One running session is enough, even when others on the same order have ended.
    const court = indexer(donnees.seances, "commandeId")
      .get(_id)
      ?.some((seance) => !joues.has(seance._id));
    const due = lignesActives(donnees, _id).length > 0 && totauxCommande(donnees, _id).reste > 0;
    if (!court && !due) continue;
    const module = moduleDeCommande(donnees, _id);
    notes.set(module, (notes.get(module) ?? 0) + 1);
  }
  return notes;
});
