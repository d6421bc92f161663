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

/** Longer than a device stays off, less than a mistake in the year. */
const ABSENCE_MAX = 300 * 86_400_000;

interface Releve {
  /** The offset, and the device's time when it was measured. */
  d: number;
  le: number;
  /** The corrected time when it was last noted; 0 when it never was. */
  vu: number;
  /** The device's time then. */
  ici: number;
}

let releve = lireReleve();
/** What the device's own clock has counted since that note; nothing when it began anew meanwhile. */
const compte = Date.now() - releve.ici;
const ecoule = compte >= 0 && compte < ABSENCE_MAX ? compte : undefined;
let decalage = decalageInitial(releve);
let mesure = false;
let ecartConnu = ecartHorloges();
const ecouteurs = new Set<() => void>();

/** A jump of the device's clock that may be taken back, with what it has changed of the offset. */
interface Saut {
  saut: number;
  correction: number;
  /** It was at least that long. */
  estime?: boolean;
}

const estime = decalage !== releve.d && decalage !== 0;
const depuisVu = Date.now() + decalage - releve.vu;
/** How long the device was off before this start, in ms. It may have woken up before it went off: then nobody knows. */
export const dureeEteint =
  (estime && ecoule === undefined) || depuisVu < -SAUT_HORLOGE ? Number.POSITIVE_INFINITY : depuisVu;
let sauts = sautsAReprendre(decalage, estime);

function lireReleve(): Releve {
  const { d, le, vu, ici } = (lireJson(lireCle(CLE_DECALAGE)) ?? {}) as Partial<Releve>;
  const lire = (valeur: unknown) => (Number.isFinite(valeur) ? (valeur as number) : 0);
  return { d: lire(d), le: lire(le), vu: lire(vu), ici: lire(ici) };
}

/** Nobody leaves a device alone for so long: its clock was set years ahead, or the correction is no longer needed. */
function tropTard(instant: number): boolean {
  return releve.vu > 0 && instant - releve.vu > ABSENCE_MAX;
}

/**
 * An old PC whose battery is dead wakes up years back each morning: its sales would be among the old ones that devices
 * don't keep. Its time goes on from where it was. One that was put right while it was off needs no correction any more.
 */
function decalageInitial({ d, le, vu }: Releve): number {
  const ici = Date.now();
  const plausible = [d, 0].find((essaye) => ici + essaye > le + d - SAUT_HORLOGE && !tropTard(ici + essaye));
  return plausible ?? Math.max(le + d, vu + (ecoule ?? 0)) - ici;
}

function noter(d: number, le: number, vu = Date.now() + d): void {
  releve = { d, le, vu, ici: Date.now() };
  ecrireCle(CLE_DECALAGE, JSON.stringify(releve));
}

/** To call from time to time: a start without a network may have to go on from here. */
export const noterHeure = (): void => noter(releve.d, releve.le, maintenantServeur());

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
  noter(ecart, t1);
  changerDecalage(ecart);
}

function changerDecalage(ecart: number): void {
  if (ecart === decalage) return;
  decalage = ecart;
  // The time may be asked for while a screen draws.
  queueMicrotask(() => {
    for (const prevenir of ecouteurs) prevenir();
  });
}

/** A wrong clock may be put right while the network is away. */
function sautsAReprendre(ecart: number, estime = false): Saut[] {
  return ecart ? [{ saut: -ecart, correction: ecart, estime }] : [];
}

/**
 * A clock that is set back while no server can tell the time must not take the sales with it. One that runs ahead may
 * only have let the device sleep: it is believed, unless it takes back an earlier jump or lands years away.
 */
function suivreSauts(): void {
  const ecart = ecartHorloges();
  const saut = ecart - ecartConnu;
  ecartConnu = ecart;
  // Without a server, nothing would ever take the correction back.
  if (Math.abs(saut) < SAUT_HORLOGE || !estRelieServeur()) return;
  const precision = Math.min(PRECISION_REGLAGE, Math.abs(saut) / 2);
  const repris = sauts.find((ancien) => {
    const reste = ancien.saut + saut;
    return reste > -precision && reste < (ancien.estime ? ABSENCE_MAX : precision);
  });
  const correction = repris
    ? -repris.correction
    : tropTard(Date.now() + decalage)
      ? -saut
      : Math.max(0, -saut);
  sauts = repris ? sauts.filter((ancien) => ancien !== repris) : [...sauts, { saut, correction }];
  if (!correction) return;
  noter(decalage + correction, Date.now());
  changerDecalage(decalage + correction);
}

export const decalageHorloge = (): number => decalage;

/** False while the offset is only the one stored by an earlier run. */
export const decalageConfirme = (): boolean => mesure;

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

/** To call before the screens draw what was just written: it would lie ahead of them. */
export function lireInstant(): number {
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
