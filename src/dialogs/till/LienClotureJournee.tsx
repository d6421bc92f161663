import { Scale } from "lucide-react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { LienBouton } from "@/ui/blocks/LienBouton";

interface Proprietes {
  /** Else the first that waits. */
  jour?: string;
  className?: string;
}

/** The way to the closing of a business day, for those who may close it. */
export function LienClotureJournee({ jour, className }: Proprietes) {
  const permis = useStore(sessionUtilisateur, ({ utilisateur }) =>
    aDroit(utilisateur?.role, "comptabilite.cloture"),
  );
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
