/*
 * Drives ticket, slip, page and file output through a fake bridge that records what it receives
 * instead of printing or saving. Each test saves a set of printers, may set `panne` to make some
 * of them fail, prints, then compares the records and the notifications. `beforeEach` empties the
 * records and notifications but not the list of unprinted slips, so the tests that fill that list
 * also finish by emptying it.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { donneesLocales } from "@/core/data/donneesLocales";
import { documentEssai } from "@/core/data/listesEssai";
import { notificationsEnCours } from "@/core/device/notifications";
import { nouvellePage } from "@/core/device/pageEssai";
import type { BlocTicket } from "@/devices/tickets/blocTicket";
import { bonsNonImprimes } from "./bonsNonImprimes";
import { enregistrerFichier, exporterCsv, nomFichierSur } from "./fichiers";
import { brancherPontSortie } from "./hote";
import { type Imprimante, nouvelleImprimante } from "./imprimantes";
import { imprimerBonsManques, imprimerBonsStations } from "./imprimerBonsStations";
import { imprimerPageHtml } from "./imprimerPageHtml";
import { imprimerTicket } from "./imprimerTicket";
import { enregistrerMateriel } from "./reglagesMateriel";

/** What reached each direct printer, as text; and the pages, with the Windows printer that got them. */
let directs: string[];
let pages: { titre: string; textes: string[]; pilote?: string }[];
/**
 * Tested against "address: text" for direct printers and against the printer name for driver
 * pages. So /caisse/ breaks a whole printer, while /pizza 2/ breaks a single slip.
 */
let panne: RegExp | undefined;
let fichiers: { nom: string; texte: string }[];

/**
 * Style and title go first: a title such as "Ticket 1" would otherwise be picked up as text, and
 * the style could add cuts. Each piece left between page breaks is one ticket.
 */
const texteDe = (html: string) =>
  html.replace(/<style>.*?<\/style>|<title>.*?<\/title>/gs, "").split("break-after");

beforeEach(() => {
  [directs, pages, panne, fichiers] = [[], [], undefined, []];
  notificationsEnCours.setState({ liste: [] });
  brancherPontSortie(async () => ({
    async envoyer(_, adresse, octets) {
      // Finds the first lower-case word followed by a digit among the printer's control bytes,
      // which is why test texts look like "biere 1".
      const texte = /[a-z]+ \d/.exec(new TextDecoder().decode(octets))?.[0];
      if (panne?.test(`${adresse}: ${texte}`)) throw new Error("Couvercle ouvert");
      directs.push(`${adresse}: ${texte}`);
    },
    async imprimerHtml(page, titre, pilote) {
      // Only a page meant for a Windows driver can fail here; the print dialog takes everything.
      if (pilote && panne?.test(pilote)) throw new Error("Imprimante introuvable");
      const textes = texteDe(page).flatMap(
        (morceau) => /[a-z]+ \d/.exec(morceau.replace(/<[^>]+>/g, " "))?.[0] ?? [],
      );
      pages.push({ titre, textes, ...(pilote && { pilote }) });
    },
    async enregistrer(nom, fichier) {
      if (nom.startsWith("plein")) throw new Error("Disque plein");
      // `ignoreBOM: true` keeps the byte order mark in the decoded text, so the CSV test can check
      // for it.
      fichiers.push({
        nom,
        texte: new TextDecoder("utf-8", { ignoreBOM: true }).decode(await fichier.arrayBuffer()),
      });
      return `/documents/${nom}`;
    },
  }));
});

const ticket = (texte: string): BlocTicket[] => [{ t: "texte", texte }];
/**
 * The address repeats the id so that the records show which printer was reached. `tickets: false`
 * undoes the true that an empty list gives, and `champs` comes last to override both.
 */
const imprimante = (id: string, champs: Partial<Imprimante>): Imprimante => ({
  ...nouvelleImprimante("reseau", [], id),
  adresse: id,
  tickets: false,
  ...champs,
});
const caisse = imprimante("caisse", { tickets: true });
const avis = () =>
  notificationsEnCours.getState().liste.map(({ titre, detail, action }) => [titre, detail, action?.libelle]);
/**
 * Pages are started without being awaited, so a test must let a timer turn pass before it looks at
 * them.
 */
const attendre = () => new Promise((suite) => setTimeout(suite));

it("prints a ticket on the printer of its station, else on the receipt printer, else as a page", async () => {
  enregistrerMateriel({ imprimantes: [imprimante("bar", { postes: ["bar"] }), caisse] });
  await imprimerTicket("Bon", ticket("biere 1"), { poste: "bar" });
  await imprimerTicket("Bon", ticket("pizza 1"), { poste: "cuisine" });
  expect(directs).toEqual(["bar: biere 1", "caisse: pizza 1"]);

  enregistrerMateriel({
    imprimantes: [imprimante("BUREAU", { type: "windows", langage: "pilote", tickets: true })],
  });
  await imprimerTicket("Ticket 1", ticket("total 1"));
  enregistrerMateriel({ imprimantes: [] });
  await imprimerTicket("Ticket 2", ticket("total 2"));
  await attendre();
  expect(pages).toEqual([
    { titre: "Ticket 1", textes: ["total 1"], pilote: "BUREAU" },
    { titre: "Ticket 2", textes: ["total 2"] },
  ]);
});

