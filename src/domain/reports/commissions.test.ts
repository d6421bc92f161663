/*
 * Checks what commissionsPeriode credits to each person and what it says they are to be paid. Most
 * cases go through `gains`, which boils the result down to a count and an amount for services and
 * for products. Later tests call commissionsPeriode directly to look at rates, tips and pay, and
 * pourboiresDus for tips over all time. The lines share the order "c" unless told otherwise, which
 * matters because unassigned products go to whoever worked alone on an order.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { commissionsPeriode, pourboiresDus } from "./commissions";

/**
 * FIN itself is outside the period.
 */
const [DEBUT, FIN] = ["2027-03-01T00:00:00.000Z", "2027-04-01T00:00:00.000Z"];
const creeLe = "2027-03-12T10:00:00.000Z";
const avant = "2027-02-27T10:00:00.000Z";

/**
 * A product with a `duree` is a service unless its line says otherwise, so the oil counts as a
 * product. Francis has no rates, yet his sales are still counted.
 */
const salon = {
  ressources: [
    { _id: "aminata", genre: "personne", nom: "Aminata", commission: { prestations: 30, produits: 10 } },
    { _id: "francis", genre: "personne", nom: "Francis" },
    { _id: "cabine", genre: "poste", nom: "Cabine" },
  ],
  produits: [{ _id: "tresses", duree: 90 }, { _id: "soin", duree: 45 }, { _id: "huile" }],
} as const;

type Listes = Parameters<typeof listesEssai>[0];

/** `services` and `products` of each person, as "quantity: value". */
const gains = (listes: Listes) =>
  Object.fromEntries(
    commissionsPeriode(listesEssai({ ...salon, ...listes }), DEBUT, FIN, "Africa/Douala").map(
      ({ personne, prestations, produits }) => [
        personne._id,
        [prestations, produits].map(({ nombre, montant }) => `${nombre}: ${montant}`),
      ],
    ),
  );

/**
 * The id is built from product and person: "tresses-aminata", or "huile-" when nobody is named.
 * Cancellations, returns and discounts below refer to these ids, so two lines with the same pair
 * in one case need an `_id` of their own.
 */
const ligne = (produitId: string, prix: number, intervenantId?: string, champs = {}) => ({
  _id: `${produitId}-${intervenantId ?? ""}`,
  commandeId: "c",
  creeLe,
  produitId,
  prix,
  qte: 1,
  ...(intervenantId && { intervenantId }),
  ...champs,
});

test("services count for who did them, and what is sold with them for who was alone on the order", () => {
  // When alone, Aminata gets the unassigned oil but not the unassigned "soin", since a service
  // counts only for the person named on it. On the room, 2,000 off 10,000 takes a fifth from each
  // line, the night included: 6,000 becomes 4,800 and 1,000 becomes 800. To the franc, 30 off 45 +
  // 55 leaves 31 and 39, which add up to the 70 paid. For the deposit, the discount of 5,000 is
  // borne by the deposit's own line, so the visit keeps its 15,000.
  const cas: [quoi: string, listes: Listes, aminata: string[], francis?: string[]][] = [
    [
      "alone",
      { lignes: [ligne("tresses", 15_000, "aminata"), ligne("huile", 2_000), ligne("soin", 9_000)] },
      ["1: 15000", "1: 2000"],
    ],
    [
      "two on the order",
      {
        lignes: [
          ligne("tresses", 15_000, "aminata"),
          ligne("soin", 9_000, "francis"),
          ligne("huile", 2_000),
          ligne("huile", 3_000, "francis"),
        ],
      },
      ["1: 15000", "0: 0"],
      ["1: 9000", "1: 3000"],
    ],
    [
      "put on a room, whose nights are nobody's",
      {
        commandes: [{ _id: "c" }, { _id: "d" }],
        fusions: [{ commandeId: "d", dansCommandeId: "c" }],
        lignes: [
          ligne("tresses", 6_000, "aminata"),
          ligne("huile", 1_000),
          ligne("nuit", 3_000, undefined, { commandeId: "d" }),
        ],
        remises: [{ commandeId: "c", montant: 2_000 }],
      },
      ["1: 4800", "1: 800"],
    ],
    [
      "cancelled, served with another, of another month",
      {
        lignes: [
          ligne("tresses", 15_000, "aminata"),
          ligne("soin", 9_000, "aminata", { parentId: "x" }),
          ligne("huile", 2_000, "aminata", { creeLe: avant }),
        ],
        annulations: [{ ligneId: "tresses-aminata" }],
      },
      ["0: 0", "0: 0"],
    ],
    [
      "a discount to the franc",
      {
        lignes: [ligne("soin", 45, "aminata"), ligne("huile", 55)],
        remises: [{ commandeId: "c", montant: 30 }],
      },
      ["1: 31", "1: 39"],
    ],
    [
      "half off the oil beside it",
      {
        lignes: [ligne("soin", 4_000, "aminata"), ligne("huile", 6_000)],
        remises: [{ commandeId: "c", montant: 3_000, taux: 50, lignes: ["huile-"] }],
      },
      ["1: 4000", "1: 3000"],
    ],
    [
      "a discount larger than the bill",
      { lignes: [ligne("soin", 500, "aminata")], remises: [{ commandeId: "c", montant: 900 }] },
      ["1: 0", "0: 0"],
    ],
    [
      "a visit that a deposit pays, kept on a device that had cancelled it",
      {
        lignes: [
          ligne("tresses", 15_000, "aminata"),
          ligne("acompte:conserve", 5_000, undefined, { _id: "ligne:acompte" }),
        ],
        remises: [{ _id: "remise:c:acompte", commandeId: "c", montant: 5_000 }],
      },
      ["1: 15000", "0: 0"],
    ],
    [
      "partly taken back",
      {
        lignes: [ligne("tresses", 5_000, "aminata", { qte: 3 }), ligne("huile", 700, "aminata")],
        retours: [
          { lignes: [{ ligneId: "tresses-aminata", nom: "", qte: 1, prix: 5_000 }] },
          { lignes: [{ ligneId: "huile-aminata", nom: "", qte: 1, prix: 700 }] },
        ],
      },
      ["2: 10000", "0: 0"],
    ],
  ];
  // The whole object is compared, so the "poste" must be absent, and Francis must have zeros
  // wherever a case names nothing for him.
  for (const [quoi, listes, aminata, francis = ["0: 0", "0: 0"]] of cas)
    expect(gains(listes), quoi).toEqual({ aminata, francis });
});

