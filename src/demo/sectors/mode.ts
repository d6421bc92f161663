/*
 * Builds the demo of a clothing shop: a catalogue of models by size and colour, accessories, cloth
 * by the metre and second-hand clothes, with a few events of its own. The story opens and closes
 * bales of used clothes, sells single pieces at varying prices, takes back a faulty bag and puts
 * goods aside against a deposit. Second-hand sales carry no reference to a bale; the two agree
 * only through the category and the dates, so these should be changed together.
 */
import type { Balle, FinBalle } from "@/core/data/documents/stock";
import { entreeBalle } from "@/writers/stock/inventaires";
import { tirerEntier } from "../generateurAleatoire";
import { idDe, type Metier, marchandise, prestation } from "../metier";
import { depensesCaisse, mettreDeCote, type SecteurDemo } from "./activitesDemo";

/**
 * The four sections for clothes and shoes list no products of their own; the entries of modeles
 * belong to them through rayon, which must repeat the section name exactly. The second-hand
 * articles have vente: 0 and an open price, and raconter sells them one by one.
 */
const boutique: Metier = {
  reglages: {
    nom: "Maison Wax & Chic",
    ville: "Douala",
    fiscalite: { niu: "M012600000031W", adresse: "Rue Joffre, Akwa" },
    fidelite: { actif: true, palier: 1_000, seuil: 200, valeur: 5_000 },
    documents: { ticket: { echange: "Échange possible sous 7 jours, article non porté et ticket en main." } },
  },
  equipe: [
    { nom: "Irène Moukoko", role: "proprietaire", fonction: "Créatrice", salaire: 0 },
    { nom: "Danielle Kotto", role: "gerant", fonction: "Gérante", salaire: 160_000 },
    { nom: "Prisca Essome", role: "caissier", fonction: "Caissière", salaire: 90_000 },
    { nom: "Yann Tabi", role: "serveur", fonction: "Conseiller de vente", salaire: 80_000 },
  ],
  fournisseurs: [
    { nom: "Tissus et Confection de Lomé", telephone: "237600000251", delai: 6, delaiPaiement: 30 },
    { nom: "Import Chaussures Congo", telephone: "237600000252", delai: 8, delaiPaiement: 15 },
  ],
  rayons: [
    { nom: "Robes", fournisseur: "Tissus et Confection de Lomé", produits: [] },
    { nom: "Chemises et hauts", fournisseur: "Tissus et Confection de Lomé", produits: [] },
    { nom: "Pantalons", fournisseur: "Tissus et Confection de Lomé", produits: [] },
    { nom: "Chaussures", fournisseur: "Import Chaussures Congo", produits: [] },
    {
      nom: "Accessoires",
      fournisseur: "Import Chaussures Congo",
      codes: true,
      produits: [
        marchandise("Sac à main tressé", 12_500, 7_200, 8, { vente: 2 }),
        marchandise("Ceinture en cuir", 6_000, 3_100, 14, { vente: 2 }),
        marchandise("Collier de perles", 4_500, 1_900, 17, { vente: 2.5 }),
        marchandise("Foulard en wax", 2_500, 1_200, 22, { vente: 4, parVente: 2 }),
        marchandise("Montre bracelet métal", 15_000, 9_000, 5, { vente: 1, garantieMois: 6 }),
      ],
    },
    {
      nom: "Tissus au mètre",
      fournisseur: "Tissus et Confection de Lomé",
      produits: [
        marchandise("Pagne wax imprimé", 2_000, 1_250, 84, { parPoids: true, mesure: "m", vente: 3 }),
        marchandise("Dentelle brodée", 4_500, 2_900, 36.5, { parPoids: true, mesure: "m", vente: 1.5 }),
      ],
    },
    {
      nom: "Friperie",
      produits: [
        prestation("Chemise de friperie", 1_500, { prixLibre: true, vente: 0 }),
        prestation("Jean de friperie", 2_500, { prixLibre: true, vente: 0 }),
      ],
    },
  ],
  modeles: [
    {
      nom: "Robe wax Ama",
      rayon: "Robes",
      prix: 18_000,
      cout: 9_500,
      tailles: ["S", "M", "L", "XL"],
      couleurs: ["Bleu", "Orange"],
      restes: [3, 4, 5, 3, 0, 4, 3],
      vente: 0.5,
    },
    {
      nom: "Robe longue Sira",
      rayon: "Robes",
      prix: 25_000,
      cout: 13_000,
      tailles: ["M", "L", "XL"],
      couleurs: ["Vert", "Noir"],
      restes: [3, 4, 3, 4, 1],
      vente: 0.3,
    },
    {
      nom: "Chemise lin homme",
      rayon: "Chemises et hauts",
      prix: 12_000,
      cout: 6_200,
      tailles: ["M", "L", "XL"],
      couleurs: ["Blanc", "Beige"],
      restes: [4, 3, 2, 5],
      vente: 0.6,
    },
    {
      nom: "T-shirt coton",
      rayon: "Chemises et hauts",
      prix: 4_500,
      cout: 2_100,
      tailles: ["S", "M", "L"],
      couleurs: ["Blanc", "Noir", "Rouge"],
      restes: [6, 4, 8, 5, 3, 7],
      vente: 0.9,
    },
    {
      nom: "Pantalon chino",
      rayon: "Pantalons",
      prix: 13_500,
      cout: 7_000,
      tailles: ["38", "40", "42", "44"],
      couleurs: ["Beige", "Bleu marine"],
      restes: [3, 4, 5, 3, 2],
      vente: 0.4,
    },
    {
      nom: "Sandales tressées",
      rayon: "Chaussures",
      prix: 9_500,
      cout: 5_000,
      tailles: ["37", "38", "39", "40", "41"],
      couleurs: ["Marron"],
      restes: [2, 3, 4, 2, 0],
      vente: 0.6,
    },
    {
      nom: "Baskets de ville",
      rayon: "Chaussures",
      prix: 22_000,
      cout: 13_500,
      tailles: ["40", "41", "42", "43", "44"],
      couleurs: ["Blanc", "Noir"],
      restes: [2, 3, 4, 3, 3, 0],
      vente: 0.3,
    },
  ],
  clients: [
    {
      cle: "carole",
      nom: "Carole Ebongue",
      telephone: "237600000261",
      plafond: 30_000,
      anniversaireDans: 4,
    },
    { cle: "ruth", nom: "Ruth Nsangou", telephone: "237600000262" },
    { cle: "patrick", nom: "Patrick Eyango", telephone: "237600000263", carte: "MV-000331" },
  ],
  promotions: [
    { nom: "Soldes chaussures", categories: ["Chaussures"], remise: { type: "pourcentage", valeur: 15 } },
  ],
  devis: [
    {
      client: "carole",
      objet: "Cadeaux de mariage",
      lignes: { "Foulard en wax": 20, "Collier de perles": 6 },
    },
    { client: "patrick", objet: "Tenues d’accueil", lignes: { "Ceinture en cuir": 8, "Foulard en wax": 8 } },
    { client: "ruth", objet: "Pagnes de la chorale", lignes: { "Pagne wax imprimé": 30 } },
    {
      client: "ruth",
      objet: "Uniformes de la troupe",
      lignes: { "Pagne wax imprimé": 24, "Dentelle brodée": 10 },
    },
    { client: "carole", objet: "Sacs des demoiselles d’honneur", lignes: { "Sac à main tressé": 5 } },
  ],
  activite: {
    horaires: [480, 1_170],
    ventes: [15, 11, 10, 9, 9, 6, 18],
    panier: 3,
    fond: 30_000,
    banque: 1_500_000,
    ecarts: { 9: -500 },
  },
};

