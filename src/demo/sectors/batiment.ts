/*
 * Supplies the demo of a hardware store for builders: its staff, suppliers, departments,
 * customers, quotes and trading pattern. Nearly all of it is data. The exported object passes the
 * business on, and its raconter adds a few expenses and breakages to a chronique. Everything is
 * linked by exact names, so a product or supplier renamed in one place must be renamed wherever it
 * is quoted.
 */
import { type Metier, marchandise, prestation } from "../metier";
import { depensesCaisse, pertesStock, type SecteurDemo } from "./activitesDemo";

/**
 * Quotes point to customers by cle and to products by name; each rayon names one of the
 * fournisseurs. The order of clients matters wherever reglementsArdoises runs: first and third
 * would pay half their tab in cash, the second all of it by mobile money. In activite, ventes is
 * indexed by the day modulo 7, so days 5 and 12 have 4 sales and days 6 and 13 have 21. A fond of
 * 60,000 is what depensesCaisse leaves in the drawer when it sends the surplus to the safe.
 */
const quincaillerie: Metier = {
  reglages: {
    nom: "Quincaillerie du Rond-Point",
    ville: "Yaoundé",
    fiscalite: {
      niu: "M012600000042Q",
      rccm: "RC/YAE/2019/B/0442",
      adresse: "Rond-point Nlongkak",
      telephone: "+237 6 00 00 02 70",
    },
    documents: { conditions: "Marchandise vérifiée à l’enlèvement. Devis valable dans la limite du stock." },
  },
  equipe: [
    { nom: "Gaston Onana", role: "proprietaire", fonction: "Propriétaire", salaire: 0 },
    { nom: "Thérèse Biya’a", role: "gerant", fonction: "Gérante", salaire: 200_000 },
    { nom: "Alain Meka", role: "caissier", fonction: "Caissier", salaire: 105_000 },
    { nom: "Souleymane Diallo", role: "serveur", fonction: "Magasinier", salaire: 90_000 },
    { nom: "Junior Ateba", role: "serveur", fonction: "Vendeur", salaire: 85_000 },
  ],
  fournisseurs: [
    { nom: "Cimenterie des Grands Fleuves", telephone: "237600000271", delai: 2, delaiPaiement: 15 },
    { nom: "Métaux et Tôles d’Afrique", telephone: "237600000272", delai: 4, delaiPaiement: 30 },
    { nom: "Comptoir Électrique du Centre", telephone: "237600000273", delai: 3, delaiPaiement: 30 },
  ],
  rayons: [
    {
      nom: "Gros œuvre",
      fournisseur: "Cimenterie des Grands Fleuves",
      produits: [
        marchandise("Ciment 42,5, sac de 50 kg", 5_400, 4_050, 220, {
          vente: 7,
          parVente: 12,
          prixGros: { demiGros: { prix: 5_250, aPartirDe: 20 }, gros: { prix: 5_150, aPartirDe: 100 } },
          article: { seuil: 80 },
        }),
        marchandise("Fer à béton 10 mm, barre de 12 m", 4_900, 3_500, 145, { vente: 4, parVente: 10 }),
        marchandise("Parpaing de 15", 350, 220, 640, { vente: 3, parVente: 40, article: { seuil: 200 } }),
        marchandise("Sable fin, brouette", 1_500, 750, 60, { vente: 2, parVente: 5 }),
      ],
    },
    {
      nom: "Toiture",
      fournisseur: "Métaux et Tôles d’Afrique",
      produits: [
        marchandise("Tôle ondulée 3 m", 6_800, 4_600, 92, { vente: 3, parVente: 8 }),
        marchandise("Pointes de tôle, kg", 1_800, 1_050, 41.5, { vente: 3, parPoids: true }),
        marchandise("Chevron 4 m", 2_700, 1_680, 15, { vente: 2, parVente: 6, article: { seuil: 30 } }),
      ],
    },
    {
      nom: "Plomberie",
      fournisseur: "Métaux et Tôles d’Afrique",
      produits: [
        marchandise("Tuyau PVC 32 mm", 900, 490, 132, { vente: 3, parVente: 4, parPoids: true, mesure: "m" }),
        marchandise("Coude PVC 32 mm", 250, 115, 88, { vente: 4, parVente: 6 }),
        marchandise("Robinet de puisage", 3_500, 1_840, 18, { vente: 2 }),
        marchandise("Lavabo céramique blanc", 24_000, 14_000, 4, { vente: 0.5 }),
      ],
    },
    {
      nom: "Électricité",
      fournisseur: "Comptoir Électrique du Centre",
      codes: true,
      produits: [
        marchandise("Fil électrique 2,5 mm²", 450, 245, 410, {
          vente: 3,
          parVente: 10,
          parPoids: true,
          mesure: "m",
          article: { conditionnement: { nom: "rouleau", quantite: 100 } },
        }),
        marchandise("Disjoncteur 16 A", 4_200, 2_350, 16, { vente: 2 }),
        marchandise("Ampoule LED 12 W", 1_200, 590, 74, { vente: 5, parVente: 4 }),
        marchandise("Prise double encastrée", 1_500, 750, 0, { vente: 3, parVente: 4 }),
      ],
    },
    {
      nom: "Peinture et carrelage",
      fournisseur: "Comptoir Électrique du Centre",
      produits: [
        marchandise("Peinture à eau blanche", 2_600, 1_510, 96, {
          vente: 2,
          parVente: 5,
          parPoids: true,
          mesure: "l",
        }),
        marchandise("Carreau grès 40 × 40", 5_800, 3_450, 118, {
          vente: 2,
          parVente: 4,
          parPoids: true,
          mesure: "m2",
        }),
        marchandise("Rouleau à peinture", 1_800, 880, 23, { vente: 2 }),
      ],
    },
    {
      nom: "Outillage",
      fournisseur: "Comptoir Électrique du Centre",
      codes: true,
      produits: [
        marchandise("Marteau de maçon", 4_500, 2_450, 12, { vente: 1 }),
        marchandise("Brouette renforcée", 32_000, 19_500, 5, { vente: 0.5 }),
        marchandise("Cadenas 50 mm", 3_000, 1_430, 21, { vente: 2 }),
        prestation("Livraison sur chantier", 10_000, { vente: 0.6 }),
      ],
    },
  ],
  clients: [
    {
      cle: "batir",
      nom: "Bâtir Ensemble SARL",
      genre: "entreprise",
      contact: "Ing. Marcel Tsafack",
      telephone: "237600000281",
      niu: "M012600000281B",
      adresse: "Chantier Odza, lot 14",
      plafond: 1_500_000,
      tarif: "gros",
    },
    {
      cle: "macon",
      nom: "Félix Awono, maçon",
      telephone: "237600000282",
      plafond: 150_000,
      tarif: "demiGros",
    },
    {
      cle: "eglise",
      nom: "Paroisse Sainte-Anne",
      genre: "entreprise",
      telephone: "237600000283",
      plafond: 300_000,
    },
  ],
  devis: [
    {
      client: "eglise",
      objet: "Réfection de la toiture",
      lignes: { "Tôle ondulée 3 m": 48, "Chevron 4 m": 30 },
    },
    {
      client: "macon",
      objet: "Salle d’eau",
      lignes: { "Lavabo céramique blanc": 1, "Robinet de puisage": 2, "Coude PVC 32 mm": 12 },
    },
    {
      client: "batir",
      objet: "Villa Odza : fondations",
      lignes: { "Ciment 42,5, sac de 50 kg": 60, "Fer à béton 10 mm, barre de 12 m": 40 },
      transport: "Camion benne, chauffeur Idrissou",
    },
    {
      client: "eglise",
      objet: "Éclairage de la cour",
      lignes: { "Ampoule LED 12 W": 24, "Disjoncteur 16 A": 3 },
    },
    {
      client: "batir",
      objet: "Villa Odza : électricité",
      lignes: { "Disjoncteur 16 A": 12, "Ampoule LED 12 W": 30, "Prise double encastrée": 24 },
    },
  ],
  activite: {
    horaires: [390, 1_050],
    ventes: [18, 17, 16, 16, 17, 4, 21],
    panier: 3,
    fond: 60_000,
    banque: 3_500_000,
    ecarts: { 8: -1_000 },
  },
};

