import type { Plugin } from "postcss";

const MELANGE = /color-mix\(in oklab, var\(--([\w-]+)\) ([\d.]+%), transparent\)/g;

/** "19 26 41" of an opaque colour. */
function composantes(couleur: string): string | undefined {
  const longue = couleur.replace(/^#(.)(.)(.)$/, "#$1$1$2$2$3$3");
  const paires = /^#(..)(..)(..)$/.exec(longue)?.slice(1);
  return paires?.map((paire) => Number.parseInt(paire, 16)).join(" ");
}

/**
 * Old machines can't mix colours: a colour of the theme at 10 % is written as its components with an opacity, which
 * gives the same colour in every browser.
 */
export const melangesCouleurs: Plugin = {
  postcssPlugin: "melanges-couleurs",
  Once(feuille) {
    const melangees = new Set<string>();
    feuille.walkAtRules("supports", (condition) => {
      if (!condition.params.includes("color-mix")) return;
      let reste = false;
      condition.walkDecls((declaration) => {
        declaration.value = declaration.value.replace(MELANGE, (_, nom: string, opacite: string) => {
          melangees.add(nom);
          return `rgb(var(--${nom}-rvb) / ${opacite})`;
        });
        reste ||= declaration.value.includes("color-mix");
        // Every field says the colour of its hint itself.
        if (reste && !condition.toString().includes("currentcolor 50%"))
          throw declaration.error(
            "Only a colour of the theme can have an opacity: old machines can't mix others.",
          );
      });
      if (!reste) condition.replaceWith(condition.nodes);
    });
    feuille.walkDecls(/^--/, (declaration) => {
      const nom = declaration.prop.slice(2);
      if (!melangees.has(nom)) return;
      const valeur = composantes(declaration.value);
      if (!valeur) throw declaration.error("Only a colour written #rrggbb can have an opacity.");
      declaration.cloneAfter({ prop: `--${nom}-rvb`, value: valeur });
    });
  },
};
