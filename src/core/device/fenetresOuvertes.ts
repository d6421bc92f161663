/**
 * The windows of this browser that show the application. What is typed in one is its own as long as it stands; after a
 * cut, whichever opens next finds it again.
 */

import { enHex } from "./codePin";

export const CETTE_FENETRE = enHex(crypto.getRandomValues(new Uint8Array(8)));

interface Annonce {
  dit: "bonjour" | "present" | "adieu";
  fenetre: string;
}

const autres = new Set<string>();

export const estOuverteAilleurs = (fenetre: string): boolean => autres.has(fenetre);

/** To be called once, before anybody signs in. */
export function annoncerFenetre(): void {
  const canal = new BroadcastChannel("mavek_fenetres");
  const dire = (dit: Annonce["dit"]) => canal.postMessage({ dit, fenetre: CETTE_FENETRE } satisfies Annonce);
  canal.onmessage = ({ data }: MessageEvent<Annonce>) => {
    if (data.dit === "adieu") autres.delete(data.fenetre);
    else autres.add(data.fenetre);
    if (data.dit === "bonjour") dire("present");
  };
  dire("bonjour");
  window.addEventListener("pagehide", () => dire("adieu"));
  window.addEventListener("pageshow", ({ persisted }) => persisted && dire("bonjour"));
}
