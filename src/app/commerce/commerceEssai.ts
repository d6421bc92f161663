/** For tests: a shop with three devices, and what is really on its shelves and in its drawers. */

import { vi } from "vitest";
import { type AppareilEssai, ouvrirAppareil } from "@/core/data/appareilEssai";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import { COLLECTION_PAR_TYPE } from "@/core/data/collections";
import { couperCourant } from "@/core/data/disqueEssai";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { TypeOperation } from "@/core/data/documents/definitions";
import type { Ligne } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { DEVISE_ESSAI, tirageEssai } from "@/core/data/listesEssai";
import { charger } from "@/core/data/magasin";
import { connecter } from "@/core/device/sessionUtilisateur";
import { jourCommercial } from "@/core/settings/dates";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { panneEcriture } from "@/writers/baseEssai";
import { tirerNumero } from "@/writers/orders/cloturerAvecTicket";

export const PERSONNES = {
  caisse: "utilisateur:awa",
  terrasse: "utilisateur:joel",
  depot: "utilisateur:line",
} as const;
export const APPAREILS = Object.keys(PERSONNES) as AppareilEssai[];
export const CLIENT = "client:ines";
export const ASSUREUR = "client:mutuelle";
/** Told to whoever presses again for what was done after all, or for what another device has just done. */
const DEJA_FAIT = /déjà traité|vient d’être réglée/;
const PANNE = "Le disque ne répond pas.";
export const MINUTE = 60_000;

export const PRIX = { biere: 650, lait: 777, ciment: 5_333, telephone: 59_999 };
export const ARTICLES = Object.keys(PRIX) as (keyof typeof PRIX)[];
/** A service, and what it uses of the shelf. */
export const SOIN = "produit:soin";
export const CREME = "article:creme";
/** What the bank and the phone's operator keep of all that is paid through them, in percent. */
const FRAIS = { carte: 2.5, mtn: 1 };
const article = (nom: keyof typeof PRIX) => ({
  _id: `article:${nom}`,
  type: "article",
  nom,
  famille: "",
  unite: "pièce",
  seuil: 2,
  cout: PRIX[nom] / 3,
  bloquer: false,
  ...(nom === "telephone" && { serie: "serie" }),
});
const produit = (nom: keyof typeof PRIX) => ({
  _id: `produit:${nom}`,
  type: "produit",
  nom,
  prix: PRIX[nom],
  categorieId: "categorie:1",
  composition: [{ articleId: `article:${nom}`, quantite: 1 }],
});
/** What guests agree to spend at a table, where somebody asks for it. */
const MINIMUM = 9_000;
export const TABLES = ["table:1", "table:2", "table:3"] as const;
const membre = (_id: string) => ({
  _id,
  type: "utilisateur",
  nom: _id,
  role: "gerant",
  sel: "",
  pinHash: "",
});
const CATALOGUE = [
  {
    _id: "parametres:etablissement",
    type: "parametres",
    fiscalite: { tva: true, taux: 19.25 },
    tresorerie: { frais: { carte: FRAIS.carte, momo: FRAIS.mtn } },
    fidelite: { actif: true, palier: 500, seuil: 10, valeur: 700 },
    taxeSejour: { montant: 500, parPersonne: false },
    parametres: { fuseau: "Africa/Douala", finJournee: 5, devise: DEVISE_ESSAI, pays: "CM", historique: 60 },
  },
  ...Object.values(PERSONNES).map(membre),
  ...TABLES.map((_id) => ({ _id, type: "table", nom: _id, zone: "Salle", places: 4, minimum: MINIMUM })),
  ...ARTICLES.flatMap((nom) => [article(nom), produit(nom)]),
  {
    _id: CREME,
    type: "article",
    nom: "Crème",
    famille: "",
    unite: "dose",
    seuil: 0,
    cout: 150,
    bloquer: false,
  },
  {
    _id: SOIN,
    type: "produit",
    nom: "Soin",
    prix: 3_500,
    duree: 20,
    categorieId: "categorie:1",
    composition: [{ articleId: CREME, quantite: 1 }],
  },
].map((document) => ({ actif: true, ...document, creeLe: "2027-03-31T05:00:00.000Z" }));

