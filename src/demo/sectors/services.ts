/*
 * Builds the demo of a shop that does laundry, sewing, copying and stationery. The catalogue gives
 * the prices and the everyday sales, while the laundry and the made-to-measure work go through a
 * list of jobs, each with its drop-off day and the steps it has reached. `raconter` hands these
 * jobs to `suivreTravaux`, which turns them into tickets, steps and, for those collected, a paid
 * order. The jobs name their services exactly as the catalogue does, and the two must change
 * together.
 */
import type { StatutTravail } from "@/domain/workshop/travaux";
import { fourniture, type Metier, marchandise, prestation } from "../metier";
import { depensesCaisse, type SecteurDemo } from "./activitesDemo";
import { suivreTravaux, type TravailDemo } from "./travauxDemo";

/**
 * Spread into both the stationery shelf and the A4 sheets, so they keep the same supplier; the
 * name must match the one under `fournisseurs`.
 */
const papeterie = { fournisseur: "Papeterie en Gros Adjamé" };

/**
 * The laundry services and the made-to-measure outfit have `vente: 0` because their activity comes
 * from the jobs in `PRESSING`; a rate above 0 would add counter sales to it. Names tie the parts
 * together: the key in `recette` is the supply `Feuille A4`, and quotes point to clients by `cle`.
 * The sheets are counted singly, so with a ream of 500 the threshold of 1_000 means two reams.
 */
const boutique: Metier = {
  reglages: {
    nom: "Clean & Copy Service",
    ville: "Abidjan",
    parametres: { pays: "CI", fuseau: "Africa/Abidjan", devise: "XOF" },
    fiscalite: {
      taux: 18,
      niu: "CI-26000064S",
      rccm: "CI-ABJ-2021-B-0664",
      adresse: "Cocody, Rue des Jardins",
    },
  },
  equipe: [
    { nom: "Aya Kouamé", role: "proprietaire", fonction: "Propriétaire", salaire: 0 },
    { nom: "Serge Kouassi", role: "gerant", fonction: "Responsable", salaire: 170_000 },
    { nom: "Mariam Coulibaly", role: "caissier", fonction: "Accueil et caisse", salaire: 95_000 },
    { nom: "Drissa Traoré", role: "serveur", fonction: "Repasseur", salaire: 85_000 },
    { nom: "Affoué N’Guessan", role: "serveur", fonction: "Couturière", salaire: 100_000 },
  ],
  fournisseurs: [
    { nom: "Papeterie en Gros Adjamé", telephone: "2250700000351", delai: 1, delaiPaiement: 15 },
    { nom: "Produits Blancs d’Ivoire", telephone: "2250700000352", delai: 3 },
  ],
  rayons: [
    {
      nom: "Pressing",
      produits: [
        prestation("Chemise lavée repassée", 500, { vente: 0 }),
        prestation("Pantalon lavé repassé", 700, { vente: 0 }),
        prestation("Costume 2 pièces, nettoyage à sec", 3_500, { vente: 0 }),
        prestation("Robe de soirée", 4_000, { vente: 0 }),
        prestation("Couette double", 5_000, { vente: 0 }),
      ],
    },
    {
      nom: "Couture",
      produits: [
        prestation("Ourlet de pantalon", 1_000, { vente: 0.6 }),
        prestation("Confection d’un ensemble en pagne", 25_000, { vente: 0 }),
        prestation("Fermeture éclair remplacée", 1_500, { vente: 0.5 }),
      ],
    },
    {
      nom: "Photocopie et impression",
      produits: [
        prestation("Photocopie noir et blanc", 25, { vente: 9, parVente: 40, recette: { "Feuille A4": 1 } }),
        prestation("Impression couleur", 150, { vente: 6, parVente: 10, recette: { "Feuille A4": 1 } }),
        prestation("Saisie d’un document, page", 500, { vente: 2, parVente: 4 }),
        prestation("Plastification A4", 500, { vente: 3, parVente: 3 }),
        prestation("Reliure spirale", 1_000, { vente: 3, parVente: 2 }),
      ],
    },
    {
      nom: "Papeterie",
      ...papeterie,
      codes: true,
      produits: [
        marchandise("Rame de papier A4", 3_000, 2_300, 34, { vente: 2 }),
        marchandise("Stylo à bille bleu", 100, 55, 140, { vente: 5, parVente: 4 }),
        marchandise("Dossier cartonné", 150, 80, 8, { vente: 4, parVente: 5, article: { seuil: 25 } }),
        marchandise("Enveloppe A4", 75, 35, 210, { vente: 4, parVente: 5 }),
        marchandise("Clé USB 16 Go", 4_500, 2_900, 7, { vente: 1 }),
      ],
    },
  ],
  fournitures: [
    fourniture("Feuille A4", "feuille", 5, 4_200, {
      ...papeterie,
      article: { seuil: 1_000, conditionnement: { nom: "rame", quantite: 500 } },
    }),
    fourniture("Lessive professionnelle", "kg", 1_900, 18, { fournisseur: "Produits Blancs d’Ivoire" }),
    fourniture("Housse de vêtement", "pièce", 60, 95, { fournisseur: "Produits Blancs d’Ivoire" }),
  ],
  clients: [
    {
      cle: "cabinet",
      nom: "Cabinet Yao & Associés",
      genre: "entreprise",
      contact: "Me Yao",
      telephone: "2250700000361",
      plafond: 200_000,
      niu: "CI-26000361C",
    },
    { cle: "fatou", nom: "Fatou Diabaté", telephone: "2250700000362", plafond: 20_000 },
    { cle: "koffi", nom: "Koffi Amani", telephone: "2250700000363" },
  ],
  devis: [
    {
      client: "cabinet",
      objet: "Rapport annuel",
      lignes: { "Impression couleur": 300, "Reliure spirale": 15 },
    },
    {
      client: "koffi",
      objet: "Mémoire de fin d’études",
      lignes: { "Saisie d’un document, page": 60, "Reliure spirale": 4 },
    },
    {
      client: "cabinet",
      objet: "Fournitures du trimestre",
      lignes: { "Rame de papier A4": 12, "Enveloppe A4": 100, "Stylo à bille bleu": 50 },
      transport: "Coursier du cabinet",
    },
    { client: "fatou", objet: "Tenues de cérémonie", lignes: { "Confection d’un ensemble en pagne": 3 } },
    {
      client: "cabinet",
      objet: "Linge de la salle de réunion",
      lignes: { "Costume 2 pièces, nettoyage à sec": 4, "Chemise lavée repassée": 20 },
    },
  ],
  activite: {
    horaires: [450, 1_140],
    ventes: [19, 17, 16, 17, 18, 2, 14],
    panier: 3,
    fond: 20_000,
    banque: 250_000,
    ecarts: { 5: -50 },
  },
};

