/*
 * Runs the catalogue writers, and some for settings and staff, against a test device, then reads
 * the stored records back to see what was kept, normalised or dropped. Refusals are recognised by
 * part of their French message, and several tests also check that a refused call wrote nothing.
 * The tests share an author and two sample records, which they spread and alter for each case.
 * They rely on starting without the records of the test before.
 */
import { documentEssai } from "@/core/data/listesEssai";
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import type {
  Article,
  Categorie,
  Modele,
  Produit,
  Ressource,
  Table,
  Utilisateur,
} from "@/core/data/documents/catalogue";
import type { DocumentParametres } from "@/core/data/documents/parametres";
import { verifierPin } from "@/core/device/codePin";
import { journal } from "../baseEssai";
import { lireCatalogueParType } from "../ecriture";
import {
  enregistrerEtablissementGestion,
  enregistrerStationsPreparationGestion,
  enregistrerTaxeSejourGestion,
  reglerTresorerieGestion,
} from "../settings/gestionReglages";
import { affecterGestion, creerMembreGestion, definirFonctionGestion } from "../staff/gestionMembres";
import {
  deplacerGestion,
  enregistrerArticleGestion,
  enregistrerCategorieGestion,
  enregistrerFournisseurGestion,
  enregistrerModeleGestion,
  enregistrerProduitGestion,
  enregistrerRessourceGestion,
  enregistrerTableGestion,
  suivreDepuisMenuGestion,
  supprimerCategorieGestion,
} from "./gestionCatalogue";

const AWA = "utilisateur:awa" as const;

// Provides `categorie:1`, which the sample product needs, as a product in an unknown category is
// refused. The tests also count on a fresh base: the one on menu products expects a single article
// although the test before it stores several.
appareilNeuf("categorie:1");

const produit = { nom: "Savon", prix: 350, categorieId: "categorie:1", actif: true };
/**
 * `famille` is empty, and `seuil` and `bloquer` are set, on purpose: the packaging test shows what
 * the writer makes of them.
 */
const article = {
  nom: "Savon",
  famille: "",
  unite: "pièce",
  seuil: 5,
  cout: 200,
  bloquer: true,
  actif: true,
};

test("nothing goes into a category, or to a station, that was taken away meanwhile", async () => {
  const perdue = { ...produit, categorieId: "categorie:supprimee" };
  await expect(enregistrerProduitGestion(perdue, AWA)).rejects.toThrow("La catégorie choisie n’existe plus");
  const robe = { nom: "Robe", prix: 9_000, tailles: ["S"], couleurs: [], variantes: [{ taille: "S" }] };
  const modele = { ...robe, categorieId: "categorie:supprimee" };
  await expect(enregistrerModeleGestion(modele, AWA)).rejects.toThrow("La catégorie choisie n’existe plus");
  const pizzas = { nom: "Pizzas", station: "four" };
  // The category is refused while no station `four` exists. The same object is accepted further
  // down, once the station is declared, which shows that the station was the only obstacle.
  await expect(enregistrerCategorieGestion(pizzas, AWA)).rejects.toThrow("Le poste de préparation choisi");
  await enregistrerStationsPreparationGestion(
    () => [{ id: "four", nom: "Four", icone: "grill", roles: [] }],
    AWA,
  );
  await enregistrerCategorieGestion(pizzas, AWA);
  // The refused model must not leave products behind for its sizes either.
  expect(await lireCatalogueParType("produit")).toEqual([]);
});

