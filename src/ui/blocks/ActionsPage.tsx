import { Ellipsis, MessageCircle } from "lucide-react";
import { type ReactNode, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { classes, type Icone } from "@/ui/theme/classes";
import { Bouton, BoutonIcone } from "./Bouton";
import { MenuDeroulant } from "./MenuDeroulant";

export interface ActionMenu {
  libelle: string;
  icone: Icone;
  aide?: string;
  inactif?: boolean;
  agir: () => void;
}

/** Opens a prepared message outside the application. */
export const actionWhatsApp = (libelle: string, lien: string): ActionMenu => ({
  libelle,
  icone: MessageCircle,
  agir: () => window.open(lien, "_blank", "noopener"),
});

interface Proprietes {
  libelle?: string;
  icone?: Icone;
  actions: readonly ActionMenu[];
  /** The button says what it is for, where a screen is wide enough. */
  nomme?: boolean;
  className?: string;
}

/** What is done now and then, under one button. */
export function MenuActions({
  libelle = traduire("Autres actions"),
  icone = Ellipsis,
  actions,
  nomme = false,
  className,
}: Proprietes) {
  const [ouvert, setOuvert] = useState(false);
  if (!actions.length) return null;
  const bouton = { icone, "aria-expanded": ouvert, onClick: () => setOuvert(!ouvert) };
  return (
    <MenuDeroulant
      ouvert={ouvert}
      onFermer={() => setOuvert(false)}
      libelle={libelle}
      largeur="18rem"
      className={classes("grow-0!", className)}
      bouton={
        nomme ? (
          <Bouton {...bouton}>{libelle}</Bouton>
        ) : (
          <BoutonIcone {...bouton} libelle={libelle} variante="secondaire" className="size-11" />
        )
      }
    >
      {actions.map(({ libelle: texte, icone: Symbole, aide, inactif, agir }) => (
        <button
          key={texte}
          type="button"
          role="menuitem"
          disabled={inactif}
          className="flex min-h-11 w-full items-center gap-3 rounded-lg px-2.5 py-2 text-left text-sm hover:bg-surface-2 disabled:opacity-45"
          onClick={() => {
            setOuvert(false);
            agir();
          }}
        >
          <Symbole className="size-4.5 text-encre-3" />
          <span className="min-w-0">
            {texte}
            {aide && <span className="block text-xs text-encre-3">{aide}</span>}
          </span>
        </button>
      ))}
    </MenuDeroulant>
  );
}

/** Of a card in a list: the one thing to do next, and all else in a menu. */
export const ActionsCarte = ({ actions: [suivante, ...autres] }: { actions: readonly ActionMenu[] }) =>
  suivante && (
    <div className="mt-3 flex gap-2">
      <Bouton
        variante="principal"
        icone={suivante.icone}
        disabled={suivante.inactif}
        onClick={suivante.agir}
        className="max-sm:flex-1"
      >
        {suivante.libelle}
      </Bouton>
      <MenuActions actions={autres} />
    </div>
  );

/** The papers and messages of a booking, in one row under its figures: each below its icon. */
export const RangeePapiers = ({ children }: { children: ReactNode }) => (
  <div className="flex gap-2 empty:hidden *:h-auto *:min-w-0 *:flex-1 *:flex-col *:gap-1 *:px-1 *:py-2 *:text-center *:text-xs *:whitespace-normal">
    {children}
  </div>
);

/** Where an empty list says to begin, the best way first. */
export const PremieresActions = ({ actions }: { actions: readonly ActionMenu[] }) => (
  <div className="flex flex-wrap justify-center gap-2">
    {actions.map(({ libelle, icone, agir }, rang) => (
      <Bouton key={libelle} icone={icone} variante={rang ? "secondaire" : "principal"} onClick={agir}>
        {libelle}
      </Bouton>
    ))}
  </div>
);

interface ProprietesActionsPage {
  actions: readonly ActionMenu[];
  /** On a phone the main one stands in a `BarreAction`. */
  barre?: boolean;
}

/** The main action of a page on a phone: above the navigation, where the thumb is. */
export const BarreAction = ({ libelle, icone, inactif, agir }: ActionMenu) => (
  <div className="barre-action sticky bottom-0 z-20 -mx-4 mt-auto border-t border-trait bg-surface px-4 py-2 sm:hidden">
    <Bouton
      variante="principal"
      taille="lg"
      icone={icone}
      disabled={inactif}
      onClick={agir}
      className="w-full"
    >
      {libelle}
    </Bouton>
  </div>
);

/** A tablet has room for the last of many. */
const TABLETTE = { nombre: 3, gardees: 2 };

/** The buttons of a page, for its heading, the main one last. On a phone the others fold into a menu. */
export function ActionsPage({ actions, barre = false }: ProprietesActionsPage) {
  const repliees = actions.length - 1;
  const rares = actions.length > TABLETTE.nombre ? actions.length - TABLETTE.gardees : 0;
  return (
    <>
      <MenuActions actions={actions.slice(0, -1)} className="sm:hidden" />
      <MenuActions actions={actions.slice(0, rares)} className="max-sm:hidden xl:hidden" />
      {actions.map(({ libelle, icone, inactif, agir }, rang) => (
        <Bouton
          key={libelle}
          icone={icone}
          variante={rang === repliees ? "principal" : "secondaire"}
          disabled={inactif}
          onClick={agir}
          className={classes((barre || rang < repliees) && "max-sm:hidden", rang < rares && "max-xl:hidden")}
        >
          {libelle}
        </Bouton>
      ))}
    </>
  );
}
