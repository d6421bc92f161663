import { createContext, type ReactNode, use, useState } from "react";
import { createPortal } from "react-dom";
import { useEcranLarge } from "@/ui/theme/ecranLarge";

/** The end of the line of tabs above a list, where it has room for its search and its filters. */
export const ContexteFinDeLigne = createContext<HTMLElement | null>(null);

/** Filters and buttons of what a tab shows: on the line of the tabs where it has room, else in their place. */
export function FinDeLigne({ children }: { children: ReactNode }) {
  const fin = use(ContexteFinDeLigne);
  const ligne = <div className="flex flex-wrap items-center gap-2 lg:justify-end">{children}</div>;
  return fin ? createPortal(ligne, fin) : ligne;
}

interface Proprietes {
  onglets: ReactNode;
  /** What the tabs show. A `Tableau` in it has its tools on their line. */
  children: ReactNode;
}

export function LigneOnglets({ onglets, children }: Proprietes) {
  const large = useEcranLarge();
  const [fin, setFin] = useState<HTMLElement | null>(null);
  return (
    <>
      <div className="flex min-w-0 flex-wrap items-center gap-2">
        {onglets}
        {large && <div ref={setFin} className="@container min-w-72 flex-1 empty:hidden" />}
      </div>
      <ContexteFinDeLigne value={large ? fin : null}>{children}</ContexteFinDeLigne>
    </>
  );
}
