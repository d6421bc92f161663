/*
 * Works out which returnable packaging comes with a delivery, what deposit that leaves once the
 * empties handed back are deducted, and which packaging is in stock. The map from emballagesRecus
 * feeds valeurConsignesReception, which sets it against the returns and prices both at the
 * packaging's own cost. The rest serves display: a sorted list of active packaging and the wording
 * of the movements that are neither receptions nor losses.
 */
import type { Article } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import { comparerFrancais } from "@/core/data/documents/ordres";
import type { NatureMouvement } from "@/core/data/documents/stock";
import { indexerParId, memoriser } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { type EtatStockArticle, type EtatsStock, stockCourant } from "./niveaux";

/**
 * An article without the flag isn't returnable.
 */
export const estConsigne = (article: Pick<Article, "consigne">): boolean => article.consigne === true;

export interface EmballageRecu {
  /** Packaging that the delivery brought. */
  recus: number;
  /** Part that enters stock at once: cases. The empties come inside the goods and enter as they are sold. */
  entrent: number;
}

/**
 * Counts two levels for each line: the packaging of every unit, and the case that holds several.
 * With 24 bottles in cases of 12, the bottles give recus 24 and entrent 0, the cases recus 2 and
 * entrent 2. Lines that share a packaging add up.
 */
export function emballagesRecus(
  lignes: readonly ConsommationArticle[],
  articles: readonly Article[],
): Map<string, EmballageRecu> {
  const parId = indexerParId(articles);
  const recus = new Map<string, EmballageRecu>();
  const ajouter = (id: string | undefined, nombre: number, entrent: number) => {
    const emballage = id ? parId.get(id) : undefined;
    // Half a unit is floored to 0 and leaves no entry, so the map holds only packaging that really
    // came.
    if (!emballage || !estConsigne(emballage) || nombre <= 0) return;
    const connu = recus.get(emballage._id) ?? { recus: 0, entrent: 0 };
    recus.set(emballage._id, { recus: connu.recus + nombre, entrent: connu.entrent + entrent });
  };
  for (const { articleId, quantite } of lignes) {
    const article = parId.get(articleId);
    if (!article || !(quantite > 0)) continue;
    // The tolerance goes in before flooring: a sum that floating point leaves a hair under 12
    // would otherwise lose a unit.
    ajouter(article.emballageId, Math.floor(quantite + TOLERANCE_QUANTITE), 0);
    const { conditionnement } = article;
    if (!conditionnement?.emballageId || !(conditionnement.quantite > 0)) continue;
    // Only full cases count: 30 bottles in cases of 12 give 2.
    const entiers = Math.floor((quantite + TOLERANCE_QUANTITE) / conditionnement.quantite);
    ajouter(conditionnement.emballageId, entiers, entiers);
  }
  return recus;
}

/** Deposit that a delivery leaves: above 0 owed to the supplier, below 0 to recover from them. */
export function valeurConsignesReception(
  recus: ReadonlyMap<string, EmballageRecu>,
  rendus: ReadonlyMap<string, number>,
  articles: readonly Article[],
): number {
  const parId = indexerParId(articles);
  let valeur = 0;
  for (const [id, recu] of recus) valeur += (recu.recus - (rendus.get(id) ?? 0)) * (parId.get(id)?.cout ?? 0);
  // Packaging handed back without any received has no entry in the first loop. With 24 bottles
  // received at 100 and 12 returned, 1,200 is owed; 3 cases returned at 3,000 bring that to
  // -7,800.
  for (const [id, rendu] of rendus) if (!recus.has(id)) valeur -= rendu * (parId.get(id)?.cout ?? 0);
  return Math.round(valeur);
}

/**
 * Sorting reorders the array made by the filter, not the stock.
 */
const consignes = memoriser((stock: EtatsStock): readonly EtatStockArticle[] =>
  [...stock.values()]
    .filter(({ article }) => estConsigne(article) && article.actif)
    .sort((a, b) => comparerFrancais(a.article.nom, b.article.nom)),
);

/** Stock of the active returnable packaging, by name, as a selector of the store. */
export const emballagesConsignes = (donnees: Collections): readonly EtatStockArticle[] =>
  consignes(stockCourant(donnees));

interface LibelleMouvement {
  libelle: string;
  court: string;
  icone: "retour" | "emballage" | "transfert";
}

/** Stock movements other than receptions and losses. */
export const MOUVEMENTS_EMBALLAGE: Readonly<
  Record<Exclude<NatureMouvement, "reception" | "perte">, LibelleMouvement>
> = {
  rendu: {
    libelle: traduire("Vides rendus au fournisseur"),
    court: traduire("Vides rendus"),
    icone: "retour",
  },
  consigne: {
    libelle: traduire("Emballages emportés par un client"),
    court: traduire("Consigne client"),
    icone: "emballage",
  },
  reprise: {
    libelle: traduire("Vides rapportés par un client"),
    court: traduire("Vides repris"),
    icone: "emballage",
  },
  envoi: {
    libelle: traduire("Envoi vers un autre établissement"),
    court: traduire("Transfert envoyé"),
    icone: "transfert",
  },
  arrivee: {
    libelle: traduire("Arrivée d’un autre établissement"),
    court: traduire("Transfert reçu"),
    icone: "transfert",
  },
  retourFournisseur: {
    libelle: traduire("Retour de marchandise au fournisseur"),
    court: traduire("Retour fournisseur"),
    icone: "retour",
  },
};
