/*
 * Turns settings, people and sold lines into the final texts of a business paper. Separate
 * builders each make one part of a DocumentA4, such as the issuer, the client block, the rows or
 * the totals, and a caller puts the parts together. Amounts pass through a formatter that the
 * caller supplies, so nothing here settles how money is written. Optional texts go through
 * presentes, which lets a builder list its lines with their conditions inline and leave no blank
 * ones.
 */
import type { ReglagesDocuments } from "@/core/data/documents/parametres";
import type { Ticket } from "@/core/data/documents/ventes";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { dateLongue, jourDansFuseau } from "@/core/settings/fuseaux";
import { formaterPourcentage } from "@/core/settings/nombres";
import { ecrireTelephone } from "@/core/settings/numerosTelephone";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { quantiteMesuree, type RangeeVendue } from "@/domain/catalogue/articleCompte";

/**
 * Cells have no names: they match the columns by position, so a change to the columns must be made
 * to the rows too.
 */
export interface ColonneDocument {
  libelle: string;
  droite?: boolean;
}

/**
 * The value is already formatted, sign included, as in "-500" for a discount.
 */
export interface TotalDocument {
  libelle: string;
  valeur: string;
  /** The amount to pay. */
  net?: boolean;
}

/** A business paper with its final texts: whoever draws it translates, formats and computes nothing. */
export interface DocumentA4 {
  nomFichier: string;
  emetteur: { nom: string; lignes: string[] };
  marque: MarqueDocument;
  visa?: VisaDocument;
  /** At the bottom of each page, after the establishment's name. */
  pied?: string;
  /**
   * Texts from here on are ready to print. Optional ones are left out rather than given as empty
   * strings where the builders below make them.
   */
  titre: string;
  numero: string;
  infos: string[];
  client?: { etiquette?: string; nom: string; lignes: string[] };
  objet?: string;
  colonnes: ColonneDocument[];
  lignes: { cellules: string[]; gras?: number[] }[];
  totaux?: TotalDocument[];
  /** The total in words. */
  arrete?: string;
  paiement?: string[];
  conditions?: string;
  mentions?: string;
  signatures: [gauche: string, droite: string];
  tampon?: { texte: string; ton: "succes" | "danger" | "neutre" };
}

export interface MarqueDocument {
  /** "#" and six hexadecimal digits. */
  couleur: string;
  modele: NonNullable<ReglagesDocuments["modele"]>;
  logo?: string;
  slogan?: string;
}

interface VisaDocument {
  signature?: string;
  cachet?: string;
  /** The signature block that carries them. */
  cote: 0 | 1;
}

/**
 * A name is all that is required; blocClient skips the details that are missing.
 */
export interface ClientDocument {
  nom: string;
  entreprise?: string;
  adresse?: string;
  telephone?: string;
  niu?: string;
}

type Formater = (montant: number) => string;

const COULEUR_DOCUMENT_DEFAUT = "#1D2B45";
/**
 * Kept as literals so that brandingDocument can check a stored layout against them and return a
 * narrowed type.
 */
export const MODELES_DOCUMENT = ["classique", "moderne", "bandeau"] as const;

/**
 * Drops false, undefined and empty strings, and narrows the type to match: ("Awa", "", false)
 * gives ["Awa"].
 */
const presentes = (...lignes: (string | false | undefined)[]): string[] =>
  lignes.filter((ligne): ligne is string => !!ligne);

/** "Date : 2 janvier 2027". */
export const infoDate = (creeLe: string, { fuseau }: Pick<Reglages, "fuseau">): string =>
  traduire("Date : {date}", { date: dateLongue(jourDansFuseau(creeLe, fuseau)) });

/** "NIU : M012345678901A", when there is a number. */
const identifiant = (libelle: string, numero: string | undefined) =>
  numero && traduire("{identifiant} : {numero}", { identifiant: libelle, numero });

export function blocEmetteur({ nom, ville, fiscalite, documents }: Reglages): DocumentA4["emetteur"] {
  // The city is a fallback, printed when there is no address. The tax number's label comes from
  // the settings, as its name isn't fixed.
  const { adresse, telephone, niu, rccm, registre } = fiscalite;
  return {
    nom,
    lignes: presentes(
      adresse || ville,
      joindre(telephone && traduire("Tél. : {telephone}", { telephone }), documents.email),
      documents.siteWeb,
      joindre(identifiant(fiscalite.identifiant, niu), identifiant(registre, rccm)),
    ),
  };
}

/** Settings come from other devices: only a known layout and a true colour reach a page. */
export function brandingDocument({ couleur = "", modele, logo, slogan }: ReglagesDocuments): MarqueDocument {
  // The pattern is anchored and wants six digits in either case: "#1d2b45" passes, while "#FFF" or
  // a missing colour gives the default. An unknown or missing layout becomes "moderne".
  return {
    couleur: /^#[\da-f]{6}$/i.test(couleur) ? couleur : COULEUR_DOCUMENT_DEFAUT,
    modele: MODELES_DOCUMENT.find((connu) => connu === modele) ?? "moderne",
    ...(logo && { logo }),
    ...(slogan && { slogan }),
  };
}

