import type { BlocClient } from "@/core/data/documents/commun";
import { indexer, indexerParId, memoriserListes, plusRecent } from "@/core/data/listes";
import { comparerNumerotes } from "@/core/settings/textes";

/** A guest who has arrived, with the order that holds their bill. */
export interface SejourPresent {
  _id: string;
  chambre: string;
  client: BlocClient;
  /** Instant planned. */
  depart: string;
  commandeId: string;
}

const FINS = new Set(["depart", "annule", "absent"]);
/** By room, 2 before 10. */
export const sejoursPresents = memoriserListes(
  ({ sejours, sejourModifs, sejourEtapes, ressources }): readonly SejourPresent[] => {
    const etapes = indexer(sejourEtapes, "sejourId");
    const modifs = indexer(sejourModifs, "sejourId");
    return sejours
      .flatMap((sejour) => {
        const siennes = etapes.get(sejour._id) ?? [];
        const commandeId = siennes.find((etape) => etape.commandeId)?.commandeId;
        const present = siennes.some(({ etape }) => etape === "arrivee");
        if (!commandeId || !present || siennes.some(({ etape }) => FINS.has(etape))) return [];
        const { chambreId, client, depart } = plusRecent(modifs.get(sejour._id)) ?? sejour;
        const chambre = indexerParId(ressources).get(chambreId)?.nom ?? "?";
        return { _id: sejour._id, chambre, client, depart, commandeId };
      })
      .sort((a, b) => comparerNumerotes(a.chambre, b.chambre));
  },
);
