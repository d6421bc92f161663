/**
 * For tests: a shop that sells one article of each kind, with what its people do at the counter. The databases are plain maps:
 * a test that imports it puts `basesMemoireEssai` in their place.
 */

import "@/core/data/navigateurEssai";
import { afterAll, vi } from "vitest";
import { baseCatalogue, type Depart, noterBases, ouvrirBases } from "@/core/data/basesMemoireEssai";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { DEVISE_ESSAI } from "@/core/data/listesEssai";
import { charger } from "@/core/data/magasin";
import { connecter } from "@/core/device/sessionUtilisateur";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { partDe } from "@/dialogs/approval/FenetreRemise";
import { encaissementEssai } from "@/dialogs/payments/encaissementEssai";
import {
  type Encaissement,
  enregistrerEncaissement,
  nouvelleTentative,
  validerEncaissement,
} from "@/dialogs/payments/enregistrerEncaissement";
import {
  enregistrerRetourTicket,
  refusRetour,
  retourPossible,
  type SaisieRetour,
} from "@/dialogs/till/enregistrerRetourTicket";
import { dossierEnCours } from "@/domain/bookings/commandesAutresModules";
import { comptesClients } from "@/domain/customers/comptesClients";
import { compteFidelite, echelonsUtilisables } from "@/domain/offers/fidelite";
import { additionPayee } from "@/domain/orders/additionPayee";
import {
  articlesRegles,
  calculerEncaissement,
  etatAddition,
  type SaisieEncaissement,
} from "@/domain/orders/calculEncaissement";
import { groupeCommandes } from "@/domain/orders/commandes";
import { ligneEtServies, lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { normaliserSerie } from "@/domain/stock/series";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { appliquerRemise, validerLignePanier } from "@/screens/sale/counter/actionsPanier";
import { ajouterAuPanier } from "@/screens/sale/counter/ajouterAuPanier";
import { enregistrerPanier } from "@/screens/sale/counter/enregistrerPanier";
import { changerPanier, etatVente, reinitialiserVente } from "@/screens/sale/counter/etatVente";
import { ajouterForfait, payerAvecForfait } from "@/screens/sale/counter/ForfaitsVente";
import { creerClient } from "@/writers/customers/clients";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { annulerLigne } from "@/writers/orders/lignes";
import { accorderRemise } from "@/writers/orders/remises";
import { enregistrerReception } from "@/writers/purchasing/receptions";
import { ouvrirSession } from "@/writers/till/caisse";

// Just enough of a browser for the imported screens: no media query matches and no element is
// found.
vi.stubGlobal("matchMedia", () => ({ matches: false }));
vi.stubGlobal("document", { getElementById: () => null });
// The clock and the globals are replaced for the whole test file, so they are given back once,
// after its last test.
afterAll(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

export const QUI = "utilisateur:awa";
export const CLIENT = "client:ines";
export const ASSUREUR = "client:mutuelle";
/**
 * How many of the smallest units make one unit of the currency: the CFA franc has no cents. A sum
 * of 500 is thus 500 or 50,000.
 */
export const FACTEUR = DEVISE_ESSAI === "XAF" ? 1 : 100;
/**
 * Nine in the morning in Douala, the time zone set in `ouvrir`, and the last day of a month: a day
 * later is already April.
 */
export const MATIN = "2027-03-31T08:00:00.000Z";
export const JOUR_MS = 86_400_000;

/** What the application rightly refuses: the case is left out. */
export class Impossible extends Error {}

/**
 * `champs` comes last, so it can replace any default, as `serie` is added for the telephone.
 */
const article = (nom: string, cout: number, champs = {}) => ({
  _id: `article:${nom}`,
  type: "article",
  nom,
  famille: "",
  unite: "pièce",
  seuil: 0,
  cout,
  bloquer: false,
  ...champs,
});
/**
 * By default a product takes one piece of the article of the same name, so that article must
 * exist. A product without stock of its own has to pass `composition: undefined`.
 */
const produit = (nom: string, prix: number, champs = {}) => ({
  _id: `produit:${nom}`,
  type: "produit",
  nom,
  prix,
  categorieId: "categorie:1",
  composition: [{ articleId: `article:${nom}`, quantite: 1 }],
  ...champs,
});
/**
 * One optional or compulsory extra: `min` 0 lets the customer go without, `min` 1 forces a choice.
 * The `id` of the choice is what `ajouter` selects, "f" for the pizza and "p" for the menu.
 */
const servi = (id: string, nom: string, supplement: number, min: number) => ({
  options: [
    { id: "avec", nom: "Avec", min, max: 1, choix: [{ id, nom, supplement, produitId: `produit:${nom}` }] },
  ],
});
const promotion = (nom: string, vendu: string, remise: object) => ({
  _id: `promotion:${nom}`,
  type: "promotion",
  nom,
  jours: [],
  categories: [],
  produits: [`produit:${vendu}`],
  remise,
});

/** One article of each way to be sold. */
const CATALOGUE = [
  article("pain", 200),
  article("riz", 700),
  article("eau", 250),
  article("tissu", 900),
  article("biere", 300),
  article("robe", 4_000),
  article("telephone", 40_000, { serie: "serie" }),
  article("fromage", 300),
  article("pizza", 1_200),
  article("creme", 500),
  produit("pain", 500),
  produit("riz", 1_000, { prixGros: { demiGros: { prix: 900, aPartirDe: 3 } } }),
  produit("eau", 400, { unitesVente: [{ id: "pack", nom: "Pack", quantite: 6, prix: 2_000 }] }),
  produit("tissu", 2_000, { parPoids: true, mesure: "m" }),
  produit("biere", 650),
  produit("robe", 7_500),
  produit("telephone", 60_000),
  produit("fromage", 800),
  produit("pizza", 3_000, servi("f", "fromage", 500, 0)),
  // A set menu: what is served with it leaves the shelf.
  produit("menu", 4_000, { formule: true, composition: undefined, ...servi("p", "pizza", 0, 1) }),
  produit("creme", 1_200),
  // A service, and what it uses of the shelf.
  produit("coupe", 3_500, { duree: 20, composition: [{ articleId: "article:creme", quantite: 1 }] }),
  produit("soin", 5_000, { duree: 40, composition: undefined }),
  promotion("soldes", "robe", { type: "pourcentage", valeur: 20 }),
  promotion("lot", "biere", { type: "lot", quantite: 3, prix: 1_500 }),
  {
    _id: "forfait:coupes",
    type: "forfait",
    nom: "Coupes et soins",
    prix: 36_000,
    formule: "choix",
    seances: 12,
    prestations: [{ produitId: "produit:coupe" }, { produitId: "produit:soin" }],
  },
  // She earns nothing on products, which follow whoever served alone: only services are compared.
  {
    _id: "ressource:lea",
    type: "ressource",
    genre: "personne",
    nom: "Léa",
    ordre: 1,
    commission: { prestations: 30, produits: 0 },
  },
  { _id: "categorie:1", type: "categorie", nom: "Tout", station: "bar", ordre: 0 },
  ...["table:1", "table:2"].map((_id) => ({
    _id,
    type: "table",
    nom: _id,
    zone: "Salle",
    places: 4,
    ordre: 0,
  })),
  { _id: QUI, type: "utilisateur", nom: "Awa", role: "gerant", sel: "", pinHash: "" },
];

/** In the smallest unit of the currency, and not round where that has cents. */
const enMonnaie = (document: object): object =>
  JSON.parse(JSON.stringify(document), (champ, valeur) =>
    FACTEUR > 1 && ["prix", "cout", "supplement"].includes(champ) && valeur ? valeur * FACTEUR + 37 : valeur,
  );

/**
 * Asks the store anew at each call. A result kept across an act shows the state before it.
 */
export const lire = (): Collections => donneesLocales.getState();
const caissier = () => lire().utilisateurs[0] as Utilisateur;
/**
 * Moves the fake clock, which `ouvrir` must have installed.
 */
export const avancer = (secondes = 7) => vi.setSystemTime(Date.now() + secondes * 1_000);
/** An act, after which the screens know what it wrote. */
export async function faire<T>(acte: () => Promise<T>): Promise<T> {
  // The clock moves before the act, so successive acts bear increasing times. If the act throws,
  // the lists are not loaded again.
  avancer();
  const resultat = await acte();
  await charger();
  return resultat;
}

/**
 * The prepared shop for each starting time, with the instant at which it was noted.
 */
const departs = new Map<string, { bases: Depart; instant: number }>();

/** The same shop each time: stocked, its till open, its client with points and a package of haircuts. */
export async function ouvrir(debut = MATIN): Promise<void> {
  // Starts again at each opening, so a test draws the same ids on every run.
  let ids = 0;
  // Multiplying by an odd number modulo 2^32 gives each count its own value while spreading the
  // digits: 1 gives 9e3779b1 and 2 gives 3c6ef362.
  const suivant = () => (Math.imul(++ids, 0x9e3779b1) >>> 0).toString(16).padStart(8, "0");
  // Only the ids become predictable. `getRandomValues` keeps working, but has to stay bound to the
  // object it came from, as it refuses any other `this`.
  vi.stubGlobal("crypto", {
    getRandomValues: crypto.getRandomValues.bind(crypto),
    randomUUID: () => `${suivant()}-0000-4000-8000-000000000000`,
  });
  reinitialiserVente();
  // A shop already prepared for this start is restored instead of being built again through a
  // dozen writes.
  const depart = departs.get(debut);
  if (depart) {
    ouvrirBases(depart.bases);
    // The clock resumes where the preparation ended; at `debut`, the restored documents would lie
    // in the future.
    vi.useFakeTimers({ toFake: ["Date"], now: depart.instant });
    // Skips the ids that the preparation drew, which holds as long as it needs fewer than 1,000.
    ids = 1_000;
    await charger();
    connecter(caissier());
    return;
  }
  vi.useFakeTimers({ toFake: ["Date"], now: Date.parse(debut) });
  ouvrirBases();
  const parametres = {
    _id: "parametres:etablissement",
    type: "parametres",
    fiscalite: { tva: true, taux: 19.25 },
    fidelite: { actif: true, palier: 1_000 * FACTEUR, seuil: 10, valeur: 500 * FACTEUR },
    parametres: { fuseau: "Africa/Douala", finJournee: 5, devise: DEVISE_ESSAI, pays: "CM", historique: 60 },
  };
  // Thirty days before `MATIN`, so the catalogue is older than what is sold from it. A `debut`
  // before this date would break that order.
  const creeLe = "2027-03-01T05:00:00.000Z";
  await baseCatalogue.bulkDocs(
    [parametres, ...CATALOGUE.map(enMonnaie)].map(
      (document) => ({ actif: true, creeLe, ...document }) as never,
    ),
  );
  // The catalogue was written straight to the database, so it has to be loaded before `caissier`
  // can find its user.
  await charger();
  connecter(caissier());
  await faire(() => ouvrirSession(QUI, 500_000 * FACTEUR, {}, "session:1"));
  const fiche = { telephone: "", note: "", plafond: 0 };
  await faire(() => creerClient({ ...fiche, nom: "Inès" }, QUI, CLIENT));
  await faire(() => creerClient({ ...fiche, nom: "Mutuelle", assureur: { taux: 70 } }, QUI, ASSUREUR));
  // The telephone gets three numbered pieces, the same numbers that `ajouter` hands out; the other
  // articles get 100 each.
  const lignes = lire().articles.map(({ _id: articleId, cout, serie }) =>
    serie
      ? { articleId, quantite: 3, cout, series: ["SN1", "SN2", "SN3"] }
      : { articleId, quantite: 100, cout },
  );
  await faire(() => enregistrerReception({ fournisseur: "Dépôt", lignes }, [], QUI, "debut"));
  // The package and five dresses, 73,500 before any discount where `FACTEUR` is 1, are sold to the
  // client, and the payment names her as `clientFidele`. That is where her sessions and her points
  // come from.
  etatVente.setState({ clientId: CLIENT });
  ajouterForfait(lire().forfaits[0]!, CLIENT);
  ajouterAuPanier(produitNomme("robe"), { quantite: 5 });
  await payer((await faire(enregistrerPanier)) ?? "", { clientFidele: CLIENT });
  departs.set(debut, { bases: noterBases(), instant: Date.now() });
  // Opens once more, now from what was just noted, so the first test starts with the same ids and
  // the same clock as the following ones. The recursion ends there, since `departs` has its entry.
  await ouvrir(debut);
}

/**
 * A name missing from the catalogue comes out as undefined in spite of the type, and fails in the
 * caller.
 */
export const produitNomme = (nom: string) => lire().produits.find((un) => un.nom === nom)!;

/**
 * What a test may ask `ajouter` for. "pack" is no product but a unit of the water, and the cheese
 * is left out, as it is served with the pizza.
 */
export const QUOI = [
  "pain",
  "riz",
  "eau",
  "pack",
  "tissu",
  "biere",
  "robe",
  "telephone",
  "pizza",
  "creme",
  "coupe",
  "soin",
  "menu",
] as const;

/** Services that the client's package pays. */
export const estSeance = ({ quoi }: Pick<Achat, "quoi">): boolean => quoi === "coupe" || quoi === "soin";

export interface Achat {
  /** A product; `pack` is six waters. */
  quoi: string;
  /**
   * Counts packs for `pack`, and lengths of 1.25 m for `tissu`.
   */
  qte: number;
  /** Percent off, given in the window of the article. */
  taux?: number;
}

/**
 * Lines already saved in the open order and those still in the cart: a numbered piece may be held
 * by either.
 */
const lignesEnCours = () => {
  const { commandeId, panier } = etatVente.getState();
  return [...(commandeId ? lignesActives(lire(), commandeId) : []), ...panier];
};

/**
 * Puts one purchase in the cart as the counter does, then gives the discount on its line if there
 * is one. Throws `Impossible` when the cart refuses it.
 */
export async function ajouter({ quoi, qte, taux }: Achat): Promise<void> {
  const le = produitNomme(quoi === "pack" ? "eau" : quoi);
  if (quoi === "telephone") {
    // A piece held by this sale is not offered twice. With SN1 taken, asking for 3 adds SN2 and
    // SN3 only.
    const pris = lignesEnCours().flatMap(({ series = [] }) => series.map(({ numero }) => numero));
    const libres = ["SN1", "SN2", "SN3"].filter((numero) => !pris.includes(numero));
    for (const numero of libres.slice(0, qte)) ajouterAuPanier(le, { numero });
  } else {
    // Only these four need more than a quantity; for the others the lookup gives undefined and
    // `qte` is passed alone. Two lengths of fabric make 2.5 m.
    const precisions = {
      pack: { unite: le.unitesVente?.[0], quantite: qte },
      tissu: { poids: qte * 1.25 },
      pizza: { quantite: qte, choix: { avec: ["f"] } },
      menu: { quantite: qte, choix: { avec: ["p"] } },
    }[quoi];
    if (!ajouterAuPanier(le, precisions ?? { quantite: qte })) throw new Impossible("refused");
  }
  // Water and its pack are the same product, so the unit decides between their lines. The last
  // match is taken, because an earlier line may hold the same product.
  const index = etatVente
    .getState()
    .panier.findLastIndex((ligne) => ligne.produitId === le._id && !!ligne.unite === (quoi === "pack"));
  if (index < 0) throw new Impossible("no more of it");
  // The client's services are done by Léa, the only person in the catalogue, whose commission
  // counts services.
  if (estSeance({ quoi }))
    changerPanier((lignes) =>
      lignes.map((ligne, i) => (i === index ? { ...ligne, intervenantId: "ressource:lea" } : ligne)),
    );
  if (!taux) return;
  validerLignePanier(index, etatVente.getState().panier[index]!, taux);
  // The discount window opens some time after the line is validated. Only `Date` is faked, so this
  // polling runs in real time, and it throws if the window does not come.
  await vi.waitUntil(() => etatVente.getState().fenetre?.genre === "remise", { interval: 1 });
  // Read again, since validating the line may have saved the cart and given the order its id.
  const { fenetre, commandeId = "" } = etatVente.getState();
  if (fenetre?.genre !== "remise" || !fenetre.article) return;
  const { ligneId } = fenetre.article;
  const ligne = indexerParId(lire().lignes).get(ligneId)!;
  // The percentage is taken on the net cost of this line, while what is left to pay concerns the
  // whole bill. The discount is then tied to the one line by `lignes`.
  const { montant: net } = additionPayee(lire(), commandeId).cout(ligne);
  const part = partDe({ net, reste: totauxCommande(lire(), commandeId).reste }, taux);
  await faire(() => appliquerRemise(fenetre.id, { ...part, lignes: [ligneId] }, "", QUI));
}

/** A sale at the counter, saved and not paid. */
export async function vendre(
  achats: readonly Achat[],
  clientId: string | undefined = CLIENT,
): Promise<string> {
  // Whatever an earlier sale left in the cart goes first. The default also replaces an explicit
  // undefined, so passing undefined still sells to `CLIENT`.
  reinitialiserVente();
  etatVente.setState({ clientId });
  // One after the other: `ajouter` looks for its line in the shared cart, and purchases added at
  // the same time would mix there.
  for (const achat of achats) await ajouter(achat);
  const commandeId = await faire(enregistrerPanier);
  if (!commandeId) throw new Impossible("nothing sold");
  return commandeId;
}

/** What the whole bill gets: a part of it, a sum, points of the client, or a session of the package. */
export interface Avantage {
  genre: "pourcent" | "somme" | "points" | "seance";
  /**
   * A percentage for "pourcent" and hundreds of the currency for "somme", where 5 means 500. The
   * other two kinds ignore it.
   */
  valeur: number;
}

/**
 * Gives an advantage on a saved bill. A session goes through the screen of packages; the other
 * three kinds become a discount written directly.
 */
export async function accorder(commandeId: string, { genre, valeur }: Avantage): Promise<void> {
  const { net, reste } = totauxCommande(lire(), commandeId);
  if (genre === "seance") {
    // The result of the session shows only in the lists: without one more discount than before, it
    // was refused.
    const avant = lire().remises.length;
    etatVente.setState({ commandeId, clientId: CLIENT });
    await faire(() => payerAvecForfait(lire().lignes.find(({ forfait }) => forfait)?.forfait?.numero ?? ""));
    if (lire().remises.length === avant) throw new Impossible("no session");
    return;
  }
  const { fidelite } = reglagesEtablissement();
  if (genre === "points" && !echelonsUtilisables(compteFidelite(lire(), CLIENT).solde, fidelite, reste))
    throw new Impossible("no points");
  // The three parts are computed and one is picked; "seance" cannot reach this point, as it has
  // returned above.
  const part = {
    pourcent: partDe({ net, reste }, valeur),
    somme: { montant: valeur * 100 * FACTEUR },
    points: { montant: fidelite.valeur },
  }[genre];
  // A discount equal to what is left is accepted; a larger one is refused and not cut down.
  if (part.montant <= 0 || part.montant > reste) throw new Impossible("no such discount");
  // Only the discount by points names the client and takes points off her, `seuil` of them for one
  // `valeur`.
  const points = genre === "points" ? { clientId: CLIENT, points: fidelite.seuil } : undefined;
  const remise = {
    commandeId,
    commandes: groupeCommandes(lire(), commandeId),
    ...part,
    motif: genre,
    parId: QUI,
    valideParId: QUI,
    fidelite: points,
  } as const;
  await faire(() => accorderRemise(remise, tirerId("remise")));
}

/** Cancels lines that were saved, and what was served with them. */
export async function annuler(commandeId: string, lesquelles: (nom: string) => boolean): Promise<void> {
  // Starts from the lines that were not served with another one. Those served are reached through
  // their parent, so none is cancelled twice.
  for (const ligne of lignesActives(lire(), commandeId).filter(({ parentId }) => !parentId))
    if (lesquelles(ligne.nom))
      for (const une of ligneEtServies(lire(), ligne))
        await faire(() =>
          annulerLigne(une, { motif: "", parId: QUI, valideParId: QUI }, tirerId("annulation")),
        );
}

/**
 * The common end of `payer` and `assurer`. `choix` comes last and so may replace the session, the
 * reference or the advance.
 */
async function encaisser(commandeId: string, choix: Partial<Encaissement>): Promise<number> {
  const encaissement = encaissementEssai(commandeId, caissier(), {
    session: sessionOuverte(lire(), QUI),
    reference: "R",
    // On a booking it is an advance, which doesn't end it.
    versement: dossierEnCours(lire(), commandeId) ? { ouverte: true } : undefined,
    ...choix,
  });
  // Going over a ceiling counts as a refusal too: nobody is asked for approval here.
  const verdict = validerEncaissement(encaissement);
  if ("refus" in verdict || "plafond" in verdict) throw new Impossible(JSON.stringify(verdict));
  await faire(() => enregistrerEncaissement(encaissement, verdict, nouvelleTentative()));
  return encaissement.montant;
}

export interface Versement extends Partial<SaisieEncaissement> {
  mode?: "especes" | "ardoise";
  clientFidele?: string;
}

/** A payment as its window makes it, of all that is left unless told otherwise; ends a bill that owes nothing. */
export async function payer(
  commandeId: string,
  { mode = "especes", clientFidele, ...saisie }: Versement = {},
) {
  // With nothing left to pay, the bill is closed and 0 comes back. A booking in progress is left
  // open, because its sale may still change.
  const addition = etatAddition(lire(), commandeId);
  if (!addition.reste) {
    if (!dossierEnCours(lire(), commandeId)) await faire(() => cloturerAvecTicket(lire(), commandeId, QUI));
    return 0;
  }
  // The window as it opens: all that is left, by amount. Two people and no settled share matter
  // only when `saisie` asks for another way to split.
  const depart = {
    facon: "montant",
    montant: addition.reste,
    quantites: {},
    personnes: 2,
    partsReglees: 0,
  } as const;
  const { montant } = calculerEncaissement({ ...depart, especes: mode === "especes", ...saisie }, addition);
  if (montant <= 0) throw new Impossible("nothing to pay");
  // The chosen articles are passed on only when paying by article, and an account only for
  // "ardoise", where it is that of `CLIENT`, whoever the sale is for.
  return encaisser(commandeId, {
    montant,
    facon: saisie.facon ?? "montant",
    articles: saisie.facon === "articles" ? articlesRegles(addition.aPayer, saisie.quantites ?? {}) : [],
    moyen: { id: mode, mode, actif: true },
    clientFidele,
    compte: mode === "ardoise" ? comptesClients(lire()).get(CLIENT) : undefined,
  });
}

/** An insurer takes 70 % of the bill as it stands. */
export const assurer = (commandeId: string) => {
  // Taken on the net of the bill and not on what is left, so it is meant to come before other
  // payments. A net of 10,000 gives 7,000 and leaves 3,000 to `payer`; 10,037 gives 7,026.
  const { net } = totauxCommande(lire(), commandeId);
  return encaisser(commandeId, {
    montant: Math.round(net * 0.7),
    assureur: { assureurId: ASSUREUR, assure: "Inès", taux: 70, base: net },
    moyen: { id: "ardoise", mode: "ardoise", actif: true },
    compte: comptesClients(lire()).get(ASSUREUR),
  });
};

/**
 * A missing ticket is an ordinary error and not `Impossible`: the test must fail on it, not leave
 * the case out.
 */
export const ticketDe = (commandeId: string): Ticket => {
  const { ticket } = ticketDeCommande(lire().tickets, commandeId);
  if (!ticket) throw new Error("The sale left no ticket");
  return ticket;
};

const tout = (_nom: string, possible: number) => possible;
/**
 * For `rendre`: gives back only the line named "Trop-perçu" and nothing of the others.
 */
export const enTrop = (nom: string, possible: number) => (nom === "Trop-perçu" ? possible : 0);

/** What the customer brings back, all of it unless told otherwise. */
export async function rendre(
  ticket: Ticket,
  combien = tout,
  mode: SaisieRetour["mode"] = "especes",
): Promise<void> {
  // The same id serves to compute what can be returned, to check the return and to write it.
  const id = tirerId("retour");
  const { retournables, rendus } = retourPossible(lire(), ticket, id);
  const choisis = retournables.map(({ ligne, possible }) => [ligne, combien(ligne.nom, possible)] as const);
  // Pieces already returned are dropped, compared in their normalized form. With SN1 back and SN2
  // left, returning one piece takes SN2.
  const numeros = (series: Ligne["series"] = []) =>
    series.map(({ numero }) => numero).filter((numero) => !rendus.has(normaliserSerie(numero)));
  // Quantities and numbers come from the same choice, so they agree line by line. Only a credit
  // note names the client.
  const saisie: SaisieRetour = {
    quantites: Object.fromEntries(choisis.map(([{ _id }, qte]) => [_id, qte])),
    series: Object.fromEntries(choisis.map(([{ _id, series }, qte]) => [_id, numeros(series).slice(0, qte)])),
    mode,
    clientId: mode === "avoir" ? CLIENT : "",
    remettreEnStock: true,
  };
  // The check runs on the final entry, before anything is written, and its reason becomes the
  // message of `Impossible`.
  const refus = refusRetour(lire(), ticket, saisie, { parId: QUI, id });
  if (refus) throw new Impossible(refus);
  const acte = { id, motif: "", parId: QUI, valideParId: QUI } as const;
  await faire(() => enregistrerRetourTicket(lire(), ticket, saisie, acte));
}
