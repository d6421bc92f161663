/*
 * Turns a confirmation window into a promise that the saving code can wait for. The caller has to
 * render the returned question, or the promise never settles. Confirming resolves it, closing
 * rejects it with ActionAnnulee, and either way the window is removed.
 */
import { Coins } from "lucide-react";
import { type ReactNode, useState } from "react";
import { ActionAnnulee } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import type { PrixRelu } from "./formulaireFiche";

/** Asks before the prices that stand read otherwise; giving up leaves the sheet as it was typed. */
export function useQuestionDevise() {
  const [question, setQuestion] = useState<ReactNode>();
  // Without an example there is nothing to ask: the result is undefined, and awaiting it goes
  // straight on.
  const confirmerDevise = (exemple: PrixRelu | undefined): Promise<void> | undefined =>
    exemple &&
    new Promise<void>((accepter, refuser) =>
      setQuestion(
        <FenetreConfirmation
          icone={Coins}
          danger
          titre={traduire("Changer la devise ?")}
          description={traduire(
            "Les montants déjà enregistrés ne sont pas convertis : « {nom} » passera de {avant} à {apres}, et les ventes déjà faites se liront de même.",
            { ...exemple },
          )}
          confirmer={traduire("Changer la devise")}
          agir={accepter}
          onFermer={() => refuser(new ActionAnnulee())}
        />,
      ),
    ).finally(() => setQuestion(undefined));
  return { question, confirmerDevise };
}
