/*
 * Gathers what sets the three kinds of import apart, and turns the error codes of a line into its
 * state, its field and its message. An entry of GENRES_IMPORT describes the template and the table
 * columns, reads a CSV table into lines, and hands lines to the code that writes them. The codes
 * are plain strings set on a line when it is read, and the functions at the end all work from
 * them. Settings and known records are fetched at each reading, so reading a file again takes
 * account of what has changed since.
 */
import type { IdPersonne } from "@/core/data/documents/formes";
import { estResponsable } from "@/core/data/documents/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterNombre } from "@/core/settings/nombres";
import {
  deviseEtablissement,
  libelleIdentifiantFiscal,
  reglagesEtablissement,
} from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { separateurCategorie } from "@/domain/catalogue/categories";
import {
  type ChampArticle,
  COLONNES_ARTICLES,
  type LigneImportArticle,
  lireArticles,
} from "@/domain/catalogue/import/lignesArticles";
import {
  type ChampContact,
  type LigneImportContact,
  lireContacts,
} from "@/domain/catalogue/import/lignesContacts";
import type { LectureImport, Repetition, TableauCsv } from "@/domain/catalogue/import/lireCsv";
import { comptesClients } from "@/domain/customers/comptesClients";
import { uniteAccordee, uniteLue } from "@/domain/stock/unites";
import type { Colonne } from "@/ui/table/colonnes";
import { type BilanImport, importerArticles } from "@/writers/catalogue/importerArticles";
import { importerClients, importerFournisseurs } from "@/writers/catalogue/importerContacts";
import type { Serie } from "@/writers/serie";

export type GenreImport = "articles" | "clients" | "fournisseurs";

/**
 * The two sorts of line have no common tag: code that needs to know looks for a key, such as
 * `categorie` or `stock`, with `in`.
 */
export type LigneImport = LigneImportArticle | LigneImportContact;
export type ChampLigne = ChampArticle | ChampContact;

/**
 * The readers name their list `articles` or `contacts`; here it is `lignes` for both, so the
 * windows needn't know the kind.
 */
export interface Lecture<L = LigneImport>
  extends Pick<LectureImport<ChampLigne>, "colonnes" | "manquantes" | "ignorees"> {
  lignes: readonly L[];
}

/**
 * `bilan` may be absent, so whoever reads it has to do without.
 */
export type Importation = Serie<LigneImport> & { bilan?: () => BilanImport };

/** Methods, so that each kind takes its own lines. */
interface Genre<L> {
  titre: string;
  aide(): string;
  /** Columns of the template, then its example rows. */
  modele: readonly ChampLigne[];
  /**
   * The cells of a row follow the order of `modele`, with "" for one left blank. A field added to
   * the template needs a cell at the same place in each row.
   */
  exemples: readonly (readonly string[])[];
  /** Beside the name and the state. */
  colonnes: readonly Colonne<{ ligne: L }>[];
  /** Kept by this device rather than by the server: they come in without network. */
  surStation?: boolean;
  /**
   * The table includes its row of headings, from which the reader finds `colonnes`, `manquantes`
   * and `ignorees`.
   */
  lire(tableau: TableauCsv): Lecture<L>;
  importer(lignes: readonly L[], parId: IdPersonne, cle: string): Importation;
}

/** Headings of the template, and names of the fields of a line. */
export function titreChamp(champ: ChampLigne): string {
  // The complete record makes TypeScript refuse a field without a title. It is built at each call
  // because the title of `niu` depends on the current settings.
  const titres: Record<ChampLigne, string> = {
    nom: traduire("Nom"),
    prix: traduire("Prix"),
    categorie: traduire("Catégorie"),
    sousCategorie: traduire("Sous-catégorie"),
    marque: traduire("Marque"),
    codeBarre: traduire("Code-barres"),
    cout: traduire("Prix d’achat"),
    stock: traduire("Stock"),
    unite: traduire("Unité"),
    seuil: traduire("Seuil"),
    telephone: traduire("Téléphone"),
    email: traduire("E-mail"),
    adresse: traduire("Adresse"),
    niu: libelleIdentifiantFiscal(),
    note: traduire("Note"),
    plafond: traduire("Plafond"),
    delai: traduire("Délai"),
  };
  return titres[champ];
}

/**
 * Shared by clients and suppliers, whose lines have the same type.
 */
const colonneTelephone: Colonne<{ ligne: LigneImportContact }> = {
  cle: "telephone",
  titre: traduire("Téléphone"),
  cellule: ({ ligne }) => ligne.telephone,
  largeur: 10,
  carte: "valeur",
};

/**
 * `connus` holds the contacts already recorded, which the lines of the file are compared with.
 */
