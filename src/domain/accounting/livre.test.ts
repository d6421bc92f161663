/*
 * Checks the ledger by telling short stories: documents go in, and the entries are compared as
 * lines of text or as the balance of one account. The first table covers how sales, purchases,
 * deposits, fees and cash are booked. The tests after it cover devices that keep only recent days,
 * cancelled orders, refunds and the value of the opening stock. Many stories are booked twice,
 * with and without a first day kept, because devices that remember more or less must agree on the
 * days they share.
 */
import { expect, test } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import { listesEssai } from "@/core/data/listesEssai";
import { livreEssai } from "./accordsEssai";
import { type Ecriture, soldeEcritures } from "./ecriture";

/**
 * Taken from the helper's own parameter, so the stories follow whatever partial documents
 * listesEssai accepts.
 */
type Documents = Parameters<typeof listesEssai>[0];

/**
 * Days aren't padded, so they need two digits. The hour is in UTC, one behind Douala, and the day
 * ends at 5: le(11, 2) is 03:00 on the 11th there and is booked on the 10th.
 */
const le = (jour: number, heure = 12) => `2025-03-${jour}T${String(heure).padStart(2, "0")}:00:00.000Z`;

/**
 * Today is fixed at 20 March, after the documents of the stories, so results don't depend on when
 * the tests run. Passing premier gives the ledger of a device that keeps nothing older than that
 * day; leaving it out means that nothing was forgotten.
 */
const tenir = (documents: Documents, tresorerie: ReglagesTresorerie = {}, premier?: Jour) =>
  livreEssai(
    listesEssai(documents),
    { finJournee: 5, fuseau: "Africa/Douala", tresorerie },
    { aujourdhui: "2025-03-20", taux: 0, premier },
  );

/** "10 VE 571 1000 701 -1000": the day, the journal, then the accounts with what they got. */
const resumer = ({ date, journal, lignes }: Ecriture): string =>
  [
    date.slice(8),
    journal,
    ...lignes.map(({ compte, tiers, debit, credit }) =>
      [compte, tiers, debit - credit].filter(Boolean).join(" "),
    ),
  ].join(" ");

/**
 * Ties a ticket or a return to the same bill. Stories add the amounts, and an _id where another
 * document has to refer to it.
 */
const vente = { commandeId: "commande:1", commandes: ["commande:1"], paiements: [] };
/**
 * Whether a story adds conso decides the account: a line that consumes stock is goods, one that
 * doesn't is a service. In the VAT story at 19.25 %, the 2,981 line consumes an article and gives
 * 2,500 on 701, while the 8,944 line gives 7,500 on 706. The tourist tax of 1,000 bears no VAT and
 * goes whole to 4478.
 */
const ligne = { commandeId: "commande:1", produitId: "produit:1", qte: 1 };
/**
 * Cash that leaves a till. In the story of the float, 20,000 less 3,000 for the bank and 2,000 for
 * the safe should leave 15,000 in the drawer. The count finds 14,500, so 500 is booked as lost.
 * The books then hold 16,500 in cash, since the safe is cash too, and a float of 30,000 needs only
 * 13,500 more from the owner.
 */
const sortie = { sens: "sortie", sessionId: "" } as const;
/**
 * One story writes this name in other capitals with two spaces, and its delivery must still be
 * booked under this spelling. In the story of the crates, an invoice of 12,050 splits into 10,000
 * of goods already owed on 408, a deposit of 2,000 on 4194 and 50 more of purchases on 601.
 */
const depot = "Dépôt Akwa";

/**
 * The key is the title of the test; the value holds the documents, the entries expected in order
 * and, where needed, the cash settings. In the story of the fee, 1.5 % of 10,000 books 150 on the
 * day of the payment. The closing then finds 9,800 instead of 10,000, and only 50 of the 200 that
 * lack are booked as a loss, because the fee already explains the rest.
 */
