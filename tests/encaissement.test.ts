/*
 * Drives the payment windows in a real Chromium, then reads the page's own documents to check what
 * was written as well as what is shown. One server, one served page and one browser serve the
 * whole run. Tests get a device through ouvrir, whose fresh browser context keeps one test's
 * payments out of the next; the tests on cash leaving a drawer share a single page instead, so
 * they compare what was there before and after. Functions such as documents and regler exist in
 * the page alone and are reached through page.evaluate. Refused writes, other devices and
 * withdrawn rights are played by writing to the page's databases while its window stands open.
 */
import { type Browser, type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import type { ChangementReglages } from "@/domain/settings/gestionReglages";
import { ARGUMENTS_CHROMIUM, trouverChromium } from "../scripts/chromium";
import { demarrerServeur, type Serveur } from "../server/serveur";
import { PIN_GERANT } from "./encaissement/pin";
import { verifierVue } from "./outils/accessibilite";
import { marteler, milieu } from "./outils/marteler";
import { bouton, presserVu } from "./outils/page";
import { servirPage } from "./outils/servirPage";

const ORDINATEUR = { width: 1366, height: 860 };
const TELEPHONE = { width: 390, height: 844 };

/**
 * Loosely typed, since documents of several types pass through it: fields other than these two are
 * unknown and go to matchers. Inside this module the name hides the browser's own Document type.
 */
interface Document {
  _id: string;
  montant: number;
  [champ: string]: unknown;
}
/**
 * These declarations create nothing at run time. The functions are globals of the page, so calling
 * one outside page.evaluate throws a ReferenceError.
 */
declare const documents: (type: string) => Promise<Document[]>;
declare const regler: (champs: ChangementReglages) => Promise<unknown>;
declare const montrer: (fenetre: string) => void;
declare const relire: () => Promise<unknown>;
declare const caisseOuverte: () => string | undefined;
/**
 * Declared as a plain property, because refuserEcriture swaps the function for another and puts it
 * back.
 */
declare const baseOperations: {
  bulkDocs: (documents: Partial<Document>[], ...reste: unknown[]) => Promise<unknown>;
};

let serveur: Serveur;
let servie: Awaited<ReturnType<typeof servirPage>>;
let navigateur: Browser;

// The server comes first, because its address is needed to serve the page: requests of the page
// under /v1 are meant for it.
beforeAll(async () => {
  serveur = await demarrerServeur();
  servie = await servirPage("tests/encaissement", { "/v1": serveur.adresse });
  navigateur = await chromium.launch({ executablePath: trouverChromium(), args: ARGUMENTS_CHROMIUM });
});

// Stops things in the reverse order of their start. The optional calls matter when beforeAll
// failed halfway and some of the three were never assigned.
afterAll(async () => {
  await navigateur?.close();
  await servie?.fermer();
  await serveur?.arreter();
});

/** A device of its own, with the example's bills, on which one dialog is open. */
async function ouvrir(dialogue: string, reglages = "", options: BrowserContextOptions = {}): Promise<Page> {
  // The options are spread last, so a test that passes its own viewport replaces ORDINATEUR. The
  // new context has storage of its own, so what another test paid isn't there.
  const contexte = await navigateur.newContext({ viewport: ORDINATEUR, reducedMotion: "reduce", ...options });
  const page = await contexte.newPage();
  // reglages is raw query text, already in the form name=value&name=value, such as
  // "client=client:ngo".
  await page.goto(`${servie.adresse}?ouvrir=${dialogue}&${reglages}`);
  // Callers may press at once, because the page is handed over once its dialog is visible.
  await page.getByRole("dialog").waitFor();
  return page;
}

/**
 * The outcome the page writes down, such as "Soldée 8050, rendu 1950": what was paid and the
 * change. Tests poll it, since the writes end some time after the press.
 */
const fin = (page: Page) => page.getByTestId("fin").textContent();
/**
 * The type travels as an argument, because a function run in the page can't see the variables of
 * the test.
 */
const lire = (page: Page, type: string) => page.evaluate((nom) => documents(nom), type);
const paiementsDe = async (page: Page, commandeId: string) =>
  (await lire(page, "paiement")).filter((paiement) => paiement.commandeId === commandeId);

/** The next write fails, or the next one of a document of that type. */
const refuserEcriture = (page: Page, type = "") =>
  page.evaluate((refuse) => {
    // Kept to let other writes through in the meantime, and to restore the database after the one
    // failure.
    const ecrire = baseOperations.bulkDocs;
    // A function and not an arrow, so that this is still the database when the real bulkDocs is
    // called with it.
    baseOperations.bulkDocs = function (documents, ...reste) {
      // A put comes by here too, with an object.
      if (!Array.isArray(documents) || !documents.some(({ _id = "" }) => _id.startsWith(refuse)))
        return ecrire.call(this, documents, ...reste);
      // Restored before the rejection, so that exactly one write fails and a further press can
      // succeed.
      baseOperations.bulkDocs = ecrire;
      return Promise.reject(new Error("Disque plein"));
    };
  }, type);

describe("every dialog around a payment", () => {
  test.each([
    ["clair", ORDINATEUR],
    ["sombre", TELEPHONE],
  ])("is accessible and fits its screen in the theme %s, %o", async (theme, viewport) => {
    const page = await ouvrir("table", `theme=${theme}&client=client:ngo`, { viewport });
    const verifier = () => verifierVue(page);
    await verifier();
    // What is under the finger stays there.
    const place = () => page.getByRole("dialog").boundingBox();
    // Measured before any means is chosen. Each means shows other fields, and the window must keep
    // both its position and its size while they change, or a finger would land on another button.
    const ouverte = await place();
    for (const moyen of ["Mobile Money", "Virement", "Ardoise"]) {
      await page.getByRole("radio", { name: moyen }).click();
      await verifier();
      expect(await place()).toEqual(ouverte);
    }
    for (const facon of ["Par articles", "Par personne"]) {
      await page.getByRole("tab", { name: facon }).click();
      await verifier();
    }
    // The remaining windows are opened from the page behind, which can be reached once this one is
    // closed.
    await bouton(page, "Fermer").click();
    for (const autre of ["reglement", "carte", "rendre"]) {
      await bouton(page, autre).click();
      await page.getByRole("dialog").waitFor();
      await verifier();
      await bouton(page, "Fermer").click();
    }
  });
});

// The bill is 2 × 2 650 + 6 × 350 + 650 = 8 050 F, so a note of 10 000 F gives 1 950 F back. The
// change is awaited before the press, to be sure that the note has been taken into account.
test("two taps on the main button pay the bill once", async () => {
  const page = await ouvrir("comptoir");
  await bouton(page, "10 000 F").click();
  await expect
    .poll(() => page.getByText("Monnaie à rendre").locator("..").textContent())
    .toContain("1 950 F");
  // The second press follows without waiting for the first payment to be written, which is when a
  // bill could be paid twice.
  await bouton(page, /^Valider le paiement/).dblclick();
  await expect.poll(() => fin(page)).toBe("Soldée 8050, rendu 1950");
  expect(await paiementsDe(page, "commande:comptoir")).toEqual([
    expect.objectContaining({ mode: "especes", montant: 8_050, recu: 10_000, rendu: 1_950 }),
  ]);
  // The sale must also end once: a second ticket would show that the closing ran twice even with a
  // single payment.
  expect(await lire(page, "ticket")).toHaveLength(1);
});

// Half of 8 050 F is 4 025 F, so the part and the rest cost the same.
test("whoever keeps pressing after a part is paid pays the rest only once they pause", async () => {
  const page = await ouvrir("comptoir");
  await page.getByRole("tab", { name: "Par personne" }).click();
  // The place is worked out once, before the first press, since the button with this label is gone
  // after the part is paid. This local regler is a spot on the screen and hides the page function
  // of the same name.
  const regler = await milieu(bouton(page, "Régler la part 1 sur 2 · 4 025 F"));
  await marteler(page, regler, [300, 300, 300, 300, 300]);
  const reste = bouton(page, "Valider le paiement · 4 025 F");
  await reste.waitFor();
  // An unwanted second payment can't be awaited, so the test leaves it a second to appear before
  // it counts.
  await page.waitForTimeout(1_000);
  expect(await paiementsDe(page, "commande:comptoir")).toHaveLength(1);
  // After that pause the same button must work: the earlier presses were ignored, not the button
  // disabled for good.
  await reste.click();
  await expect.poll(() => fin(page)).toContain("Soldée");
});

test("a bill settled on another device meanwhile says so", async () => {
  const page = await ouvrir("comptoir");
  // Plays the other device by writing its payment and the closing of the bill together, straight
  // into the operations database, while the window is open.
  await page.evaluate(() => {
    const commun = {
      commandeId: "commande:comptoir",
      creeLe: new Date().toISOString(),
      appareil: "Caisse 2",
    };
    return baseOperations.bulkDocs([
      { ...commun, _id: "paiement:ailleurs", type: "paiement", mode: "especes", montant: 8_050 },
      { ...commun, _id: "cloture:commande:comptoir", type: "cloture" },
    ]);
  });
  await page.getByText("Cette vente a déjà été réglée sur un autre appareil.").waitFor();
  expect(await bouton(page, /^Valider le paiement/).isDisabled()).toBe(true);
  // A disabled button stops clicks, but Enter may be handled elsewhere in the window, so it's
  // tried as well.
  await page.keyboard.press("Enter");
  await page.waitForTimeout(300);
  // Comparing the ids proves that the one payment is the other device's, which a count alone
  // wouldn't.
  expect((await paiementsDe(page, "commande:comptoir")).map(({ _id }) => _id)).toEqual(["paiement:ailleurs"]);
});

test("a means or a right that the owner withdraws takes no more money in the window that stands open", async () => {
  const page = await ouvrir("comptoir");
  const valider = bouton(page, /^Valider le paiement/);
  await page.getByRole("radio", { name: "Carte" }).click();
  // The new list leaves out the card, which is the means selected at this moment.
  await page.evaluate(() => regler({ tresorerie: { modes: ["especes", "momo"] } }));
  // Waiting for the message makes sure that the change has reached the window before the button is
  // pressed.
  await page.getByText("« Carte » n’est plus accepté").waitFor();
  await valider.click();
  // Back to a means that is still accepted, so that the next refusal can come from the right
  // alone.
  await page.getByRole("radio", { name: "Espèces" }).click();
  await page.evaluate(() => regler({ droits: { caissier: { "commande.encaisser": "non" } } }));
  await page.getByText("Votre rôle ne permet plus d’encaisser ce paiement").waitFor();
  await valider.click();
  // Covers both presses above, the one with the withdrawn means and the one with the withdrawn
  // right.
  expect(await paiementsDe(page, "commande:comptoir")).toEqual([]);
  // The same window must recover by itself once the right is back, without being closed and opened
  // again.
  await page.evaluate(() => regler({ droits: {} }));
  await page.getByText("Votre rôle ne permet plus").waitFor({ state: "detached" });
  await valider.click();
  await expect.poll(() => fin(page)).toBe("Soldée 8050, rendu 0");
});

// The discount equals the bill, 8 050 − 8 050 = 0, so there is nothing to collect but the sale
// must still be closed, with its ticket.
test("a bill that a discount has covered whole ends where one stands, without a payment", async () => {
  const page = await ouvrir("comptoir");
  await page.evaluate(() => {
    const remise = { type: "remise", commandeId: "commande:comptoir", montant: 8_050, motif: "Offert" };
    const parId = "utilisateur:grace";
    return baseOperations.bulkDocs([
      { _id: "remise:tout", ...remise, parId, valideParId: parId, creeLe: new Date().toISOString() },
    ]);
  });
  // Pressed twice for the same reason as a payment: without a payment to count, the single ticket
  // below shows that the sale ended once.
  await bouton(page, "Terminer la vente").dblclick();
  await expect.poll(() => fin(page)).toBe("Soldée 0, rendu 0");
  // Not even a payment of zero may be written.
  expect(await paiementsDe(page, "commande:comptoir")).toEqual([]);
  expect(await lire(page, "ticket")).toHaveLength(1);
});

test("an article scanned into the field of the cash handed over pays nothing", async () => {
  const page = await ouvrir("comptoir");
  const remis = page.getByLabel("Somme remise par le client");
  await remis.focus();
  // As a reader types: without waiting for the page to follow.
  await Promise.all([..."3760123456789", "Enter"].map((touche) => page.keyboard.press(touche)));
  await page.getByText("Article non ajouté").waitFor();
  // The digits have to leave the field, or the next Enter would take the barcode for the cash
  // handed over.
  await expect.poll(() => remis.inputValue()).toBe("");
  expect(await paiementsDe(page, "commande:comptoir")).toEqual([]);

  // Slower than the burst above, as a person types, and into the field that still has the focus. 9
  // 000 − 8 050 leaves 950 F of change.
  await page.keyboard.type("9000", { delay: 120 });
  await page.waitForTimeout(200);
  await page.keyboard.press("Enter");
  await expect.poll(() => fin(page)).toBe("Soldée 8050, rendu 950");
});

test("whoever clicks on a share or a means goes on typing, and pays with Enter", async () => {
  const page = await ouvrir("comptoir");
  // Types without focusing any field: the text must arrive in the right one by itself after a
  // click on a tab or a means.
  const taper = async (texte: string) => {
    await page.keyboard.type(texte, { delay: 120 });
    await page.waitForTimeout(200);
    await page.keyboard.press("Enter");
  };
  await page.getByRole("tab", { name: "Par personne" }).click();
  // 5 000 F handed over for a share of 4 025 F. The payment must record the share, not the note.
  await taper("5000");
  await bouton(page, "Valider le paiement · 4 025 F").waitFor();
  await page.getByRole("radio", { name: "Carte" }).click();
  // With the card chosen, the same typing fills the reference of the payment and not an amount.
  await taper("A12");
  await expect.poll(() => fin(page)).toContain("Soldée");
  // Compared through arrayContaining, because the order in which the documents are read isn't that
  // of the payments.
  expect(
    (await paiementsDe(page, "commande:comptoir")).map(({ mode, montant, reference }) => [
      mode,
      montant,
      reference,
    ]),
  ).toEqual(
    expect.arrayContaining([
      ["especes", 4_025, undefined],
      ["carte", 4_025, "A12"],
    ]),
  );
});

// The articles come to 2 × 4 500 + 3 × 1 000 = 12 000 F and the table's minimum is 15 000 F. The
// complement adds the missing 3 000 F, and each of two people then owes 7 500 F.
test("a bill paid per person, then on a tab over its limit with a manager's code", async () => {
  const page = await ouvrir("table");
  await bouton(page, /^Ajouter le complément/).click();
  await page.getByRole("tab", { name: "Par personne" }).click();
  await bouton(page, "Régler la part 1 sur 2 · 7 500 F").click();
  await bouton(page, "Valider le paiement · 7 500 F").waitFor();
  // The complement is a line of the bill like the others, recognised by a product id made from the
  // table's id.
  const [minimum] = (await lire(page, "ligne")).filter(({ produitId }) => produitId === "minimum:table:t1");
  expect(minimum).toMatchObject({ prix: 3_000, station: "minimum" });

  await page.getByRole("radio", { name: "Ardoise" }).click();
  // This customer has a limit of 0 but 5 000 F paid in advance. Of the 7 500 F left, 5 000 F comes
  // from that advance and 2 500 F is credit beyond the limit, which is why approval is asked for.
  await page.getByRole("option", { name: /Jean Fotso/ }).click();
  await page.getByText("Ardoise après ce paiement").waitFor();
  await bouton(page, /^Mettre sur l'ardoise/).click();
  await page.getByText("Aucun crédit n'est accordé à Jean Fotso.").waitFor();
  await bouton(page, "Accord du patron").click();
  await bouton(page, "Demander la validation").click();
  await page.keyboard.type("1111");
  await page.keyboard.press("Enter");
  await page.getByText("Code gérant incorrect.").waitFor();
  // Typed right after the refusal with nothing cleared by hand, so the wrong digits must not
  // remain in front of the right ones.
  await page.keyboard.type(PIN_GERANT);
  await page.keyboard.press("Enter");
  await expect.poll(() => fin(page)).toBe("Soldée 15000, rendu 0");
  const paiements = await paiementsDe(page, "commande:table");
  // Without a comparison function, sort compares the rows as text: "ardoise,2500" comes before
  // "ardoise,5000", and both before "especes".
  expect(paiements.map(({ mode, montant, prepaye }) => [mode, montant, prepaye]).sort()).toEqual([
    ["ardoise", 2_500, undefined],
    ["ardoise", 5_000, true],
    ["especes", 7_500, undefined],
  ]);
  // The manager's approval has to be recorded on the part that is credit.
  expect(paiements.find(({ montant }) => montant === 2_500)?.valideParId).toBe("utilisateur:grace");
});

// 100 points are worth 1 000 F here, which brings the bill from 8 050 F down to 7 050 F. A second
// grant would lower it again and use 200 of the customer's 250 points.
test("two taps on a loyalty discount grant it once, and the bill waits for it", async () => {
  const page = await ouvrir("comptoir", "client=client:ngo");
  await bouton(page, /^Utiliser 100 points/).dblclick();
  await page.getByText("100 points utilisés : 1 000 F de réduction").waitFor();
  await bouton(page, "Valider le paiement · 7 050 F").click();
  await expect.poll(() => fin(page)).toBe("Soldée 7050, rendu 0");
  expect(await lire(page, "remise")).toHaveLength(1);
  // One of the two is the older entry that the example data gives this customer; this sale adds
  // the other.
  expect(await lire(page, "fidelite")).toHaveLength(2);
});

describe("a Mobile Money request", () => {
  /** A device paired with the server, whose customer confirms after 3 seconds. */
  async function demander(dialogue: string) {
    const [etablissement] = serveur.plateforme.etat.etablissements;
    // The code is created directly on the server object, which runs in the same process as the
    // test, then redeemed over HTTP as a device would.
    const code = serveur.plateforme.creerCode(etablissement!.id, "Caisse");
    const reponse = await fetch(`${serveur.adresse}/v1/appairage`, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ code }),
    });
    const { origin } = new URL(servie.adresse);
    // The page's own origin is written after the server's answer and so wins over any api in it:
    // the device then calls /v1 where the page is served.
    const poste = JSON.stringify({ ...((await reponse.json()) as object), api: origin });
    const localStorage = [
      { name: "mavek_poste", value: poste },
      // It holds what the others did until now.
      { name: "mavek_recu_le", value: String(Date.now()) },
    ];
    // Given to the context at its creation, so the pairing is in localStorage before the first
    // script of the page runs.
    const storageState = { cookies: [], origins: [{ origin, localStorage }] };
    const page = await ouvrir(dialogue, "", { storageState });
    await page.getByRole("radio", { name: "Mobile Money" }).click();
    await page.getByLabel("Téléphone du client").fill("677 11 22 33");
    await bouton(page, /^Envoyer la demande/).click();
    await page.getByText("En attente du client").waitFor();
    return page;
  }

  test("survives a reload: what the customer paid meanwhile is recorded, once", async () => {
    const page = await demander("comptoir");
    // Reloaded while the request is pending. The new page has lost its memory and must find the
    // request again in what the device stored.
    await page.reload();
    await page.getByText("En attente du client").waitFor();
    // The customer takes 3 seconds to confirm, and the answer must still be fetched and written,
    // hence a longer limit than the default.
    await expect.poll(() => fin(page), { timeout: 15_000 }).toBe("Soldée 8050, rendu 0");
    expect(await paiementsDe(page, "commande:comptoir")).toEqual([
      expect.objectContaining({
        mode: "momo",
        montant: 8_050,
        momo: expect.objectContaining({ operateur: "mtn" }),
      }),
    ]);
    // Nothing is left to wait for.
    await bouton(page, "table").click();
    await bouton(page, /^Valider le paiement/).waitFor();
  });

  test("isn't lost by a key or a tap outside, and warns when it is given up", async () => {
    const page = await demander("reglement");
    await page.keyboard.press("Escape");
    // The lower left corner of the 1366 × 860 screen, outside the window.
    await page.mouse.click(20, 800);
    await page.getByText("En attente du client").waitFor();
    await presserVu(bouton(page, "Fermer"));
    await page.getByText("Attente abandonnée.").waitFor();
    // Longer than the 3 seconds the customer takes, so a confirmation that still counted would
    // have been recorded by now.
    await page.waitForTimeout(4_000);
    // Filtered by customer, because the example data already holds a settlement of somebody else.
    expect((await lire(page, "reglement")).filter(({ clientId }) => clientId === "client:ngo")).toEqual([]);
    expect(await page.getByLabel("Téléphone du client").inputValue()).toBe("6 77 11 22 33");

    // More than the client owes is never asked of their phone.
    await page.getByLabel("Montant réglé").fill("12401");
    await bouton(page, /^Renvoyer la demande/).click();
    await page.getByText("Le montant dépasse ce que doit le client (12 400 F).").waitFor();
    await page.getByLabel("Montant réglé").fill("12400");
    await bouton(page, /^Renvoyer la demande|^Envoyer la demande/).click();
    await page.getByText("Règlement enregistré").waitFor();
    expect((await lire(page, "reglement")).filter(({ clientId }) => clientId === "client:ngo")).toHaveLength(
      1,
    );
  });

  test("whose payment the database refuses is recorded by a further press", async () => {
    const page = await demander("comptoir");
    // Set up while the customer's answer is still awaited, so the write that fails is the one of
    // the payment.
    await refuserEcriture(page);
    await page.getByText("Disque plein").waitFor();
    // The money has already been confirmed, so this press has to finish the recording and leave a
    // single payment.
    await bouton(page, "Valider le paiement · 8 050 F").click();
    await expect.poll(() => fin(page)).toBe("Soldée 8050, rendu 0");
    expect(await paiementsDe(page, "commande:comptoir")).toHaveLength(1);
  });
});