test("a barcode serves one product or sale unit only; empty groups are not stored", async () => {
  const { id } = await enregistrerProduitGestion(
    { ...produit, codeBarre: " 123 ", prixGros: {}, unitesVente: [], mesure: "kg" },
    AWA,
  );
  const [stocke] = await lireCatalogueParType<Produit>("produit");
  // The code was typed as " 123 " and is stored without its spaces. The later clash with "123"
  // depends on that.
  expect(stocke).toMatchObject({ codeBarre: "123" });
  for (const vide of ["prixGros", "unitesVente", "mesure"]) expect(stocke).not.toHaveProperty(vide);
  const carton = { id: "u1", nom: "Carton", quantite: 20, prix: 6_000, codeBarre: "123" };
  // Two ways to use a code twice: a carton of another product, and a carton of the very product
  // that already bears the code. The second shows that a product is also checked against its own
  // sale units.
  for (const refuse of [
    { ...produit, nom: "Lessive", unitesVente: [carton] },
    { ...produit, _id: id, codeBarre: "123", unitesVente: [carton] },
  ])
    await expect(enregistrerProduitGestion(refuse, AWA)).rejects.toThrow("Ce code-barres est déjà utilisé");
  // The save replaces what the form covers: without `codeBarre` in the request, the stored code
  // goes. The creation date isn't part of the request and has to survive.
  await enregistrerProduitGestion({ ...produit, _id: id, prix: 400 }, AWA);
  const [change] = await lireCatalogueParType<Produit>("produit");
  expect(change).toMatchObject({ prix: 400, creeLe: stocke!.creeLe });
  expect(change).not.toHaveProperty("codeBarre");
});

test("an article turned into a returnable packaging loses its level, pack and serial numbers", async () => {
  const { id } = await enregistrerArticleGestion(
    { ...article, conditionnement: { nom: "carton", quantite: 12 }, serie: "serie", perissable: true },
    AWA,
  );
  // The request still asks for a threshold of 5 and, through `article`, for blocking. The writer
  // overrides both for a returnable packaging, giving 0 and false, and files the empty family
  // under "Divers".
  await enregistrerArticleGestion({ ...article, _id: id, consigne: true, seuil: 5 }, AWA);
  const [casier] = await lireCatalogueParType<Article>("article");
  expect(casier).toMatchObject({
    consigne: true,
    seuil: 0,
    bloquer: false,
    perissable: false,
    famille: "Divers",
  });
  expect(casier).not.toHaveProperty("serie");
  expect(casier).not.toHaveProperty("conditionnement");

  // Once a drink refers to this packaging, it can't become an ordinary article again, or the link
  // would point at something that isn't returnable.
  await enregistrerArticleGestion({ ...article, nom: "Bière", emballageId: id }, AWA);
  await expect(enregistrerArticleGestion({ ...article, _id: id }, AWA)).rejects.toThrow(
    "retirez d’abord ce lien",
  );
  // Names are compared without case or accents, so "SAVÔN" collides with the "Savon" already
  // stored.
  await expect(enregistrerArticleGestion({ ...article, nom: "SAVÔN" }, AWA)).rejects.toThrow("existe déjà");
  await expect(
    enregistrerArticleGestion({ ...article, nom: "Jus", emballageId: "article:inconnu" }, AWA),
  ).rejects.toThrow("Choisissez un emballage consigné.");
});

test("menu products get their stock articles all together or not at all", async () => {
  const { id: savon } = await enregistrerProduitGestion(produit, AWA);
  const { id: riz } = await enregistrerProduitGestion({ ...produit, nom: "Riz" }, AWA);
  // An article named "RIZ" already exists, so tracking the product "Riz" would create a second one
  // of the same name. This is what makes the joint request below fail.
  await enregistrerArticleGestion({ ...article, nom: "RIZ" }, AWA);
  const suivi = (produitId: string) => ({ produitId, unite: "pièce", seuil: 1, cout: 100 });
  await expect(suivreDepuisMenuGestion([suivi(savon), suivi(riz)], AWA)).rejects.toThrow(
    "liez-le depuis la fiche",
  );
  // The one article is "RIZ" from above: the soap, valid by itself, wasn't created when the rice
  // was refused.
  expect(await lireCatalogueParType("article")).toHaveLength(1);
  const { articles } = await suivreDepuisMenuGestion([suivi(savon)], AWA);
  // Tracking also links the product to its new article, one unit of stock for each unit sold.
  expect((await baseCatalogue.get<Produit>(savon)).composition).toEqual([
    { articleId: articles[0]?.articleId, quantite: 1 },
  ]);
});

