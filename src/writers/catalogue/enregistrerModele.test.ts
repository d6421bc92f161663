/*
 * Drives the model form as a user would: open it on the stored model, change some fields, save,
 * then read articles, products and stock back from the store. `saisir` is the path that every test
 * takes; it reloads the store after saving, so the next opening starts from what was written.
 * Sizes are keyed as "S|" in the form and show up as "Robe · S" in the names.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseOperations } from "@/core/data/bases";
import { tirerCle } from "@/core/data/clesSaisies";
import { donneesLocales } from "@/core/data/donneesLocales";
import { charger } from "@/core/data/magasin";
import {
  redimensionner,
  type SaisieModele,
  saisieDeModele,
  verifierModele,
} from "@/domain/stock/modeleSaisi";
import { stockCourant } from "@/domain/stock/niveaux";
import { enregistreurModele } from "./enregistrerModele";

const AWA = "utilisateur:awa" as const;

appareilNeuf("categorie:robes");

/** The form of the only model, or of a new one. */
async function ouvrir() {
  await charger();
  const donnees = donneesLocales.getState();
  const [modele] = donnees.modeles;
  const avant = saisieDeModele(modele, "categorie:robes", donnees, stockCourant(donnees));
  return { avant, enregistrer: enregistreurModele(modele) };
}

/** Opens the form, changes it and saves it, again if it fails. */
async function saisir(changement: Partial<SaisieModele>, ouverte = ouvrir()) {
  // Drawn once, outside the attempt, so that a retry carries the same key and can be known for the
  // same entry.
  const cle = tirerCle();
  const { avant, enregistrer } = await ouverte;
  // The fields given by the test come last and win over what resizing works out from them.
  const saisie = { ...avant, ...redimensionner(avant, changement), ...changement };
  const essayer = () => enregistrer(saisie, avant, cle, AWA);
  // One retry only: a second failure reaches the test.
  const variantes = await essayer().catch(essayer);
  await charger();
  // Pieces are dated a second after their articles: nobody brings in others within it.
  const ecart = Date.now() - performance.now() + 1_000;
  // The clock goes on running from the shifted time, and each save adds another second to the
  // shift.
  vi.spyOn(Date, "now").mockImplementation(() => Math.round(performance.now() + ecart));
  return variantes;
}

const niveaux = () =>
  Object.fromEntries(
    [...stockCourant(donneesLocales.getState()).values()].map(({ article, quantite, coutMoyen }) => [
      article.nom,
      [quantite, coutMoyen],
    ]),
  );

test("the pieces of a new model enter the stock once, and those without a cost keep the cost of the others", async () => {
  const robe = { nom: "Robe", prix: 15_000, cout: 7_000, tailles: ["S", "M"], recues: { "S|": 3 } };
  // Bound before the spy is set, otherwise the mock would call itself.
  const ecrire = baseOperations.bulkDocs.bind(baseOperations) as (...valeurs: unknown[]) => never;
  let pleine = true;
  vi.spyOn(baseOperations, "bulkDocs").mockImplementation((...valeurs: unknown[]) => {
    // Only the first write that mentions a reception fails; what is written before it goes
    // through, which leaves the save half done for the retry.
    if (!pleine || !JSON.stringify(valeurs[0]).includes("reception")) return ecrire(...valeurs);
    pleine = false;
    throw new Error("Plus de place");
  });
  // S has 3 pieces and not 6, although the save ran twice.
  expect(await saisir(robe)).toHaveLength(2);
  expect(niveaux()).toEqual({ "Robe · M": [0, 7_000], "Robe · S": [3, 7_000] });

  // Without a cost, the piece comes in at the average of 7,000, which therefore doesn't move.
  await saisir({ cout: undefined, recues: { "S|": 1 } });
  expect(niveaux()["Robe · S"]).toEqual([4, 7_000]);
  // Four pieces at 7,000 and four at 8,000 make 60,000 for 8, an average of 7,500. M received
  // nothing and keeps 7,000.
  await saisir({ cout: 8_000, recues: { "S|": 4 } });
  expect(niveaux()).toEqual({ "Robe · M": [0, 7_000], "Robe · S": [8, 7_500] });
});

test("new sizes of which none came are out of stock; those that wait for their count go on waiting", async () => {
  const statuts = () =>
    [...stockCourant(donneesLocales.getState()).values()].map(
      ({ article, statut }) => `${article.nom} ${statut}`,
    );
  await saisir({ nom: "Jupe", prix: 9_000, tailles: ["S", "M"] });
  expect(statuts()).toEqual(["Jupe · M aCompter", "Jupe · S aCompter"]);
  // L is new in a delivery that brought only S, so it is known to be at zero. M was already
  // waiting for its count, and this delivery says nothing about it.
  await saisir({ tailles: ["S", "M", "L"], recues: { "S|": 5 } });
  expect(statuts()).toEqual(["Jupe · L epuise", "Jupe · M aCompter", "Jupe · S ok"]);
});

