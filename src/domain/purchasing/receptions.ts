import type { FactureFournisseur, LigneMouvement, Mouvement } from "@/core/data/documents/stock";
import { indexer, indexerParId, memoriserListes, sommeDe } from "@/core/data/listes";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { bonsCommande, type EtatBonCommande } from "../stock/commandesEnCours";
import { estConsigne } from "../stock/emballages";

/** Part of the planned price that a paid one may differ by. */
const SEUIL_ECART_PRIX = 0.02;

export interface LigneRapprochee {
  articleId: string;
  recu: number;
  cout?: number;
  /** Ordered, and at which price, where the article is on the order. */
  commande?: number;
  coutPrevu?: number;
  /** Part of the planned price: above 0 when the article cost more. */
  ecartPrix?: number;
  horsBon: boolean;
}

/** The order just after the delivery. */
export type EtatLivraison = "complete" | "partielle" | "trop";

/** A delivery beside what was ordered and what was billed. */
export interface ReceptionRapprochee {
  mouvement: Mouvement;
  /** As typed, else the order's; empty when nobody knows. */
  fournisseur: string;
  bon?: EtatBonCommande;
  /** What the goods cost, whole. */
  valeur: number;
  lignes: readonly LigneRapprochee[];
  /** Lines whose article was not ordered. */
  horsBon: number;
  ecartsPrix: number;
  livraison?: EtatLivraison;
  facture?: FactureFournisseur;
  /** The supplier's invoice is still to be entered. */
  aFacturer: boolean;
}

function ecartPrix(cout: number | undefined, prevu: number | undefined): number | undefined {
  if (cout === undefined || !prevu) return undefined;
  const ecart = (cout - prevu) / prevu;
  // Prices of one unit of a pack have many decimals.
  return Math.abs(ecart) > SEUIL_ECART_PRIX + TOLERANCE_QUANTITE ? arrondiQuantite(ecart) : undefined;
}

/** `recu`: what came of the order so far. */
function etatLivraison({ bon }: EtatBonCommande, recu: ReadonlyMap<string, number>): EtatLivraison {
  const ecarts = bon.lignes.map(({ articleId, quantite }) => (recu.get(articleId) ?? 0) - quantite);
  if (ecarts.some((ecart) => ecart > TOLERANCE_QUANTITE)) return "trop";
  return ecarts.some((ecart) => ecart < -TOLERANCE_QUANTITE) ? "partielle" : "complete";
}

/**
 * All deliveries, newest first, as they stand on the day `aujourdhui`. The cases that goods come in are on no order: they
 * are not held against it.
 */
export const registreReceptions = memoriserListes(
  ["articles", "mouvements", "facturesFournisseurs", "bons", "cloturesBons", "modifsBons", "envoisBons"],
  (donnees, aujourdhui: string): readonly ReceptionRapprochee[] => {
    const bons = bonsCommande(donnees, aujourdhui);
    const articles = indexerParId(donnees.articles);
    const factures = indexer(donnees.facturesFournisseurs, "receptionId");
    const recus = new Map<string, Map<string, number>>();

    const rapprocherLigne = (
      { articleId, quantite: recu, cout }: LigneMouvement,
      bon: EtatBonCommande | undefined,
    ): LigneRapprochee => {
      const article = articles.get(articleId);
      const ligne = bon && indexer(bon.bon.lignes, "articleId").get(articleId)?.at(-1);
      return {
        articleId,
        recu,
        cout,
        commande: ligne?.quantite,
        coutPrevu: ligne?.cout,
        ecartPrix: ecartPrix(cout, ligne?.cout),
        horsBon: !!bon && !ligne && !(article && estConsigne(article)),
      };
    };

    const livrer = (bon: EtatBonCommande, lignes: readonly LigneMouvement[]): EtatLivraison => {
      const recu = recus.get(bon.bon._id) ?? new Map<string, number>();
      recus.set(bon.bon._id, recu);
      for (const { articleId, quantite } of lignes)
        recu.set(articleId, arrondiQuantite((recu.get(articleId) ?? 0) + quantite));
      return etatLivraison(bon, recu);
    };

    const registre: ReceptionRapprochee[] = [];
    for (const mouvement of donnees.mouvements) {
      if (mouvement.nature !== "reception") continue;
      const bon = bons.get(mouvement.bonId ?? "");
      const lignes = mouvement.lignes.map((ligne) => rapprocherLigne(ligne, bon));
      const fournisseur = mouvement.fournisseur?.trim() || (bon?.bon.fournisseur ?? "");
      const valeur = sommeDe(lignes, ({ recu, cout = 0 }) => Math.round(recu * cout));
      const facture = factures.get(mouvement._id)?.at(-1);
      registre.push({
        mouvement,
        fournisseur,
        bon,
        valeur,
        lignes,
        horsBon: lignes.filter(({ horsBon }) => horsBon).length,
        ecartsPrix: lignes.filter((ligne) => ligne.ecartPrix !== undefined).length,
        livraison: bon && livrer(bon, mouvement.lignes),
        facture,
        aFacturer: !facture && fournisseur !== "" && valeur > 0,
      });
    }
    return registre.reverse();
  },
);

/** A delivery that leaves something to come is no surprise. */
export const receptionAvecEcarts = ({ livraison, ecartsPrix, horsBon }: ReceptionRapprochee): boolean =>
  livraison === "trop" || ecartsPrix > 0 || horsBon > 0;

/** Number of the delivery note, unless it repeats the order's. */
export const referenceLivraison = ({ mouvement, bon }: ReceptionRapprochee): string | undefined =>
  mouvement.reference === bon?.bon.numero ? undefined : mouvement.reference || undefined;
