/** An appointment as it is booked or moved. */

import type { Ressource } from "@/core/data/documents/catalogue";
import type { BlocClient } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { Prestation } from "@/core/data/documents/reservations";
import { sommeChamp } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { ajouterMinutes, heureLocaleVersIso, type Instant, jourHeureFuseau } from "@/core/settings/fuseaux";
import {
  chevauchementsRendezVous,
  dureeReservee,
  type Occupation,
  premierLibre,
  quartSuivant,
} from "./creneauxRdv";
import { type ChampsRdv, dureePrestations, type RendezVous } from "./rendezVous";

export interface RendezVousSaisi {
  nom: string;
  telephone: string;
  prestations: readonly Prestation[];
  /** Asked at once, for a new one. */
  acompte: number;
  jour: Jour;
  heure: string;
  /** Empty: whoever is free. */
  ressourceId: string;
  posteId: string;
  note: string;
}

const MATIN = "09:00";

/** In the morning, unless that has gone by. */
function heureProposee(jour: Jour, maintenant: Instant, fuseau: string): string {
  const prochain = jourHeureFuseau(quartSuivant(maintenant), fuseau);
  return prochain.jour === jour && prochain.heure > MATIN ? prochain.heure : MATIN;
}

interface Ici {
  fuseau: string;
  maintenant: Instant;
  /** Whoever can still be booked. */
  ressources: readonly Pick<Ressource, "_id">[];
}

/** What the form begins with: the appointment, or the place that was pressed. */
export function rendezVousSaisi(
  rdv: RendezVous | undefined,
  place: { jour: Jour; heure?: string | undefined; ressourceId?: string | undefined },
  { fuseau, maintenant, ressources }: Ici,
): RendezVousSaisi {
  const { client, prestations = [], note = "" } = rdv ?? {};
  const encore = (id = "") => (ressources.some(({ _id }) => _id === id) ? id : "");
  const saisi = { nom: client?.nom ?? "", telephone: client?.telephone ?? "", prestations, acompte: 0 };
  const heure = place.heure ?? heureProposee(place.jour, maintenant, fuseau);
  const debut = rdv?.debut ?? heureLocaleVersIso(place.jour, heure, fuseau);
  return {
    ...saisi,
    ...jourHeureFuseau(debut, fuseau),
    ressourceId: encore((rdv ?? place).ressourceId),
    posteId: encore(rdv?.posteId),
    note,
  };
}

export const totalPrestations = (prestations: readonly Prestation[]): number =>
  sommeChamp(prestations, "prix");

/** What is wrong, by field. */
export const verifierRendezVous = ({ nom, prestations, acompte }: RendezVousSaisi) => ({
  nom: !nom.trim() && traduire("Indiquez le nom du client."),
  prestations: !prestations.length && traduire("Choisissez les prestations"),
  acompte: acompte > totalPrestations(prestations) && traduire("L’acompte dépasse le total des prestations."),
});

/** Deposits to propose: parts of the total, in round sums of `pas`, and never more than the total. */
export const partTotal = (total: number, pourcent: number, pas: number): number =>
  Math.min(total, Math.ceil((total * pourcent) / 100 / pas) * pas);

type Moment = Pick<RendezVousSaisi, "jour" | "heure" | "prestations">;

/** Short services take a quarter of an hour. */
function momentSaisi({ jour, heure, prestations }: Moment, fuseau: string) {
  const debut = heureLocaleVersIso(jour, heure, fuseau);
  return { debut, fin: ajouterMinutes(debut, dureeReservee(dureePrestations(prestations))) };
}

interface Journee {
  /** Ids of those who receive, in their order. */
  personnes: readonly string[];
  /** The other appointments. */
  autres: readonly Occupation[];
  fuseau: string;
}

/** Who is free at that time, who will be the one, and what it would overlap. */
export function disponibilites(
  saisi: Moment & Pick<RendezVousSaisi, "ressourceId" | "posteId">,
  { personnes, autres, fuseau }: Journee,
) {
  const moment = momentSaisi(saisi, fuseau);
  const libres = personnes.filter(
    (ressourceId) => !chevauchementsRendezVous({ ...moment, ressourceId }, autres).length,
  );
  const ressourceId = saisi.ressourceId || libres[0];
  const { posteId } = saisi;
  return {
    libres,
    ressourceId,
    chevauches: chevauchementsRendezVous({ ...moment, ressourceId, posteId }, autres),
  };
}

/** The next time that day at which the chosen person, or any, is free for these services. */
export function prochainCreneau(
  { jour, prestations, ressourceId }: Moment & Pick<RendezVousSaisi, "ressourceId">,
  { personnes, autres, fuseau }: Journee,
  maintenant: string,
): { ressourceId: string; heure: string } | undefined {
  const aujourdhui = jourHeureFuseau(maintenant, fuseau).jour === jour;
  const trouve = premierLibre(
    ressourceId ? [ressourceId] : personnes,
    {
      apres: aujourdhui ? maintenant : heureLocaleVersIso(jour, OUVERTURE, fuseau),
      duree: dureeReservee(dureePrestations(prestations)),
      fermeture: heureLocaleVersIso(jour, FERMETURE, fuseau),
    },
    autres,
  );
  return (
    trouve && {
      ressourceId: trouve.ressourceId,
      heure: jourHeureFuseau(trouve.debut, fuseau).heure,
    }
  );
}

/** The hours in which clients are received. */
const OUVERTURE = "07:00";
export const FERMETURE = "21:00";

/** The appointment as it is stored; `client` as its name and phone were typed. */
export function champsSaisis(
  saisi: RendezVousSaisi,
  client: BlocClient,
  ressourceId: string | undefined,
  fuseau: string,
): ChampsRdv {
  const { prestations, posteId, note } = saisi;
  return {
    client,
    debut: momentSaisi(saisi, fuseau).debut,
    prestations: [...prestations],
    ...(ressourceId && { ressourceId }),
    ...(posteId && { posteId }),
    ...(note.trim() && { note: note.trim() }),
  };
}
