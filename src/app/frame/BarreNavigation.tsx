import { Ellipsis, Lock } from "lucide-react";
import { useState } from "react";
import { NavLink, useLocation } from "react-router";
import { traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { LogoMarque } from "@/ui/blocks/LogoMarque";
import { classes } from "@/ui/theme/classes";
import type { Compteurs } from "./compteursNavigation";
import type { LienNavigation } from "./routesNavigation";

/** Count on the corner of an entry's icon. */
export function PastilleNavigation({ n = 0, vert }: { n?: number; vert?: boolean }) {
  if (!n) return null;
  return (
    <span
      className={classes(
        "chiffres absolute -top-1.5 left-1/2 ml-1.5 grid h-4.5 min-w-4.5 place-items-center rounded-full px-1 text-[10px] leading-none font-bold ring-2 ring-surface",
        vert ? "bg-succes text-white sombre:text-[#05241a]" : "bg-laiton text-laiton-encre",
      )}
    >
      {n > 99 ? "99+" : n}
    </span>
  );
}

interface ProprietesNavigation {
  liens: readonly LienNavigation[];
  compteurs: Compteurs;
}

const ENTREE =
  "flex flex-col items-center justify-center gap-1 rounded-xl text-center text-[11px] leading-3 font-medium text-encre-3 -outline-offset-2 transition-colors duration-150 hover:bg-surface-2 hover:text-encre aria-[current=page]:bg-laiton/10 aria-[current=page]:text-laiton";

function EntreeNavigation({
  lien: { vers, libelle, icone: Symbole },
  compteurs,
  className,
  onClick,
}: {
  lien: LienNavigation;
  compteurs: Compteurs;
  className?: string;
  onClick?: () => void;
}) {
  return (
    <NavLink to={vers} onClick={onClick} className={classes(ENTREE, className)}>
      <span className="relative flex w-full justify-center">
        <Symbole className="size-5" />
        <PastilleNavigation n={compteurs[vers]} vert={vers === "/salle"} />
      </span>
      <span className="max-w-full wrap-anywhere hyphens-auto">{libelle}</span>
    </NavLink>
  );
}

/** Wide screens. Entries draw closer together before the rail begins to scroll. */
export function RailNavigation({
  liens,
  compteurs,
  onVerrouiller,
}: ProprietesNavigation & { onVerrouiller: () => void }) {
  return (
    <div className="flex w-21 shrink-0 flex-col items-center border-r border-trait bg-surface max-md:hidden">
      <LogoMarque avecNom={false} className="py-3.5" />
      <nav
        aria-label={traduire("Navigation principale")}
        className="sans-barre flex min-h-0 w-full flex-1 flex-col gap-0.5 overflow-y-auto overscroll-contain px-1.5 pt-1 pb-2"
      >
        {liens.map((lien) => (
          <EntreeNavigation
            key={lien.vers}
            lien={lien}
            compteurs={compteurs}
            className="max-h-15 min-h-11.5 flex-1 px-0.5 py-1"
          />
        ))}
      </nav>
      <BoutonIcone
        icone={Lock}
        libelle={traduire("Verrouiller la session")}
        onClick={onVerrouiller}
        className="my-3 size-11"
      />
    </div>
  );
}

/** Entries that the bottom bar of a phone has room for. */
const PLACES = 5;

export function BarreBasse({ liens, compteurs }: ProprietesNavigation) {
  const [toutes, setToutes] = useState(false);
  const { pathname } = useLocation();
  if (liens.length < 2) return null;
  const visibles = liens.length > PLACES ? liens.slice(0, PLACES - 1) : liens;
  const cachees = liens.slice(visibles.length);
  const dansCachees = cachees.some(({ vers }) => pathname.startsWith(vers));
  return (
    <nav
      aria-label={traduire("Navigation principale")}
      className="grid shrink-0 auto-cols-fr grid-flow-col gap-1 border-t border-trait bg-surface px-1.5 pt-1.5 pb-[max(0.375rem,env(safe-area-inset-bottom))] md:hidden"
    >
      {visibles.map((lien) => (
        <EntreeNavigation key={lien.vers} lien={lien} compteurs={compteurs} className="h-13 min-w-0" />
      ))}
      {cachees.length > 0 && (
        <button
          type="button"
          aria-haspopup="dialog"
          aria-current={dansCachees ? "page" : undefined}
          onClick={() => setToutes(true)}
          className={classes(ENTREE, "h-13 min-w-0")}
        >
          <Ellipsis className="size-5" />
          {traduire("Plus")}
        </button>
      )}
      {toutes && (
        <Fenetre titre={traduire("Toutes les rubriques")} onFermer={() => setToutes(false)}>
          <div className="grid grid-cols-3 gap-2">
            {liens.map((lien) => (
              <EntreeNavigation
                key={lien.vers}
                lien={lien}
                compteurs={compteurs}
                className="h-19 border border-trait px-1 text-xs"
                onClick={() => setToutes(false)}
              />
            ))}
          </div>
        </Fenetre>
      )}
    </nav>
  );
}
