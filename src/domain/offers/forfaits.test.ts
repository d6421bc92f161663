/*
 * Checks that what is left of a sold package is worked out from the sales documents. One fixture
 * builds a small store: a sale line carrying the package, then one line and one package discount
 * per use. The tests pass that store to the tracking functions and compare sessions left, state,
 * excess uses and money value. Dates, texts and numbering are checked directly, without a store.
 */
import { describe, expect, it } from "vitest";
import type { Validite } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import type { ForfaitVendu } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import {
  appliquerForfait,
  decrireForfait,
  finValidite,
  forfaitsClients,
  forfaitsVendus,
  libelleFinForfait,
  numeroForfait,
  presetValidite,
  seancesEnTrop,
  texteValidite,
  valeurUtilisee,
} from "./forfaits";

/**
 * By default 5 + 3 = 8 sessions, which at the fixture's price of 80,000 makes 10,000 a session;
 * the figures expected below rest on this.
 */
const forfait = (champs: Partial<ForfaitVendu> = {}): ForfaitVendu => ({
  forfaitId: "forfait:1",
  numero: "F-0001",
  clientId: "awa",
  nom: "Détente",
  formule: "seances",
  prestations: [
    { produitId: "massage", nom: "Massage", seances: 5 },
    { produitId: "manucure", nom: "Manucure", seances: 3 },
  ],
  ...champs,
});
/**
 * The prestations keep their own 5 and 3, but with the formula "choix" only the top-level count is
 * used.
 */
const auChoix = (seances: number) => forfait({ formule: "choix", seances });

/** One package sold on 10 January 2024, and the sessions used since: product and quantity. */
const vendu = (
  f: ForfaitVendu,
  prises: [string, number][] = [],
  champs: Parameters<typeof listesEssai>[0] = {},
) =>
  listesEssai({
    lignes: [
      { _id: "vente", commandeId: "c", qte: 1, prix: 80000, forfait: f, creeLe: "2024-01-10T10:00:00.000Z" },
      ...prises.map(([produitId], i) => ({
        _id: `l${i}`,
        commandeId: "d",
        produitId,
        nom: produitId,
        prix: 15_000,
      })),
    ],
    remises: prises.map(([, qte], i) => ({
      commandeId: "d",
      forfait: { venteId: "vente", numero: "F-0001", lignes: [{ ligneId: `l${i}`, qte, valeur: 0 }] },
    })),
    ...champs,
  });
/**
 * Noon UTC falls on the same day in Douala, so `jour` is the local day that the state is judged
 * on. `paye` answers for whichever order is asked about.
 */
const suivi = (donnees: ReturnType<typeof vendu>, jour = "2024-01-11", paye = true) =>
  forfaitsVendus(donnees, `${jour}T12:00:00.000Z`, "Africa/Douala", () => paye)[0];

it("ends by the calendar", () => {
  const cas: [Jour, Validite, Jour][] = [
    ["2024-01-31", { nombre: 1, unite: "mois" }, "2024-02-29"],
    ["2023-01-31", { nombre: 1, unite: "mois" }, "2023-02-28"],
    ["2024-02-29", { nombre: 1, unite: "an" }, "2025-02-28"],
    ["2024-03-10", { nombre: 2, unite: "semaine" }, "2024-03-24"],
    ["2024-12-15", { nombre: 3, unite: "mois" }, "2025-03-15"],
    ["2024-12-31", { nombre: 1, unite: "jour" }, "2025-01-01"],
  ];
  // The end is exclusive: it is the first day without cover. Months are clamped to their last day,
  // so 31 January plus one month gives 29 February in 2024 and 28 February in 2023.
  for (const [jour, validite, fin] of cas) expect(finValidite(jour, validite)).toBe(fin);
  // The label shows the last usable day, the one before `fin`.
  expect(libelleFinForfait({ fin: "2024-03-15" })).toBe("jusqu’au 14 mars");
  // No validity matches the preset "sans" because both sides compare as undefined; a duration
  // outside the list falls back to "autre".
  expect(
    [undefined, { nombre: 3, unite: "mois" }, { nombre: 5, unite: "an" }].map((v) =>
      presetValidite(v as Validite),
    ),
  ).toEqual(["sans", "3-mois", "autre"]);
  expect(texteValidite({ nombre: 1, unite: "mois" })).toBe("1 mois");
});

