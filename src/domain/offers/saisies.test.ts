/*
 * Checks the rules behind the offer forms without rendering one: promotions, packages of services,
 * then loyalty points. A case starts from a blank form or a stored document, overrides the few
 * fields it is about, and looks either at which fields are refused or at what would be sent.
 * Promotions and packages also make the round trip from stored document to form and back, which
 * must lose nothing that the user left alone. Expected refusals are compared as ordered lists, so
 * they follow the order in which the refusal object declares its fields.
 */
import { expect, it } from "vitest";
import type { Categorie, Forfait, Produit, Promotion } from "@/core/data/documents/catalogue";
import { documentEssai } from "@/core/data/listesEssai";
import { type CompteFidelite, chiffresFidelite, refusRegles } from "./fidelite";
import { promotionEnCours } from "./promotions";
import {
  chiffresForfait,
  forfaitSaisi,
  prestationsProposees,
  refusForfait,
  saisieDeForfait,
} from "./saisieForfait";
import {
  articlesConcernes,
  nouvellePromotion,
  promotionSaisie,
  refusPromotion,
  remiseSaisie,
  type SaisiePromotion,
  saisieDePromotion,
} from "./saisiePromotion";

/** Names of the fields that are refused. */
const refuses = (refus: object) => Object.entries(refus).flatMap(([champ, texte]) => (texte ? champ : []));

/**
 * Goes the way of a form that is saved: the discount is built first, and without a valid one
 * nothing is sent and the result is undefined. The JSON round trip drops keys that hold undefined,
 * such as the `_id` of a new promotion.
 */
const envoyer = (saisie: SaisiePromotion, avant?: Promotion) => {
  const remise = remiseSaisie(saisie);
  return remise && JSON.parse(JSON.stringify(promotionSaisie(saisie, remise, avant)));
};

it("accepts only a promotion that can run", () => {
  // Each case overrides a valid restaurant offer of 20 % from 17:00 to 19:00. Hours may run past
  // midnight, as only equal ones are refused, while dates must not go backwards but may name the
  // same day twice. Emptied hours matter only while `plage` is on, and articles left in a list
  // that `portee` doesn't select don't make up for missing categories.
  const cas: [Partial<SaisiePromotion>, string[]][] = [
    [{}, []],
    [{ nom: "  " }, ["nom"]],
    [{ valeur: 91 }, ["valeur"]],
    [{ type: "montant", valeur: 0 }, ["valeur"]],
    [{ type: "lot", valeur: 8000, quantite: 1 }, ["quantite"]],
    [{ type: "lot", valeur: 8000, quantite: 50 }, []],
    [{ debut: "22:00", fin: "02:00" }, []],
    [{ debut: "17:00", fin: "17:00" }, ["fin"]],
    [{ debut: "", fin: "" }, ["debut", "fin"]],
    [{ debut: "", fin: "", plage: false }, []],
    [{ du: "2027-03-02", au: "2027-03-01" }, ["au"]],
    [{ du: "2027-03-02", au: "2027-03-02" }, []],
    [{ portee: "categories", produits: ["p"] }, ["categories"]],
    [{ portee: "produits" }, ["produits"]],
  ];
  for (const [champs, attendus] of cas)
    expect(refuses(refusPromotion({ ...nouvellePromotion(true), ...champs }))).toEqual(attendus);
});

it("starts an offer in the quiet hours of a restaurant, and at once everywhere else", () => {
  // A Sunday, at 09:00 in Douala, which is an hour ahead of UTC: outside 17:00 to 19:00, so the
  // restaurant's offer waits while the other, with neither days nor hours, runs.
  const huitHeures = Date.parse("2027-01-03T08:00:00Z");
  const valides = [true, false].map((servie) => {
    const saisie = { ...nouvellePromotion(servie), nom: "Soldes robes" };
    // `actif` is added by hand because the form never sends it.
    const promotion = documentEssai<Promotion>({ ...envoyer(saisie), actif: true });
    return promotionEnCours(promotion, huitHeures, "Africa/Douala");
  });
  expect(valides).toEqual([false, true]);
});

it("sends a promotion back as it was stored, but for what was changed", () => {
  const stockee = documentEssai<Promotion>({
    _id: "promotion:1",
    nom: "Happy hour",
    actif: false,
    remise: { type: "lot", quantite: 3, prix: 8000 },
    jours: [5],
    debut: "17:00",
    fin: "19:00",
    au: "2027-04-01",
    categories: ["bieres"],
    produits: ["coca", "disparu"],
  });
  // Neither field is part of what the form sends, so both are set aside before comparing.
  const { actif, creeLe, ...champs } = stockee;
  const saisie = saisieDePromotion(stockee);
  // The stored promotion lists a category as well as articles. The form opens on the articles, and
  // the category survives only because the stored version is passed along.
  expect(envoyer(saisie, stockee)).toEqual(champs);
  const { debut, fin, au, ...permanente } = champs;
  // Switching the hours off removes both of them, and an emptied date disappears instead of being
  // sent as an empty string.
  expect(envoyer({ ...saisie, plage: false, au: "" }, stockee)).toEqual(permanente);
  // Opening the other list ends the joint scope: the articles are dropped, though the form still
  // holds them.
  expect(envoyer({ ...saisie, portee: "categories" }, stockee)).toMatchObject({
    categories: ["bieres"],
    produits: [],
  });
  expect(envoyer({ ...saisie, portee: "carte" }, stockee)).toMatchObject({ categories: [], produits: [] });
});

