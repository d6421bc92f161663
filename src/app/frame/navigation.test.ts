/*
 * Tests the navigation, the counts beside its entries and the alerts of the bell together, since
 * each rests on the one before. Settings are put in place first, then links, counts or alerts are
 * computed from them and compared, often as whole ordered lists. The import of the test browser
 * stands first because modules are evaluated in the order of their imports, and it has to run
 * before those that follow.
 */
import "@/core/data/navigateurEssai";
import { afterEach, describe, expect, it } from "vitest";
import { AUCUN_ACCES, ecranAccueil } from "@/core/access/ecrans";
import { DROITS_REGLABLES } from "@/core/access/tables/groupesDroits";
import { MODULES } from "@/core/access/tables/modules";
import { lireDocument } from "@/core/data/lireDocument";
import { listesEssai } from "@/core/data/listesEssai";
import { POSTE_ESSAI } from "@/core/device/pageEssai";
import { enregistrerPoste, oublierPoste } from "@/core/device/poste";
import { reglerEssai } from "@/core/settings/reglagesEssai";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { debutsService } from "@/domain/service/lignesEnCours";
import { alertesCloche } from "./alertes";
import { compteursNavigation } from "./compteursNavigation";
import { jointServeur, libelleSynchro, liensNavigation } from "./routesNavigation";

// Called without settings after each test, so that the modules, rights and stations of one don't
// reach the next.
afterEach(() => reglerEssai());

/**
 * `as const` keeps the role a literal; a plain string would be too wide for a list of roles.
 */
const chicha = { id: "chicha", nom: "Chicha", icone: "chicha", roles: ["barman" as const] };
const grill = { id: "grill", nom: "Grill", icone: "grill", roles: ["cuisinier" as const] };

/**
 * Each adjustable right refused: a base on which a test grants one right and sees what that right
 * alone opens.
 */
const AUCUN_DROIT = Object.fromEntries(DROITS_REGLABLES.map((droit) => [droit, "non" as const]));

/**
 * Reads the settings at each call, so `reglerEssai` has to come before it in a test.
 */
const liens = (role: string, stationsMembre?: string[]) =>
  liensNavigation({ role, stationsMembre }, reglagesEtablissement());
const chemins = (role: string, stationsMembre?: string[]) =>
  liens(role, stationsMembre).map(({ vers }) => vers);

