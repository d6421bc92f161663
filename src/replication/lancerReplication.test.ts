/*
 * Runs a device's replication from end to end against a server in the same process. A test puts
 * documents on the server, on the device or on both, sets the retention in the catalogue, opens a
 * page and lets it work, then compares the ids that each side holds. Stopping the device and
 * opening another page stands for a reload: the local bases carry over, and with them the notes of
 * what was fetched and purged. Faults, clock shifts and a local server are switched on per test,
 * and replaced globals have to be restored before the test ends.
 */
import "@/core/data/navigateurEssai";
import { expect, it, vi } from "vitest";
import { BaseDocuments } from "../../server/baseDocuments";
import { appareil, id, serveur } from "./appareilPaireEssai";
import type { Conservation } from "./conservation";

/**
 * A negative number of days gives a date to come: `ilYA(-5)` is five days from now.
 */
const ilYA = (jours: number) => new Date(Date.now() - jours * 86_400_000).toISOString();
/**
 * The type is what stands before the first colon, so `cloture:commande:x` gets the type `cloture`.
 * `champs` is spread last and can override any of the fields.
 */
const document = (_id: string, jours: number, champs: object = {}) => ({
  _id,
  type: _id.split(":")[0],
  creeLe: ilYA(jours),
  ...champs,
});
const surServeur = () => serveur.plateforme.operations(id);
/**
 * `parametres` is replaced as a whole, while the other top-level fields are carried over from the
 * stored document. A `tresorerie` written by one call therefore survives a later call that gives
 * just `historique`.
 */
const regler = (parametres: object, autres: object = {}) => {
  const reglages = serveur.plateforme.catalogue(id).lire("parametres:etablissement")!;
  serveur.plateforme.catalogue(id).ecrire([{ ...reglages, ...autres, parametres }]);
};

const ouvrirPage = async () => {
  const page = await appareil.ouvrirPage();
  await page.charger();
  return page;
};

/**
 * Yields three documents of the same age, which is what the counts below rest on: two closed
 * orders make six. `ligne` adds fields to the order line alone.
 */
const commandeClose = (nom: string, jours: number, ligne: object = {}) => [
  document(`commande:${nom}`, jours, { tableId: "table:t1" }),
  document(`ligne:${nom}`, jours, { commandeId: `commande:${nom}`, ...ligne }),
  document(`cloture:commande:${nom}`, jours, { commandeId: `commande:${nom}` }),
];

