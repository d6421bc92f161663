import { vi } from "vitest";
import type { ConfigurationPoste } from "./poste";

export const POSTE_ESSAI: ConfigurationPoste = {
  api: "https://serveur.test",
  poste: { id: "poste:ab12", nom: "Caisse 1" },
  secret: "secret-du-poste",
  etablissement: { id: "etab-1", nom: "Bar Central" },
  bases: { catalogue: "cat-1", operations: "ops-1" },
  couchdb: "https://serveur.test/couchdb",
};

/** A page that has just loaded: fresh modules over the given key-value storage. */
export function nouvellePage(cles: Record<string, string> = { mavek_poste: JSON.stringify(POSTE_ESSAI) }) {
  vi.resetModules();
  const stockage = new Map(Object.entries(cles));
  vi.stubGlobal("localStorage", {
    getItem: (cle: string) => stockage.get(cle) ?? null,
    setItem: (cle: string, valeur: string) => void stockage.set(cle, valeur),
    removeItem: (cle: string) => void stockage.delete(cle),
  });
  return stockage;
}

export interface RequeteRecue {
  adresse: string;
  methode: string;
  entetes: Record<string, string>;
  corps: unknown;
  options: RequestInit;
}

type Repondre = (requete: RequeteRecue) => unknown;

/** Network of the page: answers are bodies to send as JSON, or whole `Response` objects; a thrown error is a cut network. */
export function reseau(repondre: Repondre): RequeteRecue[] {
  const recues: RequeteRecue[] = [];
  vi.stubGlobal("fetch", async (adresse: string, options: RequestInit = {}) => {
    const requete = {
      adresse,
      methode: options.method ?? "GET",
      entetes: (options.headers ?? {}) as Record<string, string>,
      corps: typeof options.body === "string" ? JSON.parse(options.body) : undefined,
      options,
    };
    recues.push(requete);
    const reponse = await repondre(requete);
    return reponse instanceof Response ? reponse : Response.json(reponse);
  });
  return recues;
}
