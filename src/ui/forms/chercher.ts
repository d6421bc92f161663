import { sansAccents } from "@/core/settings/textes";

/**
 * Ranks of the texts that hold every typed word, first those where each begins a word, at most `limite` of them. The texts
 * come without accents, folded once for all the keys of a search.
 */
export function chercher(textes: readonly string[], recherche: string, limite: number) {
  const mots = sansAccents(recherche).split(/\s+/).filter(Boolean);
  const premiers: number[] = [];
  const autres: number[] = [];
  textes.forEach((texte, rang) => {
    if (!mots.every((mot) => texte.includes(mot))) return;
    (mots.every((mot) => texte.startsWith(mot) || texte.includes(` ${mot}`)) ? premiers : autres).push(rang);
  });
  const trouves = premiers.concat(autres);
  return { rangs: trouves.slice(0, limite), suite: Math.max(0, trouves.length - limite) };
}