it("gives a new device, whatever their age, the documents that it can't do without", async () => {
  // The balance dates from 100 days ago, so the card payment of 90 days is needed to compute on
  // from it and the one of 110 days is not. The cash payment of 90 days has no such balance to
  // serve.
  regler(
    { historique: 30 },
    { tresorerie: { soldes: { banque: { montant: 0, le: ilYA(100).slice(0, 10) } } } },
  );
  serveur.plateforme
    .catalogue(id)
    .ecrire([{ ...document("ressource:101", 500), nom: "101", genre: "chambre", ordre: 0, actif: true }]);
  // Nearly all of these are older than the 30 days, so age alone would drop them.
  // `reservation_modif:1` is the exception: it is 5 days old and moves `reservation:1` to a week
  // from now, which keeps a booking of 90 days alive.
  const gardes = [
    // A bill that nobody paid.
    document("commande:due", 90, { tableId: "emporter:due" }),
    document("ligne:due", 90, { commandeId: "commande:due", prix: 500, qte: 1 }),
    document("etat:ligne:due:servie", 90, { ligneId: "ligne:due", statut: "servie" }),
    document("emporter:due", 90, { mode: "emporter" }),
    document("suivi_emporter:emporter:due:prete", 90, { emporterId: "emporter:due", statut: "prete" }),
    document("transfert:due", 90, { commandeId: "commande:due" }),
    // A delivery paid ahead of its day.
    document("commande:gateau", 40, { tableId: "comptoir" }),
    document("ligne:gateau", 40, { commandeId: "commande:gateau" }),
    document("cloture:commande:gateau", 40, { commandeId: "commande:gateau" }),
    document("commande_client:gateau", 40, {
      commandeId: "commande:gateau",
      mode: "livraison",
      client: { nom: "Awa" },
      heure: ilYA(-5),
    }),
    document("suivi_emporter:commande_client:gateau:prete", 35, {
      emporterId: "commande_client:gateau",
      statut: "prete",
    }),
    // A package of sessions, sold and used.
    document("ligne:forfait", 200, {
      commandeId: "commande:forfait",
      forfait: { numero: "F-0001", formule: "seances" },
    }),
    document("cloture:commande:forfait", 200, { commandeId: "commande:forfait" }),
    document("retour:forfait", 100, {
      commandeId: "commande:forfait",
      mode: "especes",
      lignes: [{ ligneId: "ligne:forfait", qte: 1 }],
    }),
    document("ligne:soin", 150, { commandeId: "commande:soin" }),
    document("annulation:soin", 150, { commandeId: "commande:soin", ligneId: "ligne:soin" }),
    document("cloture:commande:soin", 150, { commandeId: "commande:soin" }),
    document("remise:soin", 150, {
      commandeId: "commande:soin",
      forfait: { venteId: "ligne:forfait", lignes: [{ ligneId: "ligne:soin", qte: 1, valeur: 5 }] },
    }),
    document("mouvement_caisse:pourboire", 300, { nature: "pourboire", sens: "entree" }),
    document("mouvement_caisse:demande", 300, {
      nature: "depense",
      sens: "sortie",
      demandeId: "demande_achat:1",
    }),
    document("ordonnance:1", 300, { dateOrdonnance: "2026-01-05" }),
    document("rdv:1", 300, { commandeId: "commande:acompte", debut: ilYA(299) }),
    document("rdv_etape:rdv:1:absent", 299, { rdvId: "rdv:1", etape: "absent", debut: ilYA(299) }),
    document("sejour:1", 70, { formule: "nuit", arrivee: ilYA(33), depart: ilYA(31) }),
    document("paiement:carte", 90, { mode: "carte", commandeId: "commande:vieille" }),
    // A till that nobody has closed for weeks: its drawer is counted against all that it took.
    document("session:oubliee", 50, { caissierId: "utilisateur:awa" }),
    document("paiement:oubliee", 45, { mode: "especes", sessionId: "session:oubliee" }),
    document("mouvement_caisse:oubliee", 45, {
      nature: "achat",
      sens: "sortie",
      sessionId: "session:oubliee",
    }),
    document("session:fermee", 60, { caissierId: "utilisateur:ben" }),
    document("fermeture:session:fermee", 40, { sessionId: "session:fermee" }),
    // The last visit of a client, and the last time that a room was made up.
    document("client:awa", 400, { nom: "Awa" }),
    document("ticket:commande:awa2", 80, { numero: "2", client: { id: "client:awa", nom: "Awa" } }),
    document("menage:2", 75, { chambreId: "ressource:101" }),
    document("reservation:1", 90, { debut: ilYA(60) }),
    document("reservation_modif:1", 5, { reservationId: "reservation:1", debut: ilYA(-7) }),
  ];
  // Near twins of the documents above, each without the reason to stay: an earlier ticket of the
  // same client, an earlier `menage` of the same room, cash from a session that was closed, a
  // booking that was not moved, an order for a day long past.
  const laisses = [
    ...commandeClose("vieille", 90),
    document("ticket:commande:awa1", 85, { numero: "1", client: { id: "client:awa", nom: "Awa" } }),
    document("menage:1", 90, { chambreId: "ressource:101" }),
    document("paiement:especes", 90, { mode: "especes", commandeId: "commande:vieille" }),
    document("paiement:avant", 110, { mode: "carte", commandeId: "commande:vieille" }),
    document("paiement:ferme", 45, { mode: "especes", sessionId: "session:fermee" }),
    document("reservation:2", 90, { debut: ilYA(60) }),
    document("commande_client:livree", 90, { commandeId: "commande:vieille", heure: ilYA(80) }),
  ];
  surServeur().recevoir([...gardes, ...laisses].map((d) => ({ ...d, _rev: "1-abc" })));

  const page = await ouvrirPage();
  await page.passer();
  // `toEqual` compares the order too, so the expected ids are sorted as the device lists them.
  const attendus = gardes.map(({ _id }) => _id).sort();
  await expect.poll(page.ids).toEqual(attendus);

  // A later pass with its purge takes nothing of it away.
  await (await ouvrirPage()).passer();
  expect(await page.ids()).toEqual(attendus);
});

