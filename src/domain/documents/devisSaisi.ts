import type { LigneTravail } from "@/core/data/documents/atelier";
import type { Produit } from "@/core/data/documents/catalogue";
import type { LigneDevis, ModifDevis } from "@/core/data/documents/ventes";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { memeNom, plein } from "@/core/settings/textes";
import { sansNuls } from "@/domain/catalogue/gestion/regle";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import type { ClientDeCompte } from "@/domain/customers/comptesClients";
import { meilleurPrix, type PalierGros } from "@/domain/offers/prix";
import type { ContextePrix } from "@/domain/orders/panier";
import type { Devis } from "./devis";

export const VALIDITE_DEVIS = 15;

/** A line as the form holds it. */
export interface LigneDevisSaisie extends Omit<LigneTravail, "qte"> {
  cle: string;
  /** None while it is typed anew. */
  qte: number | undefined;
  /** The last quantity there was: the price was taken for it. */
  qtePrix: number;
}

/** Lines to be sold later, and whose prices they have. */
export interface LignesSaisies {
  /** The name that was last looked for among the clients, and whom it found. */
  connu: { nom: string; clientId?: string };
  lignes: readonly LigneDevisSaisie[];
}

/** Whom a form with such lines is for. */
export interface ClientSaisi extends LignesSaisies {
  nom: string;
  telephone: string;
  niu?: string;
  adresse?: string;
}

/** A quote as the form holds it. */
export interface DevisSaisi extends ClientSaisi {
  entreprise: string;
  niu: string;
  adresse: string;
  objet: string;
  remise: number;
  /** None while it is typed anew. */
  validiteJours: number | undefined;
  note: string;
}

/** `cle` gives each line a key of its own. */
export function valeursDevis(devis: Devis | undefined, cle: () => string): DevisSaisi {
  const { client, objet = "", lignes = [], remise = 0, note = "" } = devis ?? {};
  const { nom = "", clientId, entreprise = "", telephone = "", niu = "", adresse = "" } = client ?? {};
  return {
    nom,
    entreprise,
    telephone,
    niu,
    adresse,
    objet,
    remise,
    note,
    connu: { nom, ...(clientId && { clientId }) },
    lignes: lignes.map((ligne) => ({ ...ligne, cle: cle(), qtePrix: ligne.qte })),
    validiteJours: devis?.validiteJours ?? VALIDITE_DEVIS,
  };
}

/** What a product costs a client in some quantity; nothing for a line of its own words, or an article that is gone. */
export function prixCatalogue(
  { produitId = "" }: Pick<LigneDevis, "produitId">,
  quantite: number,
  { produits, ...contexte }: ContextePrix,
  niveauClient?: PalierGros,
): number | undefined {
  const produit = indexerParId(produits).get(produitId);
  return produit && meilleurPrix(produit, quantite, { niveauClient, ...contexte }).prix;
}

/** A price of the catalogue follows the quantity, also one that was emptied to be typed anew; a typed price stays. */
export function changerQuantite(
  ligne: LigneDevisSaisie,
  qte: number | undefined,
  contexte: ContextePrix,
  tarif?: PalierGros,
): LigneDevisSaisie {
  if (!qte) return { ...ligne, qte };
  const duCatalogue = ligne.prix === prixCatalogue(ligne, ligne.qtePrix, contexte, tarif);
  const prix = duCatalogue ? prixCatalogue(ligne, qte, contexte, tarif) : undefined;
  return { ...ligne, qte, qtePrix: qte, prix: prix ?? ligne.prix };
}

interface Ajout {
  quantite: number;
  cle: string;
  tarif?: PalierGros;
}