/** Nothing of an act is recorded, since the power went. */
export class Coupure extends Error {}

/** What people act on, and what their acts should have left. The same seed always tells the same days. */
export async function fonderCommerce(graine: number) {
  const tirer = tirageEssai(graine);
  const parmi = <T>(liste: readonly T[]) => liste[tirer(liste.length || 1)];
  let ids = 0;
  // Neither alike nor in the order of their making.
  const suivant = () => (Math.imul(++ids, 0x9e3779b1) >>> 0).toString(16).padStart(8, "0");
  vi.stubGlobal("crypto", {
    getRandomValues: crypto.getRandomValues.bind(crypto),
    randomUUID: () => `${suivant()}-0000-4000-8000-000000000000`,
  });
  vi.useFakeTimers({ toFake: ["Date"], now: Date.parse("2027-03-31T08:00:00.000Z") });

  const rayon = new Map([CREME, ...ARTICLES.map((nom) => `article:${nom}`)].map((id) => [id, 0]));
  const numeros = new Set<string>();
  const presences = new Map<string, number>();
  const tiroirs = new Map<string, number>();
  /** What the bank and the phones really hold. */
  const comptes = { banque: 0, mtn: 0, orange: 0 };
  /** Paid through each of them, day by day. */
  const recettes = new Map<string, number>();
  /** Lines whose articles are back on the shelf, by what came back. */
  const revenues = new Map<string, number>();
  /** What the client and the insurer owe. */
  const ardoises = new Map([CLIENT, ASSUREUR].map((id) => [id, 0]));
  let appareil: AppareilEssai = "caisse";

  const lire = (): Collections => donneesLocales.getState();
  /** Its person takes a device, and sees what it holds. */
  const asseoir = async (voulu: AppareilEssai) => {
    ouvrirAppareil(voulu);
    appareil = voulu;
    await charger();
    // A number that waits for a further try is of the device that drew it.
    await tirerNumero(lire(), "");
    connecter(lire().utilisateurs.find(({ _id }) => _id === qui()) as Utilisateur);
  };
  const qui = () => PERSONNES[appareil];
  for (const un of APPAREILS) {
    ouvrirAppareil(un);
    await baseCatalogue.bulkDocs(CATALOGUE);
  }

  /** The power goes before or after one of the writes of an act, unless it ends first. */
  async function couper<T>(faire: () => Promise<T>): Promise<{ resultat: T } | undefined> {
    const base = baseOperations;
    const ecrire = base.bulkDocs.bind(base) as (...args: unknown[]) => Promise<never>;
    let reste = tirer(4);
    const ecrite = tirer(2) === 0;
    const coupure = new Promise<undefined>((eteindre) => {
      vi.spyOn(base, "bulkDocs").mockImplementation((async (...args: unknown[]) => {
        if (reste-- > 0) return ecrire(...args);
        // Of a single document the library tells the end by a function: the act would go on without power.
        if (ecrite) await ecrire(...args.filter((un) => typeof un !== "function"));
        eteindre(undefined);
        return new Promise(() => {});
      }) as never);
    });
    const fin = await Promise.race([faire().then((resultat) => ({ resultat })), coupure]);
    vi.restoreAllMocks();
    if (!fin) {
      couperCourant(base.name);
      await asseoir(appareil);
    }
    return fin;
  }

  /**
   * A button that is pressed again when its write fails, or seems to. After a power cut its person looks whether a document
   * of that type is there: without one, the act has to begin again; with one, it is done, and gives nothing more.
   */
  async function presser<T>(type: TypeOperation, faire: () => Promise<T>): Promise<T | undefined> {
    if (tirer(8) === 0) {
      const ids = () => lire()[COLLECTION_PAR_TYPE[type]].map(({ _id }) => _id);
      const avant = new Set(ids());
      const fin = await couper(faire);
      if (!fin && ids().every((id) => avant.has(id))) throw new Coupure();
      await charger();
      return fin?.resultat;
    }
    if (tirer(6) === 0) panneEcriture(PANNE, type, tirer(2) === 0);
    const resultat = await faire().catch(async (echec: Error) => {
      if (echec.message !== PANNE) throw echec;
      await charger();
      return faire();
    });
    vi.restoreAllMocks();
    await charger();
    return resultat;
  }

  /** The same for bills that several people have in hand. */
  const presserEnsemble = (type: TypeOperation, faire: () => Promise<unknown>) =>
    presser(type, () =>
      faire().catch((echec: Error) => {
        if (!DEJA_FAIT.test(echec.message)) throw echec;
      }),
    );

  /** Goods that really went to the shelf, or left it. */
  const bouger = (articleId: string, quantite: number, series: readonly string[] = []) => {
    rayon.set(articleId, (rayon.get(articleId) ?? 0) + quantite);
    for (const numero of series) {
      // Two tills out of touch may have sold one piece: it is back once both sales are cancelled.
      const presence = Math.min(1, (presences.get(numero) ?? 0) + Math.sign(quantite));
      presences.set(numero, presence);
      numeros[presence > 0 ? "add" : "delete"](numero);
    }
  };
  const numerosDe = (series: Ligne["series"] = []) => series.map(({ numero }) => numero);
  /** What a line sold is on the shelf again, each piece once. */
  const reprendre = ({ _id, qte, conso = [], series }: Ligne, rendue = qte) => {
    const reste = Math.min(rendue, qte - (revenues.get(_id) ?? 0));
    if (reste <= 0) return;
    revenues.set(_id, (revenues.get(_id) ?? 0) + reste);
    for (const { articleId } of conso) bouger(articleId, reste, numerosDe(series));
  };
  const caisse = () => sessionOuverte(lire(), qui());
  const especes = (montant: number, sessionId = caisse()?._id ?? "") =>
    tiroirs.set(sessionId, (tiroirs.get(sessionId) ?? 0) + montant);
  const tiroir = () => tiroirs.get(caisse()?._id ?? "") ?? 0;
  const virer = (compte: string | undefined, montant: number) => {
    if (compte === "banque" || compte === "mtn" || compte === "orange") comptes[compte] += montant;
  };
  /** Fees are taken on the sum of a day, and stay taken whatever is refunded. */
  const crediter = (canal: keyof typeof FRAIS, montant: number) => {
    const cle = `${jourCommercial()} ${canal}`;
    const avant = recettes.get(cle) ?? 0;
    recettes.set(cle, avant + montant);
    const frais = (total: number) => Math.round((total * FRAIS[canal]) / 100);
    virer(canal === "carte" ? "banque" : canal, montant - frais(avant + montant) + frais(avant));
  };
  const devoir = (montant: number, clientId = CLIENT) =>
    ardoises.set(clientId, (ardoises.get(clientId) ?? 0) + montant);

  return {
    appareils: APPAREILS,
    tirer,
    parmi,
    suivant,
    presser,
    presserEnsemble,
    lire,
    asseoir,
    caisse,
    tiroir,
    rayon,
    numeros,
    tiroirs,
    revenues,
    bouger,
    numerosDe,
    /** Whoever brings a piece back has it in hand, whatever other sales tell. */
    apporter: (series: Ligne["series"]) => {
      for (const numero of numerosDe(series)) presences.set(numero, 0);
    },
    reprendre,
    especes,
    comptes,
    virer,
    crediter,
    devoir,
    /** Who works at the device. */
    qui,
    du: () => ardoises,
  };
}

export type CommerceEssai = Awaited<ReturnType<typeof fonderCommerce>>;
