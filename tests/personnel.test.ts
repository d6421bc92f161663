/*
 * Drives the staff pages in a browser against a terrain opened anew for each test, and checks both
 * what the pages show and what the server received. The clock is set on the server, and facts that
 * would take weeks to build up, such as clockings, absences and advances, are written straight
 * into its operations. The scenarios go from a hiring to paid salaries, through a day's planning
 * and roll call on a phone, to a month's pay that is split, corrected or overtaken. Each step
 * leans on the state left by the one before, above all where the clock moves.
 */
import type { Locator, Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Employe, Paie, ReglementPaie } from "@/core/data/documents/personnel";
import { decalerJour, joursOuvres, listeJours } from "@/core/settings/jours";
import { verifierVue } from "./outils/accessibilite";
import { marteler, milieu } from "./outils/marteler";
import { aller, autreAction, bouton, fenetre, presserVu, TELEPHONE } from "./outils/page";
import { seConnecter } from "./outils/session";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeEach(async () => {
  terrain = await ouvrirTerrain();
});
// The optional call covers an opening that failed, when there is nothing to close.
afterEach(() => terrain?.fermer());

/** Devices follow the server's clock. */
const nousSommes = (instant: string) => terrain.serveur.definirDecalage(Date.parse(instant) - Date.now());

/** From Monday to Friday. */
const JOURS = listeJours("2027-06-01", "2027-06-30").filter(
  (jour) => joursOuvres(jour, decalerJour(jour)) === 2,
);

/** Somebody who clocks each of these days from 8 to 16 in Douala. */
function employe(nom: string, salaire: Employe["salaire"], jours = JOURS): object[] {
  // The id comes from the lower-cased name, so a test can write employe:bruno by hand in an
  // advance or an absence. Two people of one test can't share a name.
  const employeId = `employe:${nom.toLowerCase()}`;
  // Instants are in UTC and Douala is one hour ahead: the 07:00 and 15:00 passed below are 8 and
  // 16 there. Name, day and direction together keep the ids apart.
  const pointage = (sens: string, jour: string, heure: string) => ({
    _id: `pointage:${nom}-${jour}-${sens}`,
    type: "pointage",
    employeId,
    sens,
    par: "code",
    creeLe: `${jour}T${heure}:00.000Z`,
  });
  // The employee comes first, then two clockings for each day. An empty list of days leaves the
  // employee alone, and the last test counts on finding it at index 0.
  return [
    {
      _id: employeId,
      type: "employe",
      creeLe: "2026-01-05T08:00:00.000Z",
      nom,
      poste: "Salle",
      contrat: { type: "cdi", debut: "2026-01-05" },
      salaire,
    },
    ...jours.flatMap((jour) => [pointage("arrivee", jour, "07:00"), pointage("depart", jour, "15:00")]),
  ];
}

/**
 * Writes without going through a page, as if the documents came from another device. The cast lets
 * through documents that don't carry every field of their type.
 */
const recevoir = (...documents: object[]) => terrain.operations().ecrire(documents as never[]);
/**
 * The text may stand anywhere in the row, so a name must not be part of what another row shows.
 */
const ligne = (page: Page, nom: string) => page.getByRole("main").getByRole("row").filter({ hasText: nom });

