/*
 * Sets up a phone and computer shop whose demo centres on repairs. The boutique object lists
 * goods, spare parts and labour side by side, and raconter combines those parts and labour into
 * repair jobs at different stages. It then adds one purchase put aside with a down payment and one
 * cash expense. Jobs name catalogue entries by their exact text, so the repair section and the
 * jobs have to change together.
 */
import { type Metier, marchandise, prestation } from "../metier";
import { depensesCaisse, mettreDeCote, type SecteurDemo } from "./activitesDemo";
import { suivreTravaux } from "./travauxDemo";

/**
 * Gives phones their common rules: a 12-month warranty, tracking by IMEI and a threshold of 2. The
 * 5G model starts with exactly 2 in stock, right at that threshold. The laptop does not use this
 * helper, because it is tracked by "serie" and has a threshold of 1.
 */
const telephone = (nom: string, prix: number, cout: number, reste: number, vente: number) =>
  marchandise(nom, prix, cout, reste, { vente, garantieMois: 12, article: { serie: "imei", seuil: 2 } });

/**
 * In the repair section, spare parts are goods with a cost and a stock, while labour is a service
 * with neither. Apart from the unlocking service, these entries have a vente of 0 and appear in
 * the story through the jobs in raconter. Charging connectors start at 2 with a threshold of 4 and
 * power banks start at 0, so the shop opens with items to reorder.
 */
const boutique: Metier = {
  reglages: {
    nom: "Mobile Center Akwa",
    ville: "Douala",
    fiscalite: { niu: "M012600000053T", rccm: "RC/DLA/2022/B/0553", adresse: "Boulevard de la Liberté" },
  },
  equipe: [
    { nom: "Cédric Wamba", role: "proprietaire", fonction: "Propriétaire", salaire: 0 },
    { nom: "Nadine Simo", role: "gerant", fonction: "Gérante", salaire: 180_000 },
    { nom: "Armelle Djoko", role: "caissier", fonction: "Caissière", salaire: 95_000 },
    { nom: "Boris Nana", role: "serveur", fonction: "Technicien", salaire: 120_000 },
    { nom: "Salif Hamidou", role: "serveur", fonction: "Vendeur", salaire: 85_000 },
  ],
  fournisseurs: [
    { nom: "Import Téléphonie du Golfe", telephone: "237600000291", delai: 5, delaiPaiement: 15 },
    { nom: "Pièces Mobiles Express", telephone: "237600000292", delai: 2 },
  ],
  rayons: [
    {
      nom: "Téléphones",
      fournisseur: "Import Téléphonie du Golfe",
      produits: [
        telephone("Smartphone S20, 64 Go", 78_000, 52_000, 6, 1),
        telephone("Smartphone S40, 128 Go", 125_000, 84_500, 4, 0.7),
        telephone("Smartphone Pro 5G, 256 Go", 265_000, 186_000, 2, 0.25),
        telephone("Téléphone à touches double SIM", 12_500, 7_300, 11, 1.6),
      ],
    },
    {
      nom: "Informatique",
      fournisseur: "Import Téléphonie du Golfe",
      produits: [
        marchandise("Ordinateur portable 14 pouces", 285_000, 198_000, 3, {
          vente: 0.2,
          garantieMois: 12,
          article: { serie: "serie", seuil: 1 },
        }),
        marchandise("Clé USB 64 Go", 6_500, 3_250, 24, { vente: 2 }),
        marchandise("Souris sans fil", 7_000, 3_500, 13, { vente: 1.5 }),
      ],
    },
    {
      nom: "Accessoires",
      fournisseur: "Pièces Mobiles Express",
      codes: true,
      produits: [
        marchandise("Chargeur rapide USB-C", 6_000, 2_700, 31, { vente: 5 }),
        marchandise("Câble USB-C 1 m", 2_000, 750, 58, { vente: 6, parVente: 2 }),
        marchandise("Verre trempé", 2_000, 500, 90, { vente: 7 }),
        marchandise("Coque silicone", 3_000, 920, 64, { vente: 6 }),
        marchandise("Écouteurs sans fil", 15_000, 7_700, 12, { vente: 2, garantieMois: 3 }),
        marchandise("Batterie externe 10 000 mAh", 14_000, 7_450, 0, { vente: 2, garantieMois: 6 }),
        marchandise("Carte mémoire 32 Go", 5_000, 2_500, 27, { vente: 3 }),
      ],
    },
    {
      nom: "Réparations",
      fournisseur: "Pièces Mobiles Express",
      produits: [
        prestation("Diagnostic", 2_000, { vente: 0 }),
        prestation("Main-d’œuvre écran", 8_000, { vente: 0 }),
        prestation("Main-d’œuvre batterie", 4_000, { vente: 0 }),
        prestation("Déblocage et mise à jour", 5_000, { vente: 1 }),
        marchandise("Écran smartphone S20", 22_000, 12_000, 5, { vente: 0 }),
        marchandise("Batterie smartphone", 9_000, 4_350, 9, { vente: 0 }),
        marchandise("Connecteur de charge", 4_500, 1_680, 2, { vente: 0, article: { seuil: 4 } }),
      ],
    },
  ],
  clients: [
    {
      cle: "hotel",
      nom: "Hôtel Les Cocotiers",
      genre: "entreprise",
      telephone: "237600000301",
      plafond: 400_000,
    },
    { cle: "brigitte", nom: "Brigitte Mengue", telephone: "237600000302", plafond: 25_000 },
    { cle: "olivier", nom: "Olivier Tchatchoua", telephone: "237600000303" },
  ],
  devis: [
    {
      client: "hotel",
      objet: "Ordinateur de la réception",
      lignes: { "Ordinateur portable 14 pouces": 1, "Souris sans fil": 1 },
    },
    {
      client: "olivier",
      objet: "Équipement du cybercafé",
      lignes: { "Souris sans fil": 8, "Clé USB 64 Go": 8 },
    },
    {
      client: "hotel",
      objet: "Chargeurs des chambres",
      lignes: { "Chargeur rapide USB-C": 16, "Câble USB-C 1 m": 16 },
      transport: "Coursier de l’hôtel",
    },
    {
      client: "brigitte",
      objet: "Cadeaux du personnel",
      lignes: { "Écouteurs sans fil": 2, "Coque silicone": 2 },
    },
    { client: "hotel", objet: "Sonorisation des salons", lignes: { "Écouteurs sans fil": 6 } },
  ],
  activite: {
    horaires: [450, 1_140],
    ventes: [15, 12, 12, 11, 11, 5, 17],
    panier: 2,
    fond: 50_000,
    banque: 1_800_000,
    ecarts: { 7: -500 },
  },
};

