/** Turns the example establishment into a shop, with an article of each kind that a counter sells. */

import type {
  Article,
  Categorie,
  Forfait,
  Modele,
  Produit,
  Promotion,
} from "@/core/data/documents/catalogue";
import type { Inventaire, Mouvement } from "@/core/data/documents/stock";
import type { Client } from "@/core/data/documents/ventes";
import { cleEan13 } from "@/domain/catalogue/codesBarres";
import { changerMetier } from "./metier";
import type { Terrain } from "./terrain";

/**
 * The codes of lait, savon, sucre and tomate go on the products themselves, while packEau goes on
 * the sale unit "pack" of the water, whose product has no code of its own. The tomatoes' code has
 * seven digits instead of thirteen because it is only the beginning of a scale label.
 */
export const CODES = {
  lait: "6111000000017",
  savon: "6111000000024",
  packEau: "6111000000031",
  tomate: "2100001",
  sucre: "6111000000048",
};

/** Label of a scale: 1,250 kg of tomatoes. */
const corps = `${CODES.tomate}01250`;
/**
 * The body is 2100001 followed by 01250, twelve digits, and the key makes the thirteenth. By the
 * usual EAN-13 weights the sum is 9 + 3 × 3 = 18, so the key is 2 and the label 2100001012502.
 */
export const ETIQUETTE_TOMATES = corps + cleEan13(corps);

/**
 * One number for each telephone of the reception below, whose quantity of 2 has to follow the
 * length of this list.
 */
export const IMEI = ["490154203237518", "356938035643809"] as const;

type Champs<D> = Partial<Omit<D, "_id" | "type" | "creeLe">>;

/** The shop before its first article. */
export const ouvrirEpicerie = (terrain: Terrain): void =>
  changerMetier(terrain, {
    nom: "Épicerie du Marché",
    secteur: "commerce",
    modules: ["epicerie"],
    fiscalite: { tva: true, taux: 19.25, niu: "", rccm: "", mention: "" },
  });

/**
 * The trade must change first: changerMetier deletes the products, categories, tables and articles
 * that it finds, and would take the shop's own if it came later. Documents then refer to one
 * another by ids of the form `type:cle`, so a key that changes here has to change in each
 * reference too.
 */
