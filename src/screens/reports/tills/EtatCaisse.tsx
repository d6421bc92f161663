import { traduire } from "@/core/i18n/traduire";
import { montantSigne } from "@/core/settings/formats";
import { tonEcart } from "@/dialogs/till/BilanCaisse";
import { type BilanSession, bilanComplet } from "@/domain/till/bilanSession";
import { Pastille } from "@/ui/blocks/Pastille";

/** Whether a till is open, and else how far its count was from what it should have held. */
export function EtatCaisse({ bilan, gardeDepuis }: { bilan: BilanSession; gardeDepuis: string | undefined }) {
  const { ecart } = bilan;
  if (ecart === undefined)
    return (
      <Pastille ton="info" point>
        {traduire("Ouverte")}
      </Pastille>
    );
  if (!bilanComplet(bilan, gardeDepuis)) return "—";
  return <Pastille ton={tonEcart(ecart)}>{ecart === 0 ? traduire("Juste") : montantSigne(ecart)}</Pastille>;
}
