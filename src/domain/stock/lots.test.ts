import { describe, expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Article } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import type { Inventaire, LigneMouvement, Mouvement, RappelLot } from "@/core/data/documents/stock";
import type { Annulation, Ligne, LotVendu, Paiement, Retour, Ticket } from "@/core/data/documents/ventes";
import { grainesEssai, tirageEssai } from "@/core/data/listesEssai";
import { deuxChiffres } from "@/core/settings/nombres";
import { affecterLotsLignes, etatLot, type LotEnStock, quantitesBloquees, tracerLot } from "./lots";
import { lotsEnStock } from "./lotsEnStock";
import { type EtatsStock, stockCourant } from "./niveaux";
import { calculerStock } from "./niveauxEssai";

/** Noon of a day of May 2024. */
const le = (jour: number) => `${jourMai(jour)}T12:00:00.000Z`;
const jourMai = (jour: number): Jour => `2024-05-${deuxChiffres(jour)}`;
let suivant = 0;
const mouvement = (jour: number, nature: string, ligne: Partial<LigneMouvement>) =>
  ({
    _id: `m${++suivant}`,
    creeLe: le(jour),
    nature,
    lignes: [{ articleId: "doli", ...ligne }],
  }) as Mouvement;
const reception = (jour: number, quantite: number, lot: string | undefined, expire: number) =>
  mouvement(jour, "reception", { quantite, lot, peremption: jourMai(expire) });
const vente = (jour: number, quantite: number, ...lots: [string, number][]) =>
  ({
    _id: `l${++suivant}`,
    creeLe: le(jour),
    qte: quantite,
    conso: [{ articleId: "doli", quantite }],
    ...(lots.length && { lots: lots.map(([lot, qte]) => ({ articleId: "doli", lot, qte })) }),
  }) as unknown as Ligne;
const comptage = (jour: number, compte: number) =>
  ({
    _id: `i${++suivant}`,
    creeLe: le(jour),
    lignes: [{ articleId: "doli", compte }],
  }) as unknown as Inventaire;
const rappel = (lot: string, jour = 1, articleId = "doli") =>
  ({ articleId, lot, creeLe: le(jour) }) as RappelLot;

interface Histoire {
  mouvements: Mouvement[];
  lignes?: Ligne[];
  inventaires?: Inventaire[];
  retours?: Retour[];
  rappels?: RappelLot[];
}

/** Lots on hand on 20 May, as `lot: quantity`. */
function lots(histoire: Histoire) {
  const { mouvements, lignes = [], inventaires = [], retours = [], rappels = [] } = histoire;
  const article = {
    _id: "doli",
    creeLe: le(1),
    cout: 1,
    seuil: 0,
    actif: true,
    perissable: true,
  } as Article;
  const donnees = {
    ...COLLECTIONS_VIDES,
    articles: [article],
    mouvements,
    inventaires,
    lignes,
    annulations: [],
    retours,
  };
  const trouves = lotsEnStock(calculerStock(donnees), mouvements, {
    aujourdhui: jourMai(20),
    fuseau: "Africa/Douala",
    rappels,
    lignes,
    annulations: [],
    retours,
  });
  return Object.fromEntries(trouves.map(({ lot = "?", quantite }) => [lot, quantite]));
}

