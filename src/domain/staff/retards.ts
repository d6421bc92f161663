import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { Retard } from "@/core/data/documents/personnel";
import { memoriserListes, trierChangements } from "@/core/data/listes";
import { dateFuseau } from "@/core/settings/fuseaux";
import { listeJours, type Periode } from "@/core/settings/jours";
import { creneauDuJour, minutesApresDebut } from "./plannings";
import type { PresenceJour } from "./presences";

const cle = (employeId: string, jour: Jour): string => `${employeId} ${jour}`;

/** The note that holds for each person and day. Once it is cancelled no earlier one comes back. */
const notesRetard = memoriserListes(({ retards, annulationsRetards }) => {
  const annulees = new Set(annulationsRetards.map(({ retardId }) => retardId));
  const dernieres = new Map<string, Retard>();
  for (const note of trierChangements(retards)) dernieres.set(cle(note.employeId, note.jour), note);
  for (const [sienne, { _id }] of dernieres) if (annulees.has(_id)) dernieres.delete(sienne);
  return dernieres;
});

/** `tolerance`: minutes after which an arrival is late. */
export interface RegleRetard {
  tolerance: number;
  fuseau: string;
}

export interface RetardJour {
  employeId: string;
  jour: Jour;
  /** What counts: a note stands above the planning. */
  minutes: number;
  /** By the planning. */
  calcule: number;
  prevu?: string;
  arrivee?: string;
  note?: Retard;
}

interface Arrivee {
  employeId: string;
  jour: Jour;
  arrivee: string | undefined;
}

/** How late a person was on a day, from their first arrival. */
export function retardDuJour(
  donnees: Collections,
  { employeId, jour, arrivee }: Arrivee,
  { tolerance, fuseau }: RegleRetard,
): RetardJour {
  const note = notesRetard(donnees).get(cle(employeId, jour));
  const creneau = creneauDuJour(donnees.plannings, employeId, jour);
  const apres = arrivee && creneau ? minutesApresDebut(creneau, dateFuseau(arrivee, fuseau)) : 0;
  const calcule = apres > tolerance ? apres : 0;
  const prevu = creneau?.debut;
  return { employeId, jour, minutes: note?.minutes ?? calcule, calcule, prevu, arrivee, note };
}

interface PresencesEmploye {
  employeId: string;
  periode: Periode;
  presences: ReadonlyMap<Jour, PresenceJour>;
}

/** The late days of a person, and those on which a note says that they were on time. */
export const retardsEmploye = (
  donnees: Collections,
  { employeId, periode: { du, au }, presences }: PresencesEmploye,
  regle: RegleRetard,
): RetardJour[] =>
  listeJours(du, au)
    .map((jour) => retardDuJour(donnees, { employeId, jour, arrivee: presences.get(jour)?.arrivee }, regle))
    .filter(({ calcule, note }) => calcule > 0 || note);

export const estJustifie = ({ note }: Pick<RetardJour, "note">): boolean => note?.justifie === true;
