/**
 * Whether this device holds all that the others did. One that was off or asleep knows the house as it was then: whatever
 * rests on their work waits until it has caught up, for as long as a cashier may wait.
 */

import { useSyncExternalStore } from "react";
import { dureeEteint, maintenantServeur, noterHeure } from "@/core/device/horloge";
import { estRelieServeur } from "@/core/device/poste";
import { ecrireCle, lireCle, lireJson } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";

const HEURE = 3_600_000;
/** A page that stood still for longer was asleep, and its connections are dead. */
const SOMMEIL = 3 * 60_000;
/** Nobody waits longer for a line that gives nothing, */
const SILENCE = 15_000;
/** nor for one absence, however often the application is started in it. */
const PATIENCE = 60_000;
const PERIODE = 1_000;
const PERIODE_NOTE = 30_000;

const CLE_RECU = "mavek_recu_le";
const CLE_ATTENTE = "mavek_attente_retour";
const CLE_ABSENCE = "mavek_absence";

/** On the device's own clock: a server that corrects the time must not end it. */
interface Attente {
  /** How long people have waited already, in ms. */
  duree: number;
  /** When something last came, or the device woke up. */
  nouvelle: number;
  /** Since when, on the corrected clock: what began later is known here. */
  depuis: string;
}

let aJour = false;
let vu = Date.now();
let noteLe = 0;
let attente = lireJson(lireCle(CLE_ATTENTE)) as Attente | undefined | null;
/** How long, in ms, it was off or asleep since it held everything, or since somebody waited for that in vain. */
let absence = Number(lireCle(CLE_ABSENCE));
if (estRelieServeur() && dureeEteint > SOMMEIL) {
  revenirApres(dureeEteint);
  noterHeure();
  // On a clock that was lost, it would seem to be a moment ago.
  if (dureeEteint === Number.POSITIVE_INFINITY) ecrireCle(CLE_RECU, null);
}

function commencerAttente(): Attente {
  return { duree: 0, nouvelle: Date.now(), depuis: new Date(maintenantServeur()).toISOString() };
}

function garderAttente(suivante: Attente | null): void {
  attente = suivante;
  ecrireCle(CLE_ATTENTE, suivante && JSON.stringify(suivante));
}

function noterAbsence(duree: number): void {
  if (duree === absence) return;
  absence = duree;
  ecrireCle(CLE_ABSENCE, String(duree));
}

/** Many a tablet stirs all night: its short sleeps are one absence. */
function revenirApres(duree: number): void {
  noterAbsence(absence + duree);
  if (absence > HEURE) garderAttente(commencerAttente());
}

const ecouteurs = new Set<() => void>();
const auReveil = new Set<() => void>();
const abonner = (liste: Set<() => void>) => (un: () => void) => {
  liste.add(un);
  return () => void liste.delete(un);
};

/** Hears whenever what this file tells may have changed. */
export const surRetour = abonner(ecouteurs);
/** Hears that the device has slept. */
export const surReveil = abonner(auReveil);

const prevenir = (a: ReadonlySet<() => void>): void =>
  // Screens ask while they draw.
  queueMicrotask(() => {
    for (const un of a) un();
  });

/** All that the others did until now is here. */
export function noterRecu(): void {
  noteLe = Date.now();
  ecrireCle(CLE_RECU, String(maintenantServeur()));
}

/**
 * Somebody may press before any timer has seen that the device woke up: whoever asks looks at the clock first. True when it
 * has slept.
 */
function passer(): boolean {
  if (!estRelieServeur()) return false;
  const maintenant = Date.now();
  const ecoule = maintenant - vu;
  const attendait = !aJour && enAttente(vu);
  vu = maintenant;
  const aDormi = Math.abs(ecoule) > SOMMEIL;
  if (aDormi) {
    aJour = false;
    revenirApres(Math.abs(ecoule));
    prevenir(auReveil);
    prevenir(ecouteurs);
  } else if (aJour) {
    if (Math.abs(maintenant - noteLe) > PERIODE_NOTE) noterRecu();
  } else if (attendait && attente && ecoule > 0) {
    // An old PC takes its time to start: before anybody can ask, nobody waits.
    const attendu = Math.min(ecoule, 2 * PERIODE);
    garderAttente({
      ...attente,
      duree: attente.duree + attendu,
      nouvelle: attente.nouvelle + ecoule - attendu,
    });
    if (!enAttente(maintenant) && !globalThis.document?.hidden) noterAbsence(0);
  }
  return aDormi;
}

/** Whether others may have worked for more than an hour without this device. */
const revient = (): boolean =>
  !aJour && estRelieServeur() && maintenantServeur() - Number(lireCle(CLE_RECU)) > HEURE;

const enAttente = (instant: number): boolean =>
  !!attente && attente.duree < PATIENCE && Math.abs(instant - attente.nouvelle) < SILENCE && revient();

/**
 * Whether what the others did meanwhile is about to arrive. `creeLe` is when that began which somebody wants to act on: the
 * bills of those who came since are all here.
 */
export function attendRetour(creeLe = ""): boolean {
  passer();
  return enAttente(vu) && creeLe < (attente?.depuis ?? "");
}

/** Before the screens, which then follow it by themselves. */
export const finAttente = (): Promise<void> =>
  new Promise((suite) => {
    const minuterie = setInterval(() => {
      if (attendRetour()) return;
      clearInterval(minuterie);
      suite();
    }, PERIODE);
  });

/** Why somebody has to wait, for the press itself: it may come before the screen shows anything. */
export const refusAttente = (creeLe?: string): string | undefined =>
  attendRetour(creeLe)
    ? traduire("Un instant : cet appareil cherche ce que les autres ont fait pendant son absence.")
    : undefined;

/** The same, followed by the screen that calls it. */
export const useRefusAttente = (creeLe?: string): string | undefined =>
  useSyncExternalStore(surRetour, () => refusAttente(creeLe));

/** Something of what this device missed has arrived. */
export function noterNouvelle(): void {
  passer();
  if (!revient()) return;
  garderAttente({ ...(attente ?? commencerAttente()), nouvelle: Date.now() });
  prevenir(ecouteurs);
}

/** The live pull has brought all that there was, or has stopped. */
export function definirAJour(complet: boolean): void {
  // What is told right after a sleep was true before it.
  if (passer()) return;
  if (complet) {
    noterRecu();
    garderAttente(null);
    noterAbsence(0);
  }
  if (aJour === complet) return;
  aJour = complet;
  prevenir(ecouteurs);
}

/** False while something that the others did may still be missing here. */
export const estAJour = (): boolean => aJour || !estRelieServeur();

/** Until the returned operation is called, sleep is noticed and what waits goes on by itself. */
export function suivreRetour(): () => void {
  const minuterie = setInterval(() => {
    passer();
    if (!aJour) prevenir(ecouteurs);
  }, PERIODE);
  return () => clearInterval(minuterie);
}
