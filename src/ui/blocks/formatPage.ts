/** A sheet as its style sheet's `@page` tells it, in CSS pixels. */
export interface FormatPage {
  largeur: number;
  hauteur: number;
  /** Top, right, bottom, left. */
  marges: readonly [number, number, number, number];
  /** Room between two sheets on the screen. */
  ecart: number;
}

const PIXELS: Readonly<Record<string, number>> = { mm: 96 / 25.4, cm: 96 / 2.54, in: 96, pt: 96 / 72, px: 1 };
const TAILLES: Readonly<Record<string, readonly [number, number]>> = { A4: [210, 297], A5: [148, 210] };

function enPixels(mesure: string): number {
  const [, nombre = "0", unite = "px"] = /^([\d.]+)(\w*)$/.exec(mesure) ?? [];
  return Number(nombre) * (PIXELS[unite] ?? 1);
}

export function formatPage(style: string): FormatPage {
  const regles = /@page\s*\{([^}]*)\}/.exec(style)?.[1] ?? "";
  const valeur = (nom: string) =>
    new RegExp(`(?:^|[\\s;])${nom}\\s*:\\s*([^;]+)`).exec(regles)?.[1]?.trim() ?? "";
  const [cote = "A4", sens] = valeur("size").split(/\s+/);
  const [courte, longue] = (TAILLES[cote.toUpperCase()] ?? TAILLES.A4!).map((mm) =>
    Math.round(mm * PIXELS.mm!),
  );
  const couchee = sens === "landscape" || cote === "landscape";
  // Without a margin of its own, a page has the printer's: about 10 mm.
  const [haut = 0, droite = haut, bas = haut, gauche = droite] = (valeur("margin") || "10mm")
    .split(/\s+/)
    .map(enPixels);
  return {
    largeur: (couchee ? longue : courte)!,
    hauteur: (couchee ? courte : longue)!,
    marges: [haut, droite, bas, gauche],
    ecart: 24,
  };
}

/** Lets the body flow through columns that stand where the sheets' text does: they break as pages do. */
export function styleEcran({
  largeur,
  hauteur,
  marges: [haut, droite, bas, gauche],
  ecart,
}: FormatPage): string {
  return `
html { height: ${hauteur}px; margin: 0; overflow: hidden; background: none; }
body {
  box-sizing: border-box; width: ${largeur - gauche - droite}px; height: ${hauteur - haut - bas}px;
  margin: ${haut}px ${droite}px ${bas}px ${gauche}px; padding: 0;
  column-width: ${largeur - gauche - droite}px; column-gap: ${gauche + droite + ecart}px; column-fill: auto;
  -webkit-print-color-adjust: exact;
}
`;
}
