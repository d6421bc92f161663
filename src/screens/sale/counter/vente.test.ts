/*
 * Plays counter sales through the same functions that the screen calls, then checks the store, the
 * notices and what was written to the databases. The sale lives in a store shared by the tests, so
 * it is emptied before each of them, while the databases are filled and loaded again. Documents
 * put straight into a database reach the screen's data through `charger`, which is why it follows
 * such writes. Broken writes are simulated with `panneEcriture`, and promises left unawaited on
 * purpose let a test act while a save is under way.
 */
import { documentEssai } from "@/core/data/listesEssai";
import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { Forfait, Utilisateur } from "@/core/data/documents/catalogue";
import type { Ligne, Remise } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { charger } from "@/core/data/magasin";
import { notificationsEnCours } from "@/core/device/notifications";
import { connecter, deconnecter } from "@/core/device/sessionUtilisateur";
import { contextePrix } from "@/dialogs/articles/contextePrix";
import { repondre } from "@/dialogs/articles/vendre";
import { cleEan13 } from "@/domain/catalogue/codesBarres";
import { prixDuMoment } from "@/domain/offers/promotions";
import { etatAddition } from "@/domain/orders/calculEncaissement";
import { lire, panneEcriture } from "@/writers/baseEssai";
import { creerSejour, etapeSejour } from "@/writers/bookings/sejours";
import { enregistrerPromotionGestion } from "@/writers/catalogue/gestionCatalogue";
import { ouvrirCommande } from "@/writers/orders/commandes";
import { annulerLigne } from "@/writers/orders/lignes";
import { creerOrdonnance } from "@/writers/orders/ordonnances";
import {
  abandonnerVente,
  appliquerRemise,
  baisserPrixPanier,
  choisirClientVente,
  prixPourQuantite,
  quantiteMaxLigne,
  suivrePrixPanier,
  validerLignePanier,
  viderPanier,
} from "./actionsPanier";
import { ajouterAuPanier, changerQuantiteLigne, seriesVente } from "./ajouterAuPanier";
import { ajouterParCode, scanner, validerRecherche } from "./ajouterParCode";
import { paniersEnAttente } from "./attente";
import { encaisserVente, reprendreReglement } from "./encaisserVente";
import { enregistrerPanier } from "./enregistrerPanier";
import {
  chiffresEnCours,
  etatVente,
  fermerFenetre,
  limiteVente,
  nouvelleVente,
  reinitialiserVente,
} from "./etatVente";
import { ajouterForfait, payerAvecForfait } from "./ForfaitsVente";
import { garderPanier, mettreEnAttente, reprendrePanier } from "./PaniersEnAttente";
import { reprendrePanierGarde, suivrePanier } from "./panierGarde";
import { chambresPossibles, mettreSurLaChambre } from "./surLaChambre";

const AWA = {
  _id: "utilisateur:awa",
  type: "utilisateur",
  nom: "Awa",
  role: "caissier",
  actif: true,
} as const;
const creeLe = "2025-01-01T00:00:00.000Z";
const produit = (cle: string, champs: object) => ({
  _id: `produit:${cle}`,
  type: "produit",
  nom: cle,
  prix: 1000,
  categorieId: "categorie:c",
  actif: true,
  creeLe,
  ...champs,
});
const article = (cle: string, champs = {}) => ({
  _id: `article:${cle}`,
  type: "article",
  nom: cle,
  seuil: 0,
  cout: 0,
  bloquer: true,
  actif: true,
  creeLe,
  ...champs,
});
/**
 * One unit sold takes one of the stock article, so a pack of 6 takes 6 of the 8 that the reception
 * below brings in.
 */
const de = (articleId: string) => ({ composition: [{ articleId: `article:${articleId}`, quantite: 1 }] });
const PACK = { id: "p", nom: "Pack", quantite: 6, prix: 5000, codeBarre: "7006" };
/**
 * The products differ by the one rule they bring into play: a pack with its own code, a sale by
 * weight or by the metre, an approval, a serial number, a wholesale price from 10 units, a price
 * of 0 with a prescription. Changing a price or a code here changes the sums expected further
 * down.
 */
const CATALOGUE = [
  { ...AWA, creeLe },
  article("eau"),
  article("mobile", { serie: "serie" }),
  produit("riz", { codeBarre: "1001" }),
  produit("sel", { prix: 100 }),
  produit("eau", { codeBarre: "7001", unitesVente: [PACK], ...de("eau") }),
  produit("tomate", { codeBarre: "2000001", prix: 2000, parPoids: true }),
  produit("tissu", { codeBarre: "2000002", parPoids: true, mesure: "m" }),
  produit("rhum", { validation: true, unitesVente: [PACK], options: [] }),
  produit("mobile", de("mobile")),
  produit("coupe", { prix: 1500 }),
  produit("cahier", { prix: 500, prixGros: { demiGros: { prix: 400, aPartirDe: 10 } } }),
  produit("sirop", { prix: 0, sante: { liste: "liste1" } }),
];
/**
 * Stock comes from this reception alone: 8 of water, and two devices known by their serial
 * numbers.
 */
