import { teinteCouleur } from "@/domain/catalogue/variantes";
import { classes } from "@/ui/theme/classes";

/** The colour that a name stands for; a dashed circle for a name typed freely. */
export function PastilleCouleur({ couleur, className = "size-4" }: { couleur: string; className?: string }) {
  const teinte = teinteCouleur(couleur);
  return (
    <span
      aria-hidden="true"
      style={{ background: teinte }}
      className={classes(
        "inline-block shrink-0 rounded-full border",
        teinte ? "border-encre/15" : "border-dashed border-encre-3",
        className,
      )}
    />
  );
}
