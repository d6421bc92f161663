/*
 * Checks the hardware settings against simulated equipment: printers reached through a host
 * application or the browser, and a PC turned into the local server. A test starts a host, plugs
 * printers into it, opens the settings as the owner and works through the screen, then reads the
 * papers the printers received. Failures are set on `hote.echecs` under the name of a command, and
 * last until they are cleared. What a test starts goes into `arrets`, emptied after it. Host
 * scripts and browser substitutes must be installed before the page loads.
 */
import type { BrowserContext, BrowserContextOptions, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { nouvelleImprimante } from "@/devices/output/imprimantes";
import { demarrerHote, type Hote } from "../server/hote/hote";
import { demarrerImprimante, Imprimante } from "../server/imprimante/imprimante";
import { verifierVue } from "./outils/accessibilite";
import { aller, TELEPHONE } from "./outils/page";
import { seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
  terrain.serveur.publier("serveurLocal", "serveur-local.zip");
});
afterEach(() => terrain?.fermer());

const arrets: (() => Promise<void>)[] = [];
afterEach(async () => {
  // `splice(0)` empties the list as it hands it over, so a later test doesn't stop the same hosts
  // again.
  await Promise.all(arrets.splice(0).map((arreter) => arreter()));
});

const PIN = "258025";
async function demarrer(plateforme: "android" | "windows"): Promise<Hote> {
  // The host gets the test's own platform, so what it downloads and pairs with is the `terrain` of
  // the moment.
  const hote = await demarrerHote({ centrale: terrain.serveur.plateforme, plateforme });
  arrets.push(hote.arreter);
  return hote;
}

/** The owner on the hardware settings of a device, in the application of the host when there is one. */
async function ouvrirMateriel(hote?: Hote, options?: BrowserContextOptions, theme = "clair"): Promise<Page> {
  const page = await terrain.appareilAppaire("Bureau", { ...options, theme });
  // An init script runs on the navigations that follow it, so the host has to be in place before
  // `goto`. Waiting for "Aucune imprimante" makes sure that the settings have loaded and start
  // empty.
  if (hote) await page.addInitScript(hote.script);
  await page.goto("/#/connexion");
  await seConnecter(page, "awa");
  await aller(page, "#/admin?onglet=materiel");
  await page.getByText("Aucune imprimante").waitFor();
  return page;
}

/**
 * With `exact`, a short name such as "Essai" can't also match a longer one that contains it.
 */
const bouton = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
/**
 * One string per paper. What isn't a line of text appears as the name of its type, so an image
 * still leaves a trace in the comparison.
 */
const texteDe = (imprimante: Imprimante) =>
  imprimante.papiers.map((papier) => papier.map((e) => (e.t === "ligne" ? e.texte : e.t)).join("\n"));

/**
 * A printer is either picked from the results of a search (`appareil`) or typed in (`adresse`).
 * Without `langage`, the editor keeps the choice it made by itself.
 */
interface Ajout {
  nom: string;
  connexion: RegExp;
  appareil?: RegExp;
  adresse?: string;
  langage?: RegExp;
}

async function ajouterImprimante(page: Page, { nom, connexion, appareil, adresse, langage }: Ajout) {
  // Gives the editor back open and unsaved: callers go on to save it, to read its warnings or to
  // check its layout.
  await bouton(page, "Ajouter une imprimante").click();
  const editeur = page.getByRole("dialog", { name: "Nouvelle imprimante" });
  await editeur.getByRole("textbox", { name: "Nom" }).fill(nom);
  await editeur.getByRole("radio", { name: connexion }).click();
  if (adresse) await editeur.getByRole("textbox", { name: "Adresse IP" }).fill(adresse);
  if (appareil) {
    await editeur.getByRole("button", { name: /^Rechercher/ }).click();
    await editeur.getByRole("radio", { name: appareil }).click();
  }
  if (langage) await editeur.getByRole("radio", { name: langage }).click();
  return editeur;
}