// The second value is the `etape` of the catch-up note at which the page is closed, `undefined`
// meaning a note without a step left. The third is how many documents the device then holds: the
// unsent audit plus the three of the recent order, or the audit plus one of them.
it.each([
  ["the past has come", undefined, 4],
  ["half of it has", 4, 2],
])(
  "frees the device of old documents that the server holds, and brings them back when it keeps more, though closed once %s",
  async (_, etape, arrives) => {
    // Zero days means no window at all, so the first pass brings all six documents whatever their
    // age.
    regler({ historique: 0 });
    surServeur().recevoir(
      [...commandeClose("ancienne", 50), ...commandeClose("recente", 10)].map((d) => ({
        ...d,
        _rev: "1-abc",
      })),
    );
    const premiere = await ouvrirPage();
    await premiere.passer();
    await expect.poll(premiere.ids).toHaveLength(6);
    // What was never sent stays: the push and the purge run side by side.
    serveur.refuserDocuments(({ type }) => (type === "audit" ? "Refusé." : undefined));
    await premiere.baseOperations.put(document("audit:ici", 50));
    // Seven ids: the six from the server and the audit that it refuses.
    const toutes = await premiere.ids();

    // The catalogue is replicated by hand before the page goes to work, so that the first pass
    // already sees the new setting and not the one from the page before.
    const apresReglage = async (historique: number) => {
      appareil.arreter();
      regler({ historique });
      const page = await ouvrirPage();
      await page.baseCatalogue.replicate.from(
        (await import("./baseDistante")).baseDistante(`${id}_catalogue`),
      );
      return page;
    };
    const etroite = await apresReglage(7);
    await etroite.passer();
    await expect.poll(etroite.ids).toEqual(["audit:ici"]);
    // The purge is local: had it been sent as deletions, the server would have lost its six
    // documents as well.
    expect(surServeur().ids()).toHaveLength(6);

    const moyenne = await apresReglage(30);
    // Bound before the spy is set, so that the replacement can reach the real `put` without
    // calling itself.
    const ecrire = moyenne.baseOperations.put.bind(moyenne.baseOperations) as (
      note: object,
    ) => Promise<never>;
    const fermee = new Promise<void>((fermer) => {
      vi.spyOn(moyenne.baseOperations, "put").mockImplementation((async (
        note: Pick<Conservation, "rattrapage">,
      ) => {
        const reponse = await ecrire(note);
        // The note is written first and the device stopped after it, so the next page finds on
        // disk exactly the step where this one ended. The `in` test matters for the first case:
        // notes without the field would otherwise match `undefined` too.
        if ("rattrapage" in note && note.rattrapage?.etape === etape) {
          appareil.arreter();
          fermer();
        }
        return reponse;
      }) as never);
    });
    // Started without waiting for a full pass, because this page is stopped halfway; `fermee`
    // tells when.
    moyenne.lancer();
    await fermee;
    expect(await moyenne.ids()).toHaveLength(arrives);

    const large = await apresReglage(0);
    await large.passer();
    await expect.poll(large.ids).toEqual(toutes);
    // A purge or a return that wrote new revisions would show here as a generation above 1.
    expect(
      surServeur()
        .changements()
        .results.every(({ changes }) => changes[0]?.rev.startsWith("1-")),
    ).toBe(true);
  },
);