it("prints one ticket however often it is asked for while the printer is slow", async () => {
  enregistrerMateriel({ imprimantes: [caisse] });
  // Identical tickets asked for while the first is still printing count as one; once it is done,
  // the same ticket prints again. Automatic prints aren't merged.
  await Promise.all(
    ["total 1", "total 1", "total 2"].map((texte) => imprimerTicket("Ticket", ticket(texte))),
  );
  expect(directs).toEqual(["caisse: total 1", "caisse: total 2"]);
  await imprimerTicket("Ticket", ticket("total 1"));
  // Two tables may order the same at the same minute.
  await Promise.all([1, 2].map(() => imprimerTicket("Bon", ticket("bar 1"), { auto: true })));
  expect(directs.slice(2)).toEqual(["caisse: total 1", "caisse: bar 1", "caisse: bar 1"]);
});

it("falls back to a page when someone asked for the print, and only offers it otherwise", async () => {
  enregistrerMateriel({ imprimantes: [caisse] });
  panne = /caisse/;
  await imprimerTicket("Ticket 1", ticket("total 1"), { auto: true });
  await attendre();
  expect(pages).toEqual([]);
  expect(avis()).toEqual([["L'imprimante ne répond pas", "Couvercle ouvert", "Imprimer autrement"]]);
  // The failed automatic ticket becomes a page only through this action, whereas the next one,
  // asked for by someone, gets its page by itself.
  notificationsEnCours.getState().liste[0]?.action?.onClick();
  await imprimerTicket("Ticket 2", ticket("total 2"));
  await attendre();
  expect(pages.map(({ textes }) => textes)).toEqual([["total 1"], ["total 2"]]);
  expect(avis()[1]?.[1]).toBe("Couvercle ouvert Impression par le navigateur.");
});

/**
 * The station is the first word, so both pizzas go to one printer. The line id carries the full
 * name, which lets a later test cancel just one of them.
 */
const bons = ["biere 1", "pizza 1", "pizza 2", "chicha 1"].map((nom) => {
  const station = nom.split(" ")[0] ?? "";
  return {
    poste: station,
    contenu: { station, table: "T4", serveur: "Awa", lignes: [{ _id: `ligne:${nom}`, qte: 1, nom }] },
  };
});

it("prints again only the slips that a failing printer did not take", async () => {
  enregistrerMateriel({
    imprimantes: [
      imprimante("bar", { postes: ["biere"] }),
      imprimante("cuisine", { postes: ["pizza"] }),
      imprimante("salon", { type: "systeme", postes: ["chicha"] }),
    ],
  });
  // The kitchen printer takes "pizza 1" and stops at the next slip. That one joins "chicha 1",
  // whose system printer works with pages, in a single print window; "chicha 1" comes first
  // because it never waits for a direct printer.
  panne = /pizza 2/;
  await imprimerBonsStations("T4", bons);
  await attendre();
  expect(directs).toEqual(["bar: biere 1", "cuisine: pizza 1"]);
  expect(pages).toEqual([{ titre: "Fiches de préparation · T4", textes: ["chicha 1", "pizza 2"] }]);
});

it("leaves out the stations without a printer when nobody asked, and keeps for the kitchen what failed", async () => {
  enregistrerMateriel({ imprimantes: [imprimante("cuisine", { postes: ["pizza"] })] });
  panne = /pizza 2/;
  // With `auto` there is no fallback, so "biere" and "chicha" have no printer and are left out
  // without being kept as missed.
  await imprimerBonsStations("T4", bons, { auto: true });
  await attendre();
  expect([directs, pages]).toEqual([["cuisine: pizza 1"], []]);
  const manques = () => bonsNonImprimes.getState().map(({ table, poste }) => [table, poste]);
  expect(manques()).toEqual([["T4", "pizza"]]);

  panne = undefined;
  await imprimerBonsManques();
  expect(directs).toEqual(["cuisine: pizza 1", "cuisine: pizza 2"]);
  expect(manques()).toEqual([]);

  // Printing stops at the first refusal, so both pizzas stay on the list although only the first
  // was tried.
  panne = /pizza/;
  await imprimerBonsStations("T5", bons, { auto: true });
  expect(manques()).toHaveLength(2);
  notificationsEnCours.getState().liste.at(-1)?.action?.onClick();
  await attendre();
  expect(pages).toEqual([{ titre: "Fiches de préparation · T5", textes: ["pizza 1", "pizza 2"] }]);
  // The print window may have been closed: somebody has to have seen the paper.
  expect(manques()).toHaveLength(2);
  expect(avis().at(-1)?.[2]).toBe("Oui, sorties");

  // Cancelling the line of "pizza 1" leaves its slip out of the next attempt and removes it from
  // the list. The printer still fails, so "pizza 2" comes as a page and waits for someone to
  // confirm it.
  donneesLocales.setState({
    annulations: [documentEssai({ _id: "annulation:1", ligneId: "ligne:pizza 1" })] as never[],
  });
  pages = [];
  await imprimerBonsManques();
  await attendre();
  expect(pages).toEqual([{ titre: "Fiches de préparation · T5", textes: ["pizza 2"] }]);
  expect(manques()).toHaveLength(1);
  notificationsEnCours.getState().liste.at(-1)?.action?.onClick();
  expect(manques()).toEqual([]);
});

