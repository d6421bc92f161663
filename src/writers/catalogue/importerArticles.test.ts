/*
 * Checks that an import of articles can stop half-way and be taken up again without making a
 * product twice or counting its stock twice. The helpers read the file against the current
 * catalogue, keep the lines without errors and make an import of them, which starts only when a
 * test calls `mener`. Three tests break a run, at a local write or on the network, then begin
 * again under another key or resume the same import object. The other brings back an archived
 * article.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Article } from "@/core/data/documents/catalogue";
import type { DocumentBase } from "@/core/data/documents/commun";
import { noterPasse } from "@/core/data/passeConnu";
import { demarrerServeur } from "../../../server/serveur";
import { panneEcriture } from "../baseEssai";

appareilNeuf();

const AWA = "utilisateur:awa" as const;
/**
 * Each line has its case: Coca spells the category and subcategory of Fanta differently, Conseil
 * has neither category nor stock, Sel has a stock of zero and a Sodas under another parent, and
 * Poivre repeats the code of Sel, so that five of the six lines can come in.
 */
const FICHIER = [
  "Nom;Prix;Catégorie;Sous-catégorie;Stock;Prix d'achat;Ean",
  "Fanta;500;Boissons;Sodas;24;350;",
  "Coca;500;boissons !;SODAS;12;350;",
  "Conseil;1000;;;;;",
  "Sel;200;Épicerie;Sodas;0;;6001",
  "Poivre;300;Épicerie;;4;;6001",
  "Riz;900;Épicerie;;30;700;",
].join("\n");

/**
 * Imported at the call, not at the top: after `vi.resetModules` the last test needs new instances,
 * loaded once the server's address is in the environment.
 */
const modules = async () => ({
  bases: await import("@/core/data/bases"),
  ...(await import("@/core/data/donneesLocales")),
  ...(await import("@/core/data/magasin")),
  ...(await import("@/core/device/apiGestion")),
  ...(await import("@/core/device/appairage")),
  ...(await import("@/core/device/poste")),
  ...(await import("@/core/settings/devises")),
  ...(await import("@/domain/catalogue/import/lignesArticles")),
  ...(await import("@/domain/catalogue/import/lireCsv")),
  ...(await import("@/domain/stock/niveaux")),
  ...(await import("./gestionCatalogue")),
  ...(await import("./importerArticles")),
  ...(await import("./rafraichirCatalogue")),
});

type Modules = Awaited<ReturnType<typeof modules>>;

/**
 * The catalogue is refreshed first because the errors depend on it: the same file reads
 * differently once its products exist. Conseil, which names no category, goes to Divers.
 */
async function lire(m: Modules) {
  await m.rafraichirCatalogue();
  const contexte = { devise: m.resoudreDevise("XAF"), categorie: "Divers" };
  return m.lireArticles(m.lireCsv(FICHIER), m.donneesLocales.getState(), contexte).articles;
}

async function importer(m: Modules, cle: string) {
  const pretes = (await lire(m)).filter(({ erreurs }) => !erreurs.length);
  return m.importerArticles(pretes, AWA, cle);
}

/**
 * Keyed by name, so two articles of the same name would show as one; an article without a stock
 * level, such as Conseil, doesn't appear.
 */
async function stock(m: Modules) {
  await m.charger();
  const niveaux = [...m.stockCourant(m.donneesLocales.getState()).values()];
  return Object.fromEntries(niveaux.map(({ article, quantite }) => [article.nom, quantite]));
}

const STOCK = { Fanta: 24, Coca: 12, Sel: 0, Riz: 30 };
/**
 * In the order of the file: the fifth line, Poivre, stays refused for its code even when the rest
 * has come in.
 */
const TOUT_ENTRE = [["existe"], ["existe"], ["existe"], ["existe"], ["codeDouble"], ["existe"]];

test("stock that can't be written ends the run, and comes in with the same file", async () => {
  const m = await modules();
  const premier = await importer(m, "plein");
  panneEcriture("Plus de place", "mouvement");
  await expect(premier.mener()).rejects.toThrow("Plus de place");
  expect(premier.etat.getState()).toMatchObject({ total: 5, faits: 5 });
  // The five categories are Boissons, its Sodas, Divers, Épicerie and its own Sodas. Three stocks
  // are awaited, not four, since the zero of Sel needs no movement.
  expect(premier.bilan()).toEqual({ categories: 5, stations: ["bar"], stock: 0, stockAttendu: 3 });

  // The power went too: only the file is left.
  const second = await importer(m, "suite");
  // Only Fanta, Coca and Riz are left, for their stock; Conseil and Sel were complete.
  expect(second.etat.getState().total).toBe(3);
  await second.mener();
  expect(await stock(m)).toEqual(STOCK);
  expect((await lire(m)).map(({ erreurs }) => erreurs)).toEqual(TOUT_ENTRE);

  // Once the product is renamed, the file's Fanta no longer matches it by name, but the article
  // keeps its name: its stock must stay at 24, not become 48.
  const fanta = m.donneesLocales.getState().produits.find(({ nom }) => nom === "Fanta");
  await m.enregistrerProduitGestion({ ...fanta!, nom: "Fanta 33 cl" }, AWA);
  await (await importer(m, "renomme")).mener();
  expect(await stock(m)).toEqual(STOCK);
});