const OPERATIONS = [
  {
    _id: "mouvement:1",
    type: "mouvement",
    nature: "reception",
    lignes: [
      { articleId: "article:eau", quantite: 8 },
      { articleId: "article:mobile", quantite: 2, series: ["AB1", "AB2"] },
    ],
    creeLe: "2025-01-02T00:00:00.000Z",
  },
  {
    _id: "client:1",
    type: "client",
    nom: "Paul",
    carte: "MV-1",
    telephone: "",
    note: "",
    plafond: 0,
    creeLe,
  },
];

appareilNeuf();
beforeEach(async () => {
  await baseCatalogue.bulkDocs(CATALOGUE as never[]);
  await baseOperations.bulkDocs(OPERATIONS as never[]);
  await charger();
  connecter(documentEssai<Utilisateur>(AWA));
  // The store belongs to a module and outlives a test; without this, the cart of one test would be
  // in the next.
  reinitialiserVente();
  // Just enough of a browser for the code under test: no element is ever found, so the optional
  // calls that focus or scroll do nothing.
  vi.stubGlobal("matchMedia", () => ({ matches: false }));
  vi.stubGlobal("document", { getElementById: () => null });
});
afterEach(() => {
  // Done here rather than at the end of a test, so that a failed assertion can't leave a frozen
  // date to the tests after it.
  vi.useRealTimers();
  deconnecter();
});

/** What the screen asks before it sells an article. */
const question = () => {
  // Throws when another window, or none, is open, so a test stops where the question was missing
  // rather than on a later undefined.
  const { fenetre } = etatVente.getState();
  if (fenetre?.genre !== "question") throw new Error("Nothing is asked");
  return fenetre.question;
};

/** Label of a scale: the code of the article, then five digits of grams or of price. */
const etiquette = (corps: string) => corps + cleEan13(corps);

/**
 * Looks in the data at the time of the call, so a product changed and loaded again comes with its
 * new price.
 */
const le = (cle: string) => donneesLocales.getState().produits.find(({ _id }) => _id === `produit:${cle}`)!;
/**
 * Written as quantity, name and unit price: six of rice read `6 riz 1000`, not 6000.
 */
const panier = () => etatVente.getState().panier.map(({ nom, qte, prix }) => `${qte} ${nom} ${prix}`);
const avis = () => {
  const { liste } = notificationsEnCours.getState();
  const dernier = liste.at(-1);
  return `${dernier?.titre} | ${dernier?.detail}`;
};

describe("what is scanned or typed", () => {
  // The pack's code gives one line at the price of the pack, not six units. On the scale labels
  // the last five digits are 01250: for the tomato that is a weight, 1.25 × 2000 = 2500, and for
  // the fabric it is the price itself. The serial number is found in spite of its small letters
  // and its space.
  test.each([
    ["1001", ["1 riz 1000"]],
    ["7006", ["1 eau · Pack 5000"]],
    // 1.250 kg; the same label by the metre tells its price.
    [etiquette("200000101250"), ["1 tomate · 1,250 kg 2500"]],
    [etiquette("200000201250"), ["1 tissu 1250"]],
    ["ab 1", ["1 mobile 1000"]],
  ])("%s", (code, attendu) => {
    expect(ajouterParCode(code)).toBe(true);
    expect(panier()).toEqual(attendu);
  });

  test("a wrong check digit, or a label of nothing, is refused", () => {
    // With the EAN-13 weights 1 and 3, the digits 200000101250 add up to 15, so the right last
    // digit is 5 and this 7 is wrong.
    scanner("2000001012507");
    expect(avis()).toBe(
      "Code-barres inconnu | 2000001012507 : associez-le à un article dans Gestion › Menu et prix.",
    );
    // The check digit is right and the article is known, but the weight is 0: the notice differs
    // from that of an unknown code, and the cart stays empty.
    scanner(etiquette("200000100000"));
    expect([avis(), panier()]).toEqual(["Pesée trop faible | tomate", []]);
  });

  // The last column is what stays in the search. A quantity of 0 counts as 1. Text that finds
  // nothing stays so that it can be corrected, and so does a number as short as 123, whereas 12345
  // is cleared although it puts nothing in the cart.
  test.each([
    ["6*1001", ["6 riz 1000"], ""],
    // The same code, read on a French keyboard.
    ["6*&àà&", ["6 riz 1000"], ""],
    ["0 x riz", ["1 riz 1000"], ""],
    ["12 × sel", ["12 sel 100"], ""],
    ["riz", ["1 riz 1000"], ""],
    ["zz", [], "zz"],
    ["123", [], "123"],
    ["12345", [], ""],
  ])("Enter on « %s »", (texte, attendu, reste) => {
    etatVente.setState({ recherche: texte });
    validerRecherche(texte);
    expect([panier(), etatVente.getState().recherche]).toEqual([attendu, reste]);
  });

  test("a client's card says who buys", () => {
    // As it is printed on the card, and kept without its spaces.
    for (const code of ["mv-1", "MV -1"]) {
      // Emptied between the two spellings, or the second would pass on the client found by the
      // first.
      reinitialiserVente();
      scanner(code);
      expect([etatVente.getState().clientId, panier()]).toEqual(["client:1", []]);
    }
  });

  test("a device enters a sale once", () => {
    scanner("AB1");
    scanner("ab1");
    expect([avis(), panier()]).toEqual(["Déjà dans la vente | mobile · AB1", ["1 mobile 1000"]]);
    // Chosen by its product instead of its serial number, the device can't be told from the
    // others, so the screen has to ask which one it is.
    ajouterAuPanier(le("mobile"));
    expect(question().demande).toBe("serie");
  });

  test("an emptied cart comes back, without the device that was scanned again meanwhile", () => {
    for (const code of ["1001", "AB1", "AB2"]) scanner(code);
    viderPanier();
    scanner("AB1");
    // The action of the last notice brings the emptied cart back into the one begun since. Rice,
    // AB1 and AB2 make 3; with AB1 counted from both carts it would be 4.
    notificationsEnCours.getState().liste.at(-1)?.action?.onClick();
    expect(chiffresEnCours().nombre).toBe(3);
    expect(seriesVente().sort()).toEqual(["AB1", "AB2"]);
  });
});

