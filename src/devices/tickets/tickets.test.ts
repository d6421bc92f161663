/*
 * Checks printed papers by building their blocks, rendering them as text 60 characters wide and
 * comparing the lines that a customer or cashier would read. Settings go through the shared local
 * data store: `etablissement` writes them there and returns the resolved result, and a default set
 * is put back before each test. The clock is held at half past midnight local time, while UTC is
 * still on the day before, so a date taken in the wrong zone shows up as a wrong line. Small
 * factories supply complete defaults, and each case overrides only the fields it is about.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { RapportZ } from "@/core/data/documents/caisse";
import type { ParametresEtablissement } from "@/core/data/documents/parametres";
import type { Retour, Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { lireDocument } from "@/core/data/lireDocument";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import type { RapportCloture } from "@/domain/reports/rapportCloture";
import type { BlocTicket } from "./blocTicket";
import { ticketBonStation } from "./ticketBonStation";
import { ticketEnEscPos } from "./ticketEnEscPos";
import { ticketEnHtml } from "./ticketEnHtml";
import { ticketEnTexte } from "./ticketEnTexte";
import { ticketRapportCaisse } from "./ticketRapportCaisse";
import { ticketRapportCloture, ticketRapportZ } from "./ticketRapportCloture";
import { ticketCarteForfait, ticketDepot } from "./ticketsClient";
import { ticketEvenement } from "./ticketsReservation";
import { type Addition, ticketAddition, ticketCaisse, ticketReglement, ticketRetour } from "./ticketVente";

/**
 * With VAT on, totals read "TOTAL TTC"; `niu` prints in the heading, while the empty fields leave
 * no line.
 */
const TVA = { tva: true, taux: 19.25, niu: "M01", rccm: "", mention: "" };

/**
 * Replaces the settings in the store, then reads them back through the same function as the
 * application. The merge is shallow: passing `parametres` would drop the time zone, on which the
 * expected dates and hours depend.
 */
function etablissement(champs: ParametresEtablissement = {}) {
  const document = { nom: "Chez Awa", parametres: { fuseau: "Africa/Douala" }, ...champs };
  donneesLocales.setState({ parametres: [document] as never });
  return reglagesEtablissement();
}

/** The lines of a ticket without its frame, spaces run together. */
const lignes = (blocs: BlocTicket[]) =>
  ticketEnTexte(blocs, 60)
    .split("\n")
    .slice(1, -1)
    .map((ligne) => ligne.trim().replace(/ {2,}/g, " | "));

beforeEach(() => {
  // 23:30 UTC on the 18th is 00:30 on the 19th in Douala. Only `Date` is faked, which leaves
  // `performance.now` running for the speed test below.
  vi.useFakeTimers({ now: new Date("2026-07-18T23:30:00Z"), toFake: ["Date"] });
  // The store outlives a test, so the settings left by the previous one have to be overwritten.
  etablissement();
});
// Gives the real clock back, so that the frozen date does not leak out of a test.
afterEach(() => vi.useRealTimers());

/**
 * A sale at the counter, paid in cash, without discount or VAT. Overrides are not recalculated: a
 * test that changes the lines has to give matching totals itself if it looks at them.
 */
const ticket = (champs: Partial<Ticket>): Ticket => ({
  _id: "ticket:1",
  type: "ticket",
  creeLe: "2026-01-30T23:30:00.000Z",
  numero: "AB-000001",
  commandeId: "c",
  commandes: ["c"],
  table: "",
  serveur: "Moussa",
  caissierId: "utilisateur:u",
  lignes: [{ nom: "Thé", qte: 1, prix: 500 }],
  brut: 500,
  remise: 0,
  net: 500,
  paiements: [{ mode: "especes", montant: 500 }],
  ...champs,
});

