/*
 * Checks the stay writers from booking to departure, often with two devices that write apart and
 * are then replicated. A test opens a device, writes through the stay functions, and reads the
 * result back through the store, as a followed stay and its bill's accounts. `ouvrirAppareil`
 * decides which device the next reads and writes touch, so it comes before them. After changes
 * made apart, the tests replicate first and call `alignerVentes` next, before they compare totals,
 * bill lines or tickets.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test } from "vitest";
import { ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { charger } from "@/core/data/magasin";
import { type ChampsSejour, comptesSejour, departMaintenant, vueSejours } from "@/domain/bookings/sejours";
import { appliquerRegle } from "@/domain/catalogue/gestion/regle";
import { annulationsArticles, lignesActives } from "@/domain/orders/etatsLignes";
import { enregistrerEtablissement } from "@/domain/settings/gestionReglages";
import { lire } from "../baseEssai";
import { classerEvinces } from "../evinces";
import { enregistrerPaiement } from "../orders/paiementsEssai";
import { alignerVentes } from "./dossiers";
import { arriveeSejour, creerSejour, departSejour, modifierSejour, ouvrirNoteSejour } from "./sejours";

const AWA = "utilisateur:awa" as const;
const APPAREILS = ["caisse", "depot"] as const;
const ID = "sejour:1";
const FUSEAU = "Africa/Douala";
/**
 * 17:00 UTC on the first day of the stay, so an arrival at this moment falls after the planned
 * 13:00 and before the departure.
 */
const moment = { aujourdhui: "2099-06-10", maintenant: "2099-06-10T17:00:00.000Z", fuseau: FUSEAU } as const;

/**
 * Three nights, from the 10th to the 13th, at 20,000 each: the stay is worth 60,000 without tax.
 * The amounts expected below start from this.
 */
const champs: ChampsSejour = {
  chambreId: "ressource:101",
  client: { nom: "Paul" },
  arrivee: "2099-06-10T13:00:00.000Z",
  depart: "2099-06-13T11:00:00.000Z",
  formule: "nuit",
  prix: 20_000,
  source: "direct",
};

afterEach(viderAppareils);

async function magasin() {
  await charger();
  return donneesLocales.getState();
}
/**
 * Takes the first stay of the view, so it serves while the test has one stay. Tests that create
 * `sejour:2` look stays up by `_id` from then on.
 */
const suivi = async () => vueSejours(await magasin())[0]!;
const comptes = async () => comptesSejour(await magasin(), await suivi(), FUSEAU);
/**
 * Each payment gets a newly drawn id, so two payments of the same amount on one bill count as two.
 */
const payer = (commandeId: string, montant: number) =>
  enregistrerPaiement(
    { mode: "especes", montant, sessionId: "session:1", parId: AWA, commandeId } as never,
    undefined,
    tirerId("paiement"),
  );

// The deposit opens the bill at one desk while the other, which hasn't heard of it, records the
// arrival. Both derive the order's id from the stay's id, so after replication the two steps name
// the same bill.
test("a guest received at two desks out of touch has one bill, which follows the stay", async () => {
  ouvrirAppareil("caisse");
  await creerSejour({ ...champs, numero: "R-0001" }, AWA, ID);
  await repliquerAppareils(APPAREILS);
  ouvrirAppareil("caisse");
  await payer(await ouvrirNoteSejour(await suivi(), AWA), 10_000);
  ouvrirAppareil("depot");
  await arriveeSejour(await suivi(), moment, AWA);
  // Read again after the arrival, because `avant` has to be the stay as it stands now: the change
  // is worked out between `avant` and `apres`.
  const vu = await suivi();
  await modifierSejour(ID, { avant: vu, apres: { ...vu, depart: "2099-06-14T11:00:00.000Z" } }, AWA);
  await repliquerAppareils(APPAREILS);
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    await alignerVentes(await magasin());
    expect(await suivi()).toMatchObject({ statut: "enCours" });
    // Leaving on the 14th makes four nights: 4 × 20,000 = 80,000. The 10,000 paid at the other
    // desk counts on both.
    expect(await comptes()).toMatchObject({ total: 80_000, paye: 10_000 });
  }
  expect(lignesActives(await magasin(), (await suivi()).commandeId ?? "")).toHaveLength(1);
});

