import { traduire } from "@/core/i18n/traduire";
import { avecDelai } from "./avecDelai";
import { enHex } from "./codePin";
import { empreinte } from "./empreinte";
import { enMoinsDe } from "./enMoinsDe";
import { ecartHorloges, majDecalage, SAUT_HORLOGE } from "./horloge";
import {
  type ConfigurationPoste,
  type Etablissement,
  lirePoste,
  majEtablissementPoste,
  plateformeCourante,
  VERSION_APPLICATION,
} from "./poste";
import { garderCle, lireCle, lireJson } from "./stockage";

export class ErreurApi extends Error {
  override name = "ErreurApi";

  /** `status` is 0 when no server was asked or none answered. */
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(traduire(message));
  }

  /** No answer came, or one of something on the way that gave up waiting: the server may have done what it was asked. */
  get peutEtreFait(): boolean {
    return this.status === 0 || (this.status >= 500 && this.code === SANS_CODE);
  }
}

/** Whether whatever was thrown leaves open if the server did what it was asked. */
export const peutEtreFait = (erreur: unknown): boolean => erreur instanceof ErreurApi && erreur.peutEtreFait;

/** The server says why it refuses. */
const SANS_CODE = "erreur";

export const erreurHorsLigne = () =>
  new ErreurApi(0, "hors_ligne", "Serveur injoignable. Vérifiez la connexion Internet du poste.");
/** Whether the server was reached and can't serve anybody now, which no connection of the device would change. */
export const serveurOccupe = (status = 0): boolean => status === 429 || status >= 500;
export const erreurServeurOccupe = (status: number) =>
  new ErreurApi(
    status,
    SANS_CODE,
    "Le serveur est momentanément indisponible. Réessayez dans quelques minutes.",
  );
export const erreurSessionRequise = () =>
  new ErreurApi(401, "session_requise", "Confirmez votre code pour gérer l'établissement en ligne.");

interface Refus {
  erreur?: string;
  message?: string;
}

export const nouvelActe = (): string => enHex(crypto.getRandomValues(new Uint8Array(16)));

/** Names an act by itself, for a request whose body changes from one try to the next. */
export const enteteActe = (acte: string) => ({ "Idempotency-Key": acte });

const CLE_SEL = "mavek_sel_actes";
const nouveauSel = nouvelActe();

/**
 * Mixed into the names of acts, and never sent: they would else give away the codes that a request holds. The disk has it
 * before the first request leaves, so that a power cut gives none another name.
 */
async function selActes(): Promise<string> {
  const connu = lireCle(CLE_SEL);
  if (!connu) await garderCle(CLE_SEL, nouveauSel);
  return connu ?? nouveauSel;
}

/**
 * One request. The server does the act that it names once, and answers alike however often it is asked: browsers repeat a
 * request by themselves when its connection breaks. `cle` is for whoever may have to ask again: the same request under the
 * same key is the same act.
 */
export async function appelServeur<Reponse = Record<string, unknown>>(
  adresse: string,
  {
    methode = "POST",
    corps,
    entetes = {},
    cle,
  }: { methode?: string; corps?: unknown; entetes?: Record<string, string>; cle?: string } = {},
): Promise<Reponse> {
  const requete: RequestInit = { method: methode, headers: entetes };
  if (methode !== "GET") {
    const body = JSON.stringify(corps);
    const sel = cle && (await selActes());
    const acte = cle ? `${cle}-${empreinte(sel + adresse + body + sel)}` : nouvelActe();
    requete.headers = { "Content-Type": "application/json", ...enteteActe(acte), ...entetes };
    requete.body = body;
  }
  let reponse: Response;
  let texte: string;
  try {
    reponse = await avecDelai(requete, (options) => fetch(adresse, options));
    texte = await reponse.text();
  } catch {
    throw erreurHorsLigne();
  }
  const contenu = lireJson(texte);
  if (!reponse.ok) {
    const { erreur, message } = (contenu ?? {}) as Refus;
    if (!message && !erreur && serveurOccupe(reponse.status)) throw erreurServeurOccupe(reponse.status);
    throw new ErreurApi(reponse.status, erreur || SANS_CODE, message || `Erreur ${reponse.status}`);
  }
  // The sign-in page of a public network answers every request with a success of its own.
  if (contenu === undefined && texte.trim()) throw erreurHorsLigne();
  return (contenu ?? {}) as Reponse;
}

