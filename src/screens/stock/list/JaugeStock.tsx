/*
 * Draws a thin decorative bar for a stock level, coloured by status and hidden from screen
 * readers.
 */
import type { EtatStockArticle } from "@/domain/stock/niveaux";
import { classes } from "@/ui/theme/classes";

const COULEURS = { ok: "bg-succes", bas: "bg-alerte", epuise: "bg-danger", aCompter: "bg-info" } as const;

/** A level against three times its threshold. */
export function JaugeStock({
  etat: { article, quantite, statut },
  className,
}: {
  etat: EtatStockArticle;
  className?: string;
}) {
  // Without a threshold, 24 units fill the bar.
  const echelle = article.seuil ? Math.max(3 * article.seuil, 1) : 24;
  // With a threshold of 10 the scale is 30: 15 fills half, 0.5 is raised to 4% to stay visible,
  // zero or less is empty.
  const part = quantite > 0 ? Math.min(1, Math.max(0.04, quantite / echelle)) : 0;
  return (
    <span
      aria-hidden="true"
      className={classes("block h-1 overflow-hidden rounded-full bg-surface-3", className)}
    >
      <span
        className={classes("block h-full rounded-full", COULEURS[statut])}
        style={{ width: `${part * 100}%` }}
      />
    </span>
  );
}