test("a package earns with each session, at what it cost, whatever else was taken off", () => {
  // Covers one of the two units of the line "soin-aminata".
  const seance = { ligneId: "soin-aminata", qte: 1, valeur: 6_000 };
  const remises = [
    { commandeId: "c", montant: 9_000, forfait: { venteId: "vente", numero: "F-1", lignes: [seance] } },
    { commandeId: "c", montant: 1_000 },
  ];
  // Two sessions at 9,000 make 18,000. Taking off 9,000 and 1,000 leaves 8,000 paid, and the
  // package adds 6,000 for its session: 14,000. The sale of the package itself isn't counted,
  // hence 2 and not 3. Once it is cancelled, only the 1,000 comes off: 17,000.
  const lignes = [
    ligne("soin", 9_000, "aminata", { qte: 2 }),
    ligne("forfait", 60_000, "aminata", { _id: "vente", commandeId: "autre", forfait: {} }),
  ];
  // One session at 6,000 and one paid 9,000 less the discount.
  expect(gains({ lignes, remises }).aminata).toEqual(["2: 14000", "0: 0"]);
  // The package was cancelled: its sessions are paid.
  expect(gains({ lignes, remises, annulations: [{ ligneId: "vente" }] }).aminata).toEqual([
    "2: 17000",
    "0: 0",
  ]);
});

test("an article added to a bill, and a discount on it, count at once", () => {
  const premiere = { ...salon, commandes: [{ _id: "c" }], lignes: [ligne("soin", 9_000, "aminata")] };
  const listes = listesEssai(premiere);
  const { lignes, remises } = listesEssai({
    lignes: [ligne("huile", 1_000)],
    remises: [{ commandeId: "c", montant: 1_000 }],
  });
  // The other lists remain the same arrays, so a result remembered for them alone would be stale
  // here. The third step changes just `remises`, with the same lines.
  const suivantes = { ...listes, lignes: [...listes.lignes, ...lignes] };
  const montants = [listes, suivantes, { ...suivantes, remises }].map((donnees) => {
    const [aminata] = commissionsPeriode(donnees, DEBUT, FIN, "Africa/Douala");
    return [aminata?.prestations.montant, aminata?.produits.montant];
  });
  // 1,000 off a bill of 10,000 is a tenth of each line: 8,100 and 900.
  expect(montants).toEqual([
    [9_000, 0],
    [9_000, 1_000],
    [8_100, 900],
  ]);
});

