import type { Produit } from "@/core/data/documents/catalogue";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { bipLecteur } from "@/devices/output/reglagesMateriel";
import { articlesPris } from "@/dialogs/articles/envoyerPanier";
import { rayonnages } from "@/dialogs/articles/rayonnages";
import { refuser, refuserCode } from "@/dialogs/articles/refusArticles";
import { type ListeVente, vendre } from "@/dialogs/articles/vendre";
import { chercherProduits, produitsActifs } from "@/domain/catalogue/rayons";
import { chercherCodeBarre } from "@/domain/offers/prix";
import { appliquerPromosLot, clePromosLot } from "@/domain/offers/promosLot";
import { stationProduit } from "@/domain/orders/articleCommande";
import {
  type ChoixDiluants,
  diluantsADonner,
  droitsDiluants,
  lignesDiluants,
  resteDiluants,
} from "@/domain/orders/diluants";
import { enRupture } from "@/domain/orders/etatsLignes";
import { ajouterArticle, aLotsBloques, limiteStock, quantitesParProduit } from "@/domain/orders/panier";
import type { PlaceVente, Precisions } from "@/domain/orders/vendreArticle";
import { quantiteEnvoyee } from "@/domain/service/envoisCaisse";
import { codeLu } from "@/ui/forms/lecteurCodesBarres";
import { etatCommande, fermerFenetreCommande, ouvrirFenetreCommande } from "./etatCommande";

type Articles = readonly ArticleCommande[];

const changerPanier = (changer: (panier: Articles) => Articles): void =>
  etatCommande.setState(({ panier }) => ({ panier: changer(panier) }));

/** Articles that have not reached the store yet. */
const articlesEnMain = (): Articles => articlesPris(donneesLocales.getState(), etatCommande.getState());

function placeCommande(produit: Produit): PlaceVente {
  const donnees = donneesLocales.getState();
  const rayons = rayonnages(donnees);
  const enAttente = quantiteEnvoyee(donnees, produit._id, maintenantServeur());
  return {
    limite: Math.max(0, limiteStock(produit, rayons) - enAttente),
    presents: quantitesParProduit(articlesEnMain()).get(produit._id) ?? 0,
    lotsBloques: aLotsBloques(produit, rayons),
  };
}

/** With the multi-buy offers that run as it is ordered: they still hold when the list is sent. */
const avecPromosLot = (article: ArticleCommande): ArticleCommande =>
  appliquerPromosLot(donneesLocales.getState(), [article], maintenantServeur(), fuseauEtablissement())[0] ??
  article;

const memesOffres = (a: ArticleCommande, b: ArticleCommande): boolean =>
  a.promotion?.id === b.promotion?.id && clePromosLot(a) === clePromosLot(b);

const ajouterAuPanier = (article: ArticleCommande): void =>
  changerPanier((panier) =>
    ajouterArticle(panier, article, (ligne) => ligne.prix === article.prix && memesOffres(ligne, article)),
  );

/** One more of an article with its choices, at the price that `actuel`, the same without choices, has now. */
function ajouterAuPrixActuel(article: ArticleCommande, actuel: ArticleCommande): void {
  const { prix, promotion, promoLot, autoriseParId } = actuel;
  const supplement = sommeDe(article.options ?? [], (option) => option.supplement);
  ajouterAuPanier({
    ...article,
    qte: 1,
    prix: prix + supplement,
    promotion: promotion && { ...promotion, prixNormal: promotion.prixNormal + supplement },
    promoLot,
    autoriseParId,
  });
}

/** A bottle first asks for the mixers that come with it. */
function ajouterLigne(vendu: ArticleCommande, produit: Produit): void {
  const article = avecPromosLot(vendu);
  const droits = droitsDiluants(produit, donneesLocales.getState().produits);
  if (!droits) {
    ajouterAuPanier(article);
    return;
  }
  const reste = resteDiluants(droits, article.qte);
  ouvrirFenetreCommande({ genre: "diluants", bouteille: produit, droits, reste, pour: { article } });
}

const listeCommande: ListeVente = {
  place: placeCommande,
  series: () => articlesEnMain().flatMap(({ series = [] }) => series.map(({ numero }) => numero)),
  ajouter: ajouterLigne,
  demander: (question) =>
    question ? ouvrirFenetreCommande({ genre: "question", question }) : fermerFenetreCommande(),
};

/** Adds an article to the list. False when it can't be ordered. */
export const ajouterArticleCommande = (produit: Produit, precisions: Precisions = {}): boolean =>
  vendre(produit, precisions, listeCommande);

/** Shows the choices of an article that could be ordered without any. */
export const choisirOptions = (produit: Produit): void =>
  listeCommande.demander({ demande: "options", produit, precisions: {}, liste: listeCommande });

