/*
 * Lays out one titled part of a form: a heading row that wraps on narrow screens, with optional
 * icon, description and actions, then the fields below.
 */
import type { ReactNode } from "react";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { classes, type Icone } from "@/ui/theme/classes";

interface ProprietesSection {
  /** For the index of a long form. */
  id?: string;
  titre: ReactNode;
  description?: ReactNode;
  icone?: Icone;
  actions?: ReactNode;
  children: ReactNode;
  className?: string;
}

/**
 * Sections must be siblings in one parent: `first:` and `last:` drop the outer rule and padding by
 * position, so a wrapper around each would remove every separating line.
 */
export const SectionFormulaire = ({
  id,
  titre,
  description,
  icone: Symbole,
  actions,
  children,
  className,
}: ProprietesSection) => (
  <section
    id={id}
    className={classes(
      "flex scroll-mt-14 flex-col gap-4 border-t border-trait py-5 first:border-t-0 first:pt-0 last:pb-0",
      className,
    )}
  >
    <div className="flex flex-wrap items-center gap-3">
      {Symbole && <TuileIcone icone={Symbole} ton="laiton" className="size-8" />}
      <div className="min-w-48 flex-1">
        <h3 className="text-xs font-semibold tracking-wider text-encre-2 uppercase">{titre}</h3>
        {description && <p className="mt-0.5 text-xs leading-4.5 text-encre-3">{description}</p>}
      </div>
      {actions}
    </div>
    {children}
  </section>
);
