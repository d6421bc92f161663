/*
 * Frames the shared category manager as a tab of the stock page, with a heading that explains the
 * filing rule; it passes no properties, so loading and changing categories are left to that
 * component.
 */
import { Tags } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { GestionCategories } from "@/dialogs/categories/GestionCategories";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";

export const OngletCategories = () => (
  <CadreCarte className="max-w-3xl">
    <EnteteCarte
      icone={Tags}
      titre={traduire("Catégories et sous-catégories")}
      repete
      aide={traduire(
        "Chaque produit est rangé à un seul endroit ; la caisse, le stock et les rapports suivent ce classement.",
      )}
    />
    <div className="p-4">
      <GestionCategories />
    </div>
  </CadreCarte>
);