// The rounding case: 2 × 443 and 3 × 797 make 3277, two more than the 2275 given back plus the
// insurer's 1000.
it("prints a credit note whose articles add up to what is given back, and to the insurer's part", () => {
  const retour = {
    numero: "AV-1",
    ticketNumero: "1",
    lignes: [
      { ligneId: "a", nom: "Pain", qte: 2, prix: 443 },
      { ligneId: "b", nom: "Riz", qte: 3, prix: 797 },
    ],
    mode: "especes",
    montant: 2_275,
    motif: "Échange",
    creeLe: "2026-01-30T23:30:00.000Z",
  } as Partial<Retour> as Retour;
  // The first line's share of 3275 is 885 and the second takes the remaining 2390, so the printed
  // articles less the insurer's 1000 come to the total of 2275.
  const imprime = lignes(ticketRetour(retour, etablissement(), { caissier: "S", partAssureur: 1_000 }));
  expect(imprime).toEqual(
    expect.arrayContaining([
      "2 × Pain | -885 F",
      "3 × Riz | -2 390 F",
      "Part de l’assureur | 1 000 F",
      "TOTAL | -2 275 F",
    ]),
  );
});

// Puts the optional parts of a shop receipt on one paper, so that their order is checked along
// with their wording. The two serial numbers differ in the last digit: only the first passes the
// IMEI check, and the other has to fall back to a plain serial number.
it("prints the receipt of a shop with what was promised on each article", () => {
  const imprime = lignes(
    ticketCaisse(
      ticket({
        lignes: [
          { nom: "Riz", qte: 3, prix: 1500 },
          // Grouped lines, each rounded by itself.
          { nom: "Crevettes", qte: 1.5, prix: 2333, montant: 3501 },
          {
            nom: "Téléphone",
            qte: 1,
            prix: 60000,
            series: ["490154203237518", "490154203237519"],
            garantie: 1,
          },
        ],
        brut: 68001,
        remise: 6000,
        forfaits: { montant: 4000, numeros: ["F-001", "F-002"] },
        net: 62001,
        tva: { taux: 19.25, montant: 10009, ht: 51992 },
        economies: 700,
        paiements: [
          { mode: "especes", montant: 62001, recu: 70000, rendu: 7999 },
          { mode: "momo", montant: 1, libelle: "Wave", client: "Aïcha", reference: "TX9" },
        ],
      }),
      etablissement({
        fiscalite: TVA,
        secteur: "commerce",
        documents: { ticket: { echange: "Échange sous 7 jours" } },
      }),
      { caissier: "Sali", duplicata: true },
    ),
  );
  // The whole paper is compared, so an extra or misplaced line fails too. The figures agree: 68001
  // less 4000 of packages and 2000 of discount is 62001, which is also 51992 plus 10009 of VAT.
  // The sale is dated by its own time, the duplicate by the clock.
  expect(imprime).toEqual([
    "*** DUPLICATA ***",
    "CHEZ AWA",
    "NIU : M01",
    "=".repeat(60),
    "TICKET DE CAISSE",
    "Ticket n° AB-000001",
    "=".repeat(60),
    "Date | 31/01/2026 00:30",
    "Vente | au comptoir",
    "Vendeur | Moussa",
    "Caisse | Sali",
    "-".repeat(60),
    "3 × Riz | 4 500 F",
    "1 500 F l’unité",
    "1.5 × Crevettes | 3 501 F",
    "2 333 F l’unité",
    "1 × Téléphone | 60 000 F",
    "IMEI : 490154203237518",
    "N° de série : 490154203237519",
    // Sold on the 31st where the shop is, still the 30th in UTC.
    "Garantie 1 mois, jusqu’au 28 févr. 2026",
    "Sous-total | 68 001 F",
    "Forfait F-001, F-002 | -4 000 F",
    "Remise | -2 000 F",
    "-".repeat(60),
    "TOTAL TTC | 62 001 F",
    "dont TVA 19,25 % | 10 009 F",
    "Total HT | 51 992 F",
    "-".repeat(60),
    "Espèces | 62 001 F",
    "Espèces reçues | 70 000 F",
    "Monnaie rendue | 7 999 F",
    "Wave · Aïcha (TX9) | 1 F",
    "Vous avez économisé 700 F",
    "-".repeat(60),
    "Échange sous 7 jours",
    "Merci pour vos achats, à bientôt !",
    "Duplicata imprimé le 19/07/2026 00:30",
  ]);
});

