/** What a table asks its guests to spend: what they ordered counts, whatever discount they were given. */

import { filtreStable } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexer, indexerParId, sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { commandePrincipale, estCloturee, groupeCommandes, tableDeCommande } from "./commandes";
import { lignesActives, quantitesPayees, STATION_MINIMUM } from "./etatsLignes";

const PREFIXE_MINIMUM = "minimum:";
export const produitMinimum = (tableId: string): string => `${PREFIXE_MINIMUM}${tableId}`;

const estComplement = (ligne: Ligne): ligne is Ligne => ligne.station === STATION_MINIMUM;

const minimumDe = ({ tables }: Collections, tableId: string): number =>
  indexerParId(tables).get(tableId)?.minimum ?? 0;

/** The articles of a bill, and the lines that bring it to the minimum. */
function consommation(donnees: Collections, commandeId: string) {
  const lignes = lignesActives(donnees, commandeId);
  const complements = lignes.filter(estComplement);
  const ajoute = sommeDe(complements, montantLigne);
  return { complements, ajoute, consomme: sommeDe(lignes, montantLigne) - ajoute };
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

/** A line that asks more than what is still missing, and what it should ask. */
export interface ComplementEnTrop {
  ligne: Ligne;
  reste: number;
}

/** What was added to open bills to reach a minimum, and has been ordered since. */
export function complementsEnTrop(donnees: Collections): ComplementEnTrop[] {
  const additions = new Set(
    complementsConnus(donnees.lignes).map(({ commandeId }) => commandePrincipale(donnees, commandeId)),
  );
  return [...additions].flatMap((commandeId) => {
    if (estCloturee(donnees, commandeId)) return [];
    const { complements, ajoute, consomme } = consommation(donnees, commandeId);
    const tables = new Set(complements.map(({ produitId }) => produitId.slice(PREFIXE_MINIMUM.length)));
    const minimum = sommeDe([...tables], (tableId) => minimumDe(donnees, tableId));
    // A minimum that the owner has lifted since was still agreed.
    let enTrop = minimum ? Math.max(0, consomme + ajoute - Math.max(minimum, consomme)) : 0;
    const groupe = groupeCommandes(donnees, commandeId);
    const parCommande = indexer(donnees.paiements, "commandeId");
    const payees = quantitesPayees(
      groupe.flatMap((id) => parCommande.get(id) ?? []),
      groupe,
    );
    return complements.flatMap((ligne) => {
      const prise = payees.has(ligne._id) ? 0 : Math.min(enTrop, montantLigne(ligne));
      enTrop -= prise;
      return prise > 0 ? { ligne, reste: montantLigne(ligne) - prise } : [];
    });
  });
}