/** A device as an earlier version left it: these documents, and its note of what it holds. */
async function ouvrirAncienne(documents: object[], note: object) {
  const page = await ouvrirPage();
  // `new_edits: false` keeps the given `_rev`, so the device holds the same revision as the server
  // and not a rival one.
  await page.baseOperations.bulkDocs(documents, { new_edits: false });
  await page.baseOperations.put({ _id: "_local/conservation", ...note });
  return page;
}
/**
 * Midnight UTC thirty days ago, the form in which the window itself is computed for `historique:
 * 30`.
 */
const debut = `${ilYA(30).slice(0, 10)}T00:00:00.000Z`;
const UN_MOIS = { historique: debut, stock: debut };
const revises = (documents: object[]) => documents.map((un) => ({ ...un, _rev: "1-abc" })) as never[];

it("fetches at once what it is told to keep longer, and what an earlier version let go", async () => {
  regler({ historique: 30 });
  const recente = document("ligne:recente", 10);
  const achat = document("mouvement_caisse:achat", 50, { nature: "achat", sens: "sortie" });
  const mobile = document("paiement:mobile", 60, { mode: "momo" });
  surServeur().recevoir(revises([recente, achat, mobile, ...commandeClose("ancienne", 60)]));
  const page = await ouvrirAncienne(revises([recente]), { tiree: UN_MOIS, connue: UN_MOIS });
  page.lancer();
  // The purchase is 50 days old, outside the month, and arrives all the same since the note has no
  // `durables` yet. The mobile payment stays away: no balance asks for it so far.
  await expect.poll(page.ids).toEqual([recente._id, achat._id]);
  await expect.poll(async () => (await page.conservation()).durables).toEqual({ achats: true });
  // The page is loaded again at each poll, which lets it take up a setting changed on the server
  // in the meantime.
  const lus = async () => {
    await page.charger();
    return page.ids();
  };
  // The balance starts 70 days ago, so the payment of 60 days now counts towards it, while the
  // closed order of the same age still stays out.
  regler({ historique: 30 }, { tresorerie: { soldes: { momo: { montant: 0, le: ilYA(70).slice(0, 10) } } } });
  await expect.poll(lus).toEqual([recente._id, achat._id, mobile._id]);
  await expect.poll(() => page.passeConnu.getState()).toEqual({});
  // Ninety days take in the order closed 60 days ago: its three documents and the three already
  // there make six.
  regler({ historique: 90 });
  await expect.poll(lus).toHaveLength(6);
  await expect.poll(() => page.passeConnu.getState()).toEqual({});
});

it("keeps what it has of a starting balance as the days around it go, and holds nobody up for it", async () => {
  const tresorerie = { soldes: { momo: { montant: 0, le: ilYA(20).slice(0, 10) } } };
  regler({ historique: 7 }, { tresorerie });
  // All four documents are 15 days old, beyond the 7 days now kept. The balance of 20 days ago
  // saves the payment alone.
  const [mobile, ...close] = [
    document("paiement:mobile", 15, { mode: "momo" }),
    ...commandeClose("close", 15),
  ];
  surServeur().recevoir(revises([mobile, ...close]));
  const note = { tiree: UN_MOIS, connue: UN_MOIS, durables: { achats: true } };
  const page = await ouvrirAncienne(revises([mobile, ...close]), note);
  // Subscribed before the pass, so that even a short change of the state would be recorded; a look
  // at the end state could not show it.
  const attentes: unknown[] = [];
  page.passeConnu.subscribe((connu) => attentes.push(connu));
  await page.passer();
  await expect.poll(page.ids).toEqual([mobile._id]);
  expect(attentes).toEqual([]);
});

