/*
 * Follows a guest's order from the request to the bill, against real local databases. Each test
 * starts with the request alone on the device "caisse"; acceptance, refusal and till validation
 * then write to the current device, and the results are read back both as raw documents and
 * through the domain's lists. The main rule under test is that one request is cooked and billed
 * once, whether people press twice, a write fails or two devices decide apart before they
 * replicate.
 */
import type { IdPersonne } from "@/core/data/documents/formes";
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import { baseOperations } from "@/core/data/bases";
import type { Table } from "@/core/data/documents/catalogue";
import type {
  ArticleCommande,
  Commande,
  DemandeTable,
  EtapeDemande,
  Ligne,
  NomCommande,
} from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { documentEssai } from "@/core/data/listesEssai";
import { charger } from "@/core/data/magasin";
import { commandesOuvertes } from "@/domain/orders/commandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { appelsEnCours, demandesEnAttente } from "@/domain/service/demandesTables";
import { envoisEnAttenteCaisse } from "@/domain/service/envoisCaisse";
import { journal, lire } from "../baseEssai";
import { cloturerCommande, ouvrirCommande } from "../orders/commandes";
import { accepterDemandeTable, refuserDemandeTable, terminerAppel } from "./demandesTables";
import { validerEnvoiCaisse } from "./envoisCaisse";

const [AWA, JOEL] = ["utilisateur:awa", "utilisateur:joel"] as const;
const DEJA_TRAITEE = "Un collègue a déjà traité cette commande.";

const article = (nom: string, prix: number, qte = 1): ArticleCommande => ({
  produitId: `produit:${nom}`,
  nom,
  prix,
  qte,
  station: "bar",
});
/**
 * Worth 2 × 650 + 700 + 400 = 2,400, the amount that the tests below expect on the bill.
 */
const ARTICLES = [article("bière", 650, 2), article("jus", 700), article("eau", 400)];

/** As the server writes it. */
const demande: DemandeTable = {
  _id: "demande_table:7b0e0c3e-6f0a-4b53-9b07-0f3c5b6a1d11",
  type: "demande_table",
  creeLe: new Date().toISOString(),
  tableId: "table:5",
  nom: "Marie",
  articles: ARTICLES.map(({ produitId, nom, qte }) => ({ produitId, nom, qte })),
};

beforeEach(async () => {
  await ouvrirAppareil("caisse").put(demande);
});
afterEach(viderAppareils);

async function magasin() {
  // Loaded anew at each call, so that the snapshot holds what was just written. The table is added
  // by hand because only the request is put in the database, and an acceptance without its table
  // is rejected.
  await charger();
  return { ...donneesLocales.getState(), tables: [documentEssai<Table>({ _id: "table:5", nom: "T5" })] };
}

const accepter = async (
  parId: IdPersonne = AWA,
  choix: Partial<Parameters<typeof accepterDemandeTable>[2]> = {},
) =>
  accepterDemandeTable(await magasin(), demande, {
    articles: ARTICLES,
    libelle: "T5",
    parId,
    parCaisse: false,
    nom: demande.nom,
    ...choix,
  });

/**
 * Shows a line as the last two characters of its id, its quantity and its name. Those two digits
 * are the article's rank plus one, which lets the tests see that ranks, and so ids, stay the same.
 */
const lignesEcrites = async () =>
  (await lire<Ligne>("ligne")).map(({ _id, nom, qte }) => `${_id.slice(-2)} ${qte} ${nom}`).sort();
const TOUTES = ["01 2 bière", "02 1 jus", "03 1 eau"];

