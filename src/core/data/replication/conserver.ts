import { obtenirJetonPoste } from "@/core/device/appelServeur";
import { decalageConfirme, jourConfirme } from "@/core/device/horloge";
import { type Base, baseOperations } from "../bases";
import { collectionDe } from "../collections";
import type { DocumentBase } from "../documents/commun";
import type { FenetreConservation } from "../documents/gardes";
import { donneesLocales } from "../donneesLocales";
import { indexerParId } from "../listes";
import { calculerFenetre } from "./calculerFenetre";
import { couvre, type Etendue, etendueDe, lireConservation, noterConservation } from "./conservation";
import { premierTirage, tirerLiens } from "./premiersTirages";
import { purgerHorsFenetre } from "./purgerHorsFenetre";
import { rapatrier, retablir } from "./rapatrier";
import { selecteurReplication } from "./selecteurReplication";

/**
 * Brings the operations that this device keeps, then deletes those that it no longer keeps. `suivre` starts the live
 * pull of an extent, or leaves the one that runs. Any failure ends the round before the purge, which also waits while
 * what the remote holds isn't safe there (`garantie`).
 */
export async function conserver(
  distante: Base,
  suivre: (etendue: Etendue) => void,
  perimee: () => boolean,
  garantie: () => boolean,
): Promise<void> {
  const { tiree, purgee } = await lireConservation(baseOperations);
  if (perimee()) return;
  if (tiree !== undefined) suivre(tiree);
  const echec = await premierTirage(distante).then(
    () => undefined,
    (erreur) => ({ erreur }),
  );
  if (perimee()) return;
  if (echec && tiree !== undefined) throw echec.erreur;

  const heureSure = await horlogeSure();
  let fenetre = await calculerFenetre();
  const etendue = etendueDe(fenetre);
  const elargie = tiree === undefined || !couvre(tiree, etendue);
  if (perimee()) return;
  if (elargie) suivre(etendue);
  if (echec) throw echec.erreur;

  if (purgee !== undefined && !couvre(purgee, etendue)) {
    await retablir(baseOperations, distante, fenetre && selecteurReplication(fenetre));
    await noterConservation(baseOperations, { purgee: etendue });
  }
  if (elargie) {
    if (fenetre) await tirerLiens(distante, fenetre);
    await noterConservation(baseOperations, { tiree: etendue });
  }
  if (elargie) fenetre = await calculerFenetre();
  if (fenetre && (await rapatrierManquants(distante, fenetre))) fenetre = await calculerFenetre();
  if (!fenetre || !heureSure || !garantie() || perimee()) return;
  await noterConservation(baseOperations, { purgee: etendueDe(fenetre) });
  await purgerHorsFenetre(fenetre, distante);
}

/** Documents that what is kept needs, and that never came or were purged. Returns how many came. */
async function rapatrierManquants(distante: Base, fenetre: FenetreConservation): Promise<number> {
  const { misesDeCote, bases = [], liens = [] } = fenetre;
  // Also of old orders that seem open: a purge may have taken their closing first.
  const { toutes = [], ouvertes = [] } = misesDeCote ?? {};
  const clotures = [...toutes, ...ouvertes].map((id) => `cloture:${id}`);
  const attendus = new Set([...bases, ...clotures, ...ouvertes, ...liens]);
  const donnees = donneesLocales.getState();
  const present = (id: string) => {
    const collection = collectionDe(id);
    return !!collection && indexerParId<DocumentBase>(donnees[collection]).has(id);
  };
  return rapatrier(
    baseOperations,
    distante,
    [...attendus].filter((id) => !present(id)),
  );
}

/** A wrong clock would take this week's sales for old ones: a server must have agreed with it in this run. */
async function horlogeSure(): Promise<boolean> {
  if (!decalageConfirme()) await obtenirJetonPoste().catch(() => {});
  return jourConfirme();
}
