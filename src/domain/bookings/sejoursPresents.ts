/*
 * Narrows the stays that vueSejours works out to the guests in the house whose bill can be
 * charged, names their room and sorts them by it. It works on the view, not on the raw stays.
 */
import type { BlocClient } from "@/core/data/documents/commun";
import { indexerParId, memoriserListes } from "@/core/data/listes";
import { comparerNumerotes } from "@/core/settings/textes";
import { vueSejours } from "./sejours";

/** A guest who has arrived, with the order that holds their bill. */
export interface SejourPresent {
  _id: string;
  chambre: string;
  client: BlocClient;
  /** Instant planned. */
  depart: string;
  commandeId: string;
}

/** By room, 2 before 10. */
export const sejoursPresents = memoriserListes((donnees): readonly SejourPresent[] =>
  vueSejours(donnees)
    .flatMap(({ _id, statut, commandeId, chambreId, client, depart }) => {
      if (statut !== "enCours" || !commandeId) return [];
      // A room that is no longer in the list shows as "?", so its guest stays in the result.
      const chambre = indexerParId(donnees.ressources).get(chambreId)?.nom ?? "?";
      return { _id, chambre, client, depart, commandeId };
    })
    .sort((a, b) => comparerNumerotes(a.chambre, b.chambre)),
);