test("a happy hour lowers every price at its minute, and ends by itself", async () => {
  const rayon = { type: "categorie", station: "bar", ordre: 0, creeLe };
  // The products are filed under `categorie:c`, while the promotion names its parent, so the
  // discount has to reach down to the subcategory.
  await baseCatalogue.bulkDocs([
    { ...rayon, _id: "categorie:epicerie", nom: "Épicerie" },
    { ...rayon, _id: "categorie:c", nom: "Céréales", parentId: "categorie:epicerie" },
  ] as never[]);
  const happyHour = {
    nom: "Happy hour",
    remise: { type: "pourcentage" as const, valeur: 20 },
    jours: [],
    debut: "17:00",
    fin: "19:00",
    categories: ["categorie:epicerie"],
    produits: [],
  };
  await enregistrerPromotionGestion(happyHour, AWA._id);
  await charger();

  // The price on display and the price that enters the cart are worked out by different paths;
  // comparing both at each hour shows that they agree.
  const affiches = () => [le("riz"), le("tomate")].map((produit) => prixDuMoment(produit, contextePrix()));
  /** The articles alone, one with its options, and one that is weighed. */
  const vendus = () => {
    nouvelleVente();
    ajouterAuPanier(le("riz"));
    ajouterAuPanier(le("riz"), { choix: {} });
    ajouterAuPanier(le("tomate"), { poids: 1 });
    return etatVente.getState().panier.map(({ prix }) => prix);
  };
  // Only the date is faked: timers keep running, so awaited work can still finish. The month
  // counts from 0, so 2 is March, and the clock starts one second before the offer.
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2027, 2, 12, 16, 59, 59) });
  expect([affiches(), vendus()]).toEqual([
    [1000, 2000],
    [1000, 1000, 2000],
  ]);
  vi.setSystemTime(new Date(2027, 2, 12, 17));
  // The cart was filled at 16:59:59 for 1000; 20 % off brings its open line to 800. The tomato,
  // sold by weight, keeps its 2000.
  baisserPrixPanier();
  expect(panier()[0]).toBe("1 riz 800");
  expect([affiches(), vendus()]).toEqual([
    [800, 2000],
    [800, 800, 2000],
  ]);
  vi.setSystemTime(new Date(2027, 2, 12, 19));
  // The price of an open cart goes down but not back up: the line keeps 800 after the end of the
  // offer, while a cart begun now pays 1000 again.
  baisserPrixPanier();
  expect(panier()[0]).toBe("1 riz 800");
  expect([affiches(), vendus()]).toEqual([
    [1000, 2000],
    [1000, 1000, 2000],
  ]);
});

