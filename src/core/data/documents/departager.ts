import type { Fermeture, RapportZ } from "./caisse";

const premiere = <D extends { creeLe: string }>(versions: readonly D[]): D =>
  versions.reduce((a, b) => (b.creeLe < a.creeLe ? b : a));

const meilleures = <D>(versions: readonly D[], valeur: (version: D) => number): D[] => {
  const maximum = Math.max(...versions.map(valeur));
  return versions.filter((version) => valeur(version) === maximum);
};

/** Of several counts of one till: the one that knew more of what went through it, else the first. */
export const departagerFermetures = (versions: readonly Fermeture[]): Fermeture =>
  premiere(meilleures(versions, ({ connus = 0 }) => connus));

/**
 * Of several Z reports of one number: the one that the next report follows, else the one that knew more of its first day,
 * else the first. What only a later day brought says nothing of the first.
 */
export function departagerRapportsZ(versions: readonly RapportZ[], suivant: RapportZ | undefined): RapportZ {
  const suivies = versions.filter(({ creeLe }) => creeLe === suivant?.depuis);
  if (suivies.length) return premiere(suivies);
  const jour = versions.map((version) => version.jour).sort()[0];
  const duJour = new Set(versions.flatMap((version) => (version.jour === jour ? version.inclus : [])));
  return premiere(meilleures(versions, ({ inclus }) => inclus.filter((id) => duJour.has(id)).length));
}