const HISTOIRES: Record<string, readonly [Documents, readonly string[], ReglagesTresorerie?]> = {
  "money taken on an open bill waits for its ticket, which another till may print twice": [
    {
      paiements: [{ mode: "especes", montant: 1_000, creeLe: le(10) }],
      tickets: [
        { ...vente, _id: "ticket:1", net: 1_000, creeLe: le(11) },
        { ...vente, _id: "ticket:2", net: 1_000, creeLe: le(11), doublonDe: "ticket:1" },
      ],
    },
    ["10 VE 571 1000 4191 -1000", "11 VE 4191 1000 701 -1000"],
  ],
  "goods, services, VAT and tourist tax go to their own accounts, and half of them comes back": [
    {
      paiements: [{ mode: "ardoise", montant: 12_925, clientId: "client:1", creeLe: le(10) }],
      tickets: [
        {
          ...vente,
          _id: "ticket:1",
          lignes: [],
          brut: 12_925,
          net: 12_925,
          tva: { taux: 19.25, ht: 10_000, montant: 1_925 },
          creeLe: le(10),
        },
      ],
      lignes: [
        { ...ligne, _id: "ligne:1", prix: 2_981, conso: [{ articleId: "article:1", quantite: 1 }] },
        { ...ligne, _id: "ligne:2", prix: 8_944 },
        { ...ligne, _id: "ligne:3", prix: 1_000, produitId: "taxe:sejour" },
      ],
      retours: [
        {
          ticketId: "ticket:1",
          commandeId: "commande:1",
          mode: "avoir",
          clientId: "client:1",
          montant: 2_981,
          lignes: [{ ligneId: "ligne:1", nom: "", prix: 2_981, qte: 1 }],
          creeLe: le(11),
        },
      ],
    },
    [
      "10 VE 411 client:1 12925 701 -2500 706 -7500 4431 -1925 4478 -1000",
      "11 VE 701 2500 4431 481 411 client:1 -2981",
    ],
  ],
  "a deposit that goes back, or what was paid beyond a bill, takes nothing off the sales": [
    {
      retours: [
        {
          ...vente,
          mode: "especes",
          montant: 500,
          lignes: [{ ligneId: "acompte:commande:1", nom: "", prix: 500, qte: 1 }],
          creeLe: le(10),
        },
        {
          ...vente,
          mode: "momo",
          montant: 300,
          lignes: [{ ligneId: "trop-percu:commande:1", nom: "", prix: 300, qte: 1 }],
          creeLe: le(10),
        },
      ],
    },
    ["10 VE 4191 500 571 -500", "10 VE 4191 300 552 -300"],
  ],
  "goods without a supplier are bought once: when they are paid, or when they come if nobody paid that day": [
    {
      articles: [{ _id: "article:1", cout: 100 }],
      mouvements: [
        {
          nature: "reception",
          lignes: [{ articleId: "article:1", quantite: 200, cout: 100 }],
          creeLe: le(10),
        },
        {
          nature: "reception",
          lignes: [{ articleId: "article:1", quantite: 30, cout: 100 }],
          creeLe: le(11),
        },
      ],
      mouvementsCaisse: [
        { ...sortie, nature: "achat", montant: 5_000, motif: "Marché", creeLe: le(10, 18) },
        { ...sortie, nature: "achat", montant: 9_000, motif: "Marché", creeLe: le(11, 18) },
        { ...sortie, nature: "depense", montant: 10_000, categorie: "Marché", creeLe: le(11, 19) },
        { ...sortie, nature: "depense", montant: 800, categorie: "Transport", creeLe: le(11, 20) },
      ],
    },
    [
      "10 AC 601 15000 408 Achats sans fournisseur -15000",
      "10 CA 601 5000 571 -5000",
      "11 CA 408 Achats sans fournisseur 9000 571 -9000",
      "11 CA 601 10000 571 -10000",
      "11 CA 618 800 571 -800",
    ],
    { comptes: { Marché: "601" } },
  ],
  "a delivery is bought on its day, its invoice adds what it asks beyond, and one that came first covers the next":
    [
      {
        articles: [{ _id: "article:1", cout: 100 }],
        mouvements: [
          {
            _id: "mouvement:1",
            nature: "reception",
            fournisseur: depot,
            lignes: [{ articleId: "article:1", quantite: 10, cout: 100 }],
            creeLe: le(10),
          },
          {
            nature: "reception",
            fournisseur: "DÉPÔT  akwa",
            lignes: [{ articleId: "article:1", quantite: 7, cout: 100 }],
            creeLe: le(14),
          },
        ],
        facturesFournisseurs: [
          {
            fournisseur: depot,
            date: "2025-03-11",
            montant: 1_200,
            receptionId: "mouvement:1",
            creeLe: le(11),
          },
          { fournisseur: depot, date: "2025-03-12", montant: 500, creeLe: le(12) },
        ],
        reglementsFournisseurs: [{ fournisseur: depot, mode: "cheque", montant: 1_700, creeLe: le(13) }],
      },
      [
        `10 AC 601 1000 408 ${depot} -1000`,
        `11 AC 408 ${depot} 1000 601 200 401 ${depot} -1200`,
        `12 AC 601 500 401 ${depot} -500`,
        `13 BQ 401 ${depot} 1700 521 -1700`,
        `14 AC 601 200 408 ${depot} -200`,
      ],
    ],
  "one invoice may bill several deliveries": [
    {
      articles: [{ _id: "article:1", cout: 100 }],
      mouvements: [10, 11].map((jour) => ({
        _id: `mouvement:${jour}`,
        nature: "reception",
        fournisseur: depot,
        lignes: [{ articleId: "article:1", quantite: jour, cout: 100 }],
        creeLe: le(jour),
      })),
      facturesFournisseurs: [
        {
          _id: "facture:1",
          fournisseur: depot,
          date: "2025-03-12",
          montant: 2_150,
          receptionId: "mouvement:10",
          creeLe: le(12),
        },
      ],
      receptionsFacturees: [{ receptionId: "mouvement:11", factureId: "facture:1", creeLe: le(12) }],
    },
    [
      `10 AC 601 1000 408 ${depot} -1000`,
      `11 AC 601 1100 408 ${depot} -1100`,
      `12 AC 408 ${depot} 2100 601 50 401 ${depot} -2150`,
    ],
  ],
  "a deposit for crates is no purchase: what the invoice asks for them, or takes off for those that went back":
    [
      {
        articles: [{ _id: "article:1", cout: 100 }],
        mouvements: [
          [10, 2_000],
          [11, -500],
          [12, 2_000],
        ].map(([jour = 0, consigne]) => ({
          _id: `mouvement:${jour}`,
          nature: "reception",
          fournisseur: depot,
          lignes: [{ articleId: "article:1", quantite: 100, cout: 100 }],
          consigne,
          creeLe: le(jour),
        })),
        facturesFournisseurs: [
          [10, 12_050],
          [11, 9_500],
          // The deposit was paid in cash.
          [12, 10_000],
        ].map(([jour = 0, montant]) => ({
          fournisseur: depot,
          date: `2025-03-${jour + 3}` as Jour,
          montant,
          receptionId: `mouvement:${jour}`,
          creeLe: le(jour + 3),
        })),
        mouvementsCaisse: [
          { ...sortie, nature: "consigne", montant: 2_000, fournisseur: depot, creeLe: le(12, 13) },
          { ...sortie, sens: "entree", nature: "consigne", montant: 700, fournisseur: depot, creeLe: le(16) },
          { ...sortie, sens: "entree", nature: "consigne", montant: 300, creeLe: le(17) },
        ],
      },
      [
        ...[10, 11, 12].map((jour) => `${jour} AC 601 10000 408 ${depot} -10000`),
        `12 CA 4194 ${depot} 2000 571 -2000`,
        `13 AC 408 ${depot} 10000 4194 ${depot} 2000 601 50 401 ${depot} -12050`,
        `14 AC 408 ${depot} 10000 4194 ${depot} -500 401 ${depot} -9500`,
        `15 AC 408 ${depot} 10000 401 ${depot} -10000`,
        `16 CA 571 700 4194 ${depot} -700`,
        "17 CA 571 300 4194 -300",
      ],
    ],
  "a paper that two devices entered, each under one of its deliveries, is booked once": [
    {
      articles: [{ _id: "article:1", cout: 100 }],
      mouvements: [10, 11].map((jour) => ({
        _id: `mouvement:${jour}`,
        nature: "reception",
        fournisseur: depot,
        lignes: [{ articleId: "article:1", quantite: 10, cout: 100 }],
        creeLe: le(jour),
      })),
      facturesFournisseurs: [10, 11].map((jour) => ({
        _id: `facture:${jour}`,
        fournisseur: depot,
        date: "2025-03-12",
        montant: 2_000,
        receptionId: `mouvement:${jour}`,
        creeLe: le(12, jour),
      })),
      receptionsFacturees: [
        { receptionId: "mouvement:11", factureId: "facture:10" },
        { receptionId: "mouvement:10", factureId: "facture:11" },
      ],
    },
    [
      `10 AC 601 1000 408 ${depot} -1000`,
      `11 AC 601 1000 408 ${depot} -1000`,
      `12 AC 408 ${depot} 2000 401 ${depot} -2000`,
    ],
  ],
  "a second invoice for one delivery leaves the others waiting for theirs": [
    {
      articles: [{ _id: "article:1", cout: 100 }],
      mouvements: [1, 2].map((rang) => ({
        _id: `mouvement:${rang}`,
        nature: "reception",
        fournisseur: depot,
        lignes: [{ articleId: "article:1", quantite: 10, cout: 100 }],
        creeLe: le(10, 10 + rang),
      })),
      facturesFournisseurs: [1_000, 300].map((montant, rang) => ({
        fournisseur: depot,
        date: "2025-03-11",
        montant,
        receptionId: "mouvement:1",
        creeLe: le(11, 10 + rang),
      })),
    },
    [
      `10 AC 601 1000 408 ${depot} -1000`,
      `10 AC 601 1000 408 ${depot} -1000`,
      `11 AC 408 ${depot} 1000 401 ${depot} -1000`,
      `11 AC 601 300 401 ${depot} -300`,
    ],
  ],
  "a fee is booked once, and what was closed keeps its day whenever the night ends": [
    {
      reglements: [{ mode: "momo", montant: 10_000, clientId: "client:1", creeLe: le(11, 2) }],
      cloturesJournee: [
        {
          jour: "2025-03-11",
          fin: "2025-03-12T09:00:00.000Z",
          canaux: [
            { canal: "momo", attendu: 10_000, recu: 9_800, ecart: -200 },
            { canal: "carte", attendu: 0, recu: 500, ecart: 500 },
          ],
        },
      ],
    },
    [
      "10 MM 631 150 552 -150",
      "10 MM 552 10000 411 client:1 -10000",
      "11 BQ 521 500 758 -500",
      "11 MM 658 50 552 -50",
    ],
    { frais: { momo: 1.5 } },
  ],
  "the first count of an article, or its import, is what it starts with": [
    {
      articles: [
        { _id: "article:1", cout: 100, actif: true, creeLe: le(10, 8) },
        { _id: "article:2", cout: 100, actif: true, creeLe: le(10, 8) },
      ],
      inventaires: [
        { lignes: [{ articleId: "article:1", compte: 10, theorique: 0, cout: 100 }], creeLe: le(10, 9) },
        { lignes: [{ articleId: "article:1", compte: 12, theorique: 10, cout: 100 }], creeLe: le(11, 9) },
      ],
      mouvements: [
        {
          nature: "reception",
          reference: "Import",
          lignes: [{ articleId: "article:2", quantite: 3, cout: 100 }],
          creeLe: le(10, 9),
        },
      ],
    },
    ["10 AN 311 1300 104 -1300"],
  ],
  "what goes to the safe stays in cash, and a float that no safe held is the owner's": [
    {
      sessions: [
        { _id: "session:1", fondInitial: 20_000, creeLe: le(10, 10) },
        { _id: "session:2", fondInitial: 30_000, creeLe: le(11, 10) },
      ],
      fermetures: [{ sessionId: "session:1", especesComptees: 14_500, creeLe: le(10, 18) }],
      mouvementsCaisse: [
        {
          ...sortie,
          sessionId: "session:1",
          nature: "depot",
          montant: 2_000,
          motif: "Remise au coffre",
          creeLe: le(10),
        },
        {
          ...sortie,
          sessionId: "session:1",
          nature: "depot",
          montant: 3_000,
          motif: "Dépôt en banque",
          creeLe: le(10),
        },
      ],
    },
    [
      "10 AN 571 20000 104 -20000",
      "10 CA 521 3000 571 -3000",
      "10 CA 658 500 571 -500",
      "11 AN 571 13500 104 -13500",
    ],
  ],
  "a float is the owner's whole, and no more, when the safe has paid what it didn't hold": [
    {
      reglementsFournisseurs: [{ fournisseur: depot, mode: "especes", montant: 500, creeLe: le(10) }],
      sessions: [{ _id: "session:1", fondInitial: 20_000, creeLe: le(11) }],
    },
    [`10 CA 401 ${depot} 500 571 -500`, "11 AN 571 20000 104 -20000"],
  ],
  "the deposit of an event is owed until it is kept, and a salary bears the advance that it took back": [
    {
      mouvementsCaisse: [
        { sens: "entree", sessionId: "", nature: "caution", montant: 9_000, motif: "", creeLe: le(10) },
        {
          ...sortie,
          _id: "mouvement_caisse:a",
          nature: "avance",
          employeId: "employe:1",
          montant: 4_000,
          motif: "",
          creeLe: le(11),
        },
        {
          ...sortie,
          nature: "depense",
          categorie: "Salaires",
          paieId: "paie:1",
          montant: 56_000,
          motif: "",
          creeLe: le(13),
        },
      ],
      evenementEtapes: [{ etape: "caution_rendue", retenue: 2_000, creeLe: le(12) }],
      paies: [
        {
          _id: "paie:1",
          mois: "2025-03",
          employeId: "employe:1",
          ligne: { net: 56_000, avancesRetenues: [{ id: "mouvement_caisse:a", montant: 4_000 }] } as never,
        },
      ],
    },
    [
      "10 CA 571 9000 165 -9000",
      "11 CA 421 4000 571 -4000",
      "12 OD 165 2000 758 -2000",
      "13 OD 661 4000 421 -4000",
      "13 CA 661 56000 571 -56000",
    ],
  ],
  "a declared balance holds whatever was booked before its day": [
    {
      reglements: [{ mode: "virement", montant: 700, clientId: "client:1", creeLe: le(10) }],
      mouvementsTresorerie: [
        {
          nature: "virement",
          de: "banque",
          vers: "orange",
          montant: 90,
          motif: "",
          jour: "2025-03-12",
          le: le(12),
        },
      ],
    },
    ["10 BQ 521 700 411 client:1 -700", "11 AN 521 4300 104 -4300", "12 BQ 552 90 521 -90"],
    { soldes: { banque: { montant: 5_000, le: "2025-03-11" } } },
  ],
};

