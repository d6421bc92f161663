import { SlidersHorizontal } from "lucide-react";
import { type ReactNode, use, useState } from "react";
import { createPortal } from "react-dom";
import { traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { ContexteFinDeLigne } from "@/ui/blocks/LigneOnglets";
import { MenuDeroulant } from "@/ui/blocks/MenuDeroulant";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { classes } from "@/ui/theme/classes";

export interface Outils {
  recherche: { valeur: string; onChange: (texte: string) => void; placeholder: string };
  /** Fields and tabs that narrow the rows: beside the search, or on a phone behind a button. */
  filtres?: ReactNode;
  /** They stay behind it everywhere: other buttons need the room. */
  filtresReplies?: boolean;
  /** They narrow them now. */
  filtre?: boolean;
  /** How many there are, and what they come to: before the search. */
  bilan?: string;
  /** What stands at the end of the line. */
  actions?: ReactNode;
}

interface Proprietes extends Outils {
  /** The choice of the order, on a phone. */
  tri?: ReactNode;
}

interface ProprietesFiltres {
  libelle?: string;
  /** They narrow what shows now. */
  filtre?: boolean;
  className?: string;
  children: ReactNode;
}

/** What narrows a list, behind one button. */
export function BoutonFiltres({
  libelle = traduire("Filtrer"),
  filtre,
  className,
  children,
}: ProprietesFiltres) {
  const [ouvert, setOuvert] = useState(false);
  return (
    <MenuDeroulant
      ouvert={ouvert}
      onFermer={() => setOuvert(false)}
      libelle={libelle}
      role="group"
      className={className}
      bouton={
        <BoutonIcone
          icone={SlidersHorizontal}
          libelle={libelle}
          variante="secondaire"
          aria-expanded={ouvert}
          onClick={() => setOuvert(!ouvert)}
          className={classes("size-11", filtre && "border-laiton bg-laiton/10 text-laiton")}
        />
      }
    >
      <div className="flex flex-col gap-2 p-1.5">{children}</div>
    </MenuDeroulant>
  );
}

/** Above the rows, in one line: what one came for is the rows. They stand on the line of the tabs where it has room. */
export function OutilsTableau(outilsVoulus: Proprietes) {
  const { recherche, filtres, filtresReplies = false, filtre, bilan, actions, tri } = outilsVoulus;
  const finDeLigne = use(ContexteFinDeLigne);
  const outils = (
    <div className="flex items-center gap-2 max-sm:flex-wrap">
      {bilan && <p className="text-petit text-encre-2 max-sm:w-full sm:px-2">{bilan}</p>}
      <ChampRecherche {...recherche} className="min-w-0 flex-1" />
      {!filtresReplies && <div className="hidden @3xl:contents">{filtres}</div>}
      {(filtres || tri) && (
        <BoutonFiltres
          libelle={tri ? traduire("Filtrer et trier") : undefined}
          filtre={filtre}
          className={classes(!filtresReplies && (filtres ? "@3xl:hidden" : "sm:hidden"))}
        >
          {filtres}
          {tri}
        </BoutonFiltres>
      )}
      {actions}
    </div>
  );
  return finDeLigne ? (
    createPortal(outils, finDeLigne)
  ) : (
    <div className="@container border-b border-trait p-2">{outils}</div>
  );
}
