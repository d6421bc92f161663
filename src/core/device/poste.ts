import type { ParametresEtablissement } from "@/core/data/documents/parametres";
import { version } from "../../../package.json";
import { ecrireCle, erreurStockage, garderCle, lireCle, lireJson } from "./stockage";

/** The establishment as the server last sent it; it stands in for the settings document while none is loaded. */
export interface Etablissement
  extends Pick<
    ParametresEtablissement,
    | "ville"
    | "secteur"
    | "modules"
    | "parametres"
    | "fiscalite"
    | "fidelite"
    | "conditionsEvenement"
    | "taxeSejour"
    | "tresorerie"
  > {
  id: string;
  nom: string;
  /** Addresses at which the establishment's local server may answer. */
  relais?: { adresses?: string[] };
}

/** What the server gives a device when it is paired, and the server's address at that moment. */
export interface ConfigurationPoste {
  api: string;
  poste: { id: string; nom: string };
  secret: string;
  etablissement: Etablissement;
  bases: { catalogue: string; operations: string };
  couchdb: string;
  /** Member who linked the device through an access link. */
  membre?: string;
}

export type Plateforme = "android" | "windows" | "web";

declare global {
  /** Put in the page by a native host before the application loads; the bridges of `devices/hosts` add what they call. */
  interface HoteMavek {
    plateforme: "android" | "windows";
  }
  var hoteMavek: HoteMavek | undefined;
}

export const VERSION_APPLICATION = version;

/** Build setting `VITE_ADRESSE_API`; without it the application talks to the server that served its page. */
export const ADRESSE_API = (import.meta.env?.VITE_ADRESSE_API || globalThis.location?.origin || "").replace(
  /\/+$/,
  "",
);
export const adresseApi = (): string => ADRESSE_API;

const CLE_POSTE = "mavek_poste";
const CLE_MODE = "mavek_mode";
const CLE_SECTEUR_DEMO = "mavek_demo_secteur";

function lirePosteEnregistre(): ConfigurationPoste | null {
  const lu = lireJson(lireCle(CLE_POSTE)) as ConfigurationPoste | null | undefined;
  return lu?.poste && lu.etablissement ? lu : null;
}

/** Read once, then served from memory. */
let poste: ConfigurationPoste | null | undefined;

export function lirePoste(): ConfigurationPoste | null {
  if (poste === undefined) poste = lirePosteEnregistre();
  return poste;
}

/**
 * Whether the key-value storage has just told that another window paired the device anew, or unpaired it: the
 * databases open in this one are no longer its own.
 */
export const posteChangeAilleurs = ({ key }: StorageEvent): boolean =>
  (key === CLE_POSTE || key === null) && lirePoste()?.secret !== lirePosteEnregistre()?.secret;

/** Names the pairing under way, until the device has stored what it gives. */
export const CLE_ESSAI_APPAIRAGE = "mavek_essai_appairage";

/** Fails when the device can't store it: a pairing that a reload would lose must not look done. */
export async function enregistrerPoste(configuration: ConfigurationPoste): Promise<void> {
  const texte = JSON.stringify(configuration);
  try {
    localStorage.setItem(CLE_POSTE, texte);
  } catch (cause) {
    throw erreurStockage(cause, (cause as Error).name === "QuotaExceededError");
  }
  poste = configuration;
  ecrireCle(CLE_ESSAI_APPAIRAGE, null);
  await garderCle(CLE_POSTE, texte);
}

export function oublierPoste(): void {
  void garderCle(CLE_POSTE, null);
  poste = null;
}

/** Only a pairing brings a device to another establishment: an answer about another one, or about none, changes nothing. */
export function majEtablissementPoste(etablissement: Etablissement | undefined): void {
  const actuel = lirePoste();
  if (!actuel || etablissement?.id !== actuel.etablissement.id) return;
  if (JSON.stringify(actuel.etablissement) === JSON.stringify(etablissement)) return;
  // A full storage must not cost the token that it came with: the next one brings it again.
  poste = { ...actuel, etablissement };
  void garderCle(CLE_POSTE, JSON.stringify(poste));
}

export function identiteEtablissement(): { id: string } | null {
  const actuel = lirePoste();
  return actuel && { id: actuel.etablissement.id };
}

/** A paired device: its changes of the catalogue, the settings and the staff go to the server, not to the local database. */
export const estRelieServeur = (): boolean => lirePoste() !== null;

export const estModeDemo = (): boolean => lireCle(CLE_MODE) === "demo";

export function definirModeDemo(actif: boolean, secteur?: string): void {
  void garderCle(CLE_MODE, actif ? "demo" : null);
  if (secteur) void garderCle(CLE_SECTEUR_DEMO, secteur);
}

export const secteurDemo = (): string => lireCle(CLE_SECTEUR_DEMO) || "restauration";

export const plateformeCourante = (): Plateforme => globalThis.hoteMavek?.plateforme ?? "web";

export const estNatif = (): boolean => plateformeCourante() !== "web";
