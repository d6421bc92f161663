/*
 * Checks which operations a device keeps once its history is limited to a number of days. One part
 * computes the bounds of the window, from lists given by hand or, through `fenetreDesDonnees`,
 * from a whole set of data. The other applies a window to documents of known age, with
 * `dansFenetre` for the device and `selecteurReplication` for what the remote would send. `garde`
 * holds the two to the same answer. Ages are counted back from one fixed instant, so the results
 * don't depend on the day of the run.
 */
import "@/core/data/navigateurEssai";
import { describe, expect, it } from "vitest";
import { depuisZ, OPERATIONS } from "@/core/data/documents/definitions";
import { type FenetreConservation, type Garde, present, TOUJOURS } from "@/core/data/documents/gardes";
import { listesEssai } from "@/core/data/listesEssai";
import { correspond } from "../../server/selecteur";
import { fenetreDesDonnees } from "./calculerFenetre";
import { couvre } from "./conservation";
import { dansFenetre } from "./dansFenetre";
import { commandesMisesDeCote, fenetreBalles, fenetreConservation } from "./fenetreConservation";
import { selecteurEssentiels } from "./rattrapage";
import { selecteurReplication } from "./selecteurReplication";

/**
 * In the middle of an afternoon, so that a bound rounded to the start of the day differs from one
 * that isn't.
 */
const MAINTENANT = Date.parse("2025-03-31T15:20:00.000Z");
/**
 * Takes fractions too: 0.04 of a day is a little under an hour.
 */
const ilYA = (jours: number) => new Date(MAINTENANT - jours * 86_400_000).toISOString();
const article = (champs: object) => ({ _id: "article:a", creeLe: ilYA(200), ...champs }) as never;
/**
 * Without `compteLe` the line has no time of its own, and the count's date stands for it.
 */
const comptage = (jours: number, compteLe?: string) =>
  ({ creeLe: ilYA(jours), lignes: [{ articleId: "article:a", compteLe }] }) as never;

describe("the window", () => {
  it("starts with the UTC day, and there is none when everything is kept", () => {
    // 31 March less 30 days is 1 March at 15:20, brought back to midnight so that the whole day is
    // kept.
    expect(fenetreConservation({ maintenant: MAINTENANT, jours: 30, articles: [], inventaires: [] })).toEqual(
      {
        historique: "2025-03-01T00:00:00.000Z",
        stock: "2025-03-01T00:00:00.000Z",
      },
    );
    expect(
      fenetreConservation({ maintenant: MAINTENANT, jours: 0, articles: [], inventaires: [] }),
    ).toBeUndefined();
  });

  // The last column is the start expected for the stock. Of two counts the later one matters, here
  // 90 days rather than 120, and one more recent than the window changes nothing. An article never
  // counted goes back to its creation, 200 days ago. A line's own time moves the bound when it is
  // an hour before the count, but not when it is two days before.
  it.each([
    ["counted 90 days ago", {}, [comptage(90), comptage(120)], ilYA(90)],
    ["counted this week", {}, [comptage(90), comptage(3)], "2025-03-01T00:00:00.000Z"],
    ["inactive", { actif: false }, [comptage(90)], "2025-03-01T00:00:00.000Z"],
    ["never counted", {}, [], ilYA(200)],
    ["line counted an hour before", {}, [comptage(90, ilYA(90.04))], ilYA(90.04)],
    ["line counted two days before", {}, [comptage(90, ilYA(92))], ilYA(90)],
  ])("goes back to the last count of each article: %s", (_cas, champs, inventaires, stock) => {
    expect(
      fenetreConservation({ maintenant: MAINTENANT, jours: 30, articles: [article(champs)], inventaires })
        ?.stock,
    ).toBe(stock);
  });

  it("goes back a week before a last Z report that is old", () => {
    const z = (jours: number) =>
      fenetreConservation({
        maintenant: MAINTENANT,
        jours: 30,
        articles: [],
        inventaires: [],
        dernierZ: ilYA(jours),
      })?.z;
    // Forty days before 31 March is 19 February, and a week earlier is the 12th. For a report ten
    // days old the same sum gives 14 March, already inside the 30 days, so no bound of its own is
    // needed.
    expect(z(40)).toBe("2025-02-12T00:00:00.000Z");
    expect(z(10)).toBeUndefined();
  });

  it("covers a narrower or later one only", () => {
    // `stock` follows `historique` unless given, and `z` is left out altogether when there is
    // none.
    const etendue = (historique: string, stock = historique, z?: string) => ({
      historique,
      stock,
      ...(z && { z }),
    });
    expect(couvre(etendue("2025-03-01"), etendue("2025-03-02"))).toBe(true);
    expect(couvre(etendue("2025-03-01"), etendue("2025-02-02"))).toBe(false);
    // The history alone would fit, but the stock asked for starts in January.
    expect(couvre(etendue("2025-03-01"), etendue("2025-03-02", "2025-01-01"))).toBe(false);
    // Here only the Z bound, 20 February, goes back further than what the first window holds.
    expect(couvre(etendue("2025-03-01"), etendue("2025-03-20", "2025-03-20", "2025-02-20"))).toBe(false);
    // Null is the absence of a limit: it covers any window, and no window covers it.
    expect(couvre(null, etendue("2025-03-02"))).toBe(true);
    expect(couvre(etendue("2025-03-01"), null)).toBe(false);
  });
});