export const electronique: SecteurDemo = {
  metier: boutique,
  // The jobs, the purchase put aside and the expense are independent of one another, and each is
  // dated by its own values.
  raconter(chronique) {
    // Quantities by product name, as in the quotes. A screen job adds up to 22,000 for the part
    // and 8,000 for labour, so 30,000. Two jobs below share this same object, and an edit here
    // changes both of them.
    const ecran = { "Écran smartphone S20": 1, "Main-d’œuvre écran": 1 };
    // Worth 9,000 + 4,000 = 13,000. The part and its labour are separate entries, so both have to
    // be listed.
    const batterie = { "Batterie smartphone": 1, "Main-d’œuvre batterie": 1 };
    // Each job stops at the last step in its etapes, so the list covers jobs from collected ones
    // to one with no steps at all. Steps are written in the order they happen, and some may be
    // absent: the battery job goes from diagnosis to work without a quote. The client is either a
    // cle from the catalogue or a plain name, sometimes with its own telephone. Use pieces for a
    // part outside the catalogue; the laptop fan at 18,000 comes on top of a 2,000 diagnosis.
    suivreTravaux(chronique, "OT", [
      {
        objet: "Smartphone S20",
        client: "brigitte",
        jour: 12,
        promis: 2,
        travaux: ecran,
        probleme: "Écran fissuré",
        reference: "001012340045671",
        garantieJours: 90,
        etapes: ["diagnostic", "devis", "accepte", "enCours", "pret", "retire"],
      },
      {
        objet: "Smartphone S40",
        client: "Éric Mballa",
        telephone: "237600000311",
        jour: 9,
        travaux: batterie,
        probleme: "Ne tient plus la charge",
        garantieJours: 60,
        etapes: ["diagnostic", "enCours", "pret", "retire"],
      },
      {
        objet: "Ordinateur portable",
        client: "hotel",
        jour: 6,
        promis: 8,
        travaux: { Diagnostic: 1 },
        probleme: "S’éteint tout seul",
        accessoires: "Chargeur, sacoche",
        pieces: [{ nom: "Ventilateur", prix: 18_000, qte: 1, qualite: "adaptable" }],
        etapes: ["diagnostic", "devis", "accepte", "attentePiece"],
      },
      {
        objet: "Smartphone S20",
        client: "Josiane Ondo",
        telephone: "237600000312",
        jour: 3,
        travaux: ecran,
        probleme: "Vitre cassée, tactile mort",
        etat: "Coque rayée",
        promis: 3,
        emplacement: "Tiroir B",
        etapes: ["diagnostic", "accepte", "enCours", "pret"],
      },
      {
        objet: "Tablette 10 pouces",
        client: "olivier",
        jour: 2,
        promis: 4,
        probleme: "Ne charge plus",
        travaux: { "Connecteur de charge": 1, Diagnostic: 1 },
        etapes: ["diagnostic", "devis"],
      },
      {
        objet: "Smartphone S40",
        client: "Arsène Kouam",
        telephone: "237600000313",
        jour: 1,
        promis: 2,
        probleme: "Tombé dans l’eau",
        travaux: { Diagnostic: 1 },
        code: "2580",
        etapes: ["diagnostic"],
      },
      {
        objet: "Téléphone à touches",
        client: "Mama Suzanne",
        jour: 0,
        promis: 1,
        probleme: "Haut-parleur muet",
        travaux: { Diagnostic: 1 },
      },
    ]);
    // The basket is worth 15,000 + 3,000 = 18,000 at list price, so the 8,000 paid down leaves
    // 10,000 due. Keep the down payment below the basket if prices change.
    mettreDeCote(chronique, {
      client: "olivier",
      jour: 5,
      articles: { "Écouteurs sans fil": 1, "Coque silicone": 1 },
      echeance: 10,
      acompte: 8_000,
    });
    // One row, in the same order as elsewhere: day, amount, reason.
    depensesCaisse(chronique, [[8, 4_500, "Crédit Internet de la boutique"]]);
  },
};
