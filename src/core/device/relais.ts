import { traduire } from "@/core/i18n/traduire";
import { appelSousSession } from "./apiGestion";
import { expirationLocale, MARGE_JETON, obtenirJetonPoste, oublierJetonPoste } from "./appelServeur";
import { avecDelai } from "./avecDelai";
import { enHex } from "./codePin";
import { lirePoste } from "./poste";
import { ecrireCle, lireCle } from "./stockage";

export interface SanteRelais {
  appaire: boolean;
  revoque?: boolean;
  etablissement?: { id: string; nom: string };
  plateforme?: {
    liaison: "connecte" | "hors-ligne" | "demarrage" | "erreur" | "arrete" | "non-appaire";
    derniereActivite?: string;
  };
  postes?: { reconnus: number; connectesRecemment: number };
  adresses?: string[];
  version?: string;
}

/** The local server that this very device hosts. */
export const ADRESSE_SERVEUR_LOCAL = "http://127.0.0.1:7000";
const DELAI_SONDE = 2_500;
const CLE_SERVEUR_LOCAL = "mavek_serveur_local";

export const serveurLocalHeberge = (): boolean => lireCle(CLE_SERVEUR_LOCAL) === "1";

export const definirServeurLocalHeberge = (heberge: boolean): void =>
  ecrireCle(CLE_SERVEUR_LOCAL, heberge ? "1" : null);

export function adressesRelais(): string[] {
  const adresses = lirePoste()?.etablissement.relais?.adresses ?? [];
  if (!serveurLocalHeberge()) return adresses;
  return [ADRESSE_SERVEUR_LOCAL, ...adresses.filter((adresse) => adresse !== ADRESSE_SERVEUR_LOCAL)];
}

const HOTES_DE_CET_APPAREIL = ["127.0.0.1", "localhost"];

/**
 * Web views let a page reach a device of the local network only when the request says so, and refuse the request when
 * it says so of the device itself.
 */
export async function requeteReseauLocal(
  cible: string | URL | Request,
  options?: RequestInit,
): Promise<Response> {
  const { hostname } = new URL(cible instanceof Request ? cible.url : cible);
  const reseauLocal = { ...options, targetAddressSpace: "local" };
  return fetch(cible, HOTES_DE_CET_APPAREIL.includes(hostname) ? options : reseauLocal);
}

interface RelaisTrouve {
  adresse: string;
  sante: SanteRelais;
}

/** What answers there for this establishment; nothing when it is absent, too slow or no local server. */
async function sonder(adresse: string, etablissementId: string): Promise<RelaisTrouve | undefined> {
  try {
    const reponse = await requeteReseauLocal(`${adresse}/v1/sante`, {
      cache: "no-store",
      signal: AbortSignal.timeout(DELAI_SONDE),
    });
    const sante = (await reponse.json()) as SanteRelais;
    const sert = sante.appaire && !sante.revoque && sante.etablissement?.id === etablissementId;
    return reponse.ok && sert ? { adresse, sante } : undefined;
  } catch {
    return undefined;
  }
}

/** Until when a local server that refused this device is left alone, on the page's steady clock. */
const ecartes = new Map<string, number>();
const ECART = 10 * 60_000;

/** It may not know the device yet, or be somebody else: the central server must not wait for it. */
export function ecarterRelais(adresse: string): void {
  ecartes.set(adresse, performance.now() + ECART);
  // The device may also have been revoked, which the central server alone can say.
  oublierJetonPoste();
  obtenirJetonPoste().catch(() => {});
}

/**
 * The first local server that answers for this establishment. A PC has an address on each of its networks: all are asked
 * at once, since nothing is sent meanwhile.
 */
export async function trouverRelais(): Promise<RelaisTrouve | null> {
  const etablissementId = lirePoste()?.etablissement.id;
  if (!etablissementId) return null;
  const sondes = adressesRelais()
    .filter((adresse) => (ecartes.get(adresse) ?? 0) < performance.now())
    .map((adresse) => sonder(adresse, etablissementId));
  for (const sonde of sondes) {
    const trouve = await sonde;
    if (trouve) return trouve;
  }
  return null;
}

const jetons = new Map<string, { jeton: string; expiration: number }>();
const demandesEnCours = new Map<string, Promise<string>>();

/** Replication sends many requests at once: those that need a token of one relay share one request for it. */
export async function obtenirJetonRelais(adresse: string): Promise<string> {
  const connu = jetons.get(adresse);
  if (connu && connu.expiration - Date.now() > MARGE_JETON) return connu.jeton;
  const enCours = demandesEnCours.get(adresse);
  if (enCours) return enCours;
  const demande = demanderJeton(adresse).finally(() => demandesEnCours.delete(adresse));
  demandesEnCours.set(adresse, demande);
  return demande;
}

/** For a local server that restarted and no longer knows its tokens. */
export function oublierJetonRelais(adresse: string): void {
  jetons.delete(adresse);
}

async function demanderJeton(adresse: string): Promise<string> {
  const poste = lirePoste();
  if (!poste) throw new Error(traduire("Poste non associé."));
  const demander = (chemin: string, options: RequestInit) =>
    avecDelai(options, (bornee) => requeteReseauLocal(`${adresse}/v1/relais/${chemin}`, bornee));
  const defiRecu = await demander("defi", { cache: "no-store" });
  const { defi } = (await defiRecu.json()) as { defi: string };
  const posteId = poste.poste.id;
  const reponse = await demander("jeton", {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify({ posteId, defi, preuve: await preuveRelais(poste.secret, defi, posteId) }),
  });
  const { jeton, expire, heure, message } = (await reponse.json().catch(() => ({}))) as {
    jeton?: string;
    expire?: string;
    heure?: string;
    message?: string;
  };
  if (reponse.status === 401 || reponse.status === 403) ecarterRelais(adresse);
  if (!reponse.ok || !jeton)
    throw new Error(
      message ? traduire(message) : traduire("Relais : erreur {code}", { code: reponse.status }),
    );
  jetons.set(adresse, { jeton, expiration: expirationLocale(expire ?? "", heure, Date.now()) });
  return jeton;
}

/** Proves to a local server that the device knows its secret, without sending it. */
export async function preuveRelais(secret: string, defi: string, posteId: string): Promise<string> {
  const octets = (texte: string) => new TextEncoder().encode(texte);
  const empreinte = enHex(new Uint8Array(await crypto.subtle.digest("SHA-256", octets(secret))));
  const algorithme = { name: "HMAC", hash: "SHA-256" };
  const cle = await crypto.subtle.importKey("raw", octets(empreinte), algorithme, false, ["sign"]);
  return enHex(new Uint8Array(await crypto.subtle.sign("HMAC", cle, octets(`${defi}:${posteId}`))));
}

/** Asks the central server for the code that pairs a new local server. */
export const creerCodeAppairageRelais = (): Promise<{ code: string }> =>
  appelSousSession("/v1/poste/relais/appairage", {});