test("categories: one level of children, names apart under each parent, never deleted with their articles", async () => {
  const creer = (nom: string, parentId?: string) =>
    enregistrerCategorieGestion({ nom, station: "bar", parentId }, AWA);
  const { id: boissons } = await creer("Boissons");
  const { id: frais } = await creer("Frais");
  const { id: bieres } = await creer("Crème", boissons);
  // The same name is accepted under another parent, while "CREME" under the first parent is
  // refused: uniqueness holds among the children of one parent, without regard to case or accents.
  await creer("Creme", frais);
  await expect(creer("CREME", boissons)).rejects.toThrow("existe déjà");
  // `bieres` already has a parent, so it can't become one: that would make a second level.
  await expect(creer("Autre", bieres)).rejects.toThrow("Catégorie parente invalide.");
  await expect(supprimerCategorieGestion(boissons, AWA)).rejects.toThrow("a encore 1 sous-catégorie");
  // The product is inactive and still prevents the deletion, since its record goes on referring to
  // the category.
  await enregistrerProduitGestion({ ...produit, categorieId: bieres, actif: false }, AWA);
  await expect(supprimerCategorieGestion(bieres, AWA)).rejects.toThrow(
    "« Crème » contient encore 1 article.",
  );

  const place = async (id: string) => (await baseCatalogue.get<Categorie>(id)).ordre;
  // A new category is placed after the earlier ones, so `frais` starts behind `boissons` and a
  // move of -1 takes it ahead.
  expect(await place(frais)).toBeGreaterThan(await place(boissons));
  await deplacerGestion("categorie", frais, -1, AWA);
  expect(await place(frais)).toBeLessThan(await place(boissons));
  // The first one has nowhere to go, and the journal says nothing.
  await deplacerGestion("categorie", frais, -1, AWA);
  // Counted after the second move, which may still have had a place to gain. Only the third has to
  // leave the journal as it was.
  const entrees = (await journal()).length;
  await deplacerGestion("categorie", frais, -1, AWA);
  expect(await journal()).toHaveLength(entrees);
});

test("a clothing model saved with one size fewer withdraws that size and keeps the codes of the others", async () => {
  const modele = {
    nom: "Chemise",
    categorieId: "categorie:1",
    tailles: ["M", "L"],
    couleurs: [],
    prix: 8_000,
  };
  const creation = await enregistrerModeleGestion(
    { ...modele, variantes: [{ taille: "M" }, { taille: "L" }] },
    AWA,
  );
  const codes = creation.variantes.map(({ codeBarre }) => codeBarre);
  expect(new Set(codes).size).toBe(2);
  // The generated codes have 13 digits and begin with 29.
  expect(codes[0]).toMatch(/^29\d{11}$/);
  // Size L is missing from `variantes`, though still listed in `tailles`. It's the absent variant
  // that withdraws the product.
  const suite = { ...modele, _id: creation.id, prix: 9_000, variantes: [{ taille: "M" }] };
  expect((await enregistrerModeleGestion(suite, AWA)).variantes[0]?.codeBarre).toBe(codes[0]);
  const produits = await lireCatalogueParType<Produit>("produit");
  // L isn't deleted but set inactive, and keeps its old price of 8,000. M takes the new price of
  // 9,000 under the same barcode, so labels already printed still work.
  expect(Object.fromEntries(produits.map(({ nom, actif, prix }) => [nom, [actif, prix]]))).toEqual({
    "Chemise · M": [true, 9_000],
    "Chemise · L": [false, 8_000],
  });
  expect(await lireCatalogueParType<Modele>("modele")).toHaveLength(1);
});