describe("the navigation", () => {
  // `postes` here are the stations given to one member, not those of the venue. Where it is
  // absent, the role alone decides.
  it.each([
    {
      cas: "a waiter, who has no stock screen, sees what is available",
      role: "serveur",
      attendus: ["/salle", "/disponibilites"],
    },
    {
      cas: "a barman finds the added station after the bar",
      role: "barman",
      attendus: ["/station/bar", "/station/chicha", "/stock", "/achats", "/demandes"],
    },
    {
      cas: "a barman with a station of his own sees that one alone",
      role: "barman",
      postes: ["chicha"],
      attendus: ["/station/chicha", "/stock", "/achats", "/demandes"],
    },
    {
      cas: "a cook finds the added station after the kitchen",
      role: "cuisinier",
      attendus: ["/station/cuisine", "/station/grill", "/stock", "/achats", "/demandes"],
    },
  ])("$cas", ({ role, postes: stations, attendus }) => {
    // No added station takes the place of the bar.
    reglerEssai({ modules: ["restauration"], postes: [{ ...chicha, id: "bar" }, chicha, grill] });
    // Compares the whole list in order, so an entry too many fails as well. The added station that
    // took the id "bar" must not give a second "/station/bar", and a barman must not see the
    // grill, whose roles name only the cook.
    expect(chemins(role, stations)).toEqual(attendus);
  });

  it("leads whoever holds one right alone to the first of the screens that it opens", () => {
    // Goes through each adjustable right in turn and keeps the home screen it leads to, so a right
    // added to the list is covered without touching the test.
    const accueils = DROITS_REGLABLES.map((seul) => {
      const droits = { caissier: { ...AUCUN_DROIT, [seul]: "oui" as const } };
      // With all the modules on, a screen can only be missing for want of the right.
      reglerEssai({ modules: MODULES.map(({ id }) => id), droits, postes: [grill] });
      const accueil = ecranAccueil("caissier");
      // The home screen has to be one that the navigation also shows: otherwise the person would
      // land on a page with no entry for it.
      expect([AUCUN_ACCES, ...chemins("caissier")]).toContain(accueil);
      // Both ways: no access exactly when the navigation is empty. The second argument names the
      // right in the failure message.
      expect(accueil === AUCUN_ACCES, seul).toBe(!chemins("caissier").length);
      return [seul, accueil];
    });
    // Only these four are pinned to a screen; the loop above holds the general rule for the
    // others.
    expect(Object.fromEntries(accueils)).toMatchObject({
      "achats.demander": "/demandes",
      "stock.commande": "/demandes",
      "clients.gerer": "/reservations",
      "ligne.annuler": AUCUN_ACCES,
    });
    // Without one adjustable right, a barman still reaches the added station, whose `roles` name
    // theirs.
    reglerEssai({ modules: ["restauration"], droits: { barman: AUCUN_DROIT }, postes: [chicha] });
    expect(ecranAccueil("barman")).toBe("/station/chicha");
  });

  it("has an icon for every station, whatever the settings call it", () => {
    // "constructor" is a name that every plain object inherits, so looking it up in a table of
    // icons may find something that is no icon.
    const recu = {
      _id: "parametres:etablissement" as const,
      type: "parametres" as const,
      creeLe: "2025-03-10T19:00:00.000Z",
      modules: ["restauration"],
      postes: [{ ...chicha, icone: "constructor" }],
    };
    lireDocument(recu);
    reglerEssai(recu);
    expect(liens("gerant").filter(({ icone }) => !icone)).toEqual([]);
    // Without this, the check above would also pass if the station had disappeared from the
    // navigation.
    expect(chemins("gerant")).toContain("/station/chicha");
  });

  it("shows quotes where goods are sold, and to those in charge everywhere", () => {
    // The same two roles are compared under two sectors: the cashier gains quotes with the change
    // to a shop, while the manager already has them in a restaurant.
    reglerEssai({ modules: ["restauration"], secteur: "restauration" });
    expect(chemins("caissier")).not.toContain("/devis");
    expect(chemins("gerant")).toContain("/devis");
    reglerEssai({ modules: ["epicerie"], secteur: "commerce" });
    expect(chemins("caissier")).toEqual(expect.arrayContaining(["/devis", "/vente"]));
    expect(chemins("proprietaire").some((vers) => vers.startsWith("/station/"))).toBe(false);
  });

  it("shows the entrance of leisure venues alone, and follows the owner's choice of rights", () => {
    const modules = ["restauration"];
    reglerEssai({ modules, secteur: "restauration" });
    expect(chemins("proprietaire")).not.toContain("/entree");
    // Only the waiter's right to take orders is refused, with the same module on, so the loss of
    // "/salle" comes from that choice.
    reglerEssai({ modules, secteur: "loisirs", droits: { serveur: { "commande.prendre": "non" } } });
    expect(chemins("proprietaire")).toContain("/entree");
    expect(chemins("serveur")).not.toContain("/salle");
  });
});