test("a multi-buy offer that ends while the cart is open still holds for it, and no longer once it changes", async () => {
  const offre = {
    nom: "Deux riz",
    jours: [],
    remise: { type: "lot" as const, quantite: 2, prix: 1500 },
    debut: "17:00",
    fin: "19:00",
    categories: [],
    produits: ["produit:riz"],
  };
  await enregistrerPromotionGestion(offre, AWA._id);
  await charger();
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2027, 2, 12, 18, 59, 59) });
  const vendre = () => {
    nouvelleVente();
    ajouterAuPanier(le("riz"), { quantite: 2 });
  };
  vendre();
  vi.setSystemTime(new Date(2027, 2, 12, 19, 1));
  // Two of rice cost 2000 without the offer. Neither this refresh nor the save that follows, both
  // past 19:00, may take the 1500 away.
  baisserPrixPanier();
  expect(chiffresEnCours().totaux.net).toBe(1500);
  await enregistrerPanier();
  expect(chiffresEnCours().totaux.net).toBe(1500);

  // The clock goes back so that the second cart also begins within the offer.
  vi.setSystemTime(new Date(2027, 2, 12, 18, 59, 59));
  vendre();
  vi.setSystemTime(new Date(2027, 2, 12, 19, 1));
  // This change comes after the end, so the whole line is priced anew: 3 × 1000 = 3000, where the
  // offer would have given 1500 + 1000.
  ajouterAuPanier(le("riz"));
  expect(chiffresEnCours().totaux.net).toBe(3000);
});

test("a price changed elsewhere counts in the open cart at once, and the seller is told", async () => {
  const arreter = suivrePrixPanier();
  ajouterAuPanier(le("riz"));
  ajouterAuPanier(le("riz"));
  // A price given by hand is an agreement with the customer: the sel keeps 90 when the catalogue
  // goes to 150, and the notice speaks of the rice alone.
  ajouterAuPanier(le("sel"), { prix: 90 });
  for (const [cle, prix] of [
    ["riz", 1200],
    ["sel", 150],
  ] as const)
    await baseCatalogue.put({ ...(await baseCatalogue.get<object>(`produit:${cle}`)), prix } as never);
  await charger();
  expect(panier()).toEqual(["2 riz 1200", "1 sel 90"]);
  expect(avis()).toBe("Prix modifié | riz : 1 000 F → 1 200 F");
  // Ends the watch on prices, which would otherwise go on reacting to the data loaded by later
  // tests.
  arreter();
});

test("a typed quantity that reaches the wholesale price is shown, and discounted, at that price", () => {
  ajouterAuPanier(le("cahier"), { quantite: 9 });
  const [ligne] = etatVente.getState().panier;
  // The line still holds 9: the price for 10 has to be known before the quantity is confirmed, so
  // that a discount is worked out on 400 and not on 500.
  expect([9, 10].map((quantite) => prixPourQuantite(ligne!, quantite))).toEqual([500, 400]);
  validerLignePanier(0, { qte: 10 });
  expect(panier()).toEqual(["10 cahier 400"]);
  // What somebody else does, or has sold, earns them its own commission.
  validerLignePanier(0, { qte: 10, intervenantId: "ressource:aminata" });
  // The new unit can't join the line that names somebody, and being alone on its line it doesn't
  // reach the 10 that the wholesale price asks for.
  ajouterAuPanier(le("cahier"));
  expect(panier()).toEqual(["10 cahier 400", "1 cahier 500"]);
});

test("every way into the cart asks for the approval that the article wants", () => {
  // By itself, by weight, at a typed price, by the pack and with options: any of these that
  // skipped the question would let the article through without approval.
  const voies = [{}, { poids: 1 }, { prix: 700 }, { unite: PACK }, { choix: {} }];
  for (const precisions of voies) {
    ajouterAuPanier(le("rhum"), precisions);
    expect(question().demande).toBe("accord");
    repondre(question(), { autoriseParId: "utilisateur:gerant" });
    expect(etatVente.getState().fenetre).toBeUndefined();
  }
  // Five approvals for five ways also shows that none of the lines was merged into another.
  const accords = etatVente.getState().panier.map(({ autoriseParId }) => autoriseParId);
  expect(accords).toEqual(voies.map(() => "utilisateur:gerant"));

  // More of it is one more order; less isn't.
  const enAttente = () => {
    const { fenetre } = etatVente.getState();
    return fenetre?.genre === "accord" ? fenetre : undefined;
  };
  const rhum = () => etatVente.getState().panier[0];
  // The approval is asked for what is added, not for the total: 1 when going from 1 to 2, then 5 -
  // 2 = 3. Once given, it replaces the earlier approver on the line.
  for (const [augmenter, qte] of [
    [() => changerQuantiteLigne(0, 1), 1],
    [() => validerLignePanier(0, { qte: 5 }), 3],
  ] as const) {
    augmenter();
    const avant = rhum()?.qte;
    expect(enAttente()?.ligne).toMatchObject({ nom: "rhum", qte });
    enAttente()?.accorder("utilisateur:patron");
    expect(rhum()).toMatchObject({ qte: avant! + qte, autoriseParId: "utilisateur:patron" });
    fermerFenetre();
  }
  changerQuantiteLigne(0, -1);
  expect(enAttente()).toBeUndefined();

  // A seller whose own role may approve isn't asked: the line carries their own id as the
  // approver.
  connecter(documentEssai<Utilisateur>({ ...AWA, role: "gerant" }));
  ajouterAuPanier(le("rhum"), { prix: 900 });
  expect(etatVente.getState().panier.at(-1)).toMatchObject({ prix: 900, autoriseParId: AWA._id });
});