it("layaways and linked orders are open until closed", () => {
  const misesDeCote = commandesMisesDeCote(
    [
      { _id: "commande_client:a", commandeId: "a", echeance: "2025-05-01" },
      { _id: "commande_client:b", commandeId: "b", echeance: "2025-05-01" },
      { _id: "commande_client:c", commandeId: "c" },
    ],
    [{ commandeId: "b" }, { commandeId: "e" }],
    [{ commandeId: "d" }, {}, { commandeId: "e" }],
  );
  // The second list closes b and e. They leave `ouvertes` but stay in `toutes`, since their
  // documents may still be wanted. The order c has no due date, so it isn't a layaway, and the
  // entry without an order is passed over.
  expect(misesDeCote).toEqual({
    toutes: ["a", "b", "d", "e"],
    ouvertes: ["a", "d"],
    fiches: ["commande_client:a"],
  });
});

it("the sales of open bales count from the oldest of them", () => {
  const balle = (_id: string, categorieId: string, jours: number) => ({
    _id,
    categorieId,
    creeLe: ilYA(jours),
  });
  const balles = [balle("1", "jeans", 90), balle("2", "robes", 60), balle("3", "robes", 50)];
  const produits = [
    { _id: "j", categorieId: "jeans" },
    { _id: "r", categorieId: "robes" },
    { _id: "l", categorieId: "longues" },
  ];
  const categories = [{ _id: "jeans" }, { _id: "robes" }, { _id: "longues", parentId: "robes" }];
  // Bale 1 is closed in this list, whichever bales are given.
  const fenetre = (deBalles: typeof balles) =>
    fenetreBalles(deBalles, [{ balleId: "1" }], produits, categories);
  // Jeans drop out with the closed bale. Of the two open ones in "robes" the older counts, 60 days
  // rather than 50, and the product l comes in because its category is a child of that one.
  expect(fenetre(balles)).toEqual({ produits: ["r", "l"], depuis: ilYA(60) });
  expect(fenetre(balles.slice(0, 1))).toBeUndefined();
});

/**
 * The bounds are ten days apart: history 30, Z report 40, accounts 50, stock 60, month 70, bales
 * 80. A case just before and one just after a bound thus show which of them governs a document: a
 * cash payment stays at 39 days and goes at 41, one by card stays at 49 and goes at 51. Keep them
 * distinct when changing one.
 */
const FENETRE: FenetreConservation = {
  historique: ilYA(30),
  stock: ilYA(60),
  z: ilYA(40),
  mois: ilYA(70),
  comptes: ilYA(50),
  achats: true,
  misesDeCote: {
    toutes: ["commande:a", "commande:b"],
    ouvertes: ["commande:a"],
    fiches: ["commande_client:a"],
  },
  balles: { produits: ["produit:robe"], depuis: ilYA(80) },
  bases: ["reservation:r"],
};

