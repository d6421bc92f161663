import { SECTEURS, secteurDisponible } from "@/core/access/tables/secteurs";
import { definirModeDemo, estModeDemo, lirePoste } from "@/core/device/poste";

/** The address asked for a demonstration that isn't offered: the pairing screen opens on the choice of a sector. */
export let demoDemandee = false;

/** Restarts the application at the same path, without a step in the history. */
export function rechargerSansParametres(): void {
  // Whole: a path that begins with two slashes would alone be the address of another site.
  const adresse = new URL(location.href);
  adresse.search = "";
  adresse.hash = "";
  location.replace(adresse);
}

export function lancerDemo(secteur: string): void {
  definirModeDemo(true, secteur);
  rechargerSansParametres();
}

/** Takes `demo` and `langue` out of the address; the language has already been taken over. */
export function lireParametresDemarrage(): void {
  const adresse = new URL(location.href);
  const parametres = adresse.searchParams;
  const demo = parametres.get("demo");
  if (demo === null && !parametres.has("langue")) return;
  if (demo !== null && !lirePoste()) {
    const secteur = SECTEURS.find((un) => un.id === demo && secteurDisponible(un));
    if (secteur) definirModeDemo(true, secteur.id);
    else if (!estModeDemo()) demoDemandee = true;
  }
  parametres.delete("demo");
  parametres.delete("langue");
  history.replaceState(history.state, "", adresse);
}
