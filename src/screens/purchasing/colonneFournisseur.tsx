import { traduire } from "@/core/i18n/traduire";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import type { Colonne } from "@/ui/table/colonnes";

/** Who something came from or went back to: a name, with or without a record. */
export const colonneFournisseur = {
  cle: "fournisseur",
  titre: traduire("Fournisseur"),
  cellule: ({ fournisseur }) =>
    fournisseur ? (
      <span className="flex min-w-0 items-center gap-3">
        <AvatarTeinte nom={fournisseur} taille="sm" />
        <span className="line-clamp-2 min-w-0 wrap-anywhere">{fournisseur}</span>
      </span>
    ) : (
      <span className="text-encre-3">{traduire("Sans fournisseur")}</span>
    ),
  tri: ({ fournisseur }) => fournisseur,
  carte: "titre",
} satisfies Colonne<{ fournisseur: string }>;
