/*
 * Builds the Windows bridge from the shared host commands, with its own way to print a page and to
 * colour the window frame.
 */
import { imprimerDansCadre } from "@/devices/output/imprimerPageHtml";
import { appelerHote, operationsCommunes, operationsMiseAJour } from "./commandesHote";
import type { PontNatif } from "./pontNatif";

export const pontWindows = (): PontNatif => ({
  ...operationsCommunes,
  ...operationsMiseAJour,
  plateforme: "windows",
  // A successful call returns before the print dialog, so nothing prints twice.
  async imprimerHtml(html, titre, imprimante) {
    if (imprimante)
      try {
        return await appelerHote("imprimer_html", { html, titre, imprimante });
      } catch {
        // The print dialog then lets people choose another printer.
      }
    imprimerDansCadre(html);
  },
  async barres(_couleur, clair) {
    globalThis.hoteMavek?.definirTheme?.(clair);
  },
});
