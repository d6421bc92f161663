import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { texteContredit } from "@/dialogs/till/texteContredit";
import { contreditsSession } from "@/domain/bookings/acomptesContredits";
import { Encart } from "@/ui/blocks/Encart";

/** Deposits that this till gave back, or sold, against another one that did the opposite out of touch. */
export function AcomptesContredits({ sessionId }: { sessionId: string }) {
  const donnees = useListes();
  const contredits = contreditsSession(donnees, sessionId);
  if (!contredits.length) return null;
  return (
    <Encart ton="alerte">
      <p className="font-semibold">
        {traduirePluriel(
          contredits.length,
          "Un acompte a été rendu alors que la vente s’est faite",
          "{n} acomptes ont été rendus alors que la vente s’est faite",
        )}
      </p>
      <ul className="mt-1.5 text-encre">
        {contredits.map((contredit) => (
          <li key={contredit.cle}>{texteContredit(donnees, contredit)}</li>
        ))}
      </ul>
      <p className="mt-1.5">
        {traduire("Avant de rendre le reste, voyez si le client est parti avec les articles.")}
      </p>
    </Encart>
  );
}
