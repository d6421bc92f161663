/*
 * Tests the settings forms of an establishment, from the values they open with to what they store,
 * along with the QR cards of the tables and the sample receipts. The save tests follow one path:
 * take opening values, change a few, then apply the difference to settings that may have moved on
 * since. That is how they show that two devices don't undo each other. The current settings are
 * shared state set by `reglerEssai`, so a test sets them before reading them, and they are reset
 * after each one.
 */
import { espacesSimples } from "@/core/settings/montants";
import "@/core/data/navigateurEssai";
import { afterEach, describe, expect, it } from "vitest";
import { SECTEURS } from "@/core/access/tables/secteurs";
import type {
  MoyenPaiement,
  ParametresEtablissement,
  ReglagesTresorerie,
} from "@/core/data/documents/parametres";
import { listesEssai } from "@/core/data/listesEssai";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { reglerEssai } from "@/core/settings/reglagesEssai";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import type { Imprimante } from "@/devices/output/imprimantes";
import { MODELES_TICKET } from "@/devices/tickets/reglagesTicket";
import { ticketEnTexte } from "@/devices/tickets/ticketEnTexte";
import { appliquerRegle } from "@/domain/catalogue/gestion/regle";
import { enregistrerEtablissement } from "@/domain/settings/gestionReglages";
import { motsDuMetier } from "@/domain/settings/motsMetier";
import { lignesTicketEssai } from "../hardware/essaiImprimante";
import {
  changementFiche,
  changerPays,
  prixRelu,
  type ValeursFiche,
  valeursFiche,
  verifierFiche,
} from "./formulaireFiche";
import { documentsSaisis, valeursTicket, verifierTicket } from "./formulaireTicket";
import {
  changerMoyens,
  changerTresorerie,
  type ValeursTresorerie,
  valeursTresorerie,
} from "./formulaireTresorerie";
import { cartonsQrTables, lienCarte } from "./lienCarte";
import { ticketDemo } from "./ticketDemo";

// Called without settings, it takes back what the test set; otherwise the next test would start
// from another one's country or trade.
afterEach(() => reglerEssai());

/**
 * The complete, valid establishment that most cases start from. They spread it and replace parts
 * instead of changing it, since it is shared.
 */
const CM: ParametresEtablissement = {
  nom: "Chez Awa",
  secteur: "restauration",
  modules: ["restauration"],
  parametres: { pays: "CM", fuseau: "Africa/Douala", devise: "XAF", finJournee: 6, historique: 30 },
  fiscalite: { tva: true, taux: 19.25, niu: "", rccm: "", mention: "", identifiant: "" },
};

/**
 * Sets the settings first, then reads them back through `reglagesEtablissement`, so the sheet
 * opens as the application would show it, with defaults in place of what isn't stored.
 */
function ouvrir(parametres: ParametresEtablissement = CM): ValeursFiche {
  reglerEssai(parametres);
  return valeursFiche(reglagesEtablissement());
}

/** The settings as the rule of the house stores them after a save of the sheet. */
function enregistrer(stockes: ParametresEtablissement, avant: ValeursFiche, apres: ValeursFiche) {
  // A fixed author, time and id, so that a save gives the same result at each run.
  const contexte = {
    parId: "utilisateur:awa" as const,
    maintenant: "2027-01-01T00:00:00Z",
    appareil: "",
    // Gives the same id at each call, which suits a rule that updates one existing record.
    nouvelId: () => "1",
  };
  // Set again because `stockes` may be newer than what the sheet was opened on, as in the test
  // with two owners.
  reglerEssai(stockes);
  // The rule works on a catalogue, so the stored settings go in as its single settings record.
  const catalogue = listesEssai({ parametres: [{ ...stockes, type: "parametres" }] });
  const { fiches } = appliquerRegle(
    enregistrerEtablissement,
    catalogue,
    changementFiche(avant, apres, stockes),
    contexte,
  );
  // With one settings record in the catalogue, the first record that the rule returns is read as
  // the saved settings.
  return fiches[0] as ParametresEtablissement;
}