// No story has anything before the 10th, so a first day kept of 5 March must change nothing. The
// filter drops two kinds of entries that the stories don't list: those that touch 6031, the change
// in stock, which later tests cover, and the opening entries dated the 5th. A story without
// settings passes undefined, which lets the default of tenir apply.
test.each(Object.entries(HISTOIRES))("%s", (_nom, [documents, attendues, tresorerie]) => {
  // A device that keeps some weeks has forgotten nothing of a shop that is younger.
  for (const premier of [undefined, "2025-03-05"] as const)
    expect(
      tenir(documents, tresorerie, premier)
        .map(resumer)
        .filter((texte) => !/ 6031 |^05 AN/.test(texte)),
    ).toEqual(attendues);
});

test("goods that came before the first day that a device keeps, and are paid after it, are bought once", () => {
  // On the 10th, 5,000 of goods come and are paid the same day. On the 11th, 8,000 come and nobody
  // pays, so they are owed on 408. The payment of 6,000 leaves 2,000 owed; the next one, of 3,000,
  // clears these and buys 1,000 more.
  const documents: Documents = {
    articles: [{ _id: "article:1", cout: 100 }],
    mouvements: [
      { nature: "reception", lignes: [{ articleId: "article:1", quantite: 50, cout: 100 }], creeLe: le(10) },
      { nature: "reception", lignes: [{ articleId: "article:1", quantite: 80, cout: 100 }], creeLe: le(11) },
    ],
    mouvementsCaisse: [
      { ...sortie, nature: "achat", montant: 5_000, creeLe: le(10, 18) },
      { ...sortie, nature: "achat", montant: 6_000, creeLe: le(14) },
      { ...sortie, nature: "achat", montant: 3_000, creeLe: le(15) },
    ],
  };
  // Keeps only the cash entries from the 12th on, the days that both devices can tell. The full
  // ledger also books the two deliveries, which the other one takes as already past.
  const depuisLe12 = (premier?: Jour) =>
    tenir(documents, {}, premier)
      .filter(({ date, journal }) => date >= "2025-03-12" && journal === "CA")
      .map(resumer);
  expect(depuisLe12("2025-03-12")).toEqual([
    "14 CA 408 Achats sans fournisseur 6000 571 -6000",
    "15 CA 408 Achats sans fournisseur 2000 601 1000 571 -3000",
  ]);
  // The full ledger must split the payments in the same way, or two devices of one shop would show
  // different purchases.
  expect(depuisLe12()).toEqual(depuisLe12("2025-03-12"));
  // The payments take 8,000 off 408. The balance is 0 only if the ledger that starts on the 12th
  // opens with those 8,000 already owed.
  expect(soldeEcritures(tenir(documents, {}, "2025-03-12"), "408")).toBe(0);
});

