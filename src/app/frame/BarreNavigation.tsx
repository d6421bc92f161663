import { Ellipsis, Lock } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { NavLink, useLocation } from "react-router";
import { traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { LogoMarque } from "@/ui/blocks/LogoMarque";
import { classes } from "@/ui/theme/classes";
import type { Compteurs } from "./compteursNavigation";
import type { LienNavigation } from "./routesNavigation";

/** Count on the corner of an entry's icon. */
function PastilleNavigation({ n = 0, vert }: { n?: number; vert?: boolean }) {
  if (!n) return null;
  return (
    <span
      className={classes(
        "chiffres absolute -top-0.5 left-1/2 ml-2 grid h-4.5 min-w-4.5 place-items-center rounded-full px-1 text-2xs leading-none font-bold ring-2 ring-surface",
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
  "flex min-w-0 flex-col items-center justify-center gap-1 rounded-xl text-center leading-3 font-medium text-encre-3 -outline-offset-2 transition-colors duration-150 hover:bg-surface-2 hover:text-encre aria-[current=page]:bg-laiton/10 aria-[current=page]:text-laiton";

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
      <span className="max-w-full hyphens-auto wrap-anywhere">{libelle}</span>
    </NavLink>
  );
}

/** Wide screens. Entries draw closer together before the rail begins to scroll. */
export function RailNavigation({
  liens,
  compteurs,
  onVerrouiller,
}: ProprietesNavigation & { onVerrouiller: () => void }) {
  const liste = useRef<HTMLDivElement>(null);
  const { pathname } = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the current entry changes with the path
  useEffect(() => {
    liste.current?.querySelector("[aria-current=page]")?.scrollIntoView({ block: "nearest" });
  }, [pathname]);
  return (
    <nav
      aria-label={traduire("Navigation principale")}
      className="flex w-22 shrink-0 flex-col items-center border-r border-trait bg-surface max-md:hidden"
    >
      <LogoMarque avecNom={false} className="h-16 shrink-0" />
      <div
        ref={liste}
        className="sans-barre flex min-h-0 w-full flex-1 scroll-py-5 flex-col overflow-y-auto overscroll-contain mask-b-from-[calc(100%-1.25rem)] px-1 pt-1 pb-5 text-2xs"
      >
        {liens.map((lien) => (
          <EntreeNavigation
            key={lien.vers}
            lien={lien}
            compteurs={compteurs}
            className="max-h-15 min-h-11 shrink-0 grow py-0.5"
          />
        ))}
      </div>
      <BoutonIcone
        icone={Lock}
        libelle={traduire("Verrouiller la session")}
        onClick={onVerrouiller}
        className="mb-2 size-11"
      />
    </nav>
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
      className="grid shrink-0 auto-cols-fr grid-flow-col gap-1 border-t border-trait bg-surface px-1.5 pt-1.5 pb-[max(0.375rem,env(safe-area-inset-bottom))] text-[clamp(0.6rem,2.7vw,0.6875rem)] md:hidden"
    >
      {visibles.map((lien) => (
        <EntreeNavigation key={lien.vers} lien={lien} compteurs={compteurs} className="h-13" />
      ))}
      {cachees.length > 0 && (
        <button
          type="button"
          aria-haspopup="dialog"
          aria-current={dansCachees ? "page" : undefined}
          onClick={() => setToutes(true)}
          className={classes(ENTREE, "h-13")}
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