test("the Windows application prints through every road, and tells two records of one printer apart", async () => {
  const hote = await demarrer("windows");
  const reseau = await demarrerImprimante();
  arrets.push(reseau.arreter);
  // This printer really listens on a local port; the host merely lists it among what a network
  // search finds.
  hote.reseau.push({ adresse: `127.0.0.1:${reseau.port}`, nom: "Imprimante cuisine" });
  const tickets = hote.brancher("windows", "TICKETS-80", "Imprimante de tickets");
  const serie = hote.brancher("serie", "COM3");
  hote.brancher("windows", "BUREAU", "Imprimante du bureau");
  const page = await ouvrirMateriel(hote);

  const ajouts: Ajout[] = [
    { nom: "Caisse", connexion: /^Imprimante Windows/, appareil: /TICKETS-80/ },
    { nom: "Bar", connexion: /^Port série/, appareil: /COM3/ },
    { nom: "Cuisine", connexion: /^Réseau/, appareil: /cuisine/ },
    { nom: "Bureau", connexion: /^Imprimante Windows/, appareil: /BUREAU/, langage: /^Autre imprimante/ },
  ];
  // Each printer is saved and tried before the next is added, and the wait for the closed editor
  // keeps its buttons out of the following searches.
  for (const ajout of ajouts) {
    const editeur = await ajouterImprimante(page, ajout);
    await editeur.getByRole("button", { name: "Enregistrer" }).click();
    await editeur.waitFor({ state: "detached" });
    await page
      .getByRole("listitem")
      .filter({ hasText: ajout.nom })
      .getByRole("button", { name: "Essai" })
      .click();
  }
  // These three receive a slip that can be read back. The office printer, declared as another
  // kind, gets a page through `hote.pages` instead.
  for (const [imprimante, nom] of [
    [tickets, "Caisse"],
    [serie, "Bar"],
    [reseau, "Cuisine"],
  ] as const) {
    await imprimante.attendre(1);
    // `[^]*` also crosses line ends, so the heading, the name of the printer and the amount are
    // found in that order anywhere on the slip. The exact array proves that one slip came out, and
    // on the right printer.
    expect(texteDe(imprimante)).toEqual([
      expect.stringMatching(new RegExp(`LE PALMIER[^]*\\b${nom}\\b[^]*12 500`)),
    ]);
  }
  await expect.poll(() => hote.pages).toMatchObject([{ imprimante: "BUREAU", titre: "Ticket d'essai" }]);
  // Stays set for the rest of the test: from here on the host refuses to print pages.
  hote.echecs.imprimer_html = "Imprimante hors tension.";
  await page
    .getByRole("listitem")
    .filter({ hasText: "Bureau" })
    .getByRole("button", { name: "Essai" })
    .click();
  // The print dialog then takes the page.
  await page.frameLocator("iframe").getByText("Ticket d'essai").waitFor({ state: "attached" });
  // The browser loses what is pressed while that dialog opens.
  await page.locator("iframe").waitFor({ state: "detached" });

  // Gives the address of the kitchen's printer a second time. The warning comes while the form is
  // being filled, and saving is refused as well.
  const double = await ajouterImprimante(page, {
    nom: "Encore",
    connexion: /^Réseau/,
    adresse: `127.0.0.1:${reseau.port}`,
  });
  await double.getByRole("alert").filter({ hasText: "« Cuisine » utilise déjà cet appareil." }).waitFor();
  await double.getByRole("button", { name: "Enregistrer" }).click();
  await double.getByText("Cet appareil est celui d’une autre imprimante.").waitFor();
  const adresse = double.getByRole("textbox", { name: "Adresse IP" });
  // The last number of an IPv4 address stops at 255, so 256 must mark the field as invalid. The
  // next address is valid and has no port: 9100 is then filled in, and appears in the list.
  await adresse.fill("192.168.1.256");
  await expect.poll(() => adresse.getAttribute("aria-invalid")).toBe("true");
  await adresse.fill("192.168.1.50");
  await double.getByText("Port 9100", { exact: true }).waitFor();
  await double.getByRole("button", { name: "Cuisine" }).click();
  await double.getByRole("button", { name: "Enregistrer" }).click();
  await page.getByRole("listitem").filter({ hasText: "192.168.1.50:9100" }).waitFor();

  // Undoing must bring back the whole record, with its "Tickets" use and not just its name.
  await bouton(page, "Retirer Caisse").click();
  await expect.poll(() => bouton(page, "Retirer Caisse").count()).toBe(0);
  await bouton(page, "Annuler").click();
  await page
    .getByRole("listitem")
    .filter({ hasText: "Caisse" })
    .getByText("Tickets", { exact: true })
    .waitFor();
});

