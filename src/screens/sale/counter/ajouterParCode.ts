/*
 * Finds what a scanned or typed code stands for and acts on the sale. The readings are tried in a
 * fixed order, serial number, barcode, scale label, then client card, and the first that
 * recognises the code handles it. A true result means recognised, not sold: a refused device also
 * gives true, so that it isn't reported as an unknown code as well. Text typed in the search field
 * gets one more chance, as a search among the products.
 */
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { bipLecteur } from "@/devices/output/reglagesMateriel";
import { refuser, refuserCode } from "@/dialogs/articles/refusArticles";
import { articleDuProduit, lireCodePoids } from "@/domain/catalogue/codesBarres";
import { uniteMesure } from "@/domain/catalogue/mesures";
import { chercherProduits, produitsActifs } from "@/domain/catalogue/rayons";
import { regrouperParModele } from "@/domain/catalogue/variantes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { chercherCodeBarre } from "@/domain/offers/prix";
import { clientParCarte } from "@/domain/payments/cartesClient";
import { type EtatNumeroSerie, etatNumerosSerie, normaliserSerie } from "@/domain/stock/series";
import { codeLu } from "@/ui/forms/lecteurCodesBarres";
import { choisirClientVente } from "./actionsPanier";
import { ajouterAuPanier, seriesVente } from "./ajouterAuPanier";
import { etatVente, ouvrirFenetre } from "./etatVente";

/**
 * The stock status is checked first, then the devices held by this sale, whose numbers are
 * normalised to compare with `numero`. Undefined means that nothing prevents the sale.
 */
function refusSerie({ statut, numero }: EtatNumeroSerie): string | undefined {
  if (statut === "vendu") return traduire("Appareil déjà vendu");
  if (statut === "sorti") return traduire("Appareil sorti du stock");
  return seriesVente().some((vendu) => normaliserSerie(vendu) === numero)
    ? traduire("Déjà dans la vente")
    : undefined;
}

function ajouterParSerie(code: string, actifs: readonly Produit[]): boolean {
  const etat = etatNumerosSerie(donneesLocales.getState()).get(normaliserSerie(code));
  // A serial number is attached to a stock article, so the product is found through its article. A
  // number whose product is no longer active counts as not found and the other readings go on.
  const produit = etat && actifs.find((vendu) => articleDuProduit(vendu) === etat.articleId);
  if (!produit) return false;
  const refus = refusSerie(etat);
  bipLecteur(refus ? "erreur" : "ok");
  if (refus) refuser({ titre: refus, detail: `${produit.nom} · ${etat.numero}` });
  else ajouterAuPanier(produit, { numero: etat.numero });
  return true;
}

/** Goods that a scale has weighed: in kilograms they are priced again, otherwise the label tells the price. */
function ajouterPese(code: string, actifs: readonly Produit[]): boolean {
  const etiquette = lireCodePoids(code);
  const trouve = etiquette && chercherCodeBarre(actifs, etiquette.article);
  // A barcode that stands for a pack can't be weighed goods, so the label is left to the next
  // reading.
  if (!trouve || trouve.unite) return false;
  const { produit } = trouve;
  const { valeur } = etiquette;
  bipLecteur("ok");
  // The same value reads in two ways: 1 250 is 1.25 kg for a product sold by the kilogram, and a
  // price of 1 250 for any other.
  const enKilos = produit.parPoids && uniteMesure(produit) === "kg";
  ajouterAuPanier(produit, enKilos ? { poids: valeur / 1000 } : { prix: valeur });
  return true;
}

/** The card of a client says who buys. */
function choisirParCarte(code: string): boolean {
  const client = clientParCarte(comptesClients(donneesLocales.getState()).values(), code);
  if (!client) return false;
  bipLecteur("ok");
  choisirClientVente(client);
  notifier(client.nom, { detail: traduire("Client de cette vente") });
  return true;
}

/** Adds what a scanned code names: a device, a product, a pack, or weighed goods. False when it names nothing. */
export function ajouterParCode(saisi: string, quantite = 1): boolean {
  const code = saisi.trim();
  const actifs = produitsActifs(donneesLocales.getState().produits);
  if (ajouterParSerie(code, actifs)) return true;
  const trouve = chercherCodeBarre(actifs, code);
  // Ordinary barcodes go before scale labels, so a code registered as it stands is never split
  // into an article and a value.
  if (!trouve) return ajouterPese(code, actifs) || choisirParCarte(code);
  bipLecteur("ok");
  ajouterAuPanier(trouve.produit, { quantite, unite: trouve.unite });
  return true;
}

function codeInconnu(code: string): void {
  bipLecteur("erreur");
  refuserCode(code);
}

export function scanner(code: string): void {
  if (!ajouterParCode(code)) codeInconnu(code);
}

/** Adds the one article that a text finds. False when it finds none or several. */
function ajouterTrouve(texte: string, quantite: number): boolean {
  const { produits, modeles } = donneesLocales.getState();
  const actifs = produitsActifs(produits);
  // Variants of one model are grouped before counting, so a text that matches several sizes of a
  // single model still finds one result and opens the choice of variant.
  const [seul, ...autres] = regrouperParModele(chercherProduits(actifs, texte), modeles, actifs);
  if (!seul || autres.length) return false;
  if ("modele" in seul) ouvrirFenetre({ genre: "variantes", ...seul });
  else ajouterAuPanier(seul.produit, { quantite });
  return true;
}

/** Enter in the search field. "6*" or "6 x" before a code or a name adds six. */
export function validerRecherche(texte: string): void {
  const saisi = texte.trim();
  // "6*123" gives 6 and "123". Without a sign, or with more than three digits before it, nothing
  // matches and the whole text is searched with a quantity of 1.
  const [, nombre, apres] = /^(\d{1,3})\s*[*xX×]\s*(\S.*)$/s.exec(saisi) ?? [];
  const cherche = codeLu(apres ?? saisi);
  const quantite = nombre ? Number(nombre) : 1;
  if (!cherche) return;
  const inconnu = !ajouterParCode(cherche, quantite) && !ajouterTrouve(cherche, quantite);
  // Unknown text such as "riz" stays in the field to be completed. Four digits or more are taken
  // for a code: the error sounds and the field is emptied.
  if (inconnu && !/^\d{4,}$/.test(cherche)) return;
  if (inconnu) codeInconnu(cherche);
  etatVente.setState({ recherche: "" });
}
