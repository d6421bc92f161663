import { useStore } from "zustand";
import { modulesValides } from "@/core/access/tables/modules";
import { secteurResolu } from "@/core/access/tables/secteurs";
import type {
  Fiscalite,
  FormatDevise,
  MenuPublic,
  ParametresEtablissement,
  ParametresQuotidiens,
  ProgrammeFidelite,
  ReglagesDocuments,
  ReglagesTresorerie,
  StationPreparation,
  TaxeSejour,
} from "@/core/data/documents/parametres";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { type Etablissement, lirePoste } from "@/core/device/poste";
import { FIN_JOURNEE_DEFAUT, fuseauConnu, HISTORIQUE_DEFAUT } from "./choixEtablissement";
import { type Devise, facteurDevise, resoudreDevise } from "./devises";
import { type Pays, paysParCode, registrePays } from "./pays";

/** The establishment's settings, every field with a value of the right shape. */
export interface Reglages {
  nom: string;
  ville: string;
  pays: string;
  fuseau: string;
  devise: string;
  formatDevise?: FormatDevise;
  /** What amounts are written in. */
  monnaie: Devise;
  /** Hour at which business days end. */
  finJournee: number;
  /** Those at which earlier ones did. */
  anciennesFins?: ParametresQuotidiens["avant"];
  historique: number;
  whatsapp: string;
  emailsRapport: string[];
  /** `identifiant` and `registre` are the names of the tax identifier and of the trade register. */
  fiscalite: Fiscalite & { identifiant: string; registre: string };
  modules: string[];
  secteur: string;
  menuPublic?: MenuPublic;
  fidelite: ProgrammeFidelite;
  conditionsEvenement: string;
  taxeSejour?: TaxeSejour;
  tresorerie: ReglagesTresorerie;
  documents: ReglagesDocuments;
  postes: StationPreparation[];
}

/** Lays the fields that have a value over the defaults. */
const surDefaut = <T extends object>(defaut: T, groupe: Partial<T> | null | undefined): T => ({
  ...defaut,
  ...(Object.fromEntries(Object.entries(groupe ?? {}).filter(([, valeur]) => valeur != null)) as Partial<T>),
});

const FISCALITE_DEFAUT = { tva: false, niu: "", rccm: "", mention: "" };

/** In percent. Every country was once proposed this one, which stands where VAT is billed without another. */
const ANCIEN_TAUX = 19.25;

function fiscaliteResolue(recue: Partial<Fiscalite> | null | undefined, pays: Pays): Reglages["fiscalite"] {
  const fiscalite = surDefaut({ ...FISCALITE_DEFAUT, taux: ANCIEN_TAUX }, recue);
  const choisi = fiscalite.tva || fiscalite.taux !== ANCIEN_TAUX;
  return {
    ...fiscalite,
    taux: choisi ? fiscalite.taux : pays.tva,
    identifiant: fiscalite.identifiant || pays.identifiant,
    registre: registrePays(pays).sigle,
  };
}

const fideliteDefaut = (monnaie: Devise): ProgrammeFidelite => ({
  actif: false,
  palier: 1000 * facteurDevise(monnaie),
  seuil: 100,
  valeur: 5000 * facteurDevise(monnaie),
});

/** `parametres` counts whole: the device record never completes the group of a document that has one. */
const parametresQuotidiens = (document?: ParametresEtablissement, etablissement?: Etablissement) =>
  document?.parametres ?? etablissement?.parametres ?? undefined;

const resoudre = memoriser((document?: ParametresEtablissement, etablissement?: Etablissement): Reglages => {
  const recu = etablissement as Partial<ParametresEtablissement> | undefined;
  const quotidiens = parametresQuotidiens(document, etablissement);
  const pays = paysParCode(quotidiens?.pays);
  const modules = document?.modules ?? recu?.modules;
  const source = document ?? recu;
  const monnaie = resoudreDevise(quotidiens?.devise ?? "XAF", quotidiens?.formatDevise);
  return {
    nom: document?.nom ?? recu?.nom ?? "Démonstration",
    ville: document?.ville ?? recu?.ville ?? "",
    pays: pays.code,
    fuseau: fuseauConnu(quotidiens?.fuseau),
    devise: quotidiens?.devise ?? "XAF",
    formatDevise: quotidiens?.formatDevise ?? undefined,
    monnaie,
    finJournee: quotidiens?.finJournee ?? FIN_JOURNEE_DEFAUT,
    anciennesFins: quotidiens?.avant,
    historique: quotidiens?.historique ?? HISTORIQUE_DEFAUT,
    whatsapp: quotidiens?.whatsapp ?? "",
    emailsRapport: quotidiens?.emailsRapport ?? [],
    fiscalite: fiscaliteResolue(document?.fiscalite ?? recu?.fiscalite, pays),
    modules: modulesValides(modules),
    secteur: secteurResolu(document?.secteur ?? recu?.secteur, modules),
    menuPublic: document?.menuPublic ?? undefined,
    fidelite: surDefaut(fideliteDefaut(monnaie), document?.fidelite ?? recu?.fidelite),
    conditionsEvenement: document?.conditionsEvenement ?? recu?.conditionsEvenement ?? "",
    taxeSejour: source?.taxeSejour ?? undefined,
    tresorerie: source?.tresorerie ?? {},
    documents: document?.documents ?? {},
    postes: document?.postes ?? [],
  };
});

const parametresCharges = () => donneesLocales.getState().parametres[0];

export const reglagesEtablissement = (document = parametresCharges()): Reglages =>
  resoudre(document, lirePoste()?.etablissement);

/** Hook: the settings, followed by the screen that calls it. */
export const useReglagesCourants = (): Reglages =>
  reglagesEtablissement(useStore(donneesLocales, (donnees) => donnees.parametres[0]));

export const deviseEtablissement = (): Devise => reglagesEtablissement().monnaie;

/** Round sums to propose, given in whole units: 500 F, or 500,00 Kz. */
export const sommesRondes = (...unites: number[]): number[] => {
  const facteur = facteurDevise(deviseEtablissement());
  return unites.map((somme) => somme * facteur);
};

/** The smallest note, or one unit: what proposed deposits are multiples of. */
export const plusPetitBillet = (): number => {
  const devise = deviseEtablissement();
  return (devise.billets.at(-1) ?? 1) * facteurDevise(devise);
};

export const fuseauEtablissement = (): string => reglagesEtablissement().fuseau;

/** Days of operations that this device holds; null: all of them. */
export function joursHistorique(): number | null {
  const { historique } = reglagesEtablissement();
  return lirePoste() && historique > 0 ? historique : null;
}

/** Short name of the tax identifier, such as NIU or NIF. */
export const libelleIdentifiantFiscal = (): string => reglagesEtablissement().fiscalite.identifiant;

/** In percent; 0 for who charges no VAT. */
export const tauxTva = ({ fiscalite }: Pick<Reglages, "fiscalite">): number =>
  fiscalite.tva ? fiscalite.taux : 0;
