import { SlidersHorizontal } from "lucide-react";
import { type ReactNode, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { MenuDeroulant } from "@/ui/blocks/MenuDeroulant";
import { ChampRecherche } from "@/ui/forms/Saisie";

export interface Outils {
  recherche: { valeur: string; onChange: (texte: string) => void; placeholder: string };
  /** Fields and tabs that narrow the rows: beside the search, or on a phone behind a button. */
  filtres?: ReactNode;
  /** They narrow them now. */
  filtre?: boolean;
  /** What stands at the end of the line. */
  actions?: ReactNode;
}

interface Proprietes extends Outils {
  /** The choice of the order, on a phone. */
  tri?: ReactNode;
}

/** Above the rows, in one line on a phone: what one came for is the rows. */
export function OutilsTableau({ recherche, filtres, filtre, actions, tri }: Proprietes) {
  const [ouvert, setOuvert] = useState(false);
  const libelle = tri ? traduire("Filtrer et trier") : traduire("Filtrer");
  return (
    <div className="flex items-center gap-2 border-b border-trait p-3 max-sm:p-2 sm:flex-wrap">
      <ChampRecherche {...recherche} className="min-w-0 flex-1 sm:basis-56" />
      <div className="hidden sm:contents sm:*:max-w-full">{filtres}</div>
      {(filtres || tri) && (
        <MenuDeroulant
          ouvert={ouvert}
          onFermer={() => setOuvert(false)}
          libelle={libelle}
          role="group"
          className="sm:hidden"
          bouton={
            <BoutonIcone
              icone={SlidersHorizontal}
              libelle={libelle}
              variante={filtre ? "principal" : "secondaire"}
              aria-expanded={ouvert}
              onClick={() => setOuvert(!ouvert)}
              className="size-11"
            />
          }
        >
          <div className="flex flex-col gap-2 p-1.5">
            {filtres}
            {tri}
          </div>
        </MenuDeroulant>
      )}
      {actions}
    </div>
  );
}
