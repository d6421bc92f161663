import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { tonEcart } from "@/dialogs/till/BilanCaisse";
import { type BilanSession, bilanComplet } from "@/domain/till/bilanSession";
import { Pastille } from "@/ui/blocks/Pastille";

const texteEtat = (ecart: number): string =>
  ecart === 0
    ? traduire("Juste")
    : `${ecart > 0 ? traduire("Excédent") : traduire("Manque")} ${montantDansPhrase(Math.abs(ecart))}`;

interface Proprietes {
  bilan: BilanSession;
  gardeDepuis?: string;
  /** An open till holds something up. */
  aFermer?: boolean;
}

/** Whether a till is open, and else how far its count was from what it should have held. */
export function EtatCaisse({ bilan, gardeDepuis, aFermer = false }: Proprietes) {
  const { ecart } = bilan;
  if (ecart === undefined)
    return (
      <Pastille ton={aFermer ? "alerte" : "succes"} point>
        {aFermer ? traduire("Encore ouverte") : traduire("Ouverte")}
      </Pastille>
    );
  return bilanComplet(bilan, gardeDepuis) ? (
    <Pastille ton={tonEcart(ecart)}>{texteEtat(ecart)}</Pastille>
  ) : (
    "—"
  );
}