test("the Android application finds its Bluetooth printer, and says when one doesn't answer", async () => {
  const hote = await demarrer("android");
  const integree = hote.brancher("bluetooth-classique", "00:11:22", "InnerPrinter");
  // `tap` needs a page with touch, which the phone options provide.
  const page = await ouvrirMateriel(hote, TELEPHONE);
  await bouton(page, "Ajouter une imprimante").tap();
  const editeur = page.getByRole("dialog");
  await expect
    .poll(() => editeur.getByRole("radio", { name: /^Bluetooth/ }).getAttribute("aria-checked"))
    .toBe("true");
  hote.echecs.imprimantes = "Le Bluetooth est éteint.";
  await bouton(page, "Rechercher").tap();
  await page.getByText("Le Bluetooth est éteint.").waitFor();
  // A value of undefined lifts the failure, so the same button can now find the printer.
  hote.echecs.imprimantes = undefined;
  await bouton(page, "Rechercher").tap();
  await editeur.getByRole("radio", { name: /InnerPrinter/ }).tap();
  await bouton(page, "Imprimer un essai").tap();
  await integree.attendre(1);
  hote.echecs.envoyer = "Plus de papier.";
  await bouton(page, "Imprimer un essai").tap();
  await page.getByText("L'imprimante ne répond pas").waitFor();
  await page.getByText("Plus de papier.").waitFor();
});

/** A USB printer, which the browser gives to one window at a time. */
async function brancherUsb(contexte: BrowserContext): Promise<Imprimante> {
  // `fenetre` lives on the test's side and is shared by the windows of the context, which is how
  // one can be refused what another holds. The script below gives each page its own `appareil`,
  // whose calls come back here through the three bindings.
  const imprimante = new Imprimante();
  let fenetre: Page | undefined;
  await contexte.exposeBinding("prendreUsb", ({ page }) => {
    // The window that holds the printer may claim it again; another gets the error until
    // `rendreUsb` is called.
    if (fenetre && fenetre !== page) throw new Error("Unable to claim interface.");
    fenetre = page;
  });
  await contexte.exposeBinding("rendreUsb", () => {
    fenetre = undefined;
  });
  await contexte.exposeBinding("imprimerUsb", (_, octets: number[]) => imprimante.recevoir(octets));
  await contexte.addInitScript(() => {
    // Playwright puts the exposed bindings on `window`, where the types don't know them, hence the
    // cast.
    const pont = window as unknown as Record<string, (octets?: number[]) => Promise<void>>;
    const sortie = { direction: "out", endpointNumber: 1 };
    const voie = { interfaceNumber: 0, claimed: false, alternate: { endpoints: [sortie] } };
    const appareil = {
      vendorId: 1155,
      productId: 7,
      productName: "Ticket 80",
      opened: false,
      configuration: { interfaces: [voie] },
      async open() {
        appareil.opened = true;
      },
      async claimInterface() {
        // The claim can be refused, so the interface is marked as claimed after the answer and not
        // before.
        await pont.prendreUsb!();
        voie.claimed = true;
      },
      async transferOut(_: number, octets: Uint8Array) {
        // Spread into plain numbers, the form that `recevoir` is given on the other side.
        await pont.imprimerUsb!([...octets]);
        return { status: "ok" };
      },
      async close() {
        appareil.opened = voie.claimed = false;
        await pont.rendreUsb!();
      },
    };
    let choix = 0;
    // `choix` goes from 0 to 1 on the first call, which throws as a browser does when the person
    // closes the list; later calls give the printer. The count starts again when the page loads.
    const requestDevice = async () => {
      // Closed the first time.
      if (!choix++) throw new DOMException("No device selected.", "NotFoundError");
      return appareil;
    };
    const remplacant = { getDevices: async () => [appareil], requestDevice, addEventListener() {} };
    // `navigator.usb` is read-only, so a plain assignment wouldn't replace it.
    Object.defineProperty(navigator, "usb", { value: remplacant });
  });
  return imprimante;
}