describe("lots on hand", () => {
  const ancienEtNeuf = [reception(2, 10, "vieux", 15), reception(3, 10, "neuf", 28)];

  it("supposes, when more was sold than had come, that what can't be sold is still there, then what expires last", () => {
    const histoire = {
      lignes: [vente(2, 8)],
      mouvements: [reception(3, 10, "vieux", 15), reception(4, 10, "neuf", 28), reception(5, 10, "long", 30)],
    };
    expect(lots(histoire)).toEqual({ vieux: 10, neuf: 2, long: 10 });
    expect(lots({ ...histoire, rappels: [rappel(" NEUF ")] })).toEqual({ vieux: 10, neuf: 10, long: 2 });
    expect(lots({ ...histoire, rappels: [rappel("neuf", 1, "autre")] })).toMatchObject({ neuf: 2 });
  });

  it.each<[string, Histoire, Record<string, number>]>([
    [
      "an old lot sold out leaves the fresh one for sale",
      { mouvements: ancienEtNeuf, lignes: [vente(4, 10, ["vieux", 10])] },
      { neuf: 10 },
    ],
    [
      "sales that name no lot took the first to expire of those that could be sold that day",
      { mouvements: ancienEtNeuf, lignes: [vente(4, 7), vente(18, 2)] },
      { vieux: 3, neuf: 8 },
    ],
    [
      "a loss takes what had expired, then the first to expire",
      {
        mouvements: [
          ...ancienEtNeuf,
          mouvement(16, "perte", { quantite: 6 }),
          mouvement(17, "envoi", { quantite: 3 }),
        ],
      },
      { vieux: 4, neuf: 7 },
    ],
    [
      "a loss takes what was recalled by then",
      {
        mouvements: [...ancienEtNeuf, mouvement(6, "perte", { quantite: 9 })],
        rappels: [rappel("neuf", 6)],
      },
      { vieux: 10, neuf: 1 },
    ],
    [
      "a lot older than the last count keeps at most what was counted",
      {
        mouvements: [reception(2, 10, "vieux", 15), reception(8, 10, "neuf", 28)],
        inventaires: [comptage(5, 2)],
        lignes: [vente(9, 1, ["vieux", 1])],
      },
      { vieux: 1, neuf: 10 },
    ],
    [
      "lots older than a count hold together what was counted: those sold out before are forgotten",
      { mouvements: ancienEtNeuf, inventaires: [comptage(5, 10)] },
      { neuf: 10 },
    ],
    [
      "a lot that had expired by the count was sold out before, and is forgotten",
      { mouvements: [reception(2, 10, "perime", 4), ...ancienEtNeuf], inventaires: [comptage(6, 15)] },
      { vieux: 5, neuf: 10 },
    ],
    [
      "unless more was counted than what could still be sold",
      { mouvements: [reception(2, 10, "perime", 4), ...ancienEtNeuf], inventaires: [comptage(6, 24)] },
      { perime: 4, vieux: 10, neuf: 10 },
    ],
    [
      "what a customer brought back returns to its lot",
      (() => {
        const vendue = vente(4, 10, ["vieux", 10]);
        const conso = [{ articleId: "doli", quantite: 4 }];
        const retour = { creeLe: le(5), conso, lignes: [{ ligneId: vendue._id, qte: 4 }] };
        return { mouvements: ancienEtNeuf, lignes: [vendue], retours: [retour as unknown as Retour] };
      })(),
      { vieux: 4, neuf: 10 },
    ],
  ])("follows what left each lot: %s", (_, histoire, attendu) => {
    expect(lots(histoire)).toEqual(attendu);
  });
});

it.each(grainesEssai(20))(
  "finds the same lots once the sales before a count are forgotten (%i)",
  (graine) => {
    const tirer = tirageEssai(graine);
    const histoire = { mouvements: [] as Mouvement[], lignes: [] as Ligne[] };
    let rayon: { expire: number; reste: number }[] = [];
    const enRayon = () => rayon.reduce((total, { reste }) => total + reste, 0);
    let compte: Inventaire | undefined;
    for (let jour = 2; jour < 20; jour++) {
      const perimes = rayon.filter(({ expire, reste }) => expire < jour && reste);
      if (jour === 12) compte = comptage(jour, enRayon());
      else if (perimes.length) {
        const quantite = perimes.reduce((total, { reste }) => total + reste, 0);
        histoire.mouvements.push(mouvement(jour, "perte", { quantite }));
        rayon = rayon.filter((lot) => !perimes.includes(lot));
      } else if (tirer(3)) {
        const vendu = Math.min(enRayon(), 1 + tirer(7));
        if (vendu) histoire.lignes.push(vente(jour, vendu));
        let reste = vendu;
        for (const lot of rayon) {
          const pris = Math.min(lot.reste, reste);
          lot.reste -= pris;
          reste -= pris;
        }
      } else {
        // What comes later expires later.
        const expire = jour + 6;
        const quantite = 1 + tirer(12);
        histoire.mouvements.push(reception(jour, quantite, `L${jour}`, expire));
        rayon.push({ expire, reste: quantite });
      }
    }
    const inventaires = compte ? [compte] : [];
    const gardees = histoire.lignes.filter(({ creeLe }) => creeLe > le(12));
    expect(lots({ ...histoire, inventaires, lignes: gardees })).toEqual(lots({ ...histoire, inventaires }));
  },
);

