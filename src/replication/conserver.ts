import { type Base, baseOperations } from "@/core/data/bases";
import type { Collections } from "@/core/data/documents/collections";
import type { FenetreConservation } from "@/core/data/documents/gardes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { charger } from "@/core/data/magasin";
import { noterPasse } from "@/core/data/passeConnu";
import { obtenirJetonPoste, oublierJetonPoste } from "@/core/device/appelServeur";
import { decalageConfirme, maintenantServeur } from "@/core/device/horloge";
import { fenetreDatee, lireFenetre } from "./calculerFenetre";
import {
  type Conservation,
  couvre,
  detient,
  durablesDe,
  type Etendue,
  etendueDe,
  lireConservation,
  noterConservation,
} from "./conservation";
import { finDuFil, parcourirFil, type Sequence } from "./fil";
import { purgerHorsFenetre } from "./purgerHorsFenetre";
import { rapatrier } from "./rapatrier";
import { aSonTour, avancerRattrapage, commencerRattrapage, situerTirage } from "./rattrapage";
import { repliquer } from "./repliquer";
import { optionsTirage, selecteursPropres } from "./selecteurReplication";
import { rapatrierManquants } from "./tirages";

interface Tirage {
  /**
   * Starts the live pull of an extent, or leaves the one that runs; ends once it has brought all that there was. Without an
   * extent it stops.
   */
  suivre: (etendue?: Etendue) => Promise<void>;
  signal: AbortSignal;
}

/** Brings the operations that this device keeps. */
export async function conserver(distante: Base, tirage: Tirage): Promise<void> {
  const { suivre, signal } = tirage;
  const { tiree, rattrapage } = await lireConservation(baseOperations);
  if (signal.aborted) return;
  // Whatever is fetched beside rests on what the others did meanwhile. A past from elsewhere first finds where to go on.
  if (tiree !== undefined && (!rattrapage || rattrapage.source === distante.name)) await suivre(tiree);
  if (signal.aborted) return;
  const origine = await finDuFil(distante);
  // It also tells the time, from which the window follows.
  if (!decalageConfirme()) await obtenirJetonPoste().catch(() => {});
  await suivre(await aSonTour(signal, () => completer(distante, origine, tirage)));
  const { donnees, fenetre } = await lireFenetre();
  if (fenetre) {
    await tirerDurables(distante, fenetre);
    await rapatrierManquants(distante, fenetre, donnees);
  }
  await charger();
  if (!signal.aborted) noterPasse();
}

/** What this device keeps longer than it did, as payments since a starting balance that was dated back. */
async function tirerDurables(distante: Base, fenetre: FenetreConservation): Promise<void> {
  const { historique } = fenetre;
  const durables = durablesDe(fenetre);
  const note = await lireConservation(baseOperations);
  if (detient(note, durables)) return;
  // Balances wait for them. Without a note, an earlier version may have brought them all: nobody is held up.
  if (note.durables && !detient(note, { comptes: durables.comptes })) noterPasse(historique);
  const selecteur = { creeLe: { $lt: historique }, $or: selecteursPropres(durables) };
  for await (const { results } of parcourirFil(distante, { selecteur, depuis: 0 }))
    await rapatrier(
      baseOperations,
      distante,
      results.map(({ id }) => id),
    );
  await noterConservation(baseOperations, { durables });
}

/** Whether all that this device is to keep by now has come. */
function estComplete(note: Conservation, fenetre?: FenetreConservation): boolean {
  if (note.connue === undefined || !couvre(note.connue, etendueDe(fenetre))) return false;
  return !fenetre || detient(note, durablesDe(fenetre));
}

/**
 * Whatever makes this device keep more, as a longer history or an article back in use, asks for a pass at once. Until it
 * ends, nobody counts days that aren't here. Returns what ends it.
 */
export function surveillerFenetre(reprendre: () => void): () => void {
  let demandee = "";
  const verifier = async (donnees: Collections) => {
    const note = await lireConservation(baseOperations);
    const fenetre = fenetreDatee(donnees, maintenantServeur());
    // A pass that hasn't ended yet will see to it.
    if (!note.connue || !note.durables || note.rattrapage || estComplete(note, fenetre)) return;
    const voulue = JSON.stringify([etendueDe(fenetre), fenetre && durablesDe(fenetre)]);
    if (voulue === demandee) return;
    demandee = voulue;
    noterPasse(note.connue.historique);
    reprendre();
  };
  return donneesLocales.subscribe((donnees, avant) => {
    const change = donnees.parametres !== avant.parametres || donnees.articles !== avant.articles;
    if (change && avant.pret) verifier(donnees).catch(() => {});
  });
}

/**
 * Deletes the operations that this device no longer keeps. Only the central server says what is safe with it, and the time:
 * a wrong clock would take this week's sales for old ones.
 */
export async function liberer(centrale: Base): Promise<void> {
  // A token that is still good says nothing of a clock that was set since.
  oublierJetonPoste();
  await obtenirJetonPoste();
  if (!decalageConfirme()) return;
  const { fenetre } = await lireFenetre();
  // What it has been told to keep meanwhile has to come first.
  if (!fenetre || !estComplete(await lireConservation(baseOperations), fenetre)) return;
  await noterConservation(baseOperations, { connue: etendueDe(fenetre), durables: durablesDe(fenetre) });
  await purgerHorsFenetre(fenetre, centrale);
}

/** Without a line, a device goes on with what it has. */
export async function reprendrePasse(): Promise<void> {
  noterPasse((await lireConservation(baseOperations)).rattrapage?.recents);
}

/** Fetches what this device is to keep and lacks. Returns the extent to follow from then on. */
async function completer(distante: Base, origine: Sequence, { suivre, signal }: Tirage): Promise<Etendue> {
  signal.throwIfAborted();
  const { connue, ...note } = await lireConservation(baseOperations);
  const { fenetre } = await lireFenetre();
  const etendue = etendueDe(fenetre);
  let { rattrapage, tiree = etendue } = note;
  const suivie = note.tiree !== undefined && couvre(note.tiree, etendue);
  const enRoute = suivie && couvre(rattrapage?.voulue ?? null, etendue);
  const ailleurs = rattrapage && rattrapage.source !== distante.name;
  const complete = connue !== undefined && couvre(connue, etendue);
  if (rattrapage ? ailleurs || !enRoute : !complete) {
    rattrapage = await commencerRattrapage(distante, origine, connue);
    if (ailleurs || !suivie) {
      tiree = etendue;
      await situerTirage(distante, rattrapage, tiree);
      if (note.tiree !== undefined && !ailleurs) {
        // The pull of before must have come as far as the next one begins.
        await suivre();
        await repliquer(distante, baseOperations, optionsTirage(note.tiree)).catch((erreur) => {
          void suivre(note.tiree);
          throw erreur;
        });
      }
    }
    await noterConservation(baseOperations, { tiree, rattrapage });
  }
  if (rattrapage) {
    if (!signal.aborted) void suivre(tiree);
    noterPasse(rattrapage.recents);
    await avancerRattrapage(distante, { ...rattrapage, voulue: etendue }, { signal });
    // One that an earlier version began has left out the others.
    const { comptes } = fenetre ? durablesDe(fenetre) : {};
    const suivante = etendueDe((await lireFenetre()).fenetre);
    await noterConservation(baseOperations, {
      // The live pull may follow more than was fetched.
      connue: couvre(etendue, suivante) ? suivante : etendue,
      durables: { comptes },
      rattrapage: undefined,
    });
    // It may have been told meanwhile to keep more.
    return completer(distante, origine, { suivre, signal });
  }
  return tiree;
}