test("a cook is hired and planned, comes late, and twelve people get their pay of June to the franc", async () => {
  nousSommes("2027-06-15T09:00:00Z");
  const gerant = await terrain.entrer("joel", TELEPHONE);
  await aller(gerant, "#/personnel");
  await gerant.getByText("Ajoutez votre équipe").waitFor();
  await bouton(gerant, "Nouvel employé").first().click();
  // A locator is looked up again at each use, which is why this one still serves after the reload
  // further down.
  const fiche = fenetre(gerant, "Nouvel employé");
  // Sent empty on purpose: the message has to name the three missing fields, and the photo is not
  // among them.
  await fiche.getByRole("button", { name: "Ajouter l’employé" }).click();
  await fiche.getByText(/À corriger.: Nom et prénom, Poste, Salaire de base/).waitFor();
  await fiche.getByLabel("Nom et prénom").fill("Nadège Talla");
  await fiche.getByLabel("Poste", { exact: true }).fill("Cuisinière");
  await fiche.getByLabel("Salaire de base").fill("300000");
  // Kept as a function because a file input loses its file on reload, so the same choice is made
  // twice.
  const choisirPhoto = () =>
    fiche.getByLabel("Photo", { exact: true }).setInputFiles({
      name: "nadege.png",
      mimeType: "image/png",
      buffer: Buffer.from(
        "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==",
        "base64",
      ),
    });
  await choisirPhoto();
  await bouton(gerant, "Changer la photo").waitFor();
  await verifierVue(gerant);
  // The text comes back after a cut, the photo is chosen again.
  await gerant.reload();
  // The reload asks for a new session. After it only the photo is given again, so the hiring
  // succeeds only if name, post and salary really came back.
  await seConnecter(gerant, "joel");
  await aller(gerant, "#/personnel");
  await fiche.getByText("Reprise de votre saisie").waitFor();
  await choisirPhoto();
  await bouton(gerant, "Changer la photo").waitFor();
  await fiche.getByRole("button", { name: "Ajouter l’employé" }).click();
  const panneau = fenetre(gerant, "Nadège Talla");
  await panneau.getByText("En poste").waitFor();
  await panneau.locator("img").waitFor();
  await verifierVue(gerant);
  await panneau.getByRole("button", { name: "Fermer" }).click();

  await gerant.getByRole("tab", { name: "Planning" }).click();
  await gerant.getByRole("tab", { name: "mer. 16" }).click();
  await bouton(gerant, /^Nadège Talla, mercredi 16 juin 2027/).click();
  // The proposed hours are accepted as they are. The lateness checked the next day is counted from
  // them.
  await fenetre(gerant, /Nadège Talla/)
    .getByRole("button", { name: "Valider" })
    .click();
  await bouton(gerant, "Enregistrer le planning").click();
  await gerant.getByText("Planning enregistré").waitFor();
  // The plan has to reach the server before the clock moves on, as another user's page will read
  // it from there.
  await expect.poll(() => terrain.recus("planning").length).toBe(1);

  // The application chose this id, so it is read from what the server received. She is the only
  // employee at this point.
  const [cuisiniere] = terrain.recus<Employe>("employe");
  nousSommes("2027-06-16T09:00:00Z");
  // 07:25 UTC is 08:25 in Douala, and 25 minutes late means that the accepted slot starts at
  // 08:00.
  recevoir({
    _id: "pointage:nadege",
    type: "pointage",
    employeId: cuisiniere!._id,
    sens: "arrivee",
    par: "code",
    creeLe: "2027-06-16T07:25:00.000Z",
  });
  const matin = await terrain.entrer("awa");
  await aller(matin, "#/personnel");
  await matin.getByText("Arrivé à 08:25 · 25 min de retard").waitFor();

  // June is over, so the whole month can be paid. Nine people by the month, one by the day, one by
  // the hour and the cook make the twelve of the button below.
  nousSommes("2027-07-01T08:00:00Z");
  const parMois = ["Alice", "Bruno", "Chantal", "David", "Esther", "Flore", "Guy", "Hawa", "Issa"];
  recevoir(
    ...parMois.flatMap((nom) => employe(nom, { montant: 300_000, periode: "mois" })),
    ...employe("Jean", { montant: 5_000, periode: "jour" }, JOURS.slice(0, 20)),
    ...employe("Karim", { montant: 600, periode: "heure" }),
    {
      _id: "absence:alice",
      type: "absence",
      employeId: "employe:alice",
      nature: "permission",
      du: "2027-06-03",
      au: "2027-06-05",
      jours: 3,
      payee: false,
      creeLe: "2027-06-02T08:00:00.000Z",
    },
    {
      _id: "session:joel",
      type: "session",
      caissierId: "utilisateur:joel",
      fondInitial: 200_000,
      creeLe: "2027-07-01T07:00:00.000Z",
    },
    {
      _id: "avance_salaire:bruno",
      type: "avance_salaire",
      employeId: "employe:bruno",
      montant: 20_000,
      mode: "momo",
      creeLe: "2027-06-20T08:00:00.000Z",
    },
  );
  const paie = await terrain.entrer("joel");
  // No month is picked: on 1 July the tab has to open on June, where all these clockings lie.
  await aller(paie, "#/personnel?onglet=paie");
  await ligne(paie, "Karim").waitFor();
  await verifierVue(paie);

  // What is typed changes the line at once.
  await ligne(paie, "Chantal").click();
  const chantal = fenetre(paie, "Paie de Chantal");
  // The dot in these patterns stands for the thousands separator, whichever kind of space the page
  // uses.
  await chantal
    .getByText(/267.270 F/)
    .first()
    .waitFor();
  await chantal.getByRole("button", { name: "Ajouter" }).first().click();
  // Typed into whatever has the focus: adding a line must put the cursor in its label by itself.
  await paie.keyboard.type("Rendement");
  await chantal.getByRole("textbox", { name: "Montant" }).fill("10000");
  // 300,000 of salary and 10,000 of bonus. Only the total before deductions moves by the full
  // amount, see the net below.
  await chantal
    .getByText(/310.000 F/)
    .first()
    .waitFor();
  await verifierVue(paie);
  await chantal.getByRole("button", { name: "Fermer" }).click();

  await bouton(paie, "Valider les 12 paies").click();
  await paie.getByText("Paies validées").waitFor();
  // Keyed by employee, so the order in which the pays arrive doesn't count.
  const nets = () =>
    Object.fromEntries(terrain.recus<Paie>("paie").map(({ employeId, ligne: { net } }) => [employeId, net]));
  // A full month at 300,000 leaves 267,270. Bruno's advance takes off exactly 20,000, giving
  // 247,270. Chantal's bonus of 10,000 adds only 8,756 once deductions are made, and Alice's three
  // unpaid days cost her 30,311.
  await expect.poll(nets).toEqual({
    "employe:alice": 236_959,
    "employe:bruno": 247_270,
    "employe:chantal": 276_026,
    "employe:david": 267_270,
    "employe:esther": 267_270,
    "employe:flore": 267_270,
    "employe:guy": 267_270,
    "employe:hawa": 267_270,
    "employe:issa": 267_270,
    "employe:jean": 92_146,
    "employe:karim": 97_049,
    [cuisiniere!._id]: 144_683,
  });

  await ligne(paie, "Nadège Talla").click();
  await bouton(paie, "Verser le salaire").click();
  // The double click must pay once: the single cash movement expected at the end would otherwise
  // have a twin.
  await bouton(paie, "Confirmer le versement").dblclick();
  await fenetre(paie, "Paie de Nadège Talla").getByText("Salaire versé.").waitFor();
  await presserVu(fenetre(paie, "Paie de Nadège Talla").getByRole("button", { name: "Fermer" }));
  await ligne(paie, "David").click();
  await bouton(paie, "Verser le salaire").click();
  await bouton(paie, "Confirmer le versement").click();
  // The drawer opened with 200,000 and the cook took 144,683, so 55,317 is left for a pay of
  // 267,270. The refusal keeps the window open, and the mode is changed there.
  await paie.getByText("Le tiroir ne contient pas assez d’espèces.").waitFor();
  await fenetre(paie, /Verser/)
    .getByRole("radio", { name: "Mobile Money" })
    .click();
  await bouton(paie, "Confirmer le versement").click();
  await fenetre(paie, "Paie de David").getByText("Salaire versé.").waitFor();
  await expect
    .poll(() =>
      terrain.recus<ReglementPaie>("paie_reglement").map(({ mode, montant }) => `${mode} ${montant}`),
    )
    .toEqual(expect.arrayContaining(["especes 144683", "momo 267270"]));
  // The array must match in length too: one movement for the cash salary, none for the one paid by
  // Mobile Money.
  expect(terrain.recus("mouvement_caisse")).toMatchObject([{ montant: 144_683, categorie: "Salaires" }]);
});

