/*
 * Decorated side panel that frames the content given by a sign-in screen between the logo and a
 * footer line, with a companion list of selling points to put inside it. The gradients, the dot
 * pattern and the large letter sit in one absolute layer that is hidden from assistive technology
 * and lets clicks through. The logo, content and footer come after that layer and are positioned
 * too, which makes them paint above it.
 */
import type { ReactNode } from "react";
import { LogoMarque } from "@/ui/blocks/LogoMarque";
import type { Icone } from "@/ui/theme/classes";

/** One letter at the size of the panel, drawn rather than written so that nothing reads it. */
const Monogramme = () => (
  <svg
    aria-hidden="true"
    viewBox="0 0 100 100"
    className="absolute -right-24 -bottom-24 size-104 fill-encre opacity-2"
  >
    <path d="M4 100V0h20l26 48L76 0h20v100H77V36L57 73H43L23 36v64Z" />
  </svg>
);

interface ProprietesPanneau {
  /**
   * Placed in the middle: the column spreads its three blocks over the full height of the screen.
   */
  children: ReactNode;
  /**
   * Laid out as a wrapping row, so several small items can be passed side by side in a fragment.
   */
  pied: ReactNode;
}

/** Side panel of the ways in, on large screens. It is dark in both themes. */
export const PanneauMarque = ({ children, pied }: ProprietesPanneau) => (
  <aside
    data-theme="sombre"
    className="relative flex h-dvh flex-col justify-between gap-8 overflow-hidden border-r border-trait bg-surface p-12 text-encre max-lg:hidden lg:sticky lg:top-0 lg:col-span-5"
  >
    <div aria-hidden="true" className="pointer-events-none absolute inset-0">
      <div className="absolute inset-0 bg-[radial-gradient(circle_at_0_0,--alpha(var(--laiton)/20%),transparent_34rem),radial-gradient(circle_at_100%_100%,--alpha(var(--info)/20%),transparent_34rem)]" />
      <div className="absolute inset-0 bg-[radial-gradient(var(--trait-fort)_1px,transparent_1px)] mask-b-from-0% mask-b-to-70% bg-size-[24px_24px] opacity-40" />
      <Monogramme />
    </div>
    <LogoMarque taille="lg" className="relative" />
    <div className="relative">{children}</div>
    <div className="relative flex flex-wrap items-center gap-x-5 gap-y-2 text-petit text-encre-3">{pied}</div>
  </aside>
);

export interface Atout {
  icone: Icone;
  /**
   * Also the React key, so two entries of one list can't share a title.
   */
  titre: string;
  /**
   * Its presence changes the title as well: with a text the title is bold, without one it takes
   * the quieter colour of a plain line.
   */
  texte?: string;
}

export const ListeAtouts = ({ atouts }: { atouts: readonly Atout[] }) => (
  <ul className="mt-10 flex flex-col gap-6">
    {atouts.map(({ icone: Symbole, titre, texte }) => (
      <li key={titre} className="flex items-center gap-4">
        <span className="grid size-11 shrink-0 place-items-center rounded-xl bg-surface-2 text-laiton ring-1 ring-trait ring-inset">
          <Symbole className="size-5" />
        </span>
        <div className="max-w-84">
          <p className={texte ? "text-titre font-semibold" : "text-encre-2"}>{titre}</p>
          {texte && <p className="mt-0.5 text-petit leading-5 text-encre-2">{texte}</p>}
        </div>
      </li>
    ))}
  </ul>
);
