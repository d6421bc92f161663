import type { Produit } from "@/core/data/documents/catalogue";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { bipLecteur } from "@/devices/output/reglagesMateriel";
import { estAutorise } from "@/dialogs/approval/articlesValides";
import { contextePrix } from "@/dialogs/articles/contextePrix";
import { refuser, refuserCode, refuserStock, vendableMaintenant } from "@/dialogs/articles/refusArticles";
import type { ChoixFaits } from "@/domain/catalogue/options";
import { chercherProduits, produitsActifs } from "@/domain/catalogue/rayons";
import { chercherCodeBarre } from "@/domain/offers/prix";
import { articleAvecOptions, stationProduit } from "@/domain/orders/articleCommande";
import {
  ajouterAuBrouillon,
  type Brouillon,
  limiteCommande,
  quantitesBrouillon,
} from "@/domain/orders/brouillon";
import {
  type ChoixDiluants,
  diluantsADonner,
  droitsDiluants,
  lignesDiluants,
  resteDiluants,
} from "@/domain/orders/diluants";
import { enRupture } from "@/domain/orders/etatsLignes";
import { quantiteEnvoyee } from "@/domain/service/envoisCaisse";
import { stockCourant } from "@/domain/stock/niveaux";
import { codeLu } from "@/ui/forms/lecteurCodesBarres";
import { etatCommande, fermerDialogueCommande, ouvrirDialogueCommande } from "./etatCommande";

const changerBrouillon = (changer: (brouillon: Brouillon) => Brouillon): void =>
  etatCommande.setState(({ brouillon }) => ({ brouillon: changer(brouillon) }));

/** Articles that have not reached the store yet, those being sent included. */
const articlesEnMain = (): Brouillon => {
  const { brouillon, enEnvoi } = etatCommande.getState();
  return enEnvoi.length ? [...enEnvoi, ...brouillon] : brouillon;
};

/** Nothing when the stock allows as many more; else the most that it allows in all. */
function limiteDepassee(produit: Produit, quantite: number): number | undefined {
  const donnees = donneesLocales.getState();
  const enAttente = quantiteEnvoyee(donnees, produit._id, maintenantServeur());
  const limite = limiteCommande(produit, stockCourant(donnees), enAttente);
  const voulue = (quantitesBrouillon(articlesEnMain()).get(produit._id) ?? 0) + quantite;
  return voulue > limite ? limite : undefined;
}

function stockSuffit(produit: Produit, quantite: number): boolean {
  const limite = limiteDepassee(produit, quantite);
  if (limite === undefined) return true;
  refuserStock(produit.nom, limite);
  return false;
}

/** An article ready for the list; a bottle first asks for the mixers that come with it. */
function proposer(produit: Produit, article: ArticleCommande, ajouter: (brouillon: Brouillon) => Brouillon) {
  const droits = droitsDiluants(produit, donneesLocales.getState().produits);
  if (!droits) {
    fermerDialogueCommande();
    changerBrouillon(ajouter);
    return;
  }
  const reste = resteDiluants(droits, article.qte);
  ouvrirDialogueCommande({ nom: "diluants", bouteille: produit, droits, reste, pour: { article } });
}

/** Adds one unit of a product. False when the stock refuses it. */
export function ajouterArticleCommande(produitId: string, autoriseParId?: string): boolean {
  const donnees = donneesLocales.getState();
  const produit = indexerParId(donnees.produits).get(produitId);
  if (!produit) return false;
  if (produit.options?.some(({ min }) => min > 0)) {
    ouvrirDialogueCommande({ nom: "options", produit });
    return true;
  }
  if (!stockSuffit(produit, 1)) return false;
  if (!estAutorise(produit, autoriseParId, (parId) => ajouterArticleCommande(produitId, parId))) return true;
  const { options: _, servis: __, ...simple } = articleAvecOptions(produit, {}, 1, "", contextePrix());
  const article = { ...simple, ...(autoriseParId && { autoriseParId }) };
  proposer(produit, article, (brouillon) => ajouterAuBrouillon(brouillon, article));
  return true;
}

/** Adds a product with its choices, always as a line of its own; the window stays open while it is refused. */
export function ajouterArticleOptions(
  produit: Produit,
  choix: ChoixFaits,
  quantite: number,
  note: string,
  autoriseParId?: string,
): void {
  if (!stockSuffit(produit, quantite)) return;
  const suite = (parId: string) => ajouterArticleOptions(produit, choix, quantite, note, parId);
  if (!estAutorise(produit, autoriseParId, suite)) return;
  const { options, ...reste } = articleAvecOptions(produit, choix, quantite, note, contextePrix());
  const article: ArticleCommande = {
    ...reste,
    ...(options?.length && { options }),
    ...(autoriseParId && { autoriseParId }),
  };
  proposer(produit, article, (brouillon) => [...brouillon, article]);
}

