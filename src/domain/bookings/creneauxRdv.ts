/** Who is free when. */

import type { Ressource } from "@/core/data/documents/catalogue";
import { ajouterMinutes, enMs, heureMinutes, type Instant, minutesEntre } from "@/core/settings/fuseaux";
import type { RendezVous } from "./rendezVous";

const QUART = 15;
const QUART_MS = QUART * 60_000;

/** Times that an appointment can begin at, `HH:MM`. */
export const CRENEAUX_HORAIRES: readonly string[] = Array.from({ length: 68 }, (_, n) =>
  heureMinutes(6 * 60 + n * QUART),
);

/** The quarter of an hour that begins then or next, in ms. */
export const quartSuivant = (instant: Instant): number => Math.ceil(enMs(instant) / QUART_MS) * QUART_MS;

/** Shorter services take as long. */
export const dureeReservee = (duree: number): number => Math.max(duree, QUART);

/** Who receives clients, or where: those who can be booked, in their order. */
export const ressourcesActives = (
  ressources: readonly Ressource[],
  genre: "personne" | "poste",
): readonly Ressource[] => ressources.filter((une) => une.genre === genre && une.actif);

export const rendezVousActif = ({ statut }: Pick<RendezVous, "statut">): boolean =>
  statut !== "annule" && statut !== "absent";

/** What began so many minutes ago and has no end was forgotten: it holds up nobody. */
export const OUBLI = 12 * 60;

export type Occupation = Pick<
  RendezVous,
  "_id" | "debut" | "fin" | "statut" | "ressourceId" | "posteId" | "client"
>;

/** Appointments as they take people and stations: a client in the chair keeps theirs until the visit is paid. */
export const occupations = (
  rendezVous: readonly RendezVous[],
  maintenant: Instant,
): readonly Occupation[] => {
  const bientot = new Date(enMs(maintenant) + 1).toISOString();
  return rendezVous
    .filter(rendezVousActif)
    .map((rdv) =>
      rdv.statut === "encours" && rdv.fin < bientot && minutesEntre(rdv.fin, bientot) < OUBLI
        ? { ...rdv, fin: bientot }
        : rdv,
    );
};

interface Candidat {
  _id?: string | undefined;
  debut: string;
  fin: string;
  ressourceId?: string | undefined;
  posteId?: string | undefined;
}

/** Appointments that need the same person or the same station at the same time; those that only touch don't. */
export const chevauchementsRendezVous = <O extends Occupation>(
  { _id, debut, fin, ressourceId, posteId }: Candidat,
  tous: readonly O[],
): O[] =>
  tous.filter(
    (autre) =>
      autre._id !== _id &&
      rendezVousActif(autre) &&
      autre.debut < fin &&
      debut < autre.fin &&
      ((!!ressourceId && autre.ressourceId === ressourceId) || (!!posteId && autre.posteId === posteId)),
  );

interface Recherche {
  ressourceId: string;
  apres: Instant;
  /** Minutes. */
  duree: number;
  fermeture: Instant;
}

/** The first quarter of an hour from which a person is free for so long, before the house closes. */
function premierCreneauLibre(
  { ressourceId, apres, duree, fermeture }: Recherche,
  tous: readonly Occupation[],
): string | null {
  const siens = tous.filter((rdv) => rdv.ressourceId === ressourceId && rendezVousActif(rdv));
  const dernier = enMs(fermeture) - duree * 60_000;
  let debut = quartSuivant(apres);
  while (debut <= dernier) {
    const [de, a] = [new Date(debut).toISOString(), ajouterMinutes(debut, duree)];
    const pris = siens.find((rdv) => rdv.debut < a && de < rdv.fin);
    if (!pris) return de;
    debut = Math.max(debut + QUART_MS, quartSuivant(pris.fin));
  }
  return null;
}

/** The earliest of these people to be free; of two at once, the first in the list. */
export function premierLibre(
  personnes: readonly string[],
  recherche: Omit<Recherche, "ressourceId">,
  tous: readonly Occupation[],
): { ressourceId: string; debut: string } | undefined {
  let meilleur: { ressourceId: string; debut: string } | undefined;
  for (const ressourceId of personnes) {
    const debut = premierCreneauLibre({ ...recherche, ressourceId }, tous);
    if (debut && (!meilleur || debut < meilleur.debut)) meilleur = { ressourceId, debut };
  }
  return meilleur;
}
