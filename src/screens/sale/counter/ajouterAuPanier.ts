import type { Modele, Produit, UniteVente } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { estAutorise } from "@/dialogs/approval/articlesValides";
import { contextePrix } from "@/dialogs/articles/contextePrix";
import { refuser, refuserStock, vendableMaintenant } from "@/dialogs/articles/refusArticles";
import { formaterQuantiteMesure, montantPese, uniteMesure } from "@/domain/catalogue/mesures";
import type { ChoixFaits } from "@/domain/catalogue/options";
import { compositionLigne } from "@/domain/offers/prix";
import { articleAvecOptions, stationProduit } from "@/domain/orders/articleCommande";
import { aLotsBloques, estLigneSimple, type LignePanier } from "@/domain/orders/panier";
import {
  changerPanier,
  chiffresVente,
  etatVente,
  fermerDialogue,
  limiteVente,
  ouvrirDialogue,
  quantiteVente,
  rayonnages,
  recalculerPrixPanier,
} from "./etatVente";

const stationDe = (produit: Produit): string => stationProduit(donneesLocales.getState().categories, produit);

function stockSuffit(produit: Produit, pieces: number): boolean {
  const rayons = rayonnages();
  const limite = limiteVente(produit, rayons);
  if (quantiteVente(produit._id) + pieces <= limite) return true;
  const { nom } = produit;
  if (limite <= 0 && aLotsBloques(produit, rayons))
    refuser(
      traduire("Stock insuffisant"),
      traduire("Seuls des lots périmés ou rappelés de {nom} restent : retirez-les du rayon (perte).", {
        nom,
      }),
    );
  else refuserStock(nom, limite);
  return false;
}

const auMoinsUn = (quantite: number): number => Math.max(1, Math.floor(quantite));

/** The followed article of a product whose units carry a serial number each. */
const articleSerie = ({ composition = [] }: Produit) => {
  const articles = indexerParId(donneesLocales.getState().articles);
  return composition.map(({ articleId }) => articles.get(articleId)).find((article) => article?.serie);
};

type Saisie = { poids: number; prix?: undefined } | { prix: number; poids?: undefined };

/** Adds a product after every check. `saisie` is what was weighed, or the price typed or read from a label. */
export function ajouterAuPanier(
  produit: Produit,
  saisie?: Saisie,
  numero?: string,
  autoriseParId?: string,
  quantite = 1,
): void {
  if (!vendableMaintenant(produit)) return;
  if (saisie) ajouterSaisie(produit, saisie, autoriseParId);
  else if (produit.parPoids) ouvrirDialogue({ nom: "pesee", produit });
  else if (produit.prixLibre) ouvrirDialogue({ nom: "prixLibre", produit });
  else if (produit.options?.some(({ min }) => min > 0)) ouvrirDialogue({ nom: "options", produit });
  else ajouterPieces(produit, quantite, numero, autoriseParId);
}

function ajouterPieces(produit: Produit, quantite: number, numero?: string, autoriseParId?: string): void {
  const article = articleSerie(produit);
  const nombre = article ? 1 : auMoinsUn(quantite);
  if (!stockSuffit(produit, nombre)) return;
  const suite = (parId: string) => ajouterAuPanier(produit, undefined, numero, parId, nombre);
  if (!estAutorise(produit, autoriseParId, suite)) return;
  if (article && !numero) {
    ouvrirDialogue({ nom: "serie", produit, article });
    return;
  }
  const { _id: produitId, nom, prix, composition, formule, garantieMois } = produit;
  const series = article && numero ? [{ articleId: article._id, numero }] : undefined;
  const nouvelle: LignePanier = {
    produitId,
    nom,
    prix,
    station: stationDe(produit),
    qte: nombre,
    composition,
    formule,
    ...(series && { series }),
    ...(garantieMois && { garantie: garantieMois }),
    ...(autoriseParId && { autoriseParId }),
  };
  changerPanier((panier) => {
    const rang = panier.findIndex((ligne) => ligne.produitId === produitId && estLigneSimple(ligne));
    const ligne = panier[rang];
    if (!ligne) return recalculerPrixPanier([...panier, nouvelle]);
    const augmentee = {
      ...ligne,
      qte: ligne.qte + nombre,
      ...(series && { series: [...(ligne.series ?? []), ...series] }),
    };
    return recalculerPrixPanier(panier.with(rang, augmentee));
  });
}

