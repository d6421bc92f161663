/** What a paired device fetches before any screen shows: on half of it, people would act wrongly. */

import { type Base, baseOperations } from "@/core/data/bases";
import { horodatage } from "@/core/data/ecrireDocument";
import { noterPasse } from "@/core/data/passeConnu";
import { attendRetour, definirAJour, finAttente, noterRecu } from "@/core/data/retour";
import { lirePoste } from "@/core/device/poste";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { maisonCoupee } from "./attenteReseau";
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
import { repliquerEnContinu } from "./repliquer";
import { retenueEntre } from "./retenir";
import { optionsTirage } from "./selecteurReplication";
import { estEnRetard, trouverSource } from "./source";

/** Told how much of it is here. */
type SurAvance = (part: number) => void;

const ouvrirSource = (trouve: Awaited<ReturnType<typeof trouverSource>>): Base =>
  baseDistante(lirePoste()?.bases.operations ?? "", trouve?.adresse);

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
  const distante = ouvrirSource(await trouverSource());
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
  noterRecu();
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

/** After a night off, or days in a drawer: what came since, for as long as it comes. The live pull goes on with the rest. */
export async function tirerAbsence(surAvance: SurAvance): Promise<void> {
  const { tiree = null, rattrapage } = await lireConservation(baseOperations);
  noterPasse(rattrapage?.recents);
  if (!attendRetour()) return;
  let arreter = () => {};
  let fini = false;
  const tirer = async () => {
    const trouve = await trouverSource();
    const source = ouvrirSource(trouve);
    // A past from elsewhere first finds where to go on.
    if (fini || (rattrapage && rattrapage.source !== source.name)) return;
    await new Promise<void>((suite) => {
      let recu = false;
      arreter = repliquerEnContinu(source, baseOperations, optionsTirage(tiree), {
        surEtat: (etat) => {
          if (etat === "a-jour") definirAJour(!estEnRetard(trouve) && !maisonCoupee());
          // Without a line the screens open: each waits by itself for what it can't do without.
          if (etat === "a-jour" || (etat !== "en-cours" && !recu)) suite();
        },
        surLot: ({ docs_read, pending = 0 }) => {
          recu = true;
          surAvance(docs_read / (docs_read + pending));
        },
        retenue: retenueEntre(source, baseOperations),
      });
    });
  };
  await Promise.race([tirer().catch(() => {}), finAttente()]);
  fini = true;
  arreter();
}
