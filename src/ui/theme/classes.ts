import { CircleCheck, Info, TriangleAlert } from "lucide-react";
import type { ComponentType } from "react";

/** Any icon of the icon set, or a component that draws one at the size its class gives. */
export type Icone = ComponentType<{ className?: string }>;

export type Ton = "neutre" | "laiton" | "succes" | "alerte" | "danger" | "info";
export type VarianteBouton = keyof typeof VARIANTES_BOUTON;
export type Taille = "sm" | "md" | "lg";
export type TailleAvatar = keyof typeof TAILLES_AVATAR;
export type TailleFenetre = keyof typeof LARGEURS_FENETRE;

/** Joins the class names that are set. */
export const classes = (...noms: unknown[]): string => noms.filter(Boolean).join(" ");

export const VARIANTES_BOUTON = {
  principal: "bouton-principal",
  secondaire: "bouton-secondaire",
  fantome: "bouton-fantome",
  danger: "bouton-danger",
  destructif: "bouton-destructif",
  succes: "bouton-succes",
} as const;

/** Brass at 40 % would still look ready to press. */
export const CLASSES_PRINCIPAL_DESACTIVE = "bouton-principal-desactive";

export const TAILLES_BOUTON: Record<Taille, string> = {
  sm: "h-9 px-3 text-petit",
  md: "h-11 px-4 text-sm",
  lg: "h-14 px-5 text-titre",
};

export const TAILLES_BOUTON_ICONE: Record<Taille, string> = { sm: "size-8", md: "size-10", lg: "size-14" };

/** Colours of badges and notices. */
export const TONS_PASTILLE: Record<Ton, string> = {
  neutre: "bg-surface-2 text-encre-2 ring-trait sombre:bg-surface-3/70 sombre:ring-trait-fort/60",
  laiton: "bg-laiton/10 text-laiton ring-laiton/25",
  succes: "bg-succes/10 text-succes ring-succes/25",
  alerte: "bg-alerte/10 text-alerte ring-alerte/25",
  danger: "bg-danger/10 text-danger ring-danger/25",
  info: "bg-info/10 text-info ring-info/25",
};

/** Look of every text, number and date field and of every select. */
export const CLASSES_SAISIE = "saisie";

export const TAILLES_AVATAR = {
  xs: "size-6 text-2xs",
  sm: "size-8 text-xs",
  md: "size-10 text-sm",
  lg: "size-12 text-base",
  xl: "size-20 text-2xl",
} as const;

export const LARGEURS_FENETRE = {
  md: "sm:max-w-md",
  lg: "sm:max-w-lg",
  xl: "sm:max-w-2xl",
  xxl: "sm:max-w-4xl",
  plein: "sm:max-w-6xl",
} as const;

export const LARGEURS_PANNEAU: Record<TailleFenetre, string> = {
  md: "sm:w-[30rem]",
  lg: "sm:w-[34rem]",
  xl: "sm:w-[42rem]",
  xxl: "sm:w-[min(60rem,92vw)]",
  plein: "sm:w-[min(84rem,96vw)]",
};

export const TONS_NOTIFICATION = {
  succes: { icone: CircleCheck, couleur: "text-succes" },
  erreur: { icone: TriangleAlert, couleur: "text-danger" },
  info: { icone: Info, couleur: "text-info" },
} as const;

/** Widths of Inter in bold, in em. */
const ETROIT = 0.27;
const LARGE = 0.63;

/** Size at which a figure stands whole on one line of its `@container`: the greatest one, unless the figure is too long. */
export function tailleTexteChiffre(valeur: unknown, plusGrande: "2xl" | "3xl" | "4xl" = "2xl"): string {
  const signes = typeof valeur === "string" ? [...valeur] : [];
  const largeur = signes.reduce((somme, signe) => somme + (/[\s.,:/]/.test(signe) ? ETROIT : LARGE), 0.2);
  return `min(var(--text-${plusGrande}), ${(100 / largeur).toFixed(1)}cqi)`;
}