/**
 * Quantities at the counter come from parVente, as prendre reads it. The blocks, with 40, sell up
 * to 40 at a time, or up to 120 in steps of three to a customer with a tarif, if no sales unit
 * applies. The electric wire, with 10 and a mesure, sells in whole metres up to 40. The roofing
 * nails have neither, so they go in quarters up to 1. Raising a parVente therefore empties the
 * stock faster than its number suggests, above all for products sold by measure.
 */
export const batiment: SecteurDemo = {
  metier: quincaillerie,
  // The sales of the counter are not started here; this adds only what is particular to the trade.
  // Both calls plan their events through prevoir, each with its own day, so the entries need not
  // be listed in date order.
  raconter(chronique) {
    // Each row is a day before the installation, an amount and a reason, all taken from the drawer
    // at the same minute of the day. The call also brings in 20,000 of change on day 9 and sends
    // the surplus to the safe on days 10 and 3, so emptying the list would not remove those
    // movements.
    depensesCaisse(chronique, [
      [12, 8_000, "Carburant du camion"],
      [5, 3_500, "Manutention d’un arrivage"],
    ]);
    // The quantity is in the unit in which the product is sold: 1.5 square metres of tiles, which
    // are sold by measure, but 12 whole blocks. Each row becomes a stock movement and a journal
    // entry in the manager's name, and no cash moves.
    pertesStock(chronique, [
      [9, "Carreau grès 40 × 40", 1.5, "casse"],
      [3, "Parpaing de 15", 12, "casse"],
    ]);
  },
};