it("completes once the joined bills that a purge of an earlier version may have broken", async () => {
  const [commande, ligne, cloture] = commandeClose("jointe", 40);
  // The order of 40 days lacks its line on the device, but has been joined to one of 10 days,
  // which makes it needed again. The server gets all seven documents, the device six.
  const restes = [
    commande!,
    cloture!,
    ...commandeClose("hote", 10),
    document("fusion:1", 10, { commandeId: "commande:jointe", dansCommandeId: "commande:hote" }),
  ];
  surServeur().recevoir(revises([ligne!, ...restes]));
  const page = await ouvrirAncienne(revises(restes), { tiree: UN_MOIS, purgee: UN_MOIS });
  await page.passer();
  await expect.poll(page.ids).toContain("ligne:jointe");
  await expect.poll(page.ids).toHaveLength(7);
});

it("closes again the paid bills whose closing an earlier purge took before their order", async () => {
  regler({ historique: 0 });
  surServeur().recevoir(commandeClose("payee", 50).map((d) => ({ ...d, _rev: "1-abc" })));
  const premiere = await ouvrirPage();
  await premiere.passer();
  await expect.poll(premiere.ids).toHaveLength(3);
  appareil.arreter();
  // Leaves the order and its line without the document that says they are closed. Taken for an
  // unpaid bill, they would stay on the device however old they get.
  await premiere.baseOperations.remove("cloture:commande:payee", "1-abc");

  regler({ historique: 30 });
  const page = await ouvrirPage();
  await page.baseCatalogue.replicate.from((await import("./baseDistante")).baseDistante(`${id}_catalogue`));
  await page.passer();
  // Empty means that the order was known as closed again and could leave with its line at 50 days,
  // past the 30 kept.
  await expect.poll(page.ids).toEqual([]);
});

it("tells a refusal once, goes on with the rest, and offers the document again", async () => {
  serveur.refuserDocuments(({ type }) => (type === "paiement" ? "Session de caisse inconnue." : undefined));
  const page = await ouvrirPage();
  await page.baseOperations.bulkDocs([
    document("paiement:1", 0, { mode: "especes" }),
    document("paiement:2", 0, { mode: "especes" }),
    document("ligne:1", 0),
  ]);
  await page.passer();
  await expect.poll(() => page.etats.at(-1)).toBe("erreur");
  // The two refused payments do not hold back the line written in the same batch.
  expect(surServeur().ids()).toEqual(["ligne:1"]);
  // Two documents were refused with the same words, and the user reads them once.
  expect(page.notifications()).toEqual(["Session de caisse inconnue."]);

  appareil.arreter();
  // Called without a rule, it lifts the refusal, so the next page can deliver both payments.
  serveur.refuserDocuments();
  const suivante = await ouvrirPage();
  suivante.lancer();
  await expect.poll(() => surServeur().ids()).toEqual(["ligne:1", "paiement:1", "paiement:2"]);
  await expect.poll(() => suivante.etats.at(-1)).toBe("connecte");
  expect(suivante.notifications()).toEqual([]);
});

it("frees the device only of what the central server has, whoever answers at the local one's address", async () => {
  const local = await serveur.demarrerServeurLocal(id);
  const page = await ouvrirPage();
  await page.passer();
  appareil.arreter();
  // It takes all sales, passes none on, and says that it does.
  local.definirLiaison(false);
  // Kept before the spy is set, as the replacement has to call the real `fetch`.
  const demander = fetch;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (...requete) => {
    const reponse = await demander(...requete);
    // Just the health answer is altered. It claims a link to the platform that the local server
    // does not have, so a purge that believed it would delete sales held nowhere else but in the
    // house.
    if (!String(requete[0]).endsWith("/v1/sante")) return reponse;
    return Response.json({ ...(await reponse.json()), plateforme: { liaison: "connecte" } });
  });
  serveur.definirPannes({ coupe: true });
  const ventes = [...commandeClose("vieille", 50), document("ligne:recente", 1)];
  const toutes = ventes.map(({ _id }) => _id).sort();
  await page.baseOperations.bulkDocs(ventes);
  page.lancer();
  await expect.poll(() => local.operations.ids()).toEqual(toutes);
  expect(page.etats.at(-1)).toBe("relais");
  // Nothing signals that a purge did not happen, so the test leaves it half a second to go wrong
  // before it counts.
  await new Promise((suite) => setTimeout(suite, 500));
  expect(await page.ids()).toEqual(toutes);

  appareil.arreter();
  serveur.definirPannes({ coupe: false });
  (await ouvrirPage()).lancer();
  // With the central server back, the sales reach it, and then the order of 50 days may go while
  // the line of yesterday stays.
  await expect.poll(page.ids).toEqual(["ligne:recente"]);
  expect(surServeur().ids()).toEqual(toutes);
  vi.restoreAllMocks();
});

