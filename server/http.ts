/** The little that the servers need above node:http: JSON in and out, refusals, access from other origins. */

import type { IncomingMessage, ServerResponse } from "node:http";

export class Refuse extends Error {
  constructor(
    readonly statut: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

export interface Demande {
  requete: IncomingMessage;
  reponse: ServerResponse;
  methode: string;
  /** Decoded pieces of the path. */
  chemin: string[];
  parametres: URLSearchParams;
  corps: Record<string, unknown>;
}

export function autoriserOrigines({ headers }: IncomingMessage, reponse: ServerResponse) {
  reponse.setHeader("Access-Control-Allow-Origin", headers.origin ?? "*");
  reponse.setHeader("Vary", "Origin");
  reponse.setHeader("Access-Control-Allow-Credentials", "true");
  reponse.setHeader("Access-Control-Allow-Methods", "GET, POST, PUT, DELETE, OPTIONS");
  reponse.setHeader("Access-Control-Allow-Headers", headers["access-control-request-headers"] ?? "*");
  reponse.setHeader("Access-Control-Allow-Private-Network", "true");
  reponse.setHeader("Access-Control-Allow-Local-Network", "true");
  reponse.setHeader("Access-Control-Max-Age", "600");
}

/** Of a request whose sender is not known yet. */
const LONGUEUR_INCONNU = 1024 * 1024;

/**
 * The whole body is read before anything is parsed. `connu` lifts the length limit; a URL, path or
 * body that can't be read ends in the same refusal with status 400.
 */
export async function lireDemande(
  requete: IncomingMessage,
  reponse: ServerResponse,
  connu: boolean,
): Promise<Demande> {
  let texte = "";
  // Decoding in the stream keeps a character whole when its bytes are split between two pieces.
  for await (const morceau of requete.setEncoding("utf8")) {
    texte += morceau;
    if (!connu && texte.length > LONGUEUR_INCONNU) requete.socket.destroy();
  }
  let adresse: URL;
  let corps: Record<string, unknown>;
  let chemin: string[];
  try {
    // `requete.url` holds just the path and query, so a base is needed to parse it; its host is
    // not used afterwards.
    adresse = new URL(requete.url ?? "/", "http://serveur");
    // Split before decoding, so an encoded slash stays inside its piece: `/a/b%2Fc/` gives `a` and
    // `b/c`. A malformed escape throws and is refused below.
    chemin = adresse.pathname.split("/").filter(Boolean).map(decodeURIComponent);
    // The spread makes an object of any JSON value: `null` or `5` gives `{}`, so handlers can
    // destructure `corps` without a check.
    corps = { ...JSON.parse(texte || "{}") };
  } catch {
    throw new Refuse(400, "requete_invalide", "Requête illisible.");
  }
  return {
    requete,
    reponse,
    methode: requete.method ?? "GET",
    chemin,
    parametres: adresse.searchParams,
    corps,
  };
}

export function repondre(reponse: ServerResponse, corps: unknown, statut = 200) {
  // A second `writeHead` would throw, so an answer already begun or a closed connection is left as
  // it is.
  if (reponse.headersSent || reponse.destroyed) return;
  reponse.writeHead(statut, { "Content-Type": "application/json", "Cache-Control": "no-store" });
  reponse.end(JSON.stringify(corps));
}

export const adresseDemandee = ({ headers }: IncomingMessage) =>
  `${headers["x-forwarded-proto"] ?? "http"}://${headers["x-forwarded-host"] ?? headers.host}`;

export const porteur = ({ headers }: IncomingMessage) =>
  /^Bearer (.+)$/.exec(headers.authorization ?? "")?.[1] ?? "";
