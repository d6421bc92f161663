import { appelerHote, operationsCommunes, operationsMiseAJour } from "./commandesHote";
import type { PontNatif } from "./pontNatif";

export const pontAndroid = (): PontNatif => ({
  ...operationsCommunes,
  ...(globalThis.hoteMavek?.misesAJour && operationsMiseAJour),
  plateforme: "android",
  // A page can't open the print dialog of Android by itself.
  imprimerHtml: (html, titre, imprimante) =>
    appelerHote("imprimer_html", { html, titre, imprimante: imprimante ?? null }),
  barres: (couleur, clair) => appelerHote("barres", { couleur, clair }),
});
