/*
 * Checks how an order is built and sent: the list that a waiter fills, the questions asked before
 * an article enters it, its way to the stations or through the till, and what is kept when it
 * stays unsent. Before each test the catalogue and the stock go into the bases, charger brings
 * them to the local data, Idriss is connected and the list is reset for table 4. The tests then
 * act as the screen would, and read back the state of etatCommande, the last notification and the
 * documents written. That state is shared, so the order of the steps matters: a rank such as 0 or
 * 3 means the place of a line at that moment.
 */
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Commande, Emporter, EnvoiCaisse, Ligne } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { notificationsEnCours } from "@/core/device/notifications";
import { connecter, deconnecter } from "@/core/device/sessionUtilisateur";
import { rendreCles } from "@/core/device/stockage";
import { mettreALAbri } from "@/core/device/verrouillageInactivite";
import { repondre } from "@/dialogs/articles/vendre";
import { commandesOuvertes, commandesOuvertesTable } from "@/domain/orders/commandes";
import { commandesComptoir } from "@/domain/orders/commandesComptoir";
import {
  commandeFeuille,
  feuilleCommande,
  libelleFeuille,
  sortAddition,
} from "@/domain/orders/feuilleCommande";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import type { Precisions } from "@/domain/orders/vendreArticle";
import { refusFeuille } from "@/domain/service/envoisCaisse";
import { lire, panneEcriture } from "@/writers/baseEssai";
import { ouvrirCommande, transfererCommande } from "@/writers/orders/commandes";
import { refuserEnvoiCaisse, validerEnvoiCaisse } from "@/writers/service/envoisCaisse";
import { reprendreEnvoiRefuse } from "./actionsEnvois";
import { commandeGardee, garderCommande } from "./commandesGardees";
import { abriterCommande, envoyerCommande } from "./envoyerCommande";
import { type AdditionAffichee, etatCommande, reinitialiserCommande } from "./etatCommande";
import {
  ajouterArticleCommande,
  ajouterDiluants,
  changerQuantite,
  noterArticle,
  scannerArticle,
} from "./panierCommande";

const creeLe = "2025-01-01T00:00:00.000Z";
const membre = (cle: string, role: string) =>
  ({ _id: `utilisateur:${cle}`, type: "utilisateur", nom: cle, role, actif: true, creeLe }) as Utilisateur;
const IDRISS = membre("Idriss", "serveur");
const T4 = {
  _id: "table:4",
  type: "table",
  nom: "4",
  zone: "Salle",
  places: 4,
  actif: true,
  ordre: 0,
  creeLe,
};
const produit = (cle: string, champs: object) => ({
  _id: `produit:${cle}`,
  type: "produit",
  nom: cle,
  prix: 1000,
  categorieId: "categorie:bar",
  actif: true,
  creeLe,
  ...champs,
});
const de = (cle: string) => ({ composition: [{ articleId: `article:${cle}`, quantite: 1 }] });
const article = (cle: string, bloquer: boolean) => ({
  _id: `article:${cle}`,
  type: "article",
  nom: cle,
  seuil: 0,
  cout: 0,
  actif: true,
  creeLe,
  bloquer,
});
/**
 * One choice is compulsory here (min 1), so a steak can't be listed before it is answered. "Avec
 * frites" adds 500 and names a product, which is then served with the dish: 4000 + 500 = 4500.
 */
const CUISSON = {
  id: "cuisson",
  nom: "Cuisson",
  min: 1,
  max: 1,
  choix: [
    { id: "bleu", nom: "Bleu", supplement: 0 },
    { id: "frites", nom: "Avec frites", supplement: 500, produitId: "produit:frites" },
  ],
};
/**
 * Each product carries the one trait that sets off a rule: a recipe for the stock (biere, sorbet),
 * a compulsory choice (steak), a sale by weight (capitaine), an approval (champagne), mixers
 * included (whisky, with cola as its mixer). The frites have none of these and serve as the plain
 * article.
 */
