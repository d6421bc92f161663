import type { EtapeProforma, Livraison, Proforma } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { type ClientDeCompte, clientPourFacture } from "@/domain/customers/comptesClients";
import type { Chronique } from "../chronique";
import { type Metier, marchandise, prestation } from "../metier";
import { articlesDevis, depensesCaisse, lignesDevis, pertesStock, type SecteurDemo } from "./activitesDemo";

const quincaillerie: Metier = {
  reglages: {
    nom: "Quincaillerie du Rond-Point",
    ville: "Yaoundé",
    fiscalite: {
      niu: "M012600000042Q",
      rccm: "RC/YAE/2019/B/0442",
      adresse: "Rond-point Nlongkak",
      telephone: "237600000270",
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
        marchandise("Ciment 42,5, sac de 50 kg", 5_400, 4_850, 220, {
          vente: 7,
          parVente: 12,
          prixGros: { demiGros: { prix: 5_250, aPartirDe: 20 }, gros: { prix: 5_150, aPartirDe: 100 } },
          article: { seuil: 80 },
        }),
        marchandise("Fer à béton 10 mm, barre de 12 m", 4_900, 4_200, 145, { vente: 4, parVente: 10 }),
        marchandise("Parpaing de 15", 350, 260, 640, { vente: 3, parVente: 40, article: { seuil: 200 } }),
        marchandise("Sable fin, brouette", 1_500, 900, 60, { vente: 2, parVente: 5 }),
      ],
    },
    {
      nom: "Toiture",
      fournisseur: "Métaux et Tôles d’Afrique",
      produits: [
        marchandise("Tôle ondulée 3 m", 6_800, 5_500, 92, { vente: 3, parVente: 8 }),
        marchandise("Pointes de tôle, kg", 1_800, 1_250, 41.5, { vente: 3, parPoids: true }),
        marchandise("Chevron 4 m", 2_700, 2_000, 15, { vente: 2, parVente: 6, article: { seuil: 30 } }),
      ],
    },
    {
      nom: "Plomberie",
      fournisseur: "Métaux et Tôles d’Afrique",
      produits: [
        marchandise("Tuyau PVC 32 mm", 900, 580, 132, { vente: 3, parVente: 4, parPoids: true, mesure: "m" }),
        marchandise("Coude PVC 32 mm", 250, 140, 88, { vente: 4, parVente: 6 }),
        marchandise("Robinet de puisage", 3_500, 2_200, 18, { vente: 2 }),
        marchandise("Lavabo céramique blanc", 24_000, 16_500, 4, { vente: 0.5 }),
      ],
    },
    {
      nom: "Électricité",
      fournisseur: "Comptoir Électrique du Centre",
      codes: true,
      produits: [
        marchandise("Fil électrique 2,5 mm²", 450, 290, 410, {
          vente: 3,
          parVente: 10,
          parPoids: true,
          mesure: "m",
          article: { conditionnement: { nom: "rouleau", quantite: 100 } },
        }),
        marchandise("Disjoncteur 16 A", 4_200, 2_800, 16, { vente: 2 }),
        marchandise("Ampoule LED 12 W", 1_200, 700, 74, { vente: 5, parVente: 4 }),
        marchandise("Prise double encastrée", 1_500, 900, 0, { vente: 3, parVente: 4 }),
      ],
    },
    {
      nom: "Peinture et carrelage",
      fournisseur: "Comptoir Électrique du Centre",
      produits: [
        marchandise("Peinture à eau blanche", 2_600, 1_800, 96, {
          vente: 2,
          parVente: 5,
          parPoids: true,
          mesure: "l",
        }),
        marchandise("Carreau grès 40 × 40", 5_800, 4_100, 118, {
          vente: 2,
          parVente: 4,
          parPoids: true,
          mesure: "m2",
        }),
        marchandise("Rouleau à peinture", 1_800, 1_050, 23, { vente: 2 }),
      ],
    },
    {
      nom: "Outillage",
      fournisseur: "Comptoir Électrique du Centre",
      codes: true,
      produits: [
        marchandise("Marteau de maçon", 4_500, 2_900, 12, { vente: 1 }),
        marchandise("Brouette renforcée", 32_000, 23_500, 5, { vente: 0.5 }),
        marchandise("Cadenas 50 mm", 3_000, 1_700, 21, { vente: 2 }),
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
  activite: {
    horaires: [390, 1_050],
    ventes: [18, 17, 16, 16, 17, 4, 21],
    panier: 3,
    fond: 60_000,
    ecarts: { 8: -1_000 },
  },
};

type Devis = [
  numero: string,
  client: string,
  objet: string,
  jour: number,
  lignes: Readonly<Record<string, number>>,
];

const DEVIS: readonly (readonly [...Devis, etapes: readonly EtapeProforma["etape"][]])[] = [
  [
    "PF-0001",
    "batir",
    "Villa Odza : fondations",
    11,
    { "Ciment 42,5, sac de 50 kg": 60, "Fer à béton 10 mm, barre de 12 m": 40 },
    ["envoye", "accepte", "vente"],
  ],
  [
    "PF-0002",
    "eglise",
    "Réfection de la toiture",
    6,
    { "Tôle ondulée 3 m": 48, "Chevron 4 m": 30 },
    ["envoye"],
  ],
  [
    "PF-0003",
    "macon",
    "Salle d’eau",
    4,
    { "Lavabo céramique blanc": 1, "Robinet de puisage": 2, "Coude PVC 32 mm": 12 },
    ["envoye", "refuse"],
  ],
  [
    "PF-0004",
    "batir",
    "Villa Odza : électricité",
    1,
    { "Disjoncteur 16 A": 12, "Ampoule LED 12 W": 30, "Prise double encastrée": 24 },
    [],
  ],
];

function proposer(
  chronique: Chronique,
  [numero, cle, objet, jour, quantites, etapes]: (typeof DEVIS)[number],
) {
  const le = chronique.instant(jour, 560);
  const parId = chronique.gerant;
  const client = clientPourFacture({ ...chronique.client(cle), actif: true } as ClientDeCompte);
  const lignes = lignesDevis(chronique, quantites);
  const { _id: proformaId } = chronique.noter<Proforma>("proforma", `demo-${numero}`, le, {
    numero,
    client,
    objet,
    lignes,
    validiteJours: 15,
    parId,
  });
  chronique.journal(le, parId, "proforma.creation", `${numero} · ${client.nom}`);
  for (const [i, etape] of etapes.entries())
    chronique.prevoir(chronique.apres(le, 3_600 * (i + 1)), (quand) => {
      const commandeId = etape === "vente" ? vendreDevis(chronique, quand, cle, numero, lignes) : undefined;
      chronique.noter<EtapeProforma>("proforma_etape", `${proformaId}:${etape}`, quand, {
        proformaId,
        etape,
        commandeId,
        parId,
      });
      if (!commandeId) chronique.journal(quand, parId, `proforma.${etape}`, proformaId);
    });
}

/** Sold on the company's account, then taken away in two trips. */
function vendreDevis(
  chronique: Chronique,
  le: string,
  cle: string,
  numero: string,
  lignes: Proforma["lignes"],
) {
  const client = chronique.client(cle);
  const note = chronique.commander(le, {
    cle: numero.toLowerCase(),
    articles: articlesDevis(chronique, lignes),
  });
  chronique.encaisser(note, chronique.apres(le, 200), { mode: "ardoise", clientId: client._id });
  const ticket = chronique.solder(note, chronique.apres(le, 201));
  const vendues = note.lignes.map(({ _id: ligneId, nom, qte }) => ({ ligneId, nom, qte }));
  const commandeId = note.commande._id;
  chronique.noter<Livraison>("livraison", chronique.cle(), chronique.apres(le, 4_000), {
    numero: "BL-0001",
    commandeId,
    ticket: ticket.numero,
    client: chronique.blocClient(cle),
    lignes: vendues.map((ligne) => ({ ...ligne, qte: Math.ceil(ligne.qte / 2) })),
    vendues,
    transport: "Camion benne, chauffeur Idrissou",
    parId: chronique.caissier,
  });
  const total = sommeDe(lignes, montantLigne);
  // Half of it was paid by transfer a week later.
  chronique.prevoir(chronique.apres(le, 6 * 86_400), (plusTard) =>
    chronique.regler(plusTard, client._id, Math.round(total / 1_000) * 500, "virement"),
  );
  return commandeId;
}

export const batiment: SecteurDemo = {
  metier: quincaillerie,
  raconter(chronique) {
    for (const devis of DEVIS) proposer(chronique, devis);
    depensesCaisse(chronique, [
      [12, 8_000, "Carburant du camion"],
      [5, 3_500, "Manutention d’un arrivage"],
    ]);
    pertesStock(chronique, [
      [9, "Carreau grès 40 × 40", 1.5, "casse"],
      [3, "Parpaing de 15", 12, "casse"],
    ]);
  },
};
