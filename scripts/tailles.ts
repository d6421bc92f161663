/** Sizes of text: only those that the theme names, so that all of them grow when people enlarge text. */

import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";

const THEME = "src/ui/theme/theme.css";
/** Paper has its own measures. */
const PAPIER = /^src\/devices\//;
/**
 * Catches sizes written by hand, such as text-[13px], text-[1.2rem], font-size: 12px or fontSize:
 * 14. A colour such as text-[#1D2B45] passes, as it neither starts with a digit nor holds a number
 * in px.
 */
const PIXELS =
  /(?<![\w-])text-\[(?:[\d.]+\w*|[^\]]*\dpx[^\]]*)\]|font-size:\s*[\d.]+px|fontSize:\s*["'`]?\d/g;
/**
 * The marks on both sides keep longer words out: text-sm matches, text-small doesn't.
 */
const ECHELLE = /(?<![\w-])text-(\d?xs|sm|md|base|lg|\d?xl)(?![\w-])/g;

export function verifierTailles(racine = "."): string[] {
  // Names with their size in pixels, at 16 to the rem: "--text-sm: 0.875rem" gives sm 14. The
  // pixels serve only the message.
  const nommees = new Map(
    [...readFileSync(join(racine, THEME), "utf8").matchAll(/--text-(\w+): ([\d.]+)rem/g)].map(
      ([, nom, rem]) => [nom, Number(rem) * 16],
    ),
  );
  const echelle = [...nommees].map(([nom, pixels]) => `${nom} ${pixels}`).join(", ");
  return readdirSync(join(racine, "src"), { recursive: true, encoding: "utf8" })
    .map((fichier) => join("src", fichier))
    .filter((fichier) => /\.(tsx?|css)$/.test(fichier) && !PAPIER.test(fichier))
    .flatMap((fichier) => {
      const texte = readFileSync(join(racine, fichier), "utf8");
      // A name from the usual scale is refused only when the theme doesn't define it.
      const refusees = [
        ...[...texte.matchAll(PIXELS)].map(([taille]) => taille),
        ...[...texte.matchAll(ECHELLE)].filter(([, nom]) => !nommees.has(nom)).map(([taille]) => taille),
      ];
      return refusees.map((taille) => `${fichier}: ${taille} isn't one of text-… ${echelle}`);
    });
}