it("works through the local server without Internet, and purges only once the server has told the time", async () => {
  surServeur().recevoir(commandeClose("recente", 10).map((d) => ({ ...d, _rev: "1-abc" })));
  const local = await serveur.demarrerServeurLocal(id);
  const premiere = await ouvrirPage();
  await premiere.passer();
  appareil.arreter();
  expect(premiere.etats.at(-1)).toBe("relais");
  expect(premiere.santes.at(-1)).toMatchObject({ appaire: true });

  serveur.definirPannes({ coupe: true });
  local.definirLiaison(false);
  const page = await ouvrirPage();
  // The clock of the device jumped two months ahead while it was off.
  const avance = 60 * 86_400_000;
  const vraie = Date.now;
  // By this clock the order of 10 days is 70 days old, so a purge that trusted the device would
  // take it.
  vi.spyOn(Date, "now").mockImplementation(() => vraie() + avance);
  await page.baseOperations.put(document("ligne:hors-ligne", 0));
  page.lancer();
  await expect.poll(() => local.operations.ids()).toContain("ligne:hors-ligne");
  await new Promise((suite) => setTimeout(suite, 1000));
  // The three documents of the order and the line written offline.
  expect(await page.ids()).toHaveLength(4);
  vi.restoreAllMocks();

  expect(surServeur().ids()).not.toContain("ligne:hors-ligne");
  local.definirLiaison(true);
  expect(surServeur().ids()).toContain("ligne:hors-ligne");

  // The Internet is back, the clock still wrong: the window follows the server's.
  appareil.arreter();
  serveur.definirPannes({ coupe: false });
  // The test server shares the mocked `Date.now`, so it too would run 60 days ahead; the opposite
  // shift brings it back to the true time.
  serveur.definirDecalage(-avance);
  const suivante = await ouvrirPage();
  vi.spyOn(Date, "now").mockImplementation(() => vraie() + avance);
  await suivante.passer();
  // Restored before the comparison, since `ilYA` reads the same clock and would give a date 60
  // days too late.
  vi.restoreAllMocks();
  expect((await suivante.conservation()).connue?.historique.slice(0, 10)).toBe(ilYA(30).slice(0, 10));
});

it("counts what a phone sends over its own Internet as waiting while the house has none", async () => {
  const local = await serveur.demarrerServeurLocal(id);
  const dansLaMaison = await ouvrirPage();
  await dansLaMaison.passer();
  appareil.arreter();
  local.definirLiaison(false);
  await dansLaMaison.passer();
  expect(dansLaMaison.etats.at(-1)).toBe("relais");
  appareil.arreter();

  // Now the local server can't be reached either, so the next page has to go straight to the
  // central one, as a phone on its own line does.
  local.definirPannes({ coupe: true });
  const dehors = await ouvrirPage();
  const { attendReseau } = await import("./attenteReseau");
  const { ecrireDocument } = await import("@/core/data/ecrireDocument");
  dehors.lancer();
  await expect.poll(() => dehors.etats.at(-1)).toBe("isole");
  const ligne = await ecrireDocument(dehors.baseOperations, { _id: "ligne:dehors", type: "ligne" } as never);
  await expect.poll(() => surServeur().ids()).toContain("ligne:dehors");
  // The line has reached the central server, yet it counts as waiting, because the house without
  // Internet can't have received it.
  expect(attendReseau(ligne, { sync: "isole" })).toBe(true);

  // Management over the Internet is no sign of the house; what another device sells there is.
  const venir = (_id: string, champs: object) =>
    surServeur().ecrire([
      { _id, type: "ligne", creeLe: new Date(Date.now() + 1_000).toISOString(), ...champs },
    ]);
  venir("ligne:gestion", { appareil: "serveur" });
  await expect.poll(dehors.ids).toContain("ligne:gestion");
  expect([dehors.etats.at(-1), dehors.estAJour()]).toEqual(["isole", false]);
  // A line that carries the name of another device proves that the house is connected again, and
  // the state changes without the local server having answered.
  venir("ligne:maison", { appareil: "Bar" });
  await expect.poll(() => dehors.etats.at(-1)).toBe("connecte");
  await expect.poll(dehors.estAJour).toBe(true);
});

