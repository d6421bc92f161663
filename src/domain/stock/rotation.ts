import type { Inventaire, Mouvement } from "@/core/data/documents/stock";
import type { Annulation, Ligne } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { JOUR_MS } from "@/core/settings/jours";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { quantiteArticle } from "@/domain/catalogue/articleCompte";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { ecartsComptes } from "./ecartsComptes";
import { estConsigne } from "./emballages";
import type { EtatStockArticle, EtatsStock } from "./niveaux";
import { seuilsAnalyseStock } from "./seuilsAnalyse";

/** What was sold of a product, alone or with what was served with it. */
export interface ProduitVendu {
  /** In pieces or in its measure. */
  qte: number;
  ca: number;
  /** Stock that left with it, by article. */
  conso: Map<string, number>;
}

/** What sales took over a window of days. */
export interface Consommation {
  depuis: string;
  jours: number;
  /** Days of it whose sales this device still has. */
  joursVentes: number;
  /** Products followed in stock. */
  produits: ReadonlyMap<string, ProduitVendu>;
  articles: ReadonlyMap<string, number>;
}

const ajouter = (totaux: Map<string, number>, id: string, valeur: number) =>
  totaux.set(id, (totaux.get(id) ?? 0) + valeur);

export function consommationPeriode(
  lignes: readonly Ligne[],
  annulations: readonly Annulation[],
  { jours, maintenant, debutVentes }: { jours: number; maintenant: number; debutVentes: string },
): Consommation {
  const depuis = new Date(maintenant - jours * JOUR_MS).toISOString();
  const connuesDepuis = debutVentes > depuis ? debutVentes : depuis;
  const annulees = new Set(annulations.map(({ ligneId }) => ligneId));
  const produits = new Map<string, ProduitVendu>();
  const articles = new Map<string, number>();
  const vendues = new Set<Ligne>();
  for (const ligne of lignes) {
    const { _id, creeLe, conso, parentId, prix } = ligne;
    if (creeLe < connuesDepuis || !conso?.length || annulees.has(_id)) continue;
    // The dishes of a menu and the mixers of a bottle are paid with it.
    const avec = parentId && !prix && !annulees.has(parentId) && indexerParId(lignes).get(parentId);
    const vendue = avec || ligne;
    const produit = produits.get(vendue.produitId) ?? { qte: 0, ca: 0, conso: new Map() };
    produits.set(vendue.produitId, produit);
    if (!vendues.has(vendue)) {
      vendues.add(vendue);
      produit.qte = arrondiQuantite(produit.qte + quantiteArticle(vendue));
      produit.ca += montantLigne(vendue);
    }
    for (const { articleId, quantite } of conso) {
      ajouter(produit.conso, articleId, quantite);
      articles.set(articleId, arrondiQuantite((articles.get(articleId) ?? 0) + quantite));
    }
  }
  const joursVentes = (maintenant - Date.parse(connuesDepuis)) / JOUR_MS;
  return { depuis, jours, joursVentes, produits, articles };
}

export type Rotation = "rapide" | "normale" | "lente" | "dormant" | "sans_historique";

export interface AnalyseArticle {
  etat: EtatStockArticle;
  ventes: number;
  pertes: number;
  /** Counted less expected, over the counts of the window. */
  ecart: number;
  ecartValeur: number;
  /** Days observed: a new article is younger than the window. */
  jours: number;
  sortiesJour: number;
  /** Days of stock left; null when nothing goes out, or nobody knows how much there is. */
  couverture: number | null;
  /** Instant of the expected stock-out. */
  rupture: string | null;
  rotation: Rotation;
}

function ecartsInventaire(inventaires: readonly Inventaire[], depuis: string) {
  const quantites = new Map<string, number>();
  const valeurs = new Map<string, number>();
  for (const { articleId, creeLe, quantite, valeur } of ecartsComptes(inventaires)) {
    if (creeLe < depuis) continue;
    ajouter(quantites, articleId, quantite);
    ajouter(valeurs, articleId, valeur);
  }
  return { quantites, valeurs };
}

function vitesse(quantite: number, couverture: number | null, age: number): Rotation {
  if (couverture === null)
    return quantite > TOLERANCE_QUANTITE && age >= seuilsAnalyseStock.dormantJours
      ? "dormant"
      : "sans_historique";
  if (couverture <= 7) return "rapide";
  return couverture <= 30 ? "normale" : "lente";
}

/** Stock that hardly moves would last beyond what a date can write. */
const dateRupture = (maintenant: number, couverture: number): string =>
  new Date(Math.min(maintenant + couverture * JOUR_MS, Date.UTC(9999, 0))).toISOString();

/** How fast each active article goes out, returnable packaging aside. */
export function analyseRotation(
  etats: EtatsStock,
  consommation: Consommation,
  { mouvements, inventaires }: { mouvements: readonly Mouvement[]; inventaires: readonly Inventaire[] },
  maintenant: number,
): AnalyseArticle[] {
  const { depuis } = consommation;
  const pertes = new Map<string, number>();
  for (const { nature, creeLe, lignes } of mouvements)
    if (nature === "perte" && creeLe >= depuis)
      for (const { articleId, quantite } of lignes) ajouter(pertes, articleId, quantite);
  const ecarts = ecartsInventaire(inventaires, depuis);
  const analyses: AnalyseArticle[] = [];
  for (const etat of etats.values()) {
    const { article, quantite } = etat;
    if (!article.actif || estConsigne(article)) continue;
    const id = article._id;
    const age = (maintenant - Date.parse(article.creeLe)) / JOUR_MS;
    const observes = Math.max(age, 1);
    const jours = Math.min(observes, consommation.jours);
    const ventes = consommation.articles.get(id) ?? 0;
    const perdues = arrondiQuantite(pertes.get(id) ?? 0);
    const sortiesJour = ventes / Math.min(observes, consommation.joursVentes) + perdues / jours;
    const mesurable = sortiesJour > TOLERANCE_QUANTITE && etat.statut !== "aCompter";
    const couverture = mesurable ? Math.max(0, quantite) / sortiesJour : null;
    analyses.push({
      etat,
      ventes,
      pertes: perdues,
      ecart: arrondiQuantite(ecarts.quantites.get(id) ?? 0),
      ecartValeur: Math.round(ecarts.valeurs.get(id) ?? 0),
      jours,
      sortiesJour,
      couverture,
      rupture: couverture === null ? null : dateRupture(maintenant, couverture),
      rotation: vitesse(quantite, couverture, age),
    });
  }
  return analyses;
}