/** A document, its age in days, and whether it stays. */
const CAS: [object, number, boolean][] = [
  [{ type: "audit" }, 29, true],
  [{ type: "audit" }, 31, false],
  [{ type: "client" }, 900, true],
  [{ type: "paiement", mode: "especes" }, 39, true],
  [{ type: "paiement", mode: "especes" }, 41, false],
  [{ type: "paiement", mode: "carte" }, 49, true],
  [{ type: "paiement", mode: "carte" }, 51, false],
  [{ type: "paiement", mode: "ardoise" }, 900, true],
  [{ type: "retour", mode: "avoir" }, 900, true],
  [{ type: "retour", mode: "especes" }, 85, false],
  [{ type: "retour", mode: "especes" }, 79, true],
  [{ type: "mouvement_caisse", nature: "avance" }, 900, true],
  [{ type: "mouvement_caisse", nature: "achat" }, 900, true],
  [{ type: "mouvement_caisse", nature: "depense" }, 900, false],
  [{ type: "mouvement_caisse", nature: "salaire", paieId: "paie:1" }, 900, true],
  [{ type: "mouvement_caisse", nature: "depense", demandeId: "demande_achat:1" }, 900, true],
  [{ type: "ligne", conso: [{}] }, 59, true],
  [{ type: "ligne" }, 59, false],
  [{ type: "ligne", conso: [{}] }, 61, false],
  [{ type: "ligne", produitId: "produit:robe" }, 79, true],
  [{ type: "ligne", produitId: "produit:robe" }, 81, false],
  [{ type: "ligne", series: [{}] }, 900, true],
  [{ type: "ticket", lignes: [{}, { series: ["1"] }] }, 900, true],
  [{ type: "ticket", lignes: [{}] }, 900, false],
  [{ type: "ticket", paiements: [{ mode: "especes" }, { mode: "ardoise" }] }, 69, true],
  [{ type: "ticket", paiements: [{ mode: "ardoise" }] }, 71, false],
  [{ type: "ticket", paiements: [{ mode: "especes" }] }, 69, false],
  [{ type: "annulation" }, 79, true],
  [{ type: "annulation" }, 81, false],
  [{ type: "commande_client", echeance: "2025-01-01" }, 900, true],
  [{ type: "commande_client" }, 900, false],
  [{ type: "rdv", commandeId: "commande:z" }, 900, true],
  [{ type: "rdv_etape", debut: ilYA(3) }, 900, true],
  [{ type: "reservation", debut: ilYA(31) }, 900, false],
  [{ type: "sejour_modif", depart: ilYA(3) }, 900, true],
  [{ type: "sejour_modif", depart: ilYA(69) }, 900, true],
  [{ type: "sejour_modif", depart: ilYA(71) }, 900, false],
  [{ _id: "reservation:r", type: "reservation", debut: ilYA(90) }, 900, true],
  [{ type: "cloture", commandeId: "commande:b" }, 900, true],
  [{ type: "cloture", commandeId: "commande:c" }, 900, false],
  [{ type: "transfert", commandeId: "commande:a" }, 900, true],
  [{ type: "transfert", commandeId: "commande:b" }, 900, false],
  [{ _id: "commande:a", type: "commande" }, 900, true],
  [{ type: "suivi_emporter", emporterId: "commande_client:a" }, 900, true],
  [{ type: "suivi_emporter", emporterId: "emporter:1" }, 900, false],
];

const garde = (document: { _id: string; creeLe: string }) => {
  // The document is compared along with the answer, so that a failure shows which one the two
  // sides disagree on.
  const ici = dansFenetre(document, FENETRE);
  // What the remote would send is what stays: otherwise it would come and go for ever.
  expect([document, correspond(document, selecteurReplication(FENETRE))]).toEqual([document, ici]);
  return ici;
};

it.each(CAS)("%j, %i days old, stays: %s", (champs, jours, attendu) => {
  // `_id` comes before the fields of the case, which may replace it, as the booking
  // "reservation:r" does. `creeLe` comes after them, so the age given in the row holds.
  expect(garde({ _id: "x", ...champs, creeLe: ilYA(jours) })).toBe(attendu);
});

it("a return that moved no stock stays as long as the line that it undoes", () => {
  // Without the bales, whose bound of 80 days kept a cash return at 79, the stock's 60 days
  // decide: the return stays at 58 and goes at 61, like the line with its `conso`.
  const { balles, ...fenetre } = FENETRE;
  const reste = (champs: object, jours: number) =>
    dansFenetre({ _id: "x", creeLe: ilYA(jours), ...champs }, fenetre);
  expect(reste({ type: "ligne", conso: [{}] }, 59)).toBe(true);
  expect(reste({ type: "retour", mode: "especes" }, 58)).toBe(true);
  expect(reste({ type: "retour", mode: "especes" }, 61)).toBe(false);
});

