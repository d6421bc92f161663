/*
 * Runs sample spreadsheets through the import readers and pins down what each line becomes and
 * which error codes it carries. Text goes through lireCsv, then lireArticles or lireContacts; the
 * first test starts earlier, from raw bytes, and another mends a line with corrigerLigne and reads
 * the table again. Line numbers in the expectations count the heading as 1 and skip rows without
 * text, so they are not positions in the raw text.
 */
import { expect, it, test } from "vitest";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import type { Mouvement } from "@/core/data/documents/stock";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { resoudreDevise } from "@/core/settings/devises";
import { lireArticles } from "./lignesArticles";
import { lireContacts } from "./lignesContacts";
import { corrigerLigne, decoderTexte, lireCsv, lireMontant } from "./lireCsv";

const FRANC = resoudreDevise("XAF");
const EURO = resoudreDevise("EUR");
const VIDE = listesEssai({});

/**
 * Buffer.from may place a short text in a pool shared with others; copying it into a new
 * Uint8Array gives a buffer that holds these bytes alone.
 */
const octets = (texte: string, codage: "latin1" | "utf8" | "utf16le") =>
  new Uint8Array(Buffer.from(texte, codage)).buffer;
const lire = (texte: string, connus = VIDE, devise = FRANC) =>
  lireArticles(lireCsv(texte), connus, { devise, categorie: "Divers" });

test("a file reads the same from the spreadsheets of three languages", () => {
  const attendu = [
    {
      ligne: 2,
      nom: 'Pâté "maison", 200 g',
      prix: 1500,
      categorie: "Épicerie",
      cout: 900.5,
      stock: 1.25,
      codeBarre: "6001234567890",
    },
    { ligne: 3, nom: "Sucre\nroux", prix: 2800, categorie: "Divers", stock: 12 },
  ];
  // Latin-1 has no typographic apostrophe, hence the replacement before encoding. Its accented
  // bytes are not valid UTF-8 here, which sends decoderTexte on to windows-1252; the mark that
  // opens the UTF-16 text becomes the bytes FF FE.
  const fichiers = {
    "French, Windows": octets(
      'Désignation;Prix de vente (FCFA);Catégorie;Prix d’achat;Qté;Code-barres\r\n"Pâté ""maison"", 200 g";1 500 F;Épicerie;900,5;1,250;600 123 456 7890\r\n;;;;;\r\n"Sucre\nroux";2.800;;;12;'.replace(
        "’",
        "'",
      ),
      "latin1",
    ),
    English: octets(
      '\ufeffName,Price,Category,Cost,Quantity,Barcode\n"Pâté ""maison"", 200 g","1,500",Épicerie,900.5,1.25,6001234567890\n\n"Sucre\nroux",2800,,,12,\n',
      "utf8",
    ),
    "Portuguese, Unicode text": octets(
      '\ufeffNome\tPreço\tCategoria\tPreço de compra\tQuantidade\tCódigo de barras\r\n"Pâté ""maison"", 200 g"\t1.500\tÉpicerie\t900,5\t1,25\t6001234567890\r\n\t\t\t\t\t\r\n"Sucre\nroux"\t2 800\t\t\t12\t',
      "utf16le",
    ),
  };
  for (const [source, contenu] of Object.entries(fichiers)) {
    const { articles, manquantes } = lire(decoderTexte(contenu));
    expect({ source, manquantes, articles }).toMatchObject({ source, manquantes: [], articles: attendu });
    expect(articles.map(({ erreurs }) => erreurs)).toEqual([[], ["nomCoupe"]]);
  }
  // "Prix (achat)" has to feed the cost, not the price, although it stands first; "PV F CFA" is
  // the price once its currency is dropped.
  expect(lire("Prix (achat);Nom;PV F CFA\n300;Sel;500").articles).toMatchObject([{ nom: "Sel", prix: 500 }]);
  expect(lire("Nom;Stock\nSel;3")).toMatchObject({ articles: [], manquantes: ["prix"] });
  expect(lire("Nom;DCI;Prix;PV;\nSel;;3;4;").ignorees).toEqual(["DCI", "PV"]);
});