// Savings and exchange terms are filled in on purpose: their absence then proves that the
// restaurant model hides them, not that there was nothing to print.
it("tells a take-away order from a table, and leaves the shop's words out of a restaurant", () => {
  const imprime = lignes(
    ticketCaisse(
      ticket({
        table: "À emporter 12",
        service: "emporter",
        economies: 700,
        client: { id: "x", nom: "Aïcha" },
      }),
      etablissement({ secteur: "restauration", documents: { ticket: { echange: "Échange sous 7 jours" } } }),
      { caissier: "Sali" },
    ),
  );
  // The place keeps its full name under "Commande", and the seller is called "Serveur" because the
  // sale has a table or a service.
  expect(imprime).toEqual(
    expect.arrayContaining(["Commande | À emporter 12", "Serveur | Moussa", "Client | Aïcha"]),
  );
  // Covers the duplicate mark and the discount as well, which must stay away when `duplicata` is
  // left out and `remise` is 0.
  expect(imprime.join()).not.toMatch(/économisé|Échange|DUPLICATA|Remise/);
});

/**
 * The settings are read at the time of the call, so a test that wants others must pass them or set
 * them in the store first.
 */
const addition = (champs: Partial<Addition>): Addition => ({
  etablissement: reglagesEtablissement(),
  table: "Table 4",
  lignes: [{ nom: "Nuit", qte: 1, prix: 11150 }],
  brut: 11150,
  remise: 0,
  net: 11150,
  paye: 0,
  ...champs,
});

// A hotel is used here, and it gets the restaurant model: title, tips and service mention all
// follow from it.
it("bills a table: VAT without the tourist tax, tips on what is left, and no claim to be a receipt", () => {
  const ticket = { pourboire: [5, 10], serviceNonCompris: true };
  const hotel = etablissement({ fiscalite: TVA, secteur: "hotellerie", documents: { ticket } });
  // The net of 11150 holds 1150 of tourist tax, so VAT is taken from 10000 and comes to 1614. With
  // 1000 already paid, 10150 is left: 5 % is 507.5, rounded to 500, and 10 % is 1015, rounded to
  // 1000.
  const imprime = lignes(ticketAddition(addition({ etablissement: hotel, taxeSejour: 1150, paye: 1000 })));
  expect(imprime).toContain("Table | 4");
  // Compared from the total to the end, because the order matters here: what is left to pay comes
  // before the tips worked out from it.
  expect(imprime.slice(imprime.indexOf("TOTAL TTC | 11 150 F"))).toEqual([
    "TOTAL TTC | 11 150 F",
    "dont TVA 19,25 % | 1 614 F",
    "Déjà payé | 1 000 F",
    "Reste à payer | 10 150 F",
    "Service non compris",
    "-".repeat(60),
    "Pourboire suggéré",
    "5 % | 500 F",
    "10 % | 1 000 F",
    "-".repeat(60),
    "Addition : ce document n'est pas un reçu.",
    "Merci de votre visite, à très bientôt !",
  ]);
  // Same ticket settings as the hotel, but a sector that gets the shop's wording: tips and service
  // mention have to disappear although they are set.
  const boutique = etablissement({
    secteur: "mode",
    documents: { ticket },
  });
  const forfaits = { montant: 2_000, numeros: ["FO-001"] };
  // The package covers the whole discount, 13150 less 2000 being 11150, so the package row appears
  // and no "Remise" row follows it.
  const seances = addition({ etablissement: boutique, brut: 13_150, remise: 2_000, forfaits });
  expect(lignes(ticketAddition(seances))).toContain("Forfait FO-001 | -2 000 F");
  expect(lignes(ticketAddition(seances)).join()).not.toMatch(/Remise/);
  // The plain case: no VAT settings, no discount and nothing paid, so the rows that depend on them
  // must be missing as well.
  const note = lignes(ticketAddition(addition({ etablissement: boutique })));
  expect(note).toContain("NOTE");
  expect(note.at(-1)).toBe("Merci pour vos achats, à bientôt !");
  expect(note.join()).not.toMatch(/Pourboire|Service|TVA|payé/);
});

