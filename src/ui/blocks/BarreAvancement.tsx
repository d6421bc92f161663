import { classes } from "@/ui/theme/classes";

interface Proprietes {
  /** Accessible name. */
  libelle: string;
  fait: number;
  total: number;
  className?: string;
}

/** How far something has come. */
export function BarreAvancement({ libelle, fait, total, className }: Proprietes) {
  const pourcentage = total ? Math.min(100, Math.floor((fait / total) * 100)) : 0;
  return (
    <div
      role="progressbar"
      aria-label={libelle}
      aria-valuenow={pourcentage}
      className={classes("h-2 overflow-hidden rounded-full bg-surface-3", className)}
    >
      <div style={{ width: `${pourcentage}%` }} className="h-full rounded-full bg-laiton" />
    </div>
  );
}