test("a size, on sale or withdrawn, goes to another category with its model, never alone", async () => {
  const robes = (await enregistrerCategorieGestion({ nom: "Robes", station: "bar" }, AWA)).id;
  const boubou = {
    nom: "Boubou",
    categorieId: "categorie:1",
    tailles: ["M", "L"],
    couleurs: [],
    prix: 8_000,
  };
  const tailles = [{ taille: "M" }, { taille: "L" }];
  const { id, variantes } = await enregistrerModeleGestion({ ...boubou, variantes: tailles }, AWA);
  // Looks up the products of the first save, so that size L is still checked after the model is
  // saved without it.
  const rangees = () =>
    Promise.all(
      variantes.map(async ({ produitId }) => (await baseCatalogue.get<Produit>(produitId)).categorieId),
    );
  const m = await baseCatalogue.get<Produit>(variantes[0]?.produitId ?? "");
  // Saved as a single product, the size takes the new price but not the new category, which
  // belongs to the model.
  await enregistrerProduitGestion({ ...m, prix: 9_000, categorieId: robes }, AWA);
  expect(await baseCatalogue.get(m._id)).toMatchObject({ prix: 9_000, categorieId: "categorie:1" });
  await enregistrerModeleGestion(
    { ...boubou, _id: id, categorieId: robes, variantes: [{ taille: "M" }] },
    AWA,
  );
  // Both sizes have moved, though the request named only M: a withdrawn size left behind would be
  // in a different category from its model.
  expect(await rangees()).toEqual([robes, robes]);
});

test("of two changes of one record made at once, both succeed and the later one stays", async () => {
  const { id } = await enregistrerProduitGestion(produit, AWA);
  const lu = await baseCatalogue.get<Produit>(id);
  // Both saves start from the same copy, so the second works from a record that the first has
  // changed meanwhile. It must neither fail on that nor lose its price.
  await Promise.all([400, 450].map((prix) => enregistrerProduitGestion({ ...lu, prix }, AWA)));
  expect(await baseCatalogue.get(id)).toMatchObject({ prix: 450 });
});

test("details emptied in a form leave the stored record", async () => {
  const fournisseur = { nom: "Dépôt", telephone: "+237 6 99", delai: 2, note: "" };
  const { id } = await enregistrerFournisseurGestion(
    { ...fournisseur, email: "a@b.cm", contact: "Paul" },
    AWA,
  );
  // `email` is absent from this save and disappears, while `contact` is sent again and stays. The
  // phone number loses its spaces on the way.
  await enregistrerFournisseurGestion({ ...fournisseur, _id: id, contact: "Paul" }, AWA);
  const stocke = await baseCatalogue.get(id);
  expect(stocke).toMatchObject({ telephone: "+237699", contact: "Paul", actif: true });
  expect(stocke).not.toHaveProperty("email");
  // The accounts would take two records of one name for one supplier.
  await expect(enregistrerFournisseurGestion({ ...fournisseur, nom: "depot " }, AWA)).rejects.toThrow(
    "Le fournisseur « Dépôt » existe déjà.",
  );

  await enregistrerRessourceGestion(
    { nom: "Salle A", genre: "salle", capacite: 80, horsService: "Travaux" },
    AWA,
  );
  const [salle] = await lireCatalogueParType<Ressource>("ressource");
  // The capacity isn't sent this time and the stored 80 remains, unlike the supplier's missing
  // email above. A list of exactly one record also shows that the room was updated and not added
  // again.
  await enregistrerRessourceGestion(
    { _id: salle?._id, nom: "Salle A", genre: "salle", horsService: "" },
    AWA,
  );
  expect(await lireCatalogueParType<Ressource>("ressource")).toEqual([
    expect.objectContaining({ capacite: 80, ordre: 0, actif: true }),
  ]);
  await enregistrerTableGestion({ nom: "T1", zone: "Terrasse", places: 4, minimum: 5_000 }, AWA);
  const [table] = await lireCatalogueParType<Table>("table");
  // A minimum of 0 means none, so the field is removed instead of being stored as 0.
  await enregistrerTableGestion({ ...table!, minimum: 0 }, AWA);
  expect((await lireCatalogueParType<Table>("table"))[0]).not.toHaveProperty("minimum");
});

