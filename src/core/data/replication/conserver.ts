import { obtenirJetonPoste } from "@/core/device/appelServeur";
import { decalageConfirme, jourConfirme, maintenantServeur } from "@/core/device/horloge";
import { debutJourUtc } from "@/core/settings/jours";
import { type Base, baseOperations } from "../bases";
import { horodatage } from "../ecrireDocument";
import { charger } from "../magasin";
import { noterPasse } from "../passeConnu";
import { noterRetour, retourEnCours, revientDeLoin } from "./attenteReseau";
import { lireFenetre } from "./calculerFenetre";
import { couvre, type Etendue, etendueDe, lireConservation, noterConservation } from "./conservation";
import { finDuFil, type Sequence } from "./fil";
import { purgerHorsFenetre } from "./purgerHorsFenetre";
import { aSonTour, avancerRattrapage, commencerRattrapage, situerTirage } from "./rattrapage";
import { repliquer } from "./repliquer";
import { optionsTirage } from "./selecteurReplication";
import { copier, rapatrierManquants } from "./tirages";

interface Tirage {
  /**
   * Starts the live pull of an extent, or leaves the one that runs; ends once it has brought all that there was. Without an
   * extent it stops.
   */
  suivre: (etendue?: Etendue) => Promise<void>;
  signal: AbortSignal;
  /** Whether what the remote holds is safe there. */
  garantie: () => boolean;
}

/**
 * Brings the operations that this device keeps, then deletes those that it no longer keeps. Any failure ends the round before
 * the purge.
 */
export async function conserver(distante: Base, tirage: Tirage): Promise<void> {
  const { suivre, signal, garantie } = tirage;
  const { tiree } = await lireConservation(baseOperations);
  if (signal.aborted) return;
  const retour = tiree !== undefined && revientDeLoin();
  if (tiree !== undefined) void suivre(tiree);
  // Whoever answers also tells the time, from which the window follows.
  const origine = await finDuFil(distante);
  const heureSure = await horlogeSure();
  if (retour) {
    const instant = horodatage();
    noterPasse(instant);
    noterRetour(instant);
    // The live pull begins with the oldest of what is missing.
    await copier(distante, { creeLe: { $gte: debutJourUtc(maintenantServeur()) } }, 0);
  }
  await suivre(await aSonTour(signal, () => completer(distante, origine, tirage)));
  let { donnees, fenetre } = await lireFenetre();
  if (fenetre && (await rapatrierManquants(distante, fenetre, donnees))) ({ fenetre } = await lireFenetre());
  await charger();
  if (signal.aborted) return;
  noterPasse();
  if (!fenetre || !heureSure || !garantie()) return;
  await noterConservation(baseOperations, { connue: etendueDe(fenetre) });
  await purgerHorsFenetre(fenetre, distante);
}

/** Without a line, a device goes on with what it has. */
export async function reprendrePasse(): Promise<void> {
  noterPasse((await lireConservation(baseOperations)).rattrapage?.recents ?? retourEnCours());
}

/** Fetches what this device is to keep and lacks. Returns the extent to follow from then on. */
async function completer(distante: Base, origine: Sequence, { suivre, signal }: Tirage): Promise<Etendue> {
  const { connue, ...note } = await lireConservation(baseOperations);
  const etendue = etendueDe((await lireFenetre()).fenetre);
  let { rattrapage, tiree = etendue } = note;
  const suivie = note.tiree !== undefined && couvre(note.tiree, etendue);
  const ailleurs = rattrapage && rattrapage.source !== distante.name;
  const complete = connue !== undefined && couvre(connue, etendue);
  if (rattrapage ? ailleurs || !suivie : !complete) {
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
    await avancerRattrapage(distante, rattrapage, { signal });
    await noterConservation(baseOperations, { connue: tiree, rattrapage: undefined });
  }
  return tiree;
}

/** A wrong clock would take this week's sales for old ones: a server must have agreed with it in this run. */
async function horlogeSure(): Promise<boolean> {
  if (!decalageConfirme()) await obtenirJetonPoste().catch(() => {});
  return jourConfirme();
}
