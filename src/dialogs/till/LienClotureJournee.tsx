import { Scale } from "lucide-react";
import { useDroit } from "@/core/access/session";
import { traduire } from "@/core/i18n/traduire";
import { LienBouton } from "@/ui/blocks/LienBouton";

interface Proprietes {
  /** Else the first that waits. */
  jour?: string;
  className?: string;
}

/** The way to the closing of a business day, for those who may close it. */
export function LienClotureJournee({ jour, className }: Proprietes) {
  const permis = useDroit("comptabilite.cloture");
  return (
    permis && (
      <LienBouton
        to={`/comptabilite?onglet=journees${jour ? `&jour=${jour}` : ""}`}
        icone={Scale}
        className={className}
      >
        {traduire("Comparer l’argent reçu")}
      </LienBouton>
    )
  );
}