test("a browser prints on a USB printer, and offers the applications for the rest", async () => {
  terrain.serveur.publier("android", "mavek.apk");
  const page = await terrain.appareilAppaire("Caisse");
  const usb = await brancherUsb(page.context());
  await page.goto("/");
  await seConnecter(page, "awa");
  await page.getByRole("button", { name: "Mon compte" }).click();
  await page.getByRole("link", { name: "Imprimantes de ce poste" }).click();
  await bouton(page, "Android (APK)").waitFor();
  // The Android application is the one published for this test, so no button may offer the Windows
  // one.
  expect(await bouton(page, "Windows 10 et 11").count()).toBe(0);

  await bouton(page, "Ajouter une imprimante").click();
  await expect.poll(() => page.getByRole("radio", { name: /^Réseau/ }).isDisabled()).toBe(true);
  await bouton(page, "Choisir l'imprimante").click();
  await page.getByText("Aucun appareil choisi").waitFor();
  // Closing the list of devices is a choice and not a failure: the message has to say so.
  expect(await page.getByText("Recherche impossible").count()).toBe(0);
  await bouton(page, "Choisir l'imprimante").click();
  await page.getByText("Ticket 80").waitFor();
  await bouton(page, "Imprimer un essai").click();
  await usb.attendre(1);

  // Behind the print window the keyboard stays where it was: a scan that follows at once is not lost.
  await page.getByRole("radio", { name: /^Fenêtre d’impression/ }).click();
  await bouton(page, "Imprimer un essai").click();
  await page.locator("body > iframe").waitFor({ state: "attached" });
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe("Imprimer un essai");
  // One frame for the print window, with nothing left over from the earlier slip.
  expect(await page.locator("body > iframe").count()).toBe(1);
});

test("a slip that the kitchen's printer didn't take outlives a power cut, and prints from the bell", async () => {
  const hote = await demarrer("windows");
  const cuisine = hote.brancher("windows", "CUISINE");
  // A product with an Arabic name, written straight into the catalogue so that the slip has a line
  // the printer can't set in its own letters.
  const the = {
    _id: "produit:the",
    type: "produit",
    nom: "شاي بالنعناع",
    prix: 500,
    categorieId: "categorie:c0",
    actif: true,
  };
  terrain.serveur.plateforme.catalogue(terrain.etablissement.id).ecrire([the]);
  const page = await terrain.appareilAppaire("Caisse du restaurant");
  await page.addInitScript(hote.script);
  const imprimante = { ...nouvelleImprimante("windows", [], "c"), adresse: "CUISINE", postes: ["cuisine"] };
  // The script runs at each load, so the printer is still configured after the reload. The slip
  // isn't part of what it writes: that has to survive by itself.
  await page.addInitScript(
    (materiel) => localStorage.setItem("mavek_materiel", materiel),
    JSON.stringify({ imprimantes: [imprimante] }),
  );
  await page.goto("/#/connexion");
  await seConnecter(page, "mireille");
  await aller(page, "#/table/table:t7");
  await page.getByRole("button", { name: /Ndolé/ }).click();
  await page.getByRole("button", { name: the.nom }).first().click();
  hote.echecs.envoyer = "Imprimante hors tension.";
  await page.getByRole("button", { name: /^Envoyer en préparation/ }).click();
  await page.getByText("Imprimante hors tension.").waitFor();

  await page.reload();
  await seConnecter(page, "mireille");
  // The failure is lifted after the reload, so the slip can't have been printed before the bell is
  // opened.
  hote.echecs.envoyer = undefined;
  await bouton(page, "1 alerte").click();
  await page.getByRole("menuitem", { name: /^1 fiche de préparation à imprimer/ }).click();
  await cuisine.attendre(1);
  // One paper, marked as a reprint: the failed attempt left nothing on the printer.
  expect(texteDe(cuisine)).toEqual([expect.stringMatching(/RÉIMPRESSION.*Table 7.*1 × Ndolé/s)]);
  // The printer has no Arabic letters.
  const [image] = cuisine.papiers[0]!.filter((element) => element.t === "image");
  // At least one byte isn't zero, so the image isn't blank.
  expect(image?.octets.some(Boolean)).toBe(true);
  await bouton(page, "Aucune alerte").waitFor();
});