test("two desks that each change a stay tell no tax as cancelled", async () => {
  // The tax is put in the base of each device in turn, before the stay exists, so both desks know
  // it when they draw up the bill.
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    const taxeSejour = { montant: 500, parPersonne: true };
    await baseCatalogue.put({ _id: "parametres:etablissement", type: "parametres", taxeSejour } as never);
  }
  ouvrirAppareil("caisse");
  await creerSejour({ ...champs, numero: "R-0001" }, AWA, ID, "arrivee");
  await repliquerAppareils(APPAREILS);
  // Each desk changes a different field from the same starting stay. Both changes have to survive
  // replication: two people from one, two nights from the other.
  for (const [appareil, change] of [
    ["caisse", { personnes: 2 }],
    ["depot", { depart: "2099-06-12T11:00:00.000Z" }],
  ] as const) {
    ouvrirAppareil(appareil);
    const vu = await suivi();
    await modifierSejour(ID, { avant: vu, apres: { ...vu, ...change } }, AWA);
  }
  await repliquerAppareils(APPAREILS);
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    await alignerVentes(await magasin());
  }
  // Each desk may have written bill lines while aligning, so a second replication brings them
  // together before the cancellations are read.
  await repliquerAppareils(APPAREILS);
  const donnees = await magasin();
  // Two nights at 20,000 plus 2 nights × 2 people × 500 of tax: 40,000 + 2,000 = 42,000.
  expect(await comptes()).toMatchObject({ total: 2 * 20_000 + 2 * 2 * 500 });
  const nommee = ({ ligneId }: { ligneId: string }) => indexerParId(donnees.lignes).get(ligneId)?.nom;
  // One cancelled article, for the night given up. The tax lines were replaced as well, but must
  // not show up here as something cancelled.
  expect(annulationsArticles(donnees).map(nommee)).toEqual(["Nuitée · ?"]);
});

test("a stay keeps the tax that its bill began with", async () => {
  ouvrirAppareil("caisse");
  // Applies the settings rule to the store's data and puts the resulting records straight into the
  // catalogue, so the tax can change between two stays.
  const taxer = async (montant: number, parPersonne = false) => {
    const maintenant = new Date().toISOString();
    const contexte = { parId: AWA, maintenant, appareil: "", nouvelId: () => "1" };
    const demande = { taxeSejour: { montant, parPersonne } };
    const { fiches } = appliquerRegle(enregistrerEtablissement, await magasin(), demande, contexte);
    await baseCatalogue.bulkDocs(fiches as never[]);
  };
  // Moves the departure to the 14th, which makes four nights, and aligns the bill before reading
  // its total. The stay is read again after the change, as the copy in `vu` still has the old
  // dates.
  const prolonger = async (id: `sejour:${string}`) => {
    const vu = vueSejours(await magasin()).find(({ _id }) => _id === id)!;
    await modifierSejour(id, { avant: vu, apres: { ...vu, depart: "2099-06-14T11:00:00.000Z" } }, AWA);
    await alignerVentes(await magasin());
    const [sejour] = vueSejours(await magasin()).filter(({ _id }) => _id === id);
    return comptesSejour(await magasin(), sejour!, FUSEAU).total;
  };
  await creerSejour({ ...champs, numero: "R-0001" }, AWA, ID, "arrivee");
  await taxer(500);
  await creerSejour({ ...champs, numero: "R-0002", personnes: 2 }, AWA, "sejour:2", "arrivee");
  // Both on the same day.
  await taxer(2_000);
  await taxer(500, true);
  // The first bill began without tax and stays at 80,000. The second began under 500 a night, not
  // per person, and gets 4 × 500 = 2,000 despite its two guests; the last setting would have given
  // 4 × 2 × 500 = 4,000.
  expect([await prolonger(ID), await prolonger("sejour:2")]).toEqual([80_000, 80_000 + 4 * 500]);
});

