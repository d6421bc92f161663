/*
 * Exercises the server from outside. Each test starts its own server, and most pair a device with
 * it over HTTP, then call its routes or replicate PouchDB databases with it. What the server kept
 * is then read directly from `plateforme`, so an answer and its effect are checked apart. Started
 * servers collect in `ouverts` and are stopped after each test.
 */
import "@/core/data/navigateurEssai";
import { appendFileSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import PouchDB from "pouchdb-browser";
import { afterEach, expect, it } from "vitest";
import { preuveRelais } from "@/core/device/relais";
import { EQUIPE } from "./exemple";
import { demarrerServeur, type Serveur } from "./serveur";

const ouverts: { arreter(): Promise<void> }[] = [];
// `splice(0)` empties the list while handing it over, so the next test doesn't stop the same
// servers again.
afterEach(async () => {
  await Promise.all(ouverts.splice(0).map((serveur) => serveur.arreter()));
});

async function demarrer(options = {}) {
  const serveur = await demarrerServeur(options);
  ouverts.push(serveur);
  return serveur;
}

// biome-ignore lint/suspicious/noExplicitAny: answers of every shape.
type Reponse = Record<string, any>;
/**
 * A body makes it a POST, otherwise it is a GET. The answer's fields are spread over `statut`, so
 * where the answer has a `statut` of its own, as a payment request does, that one hides the HTTP
 * status.
 */
async function appeler(adresse: string, corps?: object, entetes: Record<string, string> = {}) {
  const reponse = await fetch(adresse, {
    method: corps ? "POST" : "GET",
    headers: entetes,
    body: corps && JSON.stringify(corps),
  });
  return { statut: reponse.status, ...((await reponse.json()) as Reponse) } as Reponse;
}

/**
 * Goes the way of a real device: a code gives an id and a secret, and these give a token.
 * `obtenirJeton` stays a function so that a test can ask again after moving the clock or revoking
 * the device.
 */
async function appairer({ adresse, plateforme }: Serveur) {
  const { id } = plateforme.etat.etablissements[0]!;
  const poste = await appeler(`${adresse}/v1/appairage`, { code: plateforme.creerCode(id, "Caisse") });
  const obtenirJeton = () =>
    appeler(`${adresse}/v1/postes/jeton`, {
      posteId: poste.poste.id,
      secret: poste.secret,
    });
  const jeton = (await obtenirJeton()).jeton;
  const entetes = { Authorization: `Bearer ${jeton}` };
  // Opens one of the establishment's databases as a remote PouchDB. `skip_setup` keeps PouchDB
  // from trying to create the database first.
  const ouvrir = (nom: "catalogue" | "operations"): PouchDB.Database<{ type?: string }> =>
    new PouchDB(`${poste.couchdb}/${poste.bases[nom]}`, {
      skip_setup: true,
      // PouchDB makes its own requests, so the token is added here, on top of the headers it has
      // set.
      fetch: (url: string, options?: RequestInit) => {
        const headers = new Headers(options?.headers);
        headers.set("Authorization", entetes.Authorization);
        return fetch(url, { ...options, headers });
      },
    } as never);
  return { id, poste, entetes, obtenirJeton, ouvrir };
}

let numero = 0;
/**
 * The rising number gives each local database a name of its own; with a shared name, two devices
 * of a test would see the same documents.
 */
const locale = (): PouchDB.Database<{ type?: string }> =>
  new PouchDB(`essai${++numero}`, { adapter: "idb" } as never);

it("pairs a device once per code, renews its token, and takes the pairing back", async () => {
  const serveur = await demarrer();
  // Made without a device name, unlike the codes in `appairer`, so this pairing doesn't take
  // "Caisse" from the next one.
  const code = serveur.plateforme.creerCode(serveur.plateforme.etat.etablissements[0]!.id);
  expect((await appeler(`${serveur.adresse}/v1/appairage`, { code })).statut).toBe(200);
  expect(await appeler(`${serveur.adresse}/v1/appairage`, { code })).toMatchObject({
    erreur: "code_invalide",
  });

  const { poste, obtenirJeton } = await appairer(serveur);
  // Both calls ask for "Caisse". The second finds the name taken, and the server counts on from 2.
  expect((await appairer(serveur)).poste.poste.nom).toBe("Caisse 2");
  // Ten minutes ahead. The check below accepts anything over 590,000 ms, which leaves ten seconds
  // for the time the request takes.
  serveur.definirDecalage(600_000);
  const { heure, expire, etablissement } = await obtenirJeton();
  expect(Date.parse(heure) - Date.now()).toBeGreaterThan(590_000);
  expect(Date.parse(expire) - Date.parse(heure)).toBe(12 * 3_600_000);
  expect(etablissement).toMatchObject({ nom: "Le Palmier", parametres: { devise: "XAF" } });

  serveur.revoquerPoste(poste.poste.id);
  expect(await obtenirJeton()).toMatchObject({ statut: 403, erreur: "poste_revoque" });
});

it("gives the answer of an act again to whoever asked first, and to nobody else", async () => {
  const serveur = await demarrer();
  const { id, entetes } = await appairer(serveur);
  // One key serves for all calls of this test, so what tells the answers apart is who asks and for
  // what, not the key.
  const cle = { "Idempotency-Key": "un-acte" };
  const code = serveur.plateforme.creerCode(id);
  const appairage = (corps: object) => appeler(`${serveur.adresse}/v1/appairage`, corps, cle);
  const poste = await appairage({ code });
  // The code was spent by the first call. An equal answer, secret included, therefore comes from
  // the stored act and not from a second pairing.
  expect(await appairage({ code })).toEqual(poste);

  const momo = (qui: object, chemin = "demandes") =>
    appeler(`${serveur.adresse}/v1/momo/${chemin}`, { montant: 500, telephone: "1" }, { ...cle, ...qui });
  const demande = await momo(entetes);
  expect(await momo(entetes)).toEqual(demande);
  const autre = await appairer(serveur);
  // Callers who use the key without what the first one could say: no code, a wrong code, no token,
  // a wrong token. They start at once and are awaited in the loop.
  const vols = [appairage({}), appairage({ code: "XXXX" }), momo({}), momo({ Authorization: "Bearer x" })];
  // Two more cases have a valid token: the same device on another path, and another device on the
  // same path.
  for (const vol of [...vols, momo(entetes, "ailleurs"), momo(autre.entetes)]) {
    const { secret, id: numero } = await vol;
    expect([secret, numero]).not.toContain(poste.secret);
    expect([secret, numero]).not.toContain(demande.id);
  }
  // 31 days is one more than the memory of acts. The pairing is then really tried again, and fails
  // because its code is gone.
  serveur.definirDecalage(31 * 86_400_000);
  expect(await appairage({ code })).toMatchObject({ erreur: "code_invalide" });
});

it("replicates both ways with conflicts, deletions, selectors and a live feed", async () => {
  const serveur = await demarrer();
  const { id, ouvrir } = await appairer(serveur);
  const distante = ouvrir("operations");
  const [a, b] = [locale(), locale()];
  await a.bulkDocs([
    { _id: "ligne:1", type: "ligne" },
    { _id: "cloture:1", type: "cloture", appareil: "a" },
    { _id: "rupture:p", type: "rupture" },
  ] as never[]);
  // Written without knowledge of the other device's "cloture:1", so both hold a first revision of
  // one id, and replication has to keep both.
  await b.put({ _id: "cloture:1", type: "cloture", appareil: "b" } as never);
  await a.replicate.to(distante);
  await b.replicate.to(distante);
  await b.replicate.from(distante);
  await a.replicate.from(distante);

  // Without talking to each other, the two devices must pick the same winner and list the same
  // loser. The server is then held to the same choice.
  const [chezA, chezB] = await Promise.all([a, b].map((base) => base.get("cloture:1", { conflicts: true })));
  expect(chezA).toEqual(chezB);
  expect(chezA?._conflicts).toHaveLength(1);
  expect(serveur.plateforme.operations(id).conflits("cloture:1")).toEqual(chezA?._conflicts);

  const c = locale();
  // A live replication with a selector: of the three documents on the server, just "rupture:p" may
  // arrive.
  const suivi = c.replicate.from(distante, {
    live: true,
    retry: true,
    selector: { $or: [{ type: { $in: ["rupture"] } }] },
  });
  await expect.poll(async () => (await c.info()).doc_count).toBe(1);
  const marque = await a.get("rupture:p");
  // Spreading `marque` keeps `type` on the deleted revision. The selector needs it: a bare
  // deletion would not match, and the live copy would keep "rupture:p".
  await a.put({ ...marque, _deleted: true } as never);
  await a.put({ _id: "rupture:q", type: "rupture" });
  await a.replicate.to(distante);
  await expect.poll(async () => (await c.allDocs()).rows.map((row) => row.id)).toEqual(["rupture:q"]);
  // The replication is live and retries, so without this it would go on asking a server that is
  // being stopped.
  suivi.cancel();
});

it("refuses single documents and changed facts in a push that goes on, and writes of devices in the catalogue", async () => {
  const serveur = await demarrer();
  const { id, ouvrir } = await appairer(serveur);
  // Refuses by type, so that one push holds a document that passes and one that doesn't.
  serveur.refuserDocuments((document) => (document.type === "paiement" ? "Refusé." : undefined));
  const a = locale();
  await a.bulkDocs([
    { _id: "ligne:1", type: "ligne" },
    { _id: "paiement:1", type: "paiement" },
  ]);
  const refuses: unknown[] = [];
  // PouchDB reports a refused document as "denied" and carries on, which is why "ligne:1" is still
  // expected on the server.
  await a.replicate.to(ouvrir("operations")).on("denied", (refus) => refuses.push(refus));
  expect(refuses).toMatchObject([{ id: "paiement:1", reason: "Refusé." }]);
  const operations = serveur.plateforme.operations(id);
  expect(operations.ids()).toEqual(["ligne:1"]);

  const ligne = await a.get("ligne:1");
  await a.put({ ...ligne, prix: 0 } as never);
  await a.replicate.to(ouvrir("operations"));
  await a.remove(await a.get("ligne:1"));
  await a.replicate.to(ouvrir("operations"));
  // Both the changed price and the removal were pushed. The server still has the first version,
  // with the revision it had then.
  expect(operations.lire("ligne:1")).toEqual({ ...ligne, _id: "ligne:1" });
  await expect(a.replicate.to(ouvrir("catalogue"))).rejects.toMatchObject({ status: 403 });
});

it("keeps a payment as it was told first, and tells the owner who tries to rewrite it", async () => {
  const serveur = await demarrer();
  const { id, poste, entetes } = await appairer(serveur);
  // Runs beside the central server for the same establishment. The same refusals are expected from
  // it further down.
  const local = await serveur.demarrerServeurLocal(id);
  const operations = serveur.plateforme.operations(id);
  const champs = {
    montant: 7950,
    mode: "especes",
    commandeId: "commande:1",
    caissierId: "utilisateur:idriss",
    sessionId: "session:1",
    appareil: "Caisse",
  };
  const paiement = { _id: "paiement:1", type: "paiement", _rev: "1-a", creeLe: "2027-01-01", ...champs };
  const envoyer = async (...docs: object[]) => {
    const adresse = `${serveur.adresse}/couchdb/${poste.bases.operations}/_bulk_docs`;
    const reponse = await fetch(adresse, {
      method: "POST",
      headers: entetes,
      body: JSON.stringify({ docs, new_edits: false }),
    });
    return reponse.json();
  };
  // A push with `new_edits: false` reports failures alone, so an empty list means that everything
  // was taken.
  expect(await envoyer(paiement)).toEqual([]);
  // A power cut has made the device write it again, a second later.
  expect(await envoyer({ ...paiement, _rev: "1-b", creeLe: "2027-01-02" })).toEqual([]);

  // Eight ways to alter the payment: content, author, what it belongs to, its revision history,
  // and a deletion. The first has a revision of 32 f's, which sorts high among first revisions and
  // would win the conflict if it were let in.
  const retouches = [
    { _rev: `1-${"f".repeat(32)}`, montant: 500 },
    { _rev: "1-c", mode: "carte" },
    { _rev: "1-c", reference: "OM-1" },
    { _rev: "1-c", appareil: "Terrasse", caissierId: "utilisateur:joel" },
    { _rev: "1-c", appareil: "Terrasse", sessionId: "session:2" },
    { _rev: "1-c", appareil: "Terrasse", commandeId: "commande:2" },
    { _rev: "1-c", _revisions: { start: 2, ids: ["c", "b"] } },
    { _rev: "2-c", _revisions: { start: 2, ids: ["c", "b"] }, _deleted: true },
  ].map((retouche) => ({ ...paiement, ...retouche }));
  const refus = retouches.map(() => expect.objectContaining({ error: "forbidden" }));
  expect(await envoyer(...retouches)).toEqual(refus);
  // The one conflict is the accepted "1-b" twin. Waiting for it shows that the local server has
  // caught up before the same alterations are offered to it.
  await expect.poll(() => local.operations.conflits("paiement:1")).toHaveLength(1);
  expect(local.operations.recevoir(retouches)).toEqual(refus);
  // Offered again later, it is told once.
  await envoyer(...retouches);
  expect(operations.lire("paiement:1")).toMatchObject(champs);
  const recits = operations.documents("audit").filter(({ action }) => action === "operation.retouche");
  expect(recits).toContainEqual(
    expect.objectContaining({ detail: "Caisse : 7950 → 500", parId: "utilisateur:idriss" }),
  );
  // Eight were refused, and offered twice, yet six records remain. Their id is a digest of the
  // payment and the detail, so the same attempt lands on the same record.
  expect(recits).toHaveLength(6);

  // A local server that was told something else while it was cut off follows the central one.
  const autre = { ...paiement, _id: "paiement:2" };
  // While cut off, the local server accepts an amount of 1, as it has nothing to compare it with.
  // Once linked again it must hold the central server's version, with no conflict left over.
  local.definirLiaison(false);
  expect(local.operations.recevoir([{ ...autre, _rev: "1-f", montant: 1 }])).toEqual([]);
  expect(await envoyer(autre)).toEqual([]);
  local.definirLiaison(true);
  expect(local.operations.lire("paiement:2")).toMatchObject(champs);
  expect(local.operations.conflits("paiement:2")).toEqual([]);

  // What two tills wrote of one matter stands side by side, and neither is rewritten under its name.
  const ticket = (appareil: string, net: number) => ({
    _id: "ticket:1",
    type: "ticket",
    _rev: `1-${appareil}${net}`,
    appareil,
    lignes: [{ nom: "Riz", qte: 1, prix: net }],
    net,
  });
  // One id, two authors: both are accepted side by side. The next line changes the amount under
  // each author's own name, and both changes are refused.
  expect(await envoyer(ticket("Caisse", 5000), ticket("Terrasse", 4000))).toEqual([]);
  expect(await envoyer(ticket("Caisse", 50), ticket("Terrasse", 40))).toEqual(refus.slice(0, 2));
  const entree = { _id: `audit:${paiement.creeLe}:ab`, type: "audit", creeLe: paiement.creeLe };
  // Here a different `creeLe` is refused, although the payment above was allowed one. The single
  // refusal is for the second entry; the first went in.
  expect(await envoyer({ ...entree, _rev: "1-a" }, { ...entree, _rev: "1-b", creeLe: "2026-01-01" })).toEqual(
    refus.slice(0, 1),
  );
});

it("keeps managers, devices and establishments to what is theirs", async () => {
  const serveur = await demarrer();
  const { adresse, plateforme } = serveur;
  const { id, poste, entetes } = await appairer(serveur);
  const { session } = await appeler(
    `${adresse}/v1/sessions`,
    { utilisateurId: "utilisateur:joel", pin: EQUIPE.find((membre) => membre.id === "joel")!.pin },
    entetes,
  );
  // Belongs to another organisation, so that the transfer to it at the end of the table has to
  // fail.
  const ailleurs = plateforme.creerEtablissement({ organisation: "Une autre" });
  // Kept from before the requests, to show afterwards that none of them changed anything in this
  // member.
  const awa = plateforme.catalogue(id).lire("utilisateur:awa");
  // Path, body and expected status. Granting a high role, touching the owner or changing rights
  // gives 403; an id or destination that doesn't belong there gives 404; and the ordinary acts in
  // between must pass, so that a blanket refusal fails the test.
  const demandes: [chemin: string, corps: object, statut: number][] = [
    ["/membres/utilisateur:awa/pin", { pin: "111111" }, 403],
    ["/membres/utilisateur:awa/actif", { actif: false }, 403],
    ["/membres/utilisateur:joel/affectation", { role: "proprietaire" }, 403],
    ["/membres/utilisateur:idriss/affectation", { role: "gerant" }, 403],
    ["/membres/utilisateur:idriss/affectation", { role: "caissier" }, 200],
    ["/membres/utilisateur:joel/pin", { pin: "258014" }, 200],
    ["/membres", { nom: "Zoé", role: "proprietaire", pin: "258014" }, 403],
    ["/tables", { _id: "utilisateur:awa", pinHash: "" }, 404],
    ["/tables", { nom: "Z", type: "utilisateur", role: "proprietaire" }, 200],
    ["/etablissement", { droits: { gerant: {} } }, 403],
    ["/etablissement", { droits: null }, 403],
    ["/stock/transferts", { destination: ailleurs.id, lignes: [] }, 404],
  ];
  for (const [chemin, corps, statut] of demandes) {
    const reponse = await appeler(`${adresse}/v1/gestion${chemin}`, corps, {
      ...entetes,
      "X-Session-Gestion": session,
    });
    // Comparing path and body along with the status makes a failure name the request that caused
    // it.
    expect([chemin, corps, reponse.statut]).toEqual([chemin, corps, statut]);
  }
  expect(plateforme.catalogue(id).lire("utilisateur:awa")).toEqual(awa);
  // One accepted request asked for a table of type "utilisateur". The set shows that `type` came
  // out as "table" all the same.
  expect(
    new Set(
      plateforme
        .catalogue(id)
        .documents("table")
        .map(({ type }) => type),
    ),
  ).toEqual(new Set(["table"]));

  // Plain objects inherit a `constructor`, so a lookup that didn't ask for own keys would find
  // something under this code.
  expect(await appeler(`${adresse}/v1/appairage`, { code: "constructor" })).toMatchObject({
    erreur: "code_invalide",
  });
  expect(await appeler(`${adresse}/v1/poste/serveur-local/appairage`, {}, entetes)).toMatchObject({
    statut: 403,
  });

  const local = await serveur.demarrerServeurLocal(id);
  // The local server hands out a challenge, and the device answers with a proof computed from its
  // secret. The secret itself is not sent.
  const { defi } = await appeler(`${local.adresse}/v1/relais/defi`);
  const preuve = await preuveRelais(poste.secret, defi, poste.poste.id);
  const { jeton } = await appeler(`${local.adresse}/v1/relais/jeton`, {
    posteId: poste.poste.id,
    defi,
    preuve,
  });
  const ecrire = (base: string) =>
    appeler(
      `${local.adresse}/couchdb/${poste.bases[base]}/_bulk_docs`,
      { docs: [{ _id: "utilisateur:moi", type: "utilisateur" }] },
      { Authorization: `Bearer ${jeton}` },
    );
  // The local server holds to the same rule as the central one: devices write operations but not
  // the catalogue.
  expect([(await ecrire("operations")).statut, (await ecrire("catalogue")).statut]).toEqual([201, 403]);

  const joel = plateforme.catalogue(id).lire("utilisateur:joel")!;
  // The session is still open at this point. The next call has to fail because the member is no
  // longer active, not because time has passed.
  plateforme.catalogue(id).ecrire([{ ...joel, actif: false }]);
  expect(
    await appeler(`${adresse}/v1/gestion/tables`, {}, { ...entetes, "X-Session-Gestion": session }),
  ).toMatchObject({ erreur: "session_requise" });
  serveur.revoquerPoste(poste.poste.id);
  // The local server had given this token before the device was revoked, and must refuse it from
  // then on.
  expect((await ecrire("operations")).statut).toBe(401);
});

it("lends members and stock from one establishment of an organisation to another", async () => {
  const serveur = await demarrer();
  const { adresse, plateforme } = serveur;
  const { id, entetes } = await appairer(serveur);
  const awa = { utilisateurId: "utilisateur:awa", pin: EQUIPE[0]!.pin };
  const { session } = await appeler(`${adresse}/v1/sessions`, awa, entetes);
  const gerer = (chemin: string, corps: object = {}) =>
    appeler(`${adresse}/v1/gestion${chemin}`, corps, { ...entetes, "X-Session-Gestion": session });

  // A copy of another member, salt and PIN hash included, so his PIN is hers too. That is what
  // lets the check with `EQUIPE[3]` succeed below.
  const zoe = { ...plateforme.catalogue(id).lire("utilisateur:idriss")!, _id: "utilisateur:zoe", nom: "Zoé" };
  const { organisation } = plateforme.etablissement(id);
  // Same organisation, which is what allows lending. The revision is cleared because the document
  // is new to this catalogue.
  const annexe = plateforme.creerEtablissement({ organisation }, [{ ...zoe, _rev: undefined }]);
  const membres = async () => (await gerer("/organisation/membres")).membres as Reponse[];
  expect((await membres()).find(({ nom }) => nom === "Zoé")).toMatchObject({
    proprietaire: false,
    affectations: [{ etablissementId: annexe.id, role: "serveur", actif: true }],
  });
  await gerer("/membres/utilisateur:zoe/affectation", { role: "caissier" });
  // The member now has a place in both houses, as "serveur" in one and "caissier" in the other.
  expect((await membres()).find(({ nom }) => nom === "Zoé")?.affectations).toHaveLength(2);
  expect(plateforme.verifierPin(id, "utilisateur:zoe", EQUIPE[3]!.pin)).toMatchObject({ role: "caissier" });

  const riz = { nom: "Riz", famille: "", unite: "sac", seuil: 2, cout: 900, bloquer: true };
  const { id: articleId } = await gerer("/articles", riz);
  const lots = [{ articleId, lot: "L1", qte: 3 }];
  const envoi = { destination: annexe.id, lignes: [{ articleId, quantite: 3, lots, series: ["A1"] }] };
  // The first transfer creates the article at the destination. The second must find it there and
  // create nothing.
  expect((await gerer("/stock/transferts", envoi)).crees).toEqual(["Riz"]);
  expect((await gerer("/stock/transferts", envoi)).crees).toEqual([]);
  const [la] = plateforme.catalogue(annexe.id).documents("article");
  const [recu, ...autres] = plateforme.operations(annexe.id).documents("transfert_stock");
  // The article has another id in the receiving catalogue, so both the line and its lots must
  // refer to that one and not to the sender's.
  expect(recu).toMatchObject({
    lignes: [
      {
        articleId: la?._id,
        nom: "Riz",
        quantite: 3,
        cout: 900,
        series: ["A1"],
        lots: [{ articleId: la?._id, lot: "L1", qte: 3 }],
      },
    ],
  });
  expect(autres).toHaveLength(1);
  // One outgoing movement for each of the two transfers, recorded where the stock left.
  expect(plateforme.operations(id).documents("mouvement")).toHaveLength(2);
});

it("goes on serving the others whatever one device asks, and reads little of strangers", async () => {
  const serveur = await demarrer();
  const { poste, entetes } = await appairer(serveur);
  const operations = `${serveur.adresse}/couchdb/${poste.bases.operations}`;
  const demander = (suite: string, corps: object) =>
    fetch(operations + suite, { method: "POST", headers: entetes, body: JSON.stringify(corps) });
  let rompue = false;
  // With `since=now` there is nothing to compare, so the unknown operator goes unnoticed and the
  // wait begins. It throws at the first write that follows.
  demander("/_changes?feed=longpoll&since=now&filter=_selector", { selector: { type: { $inconnu: 1 } } })
    .then((reponse) => reponse.text())
    .catch(() => {
      rompue = true;
    });
  const ecritures = new Set<number>();
  // Each round writes a document, which wakes the broken wait. The device that waits loses its
  // connection; the one that writes must get 201 all the same.
  await expect
    .poll(async () => {
      ecritures.add((await demander("/_bulk_docs", { docs: [{ type: "ligne" }] })).status);
      return rompue;
    })
    .toBe(true);
  expect([...ecritures]).toEqual([201]);

  // Two mebibytes, sent first without a token and then with one. The stranger's request breaks
  // off, while the device's is read to the end and merely has a wrong code.
  const gros = { code: "a".repeat(2 * 1024 * 1024) };
  await expect(appeler(`${serveur.adresse}/v1/appairage`, gros)).rejects.toThrow();
  expect(await appeler(`${serveur.adresse}/v1/appairage`, gros, entetes)).toMatchObject({
    erreur: "code_invalide",
  });
});

it("lets guests order by the code of their table, for as long as the owner wants", async () => {
  const serveur = await demarrer();
  const { entetes } = await appairer(serveur);
  const { pin } = EQUIPE[0]!;
  const { session } = await appeler(
    `${serveur.adresse}/v1/sessions`,
    { utilisateurId: "utilisateur:awa", pin },
    entetes,
  );
  const gerer = (chemin: string, corps: object) =>
    appeler(`${serveur.adresse}/v1/gestion${chemin}`, corps, { ...entetes, "X-Session-Gestion": session });
  const carte = (c: string, t = "") => `${serveur.adresse}/v1/carte?${new URLSearchParams({ c, t })}`;
  // Turns the address of the menu into that of a call, keeping the query: /v1/carte?c=… becomes
  // /v1/carte/appel?c=….
  const appelerServeur = (c: string, t: string) =>
    appeler(carte(c, t).replace("/carte", "/carte/appel"), { motif: "serveur" });
  const jeton = async () => (await gerer("/commande-table/tables", {})).tables[0].jeton;

  const { code } = await gerer("/menu-public", { actif: true });
  expect(await appeler(carte(code))).toMatchObject({ etablissement: "Le Palmier", commande: false });
  // A table's plain name is enough to see the menu for it, but not to order or to call someone.
  expect(await appeler(carte(code, "1"))).toMatchObject({ table: "1", commande: false });
  expect(await appelerServeur(code, "1")).toMatchObject({ statut: 403 });

  await gerer("/commande-table", { actif: true });
  const premier = await jeton();
  expect(await appeler(carte(code, premier))).toMatchObject({ table: "1", commande: true });
  expect(await appelerServeur(code, premier)).toMatchObject({ statut: 200 });
  // Another house has a table 1 too.
  const menuPublic = { actif: true, code: "voisin", commandes: true };
  serveur.plateforme.creerEtablissement({}, [
    { _id: "parametres:etablissement", type: "parametres", nom: "Le voisin", menuPublic },
    { _id: "table:t1", type: "table", nom: "1" },
  ]);
  expect(await appeler(carte("voisin", "1"))).toMatchObject({ table: "1" });
  // The neighbour takes orders and has a table "1" as well, yet the token belongs to the first
  // house and is refused here.
  expect(await appelerServeur("voisin", premier)).toMatchObject({ statut: 403 });
  await gerer("/commande-table", { actif: false });
  expect(await appelerServeur(code, premier)).toMatchObject({ statut: 403 });
  await gerer("/commande-table", { actif: true });
  // Switching orders off and on again leaves the tokens as they were, so codes already lying on
  // the tables go on working.
  expect(await appelerServeur(code, premier)).toMatchObject({ statut: 200 });

  await gerer("/commande-table", { regenerer: true });
  // `regenerer` replaces the token, so the earlier one stops working while a freshly read one is
  // accepted.
  expect(await appelerServeur(code, premier)).toMatchObject({ statut: 403 });
  expect(await appelerServeur(code, await jeton())).toMatchObject({ statut: 200 });
  await gerer("/menu-public", { regenerer: true, actif: true });
  expect(await appeler(carte(code))).toMatchObject({ statut: 404 });
});

it("manages the catalogue behind a session, and keeps everything on disk", async () => {
  const dossier = mkdtempSync(join(tmpdir(), "mavek-"));
  // The folder is what the servers started later in this test have in common.
  const serveur = await demarrer({ dossier });
  const { id, poste, entetes } = await appairer(serveur);
  const gerer = (chemin: string, corps: object, session = "") =>
    appeler(`${serveur.adresse}/v1/gestion${chemin}`, corps, { ...entetes, "X-Session-Gestion": session });
  expect(await gerer("/tables", { nom: "13" })).toMatchObject({ statut: 401, erreur: "session_requise" });

  const ouvrirSession = (cle: string, pin = EQUIPE.find((membre) => membre.id === cle)!.pin) =>
    appeler(`${serveur.adresse}/v1/sessions`, { utilisateurId: `utilisateur:${cle}`, pin }, entetes);
  expect(await ouvrirSession("awa", "000000")).toMatchObject({ erreur: "code_incorrect" });
  expect(await ouvrirSession("idriss")).toMatchObject({ statut: 403 });
  const session = (await ouvrirSession("awa")).session;

  expect(await gerer("/tables", { nom: "12" }, session)).toMatchObject({ statut: 409 });
  const modele = await gerer(
    "/modeles",
    { nom: "Chemise lin", prix: 9000, variantes: [{ taille: "M" }, { taille: "L", prix: 9500 }] },
    session,
  );
  expect(modele.variantes).toMatchObject([{ taille: "M" }, { taille: "L" }]);
  // Saved again under the same id, without size L and with a new price. At the end, M has to cost
  // 8000, and L must still exist at 9500 but be inactive.
  await gerer(
    "/modeles",
    { _id: modele.id, nom: "Chemise lin", prix: 8000, variantes: [{ taille: "M" }] },
    session,
  );

  // A device that missed the answer asks again, also after the server has started again.
  const acte = { ...entetes, "X-Session-Gestion": session, "Idempotency-Key": "un-acte" };
  const creer = (adresse: string) => appeler(`${adresse}/v1/gestion/tables`, { nom: "12 bis" }, acte);
  // A refused act is not remembered: the same key goes on to serve for "12 bis" just below.
  expect(await appeler(`${serveur.adresse}/v1/gestion/tables`, { nom: "12" }, acte)).toMatchObject({
    statut: 409,
  });
  const table = await creer(serveur.adresse);
  expect(table).toMatchObject({ statut: 200, id: expect.any(String) });
  // A new server on the same folder gives the same answer, id included, so no second table was
  // made. It has read the act from disk.
  expect(await creer((await demarrer({ dossier })).adresse)).toEqual(table);

  // The machine goes down in mid-write, and again later: what came between is kept.
  appendFileSync(join(dossier, `${id}_operations.jsonl`), '{"_id":"ligne:coup');
  const entreDeux = await demarrer({ dossier });
  entreDeux.plateforme.operations(id).recevoir([{ _id: "ligne:1", _rev: "1-a", type: "ligne" }]);
  const repris = await demarrer({ dossier });
  expect(repris.plateforme.operations(id).ids()).toContain("ligne:1");
  const catalogue = repris.plateforme.catalogue(id);
  expect(
    catalogue
      .documents<{ nom: string; prix: number; actif: boolean; codeBarre: string }>("produit")
      .filter((p) => p.codeBarre),
  ).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ nom: "Chemise lin · M", prix: 8000, actif: true }),
      expect.objectContaining({ nom: "Chemise lin · L", prix: 9500, actif: false }),
    ]),
  );
  // The token was signed by the first server. It still holds because the key is read back from the
  // folder; `slice(7)` takes off "Bearer ".
  expect(repris.plateforme.posteDuJeton(entetes.Authorization.slice(7))).toMatchObject({
    id: poste.poste.id,
  });
  rmSync(dossier, { recursive: true });
});
