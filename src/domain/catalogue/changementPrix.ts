import type { Produit } from "@/core/data/documents/catalogue";

export interface ChangementPrix {
  sens: "hausse" | "baisse";
  /** Percent, or minor units of the currency. */
  valeur: number;
  unite: "%" | "F";
  /** Step that new prices are rounded to, in minor units. */
  arrondi: number;
  /** Wholesale prices, packs and cartons follow. */
  gros: boolean;
}

export type Tarif = Pick<Produit, "prix" | "prixGros" | "unitesVente">;

const MAXIMUMS = { baisse: 90, hausse: 500 } as const;

export const changementPrixValide = ({ sens, valeur, unite }: ChangementPrix): boolean =>
  valeur > 0 && (unite === "F" || valeur <= MAXIMUMS[sens]);

/**
 * To the nearest step, halves upwards, and at least one step. What is free stays free, and rounding never turns a rise
 * into a fall, nor a fall into a rise.
 */
export function appliquerChangementPrix(prix: number, changement: ChangementPrix): number {
  const { sens, valeur, unite, arrondi } = changement;
  if (!prix) return prix;
  const ecart = unite === "%" ? (prix * valeur) / 100 : valeur;
  const pas = (sens === "hausse" ? prix + ecart : prix - ecart) / arrondi;
  // Without the last decimals, in which a half may lie just under itself.
  const arrondie = Math.max(1, Math.round(Number(pas.toFixed(6)))) * arrondi;
  return sens === "hausse" ? Math.max(prix, arrondie) : Math.min(prix, arrondie);
}

export function prixApresChangement(
  { prix, prixGros, unitesVente }: Tarif,
  changement: ChangementPrix,
): Tarif {
  const changer = <P extends { prix: number }>(tarif: P): P => ({
    ...tarif,
    prix: appliquerChangementPrix(tarif.prix, changement),
  });
  const nouveau = changer({ prix }).prix;
  if (!changement.gros) return { prix: nouveau, prixGros, unitesVente };
  const { demiGros, gros } = prixGros ?? {};
  return {
    prix: nouveau,
    prixGros: prixGros && {
      ...(demiGros && { demiGros: changer(demiGros) }),
      ...(gros && { gros: changer(gros) }),
    },
    unitesVente: unitesVente?.map(changer),
  };
}

const prixDe = ({ prix, prixGros, unitesVente = [] }: Tarif): readonly (number | undefined)[] => [
  prix,
  prixGros?.demiGros?.prix,
  prixGros?.gros?.prix,
  ...unitesVente.map((unite) => unite.prix),
];

/** Whether a product is sold at these prices, from the single one to the carton. */
export function memesPrix(a: Tarif, b: Tarif): boolean {
  const autres = prixDe(b);
  return prixDe(a).every((prix, rang) => prix === autres[rang]);
}
