/** Stand-in for the central server, for development and tests. */

import { createHash } from "node:crypto";
import { existsSync, readFileSync, statSync } from "node:fs";
import { extname, join, normalize } from "node:path";
import { version } from "../package.json";
import { servirApi } from "./api";
import type { DocumentCouch } from "./baseDocuments";
import { ecouter } from "./ecoute";
import { creerExemple } from "./exemple";
import { type Demande, porteur, Refuse, repondre } from "./http";
import { Plateforme } from "./plateforme";
import { servirBase } from "./protocole";
import { demarrerServeurLocal, type OptionsServeurLocal } from "./serveurLocal";

export interface OptionsServeur {
  /** 0 takes a free one. */
  port?: number;
  hote?: string;
  /** Folder that keeps the data; in memory only without it. */
  dossier?: string;
  /** Folder of the built application, served beside the API. */
  statique?: string;
}

/** What the application, or the host around it, downloads to install. */
export type GenrePaquet = "android" | "windows" | "serveurLocal";

interface Publication {
  version: unknown;
  empreintes: Partial<Record<GenrePaquet, string>>;
  [champ: string]: unknown;
}

/** Databases of this kind tell at their root which server they stand on. */
const UUID = "85fb71bf700c17267fef77535820e371";

const GENRES: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json",
  ".svg": "image/svg+xml",
  ".webp": "image/webp",
  ".jpg": "image/jpeg",
  ".png": "image/png",
  ".woff2": "font/woff2",
};

function envoyerFichier(reponse: Demande["reponse"], fichier: string) {
  reponse.writeHead(200, {
    "Content-Type": GENRES[extname(fichier)] ?? "application/octet-stream",
    "Cache-Control": fichier.includes("/assets/") ? "public, max-age=31536000, immutable" : "no-cache",
  });
  reponse.end(readFileSync(fichier));
}

function servirFichier(dossier: string, { chemin, reponse }: Demande) {
  // The staff's access address (/bar-central/) opens the same page, whose files stay at the root.
  const essais = [chemin, chemin.slice(1)].map((c) => join(dossier, normalize(`/${c.join("/")}`)));
  const trouve = essais.find((f) => existsSync(f) && statSync(f).isFile());
  if (!trouve && extname(chemin.at(-1) ?? "")) throw new Refuse(404, "introuvable", "Fichier introuvable.");
  const fichier = trouve ?? join(dossier, "index.html");
  envoyerFichier(reponse, fichier);
}

export async function demarrerServeur(options: OptionsServeur = {}) {
  const plateforme = new Plateforme(options.dossier);
  if (!plateforme.etat.etablissements.length) creerExemple(plateforme);
  const publication: Publication = { version, empreintes: {} };
  const paquets = new Map<string, Uint8Array>();
  let refuser: ((document: DocumentCouch) => string | undefined) | undefined;

  function traiter(demande: Demande) {
    const { chemin, requete, reponse } = demande;
    const [premier, second, ...suite] = chemin;
    if (premier === "v1") {
      const acte = requete.headers["idempotency-key"] as string | undefined;
      const jeton = porteur(requete);
      // Without a token, it is the code, the secret or the PIN of the request that tells who asks.
      const auteur = jeton ? plateforme.posteDuJeton(jeton).id : JSON.stringify(demande.corps);
      const faire = () => servirApi(plateforme, demande, chemin.slice(1));
      return repondre(reponse, plateforme.faireUneFois(acte, `${chemin.join("/")} ${auteur}`, faire) ?? {});
    }
    if (premier === "couchdb") {
      if (!second) return repondre(reponse, { couchdb: "Welcome", version: "3.0.0", uuid: UUID });
      const poste = plateforme.posteDuJeton(porteur(requete));
      const base = plateforme.base(second);
      if (!base || !second.startsWith(`${poste.etablissementId}_`))
        throw new Refuse(403, "forbidden", "Cette base n'est pas celle de l'établissement du poste.");
      base.valider = refuser;
      return servirBase(base, demande, suite);
    }
    if (premier === "telechargements" && second === "version.json") return repondre(reponse, publication);
    const paquet = premier === "telechargements" && paquets.get(second ?? "");
    if (paquet) return reponse.writeHead(200, { "Content-Length": paquet.length }).end(paquet);
    if (premier === "menu.html") return envoyerFichier(reponse, join(import.meta.dirname, premier));
    if (!options.statique) throw new Refuse(404, "introuvable", "Adresse inconnue du serveur.");
    servirFichier(options.statique, demande);
  }

  const { port, arreter, definirPannes } = await ecouter(
    options.port ?? 0,
    options.hote ?? "127.0.0.1",
    traiter,
    (jeton) => plateforme.lireJeton(jeton) !== undefined,
  );
  const locaux: Awaited<ReturnType<typeof demarrerServeurLocal>>[] = [];

  return {
    adresse: `http://127.0.0.1:${port}`,
    plateforme,
    /** Manifest of application updates; its fields can be changed. */
    publication,
    /** Puts a package beside the manifest, and its name and digest into it. */
    publier(genre: GenrePaquet, fichier: string, contenu = new Uint8Array(3 * 1024 * 1024)) {
      paquets.set(fichier, contenu);
      publication[genre] = fichier;
      publication.empreintes[genre] = createHash("sha256").update(contenu).digest("hex");
    },
    definirPannes,
    /** The server's clock runs ahead of the true time by this many ms (behind when negative). */
    definirDecalage(ms: number) {
      plateforme.decalage = ms;
    },
    /** Gives the reason for which a pushed document is refused, or nothing. */
    refuserDocuments(raison?: (document: DocumentCouch) => string | undefined) {
      refuser = raison;
    },
    revoquerPoste(id: string) {
      for (const poste of plateforme.etat.postes) if (poste.id === id) poste.revoque = true;
      plateforme.garder();
    },
    async demarrerServeurLocal(etablissementId: string, reste: Partial<OptionsServeurLocal> = {}) {
      const local = await demarrerServeurLocal(plateforme, {
        code: plateforme.creerCode(etablissementId),
        ...reste,
      });
      locaux.push(local);
      return local;
    },
    async arreter() {
      await Promise.all([arreter(), ...locaux.map((local) => local.arreter())]);
    },
  };
}

export type Serveur = Awaited<ReturnType<typeof demarrerServeur>>;
