/*
 * Lists paid counter sales that still await their ticket, each with its time, its net total and a
 * link to the payment page where it can be finished. It keeps no state: a sale leaves the list
 * once the data no longer match.
 */
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMoment } from "@/core/settings/dates";
import { routeEncaissement } from "@/domain/orders/routesSalle";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { Encart } from "@/ui/blocks/Encart";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Montant } from "@/ui/blocks/Montant";
import { attendTicket, paniersEnAttente } from "../counter/attente";

/** Counter sales whose money is in the drawer and that no ticket tells of yet. */
export function VentesSansTicket() {
  const donnees = useListes();
  // Two conditions apply: the basket must be pending, and `attendTicket` must hold for it. A
  // pending basket that fails the second test is left out.
  const ventes = paniersEnAttente(donnees).filter(({ _id }) => attendTicket(donnees, _id));
  // Nothing is rendered when no sale is waiting, so no empty alert appears.
  if (!ventes.length) return null;
  return (
    <Encart ton="alerte">
      <p className="font-semibold">
        {traduirePluriel(
          ventes.length,
          "{n} vente payée attend son ticket",
          "{n} ventes payées attendent leur ticket",
        )}
      </p>
      <ul className="mt-1.5 text-encre">
        {ventes.map(({ _id, creeLe }) => (
          <li key={_id} className="flex min-h-10 items-center gap-3">
            <span className="min-w-0 flex-1">{formaterMoment(creeLe)}</span>
            <Montant valeur={totauxCommande(donnees, _id).net} className="shrink-0 font-medium" />
            <LienBouton to={routeEncaissement(_id)} taille="sm">
              {traduire("Terminer")}
            </LienBouton>
          </li>
        ))}
      </ul>
    </Encart>
  );
}