const CATALOGUE = [
  IDRISS,
  membre("Awa", "caissier"),
  T4,
  { _id: "categorie:bar", type: "categorie", nom: "Bar", station: "bar", ordre: 0, creeLe },
  { _id: "categorie:plats", type: "categorie", nom: "Plats", station: "cuisine", ordre: 1, creeLe },
  article("biere", true),
  article("glace", false),
  produit("biere", { codeBarre: "6001", ...de("biere") }),
  produit("sorbet", de("glace")),
  produit("steak", { prix: 4000, categorieId: "categorie:plats", options: [CUISSON], codeBarre: "6002" }),
  produit("frites", { categorieId: "categorie:plats" }),
  produit("capitaine", { prix: 6000, categorieId: "categorie:plats", parPoids: true }),
  produit("champagne", { validation: true, options: [{ ...CUISSON, min: 0 }] }),
  produit("whisky", { prix: 30_000, diluantsCompris: 2 }),
  produit("cola", { prix: 700, diluant: { liqueurs: ["produit:whisky"] } }),
];
/**
 * Five beers come in and no glace at all. The tests on stock count on both: the beer stops at
 * five, while the sorbet sells with nothing received because its article has bloquer false.
 */
const STOCK = {
  _id: "mouvement:1",
  type: "mouvement",
  nature: "reception",
  creeLe: "2025-01-02T00:00:00.000Z",
  lignes: [{ articleId: "article:biere", quantite: 5 }],
};

appareilNeuf();
beforeEach(async () => {
  await baseCatalogue.bulkDocs(CATALOGUE as never[]);
  await baseOperations.bulkDocs([STOCK] as never[]);
  // The documents above were written straight to the bases, so the local data has to be loaded
  // before anything looks up a product or a table.
  await charger();
  connecter(IDRISS);
  reinitialiserCommande(T4._id);
});
afterEach(() => {
  // One test replaces the clock, and the real one must be back before the next test starts.
  vi.useRealTimers();
  deconnecter();
});

/** The owner takes the right to send from waiters: their orders go through the till. */
async function parLaCaisse(): Promise<void> {
  const parametres = { droits: { serveur: { "commande.envoyer": "non" } } };
  await baseCatalogue.bulkDocs([
    { _id: "parametres:etablissement", type: "parametres", creeLe, ...parametres },
  ] as never[]);
  // The right has just changed in the base; without this reload the next send would still be
  // decided on the former settings.
  await charger();
}

/**
 * Rebuilt at each call from the local data, so that a second send finds the bill opened by the
 * first. Giving a name in nouvelle, even an empty one, leaves commande undefined and so asks for a
 * new bill; leaving it out takes the bill that commandeFeuille picks for the sheet.
 */
function affichee(tableId = T4._id, nouvelle?: string): AdditionAffichee {
  const donnees = donneesLocales.getState();
  const feuille = feuilleCommande(donnees, tableId)!;
  const commande = nouvelle === undefined ? commandeFeuille(donnees, feuille) : undefined;
  return { feuille, commande, nouvelle, libelle: libelleFeuille(donnees, feuille, { commande, nouvelle }) };
}
const envoyer = () => envoyerCommande(affichee());

/**
 * The price is that of one unit: three portions of frites at 1000 read "3 frites 1000", not 3000.
 */
const liste = () => etatCommande.getState().panier.map(({ qte, nom, prix }) => `${qte} ${nom} ${prix}`);
const leProduit = (cle: string) =>
  donneesLocales.getState().produits.find(({ _id }) => _id === `produit:${cle}`)!;
