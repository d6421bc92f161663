/*
 * Plays a paired device against a server started for each test, and checks what it knows before
 * any screen shows and while the past still comes in. Documents go straight into the server; a
 * page then runs tirerOperationsOuvertes or tirerAbsence, and lancer starts the rest. The server's
 * faults and spies on bulkDocs cut the line or the page at a chosen moment. Most checks compare
 * ouvertes, the open work as the page's database has it, with impayees, the bills that remplir
 * left unpaid, and read passeConnu to see whether the page admits that something is still to come.
 */
import "../navigateurEssai";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { demarrerServeur, type Serveur } from "../../../../server/serveur";
import type { DocumentBase } from "../documents/commun";
import { indexer } from "../listes";
import { appareilPaireEssai } from "./pageEssai";

let serveur: Serveur;
let id: string;
let appareil: ReturnType<typeof appareilPaireEssai>;

// Clearing the storage drops mavek_recu_le and mavek_retour_le of the test before, which would
// make a new device look as if it came back from an absence.
beforeEach(async () => {
  serveur = await demarrerServeur();
  id = serveur.plateforme.etat.etablissements[0]!.id;
  localStorage.clear();
  appareil = appareilPaireEssai(serveur, id);
});
// The spies go here, so that a test that fails halfway leaves no mocked fetch behind for the next
// one.
afterEach(async () => {
  vi.restoreAllMocks();
  appareil.arreter();
  await serveur.arreter();
});

type Page = Awaited<ReturnType<typeof appareil.ouvrirPage>>;

const ilYA = (jours: number) => new Date(Date.now() - jours * 86_400_000).toISOString();
const JOURS = 45;
const PAR_JOUR = 12;

/** Weeks of bills, some of which nobody has paid whole, and of what guests asked for. */
function remplir() {
  // Days 45 to 0 with 12 bills each make 552 bills. A paid one comes to 7 documents and an unpaid
  // one, without its closing, to 6.
  const documents: object[] = [];
  const noter = (_id: string, jours: number, champs: object = {}) =>
    documents.push({ _id, type: _id.split(":")[0], creeLe: ilYA(jours), _rev: "1-abc", ...champs });
  for (let jour = JOURS; jour >= 0; jour--)
    for (let n = 0; n < PAR_JOUR; n++) {
      const commandeId = `commande:${jour}-${n}`;
      // The first bill of each fifth day: 0, 5, up to 45, so 10 in all. impayees repeats this rule
      // and has to change with it.
      const impayee = n === 0 && jour % 5 === 0;
      noter(commandeId, jour, { tableId: "table:t1" });
      for (const rang of [1, 2])
        noter(`ligne:${jour}-${n}-${rang}`, jour, { commandeId, prix: 1_000, qte: 1, nom: "Ndolé" });
      // Two lines at 1,000 make 2,000: an unpaid bill has 500 of it and still owes 1,500. It does
      // have a payment, so that one lost on the way shows in the count.
      noter(`paiement:${jour}-${n}`, jour, { commandeId, montant: impayee ? 500 : 2_000, mode: "especes" });
      if (!impayee) noter(`cloture:${commandeId}`, jour, { commandeId });
      noter(`demande_table:${jour}-${n}`, jour, { tableId: "table:t1", lignes: [] });
      // Each request is answered at once, so one that shows up in ouvertes means that its answer
      // is missing on the device.
      noter(`demande_etape:demande_table:${jour}-${n}`, jour, {
        demandeId: `demande_table:${jour}-${n}`,
        statut: "acceptee",
      });
    }
  serveur.plateforme.operations(id).recevoir(documents as never);
}

