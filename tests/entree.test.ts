/*
 * Drives the ways into the application in browser pages, against a server opened afresh for each
 * test: pairing, the code pad, locks and idle time, the time clock, access addresses and the
 * demonstration. `terrain` is the one shared variable; it holds the server and hands out the
 * devices, paired or not. Many tests change the server directly while a page is open, then wait
 * for that page to follow. Time has two sources, the page's clock and the server's offset, and a
 * test that moves one may have to move the other. The small helpers below cover the gestures that
 * come back: finding a profile, typing a code, waiting for the home screen.
 */
import type { BrowserContextOptions, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { EQUIPE } from "../server/exemple";
import { hacherPin } from "../server/plateforme";
import { verifierThemes } from "./outils/accessibilite";
import { TELEPHONE } from "./outils/page";
import { codeDe, lireCode, seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

const SEL = "0a1b2c3d";
/**
 * Builds a member as the server stores one: the code itself is not kept, only its hash, with the
 * salt beside it. Both must come from the same `SEL`, or the right code would be refused.
 */
const membre = (id: string, nom: string, role: string, pin: string) => ({
  _id: `utilisateur:${id}`,
  type: "utilisateur",
  nom,
  role,
  sel: SEL,
  pinHash: hacherPin(pin, SEL),
  actif: true,
  creeLe: "2025-01-01T00:00:00.000Z",
});

/**
 * Replaced before each test, so members added or devices revoked in one are unknown to the next.
 */
let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  const { plateforme } = terrain.serveur;
  // Rose is a manager with four digits only, which is what makes the application ask her for a
  // longer code. The tests on that choice depend on both facts.
  plateforme.catalogue(terrain.etablissement.id).ecrire([membre("rose", "Rose Nkolo", "gerant", "2580")]);
  // A second establishment with a single member of its own, for the access addresses: Paul's
  // profile on the screen proves that the device has changed over.
  plateforme.creerEtablissement({ adresse: "bar-central", code: "204060" }, [
    { _id: "parametres:etablissement", type: "parametres", nom: "Bar Central", ville: "Kribi" },
    membre("paul", "Paul Ekani", "caissier", "1470"),
  ]);
});
// If the very first opening fails there is nothing to close, and the `?.` leaves that failure as
// the one reported.
afterEach(() => terrain?.fermer());

/**
 * A name given as text matches any part of the button's name, so whatever else the button says
 * doesn't matter.
 */
const profil = (page: Page, nom: string) => page.getByRole("button", { name: nom });
/**
 * The account button stands for a successful sign-in throughout these tests.
 */
const accueil = (page: Page) => page.getByRole("button", { name: "Mon compte" }).waitFor();
/**
 * The keys go to the page and not to a chosen field: whatever has the focus must take them,
 * without a click first.
 */
const taper = async (page: Page, code: string) => {
  await page.keyboard.type(code);
  await page.keyboard.press("Enter");
};

/**
 * Returns once the profiles are there, so a caller can click at once. Tests that install a clock
 * or a script don't use it, as that has to happen before the page loads.
 */
async function ouvrir(options?: BrowserContextOptions): Promise<Page> {
  const page = await terrain.appareilAppaire("Caisse", options);
  await page.goto("/");
  await profil(page, "Awa Mbarga").waitFor();
  return page;
}

