/*
 * Renders up to two independent warnings about a bill: money was paid yet something is left to
 * collect, or money has to go back to the client. The amounts paid and left come from the caller,
 * while the refund and the overpayment are computed here from the collections, so both must
 * describe the same order. When neither condition holds, nothing is shown.
 */
import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { completeeHorsReseau, estRouverte } from "@/domain/orders/additionsEnCours";
import { type TotauxCommande, totauxCommande } from "@/domain/orders/totauxCommande";
import { Encart } from "@/ui/blocks/Encart";

interface Proprietes {
  donnees: Collections;
  commandeId: string;
  totaux: Pick<TotauxCommande, "paye" | "reste">;
  className?: string;
}

/** What the figures of a bill don't say: why a settled one is back, and that its client paid too much. */
export function AvisAddition({ donnees, commandeId, totaux: { paye, reste }, className }: Proprietes) {
  // A refund rules out the offline wording even when completeeHorsReseau answers yes, since the
  // amount left may then come from the refund; the general sentence covers both causes.
  const { rembourse, enTrop } = totauxCommande(donnees, commandeId);
  return (
    <>
      {paye > 0 && estRouverte(donnees, commandeId) && (
        <Encart ton="alerte" className={className}>
          {!rembourse && completeeHorsReseau(donnees, commandeId)
            ? traduire(
                "Déjà réglée, puis complétée depuis un autre appareil qui n’avait pas de réseau : il reste {montant} à encaisser.",
                { montant: montantDansPhrase(reste) },
              )
            : traduire("Déjà réglée, puis complétée ou remboursée : il reste {montant} à encaisser.", {
                montant: montantDansPhrase(reste),
              })}
        </Encart>
      )}
      {enTrop > 0 && (
        <Encart ton="alerte" className={className}>
          {traduire("Trop-perçu : {montant}, à rendre au client.", {
            montant: montantDansPhrase(enTrop),
          })}
        </Encart>
      )}
    </>
  );
}