/** What somebody could act on, as this device sees it. */
async function ouvertes({ baseOperations }: Page) {
  const { rows } = await baseOperations.allDocs<DocumentBase>({ include_docs: true });
  const documents = rows.flatMap(
    ({ doc }) => (doc as (DocumentBase & Record<string, string>) | undefined) ?? [],
  );
  // Lines, payments and closings all carry commandeId, so one index gives whatever belongs to a
  // bill.
  const parCommande = indexer(documents, "commandeId");
  const repondues = indexer(documents, "demandeId");
  const deType = (type: string) => documents.filter((document) => document.type === type);
  const [lignes, paiements] = ["ligne", "paiement"];
  return [
    ...deType("commande").flatMap(({ _id }) => {
      const types = (parCommande.get(_id) ?? []).map(({ type }) => type);
      if (types.includes("cloture")) return [];
      const nombre = (voulu?: string) => types.filter((type) => type === voulu).length;
      // The counts tell a whole bill from one that came in part: commande:5-0 with everything
      // gives "commande:5-0 2 1", and "commande:5-0 1 1" while a line is missing.
      return `${_id} ${nombre(lignes)} ${nombre(paiements)}`;
    }),
    ...deType("demande_table").flatMap(({ _id }) => (repondues.has(_id) ? [] : _id)),
  ].sort();
}

/**
 * The open bills up to that many days old, written as ouvertes writes them: impayees(29) gives
 * those of days 0, 5, 10, 15, 20 and 25. Both sort as text, so 10-0 comes before 5-0 on either
 * side.
 */
const impayees = (depuis: number) =>
  Array.from({ length: JOURS + 1 }, (_, jour) => jour)
    .filter((jour) => jour % 5 === 0 && jour <= depuis)
    .map((jour) => `commande:${jour}-0 2 1`)
    .sort();

it("opens with all that is open, and nothing else ever seems to be, wherever its page is closed", async () => {
  remplir();
  let ecrits = 0;
  let coupe = true;
  let recents = "";
  // Each round lets one more write through than the round before, then cuts, and the next page
  // goes on from what was stored. The loop ends with the first round that finishes before its cut.
  for (let coupure = 0; coupe; coupure++) {
    const page = await appareil.ouvrirPage();
    coupe = false;
    // Taken before the spy is set, otherwise the mock would call itself.
    const ecrire = page.baseOperations.bulkDocs.bind(page.baseOperations) as (
      ...args: unknown[]
    ) => Promise<never>;
    // With coupure at 2, writes 0 and 1 go through and the third closes the page.
    let reste = coupure;
    const fermee = new Promise<void>((fermer) => {
      vi.spyOn(page.baseOperations, "bulkDocs").mockImplementation((async (...args: unknown[]) => {
        if (reste-- === 0) {
          coupe = true;
          fermer();
        }
        // A promise that never settles stands for a page closed in mid-write: the code behind it
        // neither goes on nor sees an error. Later writes of this round hang too, as coupe stays
        // true.
        if (coupe) return new Promise(() => {});
        ecrits++;
        return ecrire(...args);
      }) as never);
    });
    const avancer = async () => {
      await page.tirerOperationsOuvertes(() => {});
      await page.tirerAbsence(() => {});
      const { depuis } = page.passeConnu.getState();
      // Keeps the value of the first round that gets past both fetches; later rounds don't replace
      // it.
      recents ||= depuis ?? "";
      // The recent open bills have to be whole before lancer, that is before any screen. Older
      // ones may already be there, so this only asks that none of the six is missing.
      expect(await ouvertes(page)).toEqual(expect.arrayContaining(impayees(29)));
      page.lancer();
      while (page.passeConnu.getState().depuis !== undefined) {
        const vues = await ouvertes(page);
        // While the past comes in, a bill may be absent but never wrong: one without its closing,
        // or with a line too few, isn't in impayees and breaks the equality.
        expect(vues).toEqual(impayees(JOURS).filter((une) => vues.includes(une)));
        await new Promise((suite) => setTimeout(suite, 5));
      }
    };
    // After a cut, avancer hangs on its write for good, so fermee is what ends the round.
    await Promise.race([avancer(), fermee]);
    appareil.arreter();
    vi.restoreAllMocks();
    if (!coupe) expect(await ouvertes(page)).toEqual(impayees(JOURS));
  }
  // Proves that the cuts fell among real writes; a download done in one or two writes would test
  // next to nothing.
  expect(ecrits).toBeGreaterThan(7);
  expect(recents.slice(0, 10)).toBe(ilYA(1).slice(0, 10));
}, 120_000);