/**
 * The full course of a job, used when `depot` is given no steps. The order counts, since the
 * position of a step sets its time, and `retire` comes last because it brings about the sale and
 * the payment.
 */
const LIVRE: readonly StatutTravail[] = ["enCours", "pret", "retire"];

/**
 * With `rythme` 8, the default steps fall 8, 16 and 24 working hours after the drop-off. A rail is
 * given only to jobs that get as far as `pret`, and its number, from 1 to 4, comes from the length
 * of `objet`: "10 chemises" has 11 characters, 11 % 4 is 3, so it hangs on `Portant 4`. Several
 * jobs may share a rail. An explicit empty `etapes` is not replaced by the default, so that job
 * stays merely dropped off.
 */
const depot = (
  client: string,
  objet: string,
  travaux: TravailDemo["travaux"],
  jour: number,
  etapes: readonly StatutTravail[] = LIVRE,
): TravailDemo => ({
  client,
  objet,
  probleme: "Nettoyage",
  travaux,
  jour,
  promis: 2,
  etapes,
  rythme: 8,
  emplacement: etapes.includes("pret") ? `Portant ${(objet.length % 4) + 1}` : undefined,
});

/**
 * `client` is a key of the catalogue, such as `cabinet`, or a plain name, such as `M. Zadi`. The
 * recent jobs stop early, at `pret` or `enCours`, so that the workshop still has work in hand. The
 * outfit is written out in full because it needs measurements and its own steps, 20 hours apart;
 * dropped off on day 4 and promised 9 days later, it is due in five days. `suivreTravaux` sorts by
 * day, so despite its last place here it becomes `OT-0007`.
 */
const PRESSING: readonly TravailDemo[] = [
  depot(
    "cabinet",
    "8 chemises, 2 costumes",
    { "Chemise lavée repassée": 8, "Costume 2 pièces, nettoyage à sec": 2 },
    13,
  ),
  depot("fatou", "Robe de soirée", { "Robe de soirée": 1 }, 11),
  depot("M. Zadi", "5 chemises", { "Chemise lavée repassée": 5 }, 10),
  depot("koffi", "2 pantalons, 3 chemises", { "Pantalon lavé repassé": 2, "Chemise lavée repassée": 3 }, 8),
  depot("cabinet", "10 chemises", { "Chemise lavée repassée": 10 }, 6),
  depot("Mme Bamba", "Couette double", { "Couette double": 1 }, 5),
  depot("fatou", "Costume 2 pièces", { "Costume 2 pièces, nettoyage à sec": 1 }, 3, ["enCours", "pret"]),
  depot("M. Gnagne", "4 chemises", { "Chemise lavée repassée": 4 }, 2, ["enCours", "pret"]),
  depot(
    "cabinet",
    "6 chemises, 1 costume",
    { "Chemise lavée repassée": 6, "Costume 2 pièces, nettoyage à sec": 1 },
    1,
    ["enCours"],
  ),
  depot("Mlle Adjoua", "2 couettes", { "Couette double": 2 }, 0, []),
  {
    client: "koffi",
    objet: "Ensemble en pagne",
    probleme: "Mariage du frère",
    jour: 4,
    promis: 9,
    travaux: { "Confection d’un ensemble en pagne": 1 },
    mesures: { Épaules: "46", Poitrine: "102", Taille: "88", "Longueur veste": "76" },
    etapes: ["accepte", "enCours", "essayage"],
    rythme: 20,
  },
];

export const services: SecteurDemo = {
  metier: boutique,
  raconter(chronique) {
    // Ticket numbers, document keys and technicians all follow the rank by day, so adding an older
    // job shifts those of the jobs after it.
    suivreTravaux(chronique, "OT", PRESSING);
    depensesCaisse(chronique, [
      [9, 2_500, "Recharge d’encre noire"],
      [3, 1_000, "Cintres métalliques"],
    ]);
  },
};