test("a device is paired with its code, which can be corrected in its middle", async () => {
  const page = await terrain.appareil();
  // The code has a dash in its middle. Were it ABCD-EFGH, the address would carry "abcdefg" and
  // the field would have to show "ABCD-EFG": capitals and dash restored, one character short,
  // hence the disabled button.
  const code = terrain.serveur.plateforme.creerCode(terrain.etablissement.id, "Comptoir");
  await page.goto(`/?code=${code.replace("-", "").toLowerCase().slice(0, 7)}`);
  const champ = page.getByLabel("Code d'appairage");
  expect(await champ.inputValue()).toBe(code.slice(0, 8));
  const bouton = page.getByRole("button", { name: "Associer ce poste" });
  expect(await bouton.isDisabled()).toBe(true);

  // A last character that is surely wrong: Z, or Y when the right one is Z.
  const faux = code[8] === "Z" ? "Y" : "Z";
  await taper(page, faux);
  await page.getByText("Code d'appairage inconnu ou déjà utilisé.").waitFor();
  // With ABCD-EFGZ in the field, the keys remove Z, step back over G and F, then remove E. Typing
  // E again must put it back in the same place: a caret that jumped to the end when the field is
  // reformatted would give another code.
  for (const touche of ["Backspace", "ArrowLeft", "ArrowLeft", "Backspace"])
    await page.keyboard.press(touche);
  await page.keyboard.type(code.charAt(5).toLowerCase());
  await page.keyboard.press("End");
  // Editing the field is enough to take the error away, before anything is sent again.
  expect(await page.getByRole("alert").count()).toBe(0);
  await taper(page, code.charAt(8));
  await page.getByRole("heading", { name: "Poste associé" }).waitFor();
  await page.getByText("« Comptoir » · Le Palmier").waitFor();
  await page.getByText("Qui prend le service ?").waitFor();
  // The code has left the address, so a reload doesn't submit it a second time.
  expect(new URL(page.url()).search).toBe("");
});

// Three steps: a half-filled form leaves a draft on the device, the server revokes the device, and
// what is kept is searched for traces. The customer is never saved, so the name can only come from
// the draft.
test("a stolen device that works through the local server soon holds nothing of the establishment", async () => {
  await terrain.serveur.demarrerServeurLocal(terrain.etablissement.id);
  const page = await terrain.entrer("awa");
  await page.getByText("Relais local").waitFor();
  await page.goto("/#/clients");
  await page.getByRole("button", { name: "Nouveau client" }).first().click();
  await page.getByRole("dialog").getByLabel("Nom", { exact: true }).fill("Madame Ngo Bassa");
  /** Whatever the page can find again after a restart. */
  const garde = () =>
    page.evaluate(async () => {
      // Gathers three places into one text: the local storage, the values of the shared database,
      // and the names of the databases, since the existence of one already tells something.
      const bases = await indexedDB.databases();
      const valeurs = await new Promise<string>((lues) => {
        const demande = indexedDB.open("mavek_commun");
        demande.onsuccess = () => {
          const textes = demande.result.transaction("valeurs").objectStore("valeurs").getAll();
          textes.onsuccess = () => lues(textes.result.join());
        };
      });
      return `${JSON.stringify(localStorage)} ${valeurs} ${bases.map(({ name }) => name)}`;
    });
  // Shows first that the search does find the name. Without this, its absence further down would
  // prove nothing.
  await expect.poll(garde).toContain("Ngo Bassa");
  const [poste] = terrain.serveur.plateforme.etat.postes;
  terrain.serveur.revoquerPoste(poste!.id);
  // The page learns of the revocation in its own time, through the relay, hence the long wait.
  await page.getByText("ont été effacées de cet appareil").waitFor({ timeout: 40_000 });
  const secrets = /Ngo Bassa|_operations|_catalogue/;
  await expect.poll(garde).not.toMatch(secrets);
  // The form that closes keeps nothing either.
  await page.waitForTimeout(1_000);
  // Read once and not polled: a poll would pass at the first good answer, while this one comes
  // after the pause and would catch a late write.
  expect(await garde()).not.toMatch(secrets);
});

