/** One listening server whose network can be made as bad as the places where it works. */

import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo, Socket } from "node:net";
import { autoriserOrigines, type Demande, lireDemande, porteur, Refuse, repondre } from "./http";

export interface Pannes {
  /** Nobody gets through. */
  coupe: boolean;
  /** Waiting time of each exchange of data, in ms. */
  lenteur: number;
  /** Share of these exchanges, from 0 to 1, whose connection drops: one half before they are served, one half after. */
  tauxCoupure: number;
  /** Addresses that are served, but whose answers never arrive. */
  sansReponse?: RegExp;
}

/** Each kind of client finds the reason where it looks for it. */
function refuser({ url }: IncomingMessage, reponse: ServerResponse, erreur: unknown) {
  if (!(erreur instanceof Refuse)) console.error(erreur);
  const { statut, code, message } =
    erreur instanceof Refuse ? erreur : new Refuse(500, "erreur", "Le serveur a rencontré une erreur.");
  const contenu = url?.startsWith("/couchdb") ? { error: code, reason: message } : { erreur: code, message };
  repondre(reponse, contenu, statut);
}

export async function ecouter(
  port: number,
  hote: string,
  traiter: (demande: Demande) => unknown,
  /** Whether a token is one of ours: only then does the sender fill as much memory as they like. */
  connait: (jeton: string) => boolean = () => true,
) {
  const etat: Pannes = { coupe: false, lenteur: 0, tauxCoupure: 0 };
  const connexions = new Set<Socket>();
  const fermerConnexions = () => {
    for (const connexion of connexions) connexion.destroy();
  };

  /** Drops some connections: at once, which it tells, or in place of the answer. */
  function couperParfois({ socket, url = "" }: IncomingMessage, reponse: ServerResponse): boolean {
    const muette = !!etat.sansReponse?.test(url);
    if (!muette && Math.random() >= etat.tauxCoupure) return false;
    const aussitot = !muette && Math.random() < 0.5;
    if (aussitot) socket.destroy();
    reponse.end = () => {
      socket.destroy();
      return reponse;
    };
    return aussitot;
  }

  async function servir(requete: IncomingMessage, reponse: ServerResponse) {
    autoriserOrigines(requete, reponse);
    if (requete.method === "OPTIONS") return reponse.writeHead(204).end();
    // The application's own files are on the device.
    const echange = /^\/(v1|couchdb)\//.test(requete.url ?? "");
    if (echange && couperParfois(requete, reponse)) return;
    try {
      const demande = await lireDemande(requete, reponse, connait(porteur(requete)));
      if (echange && etat.lenteur) await new Promise((suite) => setTimeout(suite, etat.lenteur));
      await traiter(demande);
    } catch (erreur) {
      if (!requete.destroyed || requete.complete) refuser(requete, reponse, erreur);
    }
  }

  const serveur = createServer((requete, reponse) => void servir(requete, reponse));
  serveur.keepAliveTimeout = 30_000;
  serveur.on("connection", (connexion) => {
    if (etat.coupe) return void connexion.destroy();
    connexions.add(connexion);
    connexion.on("close", () => connexions.delete(connexion));
  });
  await new Promise<void>((pret, echec) => {
    serveur.once("error", echec);
    serveur.listen(port, hote, pret);
  });

  return {
    port: (serveur.address() as AddressInfo).port,
    /** Changes the state of the network; a cut also drops what is under way. */
    definirPannes(changement: Partial<Pannes>) {
      Object.assign(etat, changement);
      if (etat.coupe) fermerConnexions();
    },
    async arreter() {
      const ferme = new Promise((suite) => serveur.close(suite));
      fermerConnexions();
      await ferme;
    },
  };
}
