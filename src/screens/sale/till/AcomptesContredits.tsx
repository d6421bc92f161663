/*
 * Warns the cashier about the contested deposits of one till session, one line for each. The list
 * is worked out again from the local data at each render, so nothing is stored here.
 */
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { texteContredit } from "@/dialogs/till/texteContredit";
import { contreditsSession } from "@/domain/bookings/acomptesContredits";
import { Encart } from "@/ui/blocks/Encart";

/** Deposits that this till gave back, or sold, while another one, out of touch, did the opposite or the same. */
export function AcomptesContredits({ sessionId }: { sessionId: string }) {
  const donnees = useListes();
  const contredits = contreditsSession(donnees, sessionId);
  // Without any, the whole box disappears, which lets the parent place this component
  // unconditionally.
  if (!contredits.length) return null;
  // The title only counts the entries; the wording of each comes from texteContredit, which needs
  // the full data as well as the entry.
  return (
    <Encart ton="alerte">
      <p className="font-semibold">
        {traduirePluriel(
          contredits.length,
          "Un acompte rendu reste dû par le client",
          "{n} acomptes rendus restent dus par les clients",
        )}
      </p>
      <ul className="mt-1.5 text-encre">
        {contredits.map((contredit) => (
          <li key={contredit.cle}>{texteContredit(donnees, contredit)}</li>
        ))}
      </ul>
      <p className="mt-1.5">
        {traduire("Faites-le régler, ou faites un retour sur la vente si les articles sont revenus.")}
      </p>
    </Encart>
  );
}
