/*
 * Joins the books and a way to open a window to what the tabs share.
 */
import type { SuiteOnglet } from "@/ui/blocks/EcranOnglets";
import type { Comparaison, Comptes } from "./comptes";
import type { FenetreComptable } from "./fenetres";

export interface ProprietesOnglet extends Comparaison, SuiteOnglet {
  comptes: Comptes;
  ouvrir: (fenetre: FenetreComptable) => void;
}
