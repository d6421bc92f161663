/** For the development server: a printer that shows its paper at /imprimante. */

import type { Plugin } from "vite";
import type { Imprimante } from "./imprimante";
import { pagePapiers } from "./papier";

/** Stands in for a USB printer, in the browsers that asked for it on the paper page. */
const IMPRIMANTE_USB = `
if (localStorage.getItem("mavek_essai_imprimante")) {
  const appareil = {
    vendorId: 0, productId: 0, serialNumber: "essai", productName: "Paper page", opened: true,
    configuration: { interfaces: [{ interfaceNumber: 0, claimed: true, alternate: { endpoints: [{ direction: "out", endpointNumber: 1 }] } }] },
    transferOut: async (_, body) => ({ status: (await fetch("/imprimante", { method: "POST", body })).ok ? "ok" : "stall" }),
    clearHalt: async () => {}, close: async () => {},
  };
  const usb = { getDevices: async () => [appareil], requestDevice: async () => appareil, addEventListener() {} };
  Object.defineProperty(navigator, "usb", { value: usb, configurable: true });
}
`;

export function greffonImprimante(imprimante: Imprimante): Plugin {
  return {
    name: "imprimante-essai",
    apply: "serve",
    // Put at the start of the head so that `navigator.usb` is already replaced when the
    // application's own scripts run.
    transformIndexHtml: () => [{ tag: "script", children: IMPRIMANTE_USB, injectTo: "head-prepend" }],
    configureServer({ middlewares }) {
      // Registered directly in the hook, this runs before Vite's own middlewares, which would
      // otherwise handle the path.
      middlewares.use("/imprimante", (requete, reponse) => {
        if (requete.method === "POST") {
          // Pieces go to the printer as they arrive, with no need to align with commands, since
          // decoding starts again from all the bytes kept. The empty answer at the end has status
          // 200, which the page's `transferOut` reports as `ok`.
          requete.on("data", (octets: Buffer) => imprimante.recevoir(octets));
          requete.on("end", () => reponse.end());
          return;
        }
        reponse.setHeader("Content-Type", "text/html; charset=utf-8");
        reponse.end(pagePapiers(imprimante.papiers));
      });
    },
  };
}
