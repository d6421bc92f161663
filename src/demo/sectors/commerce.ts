/*
 * Describes a neighbourhood grocery for the demo and the few incidents that make its history
 * believable. The epicerie object holds the catalogue, suppliers, clients and quotes, while
 * raconter adds cash expenses, stock losses and two orders put aside. Both halves meet through
 * product names and client keys, which are plain strings and have to be spelled the same way in
 * each place. Unlike the salon, this sector registers no callbacks of its own and leaves the whole
 * timing to the shared helpers.
 */
import { idDe, type Metier, marchandise } from "../metier";
import { depensesCaisse, mettreDeCote, pertesStock, type SecteurDemo } from "./activitesDemo";

/**
 * Returns a complete value for a product's article field, as with the oil (12 per carton) and the
 * spaghetti (20 per carton). A product that also needs a seuil or an emballageId has to spread
 * this result or write the object out, as the beer does with its crate of 12.
 */
const carton = (quantite: number) => ({ conditionnement: { nom: "carton", quantite } });
/**
 * Returns a list with one sale unit, priced for the whole unit and not per piece. Twenty packets
 * of spaghetti cost 9,000 one by one and 8,200 by the carton; six bottles of water cost 2,400
 * singly and 2,200 as a pack. The id is "pack" whatever the name says, so this helper suits
 * products with a single such unit, and calling it twice for one product would repeat the id.
 */
const pack = (nom: string, quantite: number, prix: number) => [{ id: "pack", nom, quantite, prix }];

/**
 * Quotes, the promotion and the suppliers refer to other entries by exact text, including the
 * curly apostrophe in "Jus d’ananas 1 L"; a straight one makes a different key. The beer's
 * emballageId is built from the name of the empty bottle under fournitures, so those two must
 * change together. Rice shows the price tiers: 5,200 each, 4,950 from 5 and 4,800 from 10. Goods
 * sold by weight may have a fractional stock, such as 18.5 for tomatoes. Tomato paste (5 left,
 * threshold 12) and toilet paper (0 left, threshold 10) start below their thresholds, which gives
 * the demo low stock to show.
 */
