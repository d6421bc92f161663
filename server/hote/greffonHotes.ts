/** For the development server: the application as in its Windows or Android host, with `?hote=windows` or `?hote=android`. */

import type { Plugin } from "vite";
import type { Imprimante } from "../imprimante/imprimante";
import type { Serveur } from "../serveur";
import { demarrerHote } from "./hote";

const CLE = "mavek_essai_hote";

/** What the hosts print shows on the paper page of `imprimante`; `?hote=web` comes back to the browser. */
export async function greffonHotes(
  serveur: Serveur,
  imprimante: Imprimante,
  portReseau?: number,
): Promise<Plugin> {
  const { plateforme: centrale } = serveur;
  serveur.publier("serveurLocal", "mavek-serveur-local.zip");
  const windows = await demarrerHote({ centrale, portServeurLocal: 7000 });
  const android = await demarrerHote({ centrale, plateforme: "android" });
  windows.lenteur = 60;
  windows.brancher("windows", "TICKETS-80", "Imprimante de tickets", imprimante);
  windows.brancher("windows", "BUREAU", "Imprimante du bureau");
  windows.brancher("serie", "COM3", "Port COM3", imprimante);
  android.brancher("bluetooth-classique", "00:11:22:33:44:55", "InnerPrinter", imprimante);
  android.brancher("usb", "1155:22339", "Imprimante USB", imprimante);
  if (portReseau)
    for (const hote of [windows, android])
      hote.reseau.push({ adresse: `127.0.0.1:${portReseau}`, nom: "Imprimante de la cuisine" });

  const choix = `
const hote = new URLSearchParams(location.search).get("hote") ?? sessionStorage.getItem("${CLE}");
if (hote) sessionStorage.setItem("${CLE}", hote);
if (hote === "windows") {${windows.script}}
if (hote === "android") {${android.script}}`;
  return {
    name: "hotes-essai",
    apply: "serve",
    transformIndexHtml: () => [{ tag: "script", children: `{${choix}}`, injectTo: "head-prepend" }],
  };
}
