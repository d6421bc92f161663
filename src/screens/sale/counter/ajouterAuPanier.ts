/*
 * Adds articles to the counter's cart and changes or removes its lines. Additions go through the
 * shared `vendre`, which gets from here the room left, the serial numbers already held, and the
 * ways to append a line or ask a question. Every change builds a new array and passes the whole
 * cart through `actualiserPrixPanier`, so no line keeps a price worked out for an earlier cart.
 * Lines are known by their index in the current cart.
 */
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { accordImmediat } from "@/dialogs/approval/accordImmediat";
import { articlesPris } from "@/dialogs/articles/envoyerPanier";
import { rayonnages } from "@/dialogs/articles/rayonnages";
import { refuser } from "@/dialogs/articles/refusArticles";
import { type ListeVente, type QuestionVente, vendre } from "@/dialogs/articles/vendre";
import { ajouterArticle, aLotsBloques, type LignePanier } from "@/domain/orders/panier";
import { type PlaceVente, type Precisions, refusStock } from "@/domain/orders/vendreArticle";
import {
  actualiserPrixPanier,
  changerPanier,
  chiffresEnCours,
  etatVente,
  fermerFenetre,
  limiteVente,
  ouvrirFenetre,
  quantiteVente,
} from "./etatVente";

/**
 * The shelves are read once and serve both answers, so the limit and the blocked lots describe the
 * same stock.
 */
function placeVente(produit: Produit): PlaceVente {
  const rayons = rayonnages();
  return {
    limite: limiteVente(produit, rayons),
    presents: quantiteVente(produit._id),
    lotsBloques: aLotsBloques(produit, rayons),
  };
}

/** Serial numbers that the sale already holds, saved or not. */
export function seriesVente(): string[] {
  const articles = articlesPris(donneesLocales.getState(), etatVente.getState());
  return [...chiffresEnCours().enregistrees, ...articles].flatMap(({ series = [] }) =>
    series.map(({ numero }) => numero),
  );
}

const ajouterLigne = (nouvelle: LignePanier): void =>
  changerPanier((panier) => actualiserPrixPanier(ajouterArticle(panier, nouvelle)));

/**
 * Called without a question, it closes the window that is open.
 */
const demander = (question?: QuestionVente): void =>
  question ? ouvrirFenetre({ genre: "question", question }) : fermerFenetre();

const listeVente: ListeVente = { place: placeVente, series: seriesVente, ajouter: ajouterLigne, demander };

export const ajouterAuPanier = (produit: Produit, precisions: Precisions = {}): boolean =>
  vendre(produit, precisions, listeVente);

/** Changes a line of the cart: `plus` more of an article that wants an approval wait for one. */
export function changerLigne(
  { index, plus }: { index: number; plus: number },
  changee: Partial<LignePanier>,
  suite = () => {},
): void {
  const ligne = etatVente.getState().panier[index];
  const produit = indexerParId(donneesLocales.getState().produits).get(ligne?.produitId ?? "");
  // The approval is spread last, so the new approver replaces the one the line had.
  const changer = (accord: Pick<LignePanier, "autoriseParId">) => {
    changerPanier((panier) =>
      actualiserPrixPanier(panier.map((une, i) => (i === index ? { ...une, ...changee, ...accord } : une))),
    );
    suite();
  };
  // Only an increase needs approval: a change with `plus` at 0 or below goes straight through.
  const aApprouver = plus > 0 && produit?.validation;
  const autoriseParId = aApprouver ? accordImmediat(produit) : undefined;
  // The window asks about the added quantity alone: going from 3 to 5 shows 2. The cart stays as
  // it is, and `suite` doesn't run, until somebody approves.
  if (ligne && aApprouver && !autoriseParId)
    ouvrirFenetre({
      genre: "accord",
      ligne: { ...ligne, qte: plus },
      accorder: (autoriseParId) => changer({ autoriseParId }),
    });
  else changer(autoriseParId ? { autoriseParId } : {});
}

/** The minus and plus buttons of a line of the cart. */
export function changerQuantiteLigne(index: number, pas: 1 | -1): void {
  const ligne = etatVente.getState().panier[index];
  if (!ligne) return;
  const produit = indexerParId(donneesLocales.getState().produits).get(ligne.produitId);
  if (pas > 0 && produit) {
    if (ligne.series) {
      // Each device has a number of its own to ask for.
      ajouterAuPanier(produit);
      return;
    }
    const place = placeVente(produit);
    // A pack counts for all its pieces: with 10 present and a limit of 15, one more pack of 6
    // makes 16 and is refused.
    if (place.presents + (ligne.unite?.quantite ?? 1) > place.limite) {
      refuser(refusStock(produit.nom, place));
      return;
    }
  }
  const qte = ligne.qte + pas;
  // Minus on a quantity of 1 removes the line rather than leaving it at 0.
  if (qte <= 0) {
    retirerLigne(index);
    return;
  }
  // Keeps as many serial numbers as there are devices: going from 3 to 2 drops the last one added.
  changerLigne({ index, plus: pas }, { qte, ...(ligne.series && { series: ligne.series.slice(0, qte) }) });
}

export const retirerLigne = (index: number): void =>
  changerPanier((panier) => actualiserPrixPanier(panier.filter((_, i) => i !== index)));