const PATIENCE = 15_000;

/** An answer that somebody waits for before they can work: a server that stays silent is one that can't be reached. */
export const sansTarder = <Reponse>(demande: Promise<Reponse>): Promise<Reponse> =>
  enMoinsDe(PATIENCE, demande, erreurHorsLigne);

/** Codes with which the server takes a pairing back. */
const CODES_POSTE_REVOQUE: readonly string[] = ["poste_revoque", "poste_inconnu", "organisation_resiliee"];

/** A device that the server merely doesn't know keeps its data: pairing it again finds them. */
export const revocationEfface = (code: string): boolean => code !== "poste_inconnu";

type SurRevocation = (message: string, code: string) => void;
let surRevocation: SurRevocation | undefined;

/** One handler at a time; the message comes translated. */
export function surPosteRevoque(prevenir: SurRevocation): void {
  surRevocation = prevenir;
}

/** A token is renewed this long before it expires. */
export const MARGE_JETON = 5 * 60_000;

/**
 * Expiry of a token on the device's clock: its lifetime is measured on the clock of whoever issued it,
 * so that a device whose clock is wrong keeps it just as long.
 */
export function expirationLocale(expire: string, heure: string | undefined, recuLe: number): number {
  const fin = Date.parse(expire);
  const duree = fin - Date.parse(heure ?? "");
  return Number.isNaN(duree) ? fin : recuLe + duree;
}

interface ReponseJeton {
  jeton: string;
  expire: string;
  heure?: string;
  etablissement: Etablissement;
}

let cache: { jeton: string; expiration: number } | undefined;
let demandeEnCours: Promise<string> | undefined;

function posteAssocie(): ConfigurationPoste {
  const poste = lirePoste();
  if (!poste) throw new ErreurApi(0, "non_appaire", "Ce poste n’est associé à aucun établissement.");
  return poste;
}

export async function obtenirJetonPoste(): Promise<string> {
  posteAssocie();
  if (cache && cache.expiration - Date.now() > MARGE_JETON) return cache.jeton;
  demandeEnCours ??= demanderJeton().finally(() => {
    demandeEnCours = undefined;
  });
  return demandeEnCours;
}

/** For a server that refuses the token although it should still be good. */
export function oublierJetonPoste(): void {
  cache = undefined;
}

async function demanderJeton(): Promise<string> {
  const poste = posteAssocie();
  const t0 = Date.now();
  const ecartAvant = ecartHorloges();
  try {
    const { jeton, expire, heure, etablissement } = await appelServeur<ReponseJeton>(
      `${poste.api}/v1/postes/jeton`,
      {
        corps: {
          posteId: poste.poste.id,
          secret: poste.secret,
          version: VERSION_APPLICATION,
          plateforme: plateformeCourante(),
        },
      },
    );
    // A success that says nothing comes from something on the way to the server.
    if (!jeton) throw erreurHorsLigne();
    const t1 = Date.now();
    // Set while the server was answering, the clock can't be compared with the server's.
    if (Math.abs(ecartHorloges() - ecartAvant) > SAUT_HORLOGE) return await demanderJeton();
    majDecalage(heure, t0, t1);
    cache = { jeton, expiration: expirationLocale(expire, heure, t1) };
    majEtablissementPoste(etablissement);
    return jeton;
  } catch (erreur) {
    if (erreur instanceof ErreurApi && CODES_POSTE_REVOQUE.includes(erreur.code)) {
      surRevocation?.(erreur.message, erreur.code);
    }
    throw erreur;
  }
}

interface Demande {
  corps?: unknown;
  entetes?: Record<string, string>;
  cle?: string;
}

/** A request in the device's name, to the server it was paired with. */
export async function appelPoste<Reponse = Record<string, unknown>>(
  methode: string,
  chemin: string,
  { corps = {}, entetes = {}, cle }: Demande = {},
): Promise<Reponse> {
  const complets = { Authorization: `Bearer ${await obtenirJetonPoste()}`, ...entetes };
  return appelServeur<Reponse>(`${posteAssocie().api}${chemin}`, { methode, corps, entetes: complets, cle });
}