test("an accepted order opens its customer's bill, or joins the one chosen, and is decided once", async () => {
  // The beer is left out, but the ranks 1 and 2 keep the places of the other two in the request:
  // their lines end in 02 and 03, not 01 and 02.
  const lignes = await accepter(AWA, { articles: ARTICLES.slice(1), rangs: [1, 2], numero: 3 });
  expect(await lignesEcrites()).toEqual(["02 1 jus", "03 1 eau"]);
  const [commande] = await lire<Commande>("commande");
  expect(commande).toMatchObject({ tableId: "table:5", serveurId: AWA, numero: 3 });
  expect(await lire<NomCommande>("commande_nom")).toMatchObject([
    { commandeId: commande?._id, nom: "Marie" },
  ]);
  expect(lignes).toHaveLength(2);
  // Each line leads back to the request and bears the waiter who accepted, since the guest is no
  // user.
  for (const ligne of lignes)
    expect(ligne).toMatchObject({ commandeId: commande?._id, demandeId: demande._id, parId: AWA });
  expect(await lire<EtapeDemande>("demande_etape")).toMatchObject([{ statut: "acceptee", parId: AWA }]);
  expect(await journal()).toEqual([
    "commande.ouverture | table:5 · n° 3",
    "commande.nom | Marie",
    "commande.envoi | 2 article(s)",
    "commande_table.acceptation | T5 · 2 articles",
  ]);
  expect(demandesEnAttente(await magasin())).toEqual([]);
  // Once accepted, the request can be neither accepted nor refused by a colleague; the count below
  // shows that the failed tries left no line.
  await expect(accepter(JOEL)).rejects.toThrow(DEJA_TRAITEE);
  await expect(refuserDemandeTable(demande, "Trop tard", "T5", JOEL)).rejects.toThrow(DEJA_TRAITEE);
  expect(await lire("ligne")).toHaveLength(2);
});

test("what is accepted for a bill that another till has just settled goes on a further one", async () => {
  const chosie = await ouvrirCommande("table:5", AWA, 1, tirerId("commande"));
  const voisine = await ouvrirCommande("table:5", AWA, 2, tirerId("commande"));
  // Taken before the bill is closed on purpose: the acceptance below works from a snapshot in
  // which the chosen order still looks open, as on a till that hasn't heard of it yet.
  const donnees = await magasin();
  await cloturerCommande(chosie._id, JOEL);
  await accepterDemandeTable(donnees, demande, {
    articles: ARTICLES,
    commande: chosie,
    libelle: "T5",
    parId: AWA,
    parCaisse: false,
  });
  const ouvertes = commandesOuvertes(await magasin());
  // Number 1 is closed, 2 was there beside it, and the articles opened 3 instead of joining the
  // neighbour's bill.
  expect(ouvertes.map(({ numero }) => numero)).toEqual([2, 3]);
  expect(ouvertes[0]?._id).toBe(voisine._id);
  expect(totauxCommande(donneesLocales.getState(), ouvertes[1]?._id ?? "").reste).toBe(2_400);
});

test("an order accepted by somebody whose orders go through the till waits there, and keeps its request", async () => {
  // No lines come back and none are stored: the articles wait in a send until the till validates
  // it.
  expect(await accepter(AWA, { parCaisse: true })).toEqual([]);
  expect(await lire("ligne")).toEqual([]);
  const donnees = await magasin();
  const [envoi] = envoisEnAttenteCaisse(donnees);
  expect(envoi).toMatchObject({ demandeId: demande._id, parId: AWA, total: 2_400, tableActuelle: "table:5" });
  await validerEnvoiCaisse(donnees, envoi!, {
    gardes: envoi?.articles ?? [],
    libelle: "T5",
    caissierId: JOEL,
  });
  // The link to the request passes from the send to all three lines.
  expect((await lire<Ligne>("ligne")).map(({ demandeId }) => demandeId)).toEqual(Array(3).fill(demande._id));
});

