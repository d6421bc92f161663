/*
 * Runs the checks on small sets of documents, from the documents through the ledger and the
 * balance to the points shown. Each case names its documents and the points expected, in order.
 * The same documents are then tried with VAT on, which must add one last point.
 */
import { expect, test } from "vitest";
import type { Mouvement } from "@/core/data/documents/stock";
import { listesEssai } from "@/core/data/listesEssai";
import { creerJourDe } from "@/core/settings/fuseaux";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { especesHorsTiroirs } from "@/domain/till/especesHorsTiroirs";
import { livreEssai } from "./accordsEssai";
import { balanceParTiers } from "./balance";
import { pointsAVerifier } from "./verifications";

type Documents = Parameters<typeof listesEssai>[0];

/**
 * The documents are created at 12:00 UTC, 13:00 in Douala, so a day that ends at 5 doesn't move
 * them to another date.
 */
const reglages = { finJournee: 5, fuseau: "Africa/Douala", tresorerie: {} };
const MARS = { du: "2025-03-01", au: "2025-03-31", exercice: "2025-01-01" } as const;

/**
 * Keeps tone, title, amount and length of the list; the detail and the link are not compared.
 */
function verifier(documents: Documents, tva = false) {
  const donnees = listesEssai(documents);
  const ecritures = livreEssai(donnees, reglages, { aujourdhui: MARS.au, taux: 0 });
  const points = pointsAVerifier({
    ...MARS,
    ecritures,
    lignes: balanceParTiers(ecritures, MARS),
    stock: calculerStock(donnees),
    plan: "syscohada",
    // Names stay as the entries have them, since the list is compared by its length alone.
    nomTiers: (tiers) => tiers,
    horsTiroirs: especesHorsTiroirs(donnees).solde,
    mouvementsCaisse: donnees.mouvementsCaisse,
    tresorerie: reglages.tresorerie,
    tva,
    jourDe: creerJourDe(reglages),
  });
  return points.map(({ ton, titre, montant, liste }) => [ton, titre, montant, liste?.length]);
}

const creeLe = "2025-03-10T12:00:00.000Z";
const articles = [{ _id: "article:1", nom: "Bière", cout: 100, creeLe: "2025-03-01T12:00:00.000Z" }];
/**
 * 10 pieces at 100 make 1,000, the amount of `facture`, so that the invoice clears the delivery
 * exactly. It has no supplier unless a case adds one.
 */
const recu: Partial<Mouvement> = {
  nature: "reception",
  lignes: [{ articleId: "article:1", quantite: 10, cout: 100 }],
  creeLe,
};
const facture = { fournisseur: "Dépôt", date: "2025-03-11", montant: 1_000, creeLe } as const;
const sortie = { sens: "sortie", sessionId: "", motif: "Divers", creeLe } as const;
const RIEN = ["succes", "Rien à signaler", undefined, undefined];

// The points stand in the order of the checks. Twelve expenses of 100 give 1,200 in the amount but
// 6 in the list, which is cut short. In the last case both articles go below zero, and the crate
// is not counted.
test.each<[string, Documents, ReturnType<typeof verifier>]>([
  ["nothing", {}, [RIEN]],
  [
    "a delivery without its invoice",
    { articles, mouvements: [{ ...recu, fournisseur: "Dépôt" }] },
    [["alerte", "Livraisons sans facture", 1_000, 1]],
  ],
  [
    "a delivery with its invoice",
    { articles, mouvements: [{ ...recu, fournisseur: "Dépôt" }], facturesFournisseurs: [facture] },
    [RIEN],
  ],
  [
    "goods that nobody paid",
    { articles, mouvements: [recu] },
    [["alerte", "Achats sans fournisseur à payer", 1_000, 1]],
  ],
  [
    "twelve expenses of no kind, and money that nobody explains",
    {
      sessions: [{ fondInitial: 50_000, creeLe: "2025-03-10T08:00:00.000Z" }],
      mouvementsCaisse: [
        ...Array.from({ length: 12 }, () => ({ ...sortie, nature: "depense", montant: 100 }) as const),
        { ...sortie, nature: "autre", montant: 300 },
      ],
    },
    [
      ["info", "12 dépenses en charges diverses", 1_200, 6],
      ["alerte", "Compte d’attente à régulariser", 300, undefined],
    ],
  ],
  [
    "more cash spent than there was, and a deposit that waits for its sale",
    {
      mouvementsTresorerie: [
        { nature: "frais", de: "especes", montant: 500, motif: "", jour: "2025-03-10", le: creeLe, creeLe },
      ],
      paiements: [{ mode: "carte", montant: 2_000, creeLe }],
    },
    [
      ["alerte", "Caisse créditrice", 500, undefined],
      ["info", "Acomptes de clients en attente", 2_000, undefined],
    ],
  ],
  [
    "articles sold before they came, crates aside",
    {
      articles: [...articles, { ...articles[0], _id: "article:2", consigne: true }],
      lignes: [
        {
          conso: [
            { articleId: "article:1", quantite: 1 },
            { articleId: "article:2", quantite: 3 },
          ],
          creeLe,
        },
      ],
    },
    [["alerte", "1 article en stock négatif", undefined, 1]],
  ],
])("the accountant would ask about %s", (_nom, documents, points) => {
  expect(verifier(documents)).toEqual(points);
  // The VAT check runs last and the success point is put in front, so the last point is the VAT
  // one whatever the documents.
  expect(verifier(documents, true).at(-1)).toEqual(["info", "TVA des achats", undefined, undefined]);
});
