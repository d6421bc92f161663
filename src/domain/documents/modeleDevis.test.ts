/*
 * Follows a quote from the stored collections to its paper: listeDevis puts together the first
 * version, its change and its steps, then modeleDevis lays out the result. The same data also
 * serves to check what the invoice of the sale takes from the quote. The fixtures differ between
 * the first version and the change, so that the expected values show which one was used.
 */
import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { DevisInitial, Ticket } from "@/core/data/documents/ventes";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { clientDeFacture } from "./clientDeFacture";
import { listeDevis } from "./devis";
import { modeleDevis } from "./modeleDevis";

const reglages = reglagesEtablissement();
const emetteur = {
  ...reglages,
  nom: "Quincaillerie du Wouri",
  fuseau: "Africa/Douala",
  documents: { conditions: "Acompte de 50 %", banque: "Afriland 123", signature: "data:image/png;base64,AA" },
};
/**
 * The change replaces "Sable" with "Dalle" and adds the company, subject and discount, while the
 * number stands in the first version alone. The "vente" step ties the quote to commande:1.
 */
const donnees = {
  ...COLLECTIONS_VIDES,
  devisInitiaux: [
    {
      _id: "proforma:1",
      type: "proforma",
      numero: "PF-0001",
      creeLe: "2027-01-01T23:30:00.000Z",
      client: { nom: "Awa" },
      lignes: [{ nom: "Sable", prix: 333, qte: 2.5 }],
      validiteJours: 15,
    },
  ] as unknown as DevisInitial[],
  modifsDevis: [
    {
      proformaId: "proforma:1",
      creeLe: "2027-01-02",
      client: { nom: "Awa", entreprise: "Bâti Plus" },
      objet: "Villa",
      lignes: [{ produitId: "produit:dalle", nom: "Dalle", prix: 333, qte: 2.5 }],
      remise: 33,
      validiteJours: 15,
    },
  ],
  etapesDevis: [{ proformaId: "proforma:1", etape: "vente", commandeId: "commande:1", creeLe: "2027-01-03" }],
} as unknown as Collections;

/**
 * Without statut, the paper keeps the one that listeDevis worked out; with it, a stamp can be
 * tested without building other steps.
 */
const papier = (tva: boolean, statut?: "brouillon" | "refuse" | "echu") => {
  const [devis] = listeDevis(donnees, "2027-01-04", "Africa/Douala");
  if (!devis) throw new Error("Aucun devis");
  // The rate stays at 10 in both cases, so that tva alone decides whether tax is shown.
  const reglee = { ...emetteur, fiscalite: { ...emetteur.fiscalite, tva, taux: 10 } };
  return modeleDevis({
    emetteur: reglee,
    devis: { ...devis, ...(statut && { statut }) },
    vendeur: "Bob",
    produits: [{ _id: "produit:dalle", parPoids: true, mesure: "m2" } as Produit],
  });
};

it("puts a quote on paper, with what it is worth, until when, and how to pay it", () => {
  // Both creation times fall on 2 January in Douala, and 15 days more give the 17th. The sale
  // earns the same stamp as an acceptance.
  expect(papier(true)).toMatchObject({
    nomFichier: "Proforma PF-0001",
    numero: "PF-0001",
    objet: "Objet : Villa",
    infos: ["Date : 2 janvier 2027", "Valable jusqu’au 17 janvier 2027"],
    client: { nom: "Bâti Plus", lignes: ["Awa"] },
    lignes: [{ cellules: ["Dalle", "2,5 m²", "333 F", "833 F"] }],
    arrete: "Arrêté le présent devis à la somme de huit cents francs CFA.",
    paiement: ["Virement : Afriland 123"],
    conditions: "Acompte de 50 %",
    visa: { cote: 1 },
    tampon: { texte: "ACCEPTÉ", ton: "succes" },
  });
  // 333 × 2.5 = 832.5 rounds to 833, less 33 makes 800. The tax is inside that sum: 800 / 1.1
  // gives 727, and the other 73 is tax.
  expect(papier(true).totaux?.map(({ libelle, valeur }) => `${libelle} ${valeur}`)).toEqual([
    "Sous-total 833 F",
    "Remise -33 F",
    "Total HT 727 F",
    "TVA 10 % 73 F",
    "Total TTC 800 F",
  ]);
});

it("stamps what was decided", () => {
  // The key itself must be absent, since one holding undefined would still count as a property.
  expect(papier(false, "brouillon")).not.toHaveProperty("tampon");
  expect(papier(false, "refuse").tampon?.texte).toBe("REFUSÉ");
  expect(papier(false, "echu").tampon?.texte).toBe("EXPIRÉ");
});

it("names the client and the subject of the quote on the invoice of its sale", () => {
  // The quote belongs to the second order of the ticket, so looking at the first alone would miss
  // it.
  const ticket = { commandes: ["commande:0", "commande:1"] } as Ticket;
  expect(clientDeFacture(donnees, ticket)).toEqual({ nom: "Awa", entreprise: "Bâti Plus", objet: "Villa" });
});