test("the stock of an archived article isn't in the books if its sales are forgotten, or it never had any", () => {
  // Ten pieces found where none were expected, at 100 each: a starting stock of 1,000. This helper
  // is local to the test and hides the one of the same name declared further down, which takes
  // other arguments.
  const compter = (articleId: string) => ({
    lignes: [{ articleId, compte: 10, theorique: 0, cout: 100 }],
    creeLe: le(10, 9),
  });
  // The first article is archived and has a count. The second is active but was created on the
  // 14th and never counted, so it must add nothing to the stock.
  const documents: Documents = {
    articles: [
      { _id: "article:1", cout: 100, actif: false, creeLe: le(10, 8) },
      { _id: "article:2", cout: 100, actif: true, creeLe: le(14, 8) },
    ],
    inventaires: [compter("article:1")],
  };
  const vendre = (quantite: number, jour: number) => ({
    ...ligne,
    _id: `ligne:${jour}` as const,
    conso: [{ articleId: "article:1", quantite }],
    creeLe: le(jour),
  });
  // One piece is sold before the 12th and two after it. The device that keeps only days from the
  // 12th on is given the second sale alone.
  const [vieille, recente] = [vendre(1, 10), vendre(2, 13)];
  const livre = (lignes: Documents["lignes"], premier?: Jour) => tenir({ ...documents, lignes }, {}, premier);
  const enStock = (ecritures: readonly Ecriture[]) => soldeEcritures(ecritures, "311");
  const oublieuse = livre([recente], "2025-03-12");
  // With both sales known, 10 - 1 - 2 leaves 7 pieces, worth 700. The forgetful device can't tell
  // what is left of an archived article and holds 0, as does a ledger in which the article never
  // sold.
  expect([livre([vieille, recente]), oublieuse, livre([])].map(enStock)).toEqual([700, 0, 0]);
  // What it sold since has cost as much as anywhere.
  expect(soldeEcritures(oublieuse, "6031")).toBe(200);
});