it("knows whoever is still there, with all that they owe, before it opens, and lists no visit of the past for it", async () => {
  const documents: object[] = [];
  const attendus = new Map<string, number>();
  /** A booking, changed, begun and billed, and what ended it. */
  const recevoir = (
    genre: "sejour" | "rdv" | "travail",
    cle: string,
    {
      etape,
      jours = 95,
      depart = jours - 1,
      fin,
    }: { etape: string; jours?: number; depart?: number; fin?: string },
  ) => {
    // Without fin a booking gives five documents, and all five are expected on the device. depart
    // counts in days ago, so 400 is a stay that should have ended long before it was even booked.
    const [base, commandeId] = [`${genre}:${cle}`, `commande:${cle}`];
    const dates = { creeLe: ilYA(jours), debut: ilYA(jours), depart: ilYA(depart) };
    const noter = (_id: string, champs: object = {}) => {
      documents.push({ _id, type: _id.split(":")[0], _rev: "1-abc", ...dates, ...champs });
      // Only whoever is still there goes into attendus; a closing or a last step as fin makes the
      // booking part of the past.
      if (!fin) attendus.set(_id, depart);
    };
    noter(base, { commandeId });
    noter(`${genre}_modif:${cle}`, { [`${genre}Id`]: base });
    noter(`${genre}_etape:${base}:${etape}`, { [`${genre}Id`]: base, etape, commandeId });
    noter(commandeId, { tableId: "comptoir" });
    noter(`ligne:${cle}`, { commandeId, prix: 1_000, qte: 1, nom: "Nuit" });
    if (fin === "cloture") noter(`cloture:${commandeId}`, { commandeId });
    else if (fin) noter(`${genre}_etape:${base}:${fin}`, { [`${genre}Id`]: base, etape: fin, commandeId });
  };
  recevoir("sejour", "present", { etape: "arrivee" });
  recevoir("sejour", "ancien", { etape: "arrivee", depart: 400 });
  recevoir("rdv", "assis", { etape: "arrive", jours: 5 });
  recevoir("rdv", "oublie", { etape: "arrive", depart: 400 });
  recevoir("travail", "depose", { etape: "vente" });
  // Days 3, 7, up to 99: 25 paid visits, both recent and old ones, that must not come along.
  for (let jours = 3; jours < 100; jours += 4)
    recevoir("rdv", `paye${jours}`, { etape: "arrive", jours, fin: "cloture" });
  recevoir("rdv", "renvoye", { etape: "arrive", fin: "annule" });
  serveur.plateforme.operations(id).recevoir(documents as never);
  const page = await appareil.ouvrirPage();
  const demander = fetch;
  const reponses: Promise<string>[] = [];
  vi.spyOn(globalThis, "fetch").mockImplementation(async (...requete) => {
    const reponse = await demander(...requete);
    // A body can be read only once, so the test reads a copy and leaves the answer itself to the
    // caller.
    reponses.push(reponse.clone().text());
    return reponse;
  });
  await page.tirerOperationsOuvertes(() => {});
  // Looks at the raw answers, not at the database: paid visits must not even be sent, or listing
  // them would cost more with each month of history.
  expect((await Promise.all(reponses)).filter((texte) => texte.includes("rdv:paye"))).toEqual([]);
  const connus = await page.ids();
  // Those who were to leave 400 days ago may still be missing at this point; they are asked for
  // after passer.
  expect(connus).toEqual(
    expect.arrayContaining([...attendus].flatMap(([_id, depart]) => (depart < 400 ? _id : []))),
  );
  expect(connus.filter((_id) => /paye|renvoye/.test(_id))).toEqual([]);
  await page.passer();
  expect(await page.ids()).toEqual(expect.arrayContaining([...attendus.keys()]));
});

/**
 * A _local document stays in its own database and is never replicated. Its name holds the server's
 * address, so a place in the feed counts for that server only.
 */
const noteFil = () => `_local/fil:${serveur.adresse}/couchdb/${id}_operations`;

