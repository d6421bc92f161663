import { type ReactElement, useCallback, useState } from "react";
import { ErreurApi } from "@/core/device/appelServeur";
import { notifier, signalerEchec } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { FenetreConfirmerCode } from "./FenetreConfirmerCode";

/** The person closed the code dialog: callers show nothing. */
export class ActionAnnulee extends Error {
  constructor() {
    super(traduire("Action annulée."));
    this.name = "ActionAnnulee";
  }
}

interface Attente {
  confirmer: () => void;
  annuler: () => void;
}

/**
 * Runs changes of the catalogue. When the server wants a management session, the screen's `fenetre` asks for the code
 * and the action runs a second and last time.
 */
export function useExecuteurSessionGestion() {
  const [attente, setAttente] = useState<Attente | null>(null);

  const executer = useCallback(async <R,>(action: () => Promise<R>): Promise<R> => {
    try {
      return await action();
    } catch (erreur) {
      if (!(erreur instanceof ErreurApi && erreur.code === "session_requise")) throw erreur;
      await new Promise<void>((confirmer, refuser) => {
        setAttente({ confirmer, annuler: () => refuser(new ActionAnnulee()) });
      }).finally(() => setAttente(null));
      return action();
    }
  }, []);

  const fenetre: ReactElement | null = attente && (
    <FenetreConfirmerCode onConfirmer={attente.confirmer} onAnnuler={attente.annuler} />
  );
  return { executer, fenetre };
}

/** The same, with a busy flag and the notice of its outcome. `lancer` tells whether the change was made. */
export function useLanceurModification() {
  const { executer, fenetre } = useExecuteurSessionGestion();
  const [occupe, setOccupe] = useState(false);

  const lancer = async (
    action: () => Promise<unknown>,
    succes?: { titre: string; detail?: string },
  ): Promise<boolean> => {
    setOccupe(true);
    try {
      await executer(action);
      if (succes) notifier(succes.titre, { detail: succes.detail });
      return true;
    } catch (erreur) {
      if (!(erreur instanceof ActionAnnulee)) signalerEchec(erreur, traduire("Modification impossible"));
      return false;
    } finally {
      setOccupe(false);
    }
  };
  return { lancer, occupe, fenetre };
}