const ajouter = (cle: string, precisions?: Precisions) => ajouterArticleCommande(leProduit(cle), precisions);
/** What the screen asks before an article enters the list. */
const question = () => {
  const { fenetre } = etatCommande.getState();
  // Failing here gives a clear message when no question is open, instead of an error about a
  // property of undefined further on.
  if (fenetre?.genre !== "question") throw new Error("Nothing is asked");
  return fenetre.question;
};
const avis = () => {
  // Takes the latest notification, so it has to be read before another step raises a new one. With
  // none in the list, the result is "undefined | undefined".
  const { titre, detail } = notificationsEnCours.getState().liste.at(-1) ?? {};
  return `${titre} | ${detail}`;
};

describe("the list", () => {
  test("the same article lengthens its line until something sets it apart", () => {
    for (let i = 0; i < 3; i++) ajouter("frites");
    noterArticle(0, "sans sel");
    ajouter("frites");
    changerQuantite(1, 1);
    expect(liste()).toEqual(["3 frites 1000", "2 frites 1000"]);
    etatCommande.setState({ noteDe: 1 });
    for (let i = 0; i < 3; i++) changerQuantite(0, -1);
    expect(etatCommande.getState()).toMatchObject({ noteDe: 0, panier: [{ qte: 2 }] });
  });

  test("one more has the price of now when a promotion has begun or ended since", async () => {
    ajouter("steak", { choix: { cuisson: ["frites"] } });
    ajouter("frites");
    const promotion = { _id: "promotion:h", type: "promotion", nom: "Happy hour", actif: true, creeLe };
    const remise = { type: "pourcentage", valeur: 50 };
    const { rev } = await baseCatalogue.put({ ...promotion, remise } as never);
    await charger();
    changerQuantite(0, 1);
    changerQuantite(1, 1);
    changerQuantite(3, 1);
    // Half price applies to the dish and not to the supplement: 4000 / 2 + 500 = 2500. The lines
    // listed before the promotion keep their prices.
    expect(liste()).toEqual(["1 steak 4500", "1 frites 1000", "1 steak 2500", "2 frites 500"]);
    expect(etatCommande.getState().panier[2]?.promotion?.prixNormal).toBe(4500);
    await baseCatalogue.remove("promotion:h", rev);
    await charger();
    changerQuantite(3, 1);
    expect(liste()).toEqual(["1 steak 4500", "2 frites 1000", "1 steak 2500", "2 frites 500"]);
  });

  test("a multi-buy offer holds for what was listed while it ran, and for nothing that is added later", async () => {
    const remise = { type: "lot", quantite: 2, prix: 1500 };
    const offre = { nom: "Deux pour 1500", actif: true, remise, debut: "17:00", fin: "19:00", creeLe };
    await baseCatalogue.put({ ...offre, _id: "promotion:2", type: "promotion" } as never);
    await charger();
    // Only Date is replaced, because the writes to the base that follow still need real timers to
    // finish. The month counts from zero, so 2 is March, and the time is one minute before the
    // offer ends.
    vi.useFakeTimers({ toFake: ["Date"], now: new Date(2027, 2, 12, 18, 59) });
    ajouter("frites");
    ajouter("frites");
    vi.setSystemTime(new Date(2027, 2, 12, 19, 1));
    changerQuantite(0, 1);
    ajouter("frites");
    expect(liste()).toEqual(["2 frites 1000", "2 frites 1000"]);
    const commande = await envoyer();
    await charger();
    // The two portions listed in time cost 1500 together and the two later ones 1000 each: 1500 +
    // 2000 = 3500, against 4000 without the offer.
    expect(totauxCommande(donneesLocales.getState(), commande!._id)).toMatchObject({ brut: 4000, net: 3500 });
  });

  test("what is sold by the kilo is weighed, each piece for itself", () => {
    ajouter("capitaine");
    expect([liste(), question().demande]).toEqual([[], "poids"]);
    // A weight that is too small is refused with a notice, and the question stays open for another
    // try.
    repondre(question(), { poids: 0.0001 });
    expect([avis(), question().demande]).toEqual(["Pesée trop faible | capitaine", "poids"]);
    repondre(question(), { poids: 0.75 });
    // Plus on a weighed piece asks for a new weight instead of doubling the first. At 6000 a kilo,
    // 0.75 kg gives 4500 and the second piece, of 1 kg, gets its own line at 6000.
    changerQuantite(0, 1);
    repondre(question(), { poids: 1 });
    expect(liste()).toEqual(["1 capitaine · 0,750 kg 4500", "1 capitaine · 1,000 kg 6000"]);
  });

  test("choices are priced and served; those that must be made are asked for, whoever asks", () => {
    // The spaces around the code are ignored. The notice says that the article was scanned
    // although the list is still empty, since the steak waits for its compulsory choice.
    scannerArticle(" 6002 ");
    expect(avis()).toBe("Article scanné | steak");
    expect([liste(), question().demande]).toEqual([[], "options"]);
    // The answer closes the window and adds a single line of two, with the spaces of the note
    // trimmed and the frites recorded as served with the dish.
    repondre(question(), { choix: { cuisson: ["frites"] }, quantite: 2, note: " à point " });
    expect(etatCommande.getState().fenetre).toBeUndefined();
    expect(etatCommande.getState().panier).toMatchObject([
      { prix: 4500, qte: 2, note: "à point", station: "cuisine", servis: [{ produitId: "produit:frites" }] },
    ]);
  });

  test("nothing is ordered beyond the stock that stops sales, counting what waits at the till", async () => {
    await parLaCaisse();
    ajouter("biere");
    ajouter("biere");
    // These two beers leave the list but wait at the till, and they still count: 5 - 2 leaves
    // three to order.
    await envoyer();
    for (let i = 0; i < 3; i++) expect(ajouter("biere")).toBe(true);
    expect(ajouter("biere")).toBe(false);
    expect(avis()).toBe("Stock insuffisant | Plus que 3 biere en stock.");
    // The plus button and the scanner meet the same limit as the direct addition, so the list
    // stays at three.
    changerQuantite(0, 1);
    scannerArticle("6001");
    expect(liste()).toEqual(["3 biere 1000"]);
    // Short of something that doesn't stop sales.
    expect(ajouter("sorbet")).toBe(true);
  });

  test("an article that needs an approval asks for it on every road, and the approved one keeps it", () => {
    // The champagne has optional choices, so it can be added with or without going through them.
    // Both ways must ask for the approval, and each gives a line of its own.
    for (const precisions of [{}, { choix: {} }]) {
      ajouter("champagne", precisions);
      expect(question().demande).toBe("accord");
      repondre(question(), { autoriseParId: "utilisateur:chef" });
    }
    expect(liste()).toHaveLength(2);
    // No answer follows this press: the line lengthens under the approval that it already holds,
    // and there are still two lines.
    changerQuantite(0, 1);
    expect(etatCommande.getState().panier.map(({ autoriseParId }) => autoriseParId)).toEqual(
      Array(2).fill("utilisateur:chef"),
    );
  });

  test("each bottle gets its own mixers, later ones only as long as some are left", async () => {
    ajouter("whisky");
    // The bottle isn't listed until its mixers are chosen.
    expect(liste()).toEqual([]);
    ajouterDiluants({ "produit:cola": 1 });
    expect(etatCommande.getState().panier).toMatchObject([
      { servis: [{ nom: "# cola", qte: 1, diluant: true }] },
    ]);
    // One more whisky opens the mixers again and leaves the quantity at one: a second bottle would
    // be a separate line with its own choice.
    changerQuantite(0, 1);
    expect(etatCommande.getState()).toMatchObject({ fenetre: { genre: "diluants" }, panier: [{ qte: 1 }] });
    // Drops the second bottle, so that a single whisky is sent, with one of its two colas.
    etatCommande.setState({ fenetre: undefined });
    await envoyer();

    const bouteille = donneesLocales.getState().lignes.find(({ nom }) => nom === "whisky")!;
    const { produits } = donneesLocales.getState();
    const diluants = { commun: { nombre: 2, diluants: produits }, aPart: [] };
    // One cola of the two went out with the bottle, so one is left to give to the line already
    // sent.
    const reste = { commun: 1, aPart: new Map() };
    etatCommande.setState({
      fenetre: {
        genre: "diluants",
        bouteille: leProduit("whisky"),
        droits: diluants,
        reste,
        pour: { ligneId: bouteille._id },
      },
    });
    ajouterDiluants({ "produit:cola": 1 });
    // The cola given later was the last one: 2 - 1 sent - 1 listed = 0. Mixers still in the list
    // count as given, even before they are sent.
    changerQuantite(0, 1);
    expect(avis()).toContain("Diluants compris épuisés");
    // A cola that is sold never joins the line of the one that is given.
    ajouter("cola");
    expect(liste()).toEqual(["1 # cola 0", "1 cola 700"]);
    await envoyer();
    // The two colas given hang from the bottle, one served with it and one added later. The cola
    // sold at 700 doesn't.
    expect((await lire<Ligne>("ligne")).filter(({ parentId }) => parentId === bouteille._id)).toHaveLength(2);
  });
});

