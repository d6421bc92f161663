import { useEffect, useState, useSyncExternalStore } from "react";
import { estRelieServeur } from "./poste";
import { ecrireCle, lireCle, lireJson } from "./stockage";

const CLE_DECALAGE = "mavek_decalage_horloge";
/** Below it, a difference says more about the network than about the clocks. */
const ECART_IGNORE = 5_000;

export const ECART_HORLOGE_ALERTE = 2 * 60_000;
export const ECART_HORLOGE_BLOQUANT = 5 * 60_000;

/** Changes only when the device's clock is set, or the device sleeps; by less than `SAUT_HORLOGE` it was only adjusted. */
export const ecartHorloges = (): number => Date.now() - performance.now();
export const SAUT_HORLOGE = 5_000;
/** Whoever puts a clock right by hand looks at a watch. */
const PRECISION_REGLAGE = 5 * 60_000;

let decalage = lireDecalage();
let mesure = false;
let ecartConnu = ecartHorloges();
const ecouteurs = new Set<() => void>();

/** Jumps of the device's clock that may be taken back, each with what it has changed of the offset. */
let sauts = sautsAReprendre(decalage);

function lireDecalage(): number {
  const { d } = (lireJson(lireCle(CLE_DECALAGE)) ?? {}) as { d?: number };
  return d !== undefined && Number.isFinite(d) ? d : 0;
}

/** Server time minus device time in ms, from one answer; `t0` and `t1` are the device times around the request. */
export function calculerDecalage(heure: string | undefined, t0: number, t1: number): number | undefined {
  const serveur = Date.parse(heure ?? "");
  if (Number.isNaN(serveur) || t1 < t0) return undefined;
  const ecart = Math.round(serveur - (t0 + t1) / 2);
  return Math.abs(ecart) < ECART_IGNORE ? 0 : ecart;
}

export function majDecalage(heure: string | undefined, t0: number, t1: number): void {
  const ecart = calculerDecalage(heure, t0, t1);
  if (ecart === undefined) return;
  mesure = true;
  ecartConnu = ecartHorloges();
  sauts = sautsAReprendre(ecart);
  changerDecalage(ecart, t1);
}

function changerDecalage(ecart: number, le: number): void {
  if (ecart === decalage) return;
  decalage = ecart;
  ecrireCle(CLE_DECALAGE, JSON.stringify({ d: ecart, le }));
  // The time may be asked for while a screen draws.
  queueMicrotask(() => {
    for (const prevenir of ecouteurs) prevenir();
  });
}

/** A wrong clock may be put right while the network is away. */
function sautsAReprendre(ecart: number) {
  return ecart ? [{ saut: -ecart, correction: ecart }] : [];
}

/**
 * A clock that is set back while no server can tell the time must not take the sales with it. One that runs ahead may
 * only have let the device sleep: it is believed, unless it takes back an earlier jump.
 */
function suivreSauts(): void {
  const ecart = ecartHorloges();
  const saut = ecart - ecartConnu;
  ecartConnu = ecart;
  // Without a server, nothing would ever take the correction back.
  if (Math.abs(saut) < SAUT_HORLOGE || !estRelieServeur()) return;
  const precision = Math.min(PRECISION_REGLAGE, Math.abs(saut) / 2);
  const repris = sauts.find((ancien) => Math.abs(ancien.saut + saut) < precision);
  const correction = repris ? -repris.correction : Math.max(0, -saut);
  sauts = repris ? sauts.filter((ancien) => ancien !== repris) : [...sauts, { saut, correction }];
  changerDecalage(decalage + correction, Date.now());
}

export const decalageHorloge = (): number => decalage;

/** False while the offset is only the one stored by an earlier run. */
export const decalageConfirme = (): boolean => mesure;

let heureLocaleProche = false;

/** A local server runs on a PC of the house, whose clock is no measure for the others: it only says which day it is. */
export function entendreHeureLocale(heure: string | undefined): void {
  heureLocaleProche = Math.abs(Date.parse(heure ?? "") - maintenantServeur()) < ECART_HORLOGE_BLOQUANT;
}

/** Whether some server has agreed, in this run, on the day that this device believes in. */
export const jourConfirme = (): boolean => mesure || heureLocaleProche;

/** The corrected clock, in ms: what stamps every document. */
export function maintenantServeur(): number {
  suivreSauts();
  return Date.now() + decalage;
}

export function surDecalage(prevenir: () => void): () => void {
  ecouteurs.add(prevenir);
  return () => {
    ecouteurs.delete(prevenir);
  };
}

/** The offset, followed by the screen that calls it. */
export const useDecalageHorloge = (): number => useSyncExternalStore(surDecalage, decalageHorloge);

/**
 * When the screens were last drawn. All of them read this one: after a night's sleep, the frame would else still count by
 * yesterday beside a screen that opens today, and each would undo for ever the figures that they share.
 */
let instantDessine = 0;

function lireInstant(): number {
  instantDessine = maintenantServeur();
  return instantDessine;
}

/**
 * The corrected time in ms; the screen that calls it draws again every `pas` ms, on the stroke: what begins with a minute
 * shows with it.
 */
export function useMaintenant(pas = 15_000): number {
  const [, definirInstant] = useState(lireInstant);
  useEffect(() => {
    let minuterie: ReturnType<typeof setTimeout>;
    const attendre = () => {
      clearTimeout(minuterie);
      minuterie = setTimeout(lire, pas - (maintenantServeur() % pas));
    };
    const lire = () => {
      definirInstant(lireInstant());
      attendre();
    };
    attendre();
    const arreter = surDecalage(lire);
    return () => {
      clearTimeout(minuterie);
      arreter();
    };
  }, [pas]);
  return instantDessine;
}
