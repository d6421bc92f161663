/*
 * Lays out the payment window: a possible top-up to the table's minimum, then the bill with its
 * client panels, then the payment entry. The parts work on the one state object received from the
 * caller, so an insurer or a loyalty client chosen on one side changes the form read on the other.
 * The panels that alter the payment are made inert while it is frozen or on its way.
 */
import { useDeferredValue } from "react";
import { classes } from "@/ui/theme/classes";
import { ComplementMinimum } from "./ComplementMinimum";
import { idDeMode } from "./formulairePaiement";
import { PanneauFidelitePaiement } from "./PanneauFidelitePaiement";
import { PanneauTiersPayant } from "./PanneauTiersPayant";
import { ResumeAddition } from "./ResumeAddition";
import { ResumeArticlesEncaissement } from "./ResumeArticlesEncaissement";
import { SaisiePaiement } from "./SaisiePaiement";
import { OffreCredit } from "./SectionArdoise";
import type { EtatEncaissement } from "./useEncaissement";

interface Proprietes {
  encaissement: EtatEncaissement;
}

/** The bill on one side, its payment on the other. */
export function ContenuEncaissement({ encaissement }: Proprietes) {
  const { etat } = encaissement.vue;
  // Two flags because blocking and dimming differ: fige makes the panels inert, but they fade only
  // when it holds without occupe. While work is in progress they are blocked without a change of
  // look.
  const { occupe, fige } = encaissement.paiement;
  // The money shows at once; what the bill holds and who else pays follow a moment later.
  const complet = useDeferredValue(true, false);
  // On a phone the left column dissolves into the outer flex column, and the client panels, given
  // a later order, land below the payment entry. The credit offer keeps its place above it.
  // Wrappers whose content renders null disappear through the empty variant, so they leave no
  // stray padding or border.
  return (
    <>
      <div className="border-trait px-5 pt-4 empty:hidden sm:border-b sm:px-6 sm:pb-4">
        <ComplementMinimum {...encaissement} />
      </div>
      <div className="flex flex-1 flex-col sm:grid sm:grid-cols-[19.5rem_minmax(0,1fr)]">
        <div className="max-sm:contents sm:flex sm:flex-col sm:gap-5 sm:border-r sm:border-trait sm:bg-surface-2/60 sm:p-6 bas:py-3">
          <div className="px-5 pt-3 sm:p-0">
            <ResumeAddition {...etat} />
          </div>
          {/* Before the amount, also on a phone: money already paid must not be asked again. */}
          <div
            inert={fige || etat.enRoute}
            data-entree-reservee
            className={classes("px-5 pt-3 empty:hidden sm:p-0", fige && !occupe && "opacity-50")}
          >
            <OffreCredit {...encaissement} />
          </div>
          {complet && <ResumeArticlesEncaissement lignes={etat.lignes} remise={etat.remise} />}
          <div
            inert={fige || etat.enRoute}
            data-entree-reservee
            className={classes(
              "flex flex-col gap-3 px-5 pb-5 empty:hidden max-sm:order-1 sm:p-0",
              fige && !occupe && "opacity-50",
            )}
          >
            {complet && <PanneauxClient encaissement={encaissement} />}
          </div>
        </div>
        <div className="min-w-0 px-5 py-4 sm:p-6 bas:py-3">
          <SaisiePaiement encaissement={encaissement} />
        </div>
      </div>
    </>
  );
}

/** Who takes on part of the bill, or earns points with it. */
function PanneauxClient({ encaissement }: Proprietes) {
  // Applying an insurer sets the form in a single change: the insurer, its account as the tab to
  // charge, the tab as means, and a fixed amount. That amount is capped at what is left, so a part
  // of 8000 on a bill with 5000 left becomes 5000. Withdrawing the insurer goes back to cash for
  // the whole remainder.
  const { vue, paiement, gereClients, modifier, modifiee } = encaissement;
  const { formulaire, changer, moyens } = paiement;
  const { etat } = vue;
  const { commandeId, versement } = vue.encaissement;
  // One payment already marked as taken by a third party is enough to hide the insurer panel, so a
  // second part can't be applied from here. The loyalty panel doesn't depend on it.
  const dejaPris = etat.paiements.some(({ tiersPayant }) => tiersPayant);
  return (
    <>
      {gereClients && !versement && !dejaPris && (
        <PanneauTiersPayant
          commandeId={commandeId}
          base={etat.net}
          applique={formulaire.assureur}
          onAppliquer={({ part, ...assureur }) =>
            changer({
              assureur,
              clientArdoise: assureur.assureurId,
              moyenId: idDeMode(moyens, "ardoise"),
              facon: "montant",
              montant: Math.min(part, etat.reste),
            })
          }
          onRetirer={() =>
            changer({
              assureur: undefined,
              clientArdoise: undefined,
              moyenId: idDeMode(moyens, "especes"),
              montant: etat.reste,
            })
          }
        />
      )}
      <PanneauFidelitePaiement
        commandeId={commandeId}
        groupe={etat.groupe}
        aVendre={etat.aVendre}
        reste={etat.reste}
        clientId={formulaire.clientFidele}
        onChange={(clientFidele) => changer({ clientFidele })}
        modifier={modifier}
        modifiee={modifiee}
      />
    </>
  );
}
