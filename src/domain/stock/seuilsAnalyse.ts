import { sommeDe } from "@/core/data/listes";
import { TOLERANCE_QUANTITE } from "@/core/settings/nombres";

export const seuilsAnalyseStock = {
  /** Days that an order covers when the article sets none. */
  couverture: 7,
  /** Days of stock beyond which its value is tied up. */
  surstockJours: 45,
  peremptionJours: 3,
  margeFaible: 0.2,
  /** Losses at least this many times those of the window before. */
  haussePertes: 1.5,
  dormantJours: 7,
} as const;

/** Days. */
export const fenetresAnalyse = [7, 30, 90] as const;

/** A lot that expires within this many days is to be sold first. */
export const joursBientotPerime = 90;

export type Urgence = "rupture" | "seuil" | "prevision";
export const ORDRE_URGENCE: Readonly<Record<Urgence, number>> = { rupture: 0, seuil: 1, prevision: 2 };

export type GraviteStock = "danger" | "alerte" | "info";
export const ORDRE_GRAVITE: Readonly<Record<GraviteStock, number>> = { danger: 0, alerte: 1, info: 2 };

/** Stock that ties money up: nothing goes out, or it covers far more than needed. */
export const stockImmobilise = (analyse: {
  etat: { valeur: number };
  rotation: string;
  couverture: number | null;
}): boolean =>
  analyse.etat.valeur > 0 &&
  (analyse.rotation === "dormant" || (analyse.couverture ?? 0) > seuilsAnalyseStock.surstockJours);

export type ClasseABC = "A" | "B" | "C";
export const SEUILS_ABC = { a: 0.8, b: 0.95 } as const;

/** A: the few that make most of the value. The share of an item is what comes before it. */
export function classementABC(elements: readonly { id: string; valeur: number }[]): Map<string, ClasseABC> {
  const classes = new Map<string, ClasseABC>(elements.map(({ id }) => [id, "C"]));
  const valorises = elements.filter(({ valeur }) => valeur > 0).sort((x, y) => y.valeur - x.valeur);
  const total = sommeDe(valorises, ({ valeur }) => valeur);
  let avant = 0;
  for (const { id, valeur } of valorises) {
    const part = avant / total + TOLERANCE_QUANTITE;
    classes.set(id, part < SEUILS_ABC.a ? "A" : part < SEUILS_ABC.b ? "B" : "C");
    avant += valeur;
  }
  return classes;
}
