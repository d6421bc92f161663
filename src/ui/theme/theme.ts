import { useStore } from "zustand";
import { createStore } from "zustand/vanilla";
import { estModeDemo, lirePoste, secteurDemo } from "@/core/device/poste";
import { ecrireCle, lireCle } from "@/core/device/stockage";

export type Theme = "clair" | "sombre";

const CLE_THEME = "mavek_theme";
/** Read by `index.html`, which knows nothing of sectors. */
const CLE_THEME_AFFICHE = "mavek_theme_affiche";
const COULEURS_BARRES: Record<Theme, string> = { clair: "#FFFFFF", sombre: "#0A0E16" };

/** Sector whose habit the theme follows while nobody has chosen one on this device. */
let secteurTheme: string | undefined;

const theme = createStore<{ actuel: Theme | undefined }>()(() => ({ actuel: undefined }));

/** Bars, restaurants and leisure venues work by night. */
const themeParDefaut = (secteur?: string | null): Theme =>
  !secteur || secteur === "restauration" || secteur === "loisirs" ? "sombre" : "clair";

function themeEffectif(): Theme {
  const choisi = lireCle(CLE_THEME);
  if (choisi === "clair" || choisi === "sombre") return choisi;
  return themeParDefaut(
    secteurTheme ?? lirePoste()?.etablissement.secteur ?? (estModeDemo() ? secteurDemo() : undefined),
  );
}

function poser(nouveau: Theme): void {
  document.documentElement.dataset.theme = nouveau;
  document.querySelector('meta[name="theme-color"]')?.setAttribute("content", COULEURS_BARRES[nouveau]);
  theme.setState({ actuel: nouveau });
  if (lireCle(CLE_THEME_AFFICHE) !== nouveau) ecrireCle(CLE_THEME_AFFICHE, nouveau);
}

export function appliquerTheme(secteur?: string): void {
  if (secteur) secteurTheme = secteur;
  poser(themeEffectif());
}

export function choisirTheme(choix: Theme): void {
  ecrireCle(CLE_THEME, choix);
  poser(choix);
}

/** The theme on the page; the screen that reads it follows its changes. */
export const useThemeCourant = (): Theme => useStore(theme, ({ actuel }) => actuel ?? themeEffectif());

/** For the native host, whose system bars take the colour of the page: called at once, then at each change. */
export function suivreTheme(abonne: (couleur: string, clair: boolean) => void): () => void {
  const dire = ({ actuel = themeEffectif() }: { actuel?: Theme }) =>
    abonne(COULEURS_BARRES[actuel], actuel === "clair");
  dire(theme.getState());
  return theme.subscribe(dire);
}