/** Second-hand pieces, each at the price that it fetched. */
const FRIPERIE: readonly (readonly [nom: string, prix: readonly [number, number]])[] = [
  ["Chemise de friperie", [1_000, 2_500]],
  ["Jean de friperie", [2_000, 4_500]],
];

export const mode: SecteurDemo = {
  metier: boutique,
  raconter(chronique) {
    // The manager signs for the bales; the sales further down pass no author.
    const parId = chronique.gerant;
    // Derived from the section name, so the text must stay equal to that of the Friperie section
    // in the catalogue.
    const categorieId = idDe("categorie", "Friperie");
    // Records a bale received at 08:20 UTC, both in the journal and as a document, and returns the
    // document so that its id can serve to close it. jour counts days back, and cout is for the
    // whole bale, not for a piece.
    const balle = (numero: string, nom: string, jour: number, cout: number, pieces: number) => {
      const le = chronique.instant(jour, 500);
      const champs = {
        numero,
        nom,
        categorieId,
        cout,
        pieces,
        fournisseur: "Marché de gros de Mboppi",
        parId,
      };
      chronique.journal(le, entreeBalle(champs, parId));
      return chronique.noter<Balle>("balle", `demo-${numero}`, le, champs);
    };
    // Opened on day 34 and closed on day 15, the day before the next bale comes in, so the two do
    // not overlap.
    const ancienne = balle("B-001", "Chemises d’été", 34, 65_000, 80);
    // The closing reuses the bale's id, so a bale has one closing. Its figures are fixed, not
    // added up from sales: 77 of the 80 pieces brought in 128,500 against a cost of 65,000, a gain
    // of 63,500.
    chronique.noter<FinBalle>("balle_fin", ancienne._id, chronique.instant(15, 540), {
      balleId: ancienne._id,
      ca: 128_500,
      pieces: 77,
      parId,
    });
    // Opens on day 14 at minute 500, ahead of the first second-hand sale at minute 640 that day.
    // No closing is noted, so it stays open throughout the sales below.
    balle("B-002", "Chemises et jeans, premier choix", 14, 90_000, 70);
    // Each article is sold once on even days and twice on odd ones, as slice keeps one or both
    // minutes. Days 14 to 0 give 8 + 2 × 7 = 22 sales of each, 44 in all, which fits in the 70
    // pieces of the open bale. The shifts by i keep the two articles from selling at the same
    // minute.
    for (let jour = 14; jour >= 0; jour--)
      for (const [i, [nom, [min, max]]] of FRIPERIE.entries())
        for (const minute of [640 + i * 47, 1_010 + i * 31].slice(0, 1 + (jour % 2)))
          chronique.prevoir(chronique.instant(jour, minute), (le) => {
            // Drawing in units of 500 keeps prices round: the bounds 1,000 and 2,500 become 2 and
            // 5, so a shirt goes for 1,000, 1,500, 2,000 or 2,500. Bounds in FRIPERIE must
            // therefore be multiples of 500.
            const prix = tirerEntier(chronique.tirer, min / 500, max / 500) * 500;
            // prix stands after the spread so that it replaces the price the article came with.
            chronique.vendre(le, [{ ...chronique.article(nom, le), prix }]);
          });
    chronique.prevoir(chronique.instant(6, 700), (le) => {
      const vente = chronique.vendre(le, [chronique.article("Sac à main tressé", le)], { mode: "especes" });
      // The return is scheduled inside the sale because it needs vente. It comes 25 hours later,
      // within the 7 days that the ticket text allows for an exchange.
      chronique.prevoir(chronique.instant(5, 760), (retour) =>
        chronique.reprendre(vente, retour, "Fermoir défectueux"),
      );
    });
    // A variant is named by model, size and colour, in that order and with the same separators. At
    // list price the two articles make 25,000 + 4,500 = 29,500, so the deposit of 10,000 leaves
    // 19,500 to pay.
    mettreDeCote(chronique, {
      client: "ruth",
      jour: 6,
      articles: { "Robe longue Sira · L · Vert": 1, "Collier de perles": 1 },
      echeance: 9,
      acompte: 10_000,
    });
    mettreDeCote(chronique, {
      client: "carole",
      jour: 3,
      articles: { "Baskets de ville · 42 · Blanc": 1 },
      echeance: 20,
      acompte: 8_000,
    });
    depensesCaisse(chronique, [
      [11, 6_000, "Cintres et housses"],
      [4, 3_000, "Retouche d’une robe abîmée"],
    ]);
  },
};
