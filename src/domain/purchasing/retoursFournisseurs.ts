import type { Mouvement } from "@/core/data/documents/stock";
import { memoriserListes, sommeDe } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { couper } from "@/core/settings/textes";
import { nomActuel } from "../catalogue/nomFournisseur";
import type { EtatStockArticle, EtatsStock } from "../stock/niveaux";
import { listeSeries, numeroAbsent, type RegistreSeries } from "../stock/series";
import { quantiteAvecUnite } from "../stock/unites";

/** Goods that went back to their supplier. */
export interface RetourFournisseur {
  mouvement: Mouvement;
  /** Of the note that the supplier signs. */
  numero: string;
  fournisseur: string;
  /** Credit that they granted, or 0. */
  avoir: number;
}

/** Made from the document itself: every device finds the same. */
const numeroBonRetour = ({ _id, creeLe }: Mouvement): string => {
  const jour = creeLe.slice(2, 10).replaceAll("-", "");
  return `BR-${jour}-${_id
    .replace(/[^a-z\d]/gi, "")
    .slice(-4)
    .toUpperCase()}`;
};

/** Newest first. */
export const retoursFournisseurs = memoriserListes(
  ({ fournisseurs, mouvements }): readonly RetourFournisseur[] =>
    mouvements
      .filter(({ nature }) => nature === "retourFournisseur")
      .map((mouvement) => ({
        mouvement,
        numero: numeroBonRetour(mouvement),
        fournisseur: nomActuel(fournisseurs, mouvement),
        avoir: mouvement.avoir ?? 0,
      }))
      .reverse(),
);

/** One article that goes back, as somebody enters it. */
export interface LigneRetour {
  /** Tells the lines of one form apart. */
  cle: string;
  /** Empty until one is chosen. */
  articleId: string;
  quantite: number | undefined;
  /** Serial numbers, as typed or scanned. */
  series: string;
}

export interface RetourSaisi {
  fournisseur: string;
  lignes: readonly LigneRetour[];
  /** Until somebody types one, the credit is what the goods cost. */
  avoir: number | undefined;
  motif: string;
}

export interface ArticleRendu {
  etat: EtatStockArticle;
  quantite: number;
  series: string[];
}

/** What leaves the stock: each article once, whatever the number of its lines, and each serial number once. */
export function articlesRendus(lignes: readonly LigneRetour[], stock: EtatsStock): Map<string, ArticleRendu> {
  const rendus = new Map<string, ArticleRendu>();
  for (const { articleId, quantite = 0, series } of lignes) {
    const etat = stock.get(articleId);
    if (!etat || !(quantite > 0)) continue;
    const connu = rendus.get(articleId) ?? { quantite: 0, series: [] };
    rendus.set(articleId, {
      etat,
      quantite: arrondiQuantite(connu.quantite + quantite),
      series: etat.article.serie ? listeSeries([...connu.series, series].join(" ")) : [],
    });
  }
  return rendus;
}

/** At the last purchase cost. */
export const avoirPropose = (rendus: ReadonlyMap<string, ArticleRendu>): number =>
  sommeDe([...rendus.values()], ({ etat, quantite }) => Math.round(quantite * etat.cout));

/** Told beside the article: why so many of it can't leave the stock. */
export const refusQuantite = ({ etat, quantite }: ArticleRendu): string | false =>
  quantite > etat.quantite + TOLERANCE_QUANTITE &&
  traduire("Plus que {quantite} en stock.", {
    quantite: quantiteAvecUnite(Math.max(0, etat.quantite), etat.article.unite),
  });

function refusSeries({ etat, quantite, series }: ArticleRendu, registre: RegistreSeries): string | false {
  const { nom, serie } = etat.article;
  if (!serie) return false;
  if (series.length !== quantite)
    return traduirePluriel(
      quantite,
      "{article} : saisissez le numéro rendu.",
      "{article} : saisissez les {n} numéros rendus.",
      { article: nom },
    );
  const absent = numeroAbsent(etat, series, registre);
  return (
    absent !== undefined &&
    traduire("{numero} n’est pas en stock pour {article}.", { numero: absent, article: nom })
  );
}

export function refusRetourFournisseur(
  { fournisseur, lignes }: RetourSaisi,
  stock: EtatsStock,
  registre: RegistreSeries,
) {
  const rendus = [...articlesRendus(lignes, stock).values()];
  const refusLignes = () => {
    if (!rendus.length) return traduire("Indiquez les articles rendus et leur quantité.");
    if (rendus.some(refusQuantite)) return traduire("La quantité ne peut dépasser le stock.");
    return rendus.map((rendu) => refusSeries(rendu, registre)).find(Boolean);
  };
  return {
    fournisseur: !fournisseur.trim() && traduire("Indiquez le fournisseur."),
    lignes: refusLignes(),
  };
}

const REFERENCE_MAXIMUM = 40;

/** What is stored of the form. */
export function champsRetour({ fournisseur, lignes, avoir, motif }: RetourSaisi, stock: EtatsStock) {
  const rendus = articlesRendus(lignes, stock);
  const note = motif.trim();
  return {
    nature: "retourFournisseur",
    fournisseur: fournisseur.trim(),
    lignes: [...rendus].map(([articleId, { quantite, series }]) => ({
      articleId,
      quantite,
      ...(series.length && { series }),
    })),
    avoir: (avoir ?? avoirPropose(rendus)) || undefined,
    note: note || undefined,
    reference: couper(note, REFERENCE_MAXIMUM) || undefined,
  } satisfies Partial<Mouvement>;
}