it("shows what a promotion lowers: nothing before something is chosen, never what is weighed", () => {
  const categories = [documentEssai<Categorie>({ _id: "bieres", parentId: "boissons" })];
  // The third article shares its category with the first but is sold by weight, so its absence
  // below can only come from that. The limit of 3 passed to `articlesConcernes` is never what cuts
  // a list short.
  const produits = ["bieres", "plats", "bieres"].map((categorieId, i) =>
    documentEssai<Produit>({ nom: `${categorieId} ${i}`, categorieId, actif: true, parPoids: i === 2 }),
  );
  const noms = (champs: Partial<SaisiePromotion>) =>
    articlesConcernes({ ...nouvellePromotion(true), ...champs }, undefined, { produits, categories }, 3).map(
      ({ nom }) => nom,
    );
  expect(noms({})).toEqual(["bieres 0", "plats 1"]);
  expect(noms({ portee: "categories" })).toEqual([]);
  // No article is filed under "boissons" itself: the match goes through the parent of "bieres".
  expect(noms({ portee: "categories", categories: ["boissons"] })).toEqual(["bieres 0"]);
});

it("makes a package of what is ticked, and tells what it comes to", () => {
  const produits = [
    documentEssai<Produit>({ _id: "huile", nom: "Huile", prix: 5000, actif: true }),
    documentEssai<Produit>({ _id: "massage", nom: "Massage", prix: 10_000, duree: 60, actif: true }),
    documentEssai<Produit>({ _id: "manucure", nom: "Manucure", prix: 15_000, duree: 30, actif: true }),
    documentEssai<Produit>({ _id: "ancien", nom: "Ancien soin", prix: 1, duree: 30, actif: false }),
  ];
  const proposees = (...retenues: string[]) =>
    prestationsProposees(
      produits,
      retenues.map((produitId) => ({ produitId })),
    ).map(({ _id }) => _id);
  // Services with a duration come before goods, whatever their place in the catalogue. An inactive
  // one is offered only if the package already holds it.
  expect(proposees()).toEqual(["massage", "manucure", "huile"]);
  expect(proposees("ancien")).toEqual(["massage", "manucure", "ancien", "huile"]);

  const vide = saisieDeForfait();
  expect(refuses(refusForfait(vide))).toEqual(["nom", "prix", "prestations"]);
  const prestations = [
    { produitId: "massage", seances: 5 },
    { produitId: "manucure", seances: 3 },
  ];
  const pack = { ...vide, nom: " Détente ", prix: 80_000, prestations };
  expect(refuses(refusForfait(pack))).toEqual([]);
  expect(refuses(refusForfait({ ...pack, prestations: [{ produitId: "massage", seances: 101 }] }))).toEqual([
    "prestations",
  ]);
  expect(refuses(refusForfait({ ...pack, formule: "choix", seances: 201 }))).toEqual(["seances"]);
  // 5 + 3 = 8 sessions, 80,000 / 8 = 10,000 each, against 5 × 10,000 + 3 × 15,000 = 95,000 at menu
  // prices.
  expect(chiffresForfait(pack, produits)).toEqual({ total: 8, valeurSeance: 10_000, carte: 95_000 });

  const envoye = (champs: object) => JSON.parse(JSON.stringify(forfaitSaisi({ ...pack, ...champs })));
  expect(envoye({})).toEqual({ nom: "Détente", prix: 80_000, formule: "seances", prestations });
  const choix = envoye({ formule: "choix", preset: "autre", nombre: 45, unite: "jour" });
  expect(choix).toMatchObject({
    seances: 10,
    prestations: [{ produitId: "massage" }, { produitId: "manucure" }],
    validite: { nombre: 45, unite: "jour" },
  });
  const stocke = documentEssai<Forfait>({ _id: "forfait:1", ...choix, actif: true });
  // Reading the stored package into the form and sending it again must change nothing.
  expect(forfaitSaisi(saisieDeForfait(stocke), "forfait:1")).toEqual({ _id: "forfait:1", ...choix });
});

it("refuses loyalty rules that give back more than was spent, and counts who takes part", () => {
  const refus = (palier: number, seuil: number, valeur: number) =>
    refuses(refusRegles({ palier, seuil, valeur }, String));
  // 100 points at 1,000 spent for each make 100,000: a reward may equal that sum but not exceed it
  // by 1.
  expect(refus(1000, 100, 100_000)).toEqual([]);
  expect(refus(1000, 100, 100_001)).toEqual(["valeur"]);
  // With both at zero there is no sum to compare with, and the reward itself isn't refused.
  expect(refus(0, 0, 5000)).toEqual(["palier", "seuil"]);
  const compte = (achats: number, solde: number) => ({ achats, solde }) as CompteFidelite;
  const comptes = new Map([
    ["a", compte(3, 120)],
    ["b", compte(1, -20)],
    ["c", compte(0, 500)],
  ]);
  // "c" never bought anything, so its 500 points count nowhere. "b" takes part, but its negative
  // balance isn't subtracted from the 120 points of "a", the only one to reach the threshold.
  expect(chiffresFidelite(comptes, { seuil: 100 })).toEqual({ clients: 2, points: 120, servis: 1 });
});
