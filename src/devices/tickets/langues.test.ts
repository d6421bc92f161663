/*
 * Fills the ticket templates with sample data and checks what they would print in several
 * languages. One test looks for words cut by the layout and signs that a code page lacks; the
 * other swaps the English catalogue for runs of "x" to find words that bypass translation. Both go
 * through `ticketsEn`, which resets the modules, sets the language, loads the texts and only then
 * imports the templates. That order matters, because some labels are fixed when their module
 * loads.
 */
import { afterAll, expect, test, vi } from "vitest";
import type { Langue } from "@/core/i18n/traduire";
import type { BlocTicket } from "./blocTicket";
import { IDS_TABLES_CARACTERES, translitterer } from "./caracteres";
import { ticketEnTexte } from "./ticketEnTexte";

const LE = "2026-07-18T19:05:00Z";
/**
 * Seven digits make a wide amount, which leaves little room for the label beside it on 32 columns.
 */
const M = 1_250_000;

/** Every model of ticket, of which some hold as much as they can; labels are read in the language of the moment. */
async function modeles(): Promise<Record<string, BlocTicket[]>> {
  // Imported here and not at the head of the file: a static import would load the templates once,
  // before a language is chosen, and keep those labels for all the tests.
  const { donneesLocales } = await import("@/core/data/donneesLocales");
  const { reglagesEtablissement } = await import("@/core/settings/reglagesEtablissement");
  const { LIBELLES_MODES } = await import("@/core/settings/moyensPaiement");
  const { ticketAddition, ticketCaisse, ticketReglement, ticketRetour } = await import("./ticketVente");
  const { ticketBonStation } = await import("./ticketBonStation");
  const { ticketMouvementCaisse } = await import("./ticketMouvementCaisse");
  const { ticketRapportCaisse, ticketServiceStation } = await import("./ticketRapportCaisse");
  const { ticketRapportCloture, ticketRapportZ } = await import("./ticketRapportCloture");
  const { ticketCarteForfait, ticketDepot, ticketReleveArdoise } = await import("./ticketsClient");
  const { ticketEvenement, ticketMiseDeCote, ticketSejour } = await import("./ticketsReservation");

  const fiscalite = { tva: true, taux: 19, niu: "M01", rccm: "B12", telephone: "677 00 00 00" };
  const documents = { ticket: { pourboire: [5], serviceNonCompris: true } };
  // Writes the settings to the store and reads them back through the real function, so the samples
  // get the defaults the application would give. The store keeps what the last call wrote.
  const etablissement = (secteur: string) => {
    const parametres = { fuseau: "Africa/Douala" };
    donneesLocales.setState({
      parametres: [{ nom: "Awa", secteur, parametres, fiscalite, documents }] as never,
    });
    return reglagesEtablissement();
  };
  // The tuple follows the order of the sector names; `map` alone would type the result as an array
  // of unknown length.
  const [boutique, salon, restaurant] = ["commerce", "beaute", "restauration"].map(etablissement) as [
    ReturnType<typeof etablissement>,
    ReturnType<typeof etablissement>,
    ReturnType<typeof etablissement>,
  ];
  // One plain line with a quantity, and one with serial numbers, a warranty and a person, so the
  // optional details of a line are laid out too.
  const lignes = [
    { nom: "Castel", qte: 12, prix: 1250 },
    { nom: "Samsung", qte: 1, prix: 125_000, series: ["490154203237518", "R58N"], garantie: 12, pour: "Fru" },
  ];
  // Serves both as amounts by payment mode and, through its keys, as the list of modes for the
  // receipt.
  const modes = { especes: M, momo: M, carte: M, virement: M, cheque: M };
  const vente = { lignes, serveur: "Fru", brut: M, remise: 6000, net: M, client: { id: "c", nom: "Fru" } };
  // Holds the optional parts of a receipt together: packs, tax, savings, loyalty points. Its
  // payments are a cash one with money received and given back, then one for each of six modes,
  // seven in all.
  const ticket = {
    ...vente,
    creeLe: LE,
    numero: "AB-000001",
    forfaits: { montant: 4000, numeros: ["F-001"] },
    tva: { taux: 19, montant: M, ht: M },
    economies: 700,
    fidelite: { client: "Fru", utilises: 100, gagnes: 10, solde: 1200 },
    paiements: [
      { mode: "especes", montant: M, recu: M, rendu: M },
      ...Object.keys({ ...modes, ardoise: M }).map((mode) => ({ mode, montant: M })),
    ],
  };
  const caissier = "Fru";
  // `champs` is spread last, so a case can override the common ticket. The cast to `never` lets a
  // sample carry only some of the fields its type asks for.
  const recu = (champs: object) =>
    ticketCaisse({ ...ticket, ...champs } as never, restaurant, { caissier, duplicata: true });
  const bon = (station: string, table: string) =>
    ticketBonStation({
      station,
      table,
      serveur: "Fru",
      envoyeLe: LE,
      lignes: [{ qte: 2, nom: "Castel", pour: "Awa" }],
      reimpression: true,
    });
  // Without `nature` it is a tab being paid, with a positive rest; a prepayment or a deposit
  // passes a negative one, so the template meets both signs.
  const reglement = (nature?: "prepaiement" | "acompte") =>
    ticketReglement({
      etablissement: "Awa",
      nature,
      client: "Fru",
      montant: M,
      mode: LIBELLES_MODES.virement,
      reference: "TX9",
      caissier,
      date: LE,
      reste: nature ? -M : M,
    });
  // One sample for two papers: the mode "avoir" gives the credit note, "especes" the refund.
  const retour = (mode: string) =>
    ticketRetour(
      {
        numero: "R-1",
        creeLe: LE,
        mode,
        montant: M,
        motif: "Awa",
        ticketNumero: "AB",
        lignes,
        conso: [1],
      } as never,
      boutique,
      { caissier, client: "Fru", validePar: "Awa" },
    );
  const mouvement = {
    creeLe: LE,
    sens: "sortie",
    nature: "achat",
    montant: M,
    motif: "Awa",
    valideParId: "Fru",
  };
  // Merges the fields of several kinds of record, so the same object can fill any of the report's
  // lists; a template reads the fields it needs and ignores the rest.
  const fait = {
    ...mouvement,
    client: "Fru",
    table: "Awa",
    pour: "Fru",
    nom: "Castel",
    qte: 2,
    libelle: "Awa",
  };
  // Gives each name a list with that one record: `faits("entrees", "depenses")` is { entrees:
  // [fait], depenses: [fait] }.
  const faits = (...noms: string[]) => Object.fromEntries(noms.map((nom) => [nom, [fait]]));
  const z = {
    numero: 7,
    jour: "2026-07-18",
    depuis: LE,
    creeLe: LE,
    parId: "Fru",
    cumul: M,
    tva: ticket.tva,
  };
  const nombre = { nombre: 10, montant: M };
  const reservation = { numero: "EV-1", client: "Fru", caissier, lignes, total: M };
  const versements = [{ date: LE, mode: LIBELLES_MODES.especes, montant: 1_000 }];
  // A null `fin` stands for a pack without an end date, which the second card below uses.
  const forfait = (formule: string, fin: string | null) =>
    ticketCarteForfait(
      salon,
      {
        f: { numero: "F-1", nom: "Awa", formule, prestations: [{ produitId: "p", nom: "Awa", seances: 5 }] },
        debut: "2026-01-11",
        fin,
        restant: 3,
        restantPar: new Map(),
      } as never,
      "Fru",
    );
  // The lists are filled so that the sections of the report have something to print. `totaux` is a
  // proxy that answers `M` to any key, which spares listing the totals; a key read under a wrong
  // name gets `M` as well, so this sample says nothing about names.
  const rapport = {
    ...faits(
      "impayes",
      "tropPercus",
      "reductions",
      "annulations",
      "entrees",
      "prepayes",
      "remboursements",
      "depenses",
    ),
    encaissements: ["especes", "mtn", "orange", "momo"].map((canal) => ({ canal, attendu: M })),
    chiffres: { especes: { attendu: M } },
    ventes: {
      commande: M,
      ecarts: [{ libelle: "Awa", montant: -M }],
      vendu: M,
      retours: [fait],
      rendu: M,
      net: -M,
    },
    ecarts: [{ caissier: "Fru", montant: -300 }],
    mobile: [{ ...fait, canal: "orange" }],
    mobileParJour: [{ jour: "2027-07-01", mtn: M, orange: M, momo: 0 }],
    articles: [
      { nom: "Castel", qte: 2, total: M },
      { nom: "Castel", qte: 2, total: 0, diluant: true },
    ],
    avances: [{ ...fait, nature: "acompte" }, fait],
    avaries: ["casse", "peremption", "offert", "personnel", "vol", "autre"].map((motif) => ({
      quantite: 2,
      nom: "Castel",
      motif,
    })),
    especesRapportees: M,
    totaux: new Proxy({}, { get: () => M }),
  } as never;
  // The keys serve as messages in the assertions, so a failure tells which ticket it comes from. A
  // new template is covered by the tests only once it has an entry here.
  return {
    "receipt of a table": recu({ table: "Table 4" }),
    "receipt of a take-away order": recu({ table: "À emporter 012 · Fru", service: "emporter" }),
    "receipt of a shop": ticketCaisse({ ...ticket, table: "" } as never, boutique, { caissier }),
    bill: ticketAddition({
      ...vente,
      etablissement: restaurant,
      table: "Mesa 4",
      client: "Fru",
      caissier,
      paye: 1000,
    }),
    "bill of a shop": ticketAddition({ ...vente, etablissement: boutique, client: "Fru", paye: 0 }),
    "tab paid": reglement(),
    "card topped up": reglement("prepaiement"),
    "deposit paid": reglement("acompte"),
    "credit note": retour("avoir"),
    refund: retour("especes"),
    "bar slip": bon("bar", "Table 4"),
    "kitchen slip": bon("cuisine", "T4"),
    "slip of a station": bon("Awa", "Terrasse"),
    "cash out": ticketMouvementCaisse({
      etablissement: boutique,
      mouvement,
      caissier,
      validePar: "Awa",
    } as never),
    "cash in": ticketMouvementCaisse({
      etablissement: boutique,
      mouvement: { ...mouvement, sens: "entree", nature: "autre" },
      caissier,
    } as never),
    "till report": ticketRapportCaisse({
      caissier,
      bilan: {
        session: { creeLe: LE, fondInitial: M },
        modes,
        rembourse: modes,
        nbRetours: 1,
        encaisse: M,
        ardoisesReglees: M,
        ardoises: M,
        prepayes: M,
        mouvements: [mouvement],
        entrees: M,
        sorties: M,
        attendues: M,
      },
      fin: LE,
      comptees: M,
      // The samples use names as ids, so the lookup can return what it is given.
      nom: (id: string) => id,
      note: "Awa",
      soldes: [{ libelle: "MTN", ouverture: M, mouvements: -M, frais: M, attendu: M, cloture: M, ecart: -M }],
    } as never),
    "shift of a station": ticketServiceStation({
      station: "Awa",
      nom: "Fru",
      duree: "8 h",
      bilan: {
        quart: { station: "s", creeLe: LE },
        jusqua: LE,
        articles: 200,
        bons: 90,
        montant: M,
        minutesMoyennes: 12,
        retards: 3,
        top: [{ ...fait, montant: M }],
      },
    } as never),
    ...Object.fromEntries(
      [false, true].map((mensuel) => [
        `closing report${mensuel ? " of a month" : ""}`,
        ticketRapportCloture(rapport, restaurant, { titre: "Awa", mensuel, valeurPertes: M }),
      ]),
    ),
    "Z report": ticketRapportZ(
      {
        ...z,
        ventes: { ttc: M, additions: 4, remises: nombre, annulations: nombre },
        retours: { ...nombre, modes: { avoir: M, especes: M } },
        modes: { ...modes, ardoise: M },
        prepaye: M,
        reglements: modes,
        avances: M,
        tickets: [],
        sessions: [
          { caissierId: "Fru", ouverture: LE, fond: M, entrees: M, sorties: M, attendues: M, comptees: M },
        ],
        ouvertes: nombre,
      } as never,
      restaurant,
      (id) => id,
      true,
    ),
    "tab statement": ticketReleveArdoise({
      etablissement: "Awa",
      client: "Fru",
      telephone: "677",
      du: M,
      ecritures: [{ date: LE, libelle: "AB", montant: M, solde: M }],
    }),
    "drop-off": ticketDepot({
      ...reservation,
      date: "18/07",
      objet: "Awa",
      reference: "LT",
      mesures: "82",
      probleme: "Awa",
      etat: "Awa",
      accessoires: "Awa",
      promisLe: "18/07",
      total: M,
      verse: 1_000,
      ardoise: 1_000,
      reste: 1_000,
      rappel: "Awa",
    }),
    "pack card": forfait("seances", "2026-07-11"),
    "pack card without an end": forfait("choix", null),
    layaway: ticketMiseDeCote({ ...reservation, date: LE, echeance: "2026-08-18", versements }),
    event: ticketEvenement({
      ...reservation,
      titre: "Awa",
      salle: "Awa",
      quand: "18/07",
      remise: 1_000,
      versements,
      caution: M,
      prochaine: { date: "2026-08-01", montant: M },
    }),
    stay: ticketSejour({
      ...reservation,
      chambre: "101",
      arrivee: "18/07",
      depart: "20/07",
      remise: 1_000,
      paiements: versements,
    }),
  };
}