it("keeps for the kitchen what the driver of its printer refused, until it takes it", async () => {
  enregistrerMateriel({
    imprimantes: [imprimante("CUISINE", { type: "windows", langage: "pilote", postes: ["pizza"] })],
  });
  // Clears the cancellation set by the previous test, which would otherwise leave out "pizza 1"
  // when the missed slips are printed again.
  donneesLocales.setState({ annulations: [] });
  panne = /CUISINE/;
  await imprimerBonsStations("T6", bons, { auto: true });
  await attendre();
  expect([pages, bonsNonImprimes.getState().length]).toEqual([[], 2]);

  panne = undefined;
  await imprimerBonsManques();
  await attendre();
  // A driver that takes the page settles its slips at once, without the question that follows the
  // print dialog.
  expect(pages).toMatchObject([{ textes: ["pizza 1", "pizza 2"], pilote: "CUISINE" }]);
  expect(bonsNonImprimes.getState()).toEqual([]);
});

it("asks after a power cut for the slips whose printer hadn't answered", async () => {
  const stockage = nouvellePage({});
  const page = await import("./bonsNonImprimes");
  const [biere, pizza] = page.garderBons("T4", bons);
  page.oublierBons([biere!]);
  // Slips still waiting for an answer aren't reported as missed while the page that sent them is
  // open.
  expect(page.bonsNonImprimes.getState()).toEqual([]);

  // A second page on a copy of the same storage stands for the restart: of four slips, the three
  // without an answer are now missed.
  nouvellePage(Object.fromEntries(stockage));
  const suivante = await import("./bonsNonImprimes");
  expect(suivante.bonsNonImprimes.getState()).toHaveLength(3);
  expect(suivante.bonsNonImprimes.getState()[0]).toEqual(pizza);
  // Two hours after its `le`, a slip is no longer waited for.
  expect(suivante.bonsAttendus([pizza!], pizza!.le + 2 * 3_600_000)).toEqual([]);
  // `beforeEach` doesn't restore globals in these tests, so the page set up here has to be undone
  // by hand.
  vi.unstubAllGlobals();
});

it("tells how saving and printing a page ended", async () => {
  // Cells that could run as formulas get an apostrophe, even behind a leading space, while an
  // amount or a phone number with a sign stays as it is. Quotes are doubled and 1500.5 gets a
  // decimal comma.
  exporterCsv("ventes.csv", [
    ["Article", "Prix"],
    ['Pagne "Wax"; 6 m', 1500.5],
    ['=HYPERLINK("x")', "-1 500 FCFA"],
    ["-1+cmd|'/c x'!A0", "+237 699 00 00 00"],
    ["+A1", " =1+1"],
  ]);
  void enregistrerFichier(new Blob(["x"]), "plein.pdf");
  // Swapped after both saves have started, so they still reach the recording bridge and only the
  // page meets this error.
  brancherPontSortie(async () => {
    throw new Error("Application fermée");
  });
  imprimerPageHtml("Rapport", "", "<p>x</p>");
  // None of the three calls is awaited, so the test polls for their notices and sorts them before
  // comparing.
  await expect.poll(avis).toHaveLength(3);
  const texte = [
    '\ufeff"Article";"Prix"',
    '"Pagne ""Wax""; 6 m";"1500,5"',
    `"'=HYPERLINK(""x"")";"-1 500 FCFA"`,
    `"'-1+cmd|'/c x'!A0";"+237 699 00 00 00"`,
    `"'+A1";"' =1+1"`,
  ].join("\r\n");
  expect(fichiers).toEqual([{ nom: "ventes.csv", texte }]);
  expect(
    avis()
      .map(([titre, detail]) => `${titre} : ${detail}`)
      .sort(),
  ).toEqual([
    "Fichier enregistré : /documents/ventes.csv",
    "Fichier non enregistré : Disque plein",
    "L'impression n'a pas abouti : Application fermée",
  ]);
});

// Characters such as ":", "/" and "?" become hyphens, runs of spaces shrink to one and trailing
// ones go; without an extension the name gets "pdf".
it.each([
  ["Facture: 12/2026?", undefined, "Facture- 12-2026-.pdf"],
  ["Devis   PF-0001 ", "csv", "Devis PF-0001.csv"],
])("makes %j a safe file name", (nom, extension, attendu) => {
  expect(nomFichierSur(nom, extension)).toBe(attendu);
});
