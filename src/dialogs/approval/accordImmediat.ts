import type { Produit } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import { estResponsable } from "@/core/data/documents/roles";
import { journaliserApres } from "@/core/data/ecrireDocument";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";

/** Who approves the order of an article without a code: the person signed in, when that is an owner or a manager. */
export function accordImmediat({ nom }: Pick<Produit, "nom">): IdPersonne | undefined {
  const { utilisateur } = sessionUtilisateur.getState();
  if (!utilisateur || !estResponsable(utilisateur.role)) return undefined;
  // The article doesn't wait for its entry in the journal.
  void journaliserApres(utilisateur._id, "article.validation", nom);
  return utilisateur._id;
}