/** A device that holds everything, and was switched off three days ago. */
async function rangerAppareil() {
  remplir();
  const page = await appareil.ouvrirPage();
  await page.tirerOperationsOuvertes(() => {});
  await page.passer();
  // Both notes have to be there before the page stops: the time of the last reception and the
  // place in the feed.
  await expect.poll(() => localStorage.getItem("mavek_recu_le")).toBeTruthy();
  await expect.poll(() => page.baseOperations.get(noteFil()).catch(() => undefined)).toBeTruthy();
  appareil.arreter();
  // Set after the page has stopped, since a running one could write the present time over it.
  // Three days are more than the one day from which revientDeLoin speaks of an absence.
  localStorage.setItem("mavek_recu_le", String(Date.now() - 3 * 86_400_000));
  const commandeId = "commande:absence";
  serveur.plateforme.operations(id).recevoir(
    ["commande:absence", "ligne:absence", "cloture:commande:absence"].map((_id) => ({
      _id,
      type: _id.split(":")[0],
      creeLe: ilYA(1),
      _rev: "1-abc",
      ...(_id !== commandeId && { commandeId }),
    })),
  );
  return appareil.ouvrirPage();
}

it("out of a drawer, a device first fetches what came since, and without a line goes on with what it has", async () => {
  const page = await rangerAppareil();
  serveur.definirPannes({ coupe: true });
  await page.tirerAbsence(() => {});
  // noterPasse leaves depuis set to undefined, which toEqual takes for an empty object. The cut
  // came before noterRetour, so there is no return on record.
  expect(page.passeConnu.getState()).toEqual({});
  expect(await page.ids()).not.toContain("commande:absence");

  serveur.definirPannes({ coupe: false });
  const parts: number[] = [];
  await page.tirerAbsence((part) => parts.push(part));
  // The last batch has nothing pending, so docs_read / (docs_read + 0) gives 1.
  expect(parts.at(-1)).toBe(1);
  expect(page.passeConnu.getState()).toEqual({});
  expect(await page.ids()).toContain("cloture:commande:absence");
});

it.each([true, false])(
  "out of a drawer, a device knows first what others took for the bills that are open on it (place in the feed known: %j)",
  async (connue) => {
    const page = await rangerAppareil();
    // Without this note the device can't tell where in the feed it stopped.
    if (!connue) await page.baseOperations.remove(await page.baseOperations.get(noteFil()));
    // Bill 5-0 gets a payment and its closing, bill 10-0 only one more payment, which leaves it
    // open.
    const suites = ["paiement:5", "cloture:commande:5-0", "paiement:10"].map((_id) => ({
      _id,
      type: _id.split(":")[0],
      commandeId: _id.includes("10") ? "commande:10-0" : "commande:5-0",
      creeLe: ilYA(1),
      _rev: "1-abc",
    }));
    serveur.plateforme.operations(id).recevoir(suites);
    // Nothing else gets through.
    serveur.definirPannes({ sansReponse: /_bulk_get/ });
    await page.tirerAbsence(() => {});
    expect(page.passeConnu.getState().depuis).toBeTruthy();
    expect(await page.ids()).not.toContain("commande:absence");
    // Closed in either case, so 5-0 goes from the list. The prefix doesn't catch 45-0, which
    // begins with commande:4.
    const attendues = impayees(JOURS).flatMap((une) => (une.startsWith("commande:5-") ? [] : une));
    // Only with a known place does the second payment of 10-0 arrive, "2 1" becoming "2 2".
    // Without it the device still learns of closings, so it asks nobody to pay twice.
    expect(await ouvertes(page)).toEqual(
      attendues.map((une) => (connue ? une.replace("10-0 2 1", "10-0 2 2") : une)),
    );
  },
);

it("cut in the middle of what came since, a device corrects and counts nothing until it has the rest", async () => {
  let page = await rangerAppareil();
  const demandes = Array.from({ length: 1_500 }, (_, n) => ({
    _id: `appel_table:${n}`,
    type: "appel_table",
    tableId: "table:t1",
    creeLe: ilYA(1),
    _rev: "1-abc",
  }));
  serveur.plateforme.operations(id).recevoir(demandes);
  // Reads page when called, so after the reopening below it counts on the new page.
  const recus = async () => (await page.ids()).filter((un) => un.startsWith("appel_table:")).length;
  const ecrire = page.baseOperations.bulkDocs.bind(page.baseOperations) as (...args: unknown[]) => never;
  // The line goes down just before the write, which itself still goes through: what was already
  // fetched is stored, and nothing follows.
  vi.spyOn(page.baseOperations, "bulkDocs").mockImplementation(((...args: unknown[]) => {
    serveur.definirPannes({ coupe: true });
    return ecrire(...args);
  }) as never);
  await page.tirerAbsence(() => {});
  vi.restoreAllMocks();
  expect(await recus()).toBeGreaterThan(0);
  expect(await recus()).toBeLessThan(1_500);
  expect(page.passeConnu.getState().depuis).toBeTruthy();

  // The return was noted in storage, so a new page knows that it holds only a part, though the
  // line is still down.
  page = await appareil.ouvrirPage();
  await page.tirerAbsence(() => {});
  page.lancer();
  await expect.poll(() => page.etats).toContain("hors-ligne");
  expect(page.passeConnu.getState().depuis).toBeTruthy();

  serveur.definirPannes({ coupe: false });
  // Only a complete reception clears that note, so depuis goes once all 1,500 are here.
  await expect.poll(() => page.passeConnu.getState(), { timeout: 20_000 }).toEqual({});
  expect(await recus()).toBe(1_500);
}, 40_000);

