/*
 * Checks the life of the sends that wait at the till: how they share the last stock, where their
 * bill is found, when a refusal can be taken back and what the waiter is told. Each test builds
 * its own collections from `envoi` and `fin`, tied together by the same short key, and gives ages
 * in minutes before one fixed instant. Several ages sit exactly on a limit, to pin down which side
 * it falls on.
 */
import { expect, test } from "vitest";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { EnvoiCaisse, FinEnvoi } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import {
  envoisEnAttenteCaisse,
  envoisEnAttenteCommandes,
  envoisRefusesARelancer,
  issuesEnvoisServeur,
  quantiteEnvoyee,
  routeTableEnvoi,
  trierArticlesEnvoi,
} from "./envoisCaisse";

const MAINTENANT = Date.parse("2025-03-10T20:00:00.000Z");
const ilYa = (minutes: number) => new Date(MAINTENANT - minutes * 60_000).toISOString();

const plat = (cle: string, qte: number) => ({
  produitId: `produit:${cle}`,
  nom: cle,
  prix: 2_000,
  qte,
  station: "cuisine",
});

/**
 * By default an order of 3 fish by the same waiter on the same bill, so a test states only what
 * differs.
 */
const envoi = (cle: string, minutes: number, champs: Partial<EnvoiCaisse> = {}): Partial<EnvoiCaisse> => ({
  _id: `envoi_caisse:${cle}`,
  nature: "commande",
  commandeId: "commande:1",
  tableId: "table:1",
  parId: "utilisateur:awa",
  creeLe: ilYa(minutes),
  articles: [plat("poisson", 3)],
  ...champs,
});
/**
 * Ended by default by somebody other than the sender, which matters where a waiter's own actions
 * are left out.
 */
const fin = (
  cle: string,
  statut: FinEnvoi["statut"],
  minutes: number,
  parId: IdPersonne = "utilisateur:joel",
) => ({
  _id: `envoi_caisse_fin:envoi_caisse:${cle}`,
  envoiId: `envoi_caisse:${cle}`,
  statut,
  parId,
  creeLe: ilYa(minutes),
});
const cles = (liste: readonly { _id: string }[]) => liste.map(({ _id }) => _id.split(":").at(-1));

test("the last portions go to the sends in their order; what ran out leaves the others free to go", () => {
  const donnees = listesEssai({
    produits: [
      { _id: "produit:poisson", composition: [{ articleId: "article:poisson", quantite: 1 }] },
      { _id: "produit:ndole" },
      { _id: "produit:frites" },
    ],
    articles: [{ _id: "article:poisson", actif: true, bloquer: true, seuil: 0, cout: 1_000 }],
    inventaires: [{ lignes: [{ articleId: "article:poisson", compte: 5, theorique: 5, cout: 1_000 }] }],
    ruptures: [{ produitId: "produit:ndole" }],
    envoisCaisse: [
      envoi("ancien", 12 * 60),
      envoi("a", 10),
      envoi("b", 10, { articles: [plat("poisson", 3), plat("ndole", 1), plat("frites", 2)] }),
      envoi("refuse", 20),
    ],
    finsEnvois: [fin("refuse", "refusee", 15)],
  });
  // Skips the oldest send and takes the two that compete for the fish.
  const [, a, b] = donnees.envoisCaisse as EnvoiCaisse[] as [EnvoiCaisse, EnvoiCaisse, EnvoiCaisse];
  // `a` and `b` hold 3 each. The send aged exactly 12 hours no longer counts, nor does the refused
  // one.
  expect(quantiteEnvoyee(donnees, "produit:poisson", MAINTENANT)).toBe(6);
  expect(trierArticlesEnvoi(donnees, a, MAINTENANT)).toEqual({ gardes: a.articles, retires: [] });
  // Both sends have the same time, so the id decides and `a` goes first: 5 − 3 leaves 2 portions,
  // too few for the 3 of `b`. The ndole is marked as out of stock, and the fries still go.
  expect(trierArticlesEnvoi(donnees, b, MAINTENANT)).toEqual({
    gardes: [plat("frites", 2)],
    retires: ["poisson", "ndole"],
  });
});

