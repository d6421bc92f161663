import type { ReactNode } from "react";
import { type ActionMenu, MenuActions } from "@/ui/blocks/ActionsPage";
import { Bouton } from "@/ui/blocks/Bouton";

interface Proprietes {
  /** The choice of the week or the month. */
  choix: ReactNode;
  autres: readonly ActionMenu[];
  /** The main button. */
  children?: ReactNode;
}

/** What is shown of the time that passes, and what is done with it. On a narrow screen all but the main action fold. */
export const BarrePeriode = ({ choix, autres, children }: Proprietes) => (
  <div className="flex flex-wrap items-center gap-2.5">
    <div className="mr-auto min-w-0">{choix}</div>
    <MenuActions actions={autres} className="md:hidden" />
    {autres.map(({ libelle, icone, inactif, agir }) => (
      <Bouton key={libelle} icone={icone} disabled={inactif} onClick={agir} className="max-md:hidden">
        {libelle}
      </Bouton>
    ))}
    {children}
  </div>
);
