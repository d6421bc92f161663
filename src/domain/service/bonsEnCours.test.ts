/*
 * Checks the tickets a station sees on its screen, from the lines in progress to the figures that
 * sum them up. One large set of lists serves the whole file, and two tests replace part of it to
 * change payments, merges or states. Tickets are compared mostly through short texts or hours, so
 * that an expected list shows at once which sends stay, in which order and in which state.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { type BonStation, bonsEnCours, resumeBons, tonAgeBon } from "./bonsEnCours";
import { debutsService } from "./lignesEnCours";
import { a, DEBUTS, etatEssai, ligneEssai } from "./preparationEssai";

/**
 * Cuts off the nine characters of "commande:", which leaves the number of the bill and the send
 * instant.
 */
const resumer = ({ cle, lignes }: BonStation) =>
  `${cle.slice(9)}: ${lignes.map(({ nom, statut }) => `${nom} ${statut}`).join(", ")}`;

/**
 * Each line stands for one case: too old, paid, served, cancelled alone or beside another dish,
 * part of a menu, sold at the counter, a delivery fee. The default sender is Awa while Éric serves
 * the first bill, which lets sender and waiter be told apart.
 */
const LISTES: Parameters<typeof listesEssai>[0] = {
  tables: [{ _id: "table:1", nom: "T1" }],
  utilisateurs: [
    { _id: "utilisateur:awa", nom: "Awa", role: "serveur", fonction: "Cheffe de rang" },
    { _id: "utilisateur:eric", nom: "Éric", role: "serveur" },
  ],
  emporters: [
    { _id: "emporter:1", mode: "emporter", numero: "001" },
    { _id: "emporter:2", mode: "comptoir", numero: "002" },
  ],
  commandes: [
    { _id: "commande:1", tableId: "table:1", serveurId: "utilisateur:eric" },
    { _id: "commande:2", tableId: "emporter:1", serveurId: "utilisateur:awa" },
    { _id: "commande:3", tableId: "emporter:2", serveurId: "utilisateur:awa" },
    { _id: "commande:4", tableId: "table:1", serveurId: "utilisateur:awa" },
  ],
  lignes: [
    ligneEssai("purgee", "12:00", { creeLe: "2025-03-01T12:00:00.000Z" }),
    ligneEssai("payeeHier", "07:00", { commandeId: "commande:5" }),
    ligneEssai("poulet", "12:00"),
    ligneEssai("biere", "12:00", { station: "bar" }),
    ligneEssai("soupe", "12:00"),
    ligneEssai("riz", "12:00"),
    ligneEssai("menu", "12:05", { formule: true }),
    ligneEssai("frites", "12:05", { parentId: "ligne:menu" }),
    ligneEssai("annule", "12:06"),
    ligneEssai("vente", "12:07", { tableId: "comptoir" }),
    ligneEssai("livraison", "12:08", { produitId: "frais:livraison" }),
    ligneEssai("emporte", "12:10", { commandeId: "commande:2", tableId: "emporter:1" }),
    ligneEssai("surplace", "12:12", { commandeId: "commande:3", tableId: "emporter:2" }),
    ligneEssai("oubliee", "12:15", { commandeId: "commande:4" }),
  ],
  etats: [
    etatEssai("poulet", "preparation", "12:04", "bea"),
    etatEssai("riz", "preparation", "12:03", "landry"),
    etatEssai("soupe", "servie", "12:09"),
    etatEssai("emporte", "prete", "12:30"),
    etatEssai("surplace", "prete", "12:25"),
    etatEssai("oubliee", "prete", "12:20"),
  ],
  annulations: [{ ligneId: "ligne:riz" }, { ligneId: "ligne:annule" }],
  // The first customer paid before the dish was made, the other one after having had it.
  clotures: [
    { commandeId: "commande:5", creeLe: a("07:50") },
    { commandeId: "commande:2", creeLe: a("12:11") },
    { commandeId: "commande:4", creeLe: a("13:00") },
  ],
};
const donnees = listesEssai(LISTES);