it("of any type, stays what is recent or belongs to an open order, and what the server sends", () => {
  // The keys only name the variants for the reader. Their fields are those that the rules look at:
  // a means of payment, a nature, dates, series, and links to a closed order or to a product of
  // the open bales.
  const variantes = Object.values<object>({
    nu: {},
    carte: { mode: "carte", nature: "depot", conso: [{}], debut: ilYA(20), depart: ilYA(60) },
    credit: { mode: "avoir", nature: "avance", series: [{}], lignes: [{ series: ["1"] }] },
    clos: { commandeId: "commande:b", emporterId: "commande_client:b", produitId: "produit:robe" },
  });
  for (const type of Object.keys(OPERATIONS)) {
    expect(garde({ _id: `${type}:1`, type, creeLe: ilYA(29) } as never)).toBe(true);
    expect(garde({ _id: `${type}:1`, type, commandeId: "commande:a", creeLe: ilYA(900) } as never)).toBe(
      true,
    );
    // No result is stated here: `garde` only requires the device and the remote to agree. The six
    // ages fall one in each gap between the bounds, and the last beyond them.
    for (const champs of variantes)
      for (const jours of [31, 45, 55, 65, 75, 900])
        garde({ _id: `${type}:1`, type, ...champs, creeLe: ilYA(jours) } as never);
  }
});

/**
 * The types whose rules include this very one. `includes` compares by identity, so the rule must
 * be the object that the definitions use, not an equal copy.
 */
const typesGardes = (garde: Garde): readonly string[] =>
  Object.entries<{ garde: readonly Garde[] }>(OPERATIONS).flatMap(([type, { garde: siennes }]) =>
    siennes.includes(garde) ? type : [],
  );

it("first come the documents that stay whatever the window, then past visits and what the last Z report calls for", () => {
  const depart = selecteurEssentiels(MAINTENANT, ilYA(1)).$or;
  expect(depart).toContainEqual({ type: { $in: typesGardes(TOUJOURS) } });
  expect(depart).toContainEqual({ type: "commande_client", echeance: present });
  const ventes = { type: { $in: typesGardes(depuisZ) }, creeLe: { $gte: FENETRE.z } };
  // Both are missing from the first selection but present in the full one: they are put off, not
  // forgotten.
  for (const suite of [ventes, { type: "rdv", commandeId: present }]) {
    expect(depart).not.toContainEqual(suite);
    expect(selecteurReplication(FENETRE).$or).toContainEqual(suite);
  }
});

it("the last visit of each client and the last cleaning of each room stay, whatever their age", () => {
  const ticket = (jours: number, id: string) => ({
    _id: `ticket:${id}-${jours}`,
    creeLe: ilYA(jours),
    client: { id, nom: "" },
  });
  const menage = (jours: number, chambreId: string) => ({
    _id: `menage:${chambreId}-${jours}`,
    creeLe: ilYA(jours),
    chambreId,
  });
  const donnees = listesEssai({
    tickets: [ticket(90, "ngo"), ticket(200, "ngo"), ticket(300, "fotso")],
    menages: [menage(60, "101"), menage(61, "101"), menage(400, "102")],
  });
  // Unlike `FENETRE`, this window is drawn from the documents themselves, which is how it can name
  // the last one of each client and room.
  const fenetre = fenetreDesDonnees(donnees, MAINTENANT) as FenetreConservation;
  const restent = [...donnees.tickets, ...donnees.menages].filter((document) =>
    dansFenetre(document, fenetre),
  );
  // The visit of 200 days goes because the same client came again at 90, while one of 300 days
  // stays as the only one of its client. Likewise the cleaning of 61 days gives way to that of 60,
  // and that of 400 days stays for its room.
  expect(restent.map(({ _id }) => _id)).toEqual([
    "ticket:ngo-90",
    "ticket:fotso-300",
    "menage:101-60",
    "menage:102-400",
  ]);
});

