import "@/core/data/navigateurEssai";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { demarrerServeur, type Serveur } from "../../../server/serveur";

let serveur: Serveur;
beforeAll(async () => {
  serveur = await demarrerServeur();
  vi.stubEnv("VITE_ADRESSE_API", serveur.adresse);
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await serveur.arreter();
});

test("on a paired device the server makes the changes; without pairing they stay here", async () => {
  const bases = await import("@/core/data/bases");
  const { appairerPoste } = await import("@/core/device/appairage");
  const { enregistrerPoste, lirePoste, oublierPoste } = await import("@/core/device/poste");
  const { ouvrirSessionGestion } = await import("@/core/device/apiGestion");
  const { enregistrerFournisseurGestion, enregistrerModeleGestion, enregistrerTableGestion } = await import(
    "./gestionCatalogue"
  );
  const { codesTablesGestion, enregistrerEtablissementGestion } = await import("./gestionEtablissement");
  const { enregistrerProduitGestion } = await import("./produits");
  const AWA = "utilisateur:awa";

  const etablissementId = serveur.plateforme.etat.etablissements[0]?.id ?? "";
  enregistrerPoste(await appairerPoste(serveur.plateforme.creerCode(etablissementId, "Caisse")));
  bases.ouvrirBases();
  const table = { nom: "Table d'essai", zone: "Jardin", places: 2 };
  await expect(enregistrerTableGestion(table, AWA)).rejects.toMatchObject({ code: "session_requise" });
  await ouvrirSessionGestion(AWA, "258025");
  await enregistrerTableGestion(table, AWA);
  await enregistrerFournisseurGestion({ nom: "Dépôt Est", telephone: "699", delai: 1, note: "" }, AWA);
  const categorieId = "categorie:boissons";
  await enregistrerProduitGestion({ nom: "Sirop d'essai", prix: 500, categorieId, actif: true }, AWA);
  const modele = { nom: "Boubou", categorieId, tailles: ["M"], couleurs: [], prix: 9_000 };
  const { variantes } = await enregistrerModeleGestion({ ...modele, variantes: [{ taille: "M" }] }, AWA);
  expect(variantes).toHaveLength(1);
  await enregistrerEtablissementGestion({ parametres: { finJournee: 3 } }, AWA);
  expect(lirePoste()?.etablissement.parametres).toMatchObject({ finJournee: 3 });

  const enLigne = serveur.plateforme.base(lirePoste()?.bases.catalogue ?? "");
  const noms = enLigne?.ids().map((id) => enLigne.lire(id)?.nom);
  expect(noms).toEqual(expect.arrayContaining(["Table d'essai", "Dépôt Est", "Sirop d'essai", "Boubou"]));
  expect((await bases.baseCatalogue.info()).doc_count).toBe(0);

  oublierPoste();
  bases.ouvrirBases();
  await enregistrerTableGestion(table, AWA);
  expect((await bases.baseCatalogue.info()).doc_count).toBe(1);
  await expect(codesTablesGestion()).rejects.toThrow("pas en démonstration");
});