// The last day is included. It is already the 19th in the establishment, so a message that ends on
// the 18th is over, although UTC is still on that day.
it.each([
  ["2026-07-19" as const, "Bonne fête !"],
  ["2026-07-18" as const, "À demain"],
])("prints a message of the moment until %s, in the establishment's time", (jusquau, message) => {
  // Both messages are set, so the result shows which one wins: the one of the moment while it
  // lasts, the usual one afterwards.
  const ticket = { message: "À demain", messageMoment: { texte: "Bonne fête !", jusquau } };
  const imprime = lignes(
    ticketAddition(addition({ etablissement: etablissement({ documents: { ticket } }) })),
  );
  expect(imprime.at(-1)).toBe(message);
});

// Settings are synchronised data and may hold values of the wrong type: an unknown model, tips as
// text, a date that is not one, a link of over 4000 characters. Printing must go on regardless.
it("prints with whatever ticket settings another device may hold", () => {
  const parametres = {
    _id: "parametres:etablissement",
    type: "parametres",
    documents: {
      slogan: ["x"],
      logo: 3,
      ticket: {
        modele: "modele-a-venir",
        pourboire: "10",
        messageMoment: { texte: "Bonne fête !", jusquau: "bientôt" },
        qr: { lien: `https://exemple.cm/${"x".repeat(4_000)}` },
      },
    },
  };
  // The returned value is not used: the settings are taken from this same object afterwards, so
  // whatever reading corrects has to be corrected in place.
  lireDocument(parametres as never);
  const { documents } = parametres as object as ParametresEtablissement;
  const blocs = ticketAddition(addition({ etablissement: etablissement({ documents, secteur: "mode" }) }));
  // The standard closing words are expected, which means that the message with the unreadable end
  // date has been passed over.
  expect(lignes(blocs)).toContain("Merci pour vos achats, à bientôt !");
  expect(ticketEnHtml(blocs)).toContain("Merci pour vos achats");
});

// One case for each side of zero: a positive balance is owed, while zero and below are worded as
// an advance or, for a prepaid card, as credit shown without its sign.
it.each([
  [{ reste: 300 }, "Reste dû | 300 F"],
  [{ reste: 0 }, "Avance | 0 F"],
  [{ reste: -2000, nature: "prepaiement" as const }, "Solde à votre crédit | 2 000 F"],
])("tells the balance after a settlement: %j", (champs, ligne) => {
  // The date is given below with the case's own fields, which come last so that `reste` and
  // `nature` are theirs.
  const recu = { etablissement: "Chez Awa", client: "Z", montant: 500, mode: "Espèces", caissier: "S" };
  expect(lignes(ticketReglement({ ...recu, date: "2026-07-18T10:00:00Z", ...champs }))).toContain(ligne);
});

// A reprint is used because it carries one more line, the warning under the title that keeps the
// station from preparing the order twice.
it("writes what a station has to prepare", () => {
  const bon = {
    station: "Chicha d’été",
    table: "T4",
    serveur: "Moussa",
    fonction: "chef de rang",
    envoyeLe: "2026-07-18T19:05:00Z",
    lignes: [
      {
        qte: 0.5,
        nom: "Poulet",
        options: [{ choix: "Grillé" }, { choix: "Sauce" }],
        pour: "Menu midi",
        note: "vite",
      },
      { qte: 1, nom: "Frites" },
    ],
    reimpression: true,
  };
  // 19:05 UTC prints as 20:05 local time. The closing count adds quantities, not lines: 0.5 and 1
  // make 1,5. Note that quantities in front of a name keep a point, while this count takes a
  // comma.
  expect(lignes(ticketBonStation(bon))).toEqual([
    "BON CHICHA D’ÉTÉ",
    "*** RÉIMPRESSION ***",
    "Table T4",
    "Pris par : Moussa (chef de rang)",
    "Envoyé à 20:05",
    "-".repeat(60),
    "0.5 × Poulet",
    "Grillé, Sauce",
    "Pour : Menu midi",
    "→ vite",
    "1 × Frites",
    "-".repeat(60),
    "1,5 articles",
  ]);
});