test("a member's new role counts at once, and who has left is signed out", async () => {
  const catalogue = terrain.serveur.plateforme.catalogue(terrain.etablissement.id);
  const lea = membre("lea", "Léa Abena", "serveur", "2580");
  // The later spreads win: the starting member, then what the server holds, then the change. The
  // last call therefore keeps the role "barman" while it sets `actif` to false. On the first call
  // nothing is stored yet, and spreading undefined adds nothing.
  const changer = (champs: object) => catalogue.ecrire([{ ...lea, ...catalogue.lire(lea._id), ...champs }]);
  changer({});
  const page = await ouvrir();
  await profil(page, "Léa Abena").click();
  await taper(page, "2580");
  await page.waitForURL("**/#/salle");
  changer({ role: "barman" });
  // The open session moves by itself to the new role's screen, without another sign-in.
  await page.waitForURL("**/#/station/bar");
  changer({ actif: false });
  await page.getByText("Qui prend le service ?").waitFor();
  expect(await profil(page, "Léa Abena").count()).toBe(0);
});

test("wrong codes of a manager lock every manager's profile for two minutes, reloads included", async () => {
  const page = await terrain.appareilAppaire();
  // Installed before the page loads, so that its timers and dates obey the test from the start.
  await page.clock.install();
  await page.goto("/");
  await profil(page, "Mireille Ngo").click();
  // An article read in front of the pad is no code.
  await taper(page, "00");
  await lireCode(page, "6001234567890");
  // Neither the two zeros nor the article's digits are left on the pad, so the first wrong code
  // below is typed on an empty one.
  await page.getByRole("img", { name: "0 chiffre saisi" }).waitFor();
  // Six wrong codes on one manager, then five on another. The lock that follows hits a third who
  // made no mistake, which shows that the count belongs to the managers together and not to a
  // profile.
  for (let n = 0; n < 6; n++) {
    await taper(page, "0000");
    await page.getByText("Code incorrect. Réessayez.").waitFor();
  }
  await page.getByRole("button", { name: "Changer d'utilisateur" }).click();
  await profil(page, "Joël Etoundi").click();
  for (let n = 0; n < 5; n++) {
    await taper(page, "0000");
    await page.getByText("Code incorrect. Réessayez.").waitFor();
  }
  // The lock has to be kept outside the page's memory, or a reload would be enough to start again.
  await page.reload();
  await profil(page, "Awa Mbarga").click();
  const [awa] = EQUIPE;
  // The right code, refused all the same: the lock comes before the check.
  await taper(page, awa!.pin);
  await page.getByText("Trop de codes incorrects : réessayez dans 2 min.").waitFor();

  // The server's clock goes along: its next answer would take the device back.
  terrain.serveur.definirDecalage(121_000);
  // The same 121 seconds as the server's offset, one more than the two minutes of the lock.
  await page.clock.fastForward("02:01");
  await taper(page, awa!.pin);
  await accueil(page);
  terrain.serveur.definirDecalage(0);
});

test("the answer to a code is about the profile it was typed for", async () => {
  const page = await terrain.appareilAppaire();
  await page.addInitScript(() => {
    // Holds back the browser's key derivation until the test sends the event "repondre", which
    // leaves time to act while a code is being checked. The native method is called with its own
    // `this`, without which the browser refuses it.
    const deriver = SubtleCrypto.prototype.deriveBits;
    const permis = new Promise((suite) => window.addEventListener("repondre", suite));
    SubtleCrypto.prototype.deriveBits = async function (...valeurs) {
      await permis;
      return deriver.apply(this, valeurs);
    };
  });
  await page.goto("/");
  await profil(page, "Idriss Bello").click();
  await taper(page, codeDe("idriss"));
  // While the answer is pending the user can't be changed, so it can't land on somebody else's
  // profile.
  await expect
    .poll(() => page.getByRole("button", { name: "Changer d'utilisateur" }).isDisabled())
    .toBe(true);
  // A second Enter during the check must have no effect on the sign-in.
  await page.keyboard.press("Enter");
  await page.evaluate(() => window.dispatchEvent(new Event("repondre")));
  await accueil(page);
  await page.getByRole("button", { name: "Mon compte" }).click();
  await page.getByText("Serveur · Le Palmier").waitFor();
});

