import { STYLES_ROLES } from "@/core/access/roles";
import type { Role } from "@/core/data/documents/catalogue";
import { classes, TAILLES_AVATAR, type TailleAvatar } from "@/ui/theme/classes";

/** Classes that take the two colours of a picture from a hue, in degrees of the colour wheel. */
const TEINTES = [
  "teinte-212",
  "teinte-152",
  "teinte-28",
  "teinte-330",
  "teinte-262",
  "teinte-96",
  "teinte-188",
  "teinte-46",
] as const;

/** One of the eight hues, the same for the same name on every device (FNV-1a, 32 bits). */
export function teinteDeNom(nom: string): string {
  let hachage = 2166136261;
  for (const caractere of nom) hachage = Math.imul(hachage ^ caractere.charCodeAt(0), 16777619) >>> 0;
  return TEINTES[hachage % TEINTES.length] ?? TEINTES[0];
}

/** At most two letters; a nickname in parentheses doesn't count. */
export function initiales(nom: string): string {
  const mots = nom
    .replace(/\([^)]*\)/g, "")
    .split(/\s+/)
    .filter(Boolean);
  return (mots.length ? mots : [nom])
    .slice(0, 2)
    .map((mot) => [...mot][0] ?? "")
    .join("")
    .toUpperCase();
}

interface ProprietesAvatar {
  nom: string;
  taille?: TailleAvatar;
  className?: string;
}

export const AvatarRole = ({
  nom,
  role,
  taille = "md",
  className,
}: ProprietesAvatar & { role: Role | string }) => (
  <span
    aria-hidden="true"
    className={classes(
      "avatar",
      TAILLES_AVATAR[taille],
      STYLES_ROLES[role as Role] ?? STYLES_ROLES.proprietaire,
      className,
    )}
  >
    {initiales(nom)}
  </span>
);

export const AvatarTeinte = ({ nom, taille = "md", className }: ProprietesAvatar) => (
  <span aria-hidden="true" className={classes("avatar", teinteDeNom(nom), TAILLES_AVATAR[taille], className)}>
    {initiales(nom)}
  </span>
);