// "Empty" covers several cases: no VAT, no cancelled sale and no closed till. The first leaves its
// rows out, while the others are stated as zero or in words.
it("prints a Z report whose empty parts say so", () => {
  // Only the fields that the report prints are given, hence the cast. `modes` has no mobile money
  // or card, and has a transfer at 0, to see which of them still get a row.
  const z = {
    numero: 7,
    jour: "2026-07-18",
    depuis: "2026-07-17T22:00:00Z",
    creeLe: "2026-07-18T22:00:00Z",
    parId: "utilisateur:awa",
    ventes: {
      ttc: 10000,
      additions: 4,
      remises: { nombre: 1, montant: 200 },
      annulations: { nombre: 0, montant: 0 },
    },
    tva: null,
    retours: { nombre: 1, montant: 1000, modes: { avoir: 1000 } },
    modes: { especes: 9000, ardoise: 1000, virement: 0 },
    reglements: { momo: 500 },
    tickets: [{ code: "AB", premier: "AB-000001", dernier: "AB-000004", nombre: 4 }],
    sessions: [],
    ouvertes: { nombre: 0, montant: 0 },
    cumul: 90000,
  } as unknown as RapportZ;
  // The name lookup puts the identifier in capitals, which shows that the report calls it instead
  // of printing the raw identifier.
  const imprime = lignes(ticketRapportZ(z, etablissement(), (id) => id.toUpperCase()));
  // Mobile money and card print at 0 even though they are missing from the data, whereas the
  // transfer at 0 is left out. Net sales are 10000 less 1000 returned, and the last ticket number
  // is printed without the prefix it shares with the first.
  expect(imprime.slice(imprime.indexOf("RAPPORT Z N° 000007"))).toEqual([
    "RAPPORT Z N° 000007",
    "Journée du 18 juillet 2026",
    "Du 17/07/2026 23:00",
    "au 18/07/2026 23:00",
    "Clôturé par UTILISATEUR:AWA",
    "-".repeat(60),
    "VENTES",
    "Ventes réglées | 4",
    "Chiffre d'affaires | 10 000 F",
    "Remises (1) | 200 F",
    "Annulations (0) | 0 F",
    "Retours (1) | -1 000 F",
    "en avoir | 1 000 F",
    "Ventes nettes | 9 000 F",
    "-".repeat(60),
    "PAR MODE DE PAIEMENT",
    "Espèces | 9 000 F",
    "Mobile Money | 0 F",
    "Carte | 0 F",
    "Ardoise | 1 000 F",
    "-".repeat(60),
    "ARDOISES RÉGLÉES",
    "Mobile Money | 500 F",
    "-".repeat(60),
    "TICKETS",
    "AB-000001 → 000004 | 4",
    "-".repeat(60),
    "CAISSES",
    "Aucune caisse clôturée",
    "-".repeat(60),
    "GRAND TOTAL | 90 000 F",
    "Ventes cumulées depuis le premier rapport Z",
  ]);

  // What came back bears no VAT: tax and net add up to the amount above them.
  const taxe = { ...z, tva: { taux: 20, montant: 1500, ht: 7500 } };
  // Keeps the rows about tax and net sales only, so the two comparisons below do not depend on the
  // rest of the report.
  const ventes = (rapport: RapportZ) =>
    lignes(ticketRapportZ(rapport, etablissement(), String)).filter((ligne) =>
      /TTC|HT|TVA|nettes/.test(ligne),
    );
  const taxes = ["TVA 20 % | 1 500 F", "Total HT | 7 500 F"];
  // 1500 of tax and 7500 before tax make 9000, the net sales, not the 10000 of turnover.
  expect(ventes(taxe)).toEqual(["Chiffre d'affaires TTC | 10 000 F", "Ventes nettes | 9 000 F", ...taxes]);
  // Reports may have no `retours` at all: the net sales row then goes, since it would repeat the
  // turnover.
  expect(ventes({ ...taxe, retours: undefined })).toEqual(["Chiffre d'affaires TTC | 10 000 F", ...taxes]);
});

