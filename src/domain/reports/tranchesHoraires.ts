const HEURE_MS = 3_600_000;
/** A quiet day still shows this many hours around its payments. */
const FENETRE = 8;

export interface TrancheHoraire {
  /** Hour of the clock at which it begins. */
  h: number;
  total: number;
  nb: number;
}

/** Payments of a business day by hour; `debut` is the instant at which the day begins, `heure` what the clock shows then. */
export function tranchesHoraires(
  paiements: readonly { creeLe: string; montant: number }[],
  debut: string,
  heure: number,
): TrancheHoraire[] {
  const tranches = Array.from({ length: 24 }, (_, i) => ({ h: (heure + i) % 24, total: 0, nb: 0 }));
  for (const { creeLe, montant } of paiements) {
    // A day has 25 hours when the clocks go back.
    const rang = Math.min(23, Math.floor((Date.parse(creeLe) - Date.parse(debut)) / HEURE_MS));
    const tranche = tranches[rang];
    if (!tranche) continue;
    tranche.total += montant;
    tranche.nb++;
  }
  return tranches;
}

/** The hours worth drawing: those with payments, one more on each side, and enough of them to read a rhythm. */
export function fenetreTranches(tranches: readonly TrancheHoraire[]): readonly TrancheHoraire[] {
  const premiere = tranches.findIndex(({ nb }) => nb > 0);
  if (premiere < 0) return [];
  const derniere = tranches.length - 1;
  let debut = Math.max(0, premiere - 1);
  let fin = Math.min(derniere, tranches.findLastIndex(({ nb }) => nb > 0) + 1);
  while (fin - debut + 1 < FENETRE) {
    if (debut > 0) debut--;
    if (fin - debut + 1 < FENETRE && fin < derniere) fin++;
  }
  return tranches.slice(debut, fin + 1);
}
