import { obtenirJetonPoste } from "@/core/device/appelServeur";
import { decalageConfirme, maintenantServeur } from "@/core/device/horloge";
import { debutJourUtc } from "@/core/settings/jours";
import { type Base, baseOperations } from "../bases";
import { horodatage } from "../ecrireDocument";
import { charger } from "../magasin";
import { noterPasse } from "../passeConnu";
import { noterRetour, retourEnCours, revientDeLoin } from "./attenteReseau";
import { lireFenetre } from "./calculerFenetre";
import {
  couvre,
  type Etendue,
  etendueDe,
  filLu,
  lireConservation,
  noterConservation,
  noterFil,
} from "./conservation";
import { finDuFil, type Sequence } from "./fil";
import { purgerHorsFenetre } from "./purgerHorsFenetre";
import { aSonTour, avancerRattrapage, commencerRattrapage, situerTirage } from "./rattrapage";
import { repliquer } from "./repliquer";
import { optionsTirage } from "./selecteurReplication";
import { copier, rapatrierManquants, tirerSuites } from "./tirages";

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
  const { tiree } = await lireConservation(baseOperations);
  if (signal.aborted) return;
  const retour = tiree !== undefined && revientDeLoin();
  if (tiree !== undefined) void suivre(tiree);
  const origine = await finDuFil(distante);
  // It also tells the time, from which the window follows.
  if (!decalageConfirme()) await obtenirJetonPoste().catch(() => {});
  if (retour) {
    const instant = horodatage();
    noterPasse(instant);
    noterRetour(instant);
    // The live pull begins with the oldest of what is missing.
    await tirerSuites(distante);
    await copier(
      distante,
      { creeLe: { $gte: debutJourUtc(maintenantServeur()) } },
      (await filLu(distante)) ?? 0,
    );
  }
  await suivre(await aSonTour(signal, () => completer(distante, origine, tirage)));
  const { donnees, fenetre } = await lireFenetre();
  if (fenetre) await rapatrierManquants(distante, fenetre, donnees);
  await charger();
  if (signal.aborted) return;
  noterPasse();
  await noterFil(distante, origine);
}

/**
 * Deletes the operations that this device no longer keeps. Only the central server says what is safe with it, and the time:
 * a wrong clock would take this week's sales for old ones.
 */
export async function liberer(centrale: Base): Promise<void> {
  await obtenirJetonPoste();
  const { fenetre } = await lireFenetre();
  if (!fenetre) return;
  await noterConservation(baseOperations, { connue: etendueDe(fenetre) });
  await purgerHorsFenetre(fenetre, centrale);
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