const epicerie: Metier = {
  reglages: {
    nom: "Épicerie du Marché",
    ville: "Douala",
    fiscalite: { niu: "M012600000018E", rccm: "RC/DLA/2023/B/0218", adresse: "Marché Central, allée 4" },
    fidelite: { actif: true, palier: 1_000, seuil: 100, valeur: 2_000 },
  },
  equipe: [
    { nom: "Awa Ndiaye", role: "proprietaire", fonction: "Propriétaire", salaire: 0 },
    { nom: "Charles Mbida", role: "gerant", fonction: "Gérant", salaire: 180_000 },
    { nom: "Pauline Ngo Bayiha", role: "caissier", fonction: "Caissière", salaire: 95_000 },
    { nom: "Moussa Garba", role: "serveur", fonction: "Vendeur rayon", salaire: 75_000 },
    { nom: "Chantal Ebodé", role: "serveur", fonction: "Vendeuse frais", salaire: 75_000 },
  ],
  fournisseurs: [
    { nom: "Grossiste Sahel & Fils", telephone: "237600000211", delai: 2, delaiPaiement: 15 },
    { nom: "Dépôt de boissons Mokolo", telephone: "237600000212", delai: 1, delaiPaiement: 7 },
    { nom: "Coopérative maraîchère de Foumbot", telephone: "237600000213", delai: 1 },
  ],
  rayons: [
    {
      nom: "Épicerie",
      fournisseur: "Grossiste Sahel & Fils",
      codes: true,
      produits: [
        marchandise("Riz parfumé 5 kg", 5_200, 3_650, 38, {
          photo: "riz",
          vente: 6,
          prixGros: { demiGros: { prix: 4_950, aPartirDe: 5 }, gros: { prix: 4_800, aPartirDe: 10 } },
        }),
        marchandise("Huile végétale 1 L", 1_500, 990, 54, {
          photo: "huile",
          vente: 7,
          parVente: 2,
          prixGros: { demiGros: { prix: 1_400, aPartirDe: 6 }, gros: { prix: 1_340, aPartirDe: 12 } },
          article: carton(12),
        }),
        marchandise("Sucre en morceaux 1 kg", 900, 600, 47, { photo: "sucre", vente: 6, parVente: 2 }),
        marchandise("Farine de blé 1 kg", 700, 450, 33, { photo: "farine", vente: 3, parVente: 3 }),
        marchandise("Spaghetti 500 g", 450, 285, 62, {
          vente: 5,
          parVente: 3,
          unitesVente: pack("Carton de 20", 20, 8_200),
          article: carton(20),
        }),
        marchandise("Concentré de tomate 400 g", 650, 410, 5, {
          vente: 4,
          parVente: 2,
          article: { seuil: 12 },
        }),
        marchandise("Sardines à l’huile 125 g", 600, 380, 71, { photo: "sardines", vente: 5, parVente: 3 }),
        marchandise("Café moulu 250 g", 1_850, 1_170, 16, { photo: "cafe", vente: 2 }),
        marchandise("Cubes de bouillon x60", 1_000, 650, 28, { vente: 4 }),
        marchandise("Sel fin 1 kg", 250, 135, 40, { vente: 2 }),
      ],
    },
    {
      nom: "Boissons",
      fournisseur: "Dépôt de boissons Mokolo",
      codes: true,
      produits: [
        marchandise("Eau minérale 1,5 L", 400, 225, 96, {
          photo: "eau",
          vente: 8,
          parVente: 3,
          unitesVente: pack("Pack de 6", 6, 2_200),
          article: { conditionnement: { nom: "pack", quantite: 6 } },
        }),
        marchandise("Jus d’ananas 1 L", 1_100, 690, 24, { photo: "jus", vente: 3 }),
        marchandise("Soda orange 1 L", 800, 490, 31, { photo: "soda", vente: 4, parVente: 2 }),
        marchandise("Bière blonde 65 cl", 650, 420, 60, {
          photo: "biere",
          vente: 5,
          parVente: 4,
          article: {
            conditionnement: { nom: "casier", quantite: 12 },
            emballageId: idDe("article", "Bouteille vide consignée"),
          },
        }),
        marchandise("Vin rouge 75 cl", 4_500, 2_700, 9, { photo: "vin", vente: 0.6, validation: true }),
      ],
    },
    {
      nom: "Frais",
      fournisseur: "Coopérative maraîchère de Foumbot",
      produits: [
        marchandise("Tomates fraîches", 800, 380, 18.5, {
          photo: "tomates",
          parPoids: true,
          codeBarre: "2100001",
          vente: 5,
          parVente: 2,
        }),
        marchandise("Oignons", 700, 360, 34.2, {
          photo: "oignons",
          parPoids: true,
          codeBarre: "2100002",
          vente: 5,
          parVente: 2,
        }),
        marchandise("Bananes plantain", 500, 245, 27, {
          photo: "bananes",
          parPoids: true,
          codeBarre: "2100003",
          vente: 4,
          parVente: 3,
        }),
        marchandise("Œufs (plateau de 30)", 2_400, 1_640, 14, { photo: "oeufs", vente: 4, conservation: 24 }),
        marchandise("Yaourt nature 125 g", 300, 170, 36, { vente: 3, parVente: 4, conservation: 21 }),
        marchandise("Baguette", 150, 90, 46, { photo: "pain", vente: 6, parVente: 3 }),
      ],
    },
    {
      nom: "Bébé et lait",
      fournisseur: "Grossiste Sahel & Fils",
      codes: true,
      produits: [
        marchandise("Lait en poudre 400 g", 2_650, 1_830, 29, {
          photo: "lait",
          vente: 4,
          conservation: 300,
          prixGros: { demiGros: { prix: 2_500, aPartirDe: 10 }, gros: { prix: 2_400 } },
        }),
        marchandise("Lait concentré sucré 397 g", 850, 550, 44, { vente: 4, parVente: 2, conservation: 360 }),
        marchandise("Couches taille 3 x24", 3_500, 2_300, 12, { photo: "couches", vente: 1.5 }),
      ],
    },
    {
      nom: "Hygiène et entretien",
      fournisseur: "Grossiste Sahel & Fils",
      codes: true,
      produits: [
        marchandise("Savon de ménage 400 g", 350, 210, 83, { photo: "savon", vente: 6, parVente: 4 }),
        marchandise("Lessive 1 kg", 1_600, 1_030, 26, { photo: "lessive", vente: 3 }),
        marchandise("Eau de Javel 1 L", 600, 350, 21, { vente: 2 }),
        marchandise("Dentifrice 100 ml", 750, 450, 19, { vente: 2 }),
        marchandise("Papier hygiénique x4", 900, 550, 0, { vente: 3, article: { seuil: 10 } }),
      ],
    },
  ],
  fournitures: [
    {
      nom: "Bouteille vide consignée",
      unite: "bouteille",
      cout: 150,
      reste: 36,
      article: { consigne: true },
    },
  ],
  clients: [
    {
      cle: "bassa",
      nom: "Mme Ngo Bassa",
      telephone: "237600000221",
      plafond: 50_000,
      tarif: "gros",
      note: "Revend au quartier Makepe",
    },
    { cle: "essomba", nom: "Paul Essomba", telephone: "237600000222", plafond: 15_000 },
    {
      cle: "cantine",
      nom: "Cantine Les Petits Pas",
      genre: "entreprise",
      contact: "Sœur Angèle",
      telephone: "237600000223",
      plafond: 120_000,
      tarif: "demiGros",
      niu: "M012600000224C",
    },
    { cle: "aicha", nom: "Aïcha Bouba", telephone: "237600000225", carte: "MV-000212" },
  ],
  promotions: [
    {
      nom: "La semaine des jus",
      produits: ["Jus d’ananas 1 L", "Soda orange 1 L"],
      remise: { type: "pourcentage", valeur: 10 },
    },
  ],
  devis: [
    {
      client: "bassa",
      objet: "Baptême",
      lignes: { "Jus d’ananas 1 L": 18, "Eau minérale 1,5 L": 36, "Soda orange 1 L": 18 },
    },
    { client: "essomba", objet: "Anniversaire", lignes: { "Bière blonde 65 cl": 48, "Soda orange 1 L": 12 } },
    {
      client: "cantine",
      objet: "Réserves de la cantine",
      lignes: { "Riz parfumé 5 kg": 8, "Huile végétale 1 L": 12, "Lait en poudre 400 g": 6 },
      transport: "Tricycle de Moussa",
    },
    {
      client: "aicha",
      objet: "Colis de fin de mois",
      lignes: { "Riz parfumé 5 kg": 4, "Sucre en morceaux 1 kg": 6, "Savon de ménage 400 g": 12 },
    },
    {
      client: "cantine",
      objet: "Goûters du mois",
      lignes: { "Lait concentré sucré 397 g": 24, "Farine de blé 1 kg": 20 },
    },
  ],
  activite: {
    horaires: [390, 1_200],
    ventes: [29, 24, 23, 22, 24, 22, 34],
    panier: 5,
    fond: 30_000,
    banque: 1_200_000,
    ecarts: { 12: -250, 8: 100, 3: -500 },
    notes: { 3: "Rendu de 500 F en trop à un client pressé." },
  },
};