it("prints the sections that the day has, and costs only to those who may see them", () => {
  // One record reused in several lists. It has both a client and a table, so the expected lines
  // show which of the two a section prints.
  const fait = { creeLe: "2026-07-18T10:00:00Z", client: "Aïcha", table: "T4", montant: 500 };
  // Lists that the report expects to find even when empty. They are spread first below, so the
  // ones that a section needs can be filled afterwards.
  const listes = [
    "impayes",
    "prepayes",
    "remboursements",
    "reductions",
    "annulations",
    "depenses",
    "entrees",
  ];
  // Awkward values are mixed in: a negative cash amount, a quantity of 0.1 + 0.2 that must read
  // 0.3 and not show its floating-point tail, and a mixer at price 0 that must read "compris" and
  // not as a free article.
  const rapport = {
    ...Object.fromEntries(listes.map((nom) => [nom, []])),
    encaissements: [{ canal: "especes", attendu: -200 }],
    chiffres: { especes: { attendu: 1800 } },
    ventes: {
      commande: 9000,
      ecarts: [{ libelle: "Remises", montant: -500 }],
      vendu: 8500,
      retours: [fait],
      rendu: 500,
      net: 8000,
    },
    ecarts: [{ caissier: "Awa", montant: -300 }],
    mobile: [{ ...fait, canal: "orange", pour: "T4", montant: -700 }],
    articles: [
      { nom: "Whisky", qte: 0.1 + 0.2, total: 9000 },
      { nom: "Coca", qte: 2, total: 0, diluant: true },
    ],
    impayes: [fait],
    tropPercus: [fait],
    avances: [{ ...fait, nature: "acompte" }],
    avaries: [{ quantite: 2, nom: "Verre", motif: "casse" }],
    depenses: [{ ...fait, motif: "Glace", libelle: "Achat" }],
    totaux: { impayes: 500, tropPercus: 500, depenses: 500 },
  } as unknown as RapportCloture;
  // The value of the losses is the cost that not everyone may see. Separators are filtered out, so
  // this test is about sections and rows, not about the rules between them.
  const imprimer = (valeur?: number) =>
    lignes(ticketRapportCloture(rapport, etablissement(), { titre: "Rapport", valeurPertes: valeur })).filter(
      (l) => !l.startsWith("--"),
    );
  // Passing 0 must still print the value of the losses, since 0 is an amount and not a missing
  // permission. The sales rows follow on: 9000 ordered less 500 is 8500, less 500 returned is
  // 8000. Empty lists, such as the income, get no heading.
  expect(imprimer(0).slice(3)).toEqual([
    "ENCAISSEMENTS",
    "Espèces | -200 F",
    "Total encaissé | -200 F",
    "Espèces attendues | 1 800 F",
    "Écart de caisse · Awa | -300 F",
    "Mis sur ardoise | 500 F",
    "MOBILE MONEY",
    "11:00 OM T4 | -700 F",
    "VENTES",
    "0.3 × Whisky | 9 000 F",
    "2 × Coca | compris",
    "Articles commandés | 9 000 F",
    "Remises | -500 F",
    "Total des ventes | 8 500 F",
    "Retours (1) | -500 F",
    "Ventes nettes | 8 000 F",
    "IMPAYÉS (ARDOISES)",
    "Aïcha · T4 | 500 F",
    "Total | 500 F",
    "CARTES PRÉPAYÉES ET ACOMPTES",
    "Aïcha (acompte) | +500 F",
    "TROP-PERÇUS À RENDRE",
    "T4 | 500 F",
    "Total | 500 F",
    "AVARIES ET PERTES",
    "2 × Verre | Casse",
    "Valeur au prix d’achat | 0 F",
    "DÉPENSES",
    "Glace (Achat) | 500 F",
    "Total | 500 F",
  ]);
  // Without a value the row disappears, while the losses themselves are unaffected.
  expect(imprimer().join()).not.toContain("prix d’achat");
});