// A comma or point before exactly three digits groups thousands, unless the number starts with 0
// or the currency has three decimals: 1,500 is 1500 with two decimals and 1.5 with three, and
// 0,500 is 0.5. The last text has 13 digits, over the 10 allowed.
it.each<[string, number, number | null]>([
  ["2 800 FCFA", 0, 2800],
  ["12\u202f500 F", 0, 12_500],
  ["-3", 0, -3],
  [" \u00a0", 0, null],
  ["abc", 0, Number.NaN],
  ["1/2", 0, Number.NaN],
  ["2,800", 0, 2800],
  ["2,5", 0, 2.5],
  ["0,750", 0, 0.75],
  [",5", 0, 0.5],
  ["Rs.500", 0, 500],
  ["1.234,56", 2, 1234.56],
  ["1,234.56", 2, 1234.56],
  ["1 234,56 €", 2, 1234.56],
  ["1,234,567.5", 2, 1_234_567.5],
  ["0,500", 2, 0.5],
  ["1,500", 2, 1500],
  ["1,500", 3, 1.5],
  ["6 111 234 567 890", 0, Number.NaN],
])("reads %j with %i decimals", (texte, decimales, attendu) => {
  expect(lireMontant(texte, decimales)).toBe(attendu);
});

test("says what is wrong with each line, and lets it be mended", () => {
  const fichier = lireCsv(
    [
      "Nom;Prix;Code;Ean;Stock;Seuil",
      "Sel;0;;;;",
      "Riz;2,5;;123;;",
      ";500;;12 34;-1;x",
      "Thé;500;;1234;;",
      "Café;500;;A-77;;",
    ].join("\n"),
  );
  const produit = documentEssai<Produit>({ nom: "CAFE", unitesVente: [{ codeBarre: "A-77" }] as never });
  const connus = { ...VIDE, produits: [produit] };
  const contexte = { devise: FRANC, categorie: "Divers" };
  const { articles, colonnes } = lireArticles(fichier, connus, contexte);
  // Riz: 2.5 francs is no whole price, so the price falls to 0 and gets both codes. Thé clashes
  // with the line before it, whose 12 34 reads as 1234 though that line is refused itself. Café
  // reports only that it is on sale, not that its own code is taken.
  expect(articles.map(({ ligne, erreurs }) => [ligne, erreurs])).toEqual([
    [2, ["prix"]],
    [3, ["nombre:prix", "prix", "code"]],
    [4, ["nom", "nombre:stock", "nombre:seuil"]],
    [5, ["codeDouble"]],
    [6, ["existe"]],
  ]);
  const mendee = corrigerLigne(fichier, 4, colonnes, { nom: "Poivre", stock: "4", seuil: "" });
  const { articles: apres } = lireArticles(mendee, connus, contexte);
  expect(apres[2]).toMatchObject({ nom: "Poivre", prix: 500, stock: 4, seuil: undefined, erreurs: [] });
  expect(lire("Nom;Prix\nThé;2,50", VIDE, EURO).articles[0]?.prix).toBe(250);
});

test("a line that is in already still brings the stock that never came", () => {
  const articles = [documentEssai<Article>({}), documentEssai<Article>({})];
  const produits = articles.map(({ _id }, rang) =>
    documentEssai<Produit>({ nom: `Savon ${rang}`, composition: [{ articleId: _id, quantite: 1 }] }),
  );
  // Only the first article gets a movement, so Savon 1 still waits for its opening stock. Its
  // second line brings 0, which counts as no stock, and is refused.
  const mouvement = documentEssai<Mouvement>({ lignes: [{ articleId: articles[0]!._id, quantite: 5 }] });
  const connus = { ...VIDE, articles, produits, mouvements: [mouvement] };
  const lues = lire("Nom;Prix;Stock\nSavon 0;100;5\nSavon 1;100;5\nSavon 1;100;0", connus).articles;
  expect(lues.map(({ attendu, erreurs }) => [attendu, erreurs])).toEqual([
    [undefined, ["existe"]],
    [articles[1]!._id, []],
    [undefined, ["existe"]],
  ]);
});

