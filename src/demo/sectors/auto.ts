/*
 * Supplies the demo of a car garage with a wash: the business itself, its repair jobs at various
 * stages, and a run of washes. Product names tie the pieces together, since quotes, repairs,
 * washes and losses all name items of the catalogue by their exact text. The exported object hands
 * over the business as data, and its raconter then adds the workshop jobs, the expenses and one
 * breakage to a chronique. Days count backwards, with 0 as the day of the installation.
 */
import type { StatutTravail } from "@/domain/workshop/travaux";
import { type Metier, marchandise, prestation } from "../metier";
import { depensesCaisse, pertesStock, type SecteurDemo } from "./activitesDemo";
import { suivreTravaux, type TravailDemo } from "./travauxDemo";

/**
 * Relations are made by text: a rayon names its fournisseur, a devis names a customer by cle and
 * its items by product name, so a renaming must be carried through. In activite, ventes is read
 * with the day modulo 7: index 5 makes days 5 and 12 the quietest with 3 sales, index 6 makes days
 * 6 and 13 the busiest with 13. The washes and the hour of labour have a vente of 0, as they are
 * sold through the jobs below and not drawn at the counter.
 */
const garage: Metier = {
  reglages: {
    nom: "Garage Étoile du Sud",
    ville: "Libreville",
    parametres: { pays: "GA", fuseau: "Africa/Libreville" },
    fiscalite: { taux: 18, niu: "7260064G", rccm: "RG/LBV/2020B0664", adresse: "PK8, route nationale" },
  },
  equipe: [
    { nom: "Aristide Ondo Mba", role: "proprietaire", fonction: "Chef de garage", salaire: 0 },
    { nom: "Huguette Nzé", role: "gerant", fonction: "Gérante", salaire: 260_000 },
    { nom: "Rose Moussavou", role: "caissier", fonction: "Caissière", salaire: 150_000 },
    { nom: "Steeve Obiang", role: "serveur", fonction: "Mécanicien", salaire: 190_000 },
    { nom: "Abdou Touré", role: "serveur", fonction: "Électricien auto", salaire: 185_000 },
    { nom: "Kevin Mboumba", role: "serveur", fonction: "Laveur", salaire: 110_000 },
  ],
  fournisseurs: [
    { nom: "Pièces Auto de l’Estuaire", telephone: "24166000321", delai: 1, delaiPaiement: 30 },
    { nom: "Lubrifiants du Golfe", telephone: "24166000322", delai: 2, delaiPaiement: 15 },
  ],
  rayons: [
    {
      nom: "Huiles et entretien",
      fournisseur: "Lubrifiants du Golfe",
      codes: true,
      produits: [
        marchandise("Huile moteur 10W40 (5 L)", 19_500, 14_200, 22, { vente: 4 }),
        marchandise("Huile moteur 15W40 au litre", 4_000, 2_700, 64, {
          vente: 2,
          parVente: 3,
          parPoids: true,
          mesure: "l",
        }),
        marchandise("Liquide de refroidissement 1 L", 3_500, 2_100, 26, { vente: 3 }),
        marchandise("Liquide de frein 500 ml", 4_500, 2_900, 14, { vente: 2 }),
      ],
    },
    {
      nom: "Pièces",
      fournisseur: "Pièces Auto de l’Estuaire",
      produits: [
        marchandise("Filtre à huile", 5_500, 3_400, 31, { vente: 3 }),
        marchandise("Filtre à air", 7_500, 4_700, 18, { vente: 2 }),
        marchandise("Plaquettes de frein avant", 24_000, 16_500, 9, { vente: 1.2, garantieMois: 3 }),
        marchandise("Bougie d’allumage", 3_500, 2_000, 44, { vente: 3, parVente: 4 }),
        marchandise("Batterie 12 V 60 Ah", 68_000, 51_000, 3, {
          vente: 0.6,
          garantieMois: 12,
          article: { seuil: 4 },
        }),
        marchandise("Pneu 195/65 R15", 52_000, 39_500, 12, { vente: 0.7, parVente: 2 }),
        marchandise("Courroie de distribution", 28_000, 18_500, 0, { vente: 0.5 }),
      ],
    },
    {
      nom: "Main-d’œuvre",
      produits: [
        prestation("Vidange complète", 10_000, { vente: 1 }),
        prestation("Diagnostic électronique", 15_000, { vente: 1 }),
        prestation("Main-d’œuvre, heure", 12_000, { vente: 0 }),
        prestation("Montage et équilibrage d’un pneu", 4_000, { vente: 1, parVente: 4 }),
      ],
    },
    {
      nom: "Lavage",
      produits: [
        prestation("Lavage extérieur", 3_000, { vente: 0 }),
        prestation("Lavage complet", 6_000, { vente: 0 }),
        prestation("Lavage complet 4x4", 9_000, { vente: 0 }),
      ],
    },
  ],
  clients: [
    {
      cle: "taxis",
      nom: "Coopérative des taxis du PK8",
      genre: "entreprise",
      contact: "M. Boussougou",
      telephone: "24166000331",
      plafond: 600_000,
      niu: "7260031T",
    },
    { cle: "ella", nom: "Mme Ella Nguema", telephone: "24166000332", plafond: 50_000 },
    { cle: "franck", nom: "Franck Bivigou", telephone: "24166000333" },
  ],
  devis: [
    {
      client: "taxis",
      objet: "Pneus de quatre taxis",
      lignes: { "Pneu 195/65 R15": 8, "Montage et équilibrage d’un pneu": 8 },
    },
    {
      client: "franck",
      objet: "Freins avant",
      lignes: { "Plaquettes de frein avant": 1, "Main-d’œuvre, heure": 2 },
    },
    {
      client: "taxis",
      objet: "Vidanges de la flotte",
      lignes: { "Huile moteur 10W40 (5 L)": 6, "Filtre à huile": 6, "Vidange complète": 6 },
    },
    {
      client: "ella",
      objet: "Révision des 60 000 km",
      lignes: { "Filtre à air": 1, "Bougie d’allumage": 4, "Main-d’œuvre, heure": 2 },
    },
    { client: "taxis", objet: "Batteries de la flotte", lignes: { "Batterie 12 V 60 Ah": 4 } },
  ],
  activite: {
    horaires: [420, 1_050],
    ventes: [12, 10, 10, 9, 9, 3, 13],
    panier: 3,
    fond: 60_000,
    banque: 2_400_000,
    ecarts: { 6: 500 },
  },
};

