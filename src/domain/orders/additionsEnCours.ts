import { ajoutsDepuis } from "@/core/data/ajouts";
import { morceaux } from "@/core/data/cadence";
import type { Collections } from "@/core/data/documents/collections";
import type { Cloture, Commande, Ligne } from "@/core/data/documents/ventes";
import { preparerIndex } from "@/core/data/indexer";
import { indexer, memoriserListes, sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import {
  commandeParId,
  commandePrincipale,
  commandesOuvertes,
  commandesOuvertesTable,
  estCloturee,
  tableDeCommande,
  trierParNumero,
} from "./commandes";
import { montantGarde } from "./compteAddition";
import { lignesActives } from "./etatsLignes";
import { totauxCommande } from "./totauxCommande";

/** What can make a settled bill owe money again, merges aside. */
const SOURCES = [
  "commandes",
  "lignes",
  "annulations",
  "remises",
  "paiements",
  "retours",
  "clotures",
] as const;
type Sources = Pick<Collections, (typeof SOURCES)[number] | "fusions">;

/** Orders that something was added to; nothing when more than that happened, such as a bill that loses an order. */
function commandesTouchees(avant: Sources, apres: Sources): string[] | undefined {
  if (avant.fusions !== apres.fusions) return;
  const fusions = indexer(apres.fusions, "commandeId");
  const changeAddition = ({ commandeId, dansCommandeId }: Cloture) =>
    dansCommandeId && dansCommandeId !== (fusions.get(commandeId)?.at(-1)?.dansCommandeId ?? commandeId);
  if (ajoutsDepuis(avant.clotures, apres.clotures)?.some(changeAddition)) return;
  const touchees: string[] = [];
  for (const source of SOURCES) {
    const ajouts = ajoutsDepuis<{ _id: string; commandeId?: string }>(avant[source], apres[source]);
    if (!ajouts) return;
    for (const { _id, commandeId = _id } of ajouts) touchees.push(commandeId);
  }
  return touchees;
}

/** Whether an order has more articles than payments: almost every settled one is out of the question after two lists. */
const estSuspecte = (donnees: Collections, commandeId: string): boolean =>
  sommeDe(indexer(donnees.lignes, "commandeId").get(commandeId) ?? [], montantLigne) >
  montantGarde(donnees, [commandeId]);

/** Settled, and owing money again for what another device had added to it. */
export const estRouverte = (donnees: Collections, commandeId: string): boolean =>
  estCloturee(donnees, commandeId) && totauxCommande(donnees, commandeId).reste > 0;

/** Devices in touch hear of each other sooner. */
const DELAI_RESEAU_MS = 60_000;

/** Whether a settled bill owes money because some device had no network, and not for what was added a moment later. */
export function completeeHorsReseau(donnees: Collections, commandeId: string): boolean {
  const cloture = indexer(donnees.clotures, "commandeId").get(commandeId)?.[0];
  if (!cloture) return false;
  const enContact = ({ appareil, creeLe }: Ligne) => {
    const ecart = Date.parse(creeLe) - Date.parse(cloture.creeLe);
    return Math.abs(ecart) < DELAI_RESEAU_MS || (ecart > 0 && appareil === cloture.appareil);
  };
  const ajoutees = lignesActives(donnees, commandeId).filter(enContact);
  return totauxCommande(donnees, commandeId).reste > sommeDe(ajoutees, montantLigne);
}

/** Thousands of bills are settled in a month: after the first time, only those that something came to are read again. */
function suivreRouvertes() {
  let vues: Sources | undefined;
  let dues: readonly Commande[] = [];

  function* parcourir(donnees: Collections): Generator<void> {
    const touchees = vues && commandesTouchees(vues, donnees);
    const candidates = touchees
      ? [...dues.map(({ _id }) => _id), ...touchees]
      : [...donnees.clotures, ...donnees.fusions].map(({ commandeId }) => commandeId);
    const principales = new Set<string>();
    for (const ids of morceaux(candidates)) {
      for (const id of ids)
        if (touchees || estSuspecte(donnees, id)) principales.add(commandePrincipale(donnees, id));
      yield;
    }
    const suivantes: Commande[] = [];
    for (const ids of morceaux([...principales])) {
      for (const id of ids) {
        const commande = estRouverte(donnees, id) && commandeParId(donnees, id);
        if (commande) suivantes.push(commande);
      }
      yield;
    }
    const { commandes, lignes, annulations, remises, paiements, retours, clotures, fusions } = donnees;
    vues = { commandes, lignes, annulations, remises, paiements, retours, clotures, fusions };
    if (suivantes.length || dues.length) dues = suivantes;
  }

  return {
    parcourir,
    lire: memoriserListes((donnees): readonly Commande[] => {
      for (const _ of parcourir(donnees));
      return dues;
    }),
  };
}

/**
 * Settled bills that owe money again: a device out of touch had sent them articles that the till did not know of when it
 * took the payment.
 */
const { parcourir, lire: additionsRouvertes } = suivreRouvertes();

/** What open bills rest on ahead of time, in pieces. */
export function* preparerAdditions(donnees: Collections): Generator<void> {
  yield* preparerIndex(donnees.paiements, "commandeId");
  commandesOuvertes(donnees);
  yield;
  yield* parcourir(donnees);
}

/** Bills that are not settled, or not wholly, each by its main order. */
export const additionsEnCours = (donnees: Collections): readonly Commande[] => {
  const rouvertes = additionsRouvertes(donnees);
  return rouvertes.length ? [...commandesOuvertes(donnees), ...rouvertes] : commandesOuvertes(donnees);
};

/** Those of a table, by their number. */
export function additionsTable(donnees: Collections, tableId: string): Commande[] {
  const ouvertes = commandesOuvertesTable(donnees, tableId);
  const rouvertes = additionsRouvertes(donnees).filter(
    ({ _id }) => tableDeCommande(donnees, _id) === tableId,
  );
  return rouvertes.length ? trierParNumero(donnees, [...ouvertes, ...rouvertes]) : ouvertes;
}
