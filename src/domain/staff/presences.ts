import type { Pointage } from "@/core/data/documents/personnel";
import { memoriser, trierParDate } from "@/core/data/listes";

const HEURE_MS = 3_600_000;
/** An arrival older than this no longer waits for its departure. */
export const DUREE_MAX_PRESENCE = 16 * HEURE_MS;
/** From this age on, an arrival of another day may have been left without its departure. */
const DUREE_DOUTEUSE = 10 * HEURE_MS;

/** Without `depart` the person is still there; without `arrivee` the departure stands alone. */
export interface PeriodePresence {
  arrivee?: string;
  depart?: string;
}

const dureeMs = (debut: string, fin: string): number => Date.parse(fin) - Date.parse(debut);

/** The periods of each employee, in time order. */
export const periodesPresence = memoriser(
  (pointages: readonly Pointage[]): ReadonlyMap<string, readonly PeriodePresence[]> => {
    const parEmploye = new Map<string, PeriodePresence[]>();
    for (const { employeId, sens, creeLe } of trierParDate(pointages)) {
      const periodes = parEmploye.get(employeId) ?? [];
      parEmploye.set(employeId, periodes);
      const derniere = periodes.at(-1);
      if (sens === "arrivee") periodes.push({ arrivee: creeLe });
      else if (
        derniere?.arrivee &&
        !derniere.depart &&
        dureeMs(derniere.arrivee, creeLe) <= DUREE_MAX_PRESENCE
      )
        derniere.depart = creeLe;
      else periodes.push({ depart: creeLe });
    }
    return parEmploye;
  },
);

/** Since when the person is there, if they are. */
export function arriveeOuverte(
  pointages: readonly Pointage[],
  employeId: string,
  instant: string,
): string | undefined {
  const { arrivee, depart } = periodesPresence(pointages).get(employeId)?.at(-1) ?? {};
  if (arrivee && !depart && dureeMs(arrivee, instant) <= DUREE_MAX_PRESENCE) return arrivee;
}

/** `doute` is the open arrival about which only the person can tell whether they leave or come back. */
export type SensPointage = { sens: Pointage["sens"]; doute?: undefined } | { doute: string };

/** What the person's next punch is. */
export function sensPointage(
  pointages: readonly Pointage[],
  employeId: string,
  instant: string,
  jourDe: (instant: string) => string,
): SensPointage {
  const arrivee = arriveeOuverte(pointages, employeId, instant);
  if (!arrivee) return { sens: "arrivee" };
  const autreJour = jourDe(arrivee) !== jourDe(instant);
  return autreJour && dureeMs(arrivee, instant) > DUREE_DOUTEUSE ? { doute: arrivee } : { sens: "depart" };
}
