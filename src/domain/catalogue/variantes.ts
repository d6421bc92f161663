import type { Modele, Produit } from "@/core/data/documents/catalogue";
import { grouper, memoriser } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";

export const GRILLES_TAILLES: readonly { id: string; nom: string; tailles: readonly string[] }[] = [
  { id: "lettres", nom: traduire("Vêtements"), tailles: ["XS", "S", "M", "L", "XL", "XXL", "3XL"] },
  { id: "femme", nom: traduire("Tailles femme"), tailles: ["36", "38", "40", "42", "44", "46", "48"] },
  {
    id: "pointures",
    nom: traduire("Pointures"),
    tailles: ["36", "37", "38", "39", "40", "41", "42", "43", "44", "45"],
  },
  {
    id: "enfants",
    nom: traduire("Enfants"),
    tailles: [
      traduire("2 ans"),
      traduire("4 ans"),
      traduire("6 ans"),
      traduire("8 ans"),
      traduire("10 ans"),
      traduire("12 ans"),
      traduire("14 ans"),
    ],
  },
  { id: "unique", nom: traduire("Taille unique"), tailles: [traduire("Unique")] },
];

/** `teinte` is the CSS paint of the swatch. */
export const COULEURS_VETEMENTS: readonly { nom: string; teinte: string }[] = [
  { nom: traduire("Noir"), teinte: "#1f1f1f" },
  { nom: traduire("Blanc"), teinte: "#f5f5f4" },
  { nom: traduire("Rouge"), teinte: "#dc2626" },
  { nom: traduire("Bleu"), teinte: "#2563eb" },
  { nom: traduire("Bleu marine"), teinte: "#1e3a8a" },
  { nom: traduire("Vert"), teinte: "#16a34a" },
  { nom: traduire("Jaune"), teinte: "#facc15" },
  { nom: traduire("Orange¦couleur"), teinte: "#f97316" },
  { nom: traduire("Rose"), teinte: "#ec4899" },
  { nom: traduire("Violet"), teinte: "#7c3aed" },
  { nom: traduire("Gris"), teinte: "#9ca3af" },
  { nom: traduire("Beige"), teinte: "#d6c4a1" },
  { nom: traduire("Marron"), teinte: "#78350f" },
  { nom: traduire("Doré"), teinte: "#c9a227" },
  { nom: traduire("Wax"), teinte: "conic-gradient(#f97316, #16a34a, #2563eb, #facc15, #f97316)" },
];

/** None for a colour that was typed freely. */
export function teinteCouleur(nom: string): string | undefined {
  const cherche = nom.trim().toLowerCase();
  return COULEURS_VETEMENTS.find((couleur) => couleur.nom.toLowerCase() === cherche)?.teinte;
}

/** Names as typed, cleaned; of two that differ by case only, the first stays. */
export function dedoublonnerNoms(noms: readonly string[]): string[] {
  const parCle = new Map<string, string>();
  for (const nom of noms) {
    const propre = nom.trim().replace(/\s+/g, " ");
    const cle = propre.toLowerCase();
    if (propre && !parCle.has(cle)) parCle.set(cle, propre);
  }
  return [...parCle.values()];
}

export const nomVariante = (modele: string, taille?: string, couleur?: string): string =>
  joindre(modele.trim(), taille, couleur);

export const cleVariante = (taille?: string, couleur?: string): string => `${taille ?? ""}|${couleur ?? ""}`;

/** A model without sizes, or without colours, has one absent value in their place. */
const ouAucun = (noms: readonly string[]): readonly (string | undefined)[] =>
  noms.length ? noms : [undefined];

interface Combinaison {
  taille?: string;
  couleur?: string;
}

export const combinaisonsVariantes = (
  tailles: readonly string[],
  couleurs: readonly string[],
): Combinaison[] =>
  ouAucun(tailles).flatMap((taille) => ouAucun(couleurs).map((couleur) => ({ taille, couleur })));

/** One row per size, one cell per colour; a cell without product is a pair that is not sold. */
export function grilleVariantes<P extends Pick<Produit, "variante">>(
  { tailles, couleurs }: Pick<Modele, "tailles" | "couleurs">,
  produits: readonly P[],
): (Combinaison & { produit?: P })[][] {
  const parCle = new Map(
    produits.map((produit) => [cleVariante(produit.variante?.taille, produit.variante?.couleur), produit]),
  );
  return ouAucun(tailles).map((taille) =>
    ouAucun(couleurs).map((couleur) => ({
      taille,
      couleur,
      produit: parCle.get(cleVariante(taille, couleur)),
    })),
  );
}

export type EntreeCatalogue<P> = { modele: Modele; variantes: P[] } | { produit: P };

const parModele = memoriser((produits: readonly Pick<Produit, "variante">[]) =>
  grouper(produits, ({ variante }) => variante?.modeleId),
);

/**
 * One entry per active model, at the place of its first variant; every other product stands alone. `tous`: where the
 * variants of a model are found, when the list is only a part of them.
 */
export function regrouperParModele<P extends Pick<Produit, "variante">>(
  produits: readonly P[],
  modeles: readonly Modele[],
  tous: readonly P[] = produits,
): EntreeCatalogue<P>[] {
  const actifs = new Map(modeles.filter(({ actif }) => actif).map((modele) => [modele._id, modele]));
  const vus = new Set<string>();
  return produits.flatMap((produit): EntreeCatalogue<P>[] => {
    const modele = actifs.get(produit.variante?.modeleId ?? "");
    if (!modele) return [{ produit }];
    if (vus.has(modele._id)) return [];
    vus.add(modele._id);
    return [{ modele, variantes: (parModele(tous).get(modele._id) ?? []) as P[] }];
  });
}

/** `prixDe`: what each costs now, where that isn't the price of the list. */
export function fourchettePrix<P extends Pick<Produit, "prix">>(
  produits: readonly P[],
  prixDe = (produit: P): number => produit.prix,
): { min: number; max: number } {
  const prix = produits.map(prixDe);
  return { min: Math.min(...prix), max: Math.max(...prix) };
}
