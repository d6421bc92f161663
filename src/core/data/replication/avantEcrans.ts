/** What a paired device fetches before any screen shows: on half of it, people would act wrongly. */

import { lirePoste } from "@/core/device/poste";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { type Base, baseOperations } from "../bases";
import { horodatage } from "../ecrireDocument";
import { noterPasse } from "../passeConnu";
import { noterReception, noterRetour, retourEnCours, revientDeLoin } from "./attenteReseau";
import { baseDistante } from "./baseDistante";
import { lireFenetre } from "./calculerFenetre";
import { type Conservation, etendueDe, lireConservation, noterConservation } from "./conservation";
import { finDuFil } from "./fil";
import {
  aSonTour,
  avancerRattrapage,
  commencerRattrapage,
  ETAPES_AVANT_ECRANS,
  situerTirage,
} from "./rattrapage";
import { repliquer } from "./repliquer";
import { optionsTirage } from "./selecteurReplication";
import { trouverSource } from "./source";
import { tirerSuites } from "./tirages";

/** Told how much of it is here. */
type SurAvance = (part: number) => void;

const ouvrirSource = async (): Promise<Base> =>
  baseDistante(lirePoste()?.bases.operations ?? "", (await trouverSource())?.adresse);

/** Also before there were notes: whatever it held was enough to work with. */
async function aDejaServi({ connue, tiree, rattrapage }: Conservation): Promise<boolean> {
  if (connue !== undefined || tiree !== undefined) return true;
  return !rattrapage && (await baseOperations.info()).doc_count > 0;
}

const CLE_PREMIERE_FOIS = "mavek_premiere_fois";

/** Whether a first download was cut short, told without opening the largest database. */
export const premiereFoisEnCours = (): boolean => lireCle(CLE_PREMIERE_FOIS) !== null;

/** On a device that never worked: what is open now, and what came lately. */
export async function tirerOperationsOuvertes(surAvance: SurAvance): Promise<void> {
  if (await aDejaServi(await lireConservation(baseOperations))) return;
  ecrireCle(CLE_PREMIERE_FOIS, "1");
  noterPasse(horodatage());
  surAvance(0);
  await avecPatience(surAvance, (avancer) => aSonTour(undefined, () => tirerDebut(avancer)));
  ecrireCle(CLE_PREMIERE_FOIS, null);
}

async function tirerDebut(surAvance: SurAvance): Promise<void> {
  const note = await lireConservation(baseOperations);
  // Another window was at it.
  if (await aDejaServi(note)) return noterPasse(note.rattrapage?.recents);
  const distante = await ouvrirSource();
  const depart =
    note.rattrapage?.source === distante.name
      ? note.rattrapage
      : await commencerRattrapage(distante, await finDuFil(distante));
  // Before the first document: a database with some in it and no note has served.
  await noterConservation(baseOperations, { rattrapage: depart });
  const rattrapage = await avancerRattrapage(distante, depart, { jusqua: ETAPES_AVANT_ECRANS, surAvance });
  const tiree = etendueDe((await lireFenetre()).fenetre);
  await situerTirage(distante, rattrapage, tiree);
  await noterConservation(baseOperations, { tiree });
  noterPasse(rattrapage.recents);
}

const ESSAIS = 8;
const PAUSE = 2_000;

/** A poor network cuts a long download more than once: only tries that bring nothing count. */
async function avecPatience(surAvance: SurAvance, tirer: (surAvance: SurAvance) => Promise<void>) {
  for (let essai = 1; ; essai++)
    try {
      return await tirer((part) => {
        essai = 1;
        surAvance(part);
      });
    } catch (erreur) {
      if (essai >= ESSAIS || navigator.onLine === false) throw erreur;
      await new Promise((suite) => setTimeout(suite, PAUSE));
    }
}

/** Nobody waits longer for a line that gives nothing. */
const SILENCE = 15_000;

/** After days in a drawer: what came since. Without a line the device goes on with what it has. */
export async function tirerAbsence(surAvance: SurAvance): Promise<void> {
  const { tiree = null, rattrapage } = await lireConservation(baseOperations);
  noterPasse(rattrapage?.recents ?? retourEnCours());
  if (rattrapage || !revientDeLoin()) return;
  const retour = horodatage();
  noterPasse(retour);
  const arret = new AbortController();
  const { signal } = arret;
  let vivant = performance.now();
  const veille = setInterval(() => performance.now() - vivant > SILENCE && arret.abort(), SILENCE / 10);
  const surLot = ({ docs_read = 0, pending = 0 }) => {
    vivant = performance.now();
    surAvance(docs_read / (docs_read + pending));
  };
  const tirer = async () => {
    const source = await ouvrirSource();
    await finDuFil(source);
    // Somebody answers: from the first document on, wherever this is cut, the device knows a part.
    noterRetour(retour);
    await tirerSuites(source, async () => {
      vivant = performance.now();
    });
    await repliquer(source, baseOperations, optionsTirage(tiree), { surLot, signal });
    if (!signal.aborted) noterReception();
  };
  const silence = new Promise<void>((suite) => signal.addEventListener("abort", () => suite()));
  await Promise.race([tirer(), silence]).catch(() => {});
  clearInterval(veille);
  if (!signal.aborted) noterPasse(retourEnCours());
}
