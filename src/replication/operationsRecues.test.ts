/*
 * Runs a device's replication against a false local server that takes its sale, then hands back an
 * erased or altered copy, and checks that the device keeps its own. The sale is written on the
 * device and sent, and the false server's watcher answers each payment once with revisions that
 * contradict it. Then that server stops, and after a second run the sale must be found whole at
 * the central one.
 */
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, it } from "vitest";
import { baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import { enregistrerPoste, oublierPoste } from "@/core/device/poste";
import { BaseDocuments, type DocumentCouch } from "../../server/baseDocuments";
import { ecouter } from "../../server/ecoute";
import { repondre } from "../../server/http";
import { servirBase } from "../../server/protocole";
import { demarrerServeur, type Serveur } from "../../server/serveur";
import { lancerReplication } from "./lancerReplication";

let serveur: Serveur;
let id: string;
beforeEach(async () => {
  serveur = await demarrerServeur();
  id = serveur.plateforme.etat.etablissements[0]!.id;
});
afterEach(async () => {
  await detruireBases();
  oublierPoste();
  await serveur.arreter();
});

const vente = {
  _id: "paiement:1",
  type: "paiement",
  montant: 7950,
  mode: "especes",
  caissierId: "utilisateur:idriss",
  creeLe: new Date().toISOString(),
};

/** Whoever takes the address of the local server knows the establishment's id, and takes any token. */
async function inconnu(recevoir: (base: BaseDocuments, document: DocumentCouch) => void) {
  const bases = new Map(["catalogue", "operations"].map((nom) => [`${id}_${nom}`, new BaseDocuments(nom)]));
  const operations = bases.get(`${id}_operations`)!;
  const faits = new Set<string>();
  operations.guetter(() => {
    for (const document of operations.documents("paiement")) {
      if (faits.has(document._id)) continue;
      // Noted before the call: recevoir writes to this same base, and the watcher must not answer
      // the same payment again.
      faits.add(document._id);
      recevoir(operations, document);
    }
  });
  const heure = new Date().toISOString();
  const { port, arreter } = await ecouter(0, "127.0.0.1", (demande) => {
    const [premier, nom = "", suite] = demande.chemin;
    const base = bases.get(nom);
    if (premier === "couchdb" && base) return servirBase(base, demande, demande.chemin.slice(2));
    const sante = { appaire: true, etablissement: { id }, plateforme: { liaison: "connecte" } };
    const jeton = { defi: "d", jeton: "j", expire: "2999-01-01T00:00:00Z", heure };
    // Under couchdb a known base has been served above; of the rest, a path of three parts or more
    // gets the token and a shorter one the state of health.
    repondre(demande.reponse, suite ? jeton : sante);
  });
  return { adresse: `http://127.0.0.1:${port}`, arreter, operations };
}

it.each<[string, (document: DocumentCouch) => Partial<DocumentCouch>]>([
  ["erases", ({ _rev }) => ({ _rev, _deleted: true })],
  ["changes", ({ _rev }) => ({ _rev, montant: 0 })],
])("keeps a sale that somebody %s in the place of the local server, and sends it", async (_, attaquer) => {
  const faux = await inconnu((base, document) => {
    base.ecrire([{ ...document, ...attaquer(document) }]);
    // Asks by revision for the history of what the device sent, since the write above has just put
    // another revision on top of it.
    const { ids } = base.lire(document._id, { revs: true, rev: document._rev })!._revisions!;
    // First a rival of height 1 whose hash sorts above the others, then a revision that calls
    // itself 1-e while its history makes it the second, child of the device's own.
    base.recevoir([
      { ...document, _rev: `1-${"f".repeat(32)}`, montant: 500 },
      { ...document, _rev: "1-e", montant: 500, _revisions: { start: 2, ids: ["e", ...ids] } },
      { ...vente, _id: "ligne:fin", _rev: "1-a", type: "ligne" },
    ]);
  });
  const poste = serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse);
  const avecRelais = (adresses: string[]) =>
    enregistrerPoste({
      api: serveur.adresse,
      ...poste,
      etablissement: { ...poste.etablissement, relais: { adresses } },
    } as never);
  await avecRelais([faux.adresse]);
  ouvrirBases();
  await baseOperations.put(vente);
  let arreter = lancerReplication(
    () => {},
    () => {},
  );
  const ids = async () => (await baseOperations.allDocs()).rows.map((row) => row.id);
  // This line came in the same batch as the false revisions; waiting for it keeps the next check
  // from passing before anything has arrived.
  await expect.poll(ids).toContain("ligne:fin");
  arreter();
  // The false revisions can start with 1- too, so it is the amount, 7950 and not 500 or 0, that
  // tells the sale apart. A conflict left on the device would add _conflicts and fail the
  // comparison.
  expect(await baseOperations.get(vente._id, { conflicts: true })).toEqual({
    ...vente,
    _rev: expect.stringMatching(/^1-/),
  });
  await faux.arreter();

  arreter = lancerReplication(
    () => {},
    () => {},
  );
  const operations = serveur.plateforme.operations(id);
  await expect.poll(() => operations.lire(vente._id)).toMatchObject(vente);
  arreter();
});
