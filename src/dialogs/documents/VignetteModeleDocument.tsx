/*
 * Draws a miniature page as an SVG whose bars and boxes stand for the parts of a document. The
 * layout decides which shapes appear, and the palette derived from the colour decides how they are
 * filled. Shapes are painted in order, so the banner must come before the logo and text that lie
 * on it.
 */
import { paletteDocument } from "@/devices/pages/paletteDocument";
import type { MarqueDocument } from "@/domain/documents/documentA4";

const GRIS = "#D0D5DD";

/** A layout in small, in the establishment's colour. */
export function VignetteModeleDocument({ modele, couleur }: Pick<MarqueDocument, "modele" | "couleur">) {
  const { sur, encre, clair, tresClair } = paletteDocument(couleur);
  const bandeau = modele === "bandeau";
  const classique = modele === "classique";
  // Text on the filled banner takes the palette's colour for that ground; elsewhere it sits on
  // white and takes the ink.
  const texte = bandeau ? sur : encre;
  // The classic layout has a white box with a grey outline, the others a tinted one.
  const carte = classique ? { fill: "#fff", stroke: GRIS } : { fill: tresClair, stroke: clair };
  return (
    <svg viewBox="0 0 84 108" aria-hidden="true" className="w-full rounded border border-trait bg-white">
      {modele === "moderne" && <rect x="6" y="4" width="72" height="2" fill={couleur} />}
      {bandeau && <rect x="4" y="4" width="76" height="20" rx="2" fill={couleur} />}
      <rect x="8" y="9" width="10" height="10" rx="1.5" fill={bandeau ? "#fff" : clair} />
      <rect x="21" y="10" width="20" height="3" fill={texte} />
      <rect x="56" y="10" width="20" height="5" fill={texte} />
      {classique && <rect x="6" y="23" width="72" height="1" fill={couleur} />}
      <rect x="44" y="29" width="34" height="13" rx="1.5" {...carte} />
      <rect x="6" y="47" width="72" height="6" fill={bandeau ? couleur : clair} />
      {[59, 65, 71, 77].map((y) => (
        <rect key={y} x="6" y={y} width="72" height="0.6" fill={GRIS} />
      ))}
      <rect x="46" y="82" width="32" height="7" rx="1" fill={classique ? "#fff" : couleur} stroke={couleur} />
      <rect x="6" y="94" width="72" height="8" rx="1" fill={tresClair} stroke={clair} />
    </svg>
  );
}