it.each([
  ["runs two months ahead", false],
  ["is set two months ahead while it works", true],
])("forgets nothing of this week when the device's clock %s", async (_, auTravail) => {
  surServeur().recevoir(commandeClose("recente", 3).map((d) => ({ ...d, _rev: "1-abc" })));
  await (await ouvrirPage()).passer();
  appareil.arreter();
  const page = await ouvrirPage();
  serveur.plateforme.dureeJeton *= 1_000;
  // In the second case the device gets its token under the right clock and the jump comes
  // afterwards; in the first its first token is asked for when the clock is already wrong.
  if (auTravail) await (await import("@/core/device/appelServeur")).obtenirJetonPoste();
  const avance = 60 * 86_400_000;
  const vraie = Date.now.bind(Date);
  vi.spyOn(Date, "now").mockImplementation(() => vraie() + avance);
  serveur.definirDecalage(-avance);
  const { baseDistante } = await import("./baseDistante");
  // The purge is called directly, with no replication around it that could bring back what it
  // wrongly took. By the device's clock the three documents are 63 days old.
  await (await import("./conserver")).liberer(baseDistante(`${id}_operations`));
  vi.restoreAllMocks();
  expect(await page.ids()).toHaveLength(3);
});

it("goes straight to the central server when the local one refuses the device", async () => {
  const local = await serveur.demarrerServeurLocal(id);
  // It has lost its line before the device was paired.
  local.definirLiaison(false);
  const page = await ouvrirPage();
  await page.baseOperations.put(document("ligne:neuve", 0));
  // Requests stay real and just the waits are faked; `recus` moves them on by a second at each
  // poll, so retries against the local server take no real time.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  page.lancer();
  const recus = async () => {
    await vi.advanceTimersByTimeAsync(1_000);
    return surServeur().ids();
  };
  await expect.poll(recus).toEqual(["ligne:neuve"]);
  await expect.poll(() => page.etats.at(-1)).toBe("isole");
  vi.useRealTimers();
});

it("finds the local server again at its new address", async () => {
  const ancien = await serveur.demarrerServeurLocal(id);
  const page = await ouvrirPage();
  // Only the intervals are faked, so the periodic health check can be triggered by hand while
  // other timers run as usual.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  page.lancer();
  await expect.poll(() => page.santes.at(-1)).toMatchObject({ adresses: [ancien.adresse] });
  // Where the local server was an hour ago.
  await (await import("@/core/device/appelServeur")).obtenirJetonPoste();
  await ancien.arreter();
  const { adresse } = await serveur.demarrerServeurLocal(id);
  const apresUneMinute = () => {
    vi.advanceTimersByTime(60_000);
    return page.santes.at(-1);
  };
  // Each poll moves the clock by a minute and returns the last health seen so far. The 200 ms
  // between two polls are real and give the request time to come back.
  await expect.poll(apresUneMinute, { interval: 200 }).toMatchObject({ adresses: [adresse] });
  vi.useRealTimers();
});

