import { ShieldCheck } from "lucide-react";
import { type ReactElement, useState } from "react";
import { useStore } from "zustand";
import { estResponsable } from "@/core/access/droits";
import type { Produit } from "@/core/data/documents/catalogue";
import { journaliserApres } from "@/core/data/ecrireDocument";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { DialogueMotifCodeGerant } from "./DialogueMotifCodeGerant";

type ProduitAValider = Pick<Produit, "nom" | "validation">;
/** Called once the product may be ordered, with its approver when it needed one. */
type Suite = (valideParId?: string) => void;

/** Some products need a responsible at each order: an owner or a manager passes, anybody else asks for a code. */
export function useValidationArticleGerant(): {
  verifier: (produit: ProduitAValider, suite: Suite) => void;
  /** To show while an approval is pending. */
  fenetre: ReactElement | null;
} {
  const utilisateur = useStore(sessionUtilisateur, (session) => session.utilisateur);
  const [attente, setAttente] = useState<{ produit: ProduitAValider; suite: Suite }>();

  const verifier = (produit: ProduitAValider, suite: Suite) => {
    if (!produit.validation) return suite();
    if (!utilisateur || !estResponsable(utilisateur.role)) return setAttente({ produit, suite });
    // The article doesn't wait for its entry in the journal.
    journaliserApres(utilisateur._id, "article.validation", produit.nom);
    suite(utilisateur._id);
  };

  const fermer = () => setAttente(undefined);
  const fenetre = attente && utilisateur && (
    <DialogueMotifCodeGerant
      titre={traduire("Valider {nom}", { nom: attente.produit.nom })}
      icone={ShieldCheck}
      besoinPinGerant
      utilisateurId={utilisateur._id}
      motifsRapides={[]}
      motifAuto={traduire("Article validé")}
      enfants={<p>{traduire("Cet article demande le code d’un responsable à chaque commande.")}</p>}
      onValide={async (_motif, valideParId) => {
        await journaliserApres(utilisateur._id, "article.validation", attente.produit.nom);
        fermer();
        attente.suite(valideParId);
      }}
      onFermer={fermer}
    />
  );
  return { verifier, fenetre: fenetre || null };
}