describe("the counts", () => {
  // Two moments twenty minutes apart, for one order: lines that share the order and the moment
  // make one send, so T1 and T2 are two sends.
  const T1 = "2025-03-10T19:00:00.000Z";
  const T2 = "2025-03-10T19:20:00.000Z";
  const ligne = (_id: string, station: string, champs: object = {}) => ({
    _id,
    commandeId: "c1",
    tableId: "t1",
    creeLe: T1,
    station,
    ...champs,
  });
  // One line for each reason to count or not: too old, waiting, sent later, a set menu's own line,
  // sold at the counter, a delivery fee, an order already closed. All but the last belong to order
  // c1.
  const lignes = [
    ligne("ancienne", "bar", { creeLe: "2025-02-01T19:00:00.000Z" }),
    ligne("biere", "bar"),
    ligne("vin", "bar"),
    ligne("jus", "bar", { creeLe: T2 }),
    ligne("menu", "cuisine", { formule: true }),
    ligne("poisson", "cuisine"),
    ligne("comptoir", "bar", { tableId: "comptoir" }),
    ligne("frais", "bar", { produitId: "frais:livraison" }),
    ligne("close", "cuisine", { commandeId: "c2" }),
  ];
  const etat = (ligneId: string, statut: "prete" | "servie" | "preparation") => ({ ligneId, statut });

  it("count sends rather than lines, leave out what lost its states, and follow each new fact", () => {
    // Only the length of the history varies. The oldest line dates from 1 February, 37 days before
    // this 10 March, so a history of 30 leaves it out.
    const debuts = (historique: number) =>
      debutsService(
        { historique, finJournee: 6, fuseau: "Africa/Douala" },
        Date.parse("2025-03-10T20:00:00.000Z"),
      );
    const avant = listesEssai({
      lignes,
      etats: [etat("biere", "preparation"), etat("close", "prete")],
      clotures: [{ commandeId: "c2" }],
      demandesAchat: [{ _id: "d1" }, { _id: "d2" }],
      decisionsDemandesAchat: [{ demandeId: "d1" }],
    });
    // At the bar, the beer and the wine left together at T1 and the juice at T2: three lines, two
    // sends. The kitchen has the fish alone. The ready line of c2 doesn't count in the room
    // because its order is closed. Of two purchase requests, one has its decision, which leaves 1.
    expect(compteursNavigation(avant, debuts(30))).toEqual({
      "/station/bar": 2,
      "/station/cuisine": 1,
      "/salle": 0,
      "/stock": 0,
      "/demandes": 1,
    });

    const {
      lignes: ajoutees,
      etats,
      annulations,
    } = listesEssai({
      lignes: [ligne("dessert", "cuisine", { creeLe: T2 })],
      etats: [etat("poisson", "prete"), etat("biere", "servie"), etat("vin", "servie")],
      annulations: [{ ligneId: "jus" }],
    });
    // The new facts follow the old ones in new arrays, which is how lists grow. The counts
    // remember earlier results, so this checks that they take up the additions and don't answer
    // from memory.
    const apres = {
      ...avant,
      lignes: [...avant.lignes, ...ajoutees],
      etats: [...avant.etats, ...etats],
      annulations,
    };
    // The fish has moved from the kitchen to the ready items, and the dessert sent at T2 takes its
    // place: one each. Had the set menu's own line counted, the kitchen would show 2.
    expect(compteursNavigation(apres, debuts(30))).toMatchObject({ "/station/cuisine": 1, "/salle": 1 });
    // Beer and wine are served and the juice is cancelled. The counter sale and the fee still have
    // no state, so the missing key also proves that they never counted. A station with nothing
    // waiting has no key at all, not a zero.
    expect(compteursNavigation(apres, debuts(30))).not.toHaveProperty("/station/bar");
    // Keeping everything brings the old line back, and with it the one send that nobody served.
    expect(compteursNavigation(apres, debuts(0))).toMatchObject({ "/station/bar": 1 });
  });
});

