/** Clients who come without an appointment. */

import type { Collections } from "@/core/data/documents/collections";
import type { Attente } from "@/core/data/documents/reservations";
import { indexer, memoriserListes, trierParDate } from "@/core/data/listes";
import { ajouterMinutes, type Instant, minutesEntre } from "@/core/settings/fuseaux";
import { OUBLI, occupations, premierLibre } from "./creneauxRdv";
import { dureePrestations, type RendezVous } from "./rendezVous";

/** Those who still wait, in the order in which they came. */
export const fileAttenteEnCours = memoriserListes(({ attentes, finsAttente }: Collections) => {
  const finies = indexer(finsAttente, "attenteId");
  return trierParDate(attentes.filter(({ _id }) => !finies.has(_id)));
});

export const attendEncore = ({ creeLe }: Attente, maintenant: Instant): boolean =>
  minutesEntre(creeLe, maintenant) < OUBLI;

const VISITE_MINIMUM = 30;

/** Minutes that a visit is taken to last. */
export const dureeVisite = ({ prestations }: Pick<Attente, "prestations">): number =>
  Math.max(VISITE_MINIMUM, dureePrestations(prestations));

export interface EstimationPassage {
  ressourceId: string;
  debut: string;
}

interface Journee {
  /** Ids of the people who receive, in their order. */
  personnes: readonly string[];
  tous: readonly RendezVous[];
  maintenant: string;
  fermeture: string;
}

/** When each of them will be taken, and by whom: after the appointments, and after those who came before. */
export function estimerPassagesFile(
  file: readonly Attente[],
  { personnes, tous, maintenant, fermeture }: Journee,
): ReadonlyMap<string, EstimationPassage | undefined> {
  const pris = occupations(tous, maintenant).filter(
    ({ debut, fin }) => fin > maintenant && debut < fermeture,
  );
  return new Map(
    file.map((attente) => {
      const { _id, client, preferenceId } = attente;
      const duree = dureeVisite(attente);
      const voulues = preferenceId && personnes.includes(preferenceId) ? [preferenceId] : personnes;
      const estimation = premierLibre(voulues, { apres: maintenant, duree, fermeture }, pris);
      if (estimation)
        pris.push({
          ...estimation,
          _id,
          client,
          fin: ajouterMinutes(estimation.debut, duree),
          statut: "prevu",
        });
      return [_id, estimation];
    }),
  );
}