test("an entry always names its document, on one line, the same each time", () => {
  // The reference of the entry comes from this id: the journal, then the id without its hyphen and
  // in capitals, CA-3F2A9C1E.
  const mouvement = { ...sortie, _id: "mouvement_caisse:3f2a-9c1e", montant: 500, creeLe: le(10) } as const;
  // The line break inside the reason must become a single space, because a label has to fit on one
  // line of an export. The ledger is built anew on each call, so comparing two calls shows that
  // nothing in an entry changes from one run to the next.
  const tenue = () => tenir({ mouvementsCaisse: [{ ...mouvement, nature: "autre", motif: "Trop\r\nbu" }] });
  expect(tenue()).toMatchObject([{ piece: "CA-3F2A9C1E", libelle: "Autre mouvement : Trop bu" }]);
  expect(tenue()).toEqual(tenue());
});

test("an order cancelled on another day leaves the stock of its own day as it was told", () => {
  const conso = [{ articleId: "article:1", quantite: 2 }];
  const reception = [{ articleId: "article:1", quantite: 10, cout: 100 }];
  const documents: Documents = {
    articles: [{ _id: "article:1", cout: 100, creeLe: le(10, 7) }],
    mouvements: [{ nature: "reception", lignes: reception, creeLe: le(10, 8) }],
    lignes: [
      { ...ligne, _id: "ligne:1", conso, creeLe: le(10) },
      { ...ligne, _id: "ligne:2", conso, creeLe: le(11) },
    ],
  };
  // The first line is cancelled two days after it was ordered, the second within the hour. Only
  // the first has to show as a change on a day of its own.
  const annulations = [
    { ligneId: "ligne:1", creeLe: le(12) },
    { ligneId: "ligne:2", creeLe: le(11, 13) },
  ];
  // Entries for the change in stock are recognised by their document, INV, which sets them apart
  // from the purchase of the same goods.
  const variations = tenir({ ...documents, annulations }).flatMap((ecriture) =>
    ecriture.piece === "INV" ? resumer(ecriture) : [],
  );
  // On the 10th, 10 pieces come in and 2 go out: 8 at 100 make 800. On the 11th, 2 go out and come
  // back, so there is no entry. On the 12th, the 2 pieces of the first line return for 200, and
  // the 800 already told for the 10th stays as it was.
  expect(variations).toEqual(["10 OD 311 800 6031 -800", "12 OD 311 200 6031 -200"]);
});

