import { useEffect, useState, useSyncExternalStore } from "react";
import { ecrireCle, lireCle, lireJson } from "./stockage";

const CLE_DECALAGE = "mavek_decalage_horloge";
/** Below it, a difference says more about the network than about the clocks. */
const ECART_IGNORE = 5_000;

export const ECART_HORLOGE_ALERTE = 2 * 60_000;
export const ECART_HORLOGE_BLOQUANT = 5 * 60_000;

let decalage = lireDecalage();
let mesure = false;
const ecouteurs = new Set<() => void>();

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
  if (ecart === decalage) return;
  decalage = ecart;
  ecrireCle(CLE_DECALAGE, JSON.stringify({ d: ecart, le: t1 }));
  for (const prevenir of ecouteurs) prevenir();
}

export const decalageHorloge = (): number => decalage;

/** False while the offset is only the one stored by an earlier run. */
export const decalageConfirme = (): boolean => mesure;

/** Changes only when the device's clock is set, or the device sleeps; by less than `SAUT_HORLOGE` it was only adjusted. */
export const ecartHorloges = (): number => Date.now() - performance.now();
export const SAUT_HORLOGE = 5_000;

/** The corrected clock, in ms: what stamps every document. */
export const maintenantServeur = (): number => Date.now() + decalage;

export function surDecalage(prevenir: () => void): () => void {
  ecouteurs.add(prevenir);
  return () => {
    ecouteurs.delete(prevenir);
  };
}

/** The offset, followed by the screen that calls it. */
export { useDecalageHorloge as decalageHorlogeCourant };

const useDecalageHorloge = (): number => useSyncExternalStore(surDecalage, decalageHorloge);

/** The corrected time in ms, read again every `intervalle` ms while the screen that calls it shows. */
export { useInstant as instantCourant };

function useInstant(intervalle = 15_000): number {
  const [instant, definirInstant] = useState(maintenantServeur);
  useEffect(() => {
    const lire = () => definirInstant(maintenantServeur());
    const minuterie = setInterval(lire, intervalle);
    const arreter = surDecalage(lire);
    return () => {
      clearInterval(minuterie);
      arreter();
    };
  }, [intervalle]);
  return instant;
}