describe("a package sold", () => {
  it("counts what is left, by service or among all", () => {
    // Six massages against five held: only 5 are taken, leaving 8 − 5 = 3. The sixth doesn't eat
    // into the manicures.
    expect(suivi(vendu(forfait(), [["massage", 6]]))).toMatchObject({
      total: 8,
      restant: 3,
      valeurSeance: 10000,
    });
    // Among all, 4 leave 6, and the next 7 can take only those 6, so the count stops at 0 rather
    // than going negative.
    expect(
      suivi(
        vendu(auChoix(10), [
          ["massage", 4],
          ["manucure", 7],
        ]),
      ),
    ).toMatchObject({ restant: 0, etat: "epuisee" });
    const annulations = [{ ligneId: "l0" }];
    // Cancelling the line that used the sessions gives all 4 back.
    expect(suivi(vendu(auChoix(4), [["massage", 4]], { annulations }))).toMatchObject({
      restant: 4,
      etat: "active",
    });
  });

  it("tells the sessions that two devices out of touch have both taken", () => {
    const deuxFois = vendu(forfait(), [
      ["massage", 4],
      ["massage", 3],
      ["manucure", 1],
    ]);
    // The first use takes 4 massages, the second only the 1 left, and the manicure 1: 8 − 6 = 2.
    expect(suivi(deuxFois)?.restant).toBe(2);
    // Only the later use is in excess: 2 sessions at the line's own price of 15,000, not at the
    // package's 10,000 a session.
    expect(seancesEnTrop(deuxFois)).toMatchObject([
      { ligneId: "l1", enTrop: 2, impaye: 30_000, f: { clientId: "awa" } },
    ]);
    expect(seancesEnTrop(vendu(auChoix(2), [["massage", 2]]))).toEqual([]);
  });

  it("tells a session taken on one device while another gave the package back", () => {
    // The share of the price not refunded tells how many sessions stay paid: 70,000 of 80,000
    // keeps 1 of 8, and 60,000 keeps 2. The result is also capped by the sessions taken by then,
    // so a refund of 72,000 with no use leaves 0, although 0.8 would round to 1.
    const rendu = (prix: number) => ({
      retours: [{ lignes: [{ ligneId: "vente", nom: "", qte: 1, prix }] }],
    });
    const prises: [string, number][] = [
      ["massage", 1],
      ["manucure", 1],
    ];
    const enTrop = (f: ForfaitVendu, prix: number) =>
      seancesEnTrop(vendu(f, prises, rendu(prix))).map(({ ligneId, impaye }) => [ligneId, impaye]);
    // The price of one session was kept, then that of two.
    for (const f of [forfait(), auChoix(8)]) {
      expect(enTrop(f, 70_000)).toEqual([["l1", 15_000]]);
      expect(enTrop(f, 60_000)).toEqual([]);
    }
    // Sold at 10 % off, and given back whole.
    expect(suivi(vendu(forfait(), [], rendu(72_000)))?.restant).toBe(0);
  });

  it("gets back the session of an article that comes back, once the money paid for others did", () => {
    const prises: [string, number][] = [["massage", 2]];
    const restant = (rendues: number) => {
      const retours = [{ lignes: [{ ligneId: "l0", nom: "", qte: rendues, prix: 0 }] }];
      return suivi(vendu(auChoix(4), prises, { retours }))?.restant;
    };
    // No unit of the line counts as paid with money here, so each returned unit frees one session:
    // 4 − 2 = 2, then 3, then 4.
    expect([0, 1, 2].map(restant)).toEqual([2, 3, 4]);
  });

  it("is worth less by each session used, down to nothing", () => {
    const utilisee = (prises: [string, number][]) => {
      const donnees = vendu(forfait(), prises);
      // Relies on the fixture putting the package line first.
      return valeurUtilisee(donnees, donnees.lignes[0]!);
    };
    expect(
      [
        [],
        [["massage", 1]],
        [
          ["massage", 5],
          ["manucure", 3],
        ],
      ].map((prises) => utilisee(prises as never)),
    ).toEqual([0, 10_000, 80_000]);
  });

  it("is paid, valid, used up, or taken back", () => {
    const semaine = { validite: { nombre: 1, unite: "semaine" } } as const;
    const limite = vendu(forfait(semaine));
    expect(suivi(limite, "2024-01-16")?.etat).toBe("active");
    // Sold on the 10th for one week, it ends on the 17th, which is already outside.
    expect(suivi(limite, "2024-01-17")?.etat).toBe("expiree");
    // Being unpaid outranks being expired.
    expect(suivi(limite, "2024-01-17", false)?.etat).toBe("a-regler");
    const epuise = vendu(forfait({ ...semaine, formule: "choix", seances: 1 }), [["massage", 1]]);
    // Expiry outranks having no session left.
    expect(suivi(epuise, "2024-01-17")?.etat).toBe("expiree");
    // Cancellation comes before everything, even an unpaid order.
    expect(
      suivi(vendu(forfait(), [], { annulations: [{ ligneId: "vente" }] }), "2024-01-11", false)?.etat,
    ).toBe("annulee");
    const retours = [{ lignes: [{ ligneId: "vente", nom: "", qte: 1, prix: 80000 }] }];
    expect(suivi(vendu(forfait(), [], { retours }))?.etat).toBe("annulee");
  });

  it("ends with its last day, though no document has changed since", () => {
    const clotures = [{ commandeId: "c" }];
    // `forfaitsClients` takes an order as paid when it has a closing document; without this one
    // the state would be "a-regler".
    const unJour = vendu(forfait({ validite: { nombre: 1, unite: "jour" } }), [], { clotures });
    // Both calls share the same store, so the result must be remembered by local day as well as by
    // documents.
    const etat = (instant: string) => forfaitsClients(unJour, instant, "Africa/Douala")[0]?.etat;
    // Midnight there is 23:00 in UTC.
    expect(["2024-01-10T22:59:00Z", "2024-01-10T23:00:00Z"].map(etat)).toEqual(["active", "expiree"]);
  });

  it("pays the lines of a sale in order, as far as its sessions go", () => {
    const ligne = (_id: string, produitId: string, qte: number, prix = 5000) => ({
      _id,
      produitId,
      qte,
      prix,
    });
    const deux = suivi(vendu(forfait(), [["massage", 3]]));
    if (!deux) throw new Error("no package");
    // An article outside the package is skipped, and 3 massages get only the 2 left: 2 × 5,000.
    expect(appliquerForfait(deux, [ligne("a", "autre", 1), ligne("b", "massage", 3)], new Map())).toEqual([
      { ligneId: "b", qte: 2, montant: 10000 },
    ]);
    const lignes = [ligne("a", "massage", 2), ligne("b", "manucure", 1), ligne("c", "massage", 2)];
    // One unit of "a" is already covered, so it takes 1; "c" then finds a single massage left,
    // while "b" draws on the manicures.
    expect(appliquerForfait(deux, lignes, new Map([["a", 1]]))).toEqual([
      { ligneId: "a", qte: 1, montant: 5000 },
      { ligneId: "b", qte: 1, montant: 5000 },
      { ligneId: "c", qte: 1, montant: 5000 },
    ]);
    const pack = { ...ligne("p", "massage", 1), unite: { nom: "Pack", quantite: 6 } };
    expect(appliquerForfait(deux, [pack], new Map())).toEqual([]);
    const choix = suivi(vendu(auChoix(2)));
    // The first line uses up both sessions, so the later ones get nothing.
    expect(choix && appliquerForfait(choix, lignes, new Map())).toEqual([
      { ligneId: "a", qte: 2, montant: 10000 },
    ]);
  });

  it("says what it holds and what is left", () => {
    expect(decrireForfait(forfait())).toBe("5 × Massage, 3 × Manucure");
    // A service with nothing left is still listed, with 0.
    expect(
      decrireForfait(
        forfait(),
        suivi(
          vendu(forfait(), [
            ["massage", 3],
            ["manucure", 3],
          ]),
        ),
      ),
    ).toBe("2 × Massage, 0 × Manucure");
    // The count left replaces the 10 sold, and the empty map does no harm because this formula
    // doesn't read it.
    expect(decrireForfait(auChoix(10), { restant: 1, restantPar: new Map() })).toBe(
      "1 séance au choix : Massage, Manucure",
    );
  });
});

it("draws numbers past the highest present", () => {
  // Lines without a package are ignored when looking for the highest number.
  const lignes = [{ forfait: forfait({ numero: "F-0007" }) }, {}];
  expect(numeroForfait(lignes)).toBe("F-0008");
  expect(numeroForfait([])).toBe("F-0001");
});