test("two windows of a browser take turns on one USB printer", async () => {
  const premiere = await terrain.appareilAppaire("Caisse");
  const usb = await brancherUsb(premiere.context());
  await premiere.addInitScript(
    (imprimante) => {
      localStorage.setItem("mavek_materiel", JSON.stringify({ imprimantes: [imprimante] }));
    },
    nouvelleImprimante("usb", [], "usb"),
  );
  // Both windows belong to one context, so they share its local storage: the configuration that
  // the first one writes also serves the second.
  const fenetres = [premiere, await premiere.context().newPage()];
  for (const fenetre of fenetres) {
    await fenetre.goto("/");
    await seConnecter(fenetre, "awa");
    await fenetre.goto("/#/admin?onglet=materiel");
  }
  // The list is walked twice, so the windows alternate: first, second, first, second. The count
  // goes from 1 to 4, and each print must find the printer released by the other window.
  for (const [rang, fenetre] of [...fenetres, ...fenetres].entries()) {
    await fenetre.getByRole("button", { name: "Essai" }).click();
    await usb.attendre(rang + 1);
  }
  // Both windows ask at once, and neither slip may be lost: 4 + 2 = 6. A single distinct text then
  // shows that no two slips were mixed.
  await Promise.all(fenetres.map((fenetre) => fenetre.getByRole("button", { name: "Essai" }).click()));
  await usb.attendre(6);
  expect(new Set(texteDe(usb)).size).toBe(1);
});

const FAIRE = "Faire de ce PC le serveur local";

async function activer(page: Page, depart = FAIRE) {
  // `depart` is the button to press, as it reads "Réessayer" after a failure. The code is typed on
  // the keyboard with no field chosen, so the dialog must be there first to receive it.
  await bouton(page, depart).click();
  await page.getByRole("dialog", { name: "Confirmez votre code" }).waitFor();
  await page.keyboard.type(PIN);
  await page.keyboard.press("Enter");
}

test("an owner makes the PC the local server, other devices go through it, and it stops", async () => {
  const hote = await demarrer("windows");
  // Slows the download, so that its progress can be seen and the page left while it runs.
  hote.lenteur = 30;
  const page = await ouvrirMateriel(hote);
  await activer(page);
  await page.getByRole("progressbar").waitFor();
  await page.getByText(/ Mo sur 3 Mo$/).waitFor();
  // The download goes on while people look at other screens.
  await aller(page, "#/caisse");
  await page.getByRole("heading", { name: "Caisse", level: 1 }).waitFor();
  await aller(page, "#/admin?onglet=materiel");
  await page.getByText("Reliée à la plateforme").waitFor();
  await page.getByText("Ce PC est le serveur local de l’établissement").waitFor();
  expect(hote.serveurLocal.pareFeu.etat).toBe("ouvert");

  const tablette = await terrain.entrer("idriss");
  await tablette.getByText("Relais local").waitFor();
  // The tablet goes through the local server, and the card on the PC must count it.
  await page.getByText(/1 connecté récemment/).waitFor();

  hote.echecs.serveur_local_desactiver = { code: "disque", detail: "accès refusé" };
  await bouton(page, "Désactiver").click();
  const dialogue = page.getByRole("dialog", { name: "Désactiver le serveur local ?" });
  await dialogue.getByRole("button", { name: "Désactiver" }).click();
  await page.getByText("Écriture impossible sur ce PC (accès refusé).").waitFor();
  hote.echecs.serveur_local_desactiver = undefined;
  // The dialog stays open after the failure, so the second try uses the same button.
  await dialogue.getByRole("button", { name: "Désactiver" }).click();
  await bouton(page, FAIRE).waitFor();
  expect(hote.serveurLocal.actif).toBe(false);
});