test("a quotation mark quotes a cell only from its start, and a name cut over two lines is told by its line", () => {
  const { articles } = lire(
    'Nom;Prix\nTV 32" LED;90000\nTuyau 1/2";500\n "Câble ; 5 m";200\n"Sucre\nroux";300',
  );
  // Had the quote after 1/2 opened a quoted cell, it would have swallowed the price and the lines
  // below. The space before "Câble doesn't stop that quote from opening one.
  expect(articles.map(({ ligne, nom, prix, erreurs }) => [ligne, nom, prix, erreurs])).toEqual([
    [2, 'TV 32" LED', 90_000, []],
    [3, 'Tuyau 1/2"', 500, []],
    [4, "Câble ; 5 m", 200, []],
    [5, "Sucre\nroux", 300, ["nomCoupe"]],
  ]);
});

test("tells which line or which client has the same name or phone", () => {
  const { articles } = lire("Nom;Prix\nSel;100\nPoivre;200\nSEL;150");
  expect(articles.map(({ repetitions, erreurs }) => [repetitions, erreurs])).toEqual([
    [[], []],
    [[], []],
    [[{ champ: "nom", chez: 2 }], []],
  ]);
  const fichier = "Nom;Tel\nAwa;699 00 11 22\nAli;+237 699001122\nawa;\nZoé;677112233\nBen;au marché";
  const connus = [{ nom: "Joël", telephone: "+237677112233" }];
  const { contacts } = lireContacts(lireCsv(fichier), connus, { devise: FRANC, pays: "CM" });
  // A shared phone is reported without being an error, whereas a repeated name is one for
  // contacts, unlike for articles. Ali matches Awa because both numbers are compared in
  // international form.
  expect(contacts.map(({ repetitions, erreurs }) => [repetitions, erreurs])).toEqual([
    [[], []],
    [[{ champ: "telephone", chez: 2 }], []],
    [[{ champ: "nom", chez: 2 }], ["nomRepete"]],
    [[{ champ: "telephone", chez: "Joël" }], []],
    [[], ["telephone"]],
  ]);
});

test("gives a phone back the 0 that a spreadsheet dropped", () => {
  const lus = (pays: string) =>
    lireContacts(lireCsv("Nom;Tel\nA;707123456\nB;0707123457\nC;+225 07 07 12 34 58"), [], {
      devise: FRANC,
      pays,
    }).contacts.map(({ telephone }) => telephone);
  // Only the bare nine digits change, and only for CI; the other two keep their digits.
  expect(lus("CI")).toEqual(["0707123456", "0707123457", "+2250707123458"]);
  expect(lus("SN")).toEqual(["707123456", "0707123457", "+2250707123458"]);
});

test("reads clients and suppliers, whatever alphabet their names are in", () => {
  const { contacts } = lireContacts(
    lireCsv(
      [
        "Nome,Telefone,Correo,NUIT,Limite,Prazo,Bairro",
        'Awa,+237 6 99-00-11-22,AWA@Mail.CM,m 12345,"10.000,50",2.5,Akwa',
        "محمد,12345,awa@mail,!!,-1,61,",
        "أحمد,,,,,,",
        "awa !,,,,,,",
        "ZOE,,,,,,",
      ].join("\n"),
    ),
    [{ nom: "Zoé", telephone: "" }],
    { devise: EURO, pays: "CM" },
  );
  // The limit 10.000,50 is 10000.5 euros, times 100 minor units; the 2.5 days round up to 3.
  expect(contacts[0]).toEqual({
    ligne: 2,
    nom: "Awa",
    telephone: "+237699001122",
    email: "awa@mail.cm",
    niu: "M12345",
    plafond: 1_000_050,
    delai: 3,
    adresse: "Akwa",
    note: "",
    repetitions: [],
    erreurs: [],
  });
  expect(contacts.slice(1).map(({ erreurs }) => [...erreurs].sort())).toEqual([
    ["email", "niu", "nombre:delai", "nombre:plafond", "telephone"],
    [],
    ["nomRepete"],
    ["nomDouble"],
  ]);
});