// Times both steps, building the blocks and encoding them for the printer, as either one could
// make the cashier wait.
it("has a receipt of 40 articles ready to send in under 20 ms", () => {
  const articles = Array.from({ length: 40 }, (_, i) => ({
    nom: `Poisson braisé n° ${i}, entier, sauce tomate et alloco`,
    qte: 2,
    prix: 1500 + i,
  }));
  // Ten runs, because the first ones also pay for the engine warming up.
  const durees = Array.from({ length: 10 }, () => {
    const debut = performance.now();
    const blocs = ticketCaisse(ticket({ lignes: articles }), reglagesEtablissement(), { caissier: "Sali" });
    ticketEnEscPos(blocs, { largeur: 80, table: "cp858", coupe: true });
    return performance.now() - debut;
  });
  // The fastest run is compared: a busy machine can only slow a run down, so the minimum is the
  // steadiest measure of the code itself.
  expect(Math.min(...durees)).toBeLessThan(20);
});

// The figures follow on: 5000 of cash sales less 300 refunded is 4700, then 2000 of float added
// and 1000 taken out gives 5700 expected.
it("prints the till report with its missing cash and the accounts nobody counted", () => {
  // Also used as the base of the refunds. Mobile money and card at 0 still get a row, transfer and
  // cheque at 0 do not.
  const modes = { especes: 5000, momo: 0, carte: 0, virement: 0, cheque: 0 };
  const mouvement = {
    _id: "m",
    type: "mouvement_caisse",
    sessionId: "s",
    creeLe: "2026-07-18T10:00:00Z",
    sens: "sortie",
    nature: "achat",
    categorie: "Boissons fraîches",
    montant: 1000,
    motif: "Glace",
    valideParId: "utilisateur:awa",
  } as const;
  // Only the expected cash is handed over. The difference is for the report to find: 5000 counted
  // less 5700 expected is -700, money missing from the till.
  const imprime = lignes(
    ticketRapportCaisse({
      caissier: "Sali",
      bilan: {
        session: { creeLe: "2026-07-18T07:00:00Z", fondInitial: 2000 },
        modes,
        rembourse: { ...modes, especes: 300 },
        nbRetours: 1,
        encaisse: 4700,
        reglements: 0,
        ardoises: 800,
        prepayes: 0,
        mouvements: [mouvement],
        entrees: 0,
        sorties: 1000,
        attendues: 5700,
      } as never,
      fin: "2026-07-18T21:00:00Z",
      comptees: 5000,
      // Returns the identifier unchanged, so it can be recognised in the line about who approved
      // the withdrawal.
      nom: (id) => id,
      soldes: [
        {
          libelle: "MTN",
          ouverture: 100,
          mouvements: -50,
          frais: 0,
          attendu: 50,
          cloture: null,
          ecart: null,
        },
      ],
    }),
  );
  // An account that nobody counted has `null` for its closing balance and its difference; both
  // print as a dash, because 0 would claim that the account had been counted and found empty. The
  // four heading lines are skipped.
  expect(imprime.slice(4)).toEqual([
    "Fond initial | 2 000 F",
    "Espèces | 5 000 F",
    "Mobile Money | 0 F",
    "Carte | 0 F",
    "Retours remboursés (1) | -300 F",
    "Total encaissé | 4 700 F",
    "Mis sur ardoise (non encaissé) | 800 F",
    "-".repeat(60),
    "MOUVEMENTS D'ESPÈCES",
    "11:00 Boissons fraîches | -1 000 F",
    "Glace (validé par utilisateur:awa)",
    "Total des entrées | 0 F",
    "Total des sorties | 1 000 F",
    "-".repeat(60),
    "Espèces attendues | 5 700 F",
    "Espèces comptées | 5 000 F",
    "Écart | -700 F",
    "-".repeat(60),
    "RAPPROCHEMENT PAR SOLDE",
    "MTN",
    "Solde d’ouverture | 100 F",
    "Mouvements nets | -50 F",
    "Solde attendu | 50 F",
    "Solde de clôture | —",
    "Écart | —",
  ]);
});