/** Labels are built when their modules load. */
async function ticketsEn(langue: Langue, preparer: () => Promise<void>) {
  // After the reset, the import gives a new `traduire` module, shared by whatever is imported
  // next. The language must be set on that one: set on an instance loaded earlier, it would not
  // reach the templates.
  vi.resetModules();
  const { definirLangue } = await import("@/core/i18n/traduire");
  definirLangue(langue);
  // Loads the texts before `modeles` imports the templates, whose labels would otherwise be built
  // without them.
  await preparer();
  return Object.entries(await modeles());
}
// Drops the modules left in the language of the last test.
afterAll(() => vi.resetModules());

/**
 * Walks arrays and objects to any depth and keeps the strings. Numbers and booleans have no values
 * to list and give nothing, so `gras: true` adds no text.
 */
const textes = (valeur: unknown): string[] =>
  typeof valeur === "string" ? [valeur] : Object.values(valeur ?? {}).flatMap(textes);
/**
 * The kind of block is taken out, since `t` is not printed. Upper case on both sides keeps a
 * template or layout that changes the case from counting as a lost word.
 */
const textesDe = (blocs: readonly BlocTicket[]): string[] =>
  blocs.flatMap(({ t: _, ...bloc }) => textes(bloc)).map((texte) => texte.toUpperCase());
