/** What a table asks its guests to spend: what they ordered counts, whatever discount they were given. */

import { filtreStable } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexer, indexerParId, sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { commandePrincipale, estCloturee, groupeCommandes, tableDeCommande } from "./commandes";
import { idLigneRang } from "./construireLignes";
import { idRetrait, lignesActives, lignesGroupe, quantitesPayees, STATION_MINIMUM } from "./etatsLignes";
import { totauxCommande } from "./totauxCommande";

const PREFIXE_MINIMUM = "minimum:";
export const produitMinimum = (tableId: string): string => `${PREFIXE_MINIMUM}${tableId}`;

const estComplement = (ligne: Ligne): ligne is Ligne => ligne.station === STATION_MINIMUM;

const minimumDe = ({ tables }: Collections, tableId: string): number =>
  indexerParId(tables).get(tableId)?.minimum ?? 0;

/** The articles of a bill, and what was added to bring it to the minimum. */
function consommation(donnees: Collections, commandeId: string) {
  const lignes = lignesActives(donnees, commandeId);
  const ajoute = sommeDe(lignes.filter(estComplement), montantLigne);
  return { ajoute, consomme: sommeDe(lignes, montantLigne) - ajoute };
}

export interface MinimumAddition {
  tableId: string;
  /** 0 for a table that asks nothing. */
  minimum: number;
  consomme: number;
  /** Neither ordered nor added to the bill yet. */
  manque: number;
}

export function minimumAddition(donnees: Collections, commandeId: string): MinimumAddition {
  const tableId = tableDeCommande(donnees, commandeId);
  const minimum = minimumDe(donnees, tableId);
  const { ajoute, consomme } = consommation(donnees, commandeId);
  return { tableId, minimum, consomme, manque: Math.max(0, minimum - consomme - ajoute) };
}

const complementsConnus = filtreStable(estComplement);

/** A line that no longer asks what is missing, and the one that takes its place. */
export interface ComplementChange {
  ligne: Ligne;
  /** It was taken off before. */
  retiree: boolean;
  suivante: { _id: string; prix: number };
}

/** What the lines that took each other's place have agreed and ask now; nothing once somebody took them off by hand. */
function suivreComplement(donnees: Collections, premiere: Ligne) {
  const connues = indexerParId(donnees.lignes);
  const annulees = indexer(donnees.annulations, "ligneId");
  let ligne = premiere;
  for (
    let suite = connues.get(idLigneRang(ligne._id, 0));
    suite;
    suite = connues.get(idLigneRang(ligne._id, 0))
  )
    ligne = suite;
  const annulations = annulees.get(ligne._id) ?? [];
  if (annulations.some(({ _id }) => _id !== idRetrait(ligne._id))) return [];
  const retiree = annulations.length > 0;
  return [{ ligne, retiree, convenu: montantLigne(premiere), demande: retiree ? 0 : montantLigne(ligne) }];
}

/**
 * What was added to bills to reach a minimum gives way to what is ordered since, and comes back when that is cancelled. Of a
 * settled bill, it only takes up what devices that didn't know of it have changed.
 */
export function complementsChanges(donnees: Collections): ComplementChange[] {
  const additions = new Set(
    complementsConnus(donnees.lignes).map(({ commandeId }) => commandePrincipale(donnees, commandeId)),
  );
  return [...additions].flatMap((commandeId) => {
    const complements = lignesGroupe(donnees, commandeId).filter(estComplement);
    const suites = new Set(complements.map(({ _id }) => idLigneRang(_id, 0)));
    const suivis = complements
      .filter(({ _id }) => !suites.has(_id as `${string}:${string}`))
      .flatMap((premiere) => suivreComplement(donnees, premiere));
    const tables = new Set(suivis.map(({ ligne }) => ligne.produitId.slice(PREFIXE_MINIMUM.length)));
    const minimum = sommeDe([...tables], (tableId) => minimumDe(donnees, tableId));
    // A minimum that the owner has lifted since was still agreed.
    if (!minimum) return [];
    const { ajoute, consomme } = consommation(donnees, commandeId);
    let ecart = Math.max(0, minimum - consomme) - ajoute;
    if (ecart && estCloturee(donnees, commandeId)) {
      const { reste, enTrop } = totauxCommande(donnees, commandeId);
      ecart = Math.max(-reste, Math.min(enTrop, ecart));
    }
    const groupe = groupeCommandes(donnees, commandeId);
    const parCommande = indexer(donnees.paiements, "commandeId");
    const payees = quantitesPayees(
      groupe.flatMap((id) => parCommande.get(id) ?? []),
      groupe,
    );
    return suivis.flatMap(({ ligne, retiree, convenu, demande }) => {
      const prix = payees.has(ligne._id) ? demande : Math.max(0, Math.min(convenu, demande + ecart));
      if (prix === demande) return [];
      ecart -= prix - demande;
      return { ligne, retiree, suivante: { _id: idLigneRang(ligne._id, 0), prix } };
    });
  });
}
