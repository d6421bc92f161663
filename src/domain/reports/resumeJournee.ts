/*
 * Boils a span [debut, fin[ down to a single object of takings, payment modes, refunds, discounts
 * and sales rankings. resumeJournee cuts the dated collections to the span first, then hands the
 * kept lines, payments and discounts to helpers that group them by product, category, promotion or
 * mode. Money received comes from payments less refunds, while the rankings add up order lines
 * through montantLigne, so the two sides are worked out independently. The helpers share no state:
 * each builds its own map and returns a sorted or filtered list.
 */
import type { Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ModePaiement } from "@/core/data/documents/commun";
import type { Ligne, Paiement, Remise } from "@/core/data/documents/ventes";
import {
  creeEntre,
  indexer,
  indexerParId,
  memoriserListes,
  sommeDe,
  sommeMontants,
  sommesPar,
  trierParDate,
} from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { MODES_PAIEMENT } from "@/core/settings/moyensPaiement";
import { arrondiQuantite } from "@/core/settings/nombres";
import { type ArticleCompte, articleCompte } from "@/domain/catalogue/articleCompte";
import { categoriePrincipale } from "@/domain/catalogue/categories";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { remisesPrises } from "@/domain/orders/additionPayee";
import { annulationsArticles } from "@/domain/orders/etatsLignes";
import { nombreRetours } from "@/domain/orders/retours";
import { estArdoise, estPrepaye, modesAffiches } from "@/domain/payments/modesPaiement";
import { taxeSejourDe } from "@/domain/till/rapportZ";

export interface ProduitVendu extends ArticleCompte {
  total: number;
}

interface PartVentes {
  /** Empty for what has no category. */
  id: string;
  nom: string;
  total: number;
}

export interface CategorieVendue extends PartVentes {
  /** Its own categories, when some of them sold. */
  detail: PartVentes[];
}

/**
 * ventes is what remains after the promotion, so ventes plus reduction gives the value at full
 * price.
 */
interface PromotionVendue {
  id: string;
  nom: string;
  qte: number;
  ventes: number;
  reduction: number;
}

/**
 * Descending order; equal totals keep the order in which they were first met, since sort is
 * stable.
 */
const parTotal = (a: { total: number }, b: { total: number }) => b.total - a.total;

function produitsVendus(lignes: readonly Ligne[], produits: readonly Produit[]): ProduitVendu[] {
  const vendus = new Map<string, ProduitVendu>();
  for (const ligne of lignes) {
    // qte is taken out of the article so that a new entry starts at 0. Left in, the first line
    // would count twice: lines of 2 and 3 would give 7 instead of 5.
    const { qte, ...article } = articleCompte(ligne, produits);
    const produit = vendus.get(article.cle) ?? { ...article, qte: 0, total: 0 };
    // Rounded after each addition, so that remainders of fractional quantities do not pile up.
    produit.qte = arrondiQuantite(produit.qte + qte);
    produit.total += montantLigne(ligne);
    vendus.set(article.cle, produit);
  }
  return [...vendus.values()].sort(parTotal);
}

/**
 * Works in two passes: the lines are first summed under their product's own category, then those
 * sums are folded into the principal category, each one also becoming a part of its detail.
 */
function categoriesVendues(
  lignes: readonly Ligne[],
  { produits, categories }: Collections,
): CategorieVendue[] {
  const produitsParId = indexerParId(produits);
  const parId = indexerParId(categories);
  const totaux = sommesPar(
    lignes,
    ({ produitId }) => {
      const id = produitsParId.get(produitId)?.categorieId ?? "";
      // A category id without its document falls back to the empty id, so those sales are pooled
      // with the products that have no category.
      return parId.has(id) ? id : "";
    },
    montantLigne,
  );
  const groupes = new Map<string, CategorieVendue>();
  for (const [id, total] of totaux) {
    const principale = categoriePrincipale(categories, id);
    const nom = parId.get(principale)?.nom ?? traduire("Sans catégorie");
    const groupe = groupes.get(principale) ?? { id: principale, nom, total: 0, detail: [] };
    groupe.total += total;
    groupe.detail.push({
      id,
      nom:
        id === principale
          ? traduire("Directement dans {categorie}", { categorie: nom })
          : (parId.get(id)?.nom ?? ""),
      total,
    });
    groupes.set(principale, groupe);
  }
  // The detail is emptied when the principal category itself is its sole part, as it would repeat
  // the total. With 300 sold directly and 700 in a subcategory, the group shows 1000 and both
  // parts, 700 first; with the 300 alone, it shows no detail.
  return [...groupes.values()]
    .map((groupe) => ({
      ...groupe,
      detail: groupe.detail.some(({ id }) => id !== groupe.id) ? groupe.detail.sort(parTotal) : [],
    }))
    .sort(parTotal);
}

/**
 * Merges two kinds of promotion by id: reduced prices, carried by the sold lines, and lots,
 * carried by the discounts.
 */