// These tests run on one page, in order: drawers, rights and documents left by one case are there
// for the next, so each case sets up what it needs again.
describe("cash that leaves a drawer", () => {
  let page: Page;
  beforeAll(async () => {
    page = await ouvrir("laveur", "sorties");
  });

  // Writes as another device and waits for relire before going on. The type is the part of the id
  // before the first colon: "fermeture:x" becomes a "fermeture". The name "Caisse 2" keeps these
  // documents out of sorties.
  const ecrire = (_id: string, champs: object) =>
    page.evaluate(
      (document) => baseOperations.bulkDocs([{ creeLe: new Date().toISOString(), ...document }]).then(relire),
      { _id, type: _id.split(":")[0], appareil: "Caisse 2", ...champs },
    );
  /** Another device fills the drawer, or empties it. */
  const remplirTiroir = async (montant: number) =>
    ecrire(`mouvement_caisse:${Math.random()}`, {
      sens: montant < 0 ? "sortie" : "entree",
      montant: Math.abs(montant),
      nature: "autre",
      sessionId: await page.evaluate(() => caisseOuverte()),
    });
  // Sets both rights together, because a return is governed by one of its own and the same case
  // list covers both.
  const accorder = (droit: "oui" | "non") =>
    page.evaluate(
      (niveau) =>
        regler({ droits: { caissier: { "caisse.sortie": niveau, "retour.effectuer": niveau } } }).then(
          relire,
        ),
      droit,
    );
  // A return is a document of its own type, so both types are read to find the cash that this page
  // has let out.
  const sorties = async () =>
    [...(await lire(page, "mouvement_caisse")), ...(await lire(page, "retour"))].filter(
      ({ appareil }) => appareil !== "Caisse 2",
    );

  // What differs from one window to the next; the test below runs the same course for all of them.
  interface Acte {
    /** Pressed in the window before its main button. */
    choix?: readonly string[];
    /**
     * The amount has to be typed, 5 000 F; the other windows come to the same sum by themselves.
     */
    saisi?: boolean;
    /** Asks for no code: whoever may not take cash out fetches somebody who may. */
    seul?: boolean;
    /** Opens on the screen of an open till only. */
    surCaisse?: boolean;
  }
  test.each<[string, Acte]>([
    ["sortie", { choix: ["Produits d’entretien"], saisi: true, surCaisse: true }],
    ["consigne", { choix: ["Le client rapporte des vides", "Ajouter un Casier"], surCaisse: true }],
    ["credit", { choix: ["Carte rendue"] }],
    ["laveur", {}],
    ["pourboires", { choix: ["Pourboires du jour"] }],
    ["caution", { choix: ["Salle rendue en bon état"] }],
    ["fournisseur", { choix: ["Espèces de la caisse"], saisi: true }],
    ["avance", { choix: ["Espèces de ma caisse"], saisi: true, seul: true }],
    ["salaire", { seul: true }],
    ["reservation", { choix: ["L’acompte est rendu", "Annulée par le client"] }],
    ["acompte", { choix: ["L’acompte est rendu", "Le client a renoncé"] }],
    ["retour", { choix: ["Rendre un Riz de plus", "Erreur de vente"] }],
  ])("%s: it needs an open till, enough in it and an approval, and leaves once", async (nom, acte) => {
    const { choix = [], saisi, seul, surCaisse } = acte;
    // Earlier cases left their own documents on this page, so the new one is found by what wasn't
    // there before.
    const avant = new Set((await sorties()).map(({ _id }) => _id));
    // The case before may have ended with the right withdrawn.
    await accorder("oui");
    if (!surCaisse) {
      const sessionId = await page.evaluate(() => caisseOuverte());
      // Closes the current session as if from the other device, so that the window has to offer
      // the opening of a till.
      await ecrire(`fermeture:${sessionId}`, { sessionId });
    }
    await page.evaluate((fenetre) => montrer(fenetre), nom);
    const dialogue = page.getByRole("dialog");
    await dialogue.waitFor();
    // Runs once before the till is opened and again after it. Choices that aren't visible or
    // enabled at that moment are skipped, since some appear only later.
    const choisir = async () => {
      for (const texte of choix) {
        const option = dialogue.getByRole("radio", { name: texte }).or(bouton(page, texte)).first();
        if ((await option.isVisible()) && (await option.isEnabled())) await option.click();
      }
    };
    if (!surCaisse) {
      // Where cash is only one of the ways, it is chosen first.
      await choisir();
      await bouton(page, "Ouvrir ma caisse").click();
      // Enter leads through the float and both phones to the button.
      for (const touche of ["0", "Enter", "0", "Enter", "0", "Enter", "Enter"])
        await page.keyboard.press(touche);
      // Its disappearance shows that the till is open; until then there is no drawer for the steps
      // below to empty.
      await bouton(page, "Ouvrir ma caisse").waitFor({ state: "detached" });
    }
    await choisir();
    // An exact label, because others may merely contain the word.
    if (saisi) await dialogue.getByLabel("Montant", { exact: true }).fill("5000");

    // Found by its style and not by its label, which differs between windows and changes when
    // approval is needed. The last match is taken.
    const valider = dialogue.locator(".bouton-principal, .bouton-destructif").last();
    // Takes out far more than the drawer holds, so the refusal is certain whatever the earlier
    // cases left in it.
    await remplirTiroir(-1_000_000);
    await valider.click();
    const refus = dialogue.getByText(/pas assez d’espèces|ne contient que/);
    await refus.first().waitFor();
    // It goes with its reason.
    await remplirTiroir(1_010_000);
    // 1 010 000 − 1 000 000 leaves 10 000 F more than at the start, enough for 5 000 F. The
    // message must go without another press.
    await expect.poll(() => refus.count()).toBe(0);

    // Withdrawn while the window is open, the right is no longer the person's.
    await accorder("non");
    // The button says something else: one reads it first.
    await presserVu(valider);
    if (seul) {
      await dialogue
        .getByText(/Une sortie d’espèces demande un gérant/)
        .first()
        .waitFor();
      await accorder("oui");
    } else {
      await dialogue.getByText("Un gérant doit saisir son code").waitFor();
      await dialogue.getByText("5 000 F", { exact: true }).first().waitFor();
      await page.keyboard.type(PIN_GERANT);
    }
    // Armed after the drawer and the rights are settled, so that none of those writes uses up the
    // refusal meant for the cash going out.
    await refuserEcriture(page);
    // Enter confirms the code just typed; a window that takes no code has its main button pressed
    // instead.
    await (seul ? valider.click() : page.keyboard.press("Enter"));
    await page.getByText("Disque plein").first().waitFor();
    // Two more presses after the failure, with no code typed again: the first must succeed and the
    // second add nothing.
    if (seul) await valider.dblclick();
    else for (let appui = 0; appui < 2; appui++) await page.keyboard.press("Enter");
    await dialogue.waitFor({ state: "detached" });
    // Exactly one new document after all those attempts, bearing the manager's id where a code was
    // given.
    expect((await sorties()).filter(({ _id }) => !avant.has(_id))).toEqual([
      expect.objectContaining({ montant: 5_000, ...(!seul && { valideParId: "utilisateur:grace" }) }),
    ]);
  });

  test("a guest who has paid is told when their departure couldn't be written, and the window closes", async () => {
    await page.evaluate(() => montrer("depart"));
    // Aimed at the stage of the stay, so the payment gets through and the step after it fails.
    await refuserEcriture(page, "sejour_etape");
    await bouton(page, "Valider le paiement · 5 000 F").click();
    await page.getByRole("dialog").waitFor({ state: "detached" });
    await page.getByText("Disque plein").waitFor();
    // The payment stays, and is written once, though the departure failed. Were the window still
    // open, the guest could be charged again.
    expect(await paiementsDe(page, "commande:1")).toHaveLength(1);
  });
});