test("the stock limits what the cart takes, and not what the sale has saved", async () => {
  const eau = le("eau");
  ajouterAuPanier(eau, { unite: PACK });
  // A second pack would make 12 of the 8 in stock, so it is refused and the cart stays at one
  // pack.
  ajouterAuPanier(eau, { unite: PACK });
  expect(avis()).toBe("Stock insuffisant | Plus que 8 eau en stock.");
  await enregistrerPanier();
  // 2 are left on the shelf, beside the 6 that are sold.
  expect([limiteVente(eau), chiffresEnCours().quantites.get(eau._id)]).toEqual([8, 6]);
  // 6 saved and 2 in the cart make 8, the very limit, which is still accepted; one more is not.
  ajouterAuPanier(eau, { quantite: 2 });
  expect(panier()).toEqual(["2 eau 1000"]);
  changerQuantiteLigne(0, 1);
  expect([avis(), panier()]).toEqual(["Stock insuffisant | Plus que 8 eau en stock.", ["2 eau 1000"]]);
  // What this line may hold, without the 6 already saved: 8 - 6 = 2.
  expect(quantiteMaxLigne(etatVente.getState().panier[0]!)).toBe(2);
  changerQuantiteLigne(0, -1);
  // The last unit taken away removes the line instead of leaving one of 0.
  changerQuantiteLigne(0, -1);
  expect(panier()).toEqual([]);
});

