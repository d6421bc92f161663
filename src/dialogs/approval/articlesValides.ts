import type { Produit } from "@/core/data/documents/catalogue";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";

type Verifier = (
  produit: Pick<Produit, "nom" | "validation">,
  suite: (approbateurId?: string) => void,
) => unknown;

let verifierArticle: Verifier = (_, suite) => suite();

/** The screen that shows lends the window that asks for a code. */
export const brancherValidation = (verifier: Verifier): void => {
  verifierArticle = verifier;
};

/** False when a responsible has to approve the article first: `suite` then takes it up again with their id. */
export function estAutorise(
  produit: Produit,
  autoriseParId: string | undefined,
  suite: (parId: string) => void,
): boolean {
  if (!produit.validation || autoriseParId) return true;
  verifierArticle(produit, (parId = sessionUtilisateur.getState().utilisateur?._id ?? "") => suite(parId));
  return false;
}