test("each step that fails says so in words, leaves the server off, and can be tried again", async () => {
  const hote = await demarrer("windows");
  const page = await ouvrirMateriel(hote);
  let depart = FAIRE;
  // The steps in the order they run: install, activate, pair. A failure at a later one implies
  // that those before it went through.
  for (const [commande, code, message] of [
    ["serveur_local_installer", "hors-ligne", /^Pas de connexion Internet\./],
    [
      "serveur_local_installer",
      "paquet-invalide",
      "Le fichier téléchargé est incomplet ou abîmé. Réessayez.",
    ],
    ["serveur_local_activer", "port-occupe", /^Le port 7000 de ce PC est déjà utilisé/],
    ["serveur_local_appairer", "refuse", /^Le serveur local n’a pas pu être associé/],
  ] as const) {
    // Replacing the whole object clears the failure of the former round, so one step fails at a
    // time.
    hote.echecs = { [commande]: { code } };
    await activer(page, depart);
    await page.getByRole("alert").getByText(message).waitFor();
    expect(hote.serveurLocal.actif).toBe(false);
    // After the first failure the card offers to try again, and the following rounds start from
    // that button.
    depart = "Réessayer";
  }
  await bouton(page, "Fermer").click();
  hote.echecs = {};
  // Windows is told no: the server runs all the same, and the card says what is missing.
  hote.accord = false;
  // The firewall is set to blocked as well as the agreement refused, so the warning has something
  // to report.
  hote.serveurLocal.pareFeu.etat = "bloque";
  await activer(page);
  await page.getByText("Le pare-feu de Windows empêche les autres appareils de joindre ce PC.").waitFor();
  hote.accord = true;
  await bouton(page, "Autoriser dans le pare-feu").click();
  await page.getByText("Pare-feu de Windows réglé").waitFor();
  await expect.poll(() => bouton(page, "Autoriser dans le pare-feu").count()).toBe(0);

  // The state of the process is set by hand: the page must pick it up without being reloaded.
  hote.serveurLocal.processus = { processus: "relance", relanceDans: 8, erreur: { code: "injoignable" } };
  await page.getByText("Relance dans 8 s").waitFor();
  await page.getByText(/^Le serveur local ne démarre pas\./).waitFor();
});

test("wrong codes are counted, and short ones refused without a check", async () => {
  const page = await ouvrirMateriel(await demarrer("windows"));
  await bouton(page, FAIRE).click();
  const essayer = async (code: string, message: string | RegExp) => {
    await page.keyboard.type(code);
    await page.keyboard.press("Enter");
    await page.getByRole("dialog").getByRole("alert").getByText(message).waitFor();
  };
  // Four digits instead of six: the message is about the length and not about a wrong code.
  await essayer("2580", /^Votre code doit avoir 6 chiffres/);
  for (let n = 0; n < 5; n++) await essayer("111111", "Code incorrect.");
  await page.keyboard.press("Escape");
  await bouton(page, FAIRE).click();
  // This code is the right one, and it is refused all the same: five wrong tries block the check,
  // and closing the dialog doesn't start the count again.
  await essayer(PIN, /^Trop de codes incorrects : réessayez dans \d min\.$/);
});

test.each([
  { theme: "clair", ecran: {} },
  { theme: "sombre", ecran: TELEPHONE },
])("the hardware settings are accessible and fit their screen: $theme", async ({ theme, ecran }) => {
  const hote = await demarrer("windows");
  hote.brancher("windows", "TICKETS-80", "Imprimante de tickets");
  // An empty `ecran` keeps the default screen, and the theme is passed apart from the screen
  // options.
  const page = await ouvrirMateriel(hote, ecran, theme);
  const verifier = () => verifierVue(page);
  // A reader left for an English keyboard, on a French one.
  await page.getByLabel("Essai du lecteur").fill(`&é"'(-`);
  // On a French keyboard the unshifted keys 1 to 6 give & é " ' ( -, so the text typed above reads
  // as 123456.
  await page.getByText("Aucun article n'a le code 123456.").waitFor();
  await activer(page);
  await bouton(page, "Désactiver").waitFor();
  // Two states are checked: the card of the running server, then the open editor with a printer
  // chosen.
  await verifier();
  await ajouterImprimante(page, { nom: "Caisse", connexion: /^Imprimante Windows/, appareil: /TICKETS/ });
  await verifier();
});