describe("a send", () => {
  test("opens the bill, goes to its stations, and takes only what was listed", async () => {
    ajouter("biere");
    ajouter("steak", { choix: { cuisson: ["bleu"] } });
    // Not awaited on purpose: the frites are added while the send is under way, and must still be
    // in the list once it ends.
    const envoi = envoyer();
    ajouter("frites");
    expect(await envoi).toBeDefined();
    expect(avis()).toBe("Commande envoyée | 2 articles au bar et en cuisine · Table 4");
    expect(notificationsEnCours.getState().liste.at(-1)?.action?.libelle).toBe("Imprimer les fiches");
    expect(liste()).toEqual(["1 frites 1000"]);

    await envoyer();
    const commandes = await lire<Commande>("commande");
    expect(commandes).toMatchObject([{ tableId: T4._id, serveurId: IDRISS._id }]);
    // The second send joins the bill that the first one opened: three lines, one commandeId.
    expect((await lire<Ligne>("ligne")).map(({ commandeId }) => commandeId)).toEqual(
      Array(3).fill(commandes[0]?._id),
    );
  });

  test("a new bill takes the next number and its name; a counter sale gets its record", async () => {
    await ouvrirCommande(T4._id, IDRISS._id, 1, tirerId("commande"));
    await ouvrirCommande(T4._id, IDRISS._id, 2, tirerId("commande"));
    await charger();
    ajouter("frites");
    // The name asks for a new bill although two are already open, and it takes number 3.
    await envoyerCommande(affichee(T4._id, "Chemise bleue"));
    expect(avis()).toContain("Table 4 · Chemise bleue");
    const ouvertes = commandesOuvertesTable(donneesLocales.getState(), T4._id);
    expect(ouvertes.map(({ numero = 1 }) => numero)).toEqual([1, 2, 3]);

    // The address of a sale that has no record yet; sending creates the record, and the bill then
    // points to it.
    reinitialiserCommande("comptoir:nouveau");
    ajouter("frites");
    const commande = await envoyerCommande(affichee("comptoir:nouveau"));
    expect(avis()).toContain("Comptoir 001");
    expect(await lire<Emporter>("emporter")).toMatchObject([{ _id: commande?.tableId, numero: "001" }]);
    // The list that was begun meanwhile follows the sale to its record.
    expect(etatCommande.getState().tableId).toBe(commande?.tableId);
  });

  test.each([
    { ou: "at a table", tableId: T4._id },
    { ou: "at the counter", tableId: "comptoir:nouveau" },
  ])("one that fails keeps the list; the second press doubles and loses nothing $ou", async ({ tableId }) => {
    // An offer is noted on each article on its way.
    const offre = { nom: "3 pour 2500", actif: true, remise: { type: "lot", quantite: 3, prix: 2500 } };
    await baseCatalogue.bulkDocs([{ ...offre, _id: "promotion:3", type: "promotion", creeLe }] as never[]);
    await charger();
    reinitialiserCommande(tableId);
    ajouter("frites");
    ajouter("sorbet");
    // Makes a write of the first send fail. The second press meets no failure.
    panneEcriture("Le disque est plein.");
    expect(await envoyerCommande(affichee(tableId))).toBeUndefined();
    expect(avis()).toBe("Échec de l'envoi | Le disque est plein.");
    expect(liste()).toHaveLength(2);
    await charger();
    // The failed send leaves no open bill behind, so the retry can't end up beside an empty one.
    expect(commandesOuvertes(donneesLocales.getState())).toEqual([]);
    expect(await envoyerCommande(affichee(tableId))).toBeDefined();
    const [commandes, lignes] = [await lire<Commande>("commande"), await lire<Ligne>("ligne")];
    expect([commandes.length, lignes.length, (await lire("emporter")).length]).toEqual([
      1,
      2,
      Number(tableId !== T4._id),
    ]);
    expect(liste()).toEqual([]);
  });

  test("through the till: refused, taken back, sent again, validated, each article once", async () => {
    await parLaCaisse();
    ajouter("frites");
    await envoyer();
    expect(avis()).toBe(
      "Commande envoyée à la caisse | 1 article · Table 4 · elle part en préparation dès que la caisse la valide",
    );
    const [premier] = await lire<EnvoiCaisse>("envoi_caisse");
    await refuserEnvoiCaisse(donneesLocales.getState(), premier!, {
      motif: "Erreur de saisie",
      libelle: "4",
      caissierId: "utilisateur:Awa",
    });
    await charger();
    // Two presses at once on the same refusal must bring the frites back once, not twice.
    await Promise.all([reprendreEnvoiRefuse(premier!), reprendreEnvoiRefuse(premier!)]);
    expect(liste()).toEqual(["1 frites 1000"]);
    ajouter("sorbet");
    await envoyer();
    const second = (await lire<EnvoiCaisse>("envoi_caisse")).find(({ repriseDe }) => repriseDe)!;
    // The new send names the refused one that it replaces, and its total covers both articles:
    // 1000 + 1000.
    expect([second.repriseDe, second.total]).toEqual([premier?._id, 2000]);

    await validerEnvoiCaisse(donneesLocales.getState(), second, {
      gardes: second.articles!,
      libelle: "4",
      caissierId: "utilisateur:Awa",
    });
    await charger();
    // Comes after the till has validated: nothing goes back to the list, and the two lines already
    // written stay as they are.
    await reprendreEnvoiRefuse(second, true);
    expect(avis()).toBe("Commande déjà traitée par la caisse | La caisse a déjà traité cet envoi.");
    expect(liste()).toEqual([]);
    expect(await lire("ligne")).toHaveLength(2);
  });

  test("what is added after a lost answer reaches the till too", async () => {
    await parLaCaisse();
    ajouter("frites");
    // The waiter sees a failure, as the undefined result shows. The sorbet added afterwards must
    // not be lost if the next press is taken for a repeat of the first send.
    panneEcriture("Réponse perdue", "envoi_caisse", true);
    expect(await envoyer()).toBeUndefined();
    ajouter("sorbet");
    await envoyer();
    const envoyes = (await lire<EnvoiCaisse>("envoi_caisse")).flatMap(({ articles = [] }) => articles);
    expect(envoyes.map(({ nom }) => nom)).toContain("sorbet");
  });

  test.each([T4._id, "comptoir:nouveau"])(
    "a bill opened for an order that comes to nothing goes with it, whoever gives up (%s)",
    async (tableId) => {
      await parLaCaisse();
      reinitialiserCommande(tableId);
      const donnees = () => donneesLocales.getState();
      const enCours = () => [commandesOuvertes(donnees()).length, commandesComptoir(donnees()).length];
      const envoi = async () => (await lire<EnvoiCaisse>("envoi_caisse")).at(-1)!;
      ajouter("frites");
      const { tableId: feuille } = (await envoyerCommande(affichee(tableId)))!;
      // The bill is open as soon as the order waits at the till; at the counter, the sale is
      // counted as well.
      expect(enCours()).toEqual([1, Number(tableId !== T4._id)]);
      await refuserEnvoiCaisse(donnees(), await envoi(), {
        motif: "Article épuisé",
        libelle: "4",
        caissierId: "utilisateur:Awa",
      });
      await charger();
      // The refusal leaves nothing to bill, so the bill goes, and the counter sale with it.
      expect(enCours()).toEqual([0, 0]);

      // Its waiter still finds it there, and sends it again on a new bill.
      const [refus] = refusFeuille(donnees(), feuille, undefined, Date.now());
      await reprendreEnvoiRefuse(refus!.envoi);
      const { pour } = etatCommande.getState();
      // The sheet remains usable although its bill is gone: the order taken back can be sent from
      // it, which opens a new bill.
      expect(sortAddition(donnees(), feuille, pour, undefined)).toBe("sansObjet");
      await envoyerCommande(affichee(feuille));
      expect(enCours()).toEqual([1, Number(tableId !== T4._id)]);

      // This send was not refused; it is withdrawn while it still waits at the till, and the bill
      // opened for it goes too.
      await reprendreEnvoiRefuse(await envoi(), true);
      expect(enCours()).toEqual([0, 0]);
    },
  );
});