/**
 * Returns the data wrapped in a vehicule field so that it can be spread straight into a job. The
 * fuel level defaults to half, which is what the jobs giving no third argument get.
 */
const vehicule = (annee: string, km: number, carburant = "moitie") => ({
  vehicule: { annee, km, carburant },
});
/**
 * The whole path of a repair, in order. A job still in progress lists its own shorter path, and
 * its last entry is where it stands now.
 */
const TERMINE: readonly StatutTravail[] = ["diagnostic", "devis", "accepte", "enCours", "pret", "retire"];

/**
 * Goes from day 12 to today, each job stopped at a different point: two collected, one waiting for
 * a part, one ready, one at the quote stage and one with no step yet. client is a key of
 * garage.clients or, for someone not listed there, a full name such as "Hôtel du Cap". The keys of
 * travaux must be product names of the garage. A part outside the catalogue goes in pieces with
 * its own price, like the suspension joint at 35,000.
 */
const REPARATIONS: readonly TravailDemo[] = [
  {
    objet: "Berline grise",
    reference: "GA 214 AB",
    client: "taxis",
    jour: 12,
    promis: 1,
    etapes: TERMINE,
    probleme: "Vidange et freins",
    ...vehicule("2014", 218_400),
    travaux: {
      "Vidange complète": 1,
      "Huile moteur 10W40 (5 L)": 1,
      "Filtre à huile": 1,
      "Plaquettes de frein avant": 1,
    },
    rappel: { motif: "Vidange", km: 225_000 },
  },
  {
    objet: "4x4 blanc",
    reference: "GA 903 CD",
    client: "ella",
    jour: 8,
    promis: 2,
    etapes: TERMINE,
    probleme: "Bruit à l’avant droit",
    ...vehicule("2018", 96_250, "troisQuarts"),
    garantieJours: 90,
    entretien: { motif: "Contrôle du train avant", dans: 5 },
    travaux: { "Diagnostic électronique": 1, "Main-d’œuvre, heure": 3 },
    pieces: [{ nom: "Rotule de suspension", prix: 35_000, qte: 2, qualite: "origine" }],
  },
  {
    objet: "Citadine rouge",
    reference: "GA 551 EF",
    client: "franck",
    jour: 4,
    promis: 6,
    probleme: "Distribution à refaire",
    ...vehicule("2011", 174_900, "quart"),
    travaux: { "Courroie de distribution": 1, "Main-d’œuvre, heure": 4 },
    etapes: ["diagnostic", "devis", "accepte", "attentePiece"],
  },
  {
    objet: "Taxi jaune",
    reference: "GA 087 GH",
    client: "taxis",
    jour: 2,
    promis: 2,
    probleme: "Ne démarre plus le matin",
    ...vehicule("2013", 305_100),
    travaux: { "Batterie 12 V 60 Ah": 1, "Diagnostic électronique": 1 },
    etapes: ["diagnostic", "accepte", "enCours", "pret"],
  },
  {
    objet: "Pick-up noir",
    reference: "GA 640 JK",
    client: "Hôtel du Cap",
    telephone: "24166000341",
    jour: 1,
    probleme: "Climatisation faible",
    promis: 3,
    ...vehicule("2019", 88_700),
    travaux: { "Diagnostic électronique": 1 },
    etapes: ["diagnostic", "devis"],
  },
  {
    objet: "Berline bleue",
    reference: "GA 318 LM",
    client: "Mme Rolande Ntoutoume",
    jour: 0,
    promis: 1,
    probleme: "Voyant moteur allumé",
    ...vehicule("2016", 131_050, "plein"),
    travaux: { "Diagnostic électronique": 1 },
  },
];