test("who is paid what: their rates, and the tips that they weren't handed", () => {
  const pourboire = (sens: "entree" | "sortie", montant: number, champs = {}) => ({
    creeLe,
    sens,
    montant,
    nature: "pourboire" as const,
    intervenantId: "aminata",
    ...champs,
  });
  // 30% of 15,001 and 10% of 2,000 make 4,700.3, rounded once on the sum to 4,700. Francis works
  // on order "d", which leaves Aminata alone on "c" and the oil to her.
  const donnees = listesEssai({
    ...salon,
    lignes: [
      ligne("tresses", 15_001, "aminata"),
      ligne("huile", 2_000),
      ligne("soin", 9_000, "francis", { commandeId: "d" }),
    ],
    mouvementsCaisse: [
      pourboire("entree", 4_000, { creeLe: avant }),
      pourboire("entree", 1_500),
      pourboire("sortie", 4_000),
      pourboire("entree", 9_999, { nature: "appoint" }),
      pourboire("entree", 700, { intervenantId: "francis" }),
    ],
  });
  const [aminata, francis] = commissionsPeriode(donnees, DEBUT, FIN, "Africa/Douala");
  expect(aminata).toMatchObject({
    commission: 4_700,
    // What was handed out for an earlier month takes nothing from this one's pay.
    pourboires: { recus: 1_500, remis: 4_000, reste: -2_500 },
    aPayer: 4_700,
  });
  expect(francis).toMatchObject({ commission: 0, pourboires: { reste: 700 }, aPayer: 700 });
  // No period applies here: 4,000 + 1,500 received, less 4,000 handed out.
  expect(pourboiresDus(donnees.mouvementsCaisse, "aminata")).toBe(1_500);
  expect(pourboiresDus(donnees.mouvementsCaisse, "cabine")).toBe(0);
});

test("each day is paid at its rates, and for what its articles were then", () => {
  const [aminata] = salon.ressources;
  // Hides the instant `avant` declared above. The old rate still holds on its last day, the 11th.
  const avant = [{ prestations: 30, jusquau: "2027-03-11" as const }];
  const commission = { prestations: 40, produits: 10, avant };
  // 23:30 UTC is 00:30 the next day in Douala, so le("10") falls on the 11th and le("11") on the
  // 12th.
  const le = (jour: string) => ({ creeLe: `2027-03-${jour}T23:30:00.000Z` });
  const donnees = listesEssai({
    ressources: [{ ...aminata, commission }],
    // The oil lasts an hour since somebody made it a service.
    produits: [...salon.produits.slice(0, 2), { _id: "huile", duree: 60 }],
    lignes: [
      ligne("tresses", 10_000, "aminata", le("10")),
      // Past midnight where the salon is.
      ligne("soin", 1_000, "aminata", le("11")),
      ligne("huile", 2_000, "aminata", { ...le("20"), prestation: false }),
    ],
  });
  // 10,000 at 30%, 1,000 at 40% and 2,000 at 10% give 3,000 + 400 + 200. The oil keeps the product
  // rate because `prestation: false` on its line wins over the new `duree`.
  const [sienne] = commissionsPeriode(donnees, DEBUT, FIN, "Africa/Douala");
  expect(sienne).toMatchObject({
    commission: 3_600,
    produits: { montant: 2_000 },
    taux: { prestations: 40 },
  });
  // The end is exclusive, so the line of that very instant drops out. The rate shown is the one a
  // millisecond before, already the 12th in Douala, hence 40 although the only sale earned 30%.
  expect(commissionsPeriode(donnees, DEBUT, le("11").creeLe, "Africa/Douala")[0]).toMatchObject({
    commission: 3_000,
    taux: { prestations: 40 },
  });
});

test("a service sold with a deposit is earned when the client comes, not when they book", () => {
  // Sold in February; the arrival in March is what brings it into the period.
  const lignes = [ligne("tresses", 15_000, "aminata", { creeLe: avant })];
  const rdvs = [{ _id: "rdv:1", commandeId: "c" }];
  const venue = { rdvId: "rdv:1", etape: "arrive", commandeId: "c", creeLe } as const;
  expect(gains({ lignes, rdvs, rdvEtapes: [venue] })).toMatchObject({ aminata: ["1: 15000", "0: 0"] });
  // An arrival at FIN belongs to the next period.
  expect(gains({ lignes, rdvs, rdvEtapes: [{ ...venue, creeLe: FIN }] })).toMatchObject({
    aminata: ["0: 0", "0: 0"],
  });
  // Booked this month, for later.
  expect(gains({ lignes: [{ ...lignes[0], creeLe }], rdvs })).toMatchObject({ aminata: ["0: 0", "0: 0"] });
});