test("a phone shows the whole team of a day, to plan it and to clock it in", async () => {
  nousSommes("2027-06-29T07:00:00Z");
  const noms = ["Alice", "Bruno", "Chantal", "David", "Esther", "Flore"];
  // Without clockings, so that any clocking the server receives later comes from the page.
  recevoir(...noms.flatMap((nom) => employe(nom, { montant: 300_000, periode: "mois" }, [])));
  const page = await terrain.entrer("joel", TELEPHONE);
  /** Without scrolling. */
  const verifierEnVue = async (dernier: Locator) => {
    // A hidden element has no box, and the test then fails here. Otherwise its bottom edge must
    // not go below the top of the last navigation on the page.
    const { y, height } = (await dernier.boundingBox())!;
    const navigation = (await page.getByRole("navigation").last().boundingBox())!;
    expect(y + height).toBeLessThanOrEqual(navigation.y);
  };

  await aller(page, "#/personnel?onglet=planning");
  await page.getByRole("tab", { name: "mer. 30" }).click();
  const flore = bouton(page, /^Flore, mercredi 30 juin/);
  await verifierEnVue(flore);
  await flore.click();
  await bouton(page, "10:00–18:00").click();
  await bouton(page, "Valider").click();
  await page.getByRole("listitem").filter({ hasText: "Flore" }).getByText("10:00–18:00").waitFor();
  await verifierVue(page);
  await bouton(page, "Enregistrer le planning").click();
  // Matching arrays have the same length, so this also says that nobody but Flore was planned.
  await expect
    .poll(() => terrain.recus("planning"))
    .toMatchObject([{ creneaux: [{ employeId: "employe:flore", jour: "2027-06-30", debut: "10:00" }] }]);

  await page.getByRole("tab", { name: /Présences/ }).click();
  await page.getByRole("tab", { name: "Appel du jour" }).waitFor();
  // A warning about the clock takes the room of two.
  await verifierEnVue(page.getByRole("listitem").filter({ hasText: "Esther" }));
  const appel = page.getByRole("listitem").filter({ hasText: "Flore" });
  // The menu is only opened and closed again: Escape must leave the row ready for the arrival.
  await appel.getByRole("button", { name: "Autres actions" }).click();
  await page.getByRole("menuitem", { name: "Noter une absence de Flore" }).waitFor();
  await page.keyboard.press("Escape");
  // Three times: nobody leaves as they come.
  await marteler(page, await milieu(appel.getByRole("button", { name: "Arrivée" })), [250, 250]);
  await appel.getByRole("button", { name: "Départ" }).waitFor();
  await expect
    .poll(() => terrain.recus("pointage"))
    .toMatchObject([{ employeId: "employe:flore", sens: "arrivee", par: "responsable" }]);

  // Looked at once more after the poll, which stops at the first match and would not see a second
  // clocking come in later.
  expect(terrain.recus("pointage")).toHaveLength(1);
  await bouton(page, "Nouvel employé").click();
  const fiche = page.getByRole("dialog");
  await fiche.getByLabel("Profil de connexion").selectOption({ index: 1 });
  // The name comes from the chosen profile. Three letters in a row are enough to show that the
  // field was filled.
  await expect.poll(() => fiche.getByLabel("Nom et prénom").inputValue()).toMatch(/\p{L}{3}/u);
});

