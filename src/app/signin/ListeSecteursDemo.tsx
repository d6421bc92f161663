/*
 * Lists the available sectors as buttons and launches the demonstration of the one that is
 * pressed. The caller says which sector is running; that entry is highlighted, marked as current
 * for assistive technology and does nothing when pressed. For another entry, the restart must
 * first be allowed, then `lancerDemo` records the sector and reloads the page.
 */
import { ArrowRight } from "lucide-react";
import { SECTEURS, secteurDisponible } from "@/core/access/tables/secteurs";
import { peutRedemarrer } from "@/core/device/redemarrage";
import { traduire } from "@/core/i18n/traduire";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { classes } from "@/ui/theme/classes";
import { ICONES_SECTEURS } from "@/ui/theme/icones";
import { lancerDemo } from "./parametresDemarrage";

interface ProprietesListeSecteurs {
  /** The sector that is running. */
  actuel?: string;
  className?: string;
}

/**
 * The filter is the same test that the start-up address goes through, so a sector that can't be
 * launched by link isn't offered here either.
 */
export const ListeSecteursDemo = ({ actuel, className }: ProprietesListeSecteurs) => (
  <ul aria-label={traduire("Secteur de la démonstration")} className={classes("grid gap-2", className)}>
    {SECTEURS.filter(secteurDisponible).map(({ id, nom, exemples }) => {
      // Without `actuel` this is false for each sector, so all those listed can be launched. In
      // the click handler it comes first in the chain, so the running sector doesn't even ask
      // whether a restart is possible.
      const enCours = id === actuel;
      // A sector without an icon in the table is still listed, just without its tile.
      const Symbole = ICONES_SECTEURS[id];
      return (
        <li key={id} className="min-w-0">
          <button
            type="button"
            aria-current={enCours || undefined}
            onClick={async () => !enCours && (await peutRedemarrer()) && lancerDemo(id)}
            className={classes(
              "group flex h-full w-full items-center gap-3 rounded-xl border p-3 text-left transition-colors duration-150",
              enCours
                ? "border-laiton bg-laiton/7"
                : "border-trait bg-surface hover:border-trait-fort hover:bg-surface-2",
            )}
          >
            {Symbole && <TuileIcone icone={Symbole} ton={enCours ? "laiton" : undefined} />}
            <span className="min-w-0 flex-1">
              <span className="block font-semibold">{nom}</span>
              <span className="mt-0.5 block text-xs leading-4.5 text-encre-2">{exemples}</span>
            </span>
            {enCours ? (
              <Pastille ton="laiton">{traduire("En cours")}</Pastille>
            ) : (
              <ArrowRight className="size-4 text-encre-3 transition-transform group-hover:translate-x-0.5" />
            )}
          </button>
        </li>
      );
    })}
  </ul>
);
