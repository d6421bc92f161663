import type { Article, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { ArticleCommande, LigneDevis } from "@/core/data/documents/ventes";
import { indexer, indexerParId } from "@/core/data/listes";
import { cleNom } from "@/core/settings/textes";
import { tarifMesure } from "@/domain/catalogue/mesures";
import { estRouverte } from "@/domain/orders/additionsEnCours";
import { stationProduit } from "@/domain/orders/articleCommande";
import { commandeParId, estCloturee } from "@/domain/orders/commandes";
import { enRupture, lignesActives } from "@/domain/orders/etatsLignes";
import { aLotsBloques, limiteStock, quantitesParProduit, type StockVendable } from "@/domain/orders/panier";
import { articleSerie, type RefusVente, refusStock } from "@/domain/orders/vendreArticle";
import type { Devis } from "./devis";

/**
 * The order that sells a quote, and open ones that sell it once more: devices out of touch have each sold a version of it.
 * The first one counts, unless it was cancelled for the sake of another.
 */
export function ventesDuDevis(
  donnees: Collections,
  { _id, commandeId: premiere }: Pick<Devis, "_id" | "commandeId">,
): { commandeId: string | undefined; enDouble: readonly string[] } {
  const garde = (id: string) => lignesActives(donnees, id).length > 0;
  const autres = (indexer(donnees.etapesDevis, "proformaId").get(_id) ?? [])
    .flatMap((etape) => etape.commandeId ?? [])
    .filter((id) => id !== premiere && garde(id));
  const annulee = !!premiere && indexer(donnees.lignes, "commandeId").has(premiere) && !garde(premiere);
  const commandeId = (annulee && autres[0]) || premiere;
  return {
    commandeId,
    enDouble: autres.filter((id) => id !== commandeId && venteEnCours(donnees, id)),
  };
}

/** The order of a sale that still waits for its money. */
export const venteEnCours = (donnees: Collections, commandeId: string): boolean =>
  !!commandeParId(donnees, commandeId) &&
  (!estCloturee(donnees, commandeId) || estRouverte(donnees, commandeId));

/** What stands for the article of a line that has none: the same for the same words. */
const idLigneLibre = (nom: string): string => `libre:${cleNom(nom).replaceAll(" ", "-")}`;

export interface ManquesDevis {
  /** Devices that the shelf doesn't hold: each is sold with its own number. */
  refus?: RefusVente;
  /** What has to come in before all of it can be delivered. */
  aVenir?: RefusVente;
}

/** What the shelf lacks for a quote. */
export function manquesDevis(
  lignes: readonly LigneDevis[],
  { produits, articles, ruptures }: Collections,
  rayons: StockVendable,
): ManquesDevis {
  const parId = indexerParId(produits);
  const quantites = quantitesParProduit(lignes.map(({ produitId = "", qte }) => ({ produitId, qte })));
  const manques = [...quantites].flatMap(([id, quantite]) => {
    const produit = parId.get(id);
    if (!produit) return [];
    const epuise = enRupture(ruptures, id);
    const limite = epuise ? 0 : limiteStock(produit, rayons);
    if (quantite <= limite || (produit.parPoids && !epuise)) return [];
    const place = { limite, presents: 0, lotsBloques: aLotsBloques(produit, rayons) };
    return { ...refusStock(produit.nom, place), numerote: !!articleSerie(produit, articles) };
  });
  const resumer = (retenus: typeof manques): RefusVente | undefined =>
    retenus[0] && { titre: retenus[0].titre, detail: retenus.map(({ detail }) => detail).join(" ") };
  return {
    refus: resumer(manques.filter(({ numerote }) => numerote)),
    aVenir: resumer(manques.filter(({ numerote }) => !numerote)),
  };
}

export interface AppareilDevis {
  produit: Produit;
  article: Article;
}

/** The devices of a quote, one by one: each is sold with its own number. */
export function appareilsDevis(
  lignes: readonly LigneDevis[],
  { produits, articles }: Collections,
): AppareilDevis[] {
  const parId = indexerParId(produits);
  return lignes.flatMap(({ produitId = "", qte }) => {
    const produit = parId.get(produitId);
    const article = produit && articleSerie(produit, articles);
    return article ? Array.from({ length: Math.floor(qte) }, () => ({ produit, article })) : [];
  });
}

/** What was asked before a quote is sold. */
export interface AccordsDevis {
  /** Of its devices, in their order. */
  numeros: readonly string[];
  /** By product, for those that need one. */
  approbateurs: ReadonlyMap<string, IdPersonne>;
}

/** The lines of a quote as articles of an order, at its prices. */
export function articlesDevis(
  lignes: readonly LigneDevis[],
  { produits, categories, articles }: Collections,
  { numeros = [], approbateurs }: Partial<AccordsDevis> = {},
): ArticleCommande[] {
  const parId = indexerParId(produits);
  const restants = [...numeros];
  return lignes.map(({ produitId, nom, prix, qte }) => {
    const produit = parId.get(produitId ?? "");
    const article = produit && articleSerie(produit, articles);
    const series = article
      ? restants.splice(0, Math.floor(qte)).map((numero) => ({ articleId: article._id, numero }))
      : [];
    const mesure = tarifMesure(produit, prix);
    const autoriseParId = approbateurs?.get(produitId ?? "");
    return {
      produitId: produitId ?? idLigneLibre(nom),
      nom,
      prix,
      qte,
      station: produit ? stationProduit(categories, produit) : "bar",
      ...(mesure && { mesure }),
      ...(produit?.composition && { composition: produit.composition }),
      ...(series.length > 0 && { series }),
      ...(produit?.garantieMois && { garantie: produit.garantieMois }),
      ...(autoriseParId && { autoriseParId }),
    };
  });
}