// Gathers three papers given to clients: a repair deposit, a package card and an event. In all of
// them, what goes on the tab is told apart from what was paid.
it("never asks a customer for less than nothing, and counts validity to its last day", () => {
  const fiche = {
    numero: "T-1",
    date: "hier",
    client: "Z",
    telephone: "699",
    objet: "Montre",
    probleme: "Pile",
  };
  // 1800 less 500 paid and 1300 on the tab leaves exactly 0. The article comes to 2 × 1000, so the
  // deposit has to show the 200 in between as a discount.
  const comptes = { total: 1_800, verse: 500, ardoise: 1_300, reste: 0 };
  const depot = lignes(ticketDepot({ ...fiche, lignes: [{ nom: "Pile", qte: 2, prix: 1000 }], ...comptes }));
  expect(depot).toEqual(
    expect.arrayContaining([
      "Client : Z · 699",
      "Remise | -200 F",
      "TOTAL | 1 800 F",
      "Déjà versé | 500 F",
      "Mis sur ardoise | 1 300 F",
      "Reste à payer | 0 F",
    ]),
  );
  // Without priced lines there is no bill yet, so the amounts stay off the paper even though they
  // are passed in.
  expect(lignes(ticketDepot({ ...fiche, lignes: [], ...comptes })).join()).not.toMatch(/TOTAL|versé/);

  const prestations = [{ produitId: "p", nom: "Soin", seances: 5 }];
  const f = {
    forfaitId: "f",
    numero: "F-1",
    clientId: "c",
    nom: "Zen",
    formule: "seances",
    prestations,
  } as const;
  // `fin` is the first day on which the card no longer works: 11 July is stored, and the last
  // valid day, the 10th, is printed.
  const carte = { f: { ...f, prestations }, debut: "2026-01-11", fin: "2026-07-11", restant: 3 } as const;
  // Sessions left are looked up by product, here 3, and set against the 5 that the package started
  // with.
  const imprime = lignes(
    ticketCarteForfait(etablissement(), { ...carte, restantPar: new Map([["p", 3]]) }, "Z"),
  );
  expect(imprime).toEqual(expect.arrayContaining(["Valable | jusqu’au 10 juillet 2026", "Soin | 3 sur 5"]));

  // The second payment is marked as put on the tab, so it must not count as money received. Both
  // times are 23:30 UTC and therefore print as the following day.
  const evenement = lignes(
    ticketEvenement({
      numero: "EV-001",
      client: "Z",
      caissier: "S",
      titre: "Mariage",
      salle: "Salle A",
      quand: "samedi",
      lignes: [{ nom: "Salle", qte: 1, prix: 100000 }],
      remise: 10000,
      total: 90000,
      versements: [
        { date: "2026-07-01T23:30:00Z", mode: "Espèces", montant: 40000 },
        { date: "2026-07-02T23:30:00Z", mode: "Ardoise", montant: 10000, ardoise: true },
      ],
      prochaine: { date: "2026-08-01", montant: 25000 },
      caution: 20000,
    }),
  );
  // 90000 less 40000 paid and 10000 on the tab leaves 40000. The security deposit of 20000 is
  // stated apart and does not enter this sum, as it is given back.
  expect(evenement.slice(evenement.indexOf("1 × Salle | 100 000 F"), -2)).toEqual([
    "1 × Salle | 100 000 F",
    "Remise | -10 000 F",
    "TOTAL | 90 000 F",
    "-".repeat(60),
    "02/07 · Espèces | 40 000 F",
    "03/07 · Ardoise | 10 000 F",
    "Déjà versé | 40 000 F",
    "Mis sur ardoise | 10 000 F",
    "Reste à verser | 40 000 F",
    "Prochain versement : 25 000 F le 1er août",
    "Caution, rendue après l’état des lieux : 20 000 F",
  ]);
});