test("money given back for what another till had sold comes from the same accounts, whatever its bill becomes", () => {
  // Only the wine consumes stock, so it is sold as goods on 701. The room consumes nothing and
  // goes to 706.
  const conso = [{ articleId: "article:vin", quantite: 1 }];
  const salle = { ...ligne, _id: "ligne:salle", nom: "Salle", prix: 2_000, creeLe: le(10, 8) } as const;
  const vin = { ...ligne, _id: "ligne:vin", nom: "Vin", prix: 1_000, conso, creeLe: le(10, 8) } as const;
  // Cancels at 13:00, after the ticket of 12:00 and, on the 10th, before the refund of 14:00. That
  // order is what lets the refund be traced to the lines cancelled just before it.
  const annuler = ({ _id: ligneId }: { _id: string }, jour: number) => ({
    commandeId: "commande:1",
    ligneId,
    creeLe: le(jour, 13),
  });
  // Sells both lines for 3,000, cancels some of them, then gives their price back. The return only
  // says that too much was paid and names no article, so its accounts have to be worked out from
  // the cancelled lines. The second argument adds what happens to the bill on later days, which
  // must not alter that refund.
  const rendre = (annulees: readonly (typeof salle | typeof vin)[], suite: Documents) => {
    const montant = annulees.reduce((total, { prix }) => total + prix, 0);
    const ecritures = tenir({
      commandes: [{ _id: "commande:1", creeLe: le(10, 8) }],
      paiements: [{ commandeId: "commande:1", mode: "especes", montant: 3_000, creeLe: le(10) }],
      tickets: [
        {
          ...vente,
          _id: "ticket:1",
          lignes: [salle, vin].map(({ _id, nom, prix }) => ({ nom, prix, qte: 1, de: [_id] })),
          brut: 3_000,
          net: 3_000,
          marchandises: 1_000,
          creeLe: le(10),
        },
      ],
      retours: [
        {
          ...vente,
          ticketId: "ticket:1",
          mode: "especes",
          montant,
          lignes: [{ ligneId: "trop-percu:commande:1", nom: "", prix: montant, qte: 1 }],
          creeLe: le(10, 14),
        },
      ],
      lignes: [salle, vin, ...(suite.lignes ?? [])],
      annulations: [...annulees.map((une) => annuler(une, 10)), ...(suite.annulations ?? [])],
    });
    // The second entry of the sales journal is the refund; the first is the sale itself.
    return ecritures.filter(({ journal }) => journal === "VE").map(resumer)[1];
  };
  // One more bottle ordered on the next day raises the bill again. If the refund were worked out
  // from the bill as it stands at the end, its split would move.
  const encore = { lignes: [{ ...vin, _id: "ligne:encore", creeLe: le(11) } as const] };
  // Both lines are cancelled, so the 3,000 takes back 1,000 of goods and 2,000 of services, with
  // or without the bottle that follows.
  for (const suite of [{}, encore])
    expect(rendre([salle, vin], suite)).toBe("10 VE 701 1000 706 2000 571 -3000");
  // Only the wine is given back, so only goods are reduced. Cancelling the room on the 11th comes
  // after the refund and must not pull it towards 706.
  for (const suite of [{}, { annulations: [annuler(salle, 11)] }])
    expect(rendre([vin], suite)).toBe("10 VE 701 1000 571 -1000");
});