describe("saving", () => {
  test("a save that fails can be tried again, and writes each thing once", async () => {
    ajouterAuPanier(le("riz"));
    ajouterAuPanier(le("sel"));
    panneEcriture("Disque plein");
    // Not awaited: the payment window opens while the save is still running, and the test has to
    // look at it before the failure closes it.
    const refusee = encaisserVente();
    const { fenetre } = etatVente.getState();
    if (fenetre?.genre !== "encaissement" || !fenetre.enRoute)
      throw new Error("The payment waits for the save");
    // The lines on their way are handed over with the order, so the amount due is known before
    // they are written: 1000 + 100 = 1100.
    const etat = () => etatAddition(donneesLocales.getState(), fenetre.commandeId, [], fenetre.enRoute);
    expect([etat().reste, etat().lignes.map(({ nom }) => nom)]).toEqual([1100, ["riz", "sel"]]);
    await expect(fenetre.enRoute.enregistree).rejects.toThrow();
    // The promise held by the window rejects, but the action itself ends normally and tells the
    // failure in a notice.
    await refusee;
    expect(avis()).toBe("Échec de l'enregistrement | Disque plein");
    expect(etatVente.getState()).toMatchObject({ fenetre: undefined, commandeId: undefined });
    // The cart is back as it was, with no order attached, so the seller can simply try again.
    expect(panier()).toEqual(["1 riz 1000", "1 sel 100"]);

    // The lines reach the disk, the answer doesn't.
    panneEcriture("Coupure", "ligne", true);
    await encaisserVente();
    // Something new is added between two tries, so the next save mixes lines that are already
    // stored with one that isn't.
    ajouterAuPanier(le("coupe"));
    await encaisserVente();
    expect(etatVente.getState().fenetre?.genre).toBe("encaissement");
    // Three tries leave one order and three lines; a retry under new ids would show here as a
    // second order or as riz and sel twice. The amount due is 1000 + 100 + 1500 = 2600.
    expect(await lire("commande")).toHaveLength(1);
    expect((await lire<Ligne>("ligne")).map(({ nom }) => nom)).toEqual(["riz", "sel", "coupe"]);
    expect([chiffresEnCours().totaux.reste, panier()]).toEqual([2600, []]);
  });

  test("what is scanned meanwhile is kept: with the sale when it is paid, in the next one when it is parked", async () => {
    scanner("1001");
    const encaissement = encaisserVente();
    // The first unit is on its way and this one is in a cart of its own, yet the figures count
    // both. The payment then saves the second as well, hence the empty cart and 2000 to pay.
    scanner("1001");
    expect(chiffresEnCours().nombre).toBe(2);
    await encaissement;
    expect([chiffresEnCours().nombre, chiffresEnCours().totaux.reste, panier()]).toEqual([2, 2000, []]);

    const attente = mettreEnAttente();
    // When a sale is parked, what is scanned during the save belongs to the next customer and must
    // not follow the parked order.
    scanner("7001");
    await attente;
    expect([etatVente.getState().commandeId, panier()]).toEqual([undefined, ["1 eau 1000"]]);
  });

  test("carts wait and come back; the idle lock parks what was never saved", async () => {
    scanner("1001");
    await mettreEnAttente();
    scanner("7001");
    const [premier] = paniersEnAttente(donneesLocales.getState());
    // Taking a cart back parks the one on screen, which is why the water shows up as the second
    // one waiting.
    await reprendrePanier(premier!._id);
    const [second, ...autres] = paniersEnAttente(donneesLocales.getState(), premier?._id);
    expect([autres, chiffresEnCours().enregistrees.map(({ nom }) => nom)]).toEqual([[], ["riz"]]);

    nouvelleVente();
    // Nothing is on screen, so no order may be created: there are still the two from before.
    await garderPanier();
    expect(await lire("commande")).toHaveLength(2);
    scanner("1001");
    await garderPanier();
    expect(paniersEnAttente(donneesLocales.getState()).map(({ _id }) => _id)).toEqual([
      premier?._id,
      second?._id,
      expect.stringMatching(/^commande:/),
    ]);
    panneEcriture("Disque plein");
    scanner("1001");
    // The failure reaches the caller, and the cart stays on screen, since nothing of it was
    // stored.
    await expect(garderPanier()).rejects.toThrow("Disque plein");
    expect(panier()).toEqual(["1 riz 1000"]);
  });

  test("a cart that was saved though the save failed is not sold twice, also when a line was looked at since", async () => {
    scanner("1001");
    panneEcriture("Délai dépassé", "ligne", true);
    await expect(garderPanier()).rejects.toThrow("Délai dépassé");
    // Confirming the line without a real change must not make it look like a new article, or the
    // retry would write it a second time.
    validerLignePanier(0, { qte: 1, intervenantId: undefined });
    await garderPanier();
    expect(await lire("ligne")).toHaveLength(1);
  });

  test("a parked cart keeps its client, whom the next sale doesn't have", async () => {
    scanner("1001");
    choisirClientVente({ _id: "client:1" });
    await mettreEnAttente();
    expect(etatVente.getState().clientId).toBeUndefined();
    scanner("7001");
    const [parque] = paniersEnAttente(donneesLocales.getState());
    // The cart on screen has no client and is parked by this call; the client that returns is the
    // one kept with the order.
    await reprendrePanier(parque!._id);
    expect(etatVente.getState().clientId).toBe("client:1");
    const [autre] = paniersEnAttente(donneesLocales.getState(), parque?._id);
    await reprendrePanier(autre!._id);
    expect(etatVente.getState().clientId).toBeUndefined();
    // Takes the client off the sale on screen, which is the other one: the parked cart must still
    // have its own.
    choisirClientVente();
    await reprendrePanier(parque!._id);
    expect(etatVente.getState().clientId).toBe("client:1");
    // Taken away by hand, the client stays away.
    choisirClientVente();
    await mettreEnAttente();
    await reprendrePanier(parque!._id);
    expect(etatVente.getState().clientId).toBeUndefined();
  });

  test("a cart waits for its seller on another screen or through a reload, until it is saved", async () => {
    const revenir = async (faire: () => unknown = () => {}) => {
      // Acts like a screen that closes and opens again. The sale is emptied while nothing is
      // subscribed; with `suivrePanier` already listening, the empty cart would be taken as the
      // new state and the kept copy dropped. The kept cart is taken up next, and then the watch
      // begins.
      reinitialiserVente();
      reprendrePanierGarde();
      const quitter = suivrePanier();
      await faire();
      quitter();
      return panier();
    };
    await revenir(() => scanner("1001"));
    expect(await revenir()).toEqual(["1 riz 1000"]);
    // The kept cart belongs to its seller: somebody else at the same window finds nothing, and the
    // first seller finds it again afterwards.
    connecter(documentEssai<Utilisateur>({ ...AWA, _id: "utilisateur:joel" }));
    expect(await revenir()).toEqual([]);
    connecter(documentEssai<Utilisateur>(AWA));
    panneEcriture("Plus de place");
    // The save fails while the cart is being watched, so what is kept must go back to unsaved
    // articles. The next visit saves them, and the one after has nothing left to take up.
    await revenir(() => expect(enregistrerPanier()).rejects.toThrow("Plus de place"));
    expect(await revenir(enregistrerPanier)).toEqual([]);
    expect(await revenir()).toEqual([]);
    expect(await lire<Ligne>("ligne")).toHaveLength(1);

    // The window goes once the database has the lines, before the screen knows.
    nouvelleVente();
    const quitter = suivrePanier();
    scanner("7001");
    const ecrire = baseOperations.bulkDocs.bind(baseOperations) as (...args: unknown[]) => Promise<never>;
    vi.spyOn(baseOperations, "bulkDocs").mockImplementationOnce((async (...args: unknown[]) => {
      const reponses = await ecrire(...args);
      // Stopping the watch between the write and its answer freezes the kept copy with its lines
      // still on their way. On return the first of them is found in the data, so the order is
      // taken up and its articles are not put back into the cart.
      quitter();
      return reponses;
    }) as never);
    await enregistrerPanier();
    expect([await revenir(), chiffresEnCours().enregistrees.map(({ nom }) => nom)]).toEqual([[], ["eau"]]);
  });

  test("a cart settled elsewhere is left, unless this device had added to it", async () => {
    scanner("1001");
    const commandeId = (await enregistrerPanier()) as string;
    const ailleurs = { commandeId, creeLe: new Date().toISOString() };
    // The payment and the closing are written straight to the database, as if they came from
    // another device, so the sale on screen still points to the order. The next save has to begin
    // a new one.
    await baseOperations.bulkDocs([
      { ...ailleurs, _id: "paiement:ailleurs", type: "paiement", mode: "especes", montant: 1000 },
      { ...ailleurs, _id: `cloture:${commandeId}`, type: "cloture" },
    ] as never[]);
    await charger();
    scanner("7001");
    expect(await enregistrerPanier()).not.toBe(commandeId);

    // A line that arrives after the closing leaves 2 × 100 = 200 unpaid, so the settled order
    // waits again beside the one with the water.
    const tard = { ...ailleurs, type: "ligne", produitId: "produit:sel", nom: "sel", prix: 100, qte: 2 };
    await baseOperations.bulkDocs([{ ...tard, _id: "ligne:tard" }] as never[]);
    await charger();
    nouvelleVente();
    expect(paniersEnAttente(donneesLocales.getState(), undefined, commandeId)).toHaveLength(2);
    await reprendrePanier(commandeId);
    scanner("1001");
    // The rice now goes into that same order: 200 + 1000 = 1200, the first 1000 being paid
    // already.
    expect([await enregistrerPanier(), chiffresEnCours().totaux.reste]).toEqual([commandeId, 1200]);
  });

  test("a discount on an article is given once, however often it is confirmed, and goes with it", async () => {
    scanner("7001");
    scanner("1001");
    const [, riz] = etatVente.getState().panier;
    validerLignePanier(1, { ...riz!, qte: 2 }, 10);
    // The discount needs the id of a saved line, so its window opens after a save that
    // `validerLignePanier` doesn't let the test await.
    await vi.waitUntil(() => etatVente.getState().fenetre);
    const { fenetre } = etatVente.getState();
    if (fenetre?.genre !== "remise" || !fenetre.article) throw new Error("No discount asked");
    const part = { montant: 200, taux: 10, lignes: [fenetre.article.ligneId] };
    await appliquerRemise(fenetre.id, part, "Geste", AWA._id);
    // The window drew the id when it opened, so confirming twice writes the same discount: 1000 +
    // 2000 - 200 = 2800.
    await appliquerRemise(fenetre.id, part, "Geste", AWA._id);
    expect(await lire<Remise>("remise")).toHaveLength(1);
    expect(chiffresEnCours().totaux.reste).toBe(2_800);

    const remisee = indexerParId(donneesLocales.getState().lignes).get(fenetre.article.ligneId)!;
    await annulerLigne(remisee, { motif: "", parId: AWA._id, valideParId: AWA._id }, tirerId("annulation"));
    await charger();
    // The water alone is left. If the discount outlived its line, this would be 800.
    expect(chiffresEnCours().totaux.reste).toBe(1_000);
  });
});

