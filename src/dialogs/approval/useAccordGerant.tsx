import { ShieldCheck } from "lucide-react";
import { type ReactElement, useState } from "react";
import { demandeAccord } from "@/core/access/droits";
import type { Droit } from "@/core/access/tables/groupesDroits";
import type { IdPersonne } from "@/core/data/documents/formes";
import { ActionAnnulee } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { FenetreCodeGerant } from "./FenetreCodeGerant";
import type { Enjeu } from "./SaisieCodeGerant";

interface Demande extends Enjeu {
  /** Whoever holds it in full approves by themselves. */
  droit: Droit;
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
    if (!demandeAccord(role, demande.droit)) return _id;
    return new Promise((accorder, renoncer) => setAttente({ ...demande, accorder, renoncer }));
  };
  const fenetre = attente ? (
    <FenetreCodeGerant
      titre={attente.titre}
      montant={attente.montant}
      total={attente.total}
      icone={ShieldCheck}
      explication={attente.explication}
      onValide={(valideParId) => {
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
