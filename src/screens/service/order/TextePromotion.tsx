import type { Ligne } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";

/** The promotion that an article is sold with, beside its usual price. */
export const TextePromotion = ({ promotion }: Pick<Ligne, "promotion">) =>
  promotion && (
    <p className="text-xs leading-4.5 text-succes">
      {promotion.nom}{" "}
      <span className="text-encre-3">
        {traduire("au lieu de {prix}", { prix: montantDansPhrase(promotion.prixNormal) })}
      </span>
    </p>
  );