describe("the alerts", () => {
  // Key and tone are enough to check presence, order and gravity at once.
  const cles = (alertes: ReturnType<typeof alertesCloche>) => alertes.map(({ cle, ton }) => `${cle} ${ton}`);

  it("come in their order, each for those it concerns", () => {
    reglerEssai({ modules: ["restauration"], postes: [chicha] });
    // The counts are written by hand, so this test rests on the rules of the bell alone and not on
    // how the counts are made.
    const sources = {
      replication: { sync: "hors-ligne", relais: null },
      compteurs: { "/salle": 3, "/stock": 1, "/station/bar": 2, "/station/cuisine": 1, "/station/chicha": 4 },
      salle: {
        prets: [{ table: "4" }, { table: "4" }, { table: "7" }],
        demandes: [{ table: "2" }],
        appels: [{ table: "9" }],
      },
      bons: { manques: [{ table: "4" }, { table: "7" }], imprimer: () => {} },
      offre: { version: "0.2.0", prete: true, action: () => {} },
      avis: { titre: "Serveur local", detail: "À relancer" },
    } as const;
    const duGerant = alertesCloche({ ...sources, role: "gerant", liens: liens("gerant") });
    // The manager sees every source given here. The added station goes by its path, as it has no
    // short key.
    expect(cles(duGerant)).toEqual([
      "bons danger",
      "sync alerte",
      "prets succes",
      "stock alerte",
      "qr info",
      "appels alerte",
      "pretes succes",
      "bar info",
      "cuisine info",
      "/station/chicha info",
      "version laiton",
      "serveur-local alerte",
    ]);
    expect(duGerant[0]).toMatchObject({ titre: "2 fiches de préparation à imprimer", detail: "4, 7" });
    // Three orders for two tables: the title counts the orders, the detail names table 4 once.
    expect(duGerant[2]).toMatchObject({ titre: "3 commandes prêtes pour vous", detail: "4, 7" });
    expect(duGerant[9]).toMatchObject({ titre: "4 bons en attente : Chicha", vers: "/station/chicha" });

    // The same counts, without the room. Its 3 ready items and the kitchen's slip are still in
    // `compteurs`, but the barman has no link to either, so neither entry comes out.
    const duBarman = alertesCloche({ ...sources, salle: undefined, role: "barman", liens: liens("barman") });
    expect(cles(duBarman)).toEqual([
      "bons danger",
      "sync alerte",
      "stock alerte",
      "bar info",
      "/station/chicha info",
      "version laiton",
      "serveur-local alerte",
    ]);
  });

  it("tell a local server without Internet from one that reaches the platform", () => {
    // Both cases have the same `sync` value; only the relay's link to the platform differs, so the
    // checks below depend on that alone.
    const relais = (liaison: "connecte" | "hors-ligne") =>
      ({ sync: "relais", relais: { appaire: true, plateforme: { liaison } } }) as const;
    expect(libelleSynchro(relais("hors-ligne")).texte).toBe("Relais · sans Internet");
    expect(jointServeur(relais("hors-ligne"))).toBe(false);
    expect(jointServeur(relais("connecte"))).toBe(true);
    const alertes = (replication: ReturnType<typeof relais>) =>
      cles(alertesCloche({ role: "gerant", liens: [], compteurs: {}, replication }));
    // With no links and no counts, replication is the one source left, and the list shows its
    // entry by itself.
    expect(alertes(relais("hors-ligne"))).toEqual(["sync info"]);
    expect(alertes(relais("connecte"))).toEqual([]);
    expect(libelleSynchro(relais("connecte")).texte).toBe("Relais local");
    expect(libelleSynchro({ ...relais("connecte"), enRetard: true }).texte).toBe("Synchronisation…");
    // Also incomplete, which alone would give an "info" entry: being away from the Wi-Fi has to
    // win.
    const isole = { sync: "isole", relais: null, incomplet: true } as const;
    expect(libelleSynchro(isole).texte).toBe("Loin du Wi-Fi");
    expect(cles(alertesCloche({ role: "serveur", liens: [], compteurs: {}, replication: isole }))).toEqual([
      "sync alerte",
    ]);
  });

  it("say that a paired device is still looking for its server, not that it has none", () => {
    // The replication state stays the same in both checks; only the registered device changes the
    // label.
    const debut = { sync: "local", relais: null } as const;
    expect(libelleSynchro(debut).texte).toBe("Mode local");
    enregistrerPoste(POSTE_ESSAI);
    expect(libelleSynchro(debut).texte).toBe("Connexion…");
    // The hook after each test resets the settings, not the registered device, so it is removed
    // here.
    oublierPoste();
  });
});
