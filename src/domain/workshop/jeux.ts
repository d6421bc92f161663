import type { EtapeSeance, Seance } from "@/core/data/documents/atelier";
import { grouper, indexer, memoriserListes, sommeDe, trierParDate } from "@/core/data/listes";
import { deuxChiffres } from "@/core/settings/nombres";
import { comparerTextes } from "@/core/settings/textes";

/** A timed session on a game, with what happened to it. */
export interface SeanceJeu
  extends Pick<Seance, "_id" | "commandeId" | "client" | "forfait" | "tarif" | "parId"> {
  debut: string;
  /** The game it started on. */
  posteId: string;
  /** Pauses and changes of game, oldest first. */
  etapes: readonly Pick<EtapeSeance, "creeLe" | "etape" | "posteId" | "tarif">[];
  fin?: { le: string; minutes: number; montant: number };
}

export const seancesJeux = memoriserListes(({ seances, seanceEtapes }): readonly SeanceJeu[] => {
  const parSeance = indexer(seanceEtapes, "seanceId");
  return seances.map(({ _id, commandeId, client, forfait, tarif, parId, creeLe: debut, posteId }) => {
    const suivies = trierParDate(parSeance.get(_id) ?? []);
    const fin = suivies.find(({ etape }) => etape === "fin");
    return {
      _id,
      commandeId,
      client,
      forfait,
      tarif,
      parId,
      debut,
      posteId,
      etapes: suivies.filter(({ etape }) => etape !== "fin"),
      ...(fin && { fin: { le: fin.creeLe, minutes: fin.minutes ?? 0, montant: fin.montant ?? 0 } }),
    };
  });
});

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

/** The game on which a session is, or ended. */
export const jeuActuel = ({ posteId, etapes }: Pick<SeanceJeu, "posteId" | "etapes">): string =>
  etapes.findLast(({ etape, posteId: suivant }) => etape === "changement" && suivant)?.posteId ?? posteId;

export const enPause = ({ etapes }: Pick<SeanceJeu, "etapes">): boolean =>
  etapes.findLast(({ etape }) => etape !== "changement")?.etape === "pause";

/** The open sessions of each game, the latest first: devices out of touch may have begun one each. */
export function seancesEnCours(seances: readonly SeanceJeu[]): ReadonlyMap<string, readonly SeanceJeu[]> {
  const ouvertes = seances.filter(({ fin }) => !fin).sort((a, b) => comparerTextes(b.debut, a.debut));
  return grouper(ouvertes, jeuActuel);
}

/** Milliseconds, pauses left out. */
export const tempsJoue = (seance: SeanceJeu, maintenant: number): number =>
  sommeDe(intervallesJeu(seance, maintenant), ({ de, a }) => a - de);

/** Milliseconds since it began in which nobody played. */
export const tempsEnPause = (seance: SeanceJeu, maintenant: number): number =>
  maintenant - Date.parse(seance.debut) - tempsJoue(seance, maintenant);

/** Minutes left of the time sold ahead, below 0 once it is exceeded; nothing without any. */
export const resteForfait = (seance: SeanceJeu, maintenant: number): number | undefined =>
  seance.forfait && seance.forfait.minutes - Math.round(tempsJoue(seance, maintenant) / 60_000);

/** "1:05:09", or "05:09" under an hour. */
export function formatChrono(ms: number): string {
  const secondes = Math.max(0, Math.floor(ms / 1_000));
  const heures = Math.floor(secondes / 3_600);
  const reste = `${deuxChiffres(Math.floor(secondes / 60) % 60)}:${deuxChiffres(secondes % 60)}`;
  return heures ? `${heures}:${reste}` : reste;
}
