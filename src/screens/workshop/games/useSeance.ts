import type { Ressource } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { jeuActuel, type SeanceJeu, seancesJeux } from "@/domain/workshop/jeux";
import { type FactureSeance, factureSeance } from "@/domain/workshop/tarifsJeux";

export interface SeanceSuivie {
  seance: SeanceJeu;
  /** On which it is played now. */
  jeu: Pick<Ressource, "_id" | "nom" | "tarifTemps">;
}

/** A session as it stands, and its game, which may have left the catalogue. */
export function useSeance(seanceId: string): SeanceSuivie {
  const donnees = useListes();
  const seance = indexerParId(seancesJeux(donnees)).get(seanceId) as SeanceJeu;
  const _id = jeuActuel(seance);
  return { seance, jeu: indexerParId(donnees.ressources).get(_id) ?? { _id, nom: "—" } };
}

/** What a session owes at an instant in ms. */
export function useFacture(): (seance: SeanceJeu, instant: number) => FactureSeance {
  const { ressources } = useListes();
  const { fuseau } = useReglagesCourants();
  const parId = indexerParId(ressources);
  return (seance, instant) => factureSeance(seance, (id) => parId.get(id)?.tarifTemps, instant, fuseau);
}
