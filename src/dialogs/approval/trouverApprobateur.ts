import type { Utilisateur } from "@/core/data/documents/catalogue";
import { estResponsable } from "@/core/data/documents/roles";
import { verifierPin } from "@/core/device/codePin";

/** The active owner or manager whose code it is: the first of the store's order when several have the same. */
export async function trouverApprobateur(
  utilisateurs: readonly Utilisateur[],
  code: string,
): Promise<Utilisateur | undefined> {
  for (const utilisateur of utilisateurs)
    if (utilisateur.actif && estResponsable(utilisateur.role))
      if (await verifierPin(code, utilisateur.sel, utilisateur.pinHash)) return utilisateur;
}
