/*
 * Empty state for a list that the search or the category leaves without rows.
 */
import { PackageSearch } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { EtatVide } from "@/ui/blocks/EtatVide";

export const AucunArticle = () => (
  <EtatVide
    icone={PackageSearch}
    titre={traduire("Aucun article")}
    description={traduire("Modifiez la recherche ou la catégorie.")}
  />
);
