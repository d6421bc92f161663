/*
 * Sorts the natures of stock movements by the counter they feed; only those counted under
 * `entrees` bring stock in, so a reclassified nature changes both answers.
 */
import type { Mouvement, NatureMouvement } from "@/core/data/documents/stock";

/** What a movement adds to on its articles. */
export const COMPTEURS_MOUVEMENT = {
  reception: "entrees",
  reprise: "entrees",
  arrivee: "entrees",
  perte: "pertes",
  rendu: "sorties",
  consigne: "sorties",
  envoi: "sorties",
  retourFournisseur: "sorties",
} as const satisfies Record<NatureMouvement, string>;

export const entreEnStock = ({ nature }: Pick<Mouvement, "nature">): boolean =>
  COMPTEURS_MOUVEMENT[nature] === "entrees";