test("a raise pays from its day on, what was typed for a month stays, and a departure is taken back", async () => {
  nousSommes("2027-06-29T09:00:00Z");
  const [chantal, david, emma] = ["Chantal", "David", "Emma"].map(
    (nom) => employe(nom, { montant: 300_000, periode: "mois" }, [])[0],
  );
  // David has already left and Emma starts in mid-month; the spread keeps the rest of each record
  // and replaces only that part.
  recevoir(
    chantal!,
    { ...david, sortie: { date: "2027-06-10", motif: "Abandon de poste" } },
    { ...emma, contrat: { type: "cdi", debut: "2027-06-16" } },
  );
  const page = await terrain.entrer("joel", TELEPHONE);
  await aller(page, "#/personnel?onglet=effectif");
  await ligne(page, "Chantal").click();
  await fenetre(page, "Chantal").getByRole("button", { name: "Modifier", exact: true }).click();
  const fiche = fenetre(page, "Modifier la fiche de Chantal");
  await fiche.getByLabel("Salaire de base").fill("360000");
  const depuis = fiche.getByLabel("Ce salaire vaut à partir du");
  // The proposed date is the first of the current month, which would raise the whole of June.
  await expect.poll(() => depuis.inputValue()).toBe("01/06/2027");
  await depuis.fill("");
  // Digits alone, as on a phone's keypad: the field has to read them as 16/06/2027, which the text
  // after saving confirms.
  await depuis.pressSequentially("16062027");
  await verifierVue(page);
  await fiche.getByRole("button", { name: "Enregistrer" }).click();
  await fenetre(page, "Chantal")
    .getByText(/360.000 F par mois · à partir du 16 juin 2027/)
    .waitFor();
  await fenetre(page, "Chantal").getByRole("button", { name: "Fermer" }).click();

  await page.getByRole("tab", { name: /Partis/ }).click();
  await ligne(page, "David").click();
  await bouton(page, "Modifier le départ").click();
  await bouton(page, "Annuler le départ").click();
  await fenetre(page, "David").getByText("En poste").waitFor();
  await fenetre(page, "David").getByRole("button", { name: "Fermer" }).click();

  await page.getByRole("tab", { name: "Paie" }).click();
  await ligne(page, "Emma").click();
  await fenetre(page, "Paie d’Emma")
    .getByText(/Embauche le 16 juin 2027/)
    .waitFor();
  await fenetre(page, "Paie d’Emma").getByRole("button", { name: "Fermer" }).click();
  await ligne(page, "Chantal").click();
  const paie = fenetre(page, "Paie de Chantal");
  // June splits into 15 days at 300,000 a month and 15 at 360,000: 150,000 + 180,000 = 330,000.
  await paie
    .getByText(/330.000 F/)
    .first()
    .waitFor();
  await paie.getByRole("button", { name: "Ajouter" }).first().click();
  await paie.getByRole("textbox", { name: "Montant" }).fill("10000");
  await paie.getByRole("button", { name: "Fermer" }).click();
  // The bonus has not been validated, yet it must outlive the reload: the row then shows 330,000 +
  // 10,000.
  await page.reload();
  await seConnecter(page, "joel");
  await aller(page, "#/personnel?onglet=paie");
  await ligne(page, "Chantal")
    .getByText(/340.000 F/)
    .waitFor();
  // The wait is set up before the click, or a quick download could be missed.
  const fichier = page.waitForEvent("download");
  await autreAction(page, "Exporter");
  expect((await fichier).suggestedFilename()).toMatch(/csv$/);
  // Leaving the month with typed amounts pending asks first. Going on with the typing keeps the
  // bonus in place for the conflict below.
  await bouton(page, "Mois précédent").click();
  await bouton(page, "Continuer la saisie").click();

  const employeId = "employe:chantal";
  // The same pay validated from elsewhere, with no bonus in it, while this page still holds 10,000
  // for it. The page must name the person concerned and keep the amount in sight instead of
  // dropping it silently.
  const validee = { employeId, mois: "2027-06", primes: [], brut: 330_000, net: 300_000 };
  recevoir({
    _id: "paie:ailleurs",
    type: "paie",
    creeLe: "2027-06-29T09:30:00Z",
    mois: "2027-06",
    employeId,
    ligne: validee,
  });
  await page.getByText(/sans les primes ou retenues que vous aviez saisies.*Chantal/).waitFor();
  await ligne(page, "Chantal").click();
  await paie.getByText(/Saisi trop tard pour cette paie.*10.000.F/).waitFor();
});