/**
 * `\s` also matches no-break spaces, so an amount grouped with them counts as several words, here
 * and in the printed lines alike.
 */
const mots = (texte: string) => texte.split(/\s+/).filter(Boolean);

test.each(["fr", "en", "es", "pt"] as const)("no word is cut, and all signs print: %s", async (langue) => {
  // The catalogues come in two parts, and the tickets need both before their modules load.
  const tickets = await ticketsEn(langue, async () => {
    const { chargerCatalogues } = await import("@/core/i18n/catalogues");
    await chargerCatalogues("debut");
    await chargerCatalogues("suite");
  });
  for (const [nom, blocs] of tickets) {
    const dits = textesDe(blocs);
    // The two widths `colonnesImprimante` can return: 32 for 58 mm paper, 48 for any other.
    for (const colonnes of [32, 48]) {
      const lignes = ticketEnTexte(blocs, colonnes).toUpperCase().split("\n");
      // A word cut in two leaves two pieces in this set and not itself, which is how the check
      // below finds it.
      const imprimes = new Set(lignes.flatMap(mots));
      // An exact match says two things: no line runs over the paper, and at least one uses its
      // full width.
      expect(Math.max(...lignes.map(({ length }) => length)), nom).toBe(colonnes);
      expect(
        dits.flatMap(mots).filter((mot) => !imprimes.has(mot)),
        nom,
      ).toEqual([]);
    }
    // `translitterer` writes "?" for a sign without a fallback. A real question mark would look
    // the same, so neither the labels nor the samples may contain one.
    for (const table of IDS_TABLES_CARACTERES)
      expect(
        dits.filter((texte) => translitterer(texte, table).includes("?")),
        nom,
      ).toEqual([]);
  }
});