test("the till sees each send where its bill is now, and no request for a bill that was settled", () => {
  const addition = { nature: "addition", articles: undefined } as const;
  const donnees = listesEssai({
    tables: [
      { _id: "table:1", nom: "T1" },
      { _id: "table:2", nom: "T2" },
    ],
    commandes: [
      { _id: "commande:1", tableId: "table:1" },
      { _id: "commande:2", tableId: "table:2" },
      { _id: "commande:3", tableId: "table:1" },
    ],
    fusions: [{ commandeId: "commande:1", dansCommandeId: "commande:2" }],
    clotures: [{ commandeId: "commande:3" }],
    envoisCaisse: [
      envoi("reglee", 30, { ...addition, commandeId: "commande:3" }),
      envoi("addition", 9, addition),
      envoi("orpheline", 8, { commandeId: "commande:3" }),
    ],
  });
  // The bill request on the settled order 3 disappears, but the order sent on that same bill
  // stays, flagged `reglee`, since its dishes still await a decision.
  const [jointe, orpheline, ...autres] = envoisEnAttenteCaisse(donnees);
  expect(autres).toEqual([]);
  // Order 1 was merged into order 2, so its send is shown on the table and main bill of order 2.
  expect(jointe).toMatchObject({ table: "T2", principale: "commande:2", reglee: false });
  expect(jointe && routeTableEnvoi(jointe)).toBe("/table/table%3A2?addition=commande%3A2");
  expect(orpheline).toMatchObject({ table: "T1", reglee: true });
  // A bill that is paid needs no printing any more.
  expect(envoisEnAttenteCommandes(donnees, ["commande:1"])).toMatchObject([{ nature: "addition" }]);
  // The predicate accepts any bill as settled, which removes the bill request and leaves the
  // order.
  expect(envoisEnAttenteCommandes(donnees, ["commande:3"], () => true)).toMatchObject([
    { nature: "commande" },
  ]);
});

test("a refusal is offered again for half an hour, and once", () => {
  // The half hour runs from the refusal, not from the send: exactly 30 minutes is too late, 29 is
  // in time. `repris` is in time too, but `suite` already replaces it.
  const donnees = listesEssai({
    envoisCaisse: [
      envoi("tard", 60),
      envoi("repris", 50),
      envoi("recent", 40),
      envoi("suite", 20, { repriseDe: "envoi_caisse:repris" }),
      envoi("ailleurs", 20, { commandeId: "commande:2" }),
    ],
    finsEnvois: [
      fin("tard", "refusee", 30),
      fin("repris", "refusee", 29),
      fin("recent", "refusee", 29),
      fin("ailleurs", "refusee", 5),
    ],
  });
  // `ailleurs` is recent enough and falls out only because its bill isn't the one asked for.
  const offerts = envoisRefusesARelancer(donnees, (id) => id === "commande:1", MAINTENANT);
  expect(cles(offerts.map((offre) => offre.envoi))).toEqual(["recent"]);
});

test("a waiter hears once of what others did with their sends in the last 12 hours", () => {
  // The sends are 13 hours old on purpose: the 12 hours apply to their outcome, and `vieux` ended
  // exactly at the limit.
  const donnees = listesEssai({
    envoisCaisse: [
      ...["vieux", "vu", "retire", "soi", "imprime", "refuse"].map((cle) => envoi(cle, 13 * 60)),
      envoi("autrui", 20, { parId: "utilisateur:eric" }),
    ],
    finsEnvois: [
      fin("vieux", "validee", 12 * 60),
      fin("vu", "validee", 9),
      fin("retire", "retiree", 8),
      fin("soi", "validee", 7, "utilisateur:awa"),
      fin("autrui", "validee", 6),
      fin("refuse", "refusee", 5),
      fin("imprime", "imprimee", 4),
    ],
  });
  // What was already told is remembered by the id of the outcome, not by that of the send.
  const vues = new Set(["envoi_caisse_fin:envoi_caisse:vu"]);
  const issues = issuesEnvoisServeur(donnees, "utilisateur:awa", vues, MAINTENANT);
  // Left out besides: the send withdrawn, the one that the waiter validated alone and the one of
  // another waiter. The remaining two come with the oldest outcome first, 5 minutes ago before 4.
  expect(cles(issues.map((issue) => issue.envoi))).toEqual(["refuse", "imprime"]);
});
