/*
 * Recognises take-away orders by the prefix of their table id, numbers them within the business
 * day and derives their status. No status is stored as such: it is worked out from the follow-up
 * records first, then from the states of the lines.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Emporter, Ligne, SuiviEmporter } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { rangSuivant } from "@/core/settings/numeros";
import { PREFIXE_EMPORTER, PRODUIT_FRAIS_LIVRAISON, tableDeCommande } from "./commandes";
import type { EtatLigne } from "./etatsLignes";

export type StatutEmporter = "nouvelle" | "preparation" | "prete" | "livraison" | "remise" | "annulee";

export const estEmporter = (tableId: string): boolean => tableId.startsWith(PREFIXE_EMPORTER);

/**
 * Take-away records are found by table id, as the order's table is the record itself; an ordinary
 * table gives `undefined`.
 */
export function emporterDeCommande(donnees: Collections, commandeId: string): Emporter | undefined {
  const tableId = tableDeCommande(donnees, commandeId);
  return estEmporter(tableId) ? indexerParId(donnees.emporters).get(tableId) : undefined;
}

/** Counter, take-away and delivery records share one series that starts again each business day. */
export function numeroDuJour(
  emporters: readonly Pick<Emporter, "creeLe" | "numero">[],
  debutJournee: string,
): string {
  // Compared as text, so both instants need the same format for the order to hold.
  const dujour = emporters.filter(({ creeLe }) => creeLe >= debutJournee);
  // Padding sets a minimum width only: 7 gives "007", and 1000 stays whole.
  return String(rangSuivant(dujour.map(({ numero }) => numero))).padStart(3, "0");
}

export function statutEmporter(
  lignes: readonly (Pick<Ligne, "produitId" | "formule"> & { statut: EtatLigne })[],
  suivis: readonly Pick<SuiviEmporter, "statut">[],
): StatutEmporter {
  // A set, so neither the order of the records nor a duplicate changes the status; the tests below
  // set the priority.
  const etapes = new Set(suivis.map(({ statut }) => statut));
  // What the customer has was sold, whatever another device gave up.
  if (etapes.has("remis")) return "remise";
  if (etapes.has("annule")) return "annulee";
  if (etapes.has("depart")) return "livraison";
  // A composed menu is ready when its components are.
  const aPreparer = lignes.filter(
    ({ statut, formule, produitId }) =>
      statut !== "annulee" && !formule && produitId !== PRODUIT_FRAIS_LIVRAISON,
  );
  // Needed before `every`, which is true on an empty list and would call an order without anything
  // to prepare ready.
  if (aPreparer.length === 0) return "nouvelle";
  return aPreparer.every(({ statut }) => statut === "prete" || statut === "servie") ? "prete" : "preparation";
}

/** "n° 007" */
export const libelleNumeroDuJour = ({ numero }: Pick<Emporter, "numero">): string =>
  traduire("n° {n}", { n: numero });
