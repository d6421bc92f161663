/*
 * Prepares the starting values of the order form from the local data. `valeursBon` settles the
 * supplier, delivery day and note, and has `ligneDeBon` build each line. Both take a snapshot of
 * the store when called, so later changes to the data do not reach a form that is already open.
 */
import type { Jour } from "@/core/data/documents/formes";
import type { BonCommande } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { type BonSaisi, livraisonProposee } from "@/domain/purchasing/bonSaisi";
import { type LigneAchat, ligneAchatInitiale } from "@/domain/purchasing/lignesAchat";
import { stockCourant } from "@/domain/stock/niveaux";
import type { NouveauBon } from "../fenetres";

/** `couts`: whether the person plans prices; without it, those that an order holds stay with it. */
export function ligneDeBon(
  couts: boolean,
  articleId = "",
  commande?: { quantite: number; cout?: number },
): LigneAchat {
  const donnees = donneesLocales.getState();
  // Without `couts` no current price is looked up; a price already on the order still travels
  // inside `commande`.
  const dernier = couts ? stockCourant(donnees).get(articleId)?.cout : undefined;
  const article = indexerParId(donnees.articles).get(articleId);
  // The id comes after the spread so that the line keeps the requested article even when the list
  // does not hold it.
  return { ...ligneAchatInitiale(nouvelId(), article, dernier, commande), articleId };
}

/** What the form starts with: the order that it changes, or a new one. */
export function valeursBon(
  bon: BonCommande | undefined,
  { fournisseurId, lignes = [] }: NouveauBon,
  couts: boolean,
  aujourdhui: Jour,
): BonSaisi {
  // The supplier of an existing order wins over the one that the window was opened for.
  const connu = indexerParId(donneesLocales.getState().fournisseurs).get(
    bon?.fournisseurId ?? fournisseurId ?? "",
  );
  // An archived supplier counts as unknown from here on, which leaves the name written on the
  // order as the fallback.
  const fournisseur = connu?.actif ? connu : undefined;
  const commandees = bon?.lignes ?? lignes;
  // A day is proposed for new orders alone: an existing order without one stays without. An empty
  // list of lines still gives one blank line to fill in.
  return {
    fournisseur: fournisseur?.nom ?? bon?.fournisseur ?? "",
    livraison: bon ? (bon.livraison ?? "") : livraisonProposee(aujourdhui, fournisseur),
    note: bon?.note ?? "",
    lignes: commandees.length
      ? commandees.map((ligne) => ligneDeBon(couts, ligne.articleId, ligne))
      : [ligneDeBon(couts)],
  };
}
