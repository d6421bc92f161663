/*
 * Checks what a paired device knows before its screens open, and what replication brings after
 * that, against a running test server. Tests put documents on the server, open a page, pull what
 * is open on a new device or what was missed on one that was away, then call `lancer` for the
 * rest. Cuts, slowness and a full disk come from the server's `definirPannes` or from spies on
 * `fetch` and `bulkDocs`. Databases and localStorage outlive a page, so a test can close one
 * halfway and look at how the next goes on.
 */
import "@/core/data/navigateurEssai";
import { expect, it, vi } from "vitest";
import type { DocumentBase } from "@/core/data/documents/commun";
import { indexer } from "@/core/data/listes";
import { appareil, id, serveur } from "./appareilPaireEssai";

type Page = Awaited<ReturnType<typeof appareil.ouvrirPage>>;

const ilYA = (jours: number) => new Date(Date.now() - jours * 86_400_000).toISOString();
const JOURS = 45;
const PAR_JOUR = 12;

/** Weeks of bills, some of which nobody has paid whole, and of what guests asked for. */
function remplir(jours = JOURS) {
  // By default days 45 to 0 give 46 × 12 = 552 bills. A settled bill brings seven documents with
  // its table request, an unpaid one six, for want of a `cloture`.
  const documents: object[] = [];
  const noter = (_id: string, jours: number, champs: object = {}) =>
    documents.push({ _id, type: _id.split(":")[0], creeLe: ilYA(jours), _rev: "1-abc", ...champs });
  for (let jour = jours; jour >= 0; jour--)
    for (let n = 0; n < PAR_JOUR; n++) {
      const commandeId = `commande:${jour}-${n}`;
      // The first bill of each fifth day stays open: two lines of 1,000 against a payment of 500
      // leave 1,500 owed.
      const impayee = n === 0 && jour % 5 === 0;
      noter(commandeId, jour, { tableId: "table:t1" });
      for (const rang of [1, 2])
        noter(`ligne:${jour}-${n}-${rang}`, jour, { commandeId, prix: 1_000, qte: 1, nom: "Ndolé" });
      noter(`paiement:${jour}-${n}`, jour, { commandeId, montant: impayee ? 500 : 2_000, mode: "especes" });
      if (!impayee) noter(`cloture:${commandeId}`, jour, { commandeId });
      noter(`demande_table:${jour}-${n}`, jour, { tableId: "table:t1", lignes: [] });
      // Each request has its answer, so `ouvertes` lists one only when the answer is missing from
      // the device.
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
  // Bills and requests are judged by what refers to them: without its `cloture` here, a settled
  // bill would look open.
  const parCommande = indexer(documents, "commandeId");
  const repondues = indexer(documents, "demandeId");
  const deType = (type: string) => documents.filter((document) => document.type === type);
  const [lignes, paiements] = ["ligne", "paiement"];
  return [
    ...deType("commande").flatMap(({ _id }) => {
      const types = (parCommande.get(_id) ?? []).map(({ type }) => type);
      if (types.includes("cloture")) return [];
      const nombre = (voulu?: string) => types.filter((type) => type === voulu).length;
      // The counts expose a bill that came in part: `commande:5-0 2 1` has both its lines and its
      // payment, `commande:5-0 1 1` lacks a line.
      return `${_id} ${nombre(lignes)} ${nombre(paiements)}`;
    }),
    ...deType("demande_table").flatMap(({ _id }) => (repondues.has(_id) ? [] : _id)),
  ].sort();
}

/**
 * Same text and same sort as `ouvertes`, so the two compare directly. `impayees(29)` gives the six
 * bills of days 0 to 25, `impayees(45)` all ten.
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
  // Each round lets one more write through than the last, on the databases that the earlier rounds
  // left, until a round ends without a cut.
  for (let coupure = 0; coupe; coupure++) {
    const page = await appareil.ouvrirPage();
    coupe = false;
    // Bound before the spy replaces it, or the mock would call itself.
    const ecrire = page.baseOperations.bulkDocs.bind(page.baseOperations) as (
      ...args: unknown[]
    ) => Promise<never>;
    let reste = coupure;
    const fermee = new Promise<void>((fermer) => {
      vi.spyOn(page.baseOperations, "bulkDocs").mockImplementation((async (...args: unknown[]) => {
        // With `coupure` at 2, two writes pass and the third closes the page; `coupe` then holds
        // back those that follow.
        if (reste-- === 0) {
          coupe = true;
          fermer();
        }
        // A closed page sees neither success nor failure of its write, so the promise never
        // settles. A rejection would set off the retries instead.
        if (coupe) return new Promise(() => {});
        ecrits++;
        return ecrire(...args);
      }) as never);
    });
    const avancer = async () => {
      await page.tirerOperationsOuvertes(() => {});
      await page.tirerAbsence(() => {});
      const { depuis } = page.passeConnu.getState();
      // Only the first value is kept: later rounds resume the same download, and the last check is
      // about where it began.
      recents ||= depuis ?? "";
      expect(await ouvertes(page)).toEqual(expect.arrayContaining(impayees(29)));
      page.lancer();
      while (page.passeConnu.getState().depuis !== undefined) {
        const vues = await ouvertes(page);
        // The expected list is drawn from what is seen, so an old unpaid bill may still be absent,
        // but a settled one that looks open, or one with lines missing, fails.
        expect(vues).toEqual(impayees(JOURS).filter((une) => vues.includes(une)));
        await new Promise((suite) => setTimeout(suite, 5));
      }
    };
    // After a cut `avancer` can't finish, so `fermee` is what lets the round end.
    await Promise.race([avancer(), fermee]);
    appareil.arreter();
    vi.restoreAllMocks();
    if (!coupe) expect(await ouvertes(page)).toEqual(impayees(JOURS));
  }
  // `ecrits` adds up over all rounds; a small total would mean that the page was hardly ever cut
  // in the middle of its work.
  expect(ecrits).toBeGreaterThan(7);
  expect(recents.slice(0, 10)).toBe(ilYA(1).slice(0, 10));
});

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
    // Base, bill and steps share `cle`, which lets the checks below find a whole visit by name.
    const [base, commandeId] = [`${genre}:${cle}`, `commande:${cle}`];
    const dates = { creeLe: ilYA(jours), debut: ilYA(jours), depart: ilYA(depart) };
    const noter = (_id: string, champs: object = {}) => {
      documents.push({ _id, type: _id.split(":")[0], _rev: "1-abc", ...dates, ...champs });
      // Only visits without an end are expected, each document with the number of days since its
      // departure.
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
  // Its departure was due 400 days ago: it isn't required before the screens open, only after a
  // full pass. The same goes for `oublie`.
  recevoir("sejour", "ancien", { etape: "arrivee", depart: 400 });
  recevoir("rdv", "assis", { etape: "arrive", jours: 5 });
  recevoir("rdv", "oublie", { etape: "arrive", depart: 400 });
  recevoir("travail", "depose", { etape: "vente" });
  // Days 3, 7 and so on to 99: 25 paid visits, spread over the recent and the distant past.
  for (let jours = 3; jours < 100; jours += 4)
    recevoir("rdv", `paye${jours}`, { etape: "arrive", jours, fin: "cloture" });
  recevoir("rdv", "renvoye", { etape: "arrive", fin: "annule" });
  serveur.plateforme.operations(id).recevoir(documents as never);
  const page = await appareil.ouvrirPage();
  const demander = fetch;
  const reponses: Promise<string>[] = [];
  vi.spyOn(globalThis, "fetch").mockImplementation(async (...requete) => {
    const reponse = await demander(...requete);
    // A body can be read only once, so the copy is read here and the page gets the original.
    reponses.push(reponse.clone().text());
    return reponse;
  });
  await page.tirerOperationsOuvertes(() => {});
  // Looks at the raw answers, not the database: paid visits must not even be sent, which a filter
  // on the device would hide.
  expect((await Promise.all(reponses)).filter((texte) => texte.includes("rdv:paye"))).toEqual([]);
  const connus = await page.ids();
  expect(connus).toEqual(
    expect.arrayContaining([...attendus].flatMap(([_id, depart]) => (depart < 400 ? _id : []))),
  );
  expect(connus.filter((_id) => /paye|renvoye/.test(_id))).toEqual([]);
  await page.passer();
  // The full pass also brings the visits of 400 days ago that the first check left out.
  expect(await page.ids()).toEqual(expect.arrayContaining([...attendus.keys()]));
});

/** As if it had been switched off three days ago. */
function eteindre() {
  // Stopped before the dates are set back, since a page still receiving could note a newer
  // reception over them.
  appareil.arreter();
  const le = Date.now() - 3 * 86_400_000;
  localStorage.setItem("mavek_recu_le", String(le));
  localStorage.setItem("mavek_decalage_horloge", JSON.stringify({ d: 0, le, vu: le }));
}

/** A device that held everything before it was switched off; it opens again. */
async function rangerAppareil() {
  remplir(5);
  const page = await appareil.ouvrirPage();
  await page.tirerOperationsOuvertes(() => {});
  await page.passer();
  // The absence must start from a complete device, or older documents would come mixed with what
  // was missed.
  await expect.poll(page.estAJour).toBe(true);
  eteindre();
  const suite = (_id: string, commandeId?: string) => ({
    _id,
    type: _id.split(":")[0],
    creeLe: ilYA(1),
    _rev: "1-abc",
    ...(commandeId && { commandeId }),
  });
  // The payment and the closing of `commande:5-0` stand at either end of 1,500 others, so a device
  // that showed batches as they came would have one without the other.
  serveur.plateforme
    .operations(id)
    .recevoir([
      suite("paiement:absence", "commande:5-0"),
      ...Array.from({ length: 1_500 }, (_, n) => suite(`appel_table:${n}`)),
      suite("cloture:commande:5-0", "commande:5-0"),
    ] as never);
  return appareil.ouvrirPage();
}

/** How many documents of the absence are here: none or all, whenever one looks. */
const ABSENCE = 1_502;
async function arrives({ ids }: Page) {
  const recus = (await ids()).filter((un) => /^appel_table|absence|^cloture:commande:5-0/.test(un)).length;
  // The check sits inside the reader, so each poll of a test also proves that no part of the
  // absence is visible.
  expect([0, ABSENCE]).toContain(recus);
  return recus;
}

it("out of a drawer, a device knows all that came since, or goes on as it was without a line", async () => {
  const page = await rangerAppareil();
  serveur.definirPannes({ coupe: true });
  await page.tirerAbsence(() => {});
  // The failed pull ends without an error, leaves nothing behind, and the device still counts as
  // waiting for its return.
  expect(await arrives(page)).toBe(0);
  expect(page.attendRetour()).toBe(true);

  serveur.definirPannes({ coupe: false });
  const parts: number[] = [];
  await page.tirerAbsence((part) => parts.push(part));
  // The part is what was read over read plus pending, so 1 means that nothing was pending at the
  // last batch.
  expect(parts.at(-1)).toBe(1);
  expect(await arrives(page)).toBe(ABSENCE);
  expect([page.attendRetour(), page.passeConnu.getState()]).toEqual([false, {}]);
});

it("whoever reaches the central server from outside a house without Internet doesn't hold what that house did", async () => {
  const page = await rangerAppareil();
  // No local server has answered this page and the note is under a day old, so `maisonCoupee`
  // holds. The documents were created a day before the note and can't clear it: all 1,502 arrive,
  // yet the device isn't up to date.
  localStorage.setItem("mavek_maison_coupee_le", new Date().toISOString());
  await page.tirerAbsence(() => {});
  expect([await arrives(page), page.estAJour()]).toEqual([ABSENCE, false]);
});

it("a line that is cut again and again brings what came since all the same, and never half of it", async () => {
  const page = await rangerAppareil();
  const reseau = fetch;
  const lus = vi.fn();
  vi.spyOn(globalThis, "fetch").mockImplementation(async (adresse, options) => {
    if (!String(adresse).includes("_bulk_get")) return reseau(adresse, options);
    lus();
    // Calls 3, 6, 9 and so on fail as a lost connection does; other requests pass untouched.
    if (lus.mock.calls.length % 3 === 0) throw new TypeError("Failed to fetch");
    return reseau(adresse, options);
  });
  page.lancer();
  await expect.poll(() => arrives(page), { timeout: 40_000, interval: 10 }).toBe(ABSENCE);
  // What had come before a cut isn't asked for again.
  expect(lus.mock.calls.length).toBeLessThan(2 * (ABSENCE / 200 + 1));
});

it("catches up in a house where others work faster than the line answers", async () => {
  const page = await rangerAppareil();
  serveur.definirPannes({ lenteur: 150 });
  let n = 0;
  // A document every 40 ms against answers that take 150 ms: three or four more are written while
  // each answer is on its way.
  const autres = setInterval(() => {
    serveur.plateforme.operations(id).ecrire([{ _id: `audit:${n++}`, type: "audit", creeLe: ilYA(0) }]);
  }, 40);
  page.lancer();
  await expect.poll(page.estAJour).toBe(true);
  // `n` is the number of the next document, not yet written, so its arrival proves that the live
  // pull goes on after the catch-up.
  const avant = n;
  await expect.poll(page.ids).toContain(`audit:${avant}`);
  expect(page.estAJour()).toBe(true);
  clearInterval(autres);
});

it("what the disk refuses to take isn't lost", async () => {
  const page = await rangerAppareil();
  const ecrire = page.baseOperations.bulkDocs.bind(page.baseOperations) as (...args: unknown[]) => never;
  let refus = 0;
  vi.spyOn(page.baseOperations, "bulkDocs").mockImplementation(((...args: unknown[]) => {
    if (refus++ < 2) throw new Error("The disk is full.");
    return ecrire(...args);
  }) as never);
  page.lancer();
  await expect.poll(() => arrives(page), { timeout: 20_000 }).toBe(ABSENCE);
  // Two refusals and one success: the whole absence goes to disk in a single write, which is why
  // it is never there by halves.
  expect(refus).toBe(3);
});

it("waits no longer than 15 seconds for a line that gives nothing", async () => {
  const page = await rangerAppareil();
  serveur.definirPannes({ lenteur: 100_000 });
  // `setTimeout` stays real, because `passer` and the loop below need it to let pending work run
  // while the clock is moved by hand.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "Date"] });
  let ouvert = false;
  const fin = page
    .tirerAbsence(() => {})
    .then(() => {
      ouvert = true;
    });
  const passer = async (ms: number) => {
    vi.advanceTimersByTime(ms);
    await new Promise((suite) => setTimeout(suite, 100));
  };
  // From when it begins to wait.
  while (!vi.getTimerCount()) await new Promise((suite) => setTimeout(suite, 10));
  await passer(14_000);
  expect(ouvert).toBe(false);
  // 14 + 3 = 17 seconds in all, beyond the limit of 15.
  await passer(3_000);
  await fin;
  vi.useRealTimers();
  expect(await arrives(page)).toBe(0);

  serveur.definirPannes({ lenteur: 0, coupe: true });
  serveur.definirPannes({ coupe: false });
  // The screens opened without the absence; the live replication still has to bring it.
  page.lancer();
  await expect.poll(() => arrives(page), { timeout: 20_000 }).toBe(ABSENCE);
});

it("whoever comes back asks the central server while the local one is itself starting, and that one where there is no line", async () => {
  const page = await rangerAppareil();
  const local = await serveur.demarrerServeurLocal(id);
  local.definirLiaison(false, false);
  await page.tirerAbsence(() => {});
  expect(await arrives(page)).toBe(ABSENCE);

  eteindre();
  // With the central server cut before the page opens, only the local one can answer.
  serveur.definirPannes({ coupe: true });
  const suivante = await appareil.ouvrirPage();
  suivante.lancer();
  await expect.poll(() => suivante.etats.at(-1), { timeout: 20_000 }).toBe("relais");
  // Being served by a local server that lags behind doesn't make the device up to date.
  expect(suivante.estAJour()).toBe(false);
  local.definirLiaison(true);
});

it("asks the central server for the past while the local one is itself starting", async () => {
  const local = await serveur.demarrerServeurLocal(id);
  local.definirLiaison(false, false);
  remplir();
  const page = await appareil.ouvrirPage();
  await page.tirerOperationsOuvertes(() => {});
  expect(await ouvertes(page)).toEqual(expect.arrayContaining(impayees(29)));
  page.lancer();
  // An empty state has no `depuis`: the whole past is known.
  await expect.poll(() => page.passeConnu.getState()).toEqual({});
  expect(await ouvertes(page)).toEqual(impayees(JOURS));
});

it("two windows opened at once both know what is open", async () => {
  remplir();
  const page = await appareil.ouvrirPage();
  // Each window has its own modules but shares the databases, so the two find each other's notes
  // of progress.
  const autre = await appareil.ouvrirPage();
  await Promise.all([page, autre].map((une) => une.tirerOperationsOuvertes(() => {})));
  for (const une of [page, autre]) une.lancer();
  for (const une of [page, autre]) {
    await expect.poll(() => une.passeConnu.getState()).toEqual({});
    expect(await ouvertes(une)).toEqual(impayees(JOURS));
  }
});

it("a device that worked before it kept notes opens without a line", async () => {
  const page = await appareil.ouvrirPage();
  // One document and no note of progress: `aDejaServi` takes the device for one that has worked,
  // so no first download is tried on the cut line.
  await page.baseOperations.bulkDocs([
    { _id: "commande:ancienne", type: "commande", creeLe: ilYA(3) } as never,
  ]);
  serveur.definirPannes({ coupe: true });
  await page.tirerOperationsOuvertes(() => {});
  await page.tirerAbsence(() => {});
  expect(page.passeConnu.getState()).toEqual({});
});