it("whoever was received and never seen off keeps their booking and their bill, with all that was said of it", () => {
  // Created 95 days ago and due to end 80 days ago: age alone would let these documents go.
  const [creeLe, depart] = [ilYA(95), ilYA(80)];
  const sejour = (id: string) => ({ _id: `sejour:${id}`, creeLe, depart });
  const etape = (id: string, nom: "arrivee" | "depart") => ({
    _id: `sejour_etape:sejour:${id}:${nom}`,
    creeLe,
    depart,
    sejourId: `sejour:${id}`,
    etape: nom,
    commandeId: `commande:${id}`,
  });
  const evenement = (id: string, nom: "confirme" | "termine") => ({
    _id: `evenement_etape:evenement:${id}:${nom}`,
    creeLe,
    debut: creeLe,
    evenementId: `evenement:${id}`,
    etape: nom,
    commandeId: `commande:${id}`,
  });
  // These four bills are closed, so being open can't be what keeps any of them.
  const soldees = ["parti", "acquitte", "mariage", "gala"].map((id) => `commande:${id}` as const);
  const donnees = listesEssai({
    commandes: soldees.map((_id) => ({ _id, creeLe })),
    evenementEtapes: [
      evenement("mariage", "confirme"),
      evenement("gala", "confirme"),
      evenement("gala", "termine"),
    ],
    sejours: [sejour("present"), sejour("parti"), sejour("acquitte")],
    sejourModifs: [{ _id: "sejour_modif:1", creeLe, depart, sejourId: "sejour:present" }],
    sejourEtapes: [
      etape("present", "arrivee"),
      etape("parti", "arrivee"),
      etape("parti", "depart"),
      etape("acquitte", "arrivee"),
    ],
    clotures: soldees.map((commandeId) => ({ commandeId, creeLe: depart })),
    rdvs: ["assis", "fini"].map((id) => ({ _id: `rdv:${id}`, creeLe, debut: creeLe })),
    rdvEtapes: ["assis", "fini"].map((id) => ({
      _id: `rdv_etape:rdv:${id}:arrive`,
      creeLe,
      debut: creeLe,
      rdvId: `rdv:${id}`,
      etape: "arrive" as const,
      ...(id === "fini" && { commandeId: "commande:parti" }),
    })),
  });
  const fenetre = fenetreDesDonnees(donnees, MAINTENANT) as FenetreConservation;
  const { commandes, sejours, sejourModifs, sejourEtapes, rdvs, rdvEtapes } = donnees;
  const restent = [...commandes, ...sejours, ...sejourModifs, ...sejourEtapes, ...rdvs, ...rdvEtapes].filter(
    (document) => dansFenetre(document, fenetre),
  );
  // The stay "acquitte" has paid but has no departure, so it stays with its bill, whereas "parti"
  // has both and goes. The wedding was confirmed and never ended; the gala ended. Of the
  // appointments, "fini" goes because its arrival is tied to an order that is closed, and "assis"
  // has none.
  expect(restent.map(({ _id }) => _id)).toEqual([
    "commande:acquitte",
    "commande:mariage",
    "sejour:present",
    "sejour:acquitte",
    "sejour_modif:1",
    "sejour_etape:sejour:present:arrivee",
    "sejour_etape:sejour:acquitte:arrivee",
    "rdv:assis",
    "rdv_etape:rdv:assis:arrive",
  ]);
});

it("an article that a delivery note still waits for keeps what cancelled or refunded it", () => {
  const creeLe = ilYA(95);
  const vendues = ["fer", "sable", "ciment"].map((ligneId) => ({ ligneId, nom: ligneId, qte: 2 }));
  // Three articles were sold, two of each, and the note delivers only `vendues[2]`, the cement.
  // Iron and sand are still waited for.
  const donnees = listesEssai({
    livraisons: [
      { _id: "livraison:1", creeLe, commandeId: "commande:1", vendues, lignes: [{ ...vendues[2]!, qte: 2 }] },
    ],
    annulations: ["fer", "ciment"].map((ligneId) => ({ _id: `annulation:${ligneId}`, creeLe, ligneId })),
    retours: ["sable", "ciment"].map((ligneId) => ({
      _id: `retour:${ligneId}`,
      creeLe,
      lignes: [{ ligneId, nom: ligneId, qte: 2, prix: 100 }],
    })),
  });
  const fenetre = fenetreDesDonnees(donnees, MAINTENANT) as FenetreConservation;
  const restent = [...donnees.annulations, ...donnees.retours].filter((document) =>
    dansFenetre(document, fenetre),
  );
  // The cement was cancelled and refunded at the same age as the others, but it has been delivered
  // in full, so nothing needs those two documents any more.
  expect(restent.map(({ _id }) => _id)).toEqual(["annulation:fer", "retour:sable"]);
});