/** The mixers chosen: served with the bottle that waits for them, or given later to one already sent. */
export function ajouterDiluantsBrouillon(choix: ChoixDiluants): void {
  const { dialogue } = etatCommande.getState();
  if (dialogue?.nom !== "diluants") return;
  fermerDialogueCommande();
  const { produits, categories } = donneesLocales.getState();
  const { bouteille, pour } = dialogue;
  // The menu may have changed while the window was open.
  const droits = droitsDiluants(bouteille, produits);
  const diluants = droits
    ? lignesDiluants(droits, choix, (produit) => stationProduit(categories, produit))
    : [];
  if ("ligneId" in pour) {
    const donnes = diluants.map((diluant) => ({ ...diluant, rattacheA: pour.ligneId }));
    changerBrouillon((brouillon) => [...brouillon, ...donnes]);
    return;
  }
  const { article } = pour;
  const servis = [
    ...(article.servis ?? []),
    ...diluants.map(({ produitId, nom, station, composition, qte }) => ({
      produitId,
      nom,
      station,
      qte,
      diluant: true as const,
      ...(composition && { composition }),
    })),
  ];
  changerBrouillon((brouillon) => [...brouillon, { ...article, servis }]);
}

/** Whether the bottle that a mixer goes with may still be given one more of its kind. */
function resteUnDiluant({ rattacheA, produitId }: ArticleCommande): boolean {
  const donnees = donneesLocales.getState();
  const ligne = indexerParId(donnees.lignes).get(rattacheA ?? "");
  const reste = ligne && diluantsADonner(donnees, ligne, articlesEnMain())?.reste;
  return !!reste && (reste.aPart.get(produitId) ?? reste.commun) > 0;
}

/** The plus and minus buttons of a line of the list. */
export function changerQuantiteBrouillon(rang: number, pas: 1 | -1, autoriseParId?: string): void {
  const { brouillon, noteDe } = etatCommande.getState();
  const article = brouillon[rang];
  if (!article) return;
  const { produits } = donneesLocales.getState();
  const produit = indexerParId(produits).get(article.produitId);
  if (pas > 0 && produit) {
    if (!article.rattacheA && droitsDiluants(produit, produits)) {
      // Each bottle has mixers of its own to choose.
      ajouterArticleCommande(produit._id, article.autoriseParId);
      return;
    }
    if (article.rattacheA && !resteUnDiluant(article)) {
      refuser(
        traduire("Diluants compris épuisés"),
        traduire("Plus aucun diluant compris à donner avec cette bouteille."),
      );
      return;
    }
    const limite = limiteDepassee(produit, 1);
    if (limite !== undefined) {
      refuserStock(produit.nom, limite);
      return;
    }
    const approuve = article.rattacheA ?? article.autoriseParId ?? autoriseParId;
    if (!estAutorise(produit, approuve, (parId) => changerQuantiteBrouillon(rang, 1, parId))) return;
  }
  const qte = article.qte + pas;
  if (qte <= 0) {
    retirerDuBrouillon(rang, noteDe);
    return;
  }
  const change = { ...article, qte, ...(autoriseParId && { autoriseParId }) };
  changerBrouillon((articles) => articles.with(rang, change));
}

/** The note being typed stays with its article. */
const retirerDuBrouillon = (rang: number, noteDe = -1): void =>
  etatCommande.setState(({ brouillon }) => ({
    brouillon: brouillon.toSpliced(rang, 1),
    noteDe: noteDe === rang || noteDe < 0 ? undefined : noteDe - Number(noteDe > rang),
  }));

export const viderBrouillon = (): void =>
  etatCommande.setState({ brouillon: [], repris: undefined, noteDe: undefined });

export const noterArticle = (rang: number, note: string): void =>
  changerBrouillon((brouillon) => {
    const article = brouillon[rang];
    return article ? brouillon.with(rang, { ...article, note }) : brouillon;
  });

const actifs = () => produitsActifs(donneesLocales.getState().produits);

const produitDuCode = (code: string): Produit | undefined => {
  const trouve = chercherCodeBarre(actifs(), code);
  return trouve?.unite ? undefined : trouve?.produit;
};

/** False, and says so, when the article can't be added. */
const ajouterTrouve = (produit: Produit): boolean =>
  vendableMaintenant(produit) && ajouterArticleCommande(produit._id);

/** A code read by the scanner, or typed. */
export function scannerArticle(lu: string): void {
  const code = lu.trim();
  const produit = produitDuCode(code);
  const ajoute = !!produit && ajouterTrouve(produit);
  bipLecteur(ajoute ? "ok" : "erreur");
  if (!produit) refuserCode(code);
  else if (!enRupture(donneesLocales.getState(), produit._id))
    notifier(traduire("Article scanné"), { ton: ajoute ? "succes" : "info", detail: produit.nom });
}

/** Enter in the search field: takes a whole barcode as a scan, and adds an article found alone. */
export function validerRechercheCommande(texte: string): void {
  const saisi = codeLu(texte.trim());
  if (!saisi) return;
  const [seul, ...autres] = chercherProduits(actifs(), saisi);
  if (produitDuCode(saisi)) scannerArticle(saisi);
  else if (!seul || autres.length || !ajouterTrouve(seul)) return;
  etatCommande.setState({ recherche: "" });
}
