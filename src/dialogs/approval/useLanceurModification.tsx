import { type ReactElement, useCallback, useRef, useState } from "react";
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

/**
 * The same for one change at a time, with the notice of its outcome: a second press does nothing while the first is under
 * way. `lancer` gives the answer to the change, or false when it wasn't made.
 */
export function useLanceurModification() {
  const { executer, fenetre } = useExecuteurSessionGestion();
  const [occupe, setOccupe] = useState(false);
  const enCours = useRef(false);

  const lancer = async <R,>(
    action: () => Promise<R>,
    succes?: { titre: string; detail?: string },
  ): Promise<{ reponse: R } | false> => {
    if (enCours.current) return false;
    enCours.current = true;
    setOccupe(true);
    try {
      const reponse = await executer(action);
      if (succes) notifier(succes.titre, { detail: succes.detail });
      return { reponse };
    } catch (erreur) {
      if (!(erreur instanceof ActionAnnulee)) signalerEchec(erreur, traduire("Modification impossible"));
      return false;
    } finally {
      enCours.current = false;
      setOccupe(false);
    }
  };
  return { lancer, occupe, fenetre };
}
