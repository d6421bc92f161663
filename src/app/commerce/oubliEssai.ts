/** For tests: what a device still knows once it has forgotten a day. */

import { COLLECTIONS, COLLECTIONS_CATALOGUE } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import { decalerJour } from "@/core/settings/jours";
import { comptesClients } from "@/domain/customers/comptesClients";
import { comptesFidelite } from "@/domain/offers/fidelite";
import { estFusionnee } from "@/domain/orders/commandes";
import { avancesClients } from "@/domain/orders/compteAddition";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { fenetreDesDonnees } from "@/replication/calculerFenetre";
import { dansFenetre } from "@/replication/dansFenetre";

/** The lists as a purge leaves them, of a device that keeps all from a day on. */
export function oublierAvant(donnees: Collections, jour: Jour): Collections {
  const [parametres] = donnees.parametres;
  const unJour = { ...parametres, parametres: { historique: 1 } };
  const fenetre = fenetreDesDonnees(
    { ...donnees, parametres: [unJour] } as unknown as Collections,
    Date.parse(`${decalerJour(jour)}T00:00:00.000Z`),
  );
  const gardes = COLLECTIONS.map((nom) => {
    const liste: readonly DocumentBase[] = donnees[nom];
    return [nom, COLLECTIONS_CATALOGUE.has(nom) ? liste : liste.filter((un) => dansFenetre(un, fenetre!))];
  });
  return Object.fromEntries(gardes);
}

/** What people owe the house, and what it owes them. */
export const dettes = (donnees: Collections) => ({
  additions: donnees.commandes.flatMap(({ _id }) => {
    const { reste, enTrop, aVendre } = totauxCommande(donnees, _id);
    const due = !estFusionnee(donnees, _id) && (reste || enTrop || aVendre);
    return due ? [{ _id, reste, enTrop, aVendre }] : [];
  }),
  avances: avancesClients(donnees),
  comptes: [...comptesClients(donnees)].map(([id, { du }]) => [id, du]),
  points: [...comptesFidelite(donnees)].map(([id, { solde }]) => [id, solde]),
});
