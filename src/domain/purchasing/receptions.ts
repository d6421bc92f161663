import type { Article } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import type {
  FactureFournisseur,
  LigneBonCommande,
  LigneMouvement,
  Mouvement,
} from "@/core/data/documents/stock";
import { indexerParId, memoriserListes, sommeDe } from "@/core/data/listes";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { memeNom } from "@/core/settings/textes";
import { nomActuel } from "../catalogue/nomFournisseur";
import { estStockInitial } from "../stock/stockInitial";
import { bonsCommande, type EtatBonCommande } from "./bonsCommande";
import { facturesDues } from "./facturesDues";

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
  /** The lines that count as goods. */
  articles: number;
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

/** An order, while its deliveries are gone through. */
interface BonLivre {
  etat: EtatBonCommande;
  lignes: ReadonlyMap<string, LigneBonCommande>;
  /** What came of each article so far. */
  recu: Map<string, number>;
}

const bonLivre = (etat: EtatBonCommande): BonLivre => ({
  etat,
  lignes: new Map(etat.bon.lignes.map((ligne) => [ligne.articleId, ligne])),
  recu: new Map(),
});

function livrer({ lignes, recu }: BonLivre, recues: readonly LigneMouvement[]): EtatLivraison {
  for (const { articleId, quantite } of recues)
    recu.set(articleId, arrondiQuantite((recu.get(articleId) ?? 0) + quantite));
  let etat: EtatLivraison = "complete";
  for (const [articleId, { quantite }] of lignes) {
    const ecart = (recu.get(articleId) ?? 0) - quantite;
    if (ecart > TOLERANCE_QUANTITE) return "trop";
    if (ecart < -TOLERANCE_QUANTITE) etat = "partielle";
  }
  return etat;
}

/** The lines of a delivery that are goods: the cases they came in count only where they came alone. */
export function lignesLivrees(
  lignes: readonly Pick<LigneMouvement, "articleId">[],
  articles: readonly Article[],
): number {
  const parId = indexerParId(articles);
  const emballages = lignes.filter(({ articleId }) => parId.get(articleId)?.consigne).length;
  return lignes.length - emballages || emballages;
}

/**
 * All deliveries, newest first, as they stand on the day `aujourdhui`. The cases that goods come in are on no order: they
 * are not held against it.
 */
export const registreReceptions = memoriserListes(
  (donnees, aujourdhui: Jour): readonly ReceptionRapprochee[] => {
    const etats = bonsCommande(donnees, aujourdhui);
    const articles = indexerParId(donnees.articles);
    const factures = new Map(
      facturesDues(donnees).flatMap(({ facture, receptions }) =>
        [...receptions].map((receptionId) => [receptionId, facture] as const),
      ),
    );
    const bons = new Map<string, BonLivre>();
    const trouverBon = (id = "") => {
      const etat = etats.get(id);
      const bon = bons.get(id) ?? (etat && bonLivre(etat));
      if (bon) bons.set(id, bon);
      return bon;
    };
    const estEmballage = (id: string) => articles.get(id)?.consigne === true;

    const rapprocher = (mouvement: Mouvement): ReceptionRapprochee => {
      const bon = trouverBon(mouvement.bonId);
      const lignes = mouvement.lignes.map(({ articleId, quantite, cout }): LigneRapprochee => {
        const ligne = bon?.lignes.get(articleId);
        return {
          articleId,
          recu: quantite,
          cout,
          commande: ligne?.quantite,
          coutPrevu: ligne?.cout,
          ecartPrix: ecartPrix(cout, ligne?.cout),
          horsBon: !!bon && !ligne && !estEmballage(articleId),
        };
      });
      const fournisseur = nomActuel(donnees.fournisseurs, mouvement) || (bon?.etat.bon.fournisseur ?? "");
      const valeur = sommeDe(lignes, ({ recu, cout = 0 }) => Math.round(recu * cout));
      const facture = factures.get(mouvement._id);
      return {
        mouvement,
        fournisseur,
        bon: bon?.etat,
        valeur,
        lignes,
        articles: lignesLivrees(mouvement.lignes, donnees.articles),
        horsBon: sommeDe(lignes, ({ horsBon }) => Number(horsBon)),
        ecartsPrix: sommeDe(lignes, (ligne) => Number(ligne.ecartPrix !== undefined)),
        livraison: bon && livrer(bon, mouvement.lignes),
        facture,
        aFacturer: !facture && fournisseur !== "" && valeur > 0,
      };
    };
    return donnees.mouvements
      .filter((mouvement) => mouvement.nature === "reception" && !estStockInitial(mouvement))
      .map(rapprocher)
      .reverse();
  },
);

/** A delivery that leaves something to come is no surprise. */
export const receptionAvecEcarts = ({ livraison, ecartsPrix, horsBon }: ReceptionRapprochee): boolean =>
  livraison === "trop" || ecartsPrix > 0 || horsBon > 0;

/** The deliveries of a supplier that their invoice is still missing for, newest first. */
export const livraisonsAFacturer = (
  registre: readonly ReceptionRapprochee[],
  fournisseur: string,
): ReceptionRapprochee[] =>
  registre.filter((reception) => reception.aFacturer && memeNom(reception.fournisseur, fournisseur));

/** Number of the delivery note, unless it repeats the order's. */
export const referenceLivraison = ({ mouvement, bon }: ReceptionRapprochee): string | undefined =>
  mouvement.reference === bon?.bon.numero ? undefined : mouvement.reference || undefined;