test("an acceptance that fails leaves the order to accept, and the next try does it once", async () => {
  // Makes the next batch write fail, once. Order, lines and decision have to be missing together
  // afterwards, or the request would be half accepted.
  vi.spyOn(baseOperations, "bulkDocs").mockRejectedValueOnce(new Error("QuotaExceededError"));
  await expect(accepter()).rejects.toThrow("QuotaExceededError");
  expect([await lire("commande"), await lire("ligne"), await lire("demande_etape")]).toEqual([[], [], []]);
  expect(demandesEnAttente(await magasin())).toHaveLength(1);
  // The request is still pending here, so this rejection comes from the missing table and not from
  // an earlier decision.
  const sansTable = { ...(await magasin()), tables: [] };
  const choix = { articles: ARTICLES, libelle: "T5", parId: AWA, parCaisse: false };
  await expect(accepterDemandeTable(sansTable, demande, choix)).rejects.toThrow("Cette table n'existe pas");
  // Nothing left to serve: the guest must not be told that it is accepted.
  await expect(accepter(AWA, { articles: [] })).rejects.toThrow("Plus aucun article");

  // Two presses at the same moment.
  const essais = await Promise.allSettled([accepter(), accepter()]);
  // Which of the two wins doesn't matter, hence the sort: one goes through, the other is rejected,
  // and a single order is opened.
  expect(essais.map(({ status }) => status).sort()).toEqual(["fulfilled", "rejected"]);
  expect(await lignesEcrites()).toEqual(TOUTES);
  expect(await lire("commande")).toHaveLength(1);
});

/**
 * What the second waiter does on a device that hasn't heard of the first acceptance. The case with
 * two articles passes ranks 0 and 2, so its lines get the ids 01 and 03 that the other device gave
 * to the same articles.
 */
const SECONDS: [string, () => Promise<unknown>][] = [
  ["accepts it too", () => accepter(JOEL)],
  [
    "knows that one article ran out",
    () => accepter(JOEL, { articles: [ARTICLES[0]!, ARTICLES[2]!], rangs: [0, 2] }),
  ],
  ["sends it to the till", () => accepter(JOEL, { parCaisse: true })],
  ["refuses it", () => refuserDemandeTable(demande, "Cuisine fermée", "T5", JOEL)],
];

test.each(SECONDS)(
  "one waiter accepts an order while another, out of touch, %s: cooked and billed once everywhere",
  async (_, faire) => {
    // The first replication gives both devices the request; the second, after each has decided
    // alone, brings the two decisions together.
    await repliquerAppareils();
    await accepter();
    ouvrirAppareil("terrasse");
    await faire();
    await repliquerAppareils();
    for (const appareil of ["caisse", "terrasse"] as const) {
      ouvrirAppareil(appareil);
      // Both devices must end with the same three lines. Accepting twice doesn't double them, a
      // shorter acceptance doesn't remove the juice, and a refusal doesn't undo what was accepted.
      expect(await lignesEcrites()).toEqual(TOUTES);
      const donnees = await magasin();
      expect(demandesEnAttente(donnees)).toEqual([]);
      // Matters for the case sent to the till: its send must not stay there to be validated, as
      // the articles are already being served.
      expect(envoisEnAttenteCaisse(donnees)).toEqual([]);
      const ouvertes = commandesOuvertes(donnees);
      // One open bill of 2,400 on each device: two would mean that each acceptance had opened its
      // own order.
      expect(ouvertes.map(({ _id }) => totauxCommande(donnees, _id).reste)).toEqual([2_400]);
    }
  },
);

test("two who go to a table that calls are one answer", async () => {
  const appel = { _id: "appel_table:1", type: "appel_table", tableId: "table:5", motif: "serveur" };
  await baseOperations.put({ ...appel, creeLe: demande.creeLe });
  const enCours = async () => appelsEnCours(await magasin(), Date.now()).length;
  expect(await enCours()).toBe(1);
  await terminerAppel(appel, AWA);
  await terminerAppel(appel, JOEL);
  expect(await enCours()).toBe(0);
  // The second answer neither fails nor replaces the first: one end is stored, under the name of
  // whoever came first.
  expect(await lire("appel_fin")).toMatchObject([{ parId: AWA }]);
});
