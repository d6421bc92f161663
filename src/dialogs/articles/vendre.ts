import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { accordImmediat } from "@/dialogs/approval/accordImmediat";
import type { LignePanier } from "@/domain/orders/panier";
import {
  type DemandeVente,
  type PlaceVente,
  type Precisions,
  vendreArticle,
} from "@/domain/orders/vendreArticle";
import { contextePrix } from "./contextePrix";
import { refuser } from "./refusArticles";

/** Where articles are sold into: the cart of a counter, the order of a table, the bill of a room… */
export interface ListeVente {
  place: (produit: Produit) => PlaceVente;
  /** Serial numbers that it holds. */
  series: () => readonly string[];
  ajouter: (ligne: LignePanier, produit: Produit) => void;
  /** Opens `FenetreQuestion` on a question, or closes it. */
  demander: (question?: QuestionVente) => void;
}

interface VenteEnCours {
  produit: Produit;
  precisions: Precisions;
  liste: ListeVente;
}
export type QuestionVente = VenteEnCours & DemandeVente;

/**
 * Sells an article into a list. What is missing is asked first, one window after the other, an approval too; nothing
 * is added before every answer is there. False, and says so, when the article can't be sold.
 *
 *     vendre(produit, {}, liste);               // a tap on its card
 *     vendre(produit, { poids: 1.25 }, liste);  // the label of a scale
 *     {question && <FenetreQuestion {...question} />}
 */
export function vendre(produit: Produit, precisions: Precisions, liste: ListeVente): boolean {
  return traiter({ produit, precisions, liste });
}

/** What was answered: the window stays open while it can't be accepted. */
export const repondre = ({ produit, precisions, liste }: QuestionVente, reponse: Precisions): boolean =>
  traiter({ produit, precisions: { ...precisions, ...reponse }, liste }, true);

function traiter({ produit, precisions, liste }: VenteEnCours, enReponse = false): boolean {
  const { articles, ruptures } = donneesLocales.getState();
  const contexte = { ...contextePrix(), articles, ruptures, place: liste.place(produit) };
  const verdict = vendreArticle(produit, precisions, contexte);
  if ("refus" in verdict) {
    refuser(verdict.refus);
    return false;
  }
  if ("demande" in verdict) {
    const autoriseParId = verdict.demande === "accord" ? accordImmediat(produit) : undefined;
    if (autoriseParId)
      return traiter({ produit, precisions: { ...precisions, autoriseParId }, liste }, enReponse);
    liste.demander({ ...verdict, produit, precisions, liste });
    return true;
  }
  // What is added may open a window of its own.
  if (enReponse) liste.demander();
  liste.ajouter(verdict.ligne, produit);
  return true;
}
