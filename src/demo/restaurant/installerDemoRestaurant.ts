/*
 * Binds the restaurant's menu and its history generator to the shared demo founder, leaving the
 * instant and team code to the caller.
 */
import type { CodeEquipe } from "../catalogueDemo";
import { type DonneesDemo, fonderDemo } from "../fonderDemo";
import { genererHistoriqueDemo } from "./genererHistoriqueDemo";
import { restaurant } from "./menuRestaurant";

export const installerDemoRestaurant = (maintenant: number, code: CodeEquipe): DonneesDemo =>
  fonderDemo("restauration", restaurant, maintenant, code, genererHistoriqueDemo);
