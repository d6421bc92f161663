import { SECTEURS, secteurDisponible } from "@/core/access/tables/secteurs";
import { definirModeDemo, estModeDemo, lirePoste } from "@/core/device/poste";

/** The address asked for a demonstration that isn't offered: the pairing screen opens on the choice of a sector. */
export let demoDemandee = false;

/** Restarts the application at the same path, without a step in the history. */
export const rechargerSansParametres = (): void => location.replace(location.pathname);

export function lancerDemo(secteur: string): void {
  definirModeDemo(true, secteur);
  rechargerSansParametres();
}

/** Takes `demo` and `langue` out of the address; the language has already been taken over. */
export function lireParametresDemarrage(): void {
  const parametres = new URLSearchParams(location.search);
  const demo = parametres.get("demo");
  if (demo === null && !parametres.has("langue")) return;
  if (demo !== null && !lirePoste()) {
    const secteur = SECTEURS.find((un) => un.id === demo && secteurDisponible(un));
    if (secteur) definirModeDemo(true, secteur.id);
    else if (!estModeDemo()) demoDemandee = true;
  }
  parametres.delete("demo");
  parametres.delete("langue");
  const reste = parametres.size ? `?${parametres}` : "";
  history.replaceState(history.state, "", location.pathname + reste + location.hash);
}