test("articles given away end the sale at once, and a regulated drug never without its prescription", async () => {
  ajouterAuPanier(le("sirop"));
  // The price is 0, so nothing is due and the sale could end here; the missing prescription holds
  // it back before any ticket is written.
  await encaisserVente();
  const { fenetre } = etatVente.getState();
  if (fenetre?.genre !== "ordonnance") throw new Error("No prescription asked");
  expect(await lire("ticket")).toEqual([]);
  const { commandeId, lignes } = fenetre;
  await creerOrdonnance(
    {
      numero: "O-0001",
      commandeId,
      prescripteur: "Dr Biya",
      patient: { nom: "Paul" },
      dateOrdonnance: "2025-01-01",
      parId: AWA._id,
      valideParId: AWA._id,
      lignes: lignes.map(({ produitId, nom, qte, liste }) => ({ produitId, nom, qte, liste })),
    },
    tirerId("ordonnance"),
  );
  fermerFenetre();
  // With the prescription stored, the settlement goes on from the order and ends without a payment
  // window.
  await reprendreReglement(commandeId);
  expect(avis()).toMatch(/^Vente terminée/);
  expect([etatVente.getState().commandeId, await lire("cloture")]).toEqual([undefined, [expect.anything()]]);
});

test("packages take the number after the highest one, and pay what they cover once", async () => {
  const forfait: Forfait = {
    _id: "forfait:1",
    type: "forfait",
    nom: "Cinq coupes",
    prix: 6000,
    formule: "choix",
    seances: 5,
    prestations: [{ produitId: "produit:coupe" }],
    actif: true,
    creeLe,
  };
  ajouterForfait(forfait);
  expect([panier(), etatVente.getState().forfaitEnAttente, avis().split(" |")[0]]).toEqual([
    [],
    forfait,
    "Choisissez le client du forfait",
  ]);
  // The package chosen before stays aside until there is a client, because it is sold in
  // somebody's name.
  etatVente.setState({ clientId: "client:1" });
  ajouterForfait(forfait);
  ajouterForfait(forfait);
  // Removes F-0001. The next number follows the highest one left, F-0002, and gives F-0003;
  // counting the lines would have given F-0002 twice.
  changerQuantiteLigne(0, -1);
  ajouterForfait(forfait);
  expect(panier()).toEqual(["1 Forfait F-0002 · Cinq coupes 6000", "1 Forfait F-0003 · Cinq coupes 6000"]);

  ajouterAuPanier(le("coupe"), { quantite: 2 });
  ajouterAuPanier(le("riz"));
  // Two cuts at 1500 make the one discount of 3000 and use 2 of the 5 sessions. The second call
  // finds no cut left to cover, so the rice and the two packages remain to be paid.
  await payerAvecForfait("F-0003");
  expect(avis()).toBe("Payé avec le forfait F-0003 | 2 séances · reste 3 séances");
  await payerAvecForfait("F-0003");
  expect(avis()).toMatch(/^Rien à payer avec ce forfait/);
  expect((await lire<Remise>("remise")).map(({ montant }) => montant)).toEqual([3000]);
  expect(chiffresEnCours().totaux.reste).toBe(2 * 6000 + 1000);
});