// The key pressed in the middle starts the count again: 4:50 and 4:50 make 9:40 since the sign-in,
// but only 4:50 without a gesture, so the session holds. Fifteen seconds more make 5:05, and it
// ends.
test("a session ends after five idle minutes, and only then", async () => {
  const page = await terrain.appareilAppaire();
  await page.clock.install();
  await page.goto("/");
  await seConnecter(page, "idriss");
  await page.clock.fastForward("04:50");
  await page.keyboard.press("Shift");
  await page.clock.fastForward("04:50");
  expect(await page.getByRole("button", { name: "Mon compte" }).count()).toBe(1);
  await page.clock.fastForward("00:15");
  await page.getByText("Qui prend le service ?").waitFor();

  // A manager who leaves before choosing their new code doesn't leave the choice to the next person.
  await profil(page, "Rose Nkolo").click();
  await taper(page, "2580");
  await page.getByRole("heading", { name: "Choisissez un code à 6 chiffres" }).waitFor();
  // This screen gives up much sooner than a session: 65 seconds are enough.
  await page.clock.fastForward("01:05");
  await page.getByText("Qui prend le service ?").waitFor();
});

test("a manager with a short code chooses a longer one, or goes on without the network", async () => {
  const page = await ouvrir();
  const entrer = async () => {
    await profil(page, "Rose Nkolo").click();
    await taper(page, "2580");
    await page.getByRole("heading", { name: "Choisissez un code à 6 chiffres" }).waitFor();
  };
  // A locator looks for its button at each use, so it can be defined before the button exists. Its
  // apostrophe is the typographic one, as on the screen.
  const plusTard = page.getByRole("button", { name: "Continuer avec l’ancien code (sans réseau)" });
  await entrer();
  await taper(page, "2580");
  await page.getByText("Le code doit contenir 6 chiffres.").waitFor();
  await page.keyboard.press("Backspace");
  await page.getByRole("button", { name: "Changer d'utilisateur" }).click();

  await entrer();
  // A run of digits, even downwards, is refused before any confirmation is asked.
  await taper(page, "654321");
  await page.getByText("Code trop simple (suite ou chiffres répétés) : choisissez-en un autre.").waitFor();
  await taper(page, "258036");
  await page.getByRole("heading", { name: "Retapez le nouveau code" }).waitFor();
  // The last two digits are swapped, the kind of slip the second entry is there to catch.
  await taper(page, "258063");
  await page.getByText("Les deux codes ne sont pas identiques.").waitFor();
  // Going on with the old code is offered only after the server could not be reached, not as a way
  // round the choice.
  expect(await plusTard.count()).toBe(0);
  await page.route("**/v1/sessions", (route) => route.abort());
  // Typed once: after the mismatch, the first entry is still held and only its confirmation is
  // missing.
  await taper(page, "258036");
  await page.getByText("Serveur injoignable. Vérifiez la connexion Internet du poste.").waitFor();
  await plusTard.click();
  await accueil(page);

  await page.unroute("**/v1/sessions");
  await page.getByRole("button", { name: "Verrouiller la session" }).click();
  // The old code still opens the profile and the choice comes back, since nothing was recorded
  // while the network was cut.
  await entrer();
  // The server takes the code, and its answer gets lost.
  await page.route("**/pin", async (route) => {
    // The request does reach the server, then the page is told that it failed. From here on, the
    // server knows the new code and the page doesn't know that it does.
    await route.fetch();
    await route.abort();
  });
  await taper(page, "258036");
  await taper(page, "258036");
  await plusTard.waitFor();
  await page.unroute("**/pin");
  // The digits are still there, so Enter alone sends them again. The server already has this code,
  // and the repeat must end as a success and not as an error.
  await page.keyboard.press("Enter");
  await page.getByText("Nouveau code enregistré").waitFor();
  await accueil(page);
  await page.getByRole("button", { name: "Verrouiller la session" }).click();
  await profil(page, "Rose Nkolo").click();
  // Signs in with the new code and goes straight home, as six digits raise no further question.
  await taper(page, "258036");
  await accueil(page);
});

