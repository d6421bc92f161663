/** What the commands of a stand-in host have in common. */

import { createHash } from "node:crypto";

export interface EchecHote {
  code?: string;
  detail?: string;
}

/** The host's answer to a command that it can't carry out: a text, or a record with a code. */
export class EchecCommande extends Error {
  constructor(readonly echec: EchecHote | string) {
    super(typeof echec === "string" ? echec : echec.code);
  }
}

export type Valeurs = Record<string, unknown>;
export type Annoncer = (evenement: string, charge: unknown) => void;
export type Commandes = Record<string, (valeurs: Valeurs, annoncer: Annoncer) => unknown>;

export interface Telechargement {
  base: string;
  fichier: string;
  empreinte: unknown;
  /** Bytes received, and to receive. */
  suivre?: (recu: number, total: number) => void;
}

/** A package is taken only with its published digest. */
export async function telecharger(
  { base, fichier, empreinte, suivre }: Telechargement,
  pause: () => Promise<unknown>,
): Promise<void> {
  if (!empreinte) throw new EchecCommande({ code: "paquet-invalide" });
  const reponse = await fetch(`${base}/telechargements/${encodeURIComponent(fichier)}`).catch(() => null);
  if (!reponse) throw new EchecCommande({ code: "hors-ligne" });
  if (!reponse.ok || !reponse.body)
    throw new EchecCommande({ code: "telechargement", detail: String(reponse.status) });
  const total = Number(reponse.headers.get("content-length"));
  const calcul = createHash("sha256");
  let recu = 0;
  for await (const morceau of reponse.body) {
    calcul.update(morceau);
    recu += morceau.length;
    suivre?.(recu, total);
    await pause();
  }
  if (calcul.digest("hex") !== empreinte) throw new EchecCommande({ code: "paquet-invalide" });
}
