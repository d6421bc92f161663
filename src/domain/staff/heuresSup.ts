import type { Jour } from "@/core/data/documents/formes";
import type { LignePaie, ReglagesPaie } from "@/core/data/documents/personnel";
import { sommeDe } from "@/core/data/listes";
import { lundiSemaine } from "@/core/settings/jours";

/** Hours of each tier but the last. */
const PALIER = 8;

type Paliers = LignePaie["heuresSup"];

const centiemes = (heures: number): number => Math.round(heures * 100) / 100;

/** The hours of a week above the legal ones, by surcharge. Without any surcharge they are paid plain. */
export function heuresSupplementaires(
  minutes: number,
  { dureeLegale, majorations }: Pick<ReglagesPaie, "dureeLegale" | "majorations">,
): Paliers {
  const paliers: Paliers = [];
  let reste = minutes / 60 - dureeLegale;
  for (const [rang, majoration] of (majorations.length ? majorations : [0]).entries()) {
    if (reste <= 0) break;
    const heures = rang < majorations.length - 1 ? Math.min(reste, PALIER) : reste;
    paliers.push({ heures: centiemes(heures), majoration });
    reste -= heures;
  }
  return paliers;
}

/** Adds hours to those of the same surcharge. */
export function cumulerPaliers(total: Paliers, paliers: Paliers): void {
  for (const { heures, majoration } of paliers) {
    const meme = total.find((palier) => palier.majoration === majoration);
    if (meme) meme.heures = centiemes(meme.heures + heures);
    else total.push({ heures, majoration });
  }
}

/** Minutes by day as minutes and days worked by week, under its Monday. */
export function parSemaine(
  jours: Iterable<readonly [jour: Jour, minutes: number]>,
): Map<Jour, { minutes: number; jours: number }> {
  const semaines = new Map<Jour, { minutes: number; jours: number }>();
  for (const [jour, minutes] of jours) {
    const lundi = lundiSemaine(jour);
    const semaine = semaines.get(lundi) ?? { minutes: 0, jours: 0 };
    semaines.set(lundi, {
      minutes: semaine.minutes + minutes,
      jours: semaine.jours + Number(minutes > 0),
    });
  }
  return semaines;
}

/** Overtime of some days, week by week; a week that they cut counts for what they hold of it. */
export const heuresSupPeriode = (
  parJour: ReadonlyMap<Jour, number>,
  reglages: Pick<ReglagesPaie, "dureeLegale" | "majorations">,
): number =>
  centiemes(
    sommeDe([...parSemaine(parJour).values()], ({ minutes }) =>
      sommeDe(heuresSupplementaires(minutes, reglages), ({ heures }) => heures),
    ),
  );