const RIZ = "article:riz";
/**
 * A count takes what was found, then what was expected. The gap of a first count is starting
 * stock: 10 delivered less 4 sold leaves 6, and 1,006 found means that 1,000 were there before. At
 * 400 each, that is 400,000 at the start, and the 6 pieces bought since make a change of 2,400.
 */
const compter = (compte: number, theorique: number, creeLe: string, cout = 400) => ({
  lignes: [{ articleId: RIZ, compte, theorique, cout, coutMoyen: cout }],
  creeLe,
});
/**
 * Always at a cost of 400. If the first count finds less than was delivered, nothing was there at
 * first: of 10 pieces, 8 remain, so the start is 0 and the change is 3,200. The extra fields are
 * spread last and can replace those above.
 */
const entrer = (quantite: number, creeLe: string, champs: object = {}) => ({
  nature: "reception" as const,
  lignes: [{ articleId: RIZ, quantite, cout: 400 }],
  creeLe,
  ...champs,
});
/**
 * Marks a delivery as stock brought into the program, which opens the books instead of being
 * bought. When a count then finds 0 of the 58,827 pieces imported, both the start and the change
 * must come back to 0.
 */
const importe = { reference: "Import" };
/**
 * No price is given: these tests look only at what a sale takes off the shelf.
 */
const vendu = (quantite: number, creeLe: string) => ({
  ...ligne,
  conso: [{ articleId: RIZ, quantite }],
  creeLe,
});
/**
 * A new cost restates the starting stock only for what is still unsold. With 1,000 pieces typed at
 * 4,000 and 10 sold before the correction to 400, the start is 990 x 400 + 10 x 4,000 = 436,000.
 * The stock ends at 396,000, so the change is -40,000, the cost of the ten pieces as it stood when
 * they were sold.
 */
const changerCout = (ancien: number, cout: number, creeLe: string) => ({
  articleId: RIZ,
  ancien,
  cout,
  creeLe,
});