export function garnirEpicerie(terrain: Terrain): void {
  const { serveur, etablissement } = terrain;
  ouvrirEpicerie(terrain);
  const { plateforme } = serveur;
  const catalogue = plateforme.catalogue(etablissement.id);
  // What the shop sells goes to the catalogue; its counts, movements and clients go to the
  // operations of the same establishment.
  const operations = plateforme.operations(etablissement.id);
  // Each document a moment after the one before: what happens to the stock follows its articles.
  let instant = plateforme.maintenant() - 3_600_000;
  // The order of the calls sets the dates, one millisecond apart, starting an hour before the
  // platform's present. The constants below hold fields only and get their date when they are
  // wrapped in a document. `champs` comes last and would replace any field above it.
  const document = (type: string, cle: string, champs: object) => ({
    _id: `${type}:${cle}`,
    type,
    creeLe: new Date(instant++).toISOString(),
    appareil: "serveur",
    ...champs,
  });

  // `document` takes any object, so it is `satisfies` that checks the fields here. Without a
  // parent the category stands at the top.
  const categorie = (cle: string, nom: string, ordre: number, parentId?: string) =>
    document("categorie", cle, { nom, ordre, station: "", parentId } satisfies Champs<Categorie>);
  // Defaults that the fields given can replace: milk changes only its name, tomatoes also the
  // unit. The threshold of 5 stays for all of them, above the 2 T-shirts and the 2 telephones that
  // come in below.
  const article = (cle: string, champs: Champs<Article>) =>
    document("article", cle, {
      nom: cle,
      famille: "Épicerie",
      unite: "pièce",
      seuil: 5,
      cout: 200,
      bloquer: true,
      actif: true,
      ...champs,
    });
  // `rayon` is the bare key of a category, the prefix is added here. A product given no
  // composition, like the rice or the coffee, is tied to no article.
  const produit = (cle: string, nom: string, prix: number, rayon: string, champs: Champs<Produit> = {}) =>
    document("produit", cle, { nom, prix, categorieId: `categorie:${rayon}`, actif: true, ...champs });
  const unArticle = (cle: string, quantite = 1) => ({
    composition: [{ articleId: `article:${cle}`, quantite }],
  });
  const promotion: Champs<Promotion> = {
    nom: "Happy hour",
    actif: true,
    jours: [],
    categories: [],
    produits: ["produit:huile"],
    remise: { type: "montant", valeur: 150 },
  };
  // Keeps the active state and the empty lists of the promotion above, and replaces the rest.
  // Three soaps at 350 make 1050, so the lot at 900 saves 150.
  const lot: Champs<Promotion> = {
    ...promotion,
    nom: "3 savons pour 900",
    produits: ["produit:savon"],
    remise: { type: "lot", quantite: 3, prix: 900 },
  };
  // Two sizes and two colours allow four variants, of which only M · Noir and L · Rouge are
  // written below. Their size and colour must be spelled as in these lists.
  const modele: Champs<Modele> = {
    nom: "T-shirt coton",
    categorieId: "categorie:textile",
    tailles: ["M", "L"],
    couleurs: ["Noir", "Rouge"],
    actif: true,
  };
  // Five deliveries at 1500 would cost 7500, against 5000 for the card.
  const forfait: Champs<Forfait> = {
    nom: "Carte livraison",
    prix: 5000,
    formule: "choix",
    seances: 5,
    prestations: [{ produitId: "produit:livraison" }],
    actif: true,
  };

  // Array items are evaluated from first to last, so this order is also that of the dates:
  // categories, then articles, then the products that name them. The cast to `never[]` switches
  // off type checking for the whole list; only the helpers and the typed constants check the
  // fields.
  catalogue.ecrire([
    categorie("epicerie", "Épicerie", 0),
    categorie("boissons", "Boissons", 1),
    categorie("eaux", "Eaux", 2, "categorie:boissons"),
    categorie("hygiene", "Hygiène", 3),
    categorie("frais", "Frais", 4),
    categorie("textile", "Textile", 5),
    categorie("telephonie", "Téléphonie", 6),
    article("lait", { nom: "Lait en poudre 400 g" }),
    article("savon", { nom: "Savon de ménage" }),
    article("eau", { nom: "Eau minérale 1,5 L" }),
    article("tomate", { nom: "Tomates", unite: "kg", perissable: true }),
    article("telephone", { nom: "Téléphone A15", serie: "imei" }),
    article("tshirt-m-noir", { nom: "T-shirt M noir" }),
    produit("riz", "Riz parfumé 5 kg", 5200, "epicerie"),
    produit("lait", "Lait en poudre 400 g", 2650, "epicerie", {
      codeBarre: CODES.lait,
      prixGros: { demiGros: { prix: 2500, aPartirDe: 10 }, gros: { prix: 2400 } },
      ...unArticle("lait"),
    }),
    produit("sucre", "Sucre en morceaux 1 kg", 900, "epicerie", { codeBarre: CODES.sucre }),
    produit("cafe", "Café moulu 250 g", 1850, "epicerie"),
    produit("huile", "Huile végétale 1 L", 1500, "epicerie"),
    produit("savon", "Savon de ménage", 350, "hygiene", { codeBarre: CODES.savon, ...unArticle("savon") }),
    produit("lessive", "Lessive 1 kg", 1600, "hygiene"),
    produit("eau", "Eau minérale 1,5 L", 400, "eaux", {
      unitesVente: [{ id: "pack", nom: "Pack de 6", quantite: 6, prix: 2200, codeBarre: CODES.packEau }],
      ...unArticle("eau"),
    }),
    produit("biere", "Bière blonde 65 cl", 650, "boissons"),
    produit("vin", "Vin rouge 75 cl", 4500, "boissons", { validation: true }),
    produit("tomate", "Tomates fraîches", 800, "frais", {
      codeBarre: CODES.tomate,
      parPoids: true,
      ...unArticle("tomate"),
    }),
    produit("sandwich", "Sandwich du jour", 1000, "frais", {
      options: [
        {
          id: "pain",
          nom: "Pain",
          min: 1,
          max: 1,
          choix: [
            { id: "blanc", nom: "Blanc", supplement: 0 },
            { id: "complet", nom: "Complet", supplement: 100 },
          ],
        },
        {
          id: "sauces",
          nom: "Sauces",
          min: 0,
          max: 2,
          choix: [
            { id: "piment", nom: "Piment", supplement: 0 },
            { id: "mayo", nom: "Mayonnaise", supplement: 50 },
            { id: "ail", nom: "Ail", supplement: 0 },
          ],
        },
      ],
    }),
    produit("pagne", "Pagne au choix", 1500, "textile", { prixLibre: true }),
    document("modele", "tshirt", modele),
    produit("tshirt-m-noir", "T-shirt coton · M · Noir", 3000, "textile", {
      variante: { modeleId: "modele:tshirt", taille: "M", couleur: "Noir" },
      ...unArticle("tshirt-m-noir"),
    }),
    produit("tshirt-l-rouge", "T-shirt coton · L · Rouge", 3500, "textile", {
      variante: { modeleId: "modele:tshirt", taille: "L", couleur: "Rouge" },
    }),
    produit("telephone", "Téléphone A15", 85_000, "telephonie", {
      garantieMois: 12,
      ...unArticle("telephone"),
    }),
    produit("livraison", "Livraison à domicile", 1500, "telephonie"),
    document("promotion", "happy", promotion),
    document("promotion", "savons", lot),
    document("forfait", "livraisons", forfait),
  ] as never[]);

  // Nothing was expected, so the whole count is a difference: 40 tins of milk against 0. The cost
  // repeats the default of the articles.
  const compte = (cle: string, quantite: number) => ({
    articleId: `article:${cle}`,
    compte: quantite,
    theorique: 0,
    cout: 200,
  });
  // The telephones are missing here because they come in by the reception, with their serial
  // numbers.
  const inventaire: Champs<Inventaire> = {
    lignes: [
      compte("lait", 40),
      compte("savon", 60),
      compte("eau", 30),
      compte("tomate", 25),
      compte("tshirt-m-noir", 2),
    ],
  };
  // The cost of 60,000 is given on the line, far from the article's default of 200. The spread
  // makes a mutable array of the readonly pair.
  const reception: Champs<Mouvement> = {
    nature: "reception",
    lignes: [{ articleId: "article:telephone", quantite: 2, cout: 60_000, series: [...IMEI] }],
  };
  // One client has a credit limit and the "gros" rate, for which milk has a price of 2400 instead
  // of 2650; the other has a limit of 0 and no rate of their own.
  const clients: Champs<Client>[] = [
    { nom: "Mme Ngo Bassa", telephone: "677000111", note: "", plafond: 50_000, tarif: "gros" },
    { nom: "Paul Essomba", telephone: "699000222", note: "", plafond: 0 },
  ];
  // These documents are made after the whole catalogue, hence dated later than the articles they
  // count or receive. Clients get the ids `client:1` and `client:2` from their place in the list,
  // so a new one belongs at the end.
  operations.ecrire([
    document("inventaire", "ouverture", inventaire),
    document("mouvement", "telephones", reception),
    ...clients.map((client, i) => document("client", String(i + 1), client)),
  ] as never[]);
}
