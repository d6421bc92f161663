import type { Mesure, Produit } from "@/core/data/documents/catalogue";
import type { TarifMesure } from "@/core/data/documents/ventes";
import { localeCourante, traduire } from "@/core/i18n/traduire";
import { formaterNombreDevise } from "@/core/settings/montants";
import { arrondiQuantite, formaterNombre } from "@/core/settings/nombres";
import { montantLigne } from "./montantLigne";

export const SIGNES_MESURES: Readonly<Record<Mesure, string>> = { kg: "kg", m: "m", m2: "m²", l: "L" };

/** Label, example and quick quantities of the field in which a quantity is typed. */
export const preselectionsMesure: Readonly<
  Record<Mesure, { libelle: string; exemple: string; quantites: readonly number[] }>
> = {
  kg: {
    libelle: traduire("Poids (kg)"),
    exemple: traduire("Ex. : 0,750 ou 750 g"),
    quantites: [0.25, 0.5, 1, 2],
  },
  m: {
    libelle: traduire("Longueur (m)"),
    exemple: traduire("Ex. : 12,5"),
    quantites: [1, 2, 5, 10, 25, 50, 100],
  },
  m2: { libelle: traduire("Surface (m²)"), exemple: traduire("Ex. : 3,2"), quantites: [1, 2, 5, 10, 20] },
  l: {
    libelle: traduire("Volume (litres)"),
    exemple: traduire("Ex. : 1,5"),
    quantites: [0.5, 1, 4, 5, 20],
  },
};

/**
 * By the piece, at a fixed price: only then do wholesale prices and packs count. Other products may keep some, which no
 * form shows, for the day they are sold so again.
 */
export const vendALaPiece = ({
  parPoids,
  formule,
  prixLibre,
}: Pick<Produit, "parPoids" | "formule" | "prixLibre">): boolean => !parPoids && !formule && !prixLibre;

export const uniteMesure = ({ mesure }: Pick<Produit, "mesure">): Mesure => mesure ?? "kg";

/** Of an article sold by measure, at the price that one metre or kilogram has; none for pieces. */
export const tarifMesure = (produit: Produit | undefined, prix: number): TarifMesure | undefined =>
  produit?.parPoids ? { unite: uniteMesure(produit), prix } : undefined;

/** `prix` is already formatted. */
export function libellePrixUnite(prix: string, unite: Mesure): string {
  if (unite === "m") return traduire("{prix} le mètre", { prix });
  if (unite === "m2") return traduire("{prix} le m²", { prix });
  return unite === "l" ? traduire("{prix} le litre", { prix }) : traduire("{prix} le kg", { prix });
}

export function libelleParUnite(unite: Mesure): string {
  if (unite === "m") return traduire("le mètre");
  if (unite === "m2") return traduire("le m²");
  return unite === "l" ? traduire("le litre") : traduire("le kg");
}

/** A weight always shows its grams. */
export const formaterQuantiteMesure = (quantite: number, unite: Mesure): string =>
  `${unite === "kg" ? formaterNombreDevise(quantite, 3, localeCourante()) : formaterNombre(quantite)} ${SIGNES_MESURES[unite]}`;

const lireDecimal = (texte: string): number => Number(texte.replace(",", "."));

/** Kilograms of a typed weight, in grams or kilograms, up to 100 kg. */
export function lirePoids(texte: string): number | undefined {
  const saisie = texte.toLowerCase().replace(/\s/g, "");
  const grammes = /^(\d{1,6})g$/.exec(saisie)?.[1];
  const kilos = /^(\d{1,3}(?:[.,]\d{1,3})?|[.,]\d{1,3})(?:kg)?$/.exec(saisie)?.[1];
  const poids = grammes ? Number(grammes) / 1000 : kilos ? lireDecimal(kilos) : 0;
  return poids >= 0.001 && poids <= 100 ? arrondiQuantite(poids) : undefined;
}

export function lireQuantiteMesure(texte: string, unite: Mesure): number | undefined {
  if (unite === "kg") return lirePoids(texte);
  const lu = /^(\d{1,6}(?:[.,]\d{1,2})?|[.,]\d{1,2})\s*(?:m²|m2|m|l|litres?)?$/i.exec(texte.trim())?.[1];
  const quantite = lu ? lireDecimal(lu) : 0;
  return quantite >= 0.01 && quantite <= 100_000 ? quantite : undefined;
}

export const montantPese = (prix: number, quantite: number): number => montantLigne({ prix, qte: quantite });
