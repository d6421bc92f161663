/*
 * Checks how an order travels through the form and on to its delivery. Orders become form values
 * with `valeursBon`, return to stored fields with `champsBon`, and are received through
 * `valeursReception` and `lignesRecues`. All of them work from one shared local store, which is
 * filled before each test and which some tests extend with orders.
 */
import "@/core/data/navigateurEssai";
import { beforeEach, expect, test } from "vitest";
import type { BonCommande } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { lignesRecues, valeursReception } from "@/dialogs/purchasing/receptionSaisie";
import { champsBon } from "@/domain/purchasing/bonSaisi";
import { bonsCommande } from "@/domain/purchasing/bonsCommande";
import { valeursBon } from "./saisieBon";

/**
 * Passed in wherever a current day is needed, so the expected dates do not depend on the clock.
 */
const AUJOURDHUI = "2027-03-12";

// Each kind of record comes once active and once archived: beer and the depot are active, the wine
// and the cellar are not. Only beer has a packaging, a case of 24.
beforeEach(() => {
  const casier = { nom: "casier", quantite: 24 };
  donneesLocales.setState(
    listesEssai({
      articles: [
        { _id: "article:biere", unite: "bouteille", conditionnement: casier, cout: 300, actif: true },
        { _id: "article:vin", unite: "bouteille", cout: 900, actif: false },
      ],
      fournisseurs: [
        { _id: "f:depot", nom: "Dépôt Ndokoti", telephone: "699", delai: 2, actif: true },
        { _id: "f:cave", nom: "Cave", telephone: "677", delai: 2, actif: false },
      ],
    }),
  );
});

/**
 * Differs from the store on purpose: the supplier's name is shorter than in their record, beer was
 * agreed at 208.33 while its article says 300, and the wine has no price.
 */
const bon = documentEssai<BonCommande>({
  fournisseurId: "f:depot",
  fournisseur: "Dépôt",
  lignes: [
    { articleId: "article:biere", quantite: 48, cout: 208.33 },
    { articleId: "article:vin", quantite: 6 },
  ],
});

/**
 * Opens an order and saves it untouched, so any difference in the result comes from the round trip
 * itself.
 */
const enregistrer = (depart: BonCommande, couts: boolean) => {
  const { articles, fournisseurs } = donneesLocales.getState();
  return champsBon(valeursBon(depart, {}, couts, AUJOURDHUI), indexerParId(articles), fournisseurs);
};

test("a draft that is opened and saved stays what it was, whoever does it and whatever was archived since", () => {
  const [biere, vin] = bon.lignes;
  const attendu = { fournisseurId: "f:depot", fournisseur: "Dépôt Ndokoti", livraison: undefined, note: "" };
  expect(enregistrer(bon, false)).toMatchObject({ ...attendu, lignes: [biere, vin] });
  // Who sees costs is offered those that miss.
  expect(enregistrer(bon, true)).toMatchObject({ ...attendu, lignes: [biere, { ...vin, cout: 900 }] });
  // An archived supplier loses the link by id, but the name written on the order survives.
  const cave = { ...bon, fournisseurId: "f:cave", fournisseur: "Cave" };
  expect(enregistrer(cave, false)).toMatchObject({ fournisseurId: undefined, fournisseur: "Cave" });
});

test("an order and its delivery come to the price that was agreed, until another one is typed", () => {
  // The price has decimals that must survive: 30 × 416.67 is 12,500.1, which the delivery totals
  // as 12,500. Typing 417 instead gives 30 × 417 = 12,510.
  const lignes = [{ articleId: "article:vin", quantite: 30, cout: 416.67 }];
  const commande = { ...bon, lignes };
  expect(enregistrer(commande, true).lignes).toEqual(lignes);
  donneesLocales.setState({ bons: [commande] });
  const { lignes: livrees } = valeursReception(
    bonsCommande(donneesLocales.getState(), AUJOURDHUI).get(bon._id),
  );
  // Called without an argument, it keeps the price that the delivery proposes; with one, it
  // replaces that price as typing would.
  const total = (cout = livrees[0]?.cout) => lignesRecues([{ ...livrees[0]!, cout }])[0]?.total;
  expect([total(), total(417)]).toEqual([12_500, 12_510]);
});

test("a new order is for the supplier it was opened from, after their delay", () => {
  // The depot's delay is 2 days, so an order opened on 12 March proposes 14 March.
  const nouveau = { fournisseurId: "f:depot" };
  expect(valeursBon(undefined, nouveau, true, AUJOURDHUI)).toMatchObject({
    fournisseur: "Dépôt Ndokoti",
    livraison: "2027-03-14",
    lignes: [{ articleId: "", quantite: undefined }],
  });
  // 48 bottles are exactly two cases of 24, hence a quantity of 2 with `parLot`. No price was
  // agreed here, so the current 300 is proposed.
  const lignes = [{ articleId: "article:biere", quantite: 48 }];
  expect(valeursBon(undefined, { ...nouveau, lignes }, true, AUJOURDHUI).lignes).toMatchObject([
    { articleId: "article:biere", quantite: 2, parLot: true, cout: 300 },
  ]);
});

test("what was ordered can be received although its article was archived since", () => {
  // The wine line points to an inactive article and must still come out as a stock movement.
  donneesLocales.setState({ bons: [bon] });
  const etat = bonsCommande(donneesLocales.getState(), AUJOURDHUI).get(bon._id);
  const { fournisseur, lignes } = valeursReception(etat);
  // The name that their record has now.
  expect(fournisseur).toBe("Dépôt Ndokoti");
  const recues = lignesRecues(lignes);
  expect(recues.map(({ mouvement }) => [mouvement.articleId, mouvement.quantite])).toEqual([
    ["article:biere", 48],
    ["article:vin", 6],
  ]);
});
