import { Shirt } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";

/** A dress in six sizes is entered once, not six times. */
export const BoutonTaillesCouleurs = ({ onClick }: { onClick: () => void }) => (
  <Bouton taille="sm" variante="fantome" icone={Shirt} onClick={onClick}>
    {traduire("Tailles et couleurs")}
  </Bouton>
);
