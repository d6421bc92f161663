/*
 * Plays the same evening of management twice, first on the device's own bases and then on a device
 * paired with a real test server, and expects the same answers, catalogue and journal.
 * `premiereSoiree` makes the changes and collects the replies, refusals included; `comparable`
 * takes out what can't be equal between two runs. The rest of the test goes on with the paired
 * device: the server's documents are changed behind its back, to check that a change made from an
 * old view keeps what others have done. The steps build on each other, so their order matters.
 */
import type { IdPersonne } from "@/core/data/documents/formes";
import { documentEssai } from "@/core/data/listesEssai";
import "@/core/data/navigateurEssai";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { Base } from "@/core/data/bases";
import type { Promotion, Table, Utilisateur } from "@/core/data/documents/catalogue";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { DocumentParametres } from "@/core/data/documents/parametres";
import { demarrerServeur, type Serveur } from "../../../server/serveur";

let serveur: Serveur;
// The address is set before the module cache is emptied, so that what `modules` imports later is
// evaluated with it.
beforeAll(async () => {
  serveur = await demarrerServeur();
  vi.stubEnv("VITE_ADRESSE_API", serveur.adresse);
  vi.resetModules();
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await serveur.arreter();
});

const AWA = "utilisateur:awa" as const;

/**
 * Imported at run time, since static imports would be evaluated before the server has an address.
 * `bases` stays a namespace: its exports are read at each use, whereas spreading them would freeze
 * the values that they had here.
 */
const modules = async () => ({
  bases: await import("@/core/data/bases"),
  ...(await import("@/core/data/donneesLocales")),
  ...(await import("@/core/data/magasin")),
  ...(await import("@/core/device/apiGestion")),
  ...(await import("@/core/device/appairage")),
  ...(await import("@/core/device/codeGestion")),
  ...(await import("@/core/device/poste")),
  ...(await import("./fichesEcrites")),
  ...(await import("./gestionCatalogue")),
  ...(await import("../settings/gestionReglages")),
  ...(await import("../staff/gestionMembres")),
});
type Modules = Awaited<ReturnType<typeof modules>>;