describe("the establishment's sheet", () => {
  it.each([
    { cas: "a Cameroonian number without its code", champs: { whatsapp: "699112233" } },
    { cas: "the eight digits of a Togolese number", champs: { pays: "TG", whatsapp: "90112233" } },
    { cas: "eight digits in Cameroon", champs: { whatsapp: "90112233" }, refuse: "whatsapp" },
    { cas: "a foreign number with its code", champs: { whatsapp: "+22890112233" } },
    { cas: "one address twice", champs: { emails: "Awa@Exemple.cm; awa@exemple.cm" } },
    {
      cas: "six addresses",
      champs: { emails: "a@b.cm b@b.cm c@b.cm d@b.cm e@b.cm f@b.cm" },
      refuse: "emails",
    },
    { cas: "an address without a domain", champs: { emails: "awa@exemple" }, refuse: "emails" },
    { cas: "a VAT of 30 %", champs: { taux: 30 } },
    { cas: "a VAT above 30 %", champs: { taux: 30.01 }, refuse: "taux" },
    { cas: "no rate while VAT is charged", champs: { taux: undefined }, refuse: "taux" },
    { cas: "no rate without VAT", champs: { taux: undefined, tva: false } },
    { cas: "a name of spaces", champs: { nom: "  " }, refuse: "nom" },
    { cas: "half a currency code", champs: { devise: "QA" }, refuse: "devise" },
  ])("answers $cas", ({ champs, refuse }) => {
    // The sheet is valid before `champs` is laid over it, so an error can come only from the
    // case's own fields. The cases go in pairs around a limit: 30 passes and 30.01 doesn't; eight
    // digits pass for Togo and not for Cameroon.
    const erreurs = verifierFiche({ ...ouvrir(), ...champs });
    // An accepted field may be missing or present with no error; only the names that carry one are
    // kept.
    const refuses = Object.entries(erreurs).flatMap(([nom, erreur]) => (erreur ? nom : []));
    // Compares the whole list, so a case also fails when a second field is refused along with the
    // expected one.
    expect(refuses).toEqual(refuse ? [refuse] : []);
  });

  it("takes over what a country brings, and keeps the mention that the owner wrote", () => {
    // `changerPays` returns only the fields that the country decides; the spread leaves the rest
    // of the sheet as it was.
    const angola = { ...ouvrir(), ...changerPays(ouvrir(), "AO") };
    expect(angola).toMatchObject({ fuseau: "Africa/Luanda", devise: "AOA", taux: 14, identifiant: "" });
    // Angola brings a mention of its own. The next two lines tell the cases apart: still the
    // country's text, it goes with the move to Senegal; rewritten as "Merci", it stays.
    expect(angola.mention).not.toBe("");
    expect(changerPays(angola, "SN").mention).toBe("");
    expect(changerPays({ ...angola, mention: "Merci" }, "SN").mention).toBe("Merci");
  });

  it.each([
    { vers: "AO", lu: ["650 F", "6,50 Kz"] },
    { vers: "MZ", lu: ["650 F", "6,50 MT"] },
    // The two francs are worth the same, and read the same.
    { vers: "SN", lu: undefined },
  ])("tells how prices would read in $vers, when some exist", ({ vers, lu }) => {
    // Only the sheet in hand moves to the new country. The stored settings stay Cameroonian, so
    // `monnaie` below is still the old currency, which the comparison needs.
    const fiche = { ...ouvrir(), ...changerPays(ouvrir(), vers) };
    const { monnaie } = reglagesEtablissement();
    // The free product comes first on purpose: a price of 0 shows nothing of a change of currency,
    // so the example must come from the 650 one. The stored number doesn't change, only its
    // reading: 650 is "650 F" without decimals and "6,50 Kz" with two.
    const produits = listesEssai({
      produits: [
        { nom: "Eau", prix: 0 },
        { nom: "Soda", prix: 650 },
      ],
    }).produits;
    const exemple = prixRelu(fiche, monnaie, produits);
    // The `&&` lets a missing example through as `undefined`, which is what the case of the two
    // francs expects.
    expect(exemple && [exemple.avant, exemple.apres].map(espacesSimples)).toEqual(lu);
    // With only the free product left there is no price to show, whatever the country.
    expect(prixRelu(fiche, monnaie, produits.slice(0, 1))).toBeUndefined();
  });

  it("sends only what was changed: two owners don't undo each other", () => {
    // Both owners open the sheet at this point, before either saves.
    const depart = ouvrir();
    // The first owner changes the end of the day from 6 to 4 and enters a tax number, stored in
    // capitals.
    const finie = enregistrer(CM, depart, { ...depart, finJournee: 4, niu: "m0123a" });
    expect(finie).toMatchObject({ parametres: { finJournee: 4 }, fiscalite: { niu: "M0123A" } });
    // The second save starts from the same old sheet, where the day still ends at 6 and the tax
    // number is empty. Those fields equal their opening values, so they aren't sent, and the 4 and
    // "M0123A" already stored survive. The town loses its outer spaces.
    const ensemble = enregistrer(finie, depart, { ...depart, ville: " Kribi ", whatsapp: "+237699112233" });
    expect(ensemble).toMatchObject({
      nom: "Chez Awa",
      ville: "Kribi",
      parametres: { finJournee: 4, whatsapp: "+237699112233", devise: "XAF" },
      fiscalite: { niu: "M0123A", taux: 19.25 },
    });
  });

  it("stores what it showed of a new establishment, so that no device guesses it from its own clock", () => {
    // Only a name is stored; the country, currency and end of day on the sheet are defaults.
    const depart = ouvrir({ nom: "Chez Awa" });
    // The owner touches the time zone alone, yet the country, currency and end of day are expected
    // in the result as well: a first save also fixes the defaults shown.
    const { parametres } = enregistrer({ nom: "Chez Awa" }, depart, { ...depart, fuseau: "Africa/Lome" });
    expect(parametres).toMatchObject({ pays: "CM", fuseau: "Africa/Lome", devise: "XAF", finJournee: 6 });
  });

  it("forgets the currency's own look once the owner takes the changes back", () => {
    const stockes = { ...CM, parametres: { ...CM.parametres, formatDevise: { symbole: "FCFA" } } };
    const depart = ouvrir(stockes);
    expect(depart.formatDevise).toEqual({ symbole: "FCFA" });
    // A symbol made of a space counts as none, and the whole `formatDevise` must go, not stay
    // behind as an empty object.
    const { parametres } = enregistrer(stockes, depart, { ...depart, formatDevise: { symbole: " " } });
    expect(parametres?.formatDevise).toBeUndefined();
  });
});