test("a guest who leaves early has paid the nights they used, and what was paid ahead stays earned", async () => {
  ouvrirAppareil("caisse");
  const commandeId = await creerSejour({ ...champs, numero: "R-0001" }, AWA, ID, "arrivee");
  await payer(commandeId, 10_000);
  const matin = { maintenant: "2099-06-11T10:00:00.000Z", fuseau: FUSEAU };
  const partir = async () => departSejour(await suivi(), matin, AWA);
  // One night used out of three: the bill would fall from 60,000 to 20,000, a drop of 40,000.
  expect(departMaintenant(await magasin(), await suivi(), matin)).toMatchObject({
    baisse: 40_000,
  });
  // The stay is shortened even though the departure doesn't go through: 20,000 less the 10,000
  // paid leaves 10,000 due, so no ticket is made and the guest remains `enCours`.
  expect(await partir()).toBeUndefined();
  expect(await comptes()).toMatchObject({ total: 20_000, reste: 10_000 });
  expect(await suivi()).toMatchObject({ statut: "enCours" });
  await payer(commandeId, 10_000);
  // A second departure on a bill already closed has to give a ticket of the same amount, not fail
  // or charge again.
  for (let essai = 0; essai < 2; essai++) expect((await partir())?.ticket).toMatchObject({ net: 20_000 });
  expect(await suivi()).toMatchObject({ statut: "parti", solde: 20_000 });

  const tout = await creerSejour({ ...champs, numero: "R-0002" }, AWA, "sejour:2", "arrivee");
  await payer(tout, 60_000);
  const second = vueSejours(await magasin()).find(({ _id }) => _id === "sejour:2")!;
  // All three nights were paid ahead, so nothing drops: 20,000 for the night used and 40,000 kept
  // still make 60,000.
  expect(departMaintenant(await magasin(), second, matin)).toMatchObject({ baisse: 0 });
  await departSejour(second, matin, AWA);
  // The base now holds a ticket for each of the two stays, so the right one is picked by its
  // order.
  const [ticket] = (await lire<{ commandeId: string }>("ticket")).filter((un) => un.commandeId === tout);
  expect(ticket).toMatchObject({
    net: 60_000,
    lignes: [
      { nom: "Nuitée · ?", prix: 20_000, qte: 1 },
      { nom: "Acompte conservé · Séjour R-0002", prix: 40_000 },
    ],
  });
});

test("a guest seen off at two desks out of touch leaves one deposit, with the nights that it goes with", async () => {
  ouvrirAppareil("caisse");
  const commandeId = await creerSejour({ ...champs, numero: "R-0001" }, AWA, ID, "arrivee");
  await payer(commandeId, 60_000);
  await repliquerAppareils(APPAREILS);
  for (const [rang, appareil] of APPAREILS.entries()) {
    ouvrirAppareil(appareil);
    // The first desk sees the guest off on the 11th, after one night with 40,000 kept; the second
    // on the 12th, after two nights with 20,000 kept. Either way the bill is 60,000, but mixing
    // the nights of one with the deposit of the other would give a wrong sum.
    const maintenant = `2099-06-1${1 + rang}T10:00:00.000Z`;
    await departSejour(await suivi(), { maintenant, fuseau: FUSEAU }, AWA);
  }
  // Two rounds, so that what a desk writes while settling the first one reaches the other, which
  // then settles again with it.
  for (let tour = 0; tour < 2; tour++) {
    await repliquerAppareils(APPAREILS);
    for (const appareil of APPAREILS) {
      ouvrirAppareil(appareil);
      await magasin();
      await classerEvinces();
      await alignerVentes(await magasin());
    }
  }
  const notes = [];
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    expect(await comptes()).toMatchObject({ total: 60_000, paye: 60_000, tropPercu: 0 });
    // Both desks closed the bill, so a ticket marked with `doublonDe` is left out; exactly one
    // must remain.
    const tickets = (await magasin()).tickets.filter(({ doublonDe }) => !doublonDe);
    expect(tickets).toMatchObject([{ net: 60_000 }]);
    const note = lignesActives(await magasin(), commandeId).map(({ prix, qte }) => prix * qte);
    // The bill's lines must match those of the ticket that remains, amount by amount and in order,
    // not just in total.
    expect(note).toEqual(tickets[0]?.lignes.map(({ prix, qte }) => prix * qte));
    notes.push(note);
  }
  expect(notes[1]).toEqual(notes[0]);
});
