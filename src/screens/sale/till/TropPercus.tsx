/*
 * Warns about bills paid more than they came to and lets the excess be given back. The list is
 * derived from the current data by `tropPercusSession`, while `useTropPercu` supplies the action,
 * its busy state and its window.
 */
import { sommeMontants } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { useTropPercu } from "@/dialogs/till/useTropPercu";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { tropPercusSession } from "@/domain/till/transactionsCaisse";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Montant } from "@/ui/blocks/Montant";

/** Bills for which this till, alone or with another one, took more than they came to. */
export function TropPercus({ sessionId }: { sessionId: string }) {
  const donnees = useListes();
  // `rendable` decides for each bill whether the button is shown, and `occupe` disables all the
  // buttons while a refund is under way, so that a second one is not started meanwhile.
  const { occupe, rendable, rendre, fenetre } = useTropPercu();
  const additions = tropPercusSession(donnees, sessionId);
  // `fenetre` is rendered outside the condition on the list. Inside it, the window would vanish as
  // soon as the last bill left the list, even if it still had something to show.
  return (
    <>
      {additions.length > 0 && (
        <Encart ton="alerte">
          <p className="font-semibold">
            {traduirePluriel(
              additions.length,
              "{n} vente payée en trop · {montant} à rendre",
              "{n} ventes payées en trop · {montant} à rendre",
              { montant: montantDansPhrase(sommeMontants(additions)) },
            )}
          </p>
          <ul className="mt-1.5 text-encre">
            {additions.map(({ commandeId, montant }) => (
              <li key={commandeId} className="flex min-h-10 items-center gap-3">
                <span className="min-w-0 flex-1">
                  {joindre(
                    libelleTableCommande(donnees, commandeId),
                    ticketDeCommande(donnees.tickets, commandeId).ticket?.numero,
                  )}
                </span>
                <Montant valeur={montant} className="shrink-0 font-medium" />
                {rendable(commandeId) && (
                  <Bouton taille="sm" disabled={occupe} onClick={() => rendre(commandeId)}>
                    {traduire("Rendre")}
                  </Bouton>
                )}
              </li>
            ))}
          </ul>
        </Encart>
      )}
      {fenetre}
    </>
  );
}