describe("the treasury", () => {
  // The common starting point of both devices, with no balance yet. The day passed here is the one
  // a balance takes when none is chosen.
  const depart = valeursTresorerie({ categories: ["Gaz", "Eau"], frais: { momo: 1 } }, "2027-01-01");
  // Returns a function that still awaits the stored treasury, so a change can be prepared on one
  // state and applied to another.
  const changer = (champs: Partial<ValeursTresorerie>) => changerTresorerie(depart, { ...depart, ...champs });

  it("keeps what another device changed meanwhile", () => {
    // The other device saves first: it adds "Glace" and a card fee. The means of payment are there
    // to show that a change to the treasury leaves them alone.
    const ailleurs = changer({ categories: ["Gaz", "Eau", "Glace"], fraisCarte: 2.5 })({
      categories: ["Gaz", "Eau"],
      frais: { momo: 1 },
      moyens: [{ id: "especes", mode: "especes", actif: true }],
    });
    // Prepared from `depart`, so without "Glace" in sight: it removes "Gaz", adds "Transport",
    // clears the Mobile Money fee and enters a bank balance of 0.
    const ici = changer({ categories: ["Eau", "Transport"], fraisMomo: undefined, banque: 0 })(ailleurs);
    // "Glace" stays because this device never removed it, and "Gaz" goes because it did. The
    // cleared fee leaves no key while the other device's 2.5 remains, and the balance of 0 is
    // stored as an amount, not taken for an empty field.
    expect(ici).toEqual({
      categories: ["Eau", "Glace", "Transport"],
      frais: { carte: 2.5 },
      soldes: { banque: { montant: 0, le: "2027-01-01" } },
      moyens: [{ id: "especes", mode: "especes", actif: true }],
    });
  });
});