function ajouterSaisie(produit: Produit, saisie: Saisie, autoriseParId?: string): void {
  const { _id: produitId, nom, prix, composition } = produit;
  const { poids } = saisie;
  const montant = poids === undefined ? saisie.prix : montantPese(prix, poids);
  if (montant < 1) {
    refuser(traduire("Pesée trop faible"), nom);
    return;
  }
  const suite = (parId: string) => ajouterAuPanier(produit, saisie, undefined, parId);
  if (!estAutorise(produit, autoriseParId, suite)) return;
  const ligne: LignePanier = {
    produitId,
    nom: poids === undefined ? nom : `${nom} · ${formaterQuantiteMesure(poids, uniteMesure(produit))}`,
    prix: montant,
    station: stationDe(produit),
    qte: 1,
    composition,
    ...(poids === undefined ? { prixSaisi: true } : { poids }),
    ...(autoriseParId && { autoriseParId }),
  };
  changerPanier((panier) => [...panier, ligne]);
}

/** Adds packs of a product; nothing changes when the stock refuses them. */
export function ajouterUniteVente(
  produit: Produit,
  unite: UniteVente,
  nombre = 1,
  autoriseParId?: string,
): void {
  if (!vendableMaintenant(produit)) return;
  const compte = auMoinsUn(nombre);
  if (!stockSuffit(produit, unite.quantite * compte)) return;
  const suite = (parId: string) => ajouterUniteVente(produit, unite, compte, parId);
  if (!estAutorise(produit, autoriseParId, suite)) return;
  const nouvelle: LignePanier = {
    produitId: produit._id,
    nom: `${produit.nom} · ${unite.nom}`,
    prix: unite.prix,
    station: stationDe(produit),
    qte: compte,
    composition: compositionLigne(produit, unite),
    unite: { nom: unite.nom, quantite: unite.quantite },
    ...(autoriseParId && { autoriseParId }),
  };
  changerPanier((panier) => {
    const rang = panier.findIndex(
      (ligne) => ligne.produitId === produit._id && ligne.unite?.nom === unite.nom,
    );
    const ligne = panier[rang];
    return ligne ? panier.with(rang, { ...ligne, qte: ligne.qte + compte }) : [...panier, nouvelle];
  });
  if (etatVente.getState().dialogue?.nom === "unites") fermerDialogue();
}

/** Adds a product with its choices, always as a line of its own. */
export function ajouterAvecOptions(
  produit: Produit,
  choix: ChoixFaits,
  quantite: number,
  note: string,
  autoriseParId?: string,
): void {
  fermerDialogue();
  const suite = (parId: string) => ajouterAvecOptions(produit, choix, quantite, note, parId);
  if (!estAutorise(produit, autoriseParId, suite)) return;
  const ligne: LignePanier = {
    ...articleAvecOptions(produit, choix, quantite, note, contextePrix()),
    ...(autoriseParId && { autoriseParId }),
  };
  changerPanier((panier) => [...panier, ligne]);
}

export const ouvrirVariantes = (modele: Modele, variantes: readonly Produit[]): void =>
  ouvrirDialogue({ nom: "variantes", modele, variantes });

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
    const limite = limiteVente(produit);
    if (quantiteVente(produit._id) + (ligne.unite?.quantite ?? 1) > limite) {
      refuserStock(produit.nom, limite);
      return;
    }
  }
  const qte = ligne.qte + pas;
  const changee = { ...ligne, qte, ...(ligne.series && { series: ligne.series.slice(0, qte) }) };
  changerPanier((panier) =>
    recalculerPrixPanier(qte > 0 ? panier.with(index, changee) : panier.toSpliced(index, 1)),
  );
}

export const retirerLigne = (index: number): void =>
  changerPanier((panier) => recalculerPrixPanier(panier.toSpliced(index, 1)));

/** Serial numbers that the sale already holds, saved or not. */
export function seriesVente(): string[] {
  const { panier, envoi } = etatVente.getState();
  return [...chiffresVente().enregistrees, ...(envoi?.lignes ?? []), ...panier].flatMap(({ series = [] }) =>
    series.map(({ numero }) => numero),
  );
}