/** An owner's first evening, with some mistakes. Tells the answer to each change, or why it was refused. */
async function premiereSoiree(m: Modules): Promise<unknown[]> {
  const reponses: unknown[] = [];
  // A refusal adds its message to the answers and gives undefined, so the evening goes on. A
  // change awaited without `faire` has to succeed, or the test fails.
  const faire = async <R>(action: Promise<R>): Promise<R | undefined> => {
    const reponse = await action.catch((erreur: Error) => void reponses.push(erreur.message));
    if (reponse) reponses.push(reponse);
    return reponse ?? undefined;
  };
  // A refused creation gives an empty id instead of stopping the run.
  const id = async (action: Promise<{ id: string }>) => (await faire(action))?.id ?? "";
  const idMembre = async (champs: Parameters<typeof m.creerMembreGestion>[0]) =>
    (await id(m.creerMembreGestion(champs, AWA))) as IdPersonne;

  const boissons = await id(m.enregistrerCategorieGestion({ nom: "Boissons", station: "bar" }, AWA));
  const sucres = { nom: "Sucrés", station: "bar", parentId: boissons };
  const sodas = await id(m.enregistrerCategorieGestion(sucres, AWA));
  // Three doubtful changes follow: nearly the same name again, a category placed inside itself,
  // and the deletion of one that still has a sub-category. Whatever the answers are, both runs
  // must give the same.
  await faire(m.enregistrerCategorieGestion({ ...sucres, nom: "SUCRES" }, AWA));
  await faire(m.enregistrerCategorieGestion({ ...sucres, _id: boissons }, AWA));
  await faire(m.supprimerCategorieGestion(boissons, AWA));

  const sirop = {
    nom: " Sirop ",
    prix: 500,
    categorieId: sodas,
    codeBarre: "61",
    marque: "Or",
    photo: "data:,",
  };
  const siropId = await id(m.enregistrerProduitGestion({ ...sirop, parPoids: true, mesure: "l" }, AWA));
  // Another product with the barcode that the syrup already has.
  await faire(m.enregistrerProduitGestion({ ...sirop, nom: "Autre" }, AWA));
  // Taken out so that the next save lacks these keys altogether, which is not the same as sending
  // them empty.
  const { codeBarre, photo, ...sansCode } = sirop;
  await faire(m.enregistrerProduitGestion({ ...sansCode, _id: siropId, prix: 600, actif: false }, AWA));
  // First an id that no product has, then the id of a user, which exists but is of another type.
  await faire(m.enregistrerProduitGestion({ ...sirop, _id: "produit:parti" }, AWA));
  await faire(m.enregistrerProduitGestion({ ...sirop, _id: AWA }, AWA));
  await faire(m.supprimerCategorieGestion(sodas, AWA));
  await faire(m.suivreDepuisMenuGestion([{ produitId: siropId, unite: "litre", seuil: 2, cout: 300 }], AWA));

  const casier = { nom: "Casier", famille: "", unite: "pièce", seuil: 5, cout: 900, bloquer: true };
  // The crate is saved before the beer, which names it as its packaging.
  const casierId = await id(m.enregistrerArticleGestion({ ...casier, consigne: true }, AWA));
  const biere = { ...casier, nom: "Bière", emballageId: casierId, serie: "serie" as const };
  const biereId = await id(m.enregistrerArticleGestion(biere, AWA));
  // The crate is saved again without `consigne`, although the beer still refers to it.
  await faire(m.enregistrerArticleGestion({ ...casier, _id: casierId }, AWA));
  await faire(
    m.enregistrerArticleGestion({ ...casier, nom: "Bière", _id: biereId, cout: 950, revaloriser: true }, AWA),
  );

  const boubou = { nom: "Boubou", categorieId: boissons, tailles: ["M", "L"], couleurs: [], prix: 9_000 };
  // L has its own price, 9,500 instead of the model's 9,000, and M has none.
  const variantes = [{ taille: "M" }, { taille: "L", prix: 9_500, codeBarre: "77" }];
  const modeleId = await id(m.enregistrerModeleGestion({ ...boubou, variantes }, AWA));
  // L is left out of the variants, while `tailles` still lists it.
  await faire(m.enregistrerModeleGestion({ ...boubou, _id: modeleId, variantes: [{ taille: "M" }] }, AWA));

  const heureux = {
    nom: "Heure joyeuse",
    jours: [5, 1],
    categories: [boissons],
    produits: [],
    debut: "17:00",
  };
  const remise = { type: "pourcentage" as const, valeur: 10 };
  const promotionId = await id(m.enregistrerPromotionGestion({ ...heureux, remise }, AWA));
  // Without its start, to save the same promotion again with that field missing.
  const { debut, ...touteLaJournee } = heureux;
  await faire(
    m.enregistrerPromotionGestion({ ...touteLaJournee, remise, _id: promotionId, actif: false }, AWA),
  );
  const forfait = { nom: "Dix coupes", prix: 9_000, formule: "choix" as const, seances: 10 };
  const forfaitId = await id(
    m.enregistrerForfaitGestion({ ...forfait, prestations: [{ produitId: siropId, seances: 3 }] }, AWA),
  );
  await m.supprimerForfaitGestion(forfaitId, AWA);
  // Deleted a second time, outside of `faire`: deleting what is already gone must not fail.
  await m.supprimerForfaitGestion(forfaitId, AWA);
  const depot = { nom: "Dépôt", telephone: "+237 6 99", delai: 1, note: "" };
  // An e-mail address with a space in front, then an emptied one in the next save.
  const depotId = await id(m.enregistrerFournisseurGestion({ ...depot, email: " a@b.cm " }, AWA));
  await faire(m.enregistrerFournisseurGestion({ ...depot, _id: depotId, email: "" }, AWA));

  const tableId = await id(
    m.enregistrerTableGestion({ nom: "1", zone: "Salle", places: 2, minimum: 5_000 }, AWA),
  );
  // The minimum was 5,000 at first. It is left out here, and null for the next table: three forms
  // that both ways of saving must treat alike.
  await faire(m.enregistrerTableGestion({ _id: tableId, nom: "1", zone: "Salle", places: 4 }, AWA));
  await faire(m.enregistrerTableGestion({ nom: "2", zone: "Salle", places: 4, minimum: null }, AWA));
  await m.changerVisibiliteTableGestion(tableId, false, AWA);
  // The id is that of a user, not of a table.
  await faire(m.changerVisibiliteTableGestion(AWA, false, AWA));
  await m.renommerZoneGestion("Salle", "Terrasse", AWA);
  const salle = { nom: "Salle A", genre: "salle" as const, capacite: 80, horsService: "Travaux" };
  const salleId = await id(m.enregistrerRessourceGestion(salle, AWA));
  await faire(
    m.enregistrerRessourceGestion({ _id: salleId, nom: "Salle A", genre: "salle", horsService: "" }, AWA),
  );

  const ali = { nom: "Ali", role: "barman", pin: "258014", fonction: " Chef  de bar " } as const;
  const aliId = await idMembre(ali);
  // An unknown role, together with a PIN that the member before has already taken.
  await faire(m.creerMembreGestion({ nom: "Zoé", role: "chef" as never, pin: "258014" }, AWA));
  await m.definirStationsGestion({ _id: aliId }, ["bar"], AWA);
  await m.affecterGestion({ _id: aliId }, "serveur", AWA);
  await m.changerActifGestion({ _id: aliId }, false, AWA);
  const chef = await idMembre({ nom: "Marc", role: "barman", pin: "2580" });
  // `modifierMembreGestion` takes the member as a document, not an id alone, so one is built here
  // around the id just received.
  const marc = documentEssai<Utilisateur>({ _id: chef, role: "barman", postes: ["bar"] });
  const voulu = { fonction: " Chef  de  cuisine ", role: "cuisinier", postes: ["cuisine"] } as const;
  await m.modifierMembreGestion(marc, voulu, AWA);

  await m.enregistrerEtablissementGestion({ nom: "Chez Awa", parametres: { devise: "XOF" } }, AWA);
  // Names one setting and one tax detail, leaving out the name and the currency. The name is
  // checked again at the end of the paired run.
  await m.enregistrerEtablissementGestion({ parametres: { finJournee: 4 }, fiscalite: { niu: "m12" } }, AWA);
  await m.enregistrerTaxeSejourGestion({ montant: 500, parPersonne: true }, AWA);
  // Suspended right after its rules were changed, which stay.
  const programme = { actif: true, palier: 1_000, seuil: 10, valeur: 500 };
  await m.enregistrerFideliteGestion(() => programme, AWA);
  // The function receives the rules as they are stored, so changing `actif` alone keeps the tier,
  // threshold and value just saved.
  await m.enregistrerFideliteGestion((regles) => ({ ...regles, actif: false }), AWA);
  await m.enregistrerConditionsEvenementGestion("  ", AWA);
  // Two cards of the same group, one right after the other: the second has not seen the first.
  await Promise.all([
    m.reglerTresorerieGestion((tresorerie) => ({ ...tresorerie, categories: ["Gaz"] }), AWA),
    m.reglerTresorerieGestion((tresorerie) => ({ ...tresorerie, frais: { momo: 1 } }), AWA),
  ]);
  const poste = (nom: string) => ({ id: nom.toLowerCase(), nom, roles: [] });
  await m.enregistrerStationsPreparationGestion((postes) => [...postes, poste("Chicha")], AWA);
  // Must be added to the list that already has the first new station, not to an older one.
  await m.enregistrerStationsPreparationGestion((postes) => [...postes, poste("Grill")], AWA);
  await m.enregistrerCategorieGestion({ nom: "Chichas", station: "chicha" }, AWA);
  // Empties the list while a category is still prepared at "chicha". It goes through `faire`, as a
  // refusal is a possible answer.
  await faire(m.enregistrerStationsPreparationGestion(() => [], AWA));
  return reponses;
}

