/*
 * Gathers the fixed choices and texts for vehicles left at the workshop, and finds the washes on
 * sale. The wash board shows three of the job statuses under its own titles, and a product counts
 * as a wash by the name of its category.
 */
import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import type { StatutTravail } from "./travaux";

/** Fuel left in a vehicle that is dropped off. */
export const NIVEAUX_CARBURANT = {
  vide: traduire("Réserve"),
  quart: traduire("1/4"),
  moitie: traduire("1/2"),
  troisQuarts: traduire("3/4"),
  plein: traduire("Plein"),
} as const;

export const COLONNES_LAVAGE: readonly { id: string; statut: StatutTravail; titre: string }[] = [
  { id: "attente", statut: "recu", titre: traduire("En attente") },
  { id: "lavage", statut: "enCours", titre: traduire("En lavage") },
  { id: "prets", statut: "pret", titre: traduire("Prêts, à encaisser") },
];

/** "lavagem" holds "lavage". */
const NOM_LAVAGE = /lavage|lavado|wash/i;

/** Car washes on sale, cheapest first. */
export function formulesLavage({ categories, produits }: Collections) {
  // A product's own name plays no part. The sort works on the new array that filter returns, so
  // the collection keeps its order.
  const lavages = new Set(categories.filter(({ nom }) => NOM_LAVAGE.test(nom)).map(({ _id }) => _id));
  return produits
    .filter(({ actif, categorieId }) => actif && lavages.has(categorieId))
    .sort((a, b) => a.prix - b.prix);
}

/** Message to the driver; the total is already formatted. */
export const texteVehiculePret = (vehicule: {
  /**
   * The whole object goes to traduire, so these field names have to match the placeholders in the
   * texts.
   */
  plaque: string;
  etablissement: string;
  total: string;
}): string =>
  [
    traduire("Bonjour,"),
    traduire("Votre véhicule {plaque} est lavé et prêt chez {etablissement}.", vehicule),
    traduire("Total : {total}.", vehicule),
  ].join("\n");