test("the time clock notes arrivals and departures without a session, and asks when it can't tell", async () => {
  const { serveur, etablissement } = terrain;
  const { plateforme } = serveur;
  const operations = plateforme.operations(etablissement.id);
  // Devices follow the server's clock: it is 3 in the morning in Douala.
  const minuit = Math.ceil(Date.now() / 86_400_000) * 86_400_000;
  // The next midnight in UTC plus two hours is three o'clock in Douala, one hour ahead. At 10:00
  // UTC, midnight is 14 hours away and the offset is 16 hours. The night matters: an arrival from
  // the day before can still be awaiting its departure.
  serveur.definirDecalage(minuit + 2 * 3_600_000 - Date.now());
  const employe = (id: string, sortie?: object) => ({
    _id: `employe:${id}`,
    type: "employe",
    nom: id,
    utilisateurId: `utilisateur:${id}`,
    contrat: { type: "cdi", debut: "2024-01-01" },
    salaire: { montant: 90_000, periode: "mois" },
    sortie,
    creeLe: new Date().toISOString(),
  });
  // Carine's arrival is set 13 hours back by the server's clock, so at two in the afternoon of the
  // day before in Douala, and has no departure. Mireille's contract has ended.
  operations.ecrire([
    employe("idriss"),
    employe("carine"),
    employe("mireille", { date: "2024-06-30" }),
    {
      _id: "pointage:hier",
      type: "pointage",
      employeId: "employe:carine",
      sens: "arrivee",
      par: "responsable",
      creeLe: new Date(plateforme.maintenant() - 13 * 3_600_000).toISOString(),
    },
  ]);
  const page = await ouvrir();
  const pointer = async (nom: string) => {
    await page.getByRole("button", { name: "Pointer mon arrivée ou mon départ" }).click();
    await page.getByRole("heading", { name: "Pointage" }).waitFor();
    // Two names for three employees: the one who has left isn't offered.
    expect(await page.getByRole("main").getByRole("listitem").allInnerTexts()).toHaveLength(2);
    await profil(page, nom).click();
    await taper(page, EQUIPE.find((un) => un.nom === nom)!.pin);
  };
  await pointer("Idriss Bello");
  await page.getByRole("status").getByText("Bonne journée, Idriss !").waitFor();
  await page.getByRole("button", { name: "Terminé" }).click();
  // The same person again, moments later: a departure or a mistake, so the application asks. The
  // first time there was nothing to ask.
  await pointer("Idriss Bello");
  await page.getByRole("heading", { name: "Vous arrivez ou vous partez, Idriss ?" }).waitFor();
  await page.getByRole("button", { name: "Je pars" }).click();
  await page.getByText("Bonne soirée, Idriss !").waitFor();
  await page.getByText("Qui prend le service ?").waitFor();

  // Her open arrival is the manager's, from the day before: a forgotten departure or a long night,
  // which again only she can tell.
  await pointer("Carine Fotso");
  await page.getByRole("heading", { name: "Vous arrivez ou vous partez, Carine ?" }).waitFor();
  await page.getByRole("button", { name: "Je pars" }).click();
  await page.getByText("Bonne soirée, Carine !").waitFor();
  // Keeps the entries made with a code, which leaves out the manager's one, and sorts them so that
  // the order of arrival at the server doesn't count. An empty array in `flatMap` drops the entry.
  const notes = () =>
    operations
      .documents<{ _id: string; employeId: string; sens: string; par?: string }>("pointage")
      .flatMap(({ employeId, sens, par }) => (par === "code" ? `${employeId} ${sens}` : []))
      .sort();
  await expect
    .poll(notes)
    .toEqual(["employe:carine depart", "employe:idriss arrivee", "employe:idriss depart"]);
  serveur.definirDecalage(0);
});