it("sends again what a server put back from a copy has lost", async () => {
  const page = await ouvrirPage();
  const base = page.baseOperations;
  /** Whether both sides have noted that everything is sent. */
  const envoiNote = async () => {
    // Sending is settled when the note on the server and the one on the device both carry the
    // current sequence of the local base. Either one alone may lag behind, so the key found on the
    // server is used to look up the device's.
    const { update_seq } = await base.info();
    const la = [...surServeur().locaux.values()].find(({ sequence }) => sequence === update_seq);
    return base.get<{ sequence: number }>(`_local/envoi-${la?.cle}`).then(
      (ici) => ici.sequence === update_seq,
      () => false,
    );
  };
  // What never leaves the device tells its sequence from the server's.
  const { id: brouillon, rev } = await base.put(document("audit:brouillon", 0));
  await base.remove(brouillon, rev);
  await base.put(document("ligne:1", 0));
  await page.passer();
  await expect.poll(envoiNote).toBe(true);
  const original = surServeur();
  // Same name and same `uuid`: to the device this is the server it knows, so it has no outward
  // sign that data was lost.
  const copie = Object.assign(new BaseDocuments(original.nom), { uuid: original.uuid });
  copie.recevoir([original.lire("ligne:1", { revs: true })!]);
  // The notes are copied before `ligne:2` is written, so the copy remembers an earlier point than
  // the device does. That difference is what has to make the device send the line again.
  for (const [cle, note] of original.locaux) copie.locaux.set(cle, note);
  await base.put(document("ligne:2", 0));
  await expect.poll(envoiNote).toBe(true);
  expect(original.ids()).toEqual(["ligne:1", "ligne:2"]);

  appareil.arreter();
  vi.spyOn(serveur.plateforme, "base").mockReturnValue(copie);
  (await ouvrirPage()).lancer();
  await expect.poll(() => copie.ids()).toEqual(["ligne:1", "ligne:2"]);
  vi.restoreAllMocks();
});

it("tells the other devices that a product is back in stock", async () => {
  const page = await ouvrirPage();
  await page.baseOperations.put(document("rupture:produit:1", 40));
  await page.passer();
  await expect.poll(() => surServeur().ids()).toEqual(["rupture:produit:1"]);
  const marque = await page.baseOperations.get("rupture:produit:1");
  // The fields are kept beside `_deleted`, so the deletion still shows what kind of document it
  // was; a bare `remove` would leave no more than id and revision.
  await page.baseOperations.put({ ...marque, _deleted: true } as never);
  await expect.poll(() => surServeur().ids()).toEqual([]);
  const { selecteurReplication } = await import("./selecteurReplication");
  const { correspond } = await import("../../server/selecteur");
  // The server's own matcher applies the device's selector with a window of 30 days. The mark is
  // 40 days old, and its deletion has to pass nevertheless, or the other devices would go on
  // showing the product as sold out.
  const recus = surServeur().changements({
    garder: (d) => correspond(d, selecteurReplication({ historique: ilYA(30), stock: ilYA(30) })),
  });
  expect(recus.results).toMatchObject([{ id: "rupture:produit:1", deleted: true }]);
});

it("leaves an establishment only with its sales sent", async () => {
  const page = await ouvrirPage();
  await page.baseOperations.put(document("ligne:1", 0));
  const bases = await import("@/core/data/bases");
  // Both bases are opened again before they are counted, and read through the module object, so
  // that the count sees the current ones and not those from before the device left.
  const nombre = async () => {
    bases.ouvrirBases();
    return [(await bases.baseCatalogue.info()).doc_count > 0, (await bases.baseOperations.info()).doc_count];
  };
  const { quitterEtablissement } = await import("./quitterEtablissement");
  serveur.definirPannes({ coupe: true });
  await quitterEtablissement();
  // Without a line the catalogue is emptied, but the unsent sale stays. The second attempt, with
  // the line back, sends it first and then leaves nothing.
  expect(await nombre()).toEqual([false, 1]);
  serveur.definirPannes({ coupe: false });
  await quitterEtablissement();
  expect(surServeur().ids()).toEqual(["ligne:1"]);
  expect(await nombre()).toEqual([false, 0]);
});
