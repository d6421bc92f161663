import { ShieldCheck } from "lucide-react";
import { type ReactElement, useState } from "react";
import { niveauDroit } from "@/core/access/droits";
import type { Droit } from "@/core/access/tables/groupesDroits";
import type { IdPersonne } from "@/core/data/documents/formes";
import { ActionAnnulee } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { FenetreMotifCodeGerant } from "./FenetreMotifCodeGerant";

interface Demande {
  /** Whoever holds it in full approves by themselves. */
  droit: Droit;
  titre: string;
  /** What the journal and the lines say of it. */
  motif: string;
  explication: string;
}

/**
 * Asks a responsible for something in the middle of a save: gives who approved it, at once when that is the person signed
 * in. Whoever gives up breaks the save off with `ActionAnnulee`.
 */
export function useAccordGerant(): {
  demander: (demande: Demande) => Promise<IdPersonne>;
  /** To show beside the form. */
  fenetre: ReactElement | null;
} {
  const [attente, setAttente] = useState<
    Demande & { accorder: (parId: IdPersonne) => void; renoncer: (raison: Error) => void }
  >();
  const demander = async (demande: Demande): Promise<IdPersonne> => {
    const { _id, role } = utilisateurCourant();
    if (niveauDroit(role, demande.droit) === "oui") return _id;
    return new Promise((accorder, renoncer) => setAttente({ ...demande, accorder, renoncer }));
  };
  const fenetre = attente ? (
    <FenetreMotifCodeGerant
      titre={attente.titre}
      icone={ShieldCheck}
      besoinPinGerant
      utilisateurId={utilisateurCourant()._id}
      motifsRapides={[]}
      motifAuto={attente.motif}
      explication={attente.explication}
      onValide={(_motif, valideParId) => {
        setAttente(undefined);
        attente.accorder(valideParId);
      }}
      onFermer={() => {
        setAttente(undefined);
        attente.renoncer(new ActionAnnulee());
      }}
    />
  ) : null;
  return { demander, fenetre };
}
