import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { IdPersonne } from "@/core/data/documents/formes";
import { estConflit, horodatage, journaliserApres, nomAppareil, nouvelId } from "@/core/data/ecrireDocument";
import { lireListes } from "@/core/data/magasin";
import { sousCodeGestion } from "@/core/device/codeGestion";
import { estRelieServeur } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { appliquerRegle, type Regle } from "@/domain/catalogue/gestion/regle";
import { ecrireEnLot } from "../ecriture";

async function appliquer<C, R>(regle: Regle<C, R>, demande: C, parId: IdPersonne): Promise<R> {
  const contexte = { parId, maintenant: horodatage(), appareil: nomAppareil(), nouvelId };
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
export const commeRecue = <C>(demande: C): C => JSON.parse(JSON.stringify(demande));

/**
 * Makes a change where the catalogue is kept: on a paired device the server does, under the code of the signed-in person;
 * otherwise this device.
 */
export const changerCatalogue = <C, R>(
  enLigne: (demande: C) => Promise<R>,
  regle: Regle<C, R>,
  demande: C,
  parId: IdPersonne,
): Promise<R> =>
  estRelieServeur()
    ? sousCodeGestion(() => enLigne(demande))
    : chacunSonTour(() => appliquer(regle, commeRecue(demande), parId));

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
