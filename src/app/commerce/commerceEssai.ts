/** For tests: a shop with three devices, and what is really on its shelves and in its drawers. */
import { vi } from "vitest";
import { type AppareilEssai, ouvrirAppareil } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { TypeOperation } from "@/core/data/documents/definitions";
import type { Ligne } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirageEssai } from "@/core/data/listesEssai";
import { charger } from "@/core/data/magasin";
import { connecter } from "@/core/device/sessionUtilisateur";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { panneEcriture } from "@/writers/baseEssai";

const PERSONNES = {
  caisse: "utilisateur:awa",
  terrasse: "utilisateur:joel",
  depot: "utilisateur:line",
} as const;
export const APPAREILS = Object.keys(PERSONNES) as AppareilEssai[];
export const CLIENT = "client:ines";
const PANNE = "Le disque ne répond pas.";
export const MINUTE = 60_000;

export const PRIX = { biere: 650, lait: 777, ciment: 5_333, telephone: 59_999 };
export const ARTICLES = Object.keys(PRIX) as (keyof typeof PRIX)[];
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
    tresorerie: { frais: { carte: 2.5 } },
    parametres: { fuseau: "Africa/Douala", finJournee: 5, devise: "XAF", pays: "CM", historique: 60 },
  },
  ...Object.values(PERSONNES).map(membre),
  ...ARTICLES.flatMap((nom) => [article(nom), produit(nom)]),
].map((document) => ({ actif: true, ...document, creeLe: "2027-03-01T05:00:00.000Z" }));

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
  vi.useFakeTimers({ toFake: ["Date"], now: Date.parse("2027-03-01T08:00:00.000Z") });

  const rayon = new Map(ARTICLES.map((nom) => [`article:${nom}`, 0]));
  const numeros = new Set<string>();
  const tiroirs = new Map<string, number>();
  /** Lines whose articles are back on the shelf, by what came back. */
  const revenues = new Map<string, number>();
  /** What the client owes. */
  let ardoise = 0;
  let par: (typeof PERSONNES)[keyof typeof PERSONNES] = PERSONNES.caisse;

  const lire = (): Collections => donneesLocales.getState();
  /** Its person takes a device, and sees what it holds. */
  const asseoir = async (appareil: AppareilEssai) => {
    ouvrirAppareil(appareil);
    par = PERSONNES[appareil as keyof typeof PERSONNES];
    await charger();
    connecter(lire().utilisateurs.find(({ _id }) => _id === par) as Utilisateur);
  };
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    await baseCatalogue.bulkDocs(CATALOGUE);
  }

  /** A button that is pressed again when its write fails, or seems to. */
  async function presser<T>(type: TypeOperation, faire: () => Promise<T>): Promise<T> {
    if (tirer(6) === 0) panneEcriture(PANNE, type, tirer(2) === 0);
    const essayer = () =>
      faire().catch(async (echec: Error) => {
        if (echec.message !== PANNE) throw echec;
        await charger();
        return faire();
      });
    const resultat = await essayer();
    vi.restoreAllMocks();
    await charger();
    return resultat;
  }

  /** Goods that really went to the shelf, or left it. */
  const bouger = (articleId: string, quantite: number, series: readonly string[] = []) => {
    rayon.set(articleId, (rayon.get(articleId) ?? 0) + quantite);
    for (const numero of series) numeros[quantite > 0 ? "add" : "delete"](numero);
  };
  const numerosDe = (series: Ligne["series"] = []) => series.map(({ numero }) => numero);
  /** What a line sold is on the shelf again, each piece once. */
  const reprendre = ({ _id, qte, conso = [], series }: Ligne, rendue = qte) => {
    const reste = Math.min(rendue, qte - (revenues.get(_id) ?? 0));
    if (reste <= 0) return;
    revenues.set(_id, (revenues.get(_id) ?? 0) + reste);
    for (const { articleId } of conso) bouger(articleId, reste, numerosDe(series));
  };
  const caisse = () => sessionOuverte(lire(), par);
  const especes = (montant: number, sessionId = caisse()?._id ?? "") =>
    tiroirs.set(sessionId, (tiroirs.get(sessionId) ?? 0) + montant);
  const tiroir = () => tiroirs.get(caisse()?._id ?? "") ?? 0;
  const devoir = (montant: number) => {
    ardoise += montant;
  };

  return {
    appareils: APPAREILS,
    tirer,
    parmi,
    suivant,
    presser,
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
    reprendre,
    especes,
    devoir,
    /** Who works at the device. */
    qui: () => par,
    du: () => new Map([[CLIENT, ardoise]]),
  };
}

export type CommerceEssai = Awaited<ReturnType<typeof fonderCommerce>>;
