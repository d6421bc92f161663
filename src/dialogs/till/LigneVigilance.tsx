/*
 * Renders one point of vigilance as a list row, with an icon for its type, a sentence, the time
 * with the people involved, and a badge for its gravity. The wording is not stored in the point:
 * it is built at each render from the point, the current lists and the currency setting.
 */
import { Inbox, NotebookPen, PackageMinus, Percent, Scale, Undo2, WalletMinimal, X } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { formaterHeure } from "@/core/settings/dates";
import { sansCoupure } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { auteursVigilance, GRAVITES_VIGILANCE, texteVigilance } from "@/domain/reports/textesVigilance";
import type { PointVigilance } from "@/domain/reports/vigilance";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import type { Icone } from "@/ui/theme/classes";

/**
 * The Record type asks for an icon for each type of point, so adding a type without one here fails
 * to compile.
 */
const ICONES_VIGILANCE: Readonly<Record<PointVigilance["type"], Icone>> = {
  annulation: X,
  remise: Percent,
  retour: Undo2,
  ecart: Scale,
  sortie: WalletMinimal,
  ardoise: NotebookPen,
  tiroir: Inbox,
  perte: PackageMinus,
};

/** One operation that a manager should know about: what, when, who, and how serious. */
export function LigneVigilance({ point }: { point: PointVigilance }) {
  const donnees = useListes();
  const { monnaie } = useReglagesCourants();
  const { libelle, ton } = GRAVITES_VIGILANCE[point.gravite];
  // The neutral tone becomes undefined for the icon tile, which then falls back on its own
  // default. The badge still receives the neutral tone, but without its dot.
  const grave = ton === "neutre" ? undefined : ton;
  return (
    <li className="flex items-center gap-3 px-4 py-3">
      <TuileIcone icone={ICONES_VIGILANCE[point.type]} ton={grave} className="size-9" />
      <div className="min-w-0 flex-1">
        <p className="text-sm font-medium wrap-anywhere">
          {sansCoupure(texteVigilance(point, donnees, monnaie))}
        </p>
        <p className="text-xs leading-4.5 text-encre-3 wrap-anywhere">
          {sansCoupure(joindre(formaterHeure(point.creeLe), auteursVigilance(point, donnees)))}
        </p>
      </div>
      <Pastille ton={ton} point={!!grave}>
        {libelle}
      </Pastille>
    </li>
  );
}