test("a sale joins the bill of a guest, is not offered for another room after that, and the next one has no client", async () => {
  const parId = AWA._id;
  const note = await ouvrirCommande("comptoir", parId, 1, "commande:note");
  await baseCatalogue.bulkDocs([
    { _id: "parametres:1", type: "parametres", modules: ["hebergement"], creeLe },
    { _id: "ressource:101", type: "ressource", genre: "chambre", nom: "101", actif: true, creeLe },
  ] as never[]);
  const dates = { arrivee: "2027-01-01T14:00:00.000Z", depart: "2027-01-04T11:00:00.000Z" };
  const client = { nom: "Sandra" };
  const reserve = { numero: "R-0001", chambreId: "ressource:101", client, ...dates, source: "direct" };
  await creerSejour({ ...reserve, formule: "nuit", prix: 15_000 }, parId, "sejour:1");
  // The arrival ties the stay to the order opened above, which becomes the guest's bill; that
  // order can't itself be put on a room.
  await etapeSejour({ _id: "sejour:1", ...dates }, "arrivee", parId, { commandeId: note._id });
  await charger();
  const chambres = (commandeId?: string) => chambresPossibles(donneesLocales.getState(), commandeId);
  const [present] = chambres();
  expect(chambres(note._id)).toEqual([]);

  const suivante = () => {
    const { commandeId, clientId } = etatVente.getState();
    return [commandeId, clientId];
  };
  choisirClientVente({ _id: "client:1" });
  scanner("1001");
  await mettreSurLaChambre(present!);
  expect([avis(), ...suivante()]).toEqual([
    "Mis sur la chambre | 101 · Sandra · 1 000 F",
    undefined,
    undefined,
  ]);
  // Three nights from the 1st to the 4th at 15,000, and the rice: 46,000.
  expect(etatAddition(donneesLocales.getState(), note._id).reste).toBe(3 * 15_000 + 1_000);
  // The merge keeps the id of the sale that joined the bill, and with it no room is offered a
  // second time.
  const vente = donneesLocales.getState().fusions[0]?.commandeId;
  expect(chambres(vente)).toEqual([]);

  const { _id: commandeId } = await ouvrirCommande("comptoir", parId, 1, tirerId("commande"));
  etatVente.setState({ commandeId, clientId: "client:1" });
  // The order was opened but holds no lines; abandoning it must clear the client along with it.
  await abandonnerVente();
  expect(suivante()).toEqual([undefined, undefined]);
});
