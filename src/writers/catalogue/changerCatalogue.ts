import { baseCatalogue, baseOperations } from "@/core/data/bases";
import { noterVersions, revisionSuivante } from "@/core/data/dernieresVersions";
import type { Collections } from "@/core/data/documents/collections";
import { cleId } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { estConflit, horodatage, journaliserApres, nomAppareil, nouvelId } from "@/core/data/ecrireDocument";
import { lireListes } from "@/core/data/magasin";
import { sousCodeGestion } from "@/core/device/codeGestion";
import { estRelieServeur } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { appliquerRegle, type Contexte, type Regle } from "@/domain/catalogue/gestion/regle";
import { ecrireEnLot } from "../ecriture";

const contexteDe = (parId: IdPersonne, tirer = nouvelId): Contexte => ({
  parId,
  maintenant: horodatage(),
  appareil: nomAppareil(),
  nouvelId: tirer,
});

async function appliquer<C, R>(regle: Regle<C, R>, demande: C, parId: IdPersonne): Promise<R> {
  const contexte = contexteDe(parId);
  const decision = appliquerRegle(regle, await lireListes(), demande, contexte);
  const { fiches, retiree, faits = [], journal, reponse } = decision;
  // First: a cost that changes without its date would move the value of what was bought before.
  await ecrireEnLot(faits, baseOperations);
  try {
    await ecrireEnLot(fiches, baseCatalogue);
    if (retiree) await baseCatalogue.remove(retiree as PouchDB.Core.RemoveDocument);
  } catch (erreur) {
    // Another window was quicker. What only changes records is decided again from theirs.
    if (estConflit(erreur) && !faits.length && fiches.every(({ _rev }) => _rev))
      return appliquer(regle, demande, parId);
    throw erreur;
  }
  if (journal) await journaliserApres(parId, journal.action, journal.detail);
  return reponse;
}

/** Runs actions one after the other, so that each finds what the one before it left. */
export function fileAttente() {
  let dernier: Promise<unknown> = Promise.resolve();
  return <R>(action: () => Promise<R>): Promise<R> => {
    const suivant = dernier.then(action);
    dernier = suivant.catch(() => {});
    return suivant;
  };
}

const chacunSonTour = fileAttente();

/** A request as the server would read it: a field that is undefined isn't there. */
const commeRecue = <C>(demande: C): C => JSON.parse(JSON.stringify(demande));

/** What the server has just made of the records known before, as the same rule tells it: nobody waits for it to come back. */
function accueillir<C, R>(
  regle: Regle<C, R>,
  connues: Collections,
  demande: C,
  { parId, reponse }: { parId: IdPersonne; reponse: R },
) {
  const { id } = (reponse ?? {}) as { id?: string };
  try {
    const contexte = contexteDe(parId, id ? () => cleId(id) : undefined);
    const { fiches, retiree } = appliquerRegle(regle, connues, demande, contexte);
    // The server has drawn the ids of what it made along with another record.
    const dites = fiches.filter(({ _id, _rev }) => _rev || (_id === id && fiches.length === 1));
    noterVersions([
      ...dites.map((fiche) => ({ fiche: { ...fiche, _rev: revisionSuivante(fiche) } })),
      ...(retiree ? [{ fiche: { ...retiree, _rev: revisionSuivante(retiree) }, retiree: true }] : []),
    ]);
  } catch {
    // This device doesn't have yet what the server went by.
  }
}

/**
 * Makes a change where the catalogue is kept: on a paired device the server does, under the code of the signed-in person;
 * otherwise this device.
 */
export async function changerCatalogue<C, R>(
  enLigne: (demande: C) => Promise<R>,
  regle: Regle<C, R>,
  demande: C,
  parId: IdPersonne,
): Promise<R> {
  if (!estRelieServeur()) return chacunSonTour(() => appliquer(regle, commeRecue(demande), parId));
  const connues = donneesLocales.getState();
  const reponse = await sousCodeGestion(() => enLigne(demande));
  accueillir(regle, connues, commeRecue(demande), { parId, reponse });
  return reponse;
}

/** What exists only on the server. */
export const enLigneSeulement =
  <A extends unknown[], R>(appeler: (...valeurs: A) => Promise<R>) =>
  async (...valeurs: A): Promise<R> => {
    if (!estRelieServeur())
      throw new Error(
        traduire("Disponible quand l’établissement est relié au serveur Mavek (pas en démonstration)."),
      );
    return sousCodeGestion(() => appeler(...valeurs));
  };