/**
 * Fields that differ between two runs by nature, whatever was changed.
 */
const PROPRES = new Set(["_rev", "creeLe", "appareil", "sel", "pinHash"]);

/** Without what differs by nature: instants, devices, secrets; drawn ids and codes are named in the order they come. */
function comparable(valeur: unknown): unknown {
  // From a drawn value to its name. The first one met becomes #0 and keeps that name wherever it
  // comes back, so links between documents are still compared.
  const noms = new Map<string, string>();
  // Keys are sorted, because the order of fields says nothing. Arrays are left as they are, since
  // their order is part of what is compared.
  const texte = JSON.stringify(valeur, (_, contenu) =>
    contenu && typeof contenu === "object" && !Array.isArray(contenu)
      ? Object.fromEntries(
          Object.entries(contenu)
            .filter(([champ]) => !PROPRES.has(champ))
            .sort(([a], [b]) => (a < b ? -1 : 1)),
        )
      : contenu,
  );
  // An instant loses its time but keeps its day. Ids in the form of a UUID and numbers of 13
  // digits that begin with 29 are replaced by their names.
  return JSON.parse(
    texte.replace(/T\d\d:[\d:.]+Z/g, "").replace(/[\da-f]{8}-[\da-f-]{27}|29\d{11}/g, (tire) => {
      if (!noms.has(tire)) noms.set(tire, `#${noms.size}`);
      return noms.get(tire) as string;
    }),
  );
}

