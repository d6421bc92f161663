/*
 * Builds, searches and measures the journal of the stock, where movements, counts and cost changes
 * stand in one list. journalStock selects and sorts the entries, and chercherJournal then narrows
 * them to some articles. The small functions after and before them turn an entry into a sign, a
 * name, a gap or a value, for the tables and windows alike.
 */
import type { Article } from "@/core/data/documents/catalogue";
import type { CoutArticle, Inventaire, Mouvement } from "@/core/data/documents/stock";
import { indexerParId, memoriser, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite, formaterNombre, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { comparerTextes, sansAccents } from "@/core/settings/textes";
import { entreEnStock } from "@/domain/stock/natures";
import type { EtatsStock } from "@/domain/stock/niveaux";
import { estStockInitial } from "@/domain/stock/stockInitial";
import { MOTIFS_PERTE } from "@/domain/stock/unites";
import { nomCherche } from "../list/listeArticles";

export type EntreeJournal = Mouvement | Inventaire | CoutArticle;
export type GenreJournal = "tous" | "entrees" | "sorties" | "comptages" | "transferts";

/**
 * Typed by nature, so a new one doesn't compile until it has a kind. The sign of a movement
 * doesn't come from here but from entreEnStock: both must agree on what comes in.
 */
const GENRES: Readonly<Record<Mouvement["nature"], GenreJournal>> = {
  reception: "entrees",
  reprise: "entrees",
  perte: "sorties",
  rendu: "sorties",
  consigne: "sorties",
  retourFournisseur: "sorties",
  envoi: "transferts",
  arrivee: "transferts",
};

export const estTransfert = ({ nature }: Mouvement): boolean => GENRES[nature] === "transferts";

/** +1 for what comes in, −1 for what goes out. */
export const sensMouvement = (mouvement: Pick<Mouvement, "nature">): 1 | -1 =>
  entreEnStock(mouvement) ? 1 : -1;

/** Where goods came from, or went to. */
export const autrePartie = ({ nature, fournisseur, etablissement }: Mouvement): string | undefined =>
  nature === "envoi" && etablissement
    ? traduire("vers {nom}", { nom: etablissement.nom })
    : (fournisseur ?? etablissement?.nom);

/** Number of the paper that came with the goods. A return keeps its reason there, and an import its origin. */
export const numeroBon = (mouvement: Mouvement): string | undefined =>
  mouvement.nature === "retourFournisseur" || estStockInitial(mouvement) ? undefined : mouvement.reference;

export const motifPerte = ({ motif = "autre" }: Pick<Mouvement, "motif">): string => MOTIFS_PERTE[motif];

/** What happened to the stock besides sales, newest first. Who doesn't see costs gives none. */
export const journalStock = memoriser(
  (
    genre: GenreJournal,
    mouvements: readonly Mouvement[],
    inventaires: readonly Inventaire[],
    couts: readonly CoutArticle[],
  ): readonly EntreeJournal[] => {
    // Both branches make a new array, so the push and the sort below leave the lists received
    // untouched. Cost changes appear under "tous" alone.
    const entrees: EntreeJournal[] =
      genre === "tous"
        ? [...mouvements, ...couts]
        : mouvements.filter(({ nature }) => GENRES[nature] === genre);
    if (genre === "tous" || genre === "comptages") entrees.push(...inventaires);
    return entrees.sort((a, b) => comparerTextes(b.creeLe, a.creeLe));
  },
);

export function chercherJournal(
  entrees: readonly EntreeJournal[],
  articles: readonly Article[],
  recherche: string,
): readonly EntreeJournal[] {
  const cherche = sansAccents(recherche);
  if (!cherche) return entrees;
  // The ids are gathered first, so each article name is tested once and not for every line. An
  // article missing from the list can't be found, though its entries remain in the unfiltered
  // journal.
  const trouves = new Set(
    articles.filter((article) => nomCherche(article).includes(cherche)).map(({ _id }) => _id),
  );
  return entrees.filter((entree) =>
    entree.type === "cout_article"
      ? trouves.has(entree.articleId)
      : entree.lignes.some(({ articleId }) => trouves.has(articleId)),
  );
}

export const nomArticle = (articles: readonly Article[], id: string): string =>
  indexerParId(articles).get(id)?.nom ?? traduire("Article supprimé");

/** At the cost of each line, else at the last one of the article. */
export const valeurMouvement = ({ lignes }: Mouvement, etats: EtatsStock): number =>
  Math.round(
    sommeDe(lignes, ({ articleId, quantite, cout }) => quantite * (cout ?? etats.get(articleId)?.cout ?? 0)),
  );

type LigneComptee = Inventaire["lignes"][number];

/**
 * Rounded to drop the residue of decimals: 0.3 counted for 0.1 + 0.2 expected would otherwise be a
 * minute shortage.
 */
export const ecartCompte = ({ compte, theorique }: LigneComptee): number =>
  arrondiQuantite(compte - theorique);

/**
 * The tolerance applies to the number of gaps, not to the value, which sums every line and is
 * rounded once at the end: two gaps worth 0.5 make 1, where rounding each would make 2.
 */
export function ecartsInventaire({ lignes }: Pick<Inventaire, "lignes">): { nombre: number; valeur: number } {
  return {
    nombre: lignes.filter((ligne) => Math.abs(ligne.compte - ligne.theorique) > TOLERANCE_QUANTITE).length,
    valeur: Math.round(sommeDe(lignes, ({ compte, theorique, cout }) => (compte - theorique) * cout)),
  };
}

/** "+2,5", "−3" or "0". */
export const quantiteSignee = (quantite: number): string =>
  (quantite > 0 ? "+" : quantite < 0 ? "−" : "") + formaterNombre(Math.abs(quantite));
