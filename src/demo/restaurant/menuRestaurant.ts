/*
 * Describes the demo restaurant as plain data: settings, team, suppliers, menu, supplies, clients,
 * tables, promotion, quotes and activity. Small builders shape the repeated entries, and the
 * exported object joins the menu with the sales weights, clients and closing notes of the history
 * tables. Names are what holds it together: recipes, composed menus, quotes and the orders of the
 * demo refer to items by their exact French name, from which ids are derived. Renaming an item
 * therefore means changing it wherever it is mentioned, in the generators and tests too.
 */
import type { GroupeOptions } from "@/core/data/documents/catalogue";
import { cleDe, fourniture, idDe, type Metier, marchandise, prestation } from "../metier";
import { CLIENTS_DEMO, NOTES_CLOTURE_DEMO, POIDS_VENTES_DEMO } from "./tablesHistorique";

/**
 * Turns a record of choice names and supplements into an option group. Ids are derived from the
 * names, so renaming a group or a choice changes its id, and the choices keep the order in which
 * they are written. min and max bound how many may be taken.
 */
const groupe = (
  nom: string,
  min: number,
  max: number,
  choix: Readonly<Record<string, number>>,
): GroupeOptions => ({
  id: cleDe(nom),
  nom,
  min,
  max,
  choix: Object.entries(choix).map(([nom, supplement]) => ({ id: cleDe(nom), nom, supplement })),
});

/** A choice of a composed menu is served as the product of that name. */
const servis = (nom: string, produits: readonly string[]): GroupeOptions => ({
  id: cleDe(nom),
  nom,
  min: 1,
  max: 1,
  choix: produits.map((un) => ({ id: cleDe(un), nom: un, supplement: 0, produitId: idDe("produit", un) })),
});

/**
 * Exactly one must be picked, at no extra cost. These choices are labels only: unlike those of
 * servis they carry no produitId, even though the same names are also sold as separate side
 * dishes.
 */
const garniture = groupe("Accompagnement", 1, 1, {
  "Plantains frits": 0,
  Frites: 0,
  "Bâtons de manioc": 0,
  Miondo: 0,
});
/**
 * With a minimum of 0 the guest may leave this out, and at most one wish can be given.
 */
const piment = groupe("Piment", 0, 1, { "Sans piment": 0, "Piment à part": 0, "Bien pimenté": 0 });

/**
 * The numbers are price, cost and quantity left: "Bière blonde 65 cl" sells at 1,000, costs 620
 * and has 86 in stock. A crate holds 12 unless told otherwise; the two 33 cl beers pass 24. The
 * returnable bottle is found by an id derived from its name, which must stay the same as in the
 * fournitures below.
 */
const biere = (nom: string, photo: string, prix: number, cout: number, reste: number, casier = 12) =>
  marchandise(nom, prix, cout, reste, {
    photo,
    parVente: 3,
    article: {
      conditionnement: { nom: "casier", quantite: casier },
      emballageId: idDe("article", "Bouteille vide consignée"),
    },
  });

/**
 * A dish has no stock of its own but a recipe, whose quantities are in the unit of the supply: 0.5
 * of "Poulet" is half a piece, 0.35 of "Plantain mûr" is 350 g. Option groups are not a parameter,
 * so the grills that offer some add them by spreading the result.
 */
const plat = (nom: string, prix: number, image: string, recette: Readonly<Record<string, number>>) =>
  prestation(nom, prix, { photo: image, recette, parVente: 2 });

/** Given with a bottle of spirits. */
const diluant = {
  liqueurs: ["Bouteille de whisky", "Bouteille de cognac"].map((nom) => idDe("produit", nom)),
};

/**
 * The sections of the menu, 34 items in total, a number the tests check. A product may also serve
 * as an ingredient: "Whisky (verre)" takes 0.06 of a "Bouteille de whisky", so one bottle gives 16
 * full glasses. The station "chicha" is not a built-in choice of this file alone: its id must
 * match the poste declared in the settings below. "Boisson énergisante" starts with nothing left,
 * which gives the demo an item out of stock.
 */
