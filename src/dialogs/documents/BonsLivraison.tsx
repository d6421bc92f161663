import type { Livraison } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { texteQuantites } from "@/domain/documents/livraisons";
import { modeleBonLivraison } from "@/domain/documents/modeleBonLivraison";
import { ActionsDocument } from "./ActionsDocument";

/** The delivery notes that a sale already has, to print or send again. */
export const BonsLivraison = ({ bons }: { bons: readonly Livraison[] }) => (
  <ul className="divide-y divide-trait">
    {bons.map((bon) => (
      <li key={bon._id} className="flex flex-wrap items-center gap-2 py-2.5">
        <div className="min-w-56 flex-1">
          <p className="chiffres font-medium">{joindre(bon.numero, dateHeureCourte(bon.creeLe))}</p>
          <p className="text-xs wrap-anywhere text-encre-3">{texteQuantites(bon.lignes, "qte")}</p>
        </div>
        <div className="flex flex-wrap gap-2">
          <ActionsDocument
            papier={() => modeleBonLivraison(reglagesEtablissement(), bon, bons)}
            libelleImprimer={traduire("Réimprimer")}
          />
        </div>
      </li>
    ))}
  </ul>
);
