import type { Article, Produit, UniteVente } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import { indexerParId } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { formaterQuantiteMesure, montantPese, tarifMesure, uniteMesure } from "@/domain/catalogue/mesures";
import { type ChoixFaits, optionsChoisies } from "@/domain/catalogue/options";
import { compositionLigne } from "@/domain/offers/prix";
import { articleAvecOptions, choixRetire, stationProduit } from "./articleCommande";
import { enRupture } from "./etatsLignes";
import type { ContextePrix, LignePanier } from "./panier";

/** What is known so far of an article that somebody sells. */
export interface Precisions {
  /** Pieces, or packs; one unless told. */
  quantite?: number;
  /** Of the pack that it is sold by. */
  unite?: UniteVente;
  /** Weighed or measured, in the unit of the product. */
  poids?: number;
  /** Typed by the seller, or read from the label of a scale. */
  prix?: number;
  choix?: ChoixFaits;
  note?: string;
  /** Serial number of the device. */
  numero?: string;
  autoriseParId?: IdPersonne;
}

/** What must be asked before an article is sold; an approval is for what it adds to the sale. */
export type DemandeVente =
  { demande: "poids" | "prix" | "options" | "serie" } | { demande: "accord"; ligne: LignePanier };

export interface RefusVente {
  titre: string;
  detail: string;
}

/** Units of a product in the list that it is sold into. */
export interface PlaceVente {
  /** Most that the list may hold in all. */
  limite: number;
  presents: number;
  /** The shelves hold expired or recalled lots of it. */
  lotsBloques?: boolean;
}

interface ContexteVente extends ContextePrix, Pick<Collections, "articles" | "ruptures"> {
  place: PlaceVente;
}

/** The followed article of a product whose units carry a serial number each. */
export function articleSerie(
  { composition = [] }: Pick<Produit, "composition">,
  articles: readonly Article[],
): Article | undefined {
  const parId = indexerParId(articles);
  return composition.map(({ articleId }) => parId.get(articleId)).find((article) => article?.serie);
}

export const refusStock = (nom: string, place: PlaceVente): RefusVente => ({
  titre: traduire("Stock insuffisant"),
  detail: resteEnStock(nom, place),
});

function resteEnStock(nom: string, { limite, lotsBloques }: PlaceVente): string {
  if (limite > 0) return traduire("Plus que {n} {nom} en stock.", { n: limite, nom });
  if (!lotsBloques) return traduire("{nom} est épuisé.", { nom });
  return traduire("Seuls des lots périmés ou rappelés de {nom} restent : retirez-les du rayon (perte).", {
    nom,
  });
}

const auMoinsUn = (quantite = 1): number => Math.max(1, Math.floor(quantite));

/** Sells an article, wherever that is: its line, what must be asked first, or why it can't be sold. */
export function vendreArticle(
  produit: Produit,
  precisions: Precisions,
  contexte: ContexteVente,
): { ligne: LignePanier } | DemandeVente | { refus: RefusVente } {
  const { nom, parPoids, prixLibre, options = [] } = produit;
  const { unite, poids, prix, choix, numero, autoriseParId } = precisions;
  const { place } = contexte;
  if (enRupture(contexte.ruptures, produit._id))
    return { refus: { titre: traduire("Article en rupture"), detail: nom } };

  const retire = choix && optionsChoisies(produit, choix).servis.find((un) => choixRetire(contexte, un));
  if (retire) return { refus: { titre: traduire("Choix indisponible"), detail: joindre(nom, retire.nom) } };

  const saisi = poids !== undefined || prix !== undefined;
  if (!unite && !saisi && !choix) {
    if (parPoids) return { demande: "poids" };
    if (prixLibre) return { demande: "prix" };
    if (options.some(({ min }) => min > 0)) return { demande: "options" };
  }
  const montant = poids === undefined ? prix : montantPese(produit.prix, poids);
  if (montant !== undefined && montant < 1)
    return { refus: { titre: traduire("Pesée trop faible"), detail: nom } };

  const article = parPoids || unite ? undefined : articleSerie(produit, contexte.articles);
  const qte = saisi || article ? 1 : auMoinsUn(precisions.quantite);
  // What a scale has weighed leaves the stock by its weight, once it is sold.
  const pieces = parPoids || (saisi && !prixLibre) ? 0 : qte * (unite?.quantite ?? 1);
  if (pieces && place.presents + pieces > place.limite) return { refus: refusStock(nom, place) };

  const ligne =
    unite || montant !== undefined
      ? ligneSaisie(produit, { ...precisions, prix: montant }, qte, contexte)
      : lignePieces(produit, precisions, qte, contexte);
  if (produit.validation && !autoriseParId) return { demande: "accord", ligne };
  if (article && !numero) return { demande: "serie" };
  return {
    ligne: {
      ...ligne,
      ...(article && numero && { series: [{ articleId: article._id, numero }] }),
      ...(produit.garantieMois && { garantie: produit.garantieMois }),
      ...(autoriseParId && { autoriseParId }),
    },
  };
}

/**
 * What was ordered without being weighed or priced, now that it is: pieces of one price, or what they weigh together, whose
 * number the kitchen reads in the note.
 */
export const articlePrecise = (
  produit: Produit,
  { poids, prix, note = "" }: Pick<Precisions, "poids" | "prix" | "note">,
  pieces: number,
  contexte: ContextePrix,
): LignePanier => {
  const ensemble = poids !== undefined && pieces > 1;
  const precision = joindre(ensemble && traduirePluriel(pieces, "{n} pièce", "{n} pièces"), note);
  return {
    ...(poids === undefined
      ? ligneSaisie(produit, { prix }, pieces, contexte)
      : ligneSaisie(produit, { poids, prix: montantPese(produit.prix, poids) }, 1, contexte)),
    ...(precision && { note: precision }),
  };
};

/** At the price of the list; with its choices, when they were asked for. */
function lignePieces(
  produit: Produit,
  { choix, note = "" }: Precisions,
  qte: number,
  contexte: ContexteVente,
): LignePanier {
  const { options, servis, ...article } = articleAvecOptions(
    produit,
    { choix: choix ?? {}, quantite: qte, note },
    contexte,
  );
  return choix ? { ...article, options, servis } : article;
}

/** A pack, or what has a price of its own: weighed, typed, or read from a label. */
function ligneSaisie(
  produit: Produit,
  { unite, poids, prix = 0 }: Precisions,
  qte: number,
  { categories }: ContextePrix,
): LignePanier {
  const { _id: produitId, nom, composition } = produit;
  const commune = { produitId, qte, station: stationProduit(categories, produit) };
  if (unite)
    return {
      ...commune,
      nom: `${nom} · ${unite.nom}`,
      prix: unite.prix,
      composition: compositionLigne(produit, unite),
      unite: { nom: unite.nom, quantite: unite.quantite },
    };
  if (poids === undefined) return { ...commune, nom, prix, composition, prixSaisi: true };
  const quantite = formaterQuantiteMesure(poids, uniteMesure(produit));
  return {
    ...commune,
    nom: `${nom} · ${quantite}`,
    prix,
    composition,
    poids,
    mesure: tarifMesure(produit, produit.prix),
  };
}