test("an access address takes the device to another establishment and signs the member in", async () => {
  const page = await ouvrir();
  // A code one digit short is not submitted. What is typed then takes its place: "1a1b1111" leaves
  // six ones, without the letters and without any of 20406.
  await page.goto("/bar-central?code=20406");
  const code = page.getByRole("textbox", { name: "Code de l’établissement" });
  await code.waitFor();
  await page.keyboard.type("1a1b1111");
  expect(await code.inputValue()).toBe("111111");
  await page.keyboard.press("Enter");
  await page.getByText("Code incorrect.").waitFor();

  // The full code is accepted on arrival. The device already belongs elsewhere, so the page first
  // says what will be removed.
  await page.goto("/bar-central?code=204060");
  await page
    .getByText(
      "Cet appareil est relié à Le Palmier. En continuant, il passera à Bar Central et les données de Le Palmier en seront retirées.",
    )
    .waitFor();
  expect(new URL(page.url()).search).toBe("");
  await profil(page, "Paul Ekani").click();
  await taper(page, "0000");
  await page.getByText("Code incorrect.").waitFor();
  await taper(page, "1470");
  await page.getByRole("heading", { name: "Bienvenue, Paul" }).waitFor();
  await accueil(page);
  // The names of the first establishment's databases contain its id; none may remain once Paul is
  // in.
  const bases = await page.evaluate(async () => (await indexedDB.databases()).map(({ name }) => name));
  expect(bases.filter((nom) => nom?.includes(terrain.etablissement.id))).toEqual([]);

  // The same address a second time changes nothing: the device is already linked, and it only
  // leads on to the profiles.
  await page.goto("/bar-central?code=204060");
  await page.getByRole("heading", { name: "Cet appareil est déjà relié à Bar Central" }).waitFor();
  await page.getByRole("button", { name: "Continuer" }).click();
  await profil(page, "Paul Ekani").waitFor();
  expect(new URL(page.url()).pathname).toBe("/");
});

test("a demonstration is chosen, left for another, begun again, and gives way to a pairing", async () => {
  const page = await terrain.appareil();
  const secteurs = () => page.getByRole("list", { name: "Secteur de la démonstration" });
  const ouvrirChoix = async () => {
    await page.getByRole("button", { name: "Changer de secteur" }).click();
    return page.getByRole("dialog", { name: "Démonstration" });
  };
  // Counts the entries in PouchDB's store of written revisions, so an edit counts as much as a new
  // document. The connection is closed before answering: left open, it would block the deletion
  // when the demonstration begins again.
  const ventes = () =>
    page.evaluate(
      () =>
        new Promise<number>((suite) => {
          const ouverture = indexedDB.open("_pouch_mavek_demo_commerce_operations");
          ouverture.onsuccess = () => {
            const compte = ouverture.result.transaction("by-sequence").objectStore("by-sequence").count();
            compte.onsuccess = () => {
              ouverture.result.close();
              suite(compte.result);
            };
          };
        }),
    );

  // The history runs up to the moment of the installation: the second one must have the length of the first.
  await page.clock.setFixedTime(new Date("2026-03-12T15:00:00Z"));
  // An unknown sector must lead to the choice, not to a default one, even with a screen named in
  // the address.
  await page.goto("/?demo=inconnu#/salle");
  await page.getByRole("heading", { name: "Quel métier essayer ?" }).waitFor();
  expect(await secteurs().getByRole("button").count()).toBe(12);
  await secteurs().getByRole("button", { name: "Alimentation et commerce" }).click();
  await page.getByText("Démonstration : Alimentation et commerce").waitFor();
  const depart = await ventes();
  expect(depart).toBeGreaterThan(100);

  await page.getByRole("main").getByRole("listitem").first().getByRole("button").click();
  // The code is read from the help on the screen, so the test doesn't depend on its value.
  const aide = await page.getByText("Démonstration : le code de chaque profil est").innerText();
  await taper(page, /\d{4}/.exec(aide)![0]);
  await accueil(page);
  await page.getByRole("button", { name: "Verrouiller la session" }).click();
  // The visit has left something in the database, which gives the next steps a trace to look for.
  await expect.poll(ventes).toBeGreaterThan(depart);

  await (await ouvrirChoix()).getByRole("button", { name: "Pharmacie et santé" }).click();
  await page.getByText("Démonstration : Pharmacie et santé").waitFor();
  await (await ouvrirChoix()).getByRole("button", { name: "Alimentation et commerce" }).click();
  await page.getByText("Démonstration : Alimentation et commerce").waitFor();
  // Still above the starting count: going through another sector has not erased this one.
  expect(await ventes()).toBeGreaterThan(depart);

  const choix = await ouvrirChoix();
  // Picking the sector that is already running doesn't reload it but offers to begin again.
  await choix.getByRole("button", { name: /^Alimentation et commerce.*En cours$/ }).click();
  await choix.getByRole("button", { name: "Repartir de zéro" }).click();
  await choix
    .getByText(
      "Effacer les ventes et réglages de « Alimentation et commerce » et repartir des données de départ ?",
    )
    .waitFor();
  // The same label as before, now on the confirmation: the first press erased nothing.
  await choix.getByRole("button", { name: "Repartir de zéro" }).click();
  await choix.waitFor({ state: "detached" });
  await page.getByText("Démonstration : Alimentation et commerce").waitFor();
  // Exactly the starting count: the visit's entries are gone and the history was built again in
  // full.
  expect(await ventes()).toBe(depart);

  await page.getByRole("button", { name: "Associer ce poste à un établissement" }).click();
  await page.getByLabel("Code d'appairage").waitFor();
});