/** The mixers chosen: served with the bottle that waits for them, or given later to one already sent. */
export function ajouterDiluants(choix: ChoixDiluants): void {
  const { fenetre } = etatCommande.getState();
  if (fenetre?.genre !== "diluants") return;
  fermerFenetreCommande();
  const { produits, categories } = donneesLocales.getState();
  const { bouteille, pour } = fenetre;
  // The menu may have changed while the window was open.
  const droits = droitsDiluants(bouteille, produits);
  const diluants = droits
    ? lignesDiluants(droits, choix, (produit) => stationProduit(categories, produit))
    : [];
  if ("ligneId" in pour) {
    const donnes = diluants.map((diluant) => ({ ...diluant, rattacheA: pour.ligneId }));
    changerPanier((panier) => [...panier, ...donnes]);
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
  changerPanier((panier) => [...panier, { ...article, servis }]);
}

/** Whether the bottle that a mixer goes with may still be given one more of its kind. */
function resteUnDiluant({ rattacheA, produitId }: ArticleCommande): boolean {
  const donnees = donneesLocales.getState();
  const ligne = indexerParId(donnees.lignes).get(rattacheA ?? "");
  const reste = ligne && diluantsADonner(donnees, ligne, articlesEnMain())?.reste;
  return !!reste && (reste.aPart.get(produitId) ?? reste.commun) > 0;
}

/** The plus and minus buttons of a line of the list. */
export function changerQuantite(rang: number, pas: 1 | -1): void {
  const { panier, noteDe } = etatCommande.getState();
  const article = panier[rang];
  if (!article) return;
  const { produits } = donneesLocales.getState();
  const produit = indexerParId(produits).get(article.produitId);
  const changer = (changement: Partial<ArticleCommande>) =>
    changerPanier((articles) =>
      articles.map((autre) => (autre === article ? { ...article, ...changement } : autre)),
    );
  const qte = article.qte + pas;
  if (qte <= 0) {
    retirerArticle(rang, noteDe);
    return;
  }
  if (pas < 0 || !produit) {
    changer({ qte });
    return;
  }
  const { rattacheA, autoriseParId } = article;
  if (rattacheA) {
    if (!resteUnDiluant(article)) {
      refuser({
        titre: traduire("Diluants compris épuisés"),
        detail: traduire("Plus aucun diluant compris à donner avec cette bouteille."),
      });
      return;
    }
  } else if (article.poids || article.series || droitsDiluants(produit, produits)) {
    // Each has a weight, a number or mixers of its own to ask for.
    ajouterArticleCommande(produit, { autoriseParId });
    return;
  }
  // Its price and its choices are made, and a mixer was granted with its bottle.
  const precisions = { choix: {}, autoriseParId: autoriseParId ?? (rattacheA && auteurCourant()) };
  vendre(produit, precisions, {
    ...listeCommande,
    ajouter: (ajout) => {
      const actuel = avecPromosLot(ajout);
      // An offer has begun or ended since.
      if (!rattacheA && !memesOffres(actuel, article)) ajouterAuPrixActuel(article, actuel);
      else changer({ qte, ...(!rattacheA && { autoriseParId: ajout.autoriseParId }) });
    },
  });
}

/** The note being typed stays with its article. */
const retirerArticle = (rang: number, noteDe = -1): void =>
  etatCommande.setState(({ panier }) => ({
    panier: panier.filter((_, i) => i !== rang),
    noteDe: noteDe === rang || noteDe < 0 ? undefined : noteDe - Number(noteDe > rang),
  }));

export const viderPanier = (): void =>
  etatCommande.setState({ panier: [], repris: undefined, noteDe: undefined });

export const noterArticle = (rang: number, note: string): void =>
  changerPanier((panier) => panier.map((article, i) => (i === rang ? { ...article, note } : article)));

const actifs = () => produitsActifs(donneesLocales.getState().produits);

const produitDuCode = (code: string): Produit | undefined => {
  const trouve = chercherCodeBarre(actifs(), code);
  return trouve?.unite ? undefined : trouve?.produit;
};

/** A code read by the scanner, or typed. */
export function scannerArticle(lu: string): void {
  const code = lu.trim();
  const produit = produitDuCode(code);
  const ajoute = !!produit && ajouterArticleCommande(produit);
  bipLecteur(ajoute ? "ok" : "erreur");
  if (!produit) refuserCode(code);
  else if (!enRupture(donneesLocales.getState().ruptures, produit._id))
    notifier(traduire("Article scanné"), { ton: ajoute ? "succes" : "info", detail: produit.nom });
}

/** Enter in the search field: takes a whole barcode as a scan, and adds an article found alone. */
export function validerRechercheCommande(texte: string): void {
  const saisi = codeLu(texte.trim());
  if (!saisi) return;
  const [seul, ...autres] = chercherProduits(actifs(), saisi);
  if (produitDuCode(saisi)) scannerArticle(saisi);
  else if (!seul || autres.length || !ajouterArticleCommande(seul)) return;
  etatCommande.setState({ recherche: "" });
}