describe("the means of payment", () => {
  // The means of payment as they are by default, read once while the tests are collected and used
  // as the common base of the changes.
  const depart = moyensPaiement();
  // Sums up a list for comparison: the given name or else the id, then " -" when it isn't
  // accepted. One array of strings thus checks names, order and state together.
  const noms = (tresorerie: ReglagesTresorerie) =>
    tresorerie.moyens?.map(({ id, nom, actif }) => `${nom ?? id}${actif ? "" : " -"}`);
  const ajoute = (id: string, nom: string) => ({ id, nom, mode: "momo" as const, actif: true });

  it("take the changes of two devices: names, order, what is accepted and what was added", () => {
    // The cast says that the first three exist. `autres` holds the transfer, the cheque and the
    // slate, which neither device touches.
    const [especes, momo, carte, ...autres] = depart as [MoyenPaiement, MoyenPaiement, MoyenPaiement];
    // This device renames the second, stops accepting the card and adds one at the end, without
    // moving any.
    const ailleurs = changerMoyens(depart, [
      especes,
      { ...momo, nom: " Flooz " },
      { ...carte, actif: false },
      ...autres,
      ajoute("m-a", "Wave"),
    ]);
    // This one puts Mobile Money first and adds its own, knowing nothing of the new name or of the
    // refused card.
    const ici = changerMoyens(depart, [momo, especes, carte, ...autres, ajoute("m-b", "T-Money")]);
    // The new name comes trimmed, at the place the other device gave it, and the card is off: both
    // changes to the same list hold.
    const attendus = ["Flooz", "especes", "carte -", "virement -", "cheque -", "ardoise"];
    // Applied in one order here and in the reverse order on the next line. The result must be the
    // same, down to the place of the two additions, so that it doesn't depend on who saves first.
    expect(noms(ici(ailleurs({})))).toEqual([...attendus, "T-Money", "Wave"]);
    expect(noms(ailleurs(ici({})))).toEqual([...attendus, "T-Money", "Wave"]);
    // This change removes instead of adding: what was in the opening list and is missing from the
    // new one must go. The opening list is what `ici` stored, so "m-b" and the card are removed
    // with the rest.
    const sans = changerMoyens(ici({}).moyens ?? [], [especes, momo]);
    expect(noms(sans(ici({})))).toEqual(["especes", "momo"]);
  });
});

describe("the QR codes of the tables", () => {
  // The angle brackets and the space are there on purpose: the name must be escaped in the page,
  // and the code encoded in the link.
  const qr = { etablissement: "Chez <Awa>", code: "a b", commandes: false };
  // Cuts the page at the start of each card and drops what comes before the first, so the length
  // of the result is the number of cards.
  const cartons = (tables: { nom: string; jeton: string }[]) =>
    cartonsQrTables({ ...qr, tables })
      .split('class="carton"')
      .slice(1);

  it("stand one on each table, or alone where there is none", () => {
    const tables = cartons([
      { nom: "Véranda 1", jeton: "Véranda 1" },
      { nom: "Table 12", jeton: "Table 12" },
    ]);
    expect(tables).toHaveLength(2);
    // "Véranda 1" gets the word "Table" in front. "Table 12" already has it, and the brackets
    // around it on the next line rule out "Table Table 12".
    expect(tables[0]).toContain("Table Véranda 1");
    expect(tables[1]).toContain(">Table 12<");
    expect(tables[0]).toContain("Chez &lt;Awa&gt;");
    expect(tables[0]).not.toBe(tables[1]);
    // Without tables a single card comes out, with no table on it; `autre` being undefined proves
    // that there is no second.
    const [seul, autre] = cartons([]);
    expect([seul?.includes('class="table"'), autre]).toEqual([false, undefined]);
    // The space becomes %20 and the "é" its two UTF-8 bytes, so the menu page reads back the exact
    // token.
    expect(lienCarte("a b", "Véranda 1")).toMatch(/\/menu\.html\?c=a%20b&t=V%C3%A9randa%201$/);
  });
});