it("follows the store, looking again only at the articles that changed", () => {
  const article = (_id: string) =>
    ({ _id, creeLe: le(1), cout: 1, actif: true, perissable: true }) as Article;
  const autre = {
    ...reception(2, 5, "savon", 25),
    lignes: [{ articleId: "b", quantite: 5, peremption: jourMai(25) }],
  };
  const vendue = vente(4, 10, ["vieux", 10]);
  let donnees = {
    ...COLLECTIONS_VIDES,
    articles: [article("doli"), article("b")],
    mouvements: [reception(2, 10, "vieux", 15), reception(3, 10, "neuf", 28), autre] as Mouvement[],
  };
  const rappels: RappelLot[] = [];
  const lire = (etats: EtatsStock) => {
    const { mouvements, lignes, annulations, retours } = donnees;
    return lotsEnStock(etats, mouvements, {
      aujourdhui: jourMai(20),
      fuseau: "Africa/Douala",
      rappels,
      lignes,
      annulations,
      retours,
    });
  };
  let avant = lire(stockCourant(donnees));
  const etapes = [
    { lignes: [vendue] },
    { annulations: [{ ligneId: vendue._id } as Annulation] },
    { mouvements: [...donnees.mouvements, mouvement(6, "perte", { quantite: 4 })] },
  ];
  for (const etape of etapes) {
    donnees = { ...donnees, ...etape };
    const courants = lire(stockCourant(donnees));
    expect(courants).toEqual(lire(calculerStock(donnees)));
    expect(courants).not.toEqual(avant);
    avant = lire(stockCourant(donnees));
  }
});

const lot = (nom: string | undefined, quantite: number, expire: Jour): LotEnStock => ({
  articleId: "doli",
  quantite,
  peremption: expire,
  recuLe: le(1),
  ...(nom && { lot: nom }),
});

it("tells which lots may be sold", () => {
  const etat = (expire: Jour, nom?: string) =>
    etatLot(lot(nom, 1, expire), "2024-05-20", [rappel("A"), rappel("")]);
  expect(
    (["2024-05-19", "2024-05-20", "2024-08-18", "2024-08-19"] as const).map((jour) => etat(jour)),
  ).toEqual(["perime", "bientot", "bientot", "ok"]);
  expect(etat("2024-05-01", " a")).toBe("rappele");
  const enRayon = [lot("P", 4, "2024-05-01"), lot("V", 0, "2024-06-01"), lot("A", 3, "2024-07-01")];
  expect(quantitesBloquees(enRayon, "2024-05-20", [rappel("A")])).toEqual(new Map([["doli", 7]]));
});

it("draws the lots down over all the articles of a sale", () => {
  const rayon = [lot("B", 5, "2024-07-01"), lot("A", 2, "2024-06-01"), lot("P", 9, "2024-05-01")];
  const article = (qte: number, articleId = "doli", lots?: LotVendu[]) => ({
    qte,
    composition: [{ articleId, quantite: 1 }],
    lots,
  });
  const vendus = [article(1), article(3), article(9), article(1, "eau", [{ articleId: "eau", qte: 1 }])];
  const pris = affecterLotsLignes(vendus, rayon, "2024-05-20", []).map(({ lots = [] }) =>
    lots.map(({ lot: nom, qte }) => `${nom} ${qte}`),
  );
  expect(pris).toEqual([["A 1"], ["A 1", "B 2"], ["B 9"], []]);
  expect(affecterLotsLignes([article(1)], [rayon[2]!], "2024-05-20", [])[0]).not.toHaveProperty("lots");
});

it("finds who bought a lot", () => {
  const ligne = (id: string, jour: number, commandeId: string, ...deLots: [string, number][]) => ({
    ...vente(jour, 3, ...deLots),
    _id: id,
    nom: "Doliprane",
    commandeId,
  });
  const store = {
    ...COLLECTIONS_VIDES,
    lignes: [
      ligne("1", 2, "c1", ["A", 1], ["B", 2]),
      ligne("2", 4, "c2", [" a ", 3]),
      ligne("3", 5, "c3", ["A", 3]),
      ligne("4", 6, "c4", ["A", 3]),
    ],
    annulations: [{ ligneId: "3" } as Annulation],
    tickets: [
      { numero: "P1-1", commandes: ["c0", "c1"], paiements: [] },
      { numero: "P1-2", commandes: ["c4"], client: { id: "fatou", nom: "Fatou" }, paiements: [] },
    ] as unknown as Ticket[],
    paiements: [
      { commandeId: "c0", clientId: "assureur", tiersPayant: { assure: "Awa" }, creeLe: le(2) },
      { commandeId: "c2", clientId: "blaise", creeLe: le(4) },
    ] as unknown as Paiement[],
  };
  expect(tracerLot("doli", "a", store, (id) => id.toUpperCase())).toEqual([
    { date: le(6), qte: 3, produit: "Doliprane", ticket: "P1-2", client: "FATOU", clientId: "fatou" },
    { date: le(4), qte: 3, produit: "Doliprane", client: "BLAISE", clientId: "blaise" },
    { date: le(2), qte: 1, produit: "Doliprane", ticket: "P1-1", client: "Awa" },
  ]);
});