/** Adds an article, to its line when it has one. */
export function ajouterProduit(
  lignes: readonly LigneDevisSaisie[],
  { _id: produitId, nom, prix }: Produit,
  { quantite, cle, tarif }: Ajout,
  contexte: ContextePrix,
): LigneDevisSaisie[] {
  const sienne = lignes.find((ligne) => ligne.produitId === produitId);
  if (sienne) {
    const plus = changerQuantite(sienne, (sienne.qte ?? 0) + quantite, contexte, tarif);
    return lignes.map((ligne) => (ligne === sienne ? plus : ligne));
  }
  const auPrix = prixCatalogue({ produitId }, quantite, contexte, tarif) ?? prix;
  return [...lignes, { cle, produitId, nom, prix: auPrix, qte: quantite, qtePrix: quantite }];
}

export const ligneLibre = (nom: string, cle: string): LigneDevisSaisie => ({
  cle,
  nom: nom.trim(),
  prix: 0,
  qte: 1,
  qtePrix: 1,
});

/**
 * What the client found for a name brings: their details, in place of those of the client before but not of typed ones,
 * and their prices. Without a client, prices stay.
 */
export function reprendreClient(
  saisi: ClientSaisi,
  client: ClientDeCompte | undefined,
  avant: ClientDeCompte | undefined,
  contexte: ContextePrix,
): Partial<ClientSaisi> {
  const details = (["telephone", "niu", "adresse"] as const)
    .filter((champ) => champ in saisi)
    .map((champ) => {
      const valeur = saisi[champ];
      return [champ, !valeur || valeur === avant?.[champ] ? (client?.[champ] ?? "") : valeur];
    });
  const auTarif = (ligne: LigneDevisSaisie): LigneDevisSaisie => {
    const prix = prixCatalogue(ligne, ligne.qtePrix, contexte, client?.tarif);
    const suit = client?.tarif || ligne.prix === prixCatalogue(ligne, ligne.qtePrix, contexte, avant?.tarif);
    return suit && prix !== undefined && prix !== ligne.prix ? { ...ligne, prix } : ligne;
  };
  return {
    connu: { nom: saisi.nom, ...(client && { clientId: client._id }) },
    ...Object.fromEntries(details),
    ...(client && { lignes: saisi.lignes.map(auTarif) }),
  };
}

export const ligneIncomplete = ({ nom, qte }: Pick<LigneDevisSaisie, "nom" | "qte">): boolean =>
  !nom.trim() || !qte;

export const lignesDevis = (lignes: readonly LigneDevisSaisie[]): LigneDevis[] =>
  lignes.map(({ cle, qtePrix, qte = 0, nom, ...ligne }) => ({ ...ligne, nom: nom.trim(), qte }));

/** What keeps a quote from being saved, under the names of its fields. */
export function refusDevis(
  { nom, lignes, remise }: DevisSaisi,
  formater: (montant: number) => string,
): { [Nom in keyof DevisSaisi]?: string | false } {
  const total = sommeDe(lignesDevis(lignes), montantLigne);
  return {
    nom: !nom.trim() && traduire("Indiquez le nom du client."),
    lignes: lignes.length
      ? lignes.some(ligneIncomplete) && traduire("la désignation et la quantité de chaque ligne")
      : traduire("au moins un article"),
    remise:
      remise > total &&
      traduire("La remise dépasse le total des articles ({montant}).", { montant: formater(total) }),
  };
}

/** What is stored of the form. */
export function champsDevis(saisi: DevisSaisi) {
  const { nom, connu, entreprise, telephone, niu, adresse, objet, lignes, remise, validiteJours, note } =
    saisi;
  return {
    client: sansNuls({
      nom: nom.trim(),
      telephone: plein(telephone),
      clientId: memeNom(connu.nom, nom) ? connu.clientId : undefined,
      entreprise: plein(entreprise),
      niu: plein(niu)?.toUpperCase(),
      adresse: plein(adresse),
    }),
    objet: plein(objet),
    lignes: lignesDevis(lignes),
    remise: remise || undefined,
    validiteJours: validiteJours || 1,
    note: plein(note),
  } satisfies Partial<ModifDevis>;
}