test("nothing but what people typed stays in French", async () => {
  const tickets = await ticketsEn("en", async () => {
    const { CHARGEURS_CATALOGUES } = await import("@/core/i18n/catalogues");
    const { ajouterCatalogue } = await import("@/core/i18n/traduire");
    // A language of its own, in which every word is made of "x".
    const enX = (cle: string) =>
      cle.replace(/¦.*|\{\w+\}|\p{L}/gu, (lettre) =>
        /^\p{L}$/u.test(lettre) ? "x" : lettre[0] === "¦" ? "" : lettre,
      );
    // Keys are the French texts, so the keys of the English catalogues are enough. Names in braces
    // are kept, or the values could not be filled in: "Total du mois : {total}" becomes "xxxxx xx
    // xxxx : {total}". What follows a "¦" in a key is dropped. A text that never went through
    // `traduire` keeps its letters and stands out.
    for (const part of Object.values(CHARGEURS_CATALOGUES))
      for (const [chemin, charger] of Object.entries(part))
        if (chemin.includes("/en/"))
          ajouterCatalogue(
            "en",
            Object.fromEntries(Object.keys((await charger()).textes).map((cle) => [cle, enX(cle)])),
          );
  });
  // Matched against whole words in upper case: the runs of "x", the names typed in the samples, a
  // few acronyms, and the months of the sample dates. A new name in the samples has to be added
  // here.
  const saisis = /^(X+|AWA|FRU|CASTEL|SAMSUNG|TERRASSE|NIU|RCCM|IMEI|MTN|JAN.*|JUL.*|AUG.*)$/;
  // Only runs of three letters or more are looked at, so short codes pass: "LT" is too short, and
  // "TX9" stops at its digit and leaves "TX".
  for (const [nom, blocs] of tickets)
    expect(
      textesDe(blocs)
        .flatMap((texte) => texte.match(/\p{L}{3,}/gu) ?? [])
        .filter((mot) => !saisis.test(mot)),
      nom,
    ).toEqual([]);
});
