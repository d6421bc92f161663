import type { Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande, DemandeTable } from "@/core/data/documents/ventes";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { optionsChoisies, verifierOptions } from "@/domain/catalogue/options";
import { articleAvecOptions, choixRetire } from "@/domain/orders/articleCommande";
import { enRupture } from "@/domain/orders/etatsLignes";
import { articlePrecise, type Precisions } from "@/domain/orders/vendreArticle";
import { portionsDisponibles, stockCourant } from "@/domain/stock/niveaux";
import { lireDemande } from "./demandesTables";

/** Weight or price of articles that guests order without knowing it, by their place in the request. */
export type Mesures = Readonly<Record<number, Pick<Precisions, "poids" | "prix">>>;

/** An article that somebody must weigh or price before it is served. */
export interface ArticleAPreciser {
  rang: number;
  /** Its name tells how many pieces are weighed together. */
  produit: Produit;
  demande: "poids" | "prix";
}

export interface ArticlesDemande {
  /** Ready for the line writer, at the prices of now. */
  articles: ArticleCommande[];
  /** Place of each of them in the request. */
  rangs: number[];
  /** Names of what can't be served. */
  indisponibles: string[];
  aPreciser: ArticleAPreciser[];
}

interface Contexte {
  instant: number;
  fuseau: string;
  mesures?: Mesures;
}

/** What can be served of a guest's order: not what left the menu, ran out, or whose choices no longer fit. */
export function articlesDeDemande(
  demande: DemandeTable,
  donnees: Collections,
  { instant, fuseau, mesures = {} }: Contexte,
): ArticlesDemande {
  const demandes = lireDemande(demande).articles;
  const { produits, categories, promotions } = donnees;
  const parId = indexerParId(produits);

  const epuise = (produit: Produit): boolean => {
    if (enRupture(donnees.ruptures, produit._id)) return true;
    const { bloquant, portions } = portionsDisponibles(produit, stockCourant(donnees)) ?? {};
    const voulu = sommeDe(demandes, ({ produitId, qte }) => (produitId === produit._id ? qte : 0));
    return !!bloquant && portions !== undefined && portions < voulu;
  };

  const resultat: ArticlesDemande = { articles: [], rangs: [], indisponibles: [], aPreciser: [] };
  for (const [rang, { produitId, nom, qte, selection = {}, note = "" }] of demandes.entries()) {
    const produit = parId.get(produitId);
    if (
      !produit ||
      produit.actif === false ||
      !qte ||
      epuise(produit) ||
      verifierOptions(produit, selection) ||
      optionsChoisies(produit, selection).servis.some((choix) => choixRetire(donnees, choix))
    ) {
      resultat.indisponibles.push(nom);
      continue;
    }
    const contexte = { produits, categories, promotions, instant, fuseau };
    const demande = produit.parPoids ? "poids" : produit.prixLibre ? "prix" : undefined;
    const mesure = mesures[rang];
    if (demande && !mesure) {
      const ensemble = demande === "poids" && qte > 1;
      const pese = ensemble ? { ...produit, nom: `${qte} × ${produit.nom}` } : produit;
      resultat.aPreciser.push({ rang, produit: pese, demande });
      continue;
    }
    resultat.articles.push(
      mesure
        ? articlePrecise(produit, { ...mesure, note }, qte, contexte)
        : articleAvecOptions(produit, { choix: selection, quantite: qte, note }, contexte),
    );
    resultat.rangs.push(rang);
  }
  return resultat;
}
