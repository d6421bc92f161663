import type { Collection, DocumentsParCollection } from "./documents/collections";
import type { DocumentBase } from "./documents/commun";

/** Added up over all documents: one that is missing would leave no total a number. */
const SOMMES = ["prix", "qte", "montant"] as const;

type ChampsPromis<D> = {
  [K in keyof D]-?: undefined extends D[K]
    ? never
    : D[K] extends readonly unknown[]
      ? K
      : K & ("nom" | "client" | (typeof SOMMES)[number]);
}[keyof D];

/** The lists, the name, the client and the sums that a document always has, so that its readers use them without asking. */
const CHAMPS_PROMIS: {
  [C in Collection as [ChampsPromis<DocumentsParCollection[C]>] extends [never] ? never : C]: Record<
    ChampsPromis<DocumentsParCollection[C]>,
    true
  >;
} = {
  articles: { nom: true },
  attentes: { client: true, prestations: true },
  avancesSalaire: { montant: true },
  balles: { nom: true },
  bons: { lignes: true },
  campagnes: { clientIds: true, nom: true },
  categories: { nom: true },
  clients: { nom: true },
  cloturesJournee: { canaux: true },
  commandesClients: { client: true },
  demandesTable: { articles: true },
  documentsEmployes: { nom: true },
  emporters: { client: true },
  employes: { nom: true },
  evenementModifs: { client: true, echeancier: true, lignes: true },
  evenements: { client: true, echeancier: true, lignes: true },
  facturesFournisseurs: { montant: true },
  fichesClients: { nom: true },
  fidelites: { montant: true },
  forfaits: { nom: true, prestations: true, prix: true },
  fournisseurs: { nom: true },
  inventaires: { lignes: true },
  invites: { nom: true },
  lignes: { nom: true, prix: true, qte: true },
  livraisons: { lignes: true, vendues: true },
  modeles: { couleurs: true, nom: true, tailles: true },
  modifsBons: { lignes: true },
  modifsEmployes: { nom: true },
  mouvements: { lignes: true },
  mouvementsCaisse: { montant: true },
  mouvementsTresorerie: { montant: true },
  nomsCommandes: { nom: true },
  ordonnances: { lignes: true },
  paiements: { montant: true },
  plannings: { creneaux: true },
  produits: { nom: true, prix: true },
  proformaModifs: { client: true, lignes: true },
  proformas: { client: true, lignes: true },
  promotions: { categories: true, jours: true, nom: true, produits: true },
  rapportsZ: { inclus: true, sessions: true, tickets: true },
  rdvModifs: { client: true, prestations: true },
  rdvs: { client: true, prestations: true },
  reglements: { montant: true },
  reglementsFournisseurs: { montant: true },
  reglementsPaies: { montant: true },
  remises: { montant: true },
  reservationModifs: { client: true, tables: true },
  reservations: { client: true, tables: true },
  ressources: { nom: true },
  retours: { lignes: true, montant: true },
  sejourModifs: { client: true, prix: true },
  sejours: { client: true, prix: true },
  tables: { nom: true },
  tickets: { commandes: true, lignes: true, paiements: true },
  transfertsStock: { lignes: true },
  travailModifs: { client: true, lignes: true },
  travaux: { client: true, lignes: true },
  utilisateurs: { nom: true },
};

const promis = new Map(
  Object.entries(CHAMPS_PROMIS).map(([collection, champs]) => [collection, Object.keys(champs)]),
);

const sommes = new Set<string>(SOMMES);

/** Texts and numbers that the sorting of the lists and the frame around every screen read. */
const VALEURS_SIMPLES = [
  "creeLe",
  "nom",
  "role",
  "ordre",
  "numero",
  "tableId",
  "commandeId",
  "statut",
  ...SOMMES,
] as const;

/**
 * Gives a document fresh from its database what it was written without. A single stock movement without its lines, or
 * member without a name, replicated to every till, would stop them all. So would an object in the place of a text or a
 * number: one sent on purpose can't even be compared.
 */
export function completer(document: DocumentBase, collection: string): void {
  const champs = document as unknown as Record<string, unknown>;
  for (const champ of VALEURS_SIMPLES) if (typeof champs[champ] === "object") champs[champ] = undefined;
  for (const champ of promis.get(collection) ?? []) {
    const valeur = champs[champ];
    if (champ === "nom") champs.nom = typeof valeur === "string" ? valeur : String(valeur ?? "");
    else if (champ === "client") champs.client = { nom: "", ...(valeur as object | undefined) };
    else if (sommes.has(champ)) champs[champ] = Number(valeur) || 0;
    else if (!Array.isArray(valeur)) champs[champ] = [];
  }
}