/**
 * Pairs the fixed description with the story told on top of it. The names used in raconter are not
 * checked against the catalogue by the types, because they are ordinary strings, so a renamed
 * product has to be followed up here by hand.
 */
export const commerce: SecteurDemo = {
  metier: epicerie,
  // Each helper receives the same chronique and adds its own kind of event to it. The data passed
  // here is literal and nothing is drawn at random in this method, so the same rows are handed
  // over on each run.
  raconter(chronique) {
    // Each row gives a day, an amount and the reason. The three amounts come to 8,000 in total,
    // well under the cash float of 30,000 set in activite.
    depensesCaisse(chronique, [
      [12, 2_500, "Sachets d’emballage"],
      [6, 4_000, "Transport de marchandises"],
      [2, 1_500, "Recharge du compteur électrique"],
    ]);
    // Each row gives a day, a product name, a quantity and a cause. The 2.4 for tomatoes is
    // possible because they are sold by weight; eggs and oil are counted, so their losses stay
    // whole numbers. The quantities are small beside the stock in the catalogue: 2.4 of 18.5 for
    // tomatoes and 1 of 54 for oil.
    pertesStock(chronique, [
      [9, "Œufs (plateau de 30)", 1, "casse"],
      [4, "Tomates fraîches", 2.4, "peremption"],
      [1, "Huile végétale 1 L", 1, "casse"],
    ]);
    // A delivery, so it brings an address and a note along with its mode. The client is on the
    // demiGros tariff and the quantities reach its thresholds: 6 bags of rice where 5 are needed,
    // and 6 bottles of oil where 6 are needed. Lowering either below its threshold would leave the
    // order without an example of that tier. Sardines have no tier prices.
    mettreDeCote(chronique, {
      client: "cantine",
      minutes: 95,
      articles: { "Riz parfumé 5 kg": 6, "Huile végétale 1 L": 6, "Sardines à l’huile 125 g": 20 },
      mode: "livraison",
      adresse: "École Les Petits Pas, Bonamoussadi",
      note: "Appeler avant de livrer",
    });
    // The plain case beside the delivery: no mode, address or note is given. At list price the
    // basket is worth 2 × 2,650 + 3,500 = 8,800. A smaller minutes value than the first order
    // keeps the two apart in time.
    mettreDeCote(chronique, {
      client: "aicha",
      minutes: 40,
      articles: { "Lait en poudre 400 g": 2, "Couches taille 3 x24": 1 },
    });
  },
};