const menu: Metier["rayons"] = [
  {
    nom: "Bières",
    fournisseur: "Dépôt de boissons Ndokoti",
    produits: [
      biere("Bière blonde 65 cl", "biere", 1_000, 620, 86),
      biere("Bière blonde premium 65 cl", "biere-premium", 1_200, 760, 64),
      biere("Bière ambrée 65 cl", "biere-ambree", 1_200, 750, 41),
      biere("Bière stout 60 cl", "biere-stout", 1_500, 980, 35),
      biere("Bière brune 33 cl", "biere-brune", 1_000, 600, 4, 24),
      biere("Bière légère citron 33 cl", "biere-citron", 1_000, 580, 37, 24),
    ],
  },
  {
    nom: "Sans alcool",
    fournisseur: "Dépôt de boissons Ndokoti",
    produits: [
      marchandise("Eau minérale", 700, 300, 52, {
        photo: "eau",
        parVente: 2,
        article: { conditionnement: { nom: "pack", quantite: 6 } },
      }),
      marchandise("Soda pamplemousse", 700, 380, 33, { photo: "soda", parVente: 2, diluant }),
      marchandise("Cola 33 cl", 700, 380, 45, { photo: "cola", parVente: 2, diluant }),
      prestation("Jus de foléré", 1_000, { photo: "jus", recette: { "Fleurs de foléré": 0.03 } }),
      marchandise("Boisson énergisante", 1_500, 850, 0),
    ],
  },
  {
    nom: "Spiritueux",
    fournisseur: "Cave du Littoral",
    produits: [
      marchandise("Bouteille de whisky", 45_000, 27_000, 5, { photo: "whisky", validation: true }),
      marchandise("Bouteille de cognac", 65_000, 41_000, 3, { photo: "whisky", validation: true }),
      prestation("Whisky (verre)", 3_000, { parVente: 2, recette: { "Bouteille de whisky": 0.06 } }),
      marchandise("Bouteille de champagne", 60_000, 38_000, 4, { photo: "champagne", validation: true }),
    ],
  },
  {
    nom: "Cocktails",
    produits: [
      prestation("Mojito", 3_500, { photo: "mojito", recette: { "Rhum blanc": 0.07 } }),
      prestation("Piña colada", 4_000, { photo: "pina-colada", recette: { "Rhum blanc": 0.07 } }),
      prestation("Cocktail maison Mavek", 4_500, { photo: "cocktail", recette: { "Rhum blanc": 0.09 } }),
    ],
  },
  {
    nom: "Grillades",
    station: "cuisine",
    produits: [
      { ...plat("Poisson braisé (bar)", 6_500, "poisson", { "Bar frais": 1 }), options: [garniture, piment] },
      { ...plat("Poulet braisé", 5_000, "poulet", { Poulet: 0.5 }), options: [garniture, piment] },
      { ...plat("Brochettes de soya (x5)", 2_500, "brochettes", { "Bœuf à brochettes": 0.3 }) },
      { ...plat("Porc braisé", 4_000, "porc", { Porc: 0.35 }), options: [garniture] },
    ],
  },
  {
    nom: "Plats",
    station: "cuisine",
    produits: [
      plat("Poulet DG", 6_000, "poulet-dg", { Poulet: 0.5, "Plantain mûr": 0.4 }),
      plat("Ndolé crevettes", 5_500, "ndole", { "Feuilles de ndolé": 0.25, Crevettes: 0.15 }),
      plat("Ailes de poulet", 3_500, "ailes", { Poulet: 0.25 }),
    ],
  },
  {
    nom: "Accompagnements",
    station: "cuisine",
    produits: [
      plat("Plantains frits", 1_000, "plantain", { "Plantain mûr": 0.35 }),
      plat("Frites", 1_000, "frites", { "Pommes de terre": 0.3 }),
      plat("Bâtons de manioc", 500, "manioc", { "Bâton de manioc": 2 }),
      plat("Miondo", 500, "manioc", { "Paquet de miondo": 1 }),
    ],
  },
  {
    nom: "Menus",
    station: "cuisine",
    produits: [
      prestation("Menu du jour", 6_500, {
        photo: "menu",
        formule: true,
        options: [
          servis("Plat du jour", ["Poulet DG", "Ndolé crevettes", "Ailes de poulet"]),
          servis("Boisson", ["Eau minérale", "Soda pamplemousse", "Jus de foléré"]),
        ],
      }),
    ],
  },
  {
    nom: "Chichas",
    station: "chicha",
    produits: [
      ...["Chicha menthe", "Chicha double pomme", "Chicha fruits rouges"].map((nom) =>
        prestation(nom, 5_000, {
          photo: "chicha",
          recette: { "Tabac à chicha": 0.02, "Charbon de coco": 0.1 },
        }),
      ),
      prestation("Recharge de charbon", 1_000, { recette: { "Charbon de coco": 0.05 } }),
    ],
  },
];