function promotionsVendues(
  vendues: readonly Ligne[],
  remises: readonly Remise[],
  lignes: Collections["lignes"],
): PromotionVendue[] {
  const promotions = new Map<string, PromotionVendue>();
  // Both loops go through here, so a promotion met in lines and in lots ends as one entry, under
  // the name met first.
  const compter = ({ id, nom, qte, ventes, reduction }: PromotionVendue) => {
    const promotion = promotions.get(id) ?? { id, nom, qte: 0, ventes: 0, reduction: 0 };
    promotion.qte += qte;
    promotion.ventes += ventes;
    promotion.reduction += reduction;
    promotions.set(id, promotion);
  };
  for (const ligne of vendues) {
    const { promotion, parentId, qte } = ligne;
    // A line attached to a parent is passed over, so neither its quantity nor its amount enters
    // the promotion.
    if (!promotion || parentId) continue;
    const ventes = montantLigne(ligne);
    const normal = montantLigne({ prix: promotion.prixNormal, qte });
    compter({ id: promotion.id, nom: promotion.nom, qte, ventes, reduction: normal - ventes });
  }
  const parId = indexerParId(lignes);
  for (const { lot, montant } of remises) {
    if (!lot) continue;
    // A lot holds line ids and quantities but no price, hence the lookup among all lines rather
    // than those of the span. An id not found is worth 0. A lot worth 3000 with 1000 taken off
    // adds 2000 to ventes and 1000 to reduction.
    const brut = sommeDe(lot.lignes, ({ ligneId, qte }) =>
      montantLigne({ prix: parId.get(ligneId)?.prix ?? 0, qte }),
    );
    compter({
      id: lot.promotionId,
      nom: lot.nom,
      qte: sommeDe(lot.lignes, ({ qte }) => qte),
      ventes: brut - montant,
      reduction: montant,
    });
  }
  return [...promotions.values()].sort((a, b) => b.ventes - a.ventes);
}

/** Modes always told, and the others when they received something. */
function montantsParMode(paiements: readonly Paiement[]): { mode: ModePaiement; montant: number }[] {
  const montants = sommesPar(
    paiements,
    ({ mode }) => mode,
    ({ montant }) => montant,
  );
  // A mode that modesAffiches keeps without any payment shows 0, except the tab, dropped unless it
  // received something.
  return modesAffiches(MODES_PAIEMENT, Object.fromEntries(montants))
    .map((mode) => ({ mode, montant: montants.get(mode) ?? 0 }))
    .filter(({ mode, montant }) => mode !== "ardoise" || montant > 0);
}

/** What was sold, paid and taken back in [debut, fin[, whatever the till. */
export const resumeJournee = memoriserListes((donnees, debut: string, fin: string) => {
  // The end is excluded, so two spans that touch never count the same document twice.
  const duJour = creeEntre(debut, fin);
  const paiements = donnees.paiements.filter(duJour);
  const reglements = donnees.reglements.filter(duJour);
  const retours = donnees.retours.filter(duJour);
  const remises = remisesPrises(donnees, donnees.remises.filter(duJour));
  const tickets = donnees.tickets.filter(duJour);
  const annulations = annulationsArticles(donnees).filter(duJour);
  // Built from all cancellations, not those of the span: a line cancelled later also leaves the
  // sales of the day it was ordered. The list of annulations, in contrast, holds the cancellations
  // made within the span.
  const annulees = indexer(donnees.annulations, "ligneId");
  const vendues = donnees.lignes.filter(duJour).filter(({ _id }) => !annulees.has(_id));
  // What a multi-buy offer takes off is told with the promotions.
  const remisesSimples = remises.filter(({ lot }) => !lot);
  const rendu = sommeMontants(retours);
  // Payments on a tab or with prepaid money count here; settlements do not, or a tab would count
  // once when granted and again when settled.
  const chiffreAffaires = sommeMontants(paiements) - rendu;
  // An order paid in several parts counts once, which keeps the average per order right.
  const additions = new Set(paiements.map(({ commandeId }) => commandeId)).size;
  // modes and prepaye share out the payments without overlap, both before refunds. Settlements are
  // split by nature: those without one settle tabs, the others are advances. The average is 0 when
  // no order was paid, which avoids dividing by zero, and sales without a seller gather under an
  // empty id.
  return {
    paiements,
    reglements,
    chiffreAffaires,
    additions,
    panierMoyen: additions ? Math.round(chiffreAffaires / additions) : 0,
    /** Tourist tax, which bears no VAT. */
    taxeSejour: taxeSejourDe(tickets, donnees),
    /** VAT rate of what was sold, in percent; unknown before the first ticket. */
    tauxTva: tickets.length ? (tickets.at(-1)?.tva?.taux ?? 0) : undefined,
    modes: montantsParMode(paiements.filter((paiement) => !estPrepaye(paiement))),
    /** Paid with what the client had given before. */
    prepaye: sommeMontants(paiements.filter(estPrepaye)),
    ardoises: {
      accordees: sommeMontants(paiements.filter(estArdoise)),
      reglees: sommeMontants(reglements.filter(({ nature }) => !nature)),
    },
    /** Cards loaded and deposits, for later. */
    avances: sommeMontants(reglements.filter(({ nature }) => nature)),
    retours: { nombre: nombreRetours(retours), montant: rendu },
    remises: sommeMontants(remisesSimples),
    /** Part of the discounts that sessions of sold packages are. */
    forfaits: sommeMontants(remisesSimples.filter(({ forfait }) => forfait)),
    /** Cancellations and discounts, oldest first. */
    operationsSensibles: trierParDate([...annulations, ...remisesSimples]),
    produits: produitsVendus(vendues, donnees.produits),
    categories: categoriesVendues(vendues, donnees),
    promotions: promotionsVendues(vendues, remises, donnees.lignes),
    vendeurs: [...sommesPar(vendues, ({ parId }) => parId ?? "", montantLigne)]
      .map(([id, total]) => ({ id, total }))
      .sort(parTotal),
  };
});
export type ResumeJournee = ReturnType<typeof resumeJournee>;