describe("the receipt settings", () => {
  it("store nothing for what stays as the application has it, and give back what they stored", () => {
    // `toEqual` overlooks keys whose value is undefined, so what counts here is that no default
    // ends up stored with a value.
    expect(documentsSaisis(valeursTicket())).toEqual({ ticket: {} });
    // Fills in each part of the receipt, `false` included, so that one lost on the way through the
    // form would show.
    const ticket = {
      modele: "commerce" as const,
      logo: false,
      message: "Merci",
      messageMoment: { texte: "Joyeux Noël !", jusquau: "2027-12-31" as const },
      qr: { lien: "https://exemple.cm", legende: "Suivez-nous" },
      pourboire: [5, 15],
      serviceNonCompris: true,
      echange: "Sous 7 jours",
    };
    // Two different things are called logo: the picture, stored beside the ticket, and the
    // ticket's own switch that prints it or not.
    const documents = { logo: "data:image/png;base64,AA==", ticket };
    expect(documentsSaisis(valeursTicket(documents))).toEqual(documents);
  });

  it.each([
    { lien: "", refuse: false },
    { lien: " HTTPS://exemple.cm/avis ", refuse: false },
    { lien: "exemple.cm", refuse: true },
    { lien: "https://", refuse: true },
    { lien: "https://exemple .cm", refuse: true },
  ])("judge the link '$lien'", ({ lien, refuse }) => {
    // An empty link is accepted, as the QR code is optional. Otherwise a scheme and a host are
    // needed; capitals in the scheme and spaces around the link pass, a space inside doesn't. `!!`
    // reduces the message to whether there is one.
    expect(!!verifierTicket({ ...valeursTicket(), lien }).lien).toBe(refuse);
  });

  it("show every sector a sale of its own trade, in the currency of the country", () => {
    const modeles = SECTEURS.map(({ id, modules }) => {
      // The parameters are replaced, not completed: with only the currency given, the amounts must
      // come out in kwanzas with two decimals.
      reglerEssai({ ...CM, secteur: id, modules: [...modules], parametres: { devise: "AOA" } });
      const exemple = { caissier: "Awa", addition: true, creeLe: "2027-01-01T12:00:00Z" };
      const texte = ticketEnTexte(ticketDemo(reglagesEtablissement(), exemple));
      expect(texte).toMatch(/TVA/);
      // Gives the position of the total found on the receipt, from 0 to 2, or -1 when none of the
      // three is there.
      return ["12 500,00 Kz", "21 000,00 Kz", "7 800,00 Kz"].findIndex((net) => texte.includes(net));
    });
    // As many different totals as there are models means that each has a sample sale of its own.
    expect(new Set(modeles).size).toBe(Object.keys(MODELES_TICKET).length);
    // Needed beside the count: a -1 would pass for one more distinct value and could hide a
    // missing sale.
    expect(modeles).not.toContain(-1);
  });

  it("never speak to a shop or a pharmacy as to a bar", () => {
    // Only the name and the width are filled in; the double cast makes this partial printer
    // acceptable to the type.
    const imprimante = { nom: "Caisse", largeur: 80 } as Partial<Imprimante> as Imprimante;
    // The last sector is the control: a restaurant must match the pattern, which proves that the
    // other four stay clear of words it really finds.
    const dits = ["mode", "sante", "electronique", "batiment", "restauration"].map((secteur) => {
      reglerEssai({ ...CM, secteur });
      const reglages = reglagesEtablissement();
      const tickets = [
        ticketDemo(reglages, { caissier: "Awa", addition: false, creeLe: "2027-01-01T12:00:00Z" }),
        lignesTicketEssai(reglages, imprimante),
      ].map((blocs) => ticketEnTexte(blocs));
      // Puts together the vocabulary of the trade, the sample receipt and the printer's test page,
      // so that one search covers all three.
      return `${JSON.stringify(motsDuMetier(secteur))} ${tickets.join(" ")}`;
    });
    // Ignores case and also matches inside longer words, so a new shop text that merely contains
    // "pain" or "glace" would fail the test.
    const duBar = /bières?|poulet|citrons?|glace|chef de rang|pain/i;
    expect(dits.map((dit) => duBar.test(dit))).toEqual([false, false, false, false, true]);
  });
});