test("products whose long names differ at their end have a stock each, which a second try finds", async () => {
  const m = await modules();
  const nom = (litres: number) =>
    `Huile de palme raffinée de la coopérative de Foumbot, bidon de ${litres} L`;
  // The litres serve as the end of the name and as the stock, so a mix-up of the two articles
  // would show in the quantities.
  const lignes = [1, 5].map((litres) => ({
    ligne: litres,
    nom: nom(litres),
    prix: 900,
    categorie: "Épicerie",
    stock: litres,
    cout: 700,
    repetitions: [],
    erreurs: [],
  }));
  await m.charger();
  panneEcriture("Plus de place", "produit");
  await expect(m.importerArticles(lignes, AWA, "plein").mener()).rejects.toThrow("Plus de place");
  await m.charger();
  const second = m.importerArticles(lignes, AWA, "suite");
  await second.mener();
  expect(second.etat.getState()).toMatchObject({ faits: 2, refuses: [] });
  expect(Object.values(await stock(m))).toEqual([1, 5]);
});

test.each([
  ["at the stock of the file", undefined, 20],
  ["and corrects nothing before the device knows its level", new Date().toISOString(), 3],
])("what is sold again takes up the article that was archived, %s", async (_, recents, attendu) => {
  const m = await modules();
  await m.charger();
  const ligne = { ligne: 2, nom: "Bissap", prix: 500, categorie: "Jus", repetitions: [], erreurs: [] };
  await m.importerArticles([{ ...ligne, stock: 3 }], AWA, "saison").mener();
  await m.charger();
  const { articles, produits } = m.donneesLocales.getState();
  const nomme = ({ nom }: { nom: string }) => nom === "Bissap";
  await m.enregistrerArticleGestion({ ...articles.find(nomme)!, actif: false }, AWA);
  // The product gives up its name too, so that only the archived article still answers to Bissap.
  await m.enregistrerProduitGestion({ ...produits.find(nomme)!, nom: "Bissap, ancien" }, AWA);
  await m.charger();

  // With no date, the stock of 3 is brought to the file's 20, not to 23; with a recent one it
  // stays at 3. The article becomes active again in both cases.
  noterPasse(recents);
  await m.importerArticles([{ ...ligne, stock: 20 }], AWA, "reprise").mener();
  // This state belongs to the module and would otherwise carry over to the next test.
  noterPasse();
  expect(await stock(m)).toMatchObject({ Bissap: attendu });
  expect(m.donneesLocales.getState().articles.find(nomme)?.actif).toBe(true);
});

test("a pharmacy's file comes in once although the network went down in the middle", async () => {
  const serveur = await demarrerServeur();
  vi.stubEnv("VITE_ADRESSE_API", serveur.adresse);
  vi.resetModules();
  const m = await modules();
  const [exemple] = serveur.plateforme.etat.etablissements;
  // The copy goes into another establishment, so it drops its revision; it takes the identifier
  // under which the test opens its session and signs its changes.
  const proprietaire = { ...serveur.plateforme.utilisateurs(exemple!.id)[0]!, _id: AWA, _rev: undefined };
  const reglages = { _id: "parametres:etablissement", type: "parametres", secteur: "sante" };
  const { id } = serveur.plateforme.creerEtablissement({}, [proprietaire, reglages]);
  m.enregistrerPoste(await m.appairerPoste(serveur.plateforme.creerCode(id, "Caisse")));
  m.bases.ouvrirBases();
  await m.ouvrirSessionGestion(AWA, "258025");
  const noms = (type: string) =>
    serveur.plateforme
      .catalogue(id)
      .documents<DocumentBase & { nom: string }>(type)
      .map(({ nom }) => nom)
      .sort();

  const premier = await importer(m, "coupe");
  // Just after the server has written a product: its answer is lost.
  let coupe = false;
  // Kept before the spy takes its place, so that the mock can still reach the real server.
  const { fetch } = globalThis;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (adresse, options) => {
    const reponse = coupe ? undefined : await fetch(adresse, options);
    // The request for Coca has already been answered when this turns true, so the server holds the
    // product while the device sees a failure. It then stays true, and later calls fail without
    // being sent.
    coupe ||= String(adresse).endsWith("/gestion/produits") && String(options?.body).includes("Coca");
    if (coupe || !reponse) throw new TypeError("Failed to fetch");
    return reponse;
  });
  await expect(premier.mener()).rejects.toMatchObject({ code: "hors_ligne" });
  expect(noms("produit")).toContain("Coca");
  vi.restoreAllMocks();

  // The same import object goes on: Coca, whose answer was lost, must be there once.
  await premier.mener();
  expect(noms("produit")).toEqual(["Coca", "Conseil", "Fanta", "Riz", "Sel"]);
  expect(noms("categorie")).toEqual(["Boissons", "Divers", "Sodas", "Sodas", "Épicerie"]);
  const articles = serveur.plateforme.catalogue(id).documents<Article>("article");
  // The file gives neither unit nor perishability: the expected values go with the `sante` sector
  // set above.
  expect(new Set(articles.map(({ unite, perissable }) => `${unite} ${perissable}`))).toEqual(
    new Set(["boîte true"]),
  );
  expect(premier.etat.getState()).toMatchObject({ total: 5, faits: 5, refuses: [] });
  expect(await stock(m)).toEqual(STOCK);
  expect((await lire(m)).map(({ erreurs }) => erreurs)).toEqual(TOUT_ENTRE);

  vi.unstubAllEnvs();
  await serveur.arreter();
});