/** What the shelf started with, and what it did to the result since. */
test.each<[string, Documents, depart: number, variation: number]>([
  [
    "a shelf entered without a cost, then ten pieces bought",
    { inventaires: [compter(1_000, 0, le(10), 0)], mouvements: [entrer(10, le(12))] },
    400_000,
    4_000,
  ],
  [
    "a shelf counted after a first delivery and some sales",
    {
      mouvements: [entrer(10, le(10))],
      lignes: [vendu(4, le(11))],
      inventaires: [compter(1_006, 6, le(12))],
    },
    400_000,
    2_400,
  ],
  [
    "a delivery of which the first count finds some missing",
    { mouvements: [entrer(10, le(10))], inventaires: [compter(8, 10, le(10, 14))] },
    0,
    3_200,
  ],
  [
    "a first count typed wrong after a delivery, put right in the hour",
    {
      mouvements: [entrer(10, le(10))],
      inventaires: [compter(0, 10, le(12)), compter(110, 0, le(12, 13))],
    },
    40_000,
    4_000,
  ],
  [
    "a line imported by mistake, and counted as 0",
    { mouvements: [entrer(58_827, le(10), importe)], inventaires: [compter(0, 58_827, le(10, 13))] },
    0,
    0,
  ],
  [
    "a cost typed ten times too high, put right before anything was sold",
    { inventaires: [compter(1_000, 0, le(10), 4_000)], coutsArticles: [changerCout(4_000, 400, le(15))] },
    400_000,
    0,
  ],
  [
    "a cost typed ten times too high, put right once ten pieces were sold",
    {
      inventaires: [compter(1_000, 0, le(10), 4_000)],
      lignes: [vendu(10, le(11))],
      coutsArticles: [changerCout(4_000, 400, le(15))],
    },
    436_000,
    -40_000,
  ],
  [
    "weekly counts, of what nobody rings up",
    { inventaires: [compter(100, 0, le(10)), compter(40, 100, le(17)), compter(90, 40, le(19))] },
    40_000,
    -4_000,
  ],
])("%s: what was there at first is neither bought nor earned", (_nom, documents, depart, variation) => {
  // The article itself has a cost of 0, so any value comes from the counts, deliveries and cost
  // changes of the story. In the first one, 1,000 pieces are counted without a cost, and the
  // delivery at 400 that follows gives them one: 400,000 at the start.
  const articles = [{ _id: RIZ, cout: 0, actif: true, creeLe: le(10, 7) }];
  const ecritures = tenir({ articles, ...documents });
  // Both accounts are credited when stock is opened or grows, so their balance is turned round to
  // read as a gain. Subtracting from 0 matters: a plain minus sign would turn a balance of 0 into
  // -0, which toEqual doesn't accept as 0. In the weekly counts, only the first one sets the
  // start: going from 100 to 40 and then to 90 is a net loss of 10 pieces, or -4,000.
  expect([0 - soldeEcritures(ecritures, "104"), 0 - soldeEcritures(ecritures, "6031")]).toEqual([
    depart,
    variation,
  ]);
});

test.each<[string, Documents, variation: number]>([
  [
    "a shelf entered since, whose cost is put right",
    { inventaires: [compter(1_000, 0, le(14), 4_000)], coutsArticles: [changerCout(4_000, 400, le(15))] },
    0,
  ],
  [
    "a cost that falls once goods were bought, and some of them sold",
    {
      mouvements: [entrer(100, le(10))],
      lignes: [vendu(10, le(11))],
      inventaires: [compter(90, 90, le(12))],
      coutsArticles: [changerCout(400, 100, le(15))],
    },
    -27_000,
  ],
])("%s: devices that have forgotten older sales say the same of it", (_nom, documents, variation) => {
  const articles = [{ _id: RIZ, cout: 0, actif: true, creeLe: le(10, 7) }];
  // Falls after the sale and the delivery of the second story, but before the cost changes of the
  // 15th, so both devices have to book the corrections themselves.
  const premier: Jour = "2025-03-13";
  // Looks only at entries from the first day kept on, because the full ledger also holds the
  // change in stock of earlier days, which the other device can't tell.
  const depuis = (ecritures: readonly Ecriture[]) =>
    0 -
    soldeEcritures(
      ecritures.filter(({ date }) => date >= premier),
      "6031",
    );
  // The sales are emptied last, so that they replace those of the story. The counts, deliveries
  // and cost changes stay, and have to be enough to reach the same figure.
  const oublies = { articles, ...documents, lignes: [] };
  // In the second story, 90 of the 100 pieces bought are left when their cost falls from 400 to
  // 100: 90 x -300 = -27,000. In the first, the shelf was entered on the 14th and nothing was
  // sold, so the new cost restates the start and the change is 0.
  expect([depuis(tenir({ articles, ...documents })), depuis(tenir(oublies, {}, premier))]).toEqual([
    variation,
    variation,
  ]);
});