const contacts = (
  tableau: TableauCsv,
  connus: Parameters<typeof lireContacts>[1],
): Lecture<LigneImportContact> => {
  // Currency and country are read at the time of the reading, not when the module loads.
  const ici = { devise: deviseEtablissement(), pays: reglagesEtablissement().pays };
  const { contacts: lignes, ...lecture } = lireContacts(tableau, connus, ici);
  return { ...lecture, lignes };
};

/**
 * Asked again at each call, so it follows the user who is signed in at that moment. Without a user
 * there is no role to pass on.
 */
const accordeCredit = () => estResponsable(sessionUtilisateur.getState().utilisateur?.role);

/**
 * `satisfies` checks each entry against its own sort of line, then the cast widens it to both.
 * From there on TypeScript no longer stops article lines from being given to a contact import, so
 * a caller must keep lines with the kind that read them.
 */
export const GENRES_IMPORT: Record<GenreImport, Genre<LigneImport>> = {
  articles: {
    titre: traduire("Importer des articles"),
    aide: () =>
      traduire(
        "Colonnes reconnues : nom et prix (obligatoires), catégorie, sous-catégorie, marque, code-barres, prix d’achat, stock, unité, seuil. Les catégories manquantes sont créées ; le stock indiqué devient le stock de départ.",
      ),
    modele: COLONNES_ARTICLES.map(({ cle }) => cle),
    exemples: [
      [
        traduire("Savon de ménage 400 g"),
        "350",
        traduire("Hygiène"),
        traduire("Savons"),
        "",
        "",
        "250",
        "48",
        uniteAccordee("pièce", 1),
        "10",
      ],
      [
        traduire("Riz parfumé 5 kg"),
        "5200",
        traduire("Épicerie"),
        "",
        "",
        "",
        "4300",
        "20",
        uniteAccordee("sachet", 1),
        "5",
      ],
    ],
    colonnes: [
      {
        cle: "prix",
        titre: traduire("Prix"),
        // A price of 0, or none, becomes null, so the line has no amount instead of an amount of
        // 0.
        montant: ({ ligne }) => ligne.prix || null,
        largeur: 7,
        carte: "valeur",
      },
      {
        cle: "categorie",
        titre: traduire("Catégorie"),
        // The separator is added just when there is a sub-category, so a main category stands
        // alone.
        cellule: ({ ligne: { categorie, sousCategorie } }) =>
          sousCategorie ? categorie + separateurCategorie + sousCategorie : categorie,
        carte: "absente",
      },
      {
        cle: "stock",
        titre: traduire("Stock"),
        // Compared with undefined and not tested for truth, so a stock of 0 is still written out.
        cellule: ({ ligne }) => ligne.stock !== undefined && formaterNombre(ligne.stock),
        droite: true,
        largeur: 5,
      },
    ],
    // The reader's units are passed through uniteLue, and one that it gives nothing for becomes
    // undefined instead of an empty text.
    lire: (tableau) => {
      const contexte = { devise: deviseEtablissement(), categorie: traduire("Divers") };
      const { articles, ...lecture } = lireArticles(tableau, donneesLocales.getState(), contexte);
      const lignes = articles.map(({ unite = "", ...ligne }) => ({
        ...ligne,
        unite: uniteLue(unite) || undefined,
      }));
      return { ...lecture, lignes };
    },
    importer: importerArticles,
  } satisfies Genre<LigneImportArticle> as Genre<LigneImport>,
  clients: {
    titre: traduire("Importer des clients"),
    surStation: true,
    // A function and not a fixed text, since it depends on the tax identifier's label and on the
    // user's role.
    aide: () => {
      const colonnes = traduire(
        "Colonnes reconnues : nom (obligatoire), téléphone, e-mail, adresse, {identifiant} (le client devient une entreprise), note, plafond d’ardoise.",
        { identifiant: libelleIdentifiantFiscal() },
      );
      // Uses the same test as `importer` below, so the help announces that limits are left out to
      // the very users for whom the import is told so.
      return accordeCredit()
        ? colonnes
        : `${colonnes} ${traduire("Les plafonds ne sont repris que si un gérant ou le propriétaire importe le fichier.")}`;
    },
    modele: ["nom", "telephone", "email", "adresse", "niu", "note", "plafond"],
    exemples: [["Awa Ndiaye", "+237 699 00 11 22", "awa@exemple.com", "Akwa", "", "", "50000"]],
    colonnes: [colonneTelephone],
    // The known clients come from the accounts worked out by comptesClients, of which just the
    // `client` part is needed.
    lire: (tableau) =>
      contacts(
        tableau,
        Array.from(comptesClients(donneesLocales.getState()).values(), ({ client }) => client),
      ),
    // The right to grant credit is checked when the import starts, not when the file was read. The
    // `cle` argument isn't used for clients.
    importer: (lignes, parId) => importerClients(lignes, parId, accordeCredit()),
  } satisfies Genre<LigneImportContact> as Genre<LigneImport>,
  fournisseurs: {
    titre: traduire("Importer des fournisseurs"),
    aide: () =>
      traduire("Colonnes reconnues : nom (obligatoire), téléphone, délai de livraison en jours, note."),
    modele: ["nom", "telephone", "delai", "note"],
    exemples: [[traduire("Brasseries du Littoral"), "+237 699 00 11 33", "2", traduire("Livre le mardi")]],
    colonnes: [colonneTelephone],
    lire: (tableau) => contacts(tableau, donneesLocales.getState().fournisseurs),
    importer: importerFournisseurs,
  } satisfies Genre<LigneImportContact> as Genre<LigneImport>,
};

