import type { EtapeSeance, Seance } from "@/core/data/documents/atelier";
import { indexer, memoriserListes, trierParDate } from "@/core/data/listes";

/** A timed session on a game, with what happened to it. */
export interface SeanceJeu extends Pick<Seance, "_id" | "commandeId" | "client" | "forfait" | "parId"> {
  debut: string;
  /** The game it started on. */
  posteId: string;
  /** Pauses and changes of game, oldest first. */
  etapes: readonly Pick<EtapeSeance, "creeLe" | "etape" | "posteId">[];
  fin?: { le: string; minutes: number; montant: number };
}

export const seancesJeux = memoriserListes(
  ["seances", "seanceEtapes"],
  ({ seances, seanceEtapes }): readonly SeanceJeu[] => {
    const parSeance = indexer(seanceEtapes, "seanceId");
    return seances.map(({ _id, commandeId, client, forfait, parId, creeLe: debut, posteId }) => {
      const suivies = trierParDate(parSeance.get(_id) ?? []);
      const fin = suivies.find(({ etape }) => etape === "fin");
      return {
        _id,
        commandeId,
        client,
        forfait,
        parId,
        debut,
        posteId,
        etapes: suivies.filter(({ etape }) => etape !== "fin"),
        ...(fin && { fin: { le: fin.creeLe, minutes: fin.minutes ?? 0, montant: fin.montant ?? 0 } }),
      };
    });
  },
);

/** Milliseconds. */
export interface IntervalleJeu {
  de: number;
  a: number;
  posteId: string;
}

/** When each game was played, up to the end of the session or to now; pauses are left out. */
export function intervallesJeu(
  { debut, posteId, etapes, fin }: Pick<SeanceJeu, "debut" | "posteId" | "etapes" | "fin">,
  maintenant: number,
): IntervalleJeu[] {
  const terme = fin ? Date.parse(fin.le) : maintenant;
  const intervalles: IntervalleJeu[] = [];
  let jeu = posteId;
  let de: number | undefined = Date.parse(debut);
  const fermer = (a: number) => {
    if (de !== undefined && a > de) intervalles.push({ de, a, posteId: jeu });
    de = undefined;
  };
  for (const { creeLe, etape, posteId: suivant = jeu } of etapes) {
    const le = Math.min(Date.parse(creeLe), terme);
    if (etape === "pause") fermer(le);
    else if (etape === "reprise") de ??= le;
    else if (etape === "changement") {
      const enPause = de === undefined;
      fermer(le);
      jeu = suivant;
      if (!enPause) de = le;
    }
  }
  fermer(terme);
  return intervalles;
}