/**
 * Shared by the supplies bought at the market. The name has to be written as in the list of
 * fournisseurs, since it is the only link between the two.
 */
const marche = { fournisseur: "Marché Central, étal de Mama Régine" };
/**
 * Works like marche for the fish and shellfish; "Crevettes" spreads it to add an alert threshold
 * of its own.
 */
const port = { fournisseur: "Poissonnerie du Port" };

/**
 * The minimum stays undefined unless given; only "Salon VIP" sets one, at 50,000.
 */
const table = (nom: string, zone: string, places: number, minimum?: number) => ({
  nom,
  zone,
  places,
  minimum,
});

/**
 * Products get their sales weight here, by name: one missing from the table weighs 0.5, while a
 * listed 0 is kept, because ?? replaces only null and undefined. Client fields in champs are
 * spread last, so they win over the four before them. Tables 3 and 6 seat two, the other numbered
 * ones four, and the last terrace eight. Quotes name clients by their cle. Opening hours are
 * minutes of the day, 600 being 10:00, and their end must stay after the latest payment minute of
 * the generated history.
 */
export const restaurant: Metier = {
  reglages: {
    nom: "Le Baobab Lounge",
    ville: "Douala",
    fiscalite: {
      niu: "M012600000007B",
      rccm: "RC/DLA/2024/B/0107",
      adresse: "Rue des Palmiers, Akwa",
      telephone: "+237 6 00 00 01 00",
    },
    fidelite: { actif: true, palier: 1_000, seuil: 100, valeur: 5_000 },
    postes: [{ id: "chicha", nom: "Chicha", icone: "chicha", roles: ["barman", "serveur"] }],
    documents: { ticket: { message: "Merci de votre visite, à très bientôt !", pourboire: [5, 10] } },
  },
  equipe: [
    { nom: "Estelle Ndoumbé", role: "proprietaire", fonction: "Propriétaire", salaire: 0 },
    { nom: "Rodrigue Fokou", role: "gerant", fonction: "Gérant", salaire: 250_000 },
    { nom: "Solange Ekwalla", role: "caissier", fonction: "Caissière", salaire: 120_000 },
    { nom: "Brice Nkoulou", role: "serveur", fonction: "Chef de rang", salaire: 95_000 },
    { nom: "Fatimatou Bello", role: "serveur", fonction: "Serveuse", salaire: 85_000 },
    { nom: "Landry Essomba", role: "barman", fonction: "Barman", salaire: 110_000 },
    { nom: "Mama Béa Tchinda", role: "cuisinier", fonction: "Cheffe de cuisine", salaire: 150_000 },
    { nom: "Yvette Manga", role: "comptable", fonction: "Comptable", salaire: 140_000 },
  ],
  fournisseurs: [
    { nom: "Dépôt de boissons Ndokoti", telephone: "237600000201", delai: 1, delaiPaiement: 7 },
    { nom: "Cave du Littoral", telephone: "237600000202", delai: 3, delaiPaiement: 30 },
    { nom: "Marché Central, étal de Mama Régine", telephone: "237600000203", delai: 1 },
    { nom: "Poissonnerie du Port", telephone: "237600000204", delai: 1 },
  ],
  rayons: menu.map((rayon) => ({
    ...rayon,
    produits: rayon.produits.map((produit) => ({ ...produit, vente: POIDS_VENTES_DEMO[produit.nom] ?? 0.5 })),
  })),
  fournitures: [
    fourniture("Bouteille vide consignée", "bouteille", 150, 48, { article: { consigne: true } }),
    fourniture("Rhum blanc", "bouteille", 9_500, 3.4, { fournisseur: "Cave du Littoral" }),
    fourniture("Bar frais", "pièce", 2_800, 14, port),
    fourniture("Crevettes", "kg", 7_500, 2.6, { ...port, article: { seuil: 3 } }),
    fourniture("Poulet", "pièce", 2_600, 19.5, marche),
    fourniture("Bœuf à brochettes", "kg", 3_200, 6.3, marche),
    fourniture("Porc", "kg", 2_900, 7.2, marche),
    fourniture("Feuilles de ndolé", "kg", 1_500, 4.5, marche),
    fourniture("Plantain mûr", "kg", 450, 22.4, marche),
    fourniture("Pommes de terre", "kg", 500, 17.8, marche),
    fourniture("Bâton de manioc", "pièce", 100, 46, marche),
    fourniture("Paquet de miondo", "paquet", 200, 12, marche),
    fourniture("Fleurs de foléré", "kg", 1_800, 1.6, marche),
    fourniture("Tabac à chicha", "kg", 18_000, 0.8, { fournisseur: "Cave du Littoral" }),
    fourniture("Charbon de coco", "kg", 2_500, 5.5, { fournisseur: "Cave du Littoral" }),
  ],
  clients: CLIENTS_DEMO.map(([cle, nom, plafond, note, champs]) => ({ cle, nom, plafond, note, ...champs })),
  tables: [
    ...[1, 2, 3, 4, 5, 6, 7, 8].map((n) => table(`Table ${n}`, "Salle", n % 3 ? 4 : 2)),
    ...[1, 2, 3, 4, 5].map((n) => table(`Terrasse ${n}`, "Terrasse", n === 5 ? 8 : 4)),
    table("Salon VIP", "Lounge", 10, 50_000),
    table("Alcôve", "Lounge", 6),
    table("Bar 1", "Comptoir", 2),
    table("Bar 2", "Comptoir", 2),
  ],
  promotions: [
    {
      nom: "Happy hour",
      debut: "17:00",
      fin: "19:00",
      categories: ["Cocktails"],
      remise: { type: "pourcentage", valeur: 20 },
    },
  ],
  devis: [
    {
      client: "societe",
      objet: "Cocktail des partenaires",
      lignes: { "Brochettes de soya (x5)": 20, "Jus de foléré": 30 },
    },
    { client: "equipe", objet: "Finale du tournoi", lignes: { "Bière blonde 65 cl": 36, "Porc braisé": 10 } },
    {
      client: "famille",
      objet: "Repas de communion",
      lignes: { "Poulet DG": 8, "Ndolé crevettes": 6, "Eau minérale": 12 },
    },
    {
      client: "societe",
      objet: "Déjeuner du conseil",
      lignes: { "Poisson braisé (bar)": 8, "Plantains frits": 8 },
    },
    {
      client: "famille",
      objet: "Anniversaire des parents",
      lignes: { "Poulet braisé": 10, Frites: 10, "Cola 33 cl": 20 },
    },
  ],
  activite: {
    horaires: [600, 1_432],
    ventes: [26, 18, 15, 13, 13, 20, 28],
    panier: 4,
    fond: 50_000,
    banque: 900_000,
    ecarts: { 11: 500, 6: -1_500, 1: -10_000 },
    notes: NOTES_CLOTURE_DEMO,
  },
};
