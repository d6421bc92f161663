/*
 * Checks the purchasing summary and the tasks derived from it on one fixed day. A single set of
 * orders, deliveries, invoices and payments is summarised once, and the tests read that result
 * without changing it. What varies between them is the list of shortages and the rights passed to
 * `tachesAchats`.
 */
import type { Jour } from "@/core/data/documents/formes";
import "@/core/data/navigateurEssai";
import { describe, expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import type { PropositionReappro } from "@/domain/purchasing/analyseStock";
import { apercuAchats } from "@/domain/purchasing/apercuAchats";
import { tachesAchats } from "./taches";

const AUJOURDHUI = "2027-03-12";
const lignes = [{ articleId: "biere", quantite: 24 }];
/**
 * `champs` is spread last, so a case can add to or override the defaults.
 */
const bon = (numero: string, livraison: Jour | undefined, champs: object = {}) => ({
  _id: numero,
  numero,
  fournisseur: `Dépôt ${numero}`,
  livraison,
  lignes,
  ...champs,
});

/**
 * Of the orders, B3 was due yesterday, B2 is due today and B4 tomorrow. B5 has a past date but is
 * a draft, so it is not late, and the cancelled B6 drops out. Douala is one hour ahead of UTC:
 * 22:59 on 28 February is still February there, while 23:30 is already 00:30 on 1 March.
 */
const apercu = apercuAchats(
  listesEssai({
    bons: [
      bon("B1", undefined, { brouillon: true }),
      bon("B2", AUJOURDHUI),
      bon("B3", "2027-03-11"),
      bon("B4", "2027-03-13"),
      bon("B5", "2027-03-01", { brouillon: true }),
      bon("B6", "2027-03-01"),
    ],
    cloturesBons: [{ bonId: "B6", motif: "annule" }],
    mouvements: [
      { nature: "reception", creeLe: "2027-02-28T22:59:00.000Z", lignes },
      // The stock that the articles of a spreadsheet start with.
      { nature: "reception", creeLe: "2027-03-04T10:00:00.000Z", reference: "Import", lignes },
      // The first of March in Douala.
      { nature: "reception", creeLe: "2027-02-28T23:30:00.000Z", lignes },
      {
        _id: "livraison",
        nature: "reception",
        creeLe: "2027-03-05T10:00:00.000Z",
        fournisseur: "Marché",
        reference: "BL 7",
        lignes: [{ articleId: "glace", quantite: 2, cout: 500 }],
      },
      { nature: "retourFournisseur", fournisseur: "En avance", avoir: 9000, lignes },
    ],
    facturesFournisseurs: ([1, 2, 3, 4, 5, 6, 7] as const).map((n) => ({
      _id: `f${n}`,
      fournisseur: "Brasserie",
      date: "2027-01-01" as const,
      echeance: `2027-03-0${n}` as const,
      montant: n * 1000,
    })),
    reglementsFournisseurs: [{ fournisseur: "brasserie", montant: 500 }],
  }),
  AUJOURDHUI,
  "Africa/Douala",
);
/**
 * Holds just the article name, the one field that the tasks read from a suggestion; hence the
 * cast.
 */
const urgentes = (...noms: string[]) =>
  noms.map((nom) => ({ analyse: { etat: { article: { nom } } } })) as PropositionReappro[];

describe("what is left to do for the purchases", () => {
  it("counts the deliveries of the establishment's month, and no advance against what is owed", () => {
    // Two deliveries count: the one just after midnight on 1 March and the one of 5 March, as the
    // import is left out. The invoices add up to 28,000, less the 500 paid, which gives 27,500.
    // The 9,000 credit belongs to another supplier and is not deducted.
    expect(apercu).toMatchObject({ recus: 2, aPayer: 27_500 });
    expect(apercu.envoyes).toHaveLength(3);
  });

  it("starts with what is late, and lists five overdue invoices at most", () => {
    // Four shortages, one more than the names that are cited, so the detail must end with an
    // ellipsis.
    const taches = tachesAchats(apercu, urgentes("Glace", "Citron", "Menthe", "Rhum"), {
      couts: true,
      facture: true,
    });
    // Seven invoices are overdue and the five oldest are listed. The 500 paid comes off the first,
    // leaving 500 of 1,000, although the payment spells the supplier in lower case. The next four
    // run from 2,000 at 10 days to 5,000 at 7 days.
    expect(taches.map(({ texte, detail }) => `${texte} | ${detail.replaceAll("\u00a0", " ")}`)).toEqual([
      "Livraison en retard : Dépôt B3 | Bon B3 · attendu le jeu. 11 mars",
      "Livraison attendue aujourd’hui : Dépôt B2 | Bon B2 · à réceptionner à l’arrivée",
      "Brouillon à envoyer : Dépôt B1 | Bon B1 · 1 article",
      "Brouillon à envoyer : Dépôt B5 | Bon B5 · 1 article",
      "4 articles en rupture avant la prochaine livraison | Glace, Citron, Menthe…",
      "Facture à saisir : Marché | Réception du 5 mars · 1 000 F",
      "Facture échue : Brasserie | 500 F · échue depuis 11 j",
      ...[10, 9, 8, 7].map((n) => `Facture échue : Brasserie | ${12 - n} 000 F · échue depuis ${n} j`),
    ]);
    // Index 5 follows one late order, one due today, two drafts and the single entry for
    // shortages.
    expect(taches[5]?.ouvre).toMatchObject({ genre: "facture", receptionId: "livraison" });
  });

  it("speaks of invoices to those alone who may know", () => {
    const textes = (couts: boolean) =>
      tachesAchats(apercu, urgentes("Glace"), { couts, facture: false }).map(({ texte }) => texte);
    // With neither right, both invoice groups vanish and the shortages close the list.
    expect(textes(false).at(-1)).toBe("1 article en rupture avant la prochaine livraison");
    expect(textes(true).filter((texte) => texte.startsWith("Facture à saisir"))).toEqual([]);
  });
});
