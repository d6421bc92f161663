/*
 * Gathers one person's day from the staff records: presence, absence, planned slot, lateness and
 * current presence. The day's clocked periods are merged first, because lateness is measured from
 * the arrival they give. Everything is read from the collections passed in, and nothing is
 * written.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { Absence, Creneau } from "@/core/data/documents/personnel";
import type { EmployeCourant } from "./donneesPersonnel";
import { absenceDuJour } from "./employes";
import { creneauDuJour } from "./plannings";
import { arriveeOuverte, type PresenceJour, periodesPresence, presencesParJour } from "./presences";
import { type RegleRetard, type RetardJour, retardDuJour } from "./retards";

/** What is known of a person's day. */
export interface SituationEmploye extends PresenceJour {
  employe: EmployeCourant;
  absence?: Absence;
  prevu?: Creneau;
  retard: RetardJour;
  /** Since when they are there, whatever the day. */
  present?: string;
}

export interface ContexteJour extends RegleRetard {
  /** ISO instant. */
  maintenant: string;
}

export function situationDuJour(
  donnees: Collections,
  employe: EmployeCourant,
  jour: Jour,
  contexte: ContexteJour,
): SituationEmploye {
  // The period is a single day, both bounds equal, so the map built below is read at that same
  // day.
  const periodes = periodesPresence(donnees, employe.id, { du: jour, au: jour }, contexte.fuseau);
  const presence = presencesParJour(periodes).get(jour);
  // Without a presence the spread adds nothing and the arrival passed on is undefined: the
  // computed lateness is then 0, though a note can still set the minutes. `present` depends on the
  // current instant, not on `jour`.
  return {
    employe,
    ...presence,
    absence: absenceDuJour(donnees, employe.id, jour),
    prevu: creneauDuJour(donnees.plannings, employe.id, jour),
    retard: retardDuJour(donnees, { employeId: employe.id, jour, arrivee: presence?.arrivee }, contexte),
    present: arriveeOuverte(donnees.pointages, employe.id, contexte.maintenant),
  };
}