/** Already here: nothing to do, nothing to mend. */
const PRESENTES: readonly string[] = ["existe", "nomDouble"];

export type EtatLigne = "refusee" | "prete" | "presente";

export function etatLigne({ erreurs }: LigneImport): EtatLigne {
  // Has to come first: `every` is true of an empty list, and a line without errors would pass for
  // one already present.
  if (!erreurs.length) return "prete";
  // One error of another sort is enough to refuse the line: "existe" alone gives "presente",
  // "existe" with "prix" gives "refusee".
  return erreurs.every((erreur) => PRESENTES.includes(erreur)) ? "presente" : "refusee";
}

/** The field that an error is about. */
export const champDErreur = (erreur: string): ChampLigne => {
  // A code may name its field after a colon: "nombre:prix" gives "prix". Without a colon `champ`
  // is undefined and the code itself decides.
  const [code = "", champ] = erreur.split(":");
  if (champ) return champ as ChampLigne;
  // Covers "code", "codeAbrege" and "codeDouble", none of which is the name of a field.
  if (code.startsWith("code")) return "codeBarre";
  // What remains is taken as the name of a field, as with "niu" or "telephone". The cast isn't
  // checked, so a new code must be a field's name, fit one of the rules above or carry its field
  // after a colon.
  return (PRESENTES.includes(code) || code.startsWith("nom") ? "nom" : code) as ChampLigne;
};

export function messageErreurImport(erreur: string): string {
  // The whole code is compared, colon included: "prix" says that the price is missing, while
  // "nombre:prix" goes to the default and says that it can't be read.
  switch (erreur) {
    case "nom":
      return traduire("Nom manquant");
    case "nomCoupe":
      return traduire("Nom sur plusieurs lignes : vérifiez les guillemets du fichier");
    // motifsLigne leaves this code out of a line's reasons, but the correction window still shows
    // the message beside the name.
    case "nomRepete":
      return traduire("Même nom qu’une autre ligne");
    case "prix":
      return traduire("Prix manquant");
    case "code":
      return traduire("Code-barres invalide");
    case "codeAbrege":
      return traduire("Code-barres abrégé par le tableur : mettez sa colonne au format Texte");
    case "codeDouble":
      return traduire("Code-barres déjà utilisé");
    case "nomDouble":
      return traduire("Déjà enregistré");
    case "existe":
      return traduire("Déjà au catalogue");
    case "telephone":
      return traduire("Téléphone invalide");
    case "email":
      return traduire("E-mail invalide");
    case "niu":
      return traduire("{identifiant} invalide", { identifiant: libelleIdentifiantFiscal() });
    // A code without a case of its own is worded as an unreadable number, so a new code on
    // anything else needs its case above.
    default:
      return traduire("Nombre illisible : {colonne}", { colonne: titreChamp(champDErreur(erreur)) });
  }
}

/** `compte`: the line brings goods, which one stock article counts with those of the other. */
function texteRepetition({ champ, chez }: Repetition, compte: boolean): string {
  // `chez` is either a contact's name or the number of a line in the file. A name is worded as a
  // shared telephone without a look at `champ`.
  if (typeof chez === "string") return traduire("Même téléphone que {nom}", { nom: chez });
  if (compte) return traduire("Même nom que la ligne {n} : leurs quantités s’ajoutent", { n: chez });
  return champ === "nom"
    ? traduire("Même nom que la ligne {n}", { n: chez })
    : traduire("Même téléphone que la ligne {n}", { n: chez });
}

/** What is wrong with a line, and what it repeats of others. */
export const motifsLigne = (ligne: LigneImport): string =>
  joindre(
    ...ligne.erreurs.filter((erreur) => erreur !== "nomRepete").map(messageErreurImport),
    ...ligne.repetitions.map((une) => texteRepetition(une, "stock" in ligne && !!ligne.stock)),
  );
