import { useEffect, useState } from "react";
import { surCodeRequis } from "@/core/device/codeGestion";
import { ActionAnnulee } from "@/core/device/notifications";
import { FenetreConfirmerCode } from "./FenetreConfirmerCode";

interface Attente {
  confirmer: () => void;
  annuler: () => void;
}

/** Stands in the frame of the application: asks for the person's code whenever a change needs it, above any window. */
export function QuestionCodeGestion() {
  const [attente, setAttente] = useState<Attente | null>(null);
  useEffect(() => {
    let derniere: Attente | undefined;
    const cesser = surCodeRequis(() =>
      new Promise<void>((confirmer, refuser) => {
        derniere = { confirmer, annuler: () => refuser(new ActionAnnulee()) };
        setAttente(derniere);
      }).finally(() => setAttente(null)),
    );
    return () => {
      cesser();
      derniere?.annuler();
    };
  }, []);
  return attente && <FenetreConfirmerCode onConfirmer={attente.confirmer} onAnnuler={attente.annuler} />;
}