test("what was on the shelf already is no purchase; what is bought is owed to its supplier", async () => {
  const robe = { nom: "Robe", prix: 15_000, cout: 7_000, tailles: ["S"], recues: { "S|": 3 } };
  const manque = (champs: Partial<SaisieModele>) =>
    ouvrir().then(({ avant }) => verifierModele({ ...avant, ...robe, ...champs }).provenance);
  // Three pieces received without saying where from is an error; with none received, the question
  // doesn't arise.
  expect([!!(await manque({})), await manque({ recues: {} })]).toEqual([true, false]);
  await saisir({ ...robe, provenance: "rayon" });
  await saisir({ recues: { "S|": 2 }, fournisseur: "Mode du Port " });
  const { mouvements } = donneesLocales.getState();
  // The 3 pieces from the shelf leave no movement, so the delivery of 2 is the only one, its
  // supplier's name trimmed. The stock counts both: 5.
  expect(mouvements).toMatchObject([{ fournisseur: "Mode du Port", lignes: [{ quantite: 2 }] }]);
  expect(niveaux()).toEqual({ "Robe · S": [5, 7_000] });
});

test("a new size is sold and costs as the others do; another cost counts for all from now on", async () => {
  await saisir({ nom: "Robe", prix: 15_000, cout: 7_000, seuil: 2, tailles: ["S", "M"] });
  await saisir({ tailles: ["S", "M", "L"], horsVente: ["M|"], codes: { "L|": "61" } });
  const { articles, produits } = donneesLocales.getState();
  // M is taken off sale by making its product inactive; the product itself stays.
  expect(produits.map(({ nom, actif }) => [nom, actif])).toEqual([
    ["Robe · L", true],
    ["Robe · M", false],
    ["Robe · S", true],
  ]);
  expect(articles.map(({ cout, seuil }) => [cout, seuil])).toEqual(Array(3).fill([7_000, 2]));

  // Leaving L and M out of the sizes doesn't delete them: L keeps its old name and cost. The code
  // 61 passes from L to S, and only one product carries it afterwards.
  await saisir({ nom: "Robe Sira", cout: 6_000, tailles: ["S"], codes: { "S|": "61" } });
  expect(niveaux()).toMatchObject({ "Robe Sira · S": [0, 6_000], "Robe · L": [0, 7_000] });
  expect(donneesLocales.getState().produits.map(({ codeBarre }) => codeBarre === "61")).toEqual([
    false,
    false,
    true,
  ]);
});

test("a model goes off sale whole, and comes back with the sizes that it was sold in", async () => {
  await saisir({ nom: "Robe", prix: 15_000, tailles: ["S", "M", "L"], codes: { "S|": "61" } });
  await saisir({ horsVente: ["M|"] });
  const enVente = () =>
    donneesLocales.getState().produits.flatMap(({ nom, prix, actif }) => (actif ? [[nom, prix]] : []));
  await saisir({ actif: false });
  expect(enVente()).toEqual([]);
  const { avant } = await ouvrir();
  // With every product inactive, the form must still tell M, withdrawn earlier, from the sizes
  // that went off with the model; otherwise M would come back on sale with them.
  expect(avant).toMatchObject({ actif: false, prix: 15_000, horsVente: ["M|"], codes: { "S|": "61" } });
  await saisir({ actif: true });
  expect(enVente()).toEqual([
    ["Robe · L", 15_000],
    ["Robe · S", 15_000],
  ]);
});

test("a size that comes back on sale has the price of the model by then, the others keep their own", async () => {
  const tailles = ["S", "M", "XXL"];
  await saisir({ nom: "Robe", prix: 15_000, tailles, prixPropres: { "XXL|": 18_000 } });
  await saisir({ horsVente: ["M|"] });
  // M is off sale while the price changes, so on its return it must take 16,000 and not the 15,000
  // it left with. XXL has a price of its own and ignores both.
  await saisir({ prix: 16_000 });
  await saisir({ horsVente: [] });
  expect(donneesLocales.getState().produits.map(({ nom, prix, actif }) => [nom, prix, actif])).toEqual([
    ["Robe · M", 16_000, true],
    ["Robe · S", 16_000, true],
    ["Robe · XXL", 18_000, true],
  ]);
});

test("a size and a price that another device gives a model while its form stands open stay", async () => {
  await saisir({ nom: "Robe", prix: 15_000, tailles: ["S"] });
  // This form keeps 15,000 and the single size S as its starting point. Saved last, it differs
  // from that point by the name alone, so only the name may change, and it reaches M too, a size
  // the form never showed.
  const ouverte = await ouvrir();
  await saisir({ prix: 16_000, tailles: ["S", "M"] });
  await saisir({ nom: "Robe Sira" }, Promise.resolve(ouverte));
  expect(donneesLocales.getState().produits.map(({ nom, prix, actif }) => [nom, prix, actif])).toEqual([
    ["Robe Sira · M", 16_000, true],
    ["Robe Sira · S", 16_000, true],
  ]);
});