/**
 * Sorts by type and name, as drawn ids would order the two runs differently. The order also
 * decides which id becomes #0, so it has to be settled before `comparable` reads the documents.
 */
const parNom = (a: DocumentBase & { nom?: string }, b: DocumentBase & { nom?: string }) =>
  `${a.type} ${a.nom}` < `${b.type} ${b.nom}` ? -1 : 1;

test("an establishment is managed alike in the demonstration and on a paired device", async () => {
  const m = await modules();
  const awa = { _id: AWA, type: "utilisateur", nom: "Awa", role: "proprietaire", actif: true, creeLe: "" };
  // Entries of one millisecond stand in any order.
  const journal = (documents: DocumentBase[]) =>
    documents
      .flatMap(({ type, action, detail, parId }: DocumentBase & { action?: string; detail?: string }) =>
        type === "audit" ? [[action, detail, parId].join(" | ")] : [],
      )
      .sort();

  m.bases.ouvrirBases();
  // The owner must exist before the evening starts, as the changes are made in that name.
  await m.bases.baseCatalogue.put(awa);
  const ici = await premiereSoiree(m);
  const lire = async (base: Base) =>
    (await base.allDocs<DocumentBase>({ include_docs: true })).rows.flatMap(({ doc }) => doc ?? []);
  // Read before the pairing, because the bases are opened anew after it and the paired device
  // starts with an empty catalogue.
  const [catalogueIci, operationsIci] = [
    await lire(m.bases.baseCatalogue),
    await lire(m.bases.baseOperations),
  ];

  expect(catalogueIci).toContainEqual(
    expect.objectContaining({ fidelite: { actif: false, palier: 1_000, seuil: 10, valeur: 500 } }),
  );
  expect(catalogueIci).toContainEqual(
    expect.objectContaining({
      nom: "Marc",
      fonction: "Chef de cuisine",
      role: "cuisinier",
      postes: ["cuisine"],
    }),
  );

  // The server's own user is laid over the owner's record, so that the code typed below is
  // accepted. The revision is dropped, as the record is new to this establishment.
  const { id } = serveur.plateforme.creerEtablissement({}, [
    {
      ...awa,
      ...serveur.plateforme.utilisateurs(serveur.plateforme.etat.etablissements[0]!.id)[0]!,
      _rev: undefined,
    },
  ]);
  // The device is registered first, then the bases are opened again and the store is loaded, so
  // that what follows runs as a paired device.
  m.enregistrerPoste(await m.appairerPoste(serveur.plateforme.creerCode(id, "Caisse")));
  m.bases.ouvrirBases();
  await m.charger();
  // Nothing has been set up to ask for a code yet, so the refusal reaches the caller.
  await expect(m.enregistrerTableGestion({ nom: "0", zone: "", places: 2 }, AWA)).rejects.toMatchObject({
    code: "session_requise",
  });
  const demanderCode = vi.fn(async () => void (await m.ouvrirSessionGestion(AWA, "258025")));
  m.surCodeRequis(demanderCode);
  // Two requests that need a session at the same moment must share one question, not ask for the
  // code twice.
  await Promise.all([m.verifierSessionGestion(), m.codesTablesGestion()]);
  expect(demanderCode).toHaveBeenCalledTimes(1);
  const enLigne = await premiereSoiree(m);

  expect(comparable(enLigne)).toEqual(comparable(ici));
  // The owner is left out, since that record was put in by the test and differs between the two
  // sides.
  const trier = (documents: unknown[]) =>
    comparable((documents as DocumentBase[]).filter(({ _id }) => _id !== AWA).sort(parNom));
  // The paired run is read from the server, the first one from the device's own base.
  expect(trier(serveur.plateforme.catalogue(id).documents())).toEqual(trier(catalogueIci));
  expect(journal(serveur.plateforme.operations(id).documents())).toEqual(journal(operationsIci));
  expect(m.lirePoste()?.etablissement).toMatchObject({ nom: "Chez Awa", parametres: { finJournee: 4 } });
  // Online changes went to the server alone. Nothing replicates by itself here, so the steps below
  // put documents into this base by hand.
  expect((await m.bases.baseCatalogue.info()).doc_count).toBe(0);

  // The settings as the device last saw them, while another one changed the same group.
  const reglages = () =>
    serveur.plateforme.catalogue(id).lire("parametres:etablissement") as DocumentParametres;
  // With `new_edits` off, PouchDB stores the document under the revision that it already has, as
  // replication does.
  await m.bases.baseCatalogue.bulkDocs([reglages()], { new_edits: false });
  await m.charger();
  const ailleurs = { ...reglages(), documents: { ticket: { message: "À demain" } } };
  serveur.plateforme.catalogue(id).ecrire([ailleurs as never]);
  // The device still has the settings without the ticket message. Both must be there afterwards,
  // so the function has to be applied to the server's version.
  await m.enregistrerDocumentsGestion((documents) => ({ ...documents, couleur: "#123456" }), AWA);
  expect(reglages().documents).toEqual({ ticket: { message: "À demain" }, couleur: "#123456" });
  // What somebody else takes away again doesn't come back with the next change made here.
  const sansPied = reglages().documents;
  // `sansPied` was taken before this change. Writing it back plays the part of somebody who
  // removes the footer, and the colour saved next must not restore it.
  await m.enregistrerDocumentsGestion((documents) => ({ ...documents, pied: "Merci" }), AWA);
  serveur.plateforme.catalogue(id).ecrire([{ ...reglages(), documents: sansPied } as never]);
  await m.enregistrerDocumentsGestion((documents) => ({ ...documents, couleur: "#654321" }), AWA);
  expect(reglages().documents).toEqual({ ...sansPied, couleur: "#654321" });

  // A first rate counts from the day after the last closed one, which the device may not know yet.
  const jour = "2020-01-05";
  serveur.plateforme
    .operations(id)
    .ecrire([{ _id: `cloture_journee:${jour}`, type: "cloture_journee", jour }]);
  // The closed day was written on the server only. The former rate, 0, must be kept up to that
  // day, so that 2 counts from the next one.
  await m.reglerTresorerieGestion((tresorerie) => ({ ...tresorerie, frais: { carte: 2 } }), AWA);
  expect(reglages().tresorerie?.frais).toMatchObject({
    carte: 2,
    avant: expect.arrayContaining([expect.objectContaining({ carte: 0, jusquau: jour })]),
  });

  // The catalogue as the device last saw it, while changes are made here and elsewhere.
  const catalogue = serveur.plateforme.catalogue(id);
  // Plays replication: puts the given versions into the device's base, then reloads the store.
  const voir = async (...fiches: DocumentBase[]) => {
    await m.bases.baseCatalogue.bulkDocs(fiches, { new_edits: false });
    await m.charger();
  };
  const promotions = () => catalogue.documents<Promotion>("promotion");
  // Kept as it is from here on: the calls below still pass this old version after the promotion
  // has changed.
  const [vue] = promotions();
  await voir(vue!);
  const { categories, produits } = vue!;
  const changee = { _id: vue!._id, nom: "Fin de soirée", remise: { type: "montant" as const, valeur: 500 } };
  await m.enregistrerPromotionGestion({ ...changee, jours: [6], categories, produits }, AWA);
  // Switching on and off from the old version may touch `actif` alone. If the whole of `vue` were
  // sent, the former name and discount would come back.
  await m.activerPromotionGestion(vue!, true, AWA);
  await m.activerPromotionGestion(vue!, false, AWA);
  expect(promotions()).toMatchObject([{ ...changee, jours: [6], categories, actif: false }]);

  // Each press builds on the order that the one before it sent.
  for (const nom of ["3", "4"]) await m.enregistrerTableGestion({ nom, zone: "Terrasse", places: 2 }, AWA);
  const tables = () => catalogue.documents<Table>("table").sort((a, b) => a.ordre - b.ordre);
  await voir(...tables());
  const premiere = tables()[0]!;
  // Two presses at once, each one place down: 1 2 3 4 becomes 2 1 3 4, then 2 3 1 4. Had both
  // started from the order on screen, the table would have moved once.
  await Promise.all([1, 2].map(() => m.deplacerGestion("table", premiere._id, 1, AWA)));
  expect(tables().map(({ nom }) => nom)).toEqual(["2", "3", "1", "4"]);
  const listees = () => m.donneesLocales.getState().tables;
  // Polled, as the store may catch up a little after the server has answered.
  await expect.poll(() => listees().map(({ nom }) => nom)).toEqual(["2", "3", "1", "4"]);

  // Forms that were all opened before the first of them was saved.
  const table = { _id: premiere._id, nom: premiere.nom, zone: premiere.zone, places: premiere.places };
  // A new `FichesEcrites` for each save stands for a separate form, and `avant` is the table as
  // they all showed it when they were opened.
  const enregistrer = (changement: Partial<typeof table>) =>
    new m.FichesEcrites(AWA).ecrire("tables", { ...table, ...changement }, m.enregistrerTableGestion, {
      avant: table,
    });
  const affichee = () => listees().find(({ _id }) => _id === table._id);
  await enregistrer({ places: 8 });
  await expect.poll(affichee).toMatchObject({ places: 8 });
  // This form still says 4 places. Only its zone differs from `avant`, so the 8 saved by the form
  // before must stay.
  await enregistrer({ zone: "Jardin" });
  expect(catalogue.lire(table._id)).toMatchObject({ places: 8, zone: "Jardin" });
  // Written straight to the server, so the device has not heard of the 10 places when the name is
  // saved.
  catalogue.ecrire([{ ...catalogue.lire(table._id)!, places: 10 }]);
  await enregistrer({ nom: "Un" });
  expect(catalogue.lire(table._id)).toMatchObject({ nom: "Un", places: 10, zone: "Jardin" });
  // Replication brings an older version, then the latest.
  await voir(tables()[2]!);
  await expect.poll(affichee).toMatchObject({ nom: "Un", places: 10 });
});
