import { ShieldCheck } from "lucide-react";
import { type ReactElement, useState } from "react";
import { useStore } from "zustand";
import type { Produit } from "@/core/data/documents/catalogue";
import { journaliserApres } from "@/core/data/ecrireDocument";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { accordImmediat } from "./accordImmediat";
import { DialogueMotifCodeGerant } from "./DialogueMotifCodeGerant";

interface Proprietes {
  produit: Pick<Produit, "nom">;
  /** The owner removes the window. */
  onAccorder: (valideParId: string) => void;
  onFermer: () => void;
}

/** Asks a responsible for the order of an article. */
export function DemandeAccord({ produit: { nom }, onAccorder, onFermer }: Proprietes) {
  const utilisateur = useStore(sessionUtilisateur, (session) => session.utilisateur);
  if (!utilisateur) return null;
  return (
    <DialogueMotifCodeGerant
      titre={traduire("Valider {nom}", { nom })}
      icone={ShieldCheck}
      besoinPinGerant
      utilisateurId={utilisateur._id}
      motifsRapides={[]}
      motifAuto={traduire("Article validé")}
      enfants={<p>{traduire("Cet article demande le code d’un responsable à chaque commande.")}</p>}
      onValide={async (_motif, valideParId) => {
        await journaliserApres(utilisateur._id, "article.validation", nom);
        onAccorder(valideParId);
      }}
      onFermer={onFermer}
    />
  );
}

type ProduitAValider = Pick<Produit, "nom" | "validation">;
/** Called once the product may be ordered, with its approver when it needed one. */
type Suite = (valideParId?: string) => void;

/** For orders that others have put together: an owner or a manager passes, anybody else asks for a code. */
export function useValidationArticleGerant(): {
  verifier: (produit: ProduitAValider, suite: Suite) => void;
  /** To show while an approval is pending. */
  fenetre: ReactElement | null;
} {
  const [attente, setAttente] = useState<{ produit: ProduitAValider; suite: Suite }>();
  const verifier = (produit: ProduitAValider, suite: Suite) => {
    const parId = produit.validation && accordImmediat(produit);
    if (!produit.validation || parId) suite(parId || undefined);
    else setAttente({ produit, suite });
  };
  const fermer = () => setAttente(undefined);
  const fenetre = attente ? (
    <DemandeAccord
      produit={attente.produit}
      onAccorder={(valideParId) => {
        fermer();
        attente.suite(valideParId);
      }}
      onFermer={fermer}
    />
  ) : null;
  return { verifier, fenetre };
}