/** `cote`: the signature block of the establishment. */
export function habillageDocument(
  { documents, fiscalite }: Reglages,
  cote: 0 | 1,
): Pick<DocumentA4, "marque" | "visa" | "pied"> {
  // Either a signature or a stamp is enough for a visa, and the missing one gets no key. An empty
  // footer is left out.
  const { signature, cachet, remerciement, email, siteWeb } = documents;
  const pied = presentes(remerciement, joindre(fiscalite.telephone, email, siteWeb)).join(" — ");
  return {
    marque: brandingDocument(documents),
    ...((signature || cachet) && {
      visa: { ...(signature && { signature }), ...(cachet && { cachet }), cote },
    }),
    ...(pied && { pied }),
  };
}

export function blocClient(
  client: ClientDocument,
  { fiscalite, pays }: Reglages,
): NonNullable<DocumentA4["client"]> {
  // The company heads the block and the person comes below it, unless both are the same but for
  // case and outer spaces: "Chez Awa " and "chez awa" print once. Without a company, the person is
  // the heading and isn't repeated.
  const { nom, entreprise, adresse, telephone, niu } = client;
  const plier = (texte: string) => texte.trim().toLowerCase();
  return {
    nom: entreprise || nom,
    lignes: presentes(
      !!entreprise && plier(entreprise) !== plier(nom) && nom,
      adresse,
      telephone && ecrireTelephone(telephone, pays),
      identifiant(fiscalite.identifiant, niu),
    ),
  };
}

interface FournisseurDocument {
  nom: string;
  contact?: string;
  adresse?: string;
  telephone?: string;
  email?: string;
  niu?: string;
}

/**
 * A supplier fills the same place on the paper as a client, so a label tells the reader which it
 * is.
 */
export const blocFournisseur = (
  { nom, contact, adresse, telephone, email, niu }: FournisseurDocument,
  { fiscalite, pays }: Reglages,
): NonNullable<DocumentA4["client"]> => ({
  etiquette: traduire("Fournisseur"),
  nom,
  lignes: presentes(
    contact,
    adresse,
    joindre(telephone && ecrireTelephone(telephone, pays), email),
    identifiant(fiscalite.identifiant, niu),
  ),
});

/**
 * A function, so that labels are translated when a paper is made and not once at loading. Its four
 * columns are in the order of the cells of lignesArticles.
 */
export const colonnesDocument = (): ColonneDocument[] => [
  { libelle: traduire("Désignation") },
  { libelle: traduire("Quantité"), droite: true },
  { libelle: traduire("Prix unitaire"), droite: true },
  { libelle: traduire("Montant"), droite: true },
];

/** Devices are told apart by their serial numbers, under their name. */
export const designation = (nom: string, series: readonly string[] = []): string =>
  series.length ? `${nom}\n${series.join(", ")}` : nom;

interface LigneArticle extends RangeeVendue {
  montant: number;
  series?: readonly string[];
}

/**
 * Rows keep the order of the lines given. The amount is taken as it comes and isn't recomputed
 * from the quantity and price shown.
 */
export const lignesArticles = (lignes: readonly LigneArticle[], formater: Formater): DocumentA4["lignes"] =>
  lignes.map((ligne) => {
    // For a line sold by measure, the name, quantity and unit price come together from
    // quantiteMesuree; mixing them with the line's own would not add up. Other lines show their
    // plain count as a decimal text.
    const { nom, quantite, prix } = quantiteMesuree(ligne) ?? { ...ligne, quantite: texteDecimal(ligne.qte) };
    return {
      cellules: [designation(nom, ligne.series), quantite, formater(prix), formater(ligne.montant)],
    };
  });

interface SommesDocument {
  /**
   * Before the discount, which is given as a positive amount.
   */
  brut: number;
  remise: number;
  /** VAT included in what is left. What it doesn't cover is the tourist tax, which bears none. */
  tva?: Ticket["tva"];
}

export function lignesTotaux({ brut, remise, tva }: SommesDocument, formater: Formater): TotalDocument[] {
  // A discount above the gross amount gives 0, not a negative total: 5000 less 6000 prints 0.
  const net = Math.max(0, brut - remise);
  const totaux: TotalDocument[] = [];
  const ajouter = (libelle: string, valeur: string) => totaux.push({ libelle, valeur });
  // Without a discount the subtotal would repeat the total, so both rows are left out.
  if (remise) {
    ajouter(traduire("Sous-total"), formater(brut));
    ajouter(traduire("Remise"), `-${formater(remise)}`);
  }
  if (tva) {
    // The tax isn't stored on its own; it is what the net holds beyond the VAT and its base. With
    // a net of 12925, a base of 10000 and a VAT of 1925, 1000 is left and gets a row; at 0 there
    // is none.
    const taxeSejour = net - tva.ht - tva.montant;
    ajouter(traduire("Total HT"), formater(tva.ht));
    ajouter(traduire("TVA {taux}", { taux: formaterPourcentage(tva.taux) }), formater(tva.montant));
    if (taxeSejour > 0) ajouter(traduire("Taxe de séjour"), formater(taxeSejour));
  }
  // Pushed last and apart from the helper, as this row alone carries the net flag.
  totaux.push({
    libelle: tva ? traduire("Total TTC") : traduire("Total"),
    valeur: formater(net),
    net: true,
  });
  return totaux;
}

/**
 * Each means of payment appears if its number is set, in this fixed order. With none set the list
 * is empty, not undefined.
 */
export const instructionsPaiement = ({ banque, mtn, orange }: ReglagesDocuments): string[] =>
  presentes(
    banque && traduire("Virement : {banque}", { banque }),
    mtn && traduire("MTN Mobile Money : {numero}", { numero: mtn }),
    orange && traduire("Orange Money : {numero}", { numero: orange }),
  );
