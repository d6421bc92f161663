import type { Collection, DocumentsParCollection } from "./documents/collections";
import type { DocumentBase } from "./documents/commun";

type ChampsListes<D> = {
  [K in keyof D]-?: undefined extends D[K] ? never : D[K] extends readonly unknown[] ? K : never;
}[keyof D];

/** Every list that a document always has, so that its readers run through it without asking. */
const LISTES_PROMISES: {
  [C in Collection as [ChampsListes<DocumentsParCollection[C]>] extends [never] ? never : C]: Record<
    ChampsListes<DocumentsParCollection[C]>,
    true
  >;
} = {
  attentes: { prestations: true },
  bons: { lignes: true },
  demandesTable: { articles: true },
  evenementModifs: { echeancier: true, lignes: true },
  evenements: { echeancier: true, lignes: true },
  forfaits: { prestations: true },
  inventaires: { lignes: true },
  livraisons: { lignes: true, vendues: true },
  modeles: { couleurs: true, tailles: true },
  modifsBons: { lignes: true },
  mouvements: { lignes: true },
  ordonnances: { lignes: true },
  plannings: { creneaux: true },
  proformaModifs: { lignes: true },
  proformas: { lignes: true },
  promotions: { categories: true, jours: true, produits: true },
  rapportsZ: { inclus: true, sessions: true, tickets: true },
  rdvModifs: { prestations: true },
  rdvs: { prestations: true },
  reservationModifs: { tables: true },
  reservations: { tables: true },
  retours: { lignes: true },
  tickets: { commandes: true, lignes: true, paiements: true },
  travailModifs: { lignes: true },
  travaux: { lignes: true },
};

const promises = new Map(
  Object.entries(LISTES_PROMISES).map(([collection, champs]) => [collection, Object.keys(champs)]),
);

/**
 * Gives a document fresh from its database the lists that it was written without: a single stock movement without its
 * lines, replicated to every till, would stop them all.
 */
export function completer(document: DocumentBase, collection: string): void {
  const champs = document as unknown as Record<string, unknown>;
  for (const champ of promises.get(collection) ?? []) if (!Array.isArray(champs[champ])) champs[champ] = [];
}