test("an update that closes the application keeps what is typed at a table", async () => {
  ajouter("frites");
  const { panier: articles } = etatCommande.getState();
  const place = { tableId: T4._id, parId: IDRISS._id };
  // Registers what has to be kept if the application closes; mettreALAbri then asks for it,
  // without any call to garderCommande here.
  const lever = abriterCommande(() => ({ ...place, table: "4", articles }));
  await mettreALAbri();
  lever();
  expect(commandeGardee(place)).toMatchObject({ articles: [{ nom: "frites", qte: 1 }] });
  // The key-value storage may not have reached the disk when the application stops.
  localStorage.clear();
  // With localStorage emptied, the order can only come back from the other copy that rendreCles
  // reads.
  await rendreCles();
  expect(commandeGardee(place)).toMatchObject({ articles: [{ nom: "frites", qte: 1 }] });
});

test("an order left unsent is kept for its waiter and its bill, for the evening", async () => {
  ajouter("frites");
  const { panier: articles } = etatCommande.getState();
  const { _id: commandeId } = await ouvrirCommande(T4._id, IDRISS._id, 1, tirerId("commande"));
  const place = { tableId: T4._id, parId: IDRISS._id };
  garderCommande({ ...place, table: "4", commandeId, articles });
  // The bill moves to table 9 after the order was kept. Since the order names its bill, it is
  // found at the new table and no longer at table 4.
  await transfererCommande(
    { commandeId, deTableId: T4._id, versTableId: "table:9", numero: 1, detail: "", parId: IDRISS._id },
    tirerId("transfert"),
  );
  await charger();
  expect(commandeGardee(place)).toBeUndefined();
  const suivie = { ...place, tableId: "table:9" };
  expect(commandeGardee(suivie)).toMatchObject({ articles: [{ nom: "frites", qte: 1 }] });
  expect(commandeGardee({ ...suivie, parId: "utilisateur:Awa" })).toBeUndefined();
  // Thirteen hours later the order is no longer given back, even to its own waiter at the right
  // table.
  vi.spyOn(Date, "now").mockReturnValue(Date.now() + 13 * 3_600_000);
  expect(commandeGardee(suivie)).toBeUndefined();
});
