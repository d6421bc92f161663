import { pointeurFin } from "@/ui/forms/pointeurFin";

/** The one field of the screen that readers and hands come back to. */
export const ID_RECHERCHE = "recherche-vente";

export function focaliserRecherche(): void {
  if (pointeurFin()) document.getElementById(ID_RECHERCHE)?.focus();
}

export const ID_PANIER = "panier-vente";
/** Right under the main action of the cart. */
export const ID_FIN_PANIER = "fin-panier-vente";

/** Where the cart stands above the articles, brings it back into sight. */
export const montrerPanier = (): void =>
  document.getElementById(ID_PANIER)?.scrollIntoView({ behavior: "smooth" });
