/*
 * Warns that more was received than the order came to, and offers to give the excess back.
 * `useTropPercu` knows whether the order is still open and whether the money can be returned, and
 * carries out the return; this component picks the text and passes on the press.
 */
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { useTropPercu } from "@/dialogs/till/useTropPercu";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { texteTropPercu } from "./avisEncaissement";

interface Proprietes {
  /**
   * Without an order there is nothing to give back on, and no warning is shown.
   */
  commandeId: string | undefined;
  tropPercu: number;
}

/** More than a booking or a job came to: it became shorter, a package paid for it, or two devices took the same money. */
export function TropPercu({ tropPercu, commandeId }: Proprietes) {
  // `fenetre` is rendered outside the warning's condition, so a window that the hook has opened
  // stays when the excess falls to zero and the warning goes.
  const { occupe, ouverte, rendable, rendre, fenetre } = useTropPercu();
  return (
    <>
      {commandeId && tropPercu > 0 && (
        <Encart ton="alerte">
          <div className="flex flex-wrap items-center gap-3">
            <span className="min-w-0 flex-1">
              {ouverte(commandeId)
                ? traduire("Trop-perçu : {montant}. Il paie ce qui s’ajoutera, ou se rend à la fin.", {
                    montant: montantDansPhrase(tropPercu),
                  })
                : texteTropPercu(tropPercu)}
            </span>
            {rendable(commandeId) && (
              <Bouton taille="sm" disabled={occupe} onClick={() => void rendre(commandeId)}>
                {traduire("Rendre")}
              </Bouton>
            )}
          </div>
        </Encart>
      )}
      {fenetre}
    </>
  );
}
