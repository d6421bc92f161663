import type { Produit } from "@/core/data/documents/catalogue";
import type { MotifPerte, Mouvement } from "@/core/data/documents/stock";
import { sommeDe } from "@/core/data/listes";
import { JOUR_MS } from "@/core/settings/jours";
import { prixHorsTaxe } from "./marges";
import { coutLe, type EtatsStock } from "./niveaux";
import type { AnalyseArticle, Consommation } from "./rotation";
import { stockImmobilise } from "./seuilsAnalyse";

export interface SyntheseStock {
  coutVentes: number;
  /** Takings of the products followed in stock. */
  caSuivi: number;
  tauxCoutMatiere: number | null;
  pertes: number;
  pertesPrecedentes: number;
  pertesParMotif: ReadonlyMap<MotifPerte, number>;
  /** Shortages found by counts; the surplus of one article doesn't make up for the lack of another. */
  demarque: number;
  immobilise: number;
}

/** Costs of the window at the last purchase costs, and its losses at what they cost then, beside those of the one before. */
export function syntheseCoutsPertes(
  analyses: readonly AnalyseArticle[],
  consommation: Consommation,
  mouvements: readonly Mouvement[],
): SyntheseStock {
  const { depuis, jours, produits } = consommation;
  const etats = new Map(analyses.map(({ etat }) => [etat.article._id, etat]));
  const avant = new Date(Date.parse(depuis) - jours * JOUR_MS).toISOString();
  const parMotif = new Map<MotifPerte, number>();
  let pertes = 0;
  let pertesPrecedentes = 0;
  for (const { nature, creeLe, lignes, motif = "autre" } of mouvements) {
    if (nature !== "perte" || creeLe < avant) continue;
    const valeur = sommeDe(lignes, (l) => l.quantite * coutLe(etats.get(l.articleId), creeLe));
    if (creeLe < depuis) {
      pertesPrecedentes += valeur;
      continue;
    }
    pertes += valeur;
    parMotif.set(motif, (parMotif.get(motif) ?? 0) + valeur);
  }
  let coutVentes = 0;
  let demarque = 0;
  let immobilise = 0;
  for (const analyse of analyses) {
    coutVentes += analyse.ventes * analyse.etat.cout;
    demarque += Math.max(0, -analyse.ecartValeur);
    if (stockImmobilise(analyse)) immobilise += analyse.etat.valeur;
  }
  let caSuivi = 0;
  for (const { ca } of produits.values()) caSuivi += ca;
  return {
    coutVentes: Math.round(coutVentes),
    caSuivi,
    tauxCoutMatiere: caSuivi > 0 ? coutVentes / caSuivi : null,
    pertes: Math.round(pertes),
    pertesPrecedentes: Math.round(pertesPrecedentes),
    pertesParMotif: new Map([...parMotif].map(([motif, valeur]) => [motif, Math.round(valeur)])),
    demarque: Math.round(demarque),
    immobilise,
  };
}

export interface MargeProduit {
  produit: Produit;
  qte: number;
  /** Without VAT. */
  ca: number;
  cout: number;
  marge: number;
  taux: number;
  /** Each article that it takes has a cost. */
  coutConnu: boolean;
}

/** Margin of each product sold, largest first, at the average costs. The VAT rate is in percent. */
export function margesProduits(
  produits: readonly Produit[],
  consommation: Consommation,
  etats: EtatsStock,
  tauxTva = 0,
): MargeProduit[] {
  const marges: MargeProduit[] = [];
  for (const produit of produits) {
    const vendu = consommation.produits.get(produit._id);
    if (!vendu?.qte) continue;
    const conso = [...vendu.conso];
    const coutMoyen = (articleId: string) => etats.get(articleId)?.coutMoyen ?? 0;
    const ca = Math.round(prixHorsTaxe(vendu.ca, tauxTva));
    const cout = Math.round(sommeDe(conso, ([articleId, quantite]) => quantite * coutMoyen(articleId)));
    marges.push({
      produit,
      qte: vendu.qte,
      ca,
      cout,
      marge: ca - cout,
      taux: ca > 0 ? (ca - cout) / ca : 0,
      coutConnu: conso.every(([articleId]) => coutMoyen(articleId) > 0),
    });
  }
  return marges.sort((a, b) => b.marge - a.marge);
}