it("waits no longer than 15 seconds for a line that gives nothing, and says then that more is to come", async () => {
  const page = await rangerAppareil();
  serveur.definirPannes({ lenteur: 100_000 });
  // setTimeout stays real, as the pauses below need it; only the watch in tirerAbsence and the
  // clock it reads are moved by hand.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "performance"] });
  let ouvert = false;
  const fin = page
    .tirerAbsence(() => {})
    .then(() => {
      ouvert = true;
    });
  await expect.poll(() => page.passeConnu.getState().depuis).toBeTruthy();
  await new Promise((suite) => setTimeout(suite, 100));
  vi.advanceTimersByTime(14_000);
  await new Promise((suite) => setTimeout(suite, 100));
  expect(ouvert).toBe(false);
  // The watch ticks every 1,500 ms and wants more than 15,000 of silence: at 14,000 it has not
  // fired, and by 17,000 the tick at 16,500 has.
  vi.advanceTimersByTime(3_000);
  await fin;
  vi.useRealTimers();
  // An aborted wait skips the last noterPasse, so depuis keeps the instant of the return.
  expect(page.passeConnu.getState().depuis).toBeTruthy();

  serveur.definirPannes({ lenteur: 0, coupe: true });
  serveur.definirPannes({ coupe: false });
  page.lancer();
  await expect.poll(page.ids).toContain("cloture:commande:absence");
  await expect.poll(() => page.passeConnu.getState()).toEqual({});
});

it("asks the central server for the past while the local one is itself starting", async () => {
  const local = await serveur.demarrerServeurLocal(id);
  local.definirLiaison(false, false);
  remplir();
  const page = await appareil.ouvrirPage();
  await page.tirerOperationsOuvertes(() => {});
  // Same demand as with the central server alone: the six recent open bills before lancer, all ten
  // once the past is in.
  expect(await ouvertes(page)).toEqual(expect.arrayContaining(impayees(29)));
  page.lancer();
  await expect.poll(() => page.passeConnu.getState()).toEqual({});
  expect(await ouvertes(page)).toEqual(impayees(JOURS));
});

it("two windows opened at once both know what is open", async () => {
  remplir();
  const page = await appareil.ouvrirPage();
  const autre = await appareil.ouvrirPage();
  // A window whose tirerDebut starts after the other has noted tiree only takes over recents and
  // fetches nothing.
  await Promise.all([page, autre].map((une) => une.tirerOperationsOuvertes(() => {})));
  for (const une of [page, autre]) une.lancer();
  for (const une of [page, autre]) {
    await expect.poll(() => une.passeConnu.getState()).toEqual({});
    expect(await ouvertes(une)).toEqual(impayees(JOURS));
  }
});

it("a device that worked before it kept notes opens without a line", async () => {
  const page = await appareil.ouvrirPage();
  // One document and no note: aDejaServi goes by doc_count and returns before it needs the
  // network. Nor is there a mavek_recu_le, which revientDeLoin reads as Infinity, so no absence is
  // seen either.
  await page.baseOperations.bulkDocs([
    { _id: "commande:ancienne", type: "commande", creeLe: ilYA(3) } as never,
  ]);
  serveur.definirPannes({ coupe: true });
  await page.tirerOperationsOuvertes(() => {});
  await page.tirerAbsence(() => {});
  expect(page.passeConnu.getState()).toEqual({});
});