test("settings change group by group; a station in use stays", async () => {
  const lire = async () => (await lireCatalogueParType<DocumentParametres>("parametres"))[0];
  await enregistrerEtablissementGestion(
    { nom: "Chez Awa", parametres: { devise: "XOF" }, fiscalite: { niu: "m12" } },
    AWA,
  );
  // Only `finJournee` is sent: the currency in the same group stays, and `fiscalite` given as
  // undefined leaves the stored group alone. The tax number was put in capitals by the first save.
  await enregistrerEtablissementGestion({ parametres: { finJournee: 4 }, fiscalite: undefined }, AWA);
  expect(await lire()).toMatchObject({
    nom: "Chez Awa",
    parametres: { devise: "XOF", finJournee: 4 },
    fiscalite: { niu: "M12" },
  });
  await reglerTresorerieGestion(() => ({ categories: ["Gaz"], modes: ["carte"] }), AWA);
  // Cash is added to the modes, in first place, even though the request lists only the card.
  expect((await lire())?.tresorerie).toEqual({ categories: ["Gaz"], modes: ["especes", "carte"] });
  // With no category and no fee left, the whole group is removed from the settings.
  await reglerTresorerieGestion(() => ({ categories: [], frais: {} }), AWA);
  expect(await lire()).not.toHaveProperty("tresorerie");
  await enregistrerTaxeSejourGestion({ montant: 0, parPersonne: true }, AWA);
  expect(await journal()).toContain("taxe.modification | Sans taxe de séjour");

  await creerMembreGestion({ nom: "Ali", role: "barman", pin: "2580" }, AWA);
  const pizza = { id: "pizza", nom: "Pizza", roles: ["cuisinier" as const] };
  await enregistrerStationsPreparationGestion(() => [{ ...pizza, roles: ["cuisinier", "barman"] }], AWA);
  const [ali] = await lireCatalogueParType<Utilisateur>("utilisateur");
  // The station is put on the member's record directly, to set up the case where their role then
  // loses access to it.
  await baseCatalogue.put(documentEssai<Utilisateur>({ ...ali, postes: ["pizza"] }));
  // The station no longer admits barmen, so saving it also takes it away from Ali. It was his only
  // one, and the field goes instead of staying as an empty list.
  await enregistrerStationsPreparationGestion(() => [pizza], AWA);
  expect(await baseCatalogue.get(ali!._id)).not.toHaveProperty("postes");
  await enregistrerCategorieGestion({ nom: "Pizzas", station: "pizza" }, AWA);
  // A category still sends its orders to this station, so emptying the list is refused and the
  // settings keep their one station.
  await expect(enregistrerStationsPreparationGestion(() => [], AWA)).rejects.toThrow(
    "« pizza » prépare encore",
  );
  expect((await lire())?.postes).toHaveLength(1);
});

test("a member's code opens their session only; a new role drops their stations", async () => {
  await creerMembreGestion({ nom: "Ali", role: "barman", pin: "2580", fonction: "  Chef   de bar " }, AWA);
  const [ali] = await lireCatalogueParType<Utilisateur>("utilisateur");
  expect(ali).toMatchObject({ fonction: "Chef de bar", actif: true });
  // The code is checked against the salt and the hash stored with the member, so one wrong digit
  // is enough to fail.
  expect(await verifierPin("2580", ali!.sel, ali!.pinHash)).toBe(true);
  expect(await verifierPin("2581", ali!.sel, ali!.pinHash)).toBe(false);
  await definirFonctionGestion(ali!, "   ", AWA);
  // Receives the same `ali` as the call before, read while the job title was still there. The
  // title must not come back with the new role.
  await affecterGestion(ali!, "serveur", AWA);
  const change = await baseCatalogue.get<Utilisateur>(ali!._id);
  expect(change.role).toBe("serveur");
  expect(change).not.toHaveProperty("fonction");
});