test("a station sees each send until it is served, with what was cancelled of it", () => {
  // Riz was cancelled but stays visible because poulet of the same send is still to be made;
  // "annule" was alone in its send, so its ticket is gone. Soupe has been served and disappears
  // from its ticket. "emporte" stays although its bill was paid at 12:11, since it became ready
  // only at 12:30.
  const bons = bonsEnCours(donnees, "cuisine", DEBUTS);
  expect(bons.map(resumer)).toEqual([
    `1|${a("12:00")}: poulet preparation, riz annulee`,
    `1|${a("12:05")}: frites envoyee`,
    `2|${a("12:10")}: emporte prete`,
    `3|${a("12:12")}: surplace prete`,
  ]);
  expect(bonsEnCours(donnees, "bar", DEBUTS).map(resumer)).toEqual([`1|${a("12:00")}: biere envoyee`]);

  const [premier, menu, emporte, surPlace] = bons;
  // The start comes from the earliest line begun, here riz at 12:03, even though riz was cancelled
  // afterwards; poulet was begun at 12:04.
  expect(premier).toMatchObject({
    table: "T1",
    emporter: false,
    serveur: "Awa",
    fonction: "Cheffe de rang",
    tableDe: "Éric",
    commenceLe: a("12:03"),
    commencePar: "utilisateur:landry",
  });
  expect(menu?.lignes[0]?.pour).toBe("menu");
  expect(emporte).toMatchObject({ table: "À emporter 001", emporter: true, preteLe: a("12:30") });
  // Awa both sent and serves this bill, so no second name is given.
  expect(emporte).not.toHaveProperty("tableDe");
  // An order taken at the counter has a takeaway record too, but its mode keeps it from being
  // shown as one to take away.
  expect(surPlace?.emporter).toBe(false);
});

test("what is ready is fetched though its guests pay a moment later, and given up ten minutes after it was ready", () => {
  const reglages = { historique: 30, finJournee: 6, fuseau: "Africa/Douala" };
  // Replaces the whole list of payments: this bill alone is closed, one minute after its dish was
  // ready at 12:20.
  const payee = listesEssai({ ...LISTES, clotures: [{ commandeId: "commande:4", creeLe: a("12:21") }] });
  const presente = (heure: string) =>
    bonsEnCours(payee, "cuisine", debutsService(reglages, Date.parse(a(heure)))).some(
      ({ lignes }) => lignes[0]?.nom === "oubliee",
    );
  // The limit runs from 12:20, when the dish was ready, not from the payment at 12:21: 12:30 is
  // still within the ten minutes, 12:31 is past them.
  expect(["12:22", "12:30", "12:31"].map(presente)).toEqual([true, true, false]);
});

test("the figures of a station tell what is new, begun and ready, and how long the oldest waits", () => {
  // Seen at 12:19, the oldest ticket still to be made was sent at 12:00, hence the 19 minutes.
  // Ready tickets go by when they became ready: the 12:12 send was ready at 12:25, before the
  // 12:10 send at 12:30, so it comes first.
  const resume = resumeBons(bonsEnCours(donnees, "cuisine", DEBUTS), a("12:19"));
  const cles = (bons: BonStation[]) => bons.map(({ creeLe }) => creeLe.slice(11, 16));
  expect({
    actifs: cles(resume.actifs),
    nouveaux: cles(resume.nouveaux),
    preparation: cles(resume.preparation),
    prets: cles(resume.prets),
    attente: resume.attenteMax,
  }).toEqual({
    actifs: ["12:00", "12:05"],
    nouveaux: ["12:05"],
    preparation: ["12:00"],
    prets: ["12:12", "12:10"],
    attente: 19,
  });
  // With no ticket the maximum must be 0, where an empty Math.max would give -Infinity.
  expect(resumeBons([], a("12:19")).attenteMax).toBe(0);
  // Both limits belong to the higher tone: 10 is already an alert and 20 already a danger.
  expect([0, 9, 10, 19, 20, 90].map(tonAgeBon)).toEqual([
    "normal",
    "normal",
    "alerte",
    "alerte",
    "danger",
    "danger",
  ]);
});

test("a merged bill goes by the name of its new table, and a line begun elsewhere counts at once", () => {
  // The spreads keep the shared lists unchanged, as the other tests read them too. The lines still
  // carry the first bill; only the merge leads from it to the second table.
  const reunies = listesEssai({
    ...LISTES,
    tables: [...(LISTES.tables ?? []), { _id: "table:2", nom: "T2" }],
    commandes: [...(LISTES.commandes ?? []), { _id: "commande:5", tableId: "table:2" }],
    fusions: [{ commandeId: "commande:1", dansCommandeId: "commande:5" }],
    etats: [...(LISTES.etats ?? []), etatEssai("frites", "preparation", "12:20")],
  });
  const [premier, menu] = bonsEnCours(reunies, "cuisine", DEBUTS);
  // Frites goes from sent to preparation through one added state, without any change to its line.
  expect([premier?.table, menu?.lignes[0]?.statut]).toEqual(["T2", "preparation"]);
});