/**
 * Builds a wash as a small job. The plate serves as both customer and reference, and formule is
 * both the description and the one product sold, so it must be a catalogue name. Day 0 is falsy,
 * so today's washes get a rythme of 0.1 and past ones 0.4.
 */
const lavage = (
  plaque: string,
  formule: string,
  jour: number,
  etapes?: readonly StatutTravail[],
): TravailDemo => ({
  lavage: true,
  objet: "Véhicule",
  probleme: formule,
  client: plaque,
  reference: plaque,
  travaux: { [formule]: 1 },
  jour,
  etapes,
  rythme: jour ? 0.4 : 0.1,
});

/**
 * A wash skips diagnosis and quote and goes straight to work.
 */
const LAVE: readonly StatutTravail[] = ["enCours", "pret", "retire"];

export const auto: SecteurDemo = {
  metier: garage,
  raconter(chronique) {
    suivreTravaux(chronique, "OT", REPARATIONS);
    // Ten past days with two washes each, then three for today at different stages: ready, under
    // way and not started, 23 in all. The rank i varies plates and formulas without any random
    // draw. For i = 3, day 9, it gives GA 303 NP with the complete wash and GA 756 QR with the 4x4
    // one. The different endings, NP and QR, keep the two series of plates apart.
    suivreTravaux(chronique, "L", [
      ...[13, 11, 10, 9, 7, 6, 5, 3, 2, 1].flatMap((jour, i) => [
        lavage(`GA ${120 + i * 61} NP`, i % 2 ? "Lavage complet" : "Lavage extérieur", jour, LAVE),
        lavage(`GA ${705 + i * 17} QR`, i % 3 ? "Lavage extérieur" : "Lavage complet 4x4", jour, LAVE),
      ]),
      lavage("GA 441 ST", "Lavage complet", 0, ["enCours", "pret"]),
      lavage("GA 902 UV", "Lavage complet 4x4", 0, ["enCours"]),
      lavage("GA 275 WX", "Lavage extérieur", 0),
    ]);
    // depensesCaisse also adds the change brought back on day 9 and the transfers to the safe on
    // days 10 and 3, so this call is needed for more than the two expenses listed.
    depensesCaisse(chronique, [
      [10, 5_000, "Savon et éponges de lavage"],
      [4, 8_000, "Essai routier, carburant"],
    ]);
    pertesStock(chronique, [[7, "Liquide de refroidissement 1 L", 1, "casse"]]);
  },
};
