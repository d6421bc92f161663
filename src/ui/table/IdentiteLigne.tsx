import type { ReactNode } from "react";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  /** A picture, initials: 2 rem wide. */
  image?: ReactNode;
  nom: ReactNode;
  /** Badges beside the name. */
  marques?: ReactNode;
  detail?: ReactNode;
  /** Gone, or out of use. */
  eteinte?: boolean;
}

/** What a row is about, in the height of one row. */
export const IdentiteLigne = ({ image, nom, marques, detail, eteinte }: Proprietes) => (
  <span className={classes("flex min-w-0 items-center gap-3 py-1", eteinte && "opacity-60")}>
    {image}
    <span className="min-w-0">
      <span className="flex flex-wrap items-center gap-x-2 leading-4.5 [&_.pastille]:h-4.5 [&_.pastille]:px-2">
        <span className="line-clamp-3 wrap-anywhere">{nom}</span>
        {marques}
      </span>
      {detail && (
        <span className="line-clamp-1 text-xs leading-4 font-normal wrap-anywhere text-encre-3 max-sm:line-clamp-2">
          {detail}
        </span>
      )}
    </span>
  </span>
);