test("the language and the theme change before anybody is signed in", async () => {
  const page = await ouvrir();
  const html = page.locator("html");
  // The button names the theme it leads to, so finding "clair" on it means that the page is dark.
  await page.getByRole("button", { name: "Passer en thème clair" }).click();
  await page.getByRole("button", { name: "Passer en thème sombre" }).waitFor();
  await page.getByRole("radio", { name: "English" }).click();
  await page.locator("html[lang=en]").waitFor();
  // Read after the language has changed, to show that this didn't undo the theme.
  expect(await html.getAttribute("data-theme")).toBe("clair");
});

// The same walk on the default screen and on a phone, stopping at each state, errors and open
// dialog included, for a check in both themes.
test.each([{ ecran: {} }, { ecran: TELEPHONE }])(
  "the ways in are accessible and fit their screen in either theme: $ecran.viewport.width",
  async ({ ecran }) => {
    const neuf = await terrain.appareil(ecran);
    // Long enough to be submitted but unknown to the server, so that the page is checked with its
    // error showing.
    await neuf.goto("/?code=ABCDEFGH");
    await neuf.getByLabel("Code d'appairage").press("Enter");
    await neuf.getByRole("alert").waitFor();
    await verifierThemes(neuf);
    await neuf.getByRole("button", { name: "Découvrir en mode démonstration" }).click();
    await verifierThemes(neuf);
    await neuf.goto("/bar-central");
    await neuf.getByRole("textbox").waitFor();
    await verifierThemes(neuf);
    await taper(neuf, "204060");
    await profil(neuf, "Paul Ekani").waitFor();
    await verifierThemes(neuf);
    await neuf.goto("/?demo=restauration");
    await neuf.getByRole("button", { name: "Changer de secteur" }).waitFor();
    await verifierThemes(neuf);
    await neuf.getByRole("button", { name: "Changer de secteur" }).click();
    await verifierThemes(neuf);

    // The first device has gone through a demonstration by now; the profiles and the wrong code
    // are checked on one that is properly paired.
    const page = await terrain.appareilAppaire("Caisse", ecran);
    await page.goto("/");
    await profil(page, "Idriss Bello").waitFor();
    await verifierThemes(page);
    await profil(page, "Idriss Bello").click();
    await taper(page, "0000");
    await page.getByText("Code incorrect. Réessayez.").waitFor();
    await verifierThemes(page);
  },
  // Eight screens in two themes each, on a slow machine.
  300_000,
);
