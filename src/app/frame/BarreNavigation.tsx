/*
 * Draws the main navigation twice from the same links and counts: a vertical rail for wide screens
 * and a bottom bar for narrow ones, with CSS hiding whichever doesn't fit. Both hand the links to
 * Rubriques, which splits them into those shown directly and those behind a "Plus" button that
 * opens a dialog. The rail measures how many places it has, while the bar has a fixed number.
 * Counts are looked up by the path of a link, so the keys of Compteurs have to match `vers`.
 */
import { Ellipsis, Lock } from "lucide-react";
import { type RefObject, useLayoutEffect, useRef, useState } from "react";
import { Link, matchPath, useLocation } from "react-router";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { LogoMarque } from "@/ui/blocks/LogoMarque";
import { taillerem } from "@/ui/table/useRangsVisibles";
import { classes } from "@/ui/theme/classes";
import type { Compteurs } from "./compteursNavigation";
import type { LienNavigation } from "./routesNavigation";

/** Count on the corner of an entry's icon. */
function PastilleNavigation({ n = 0, vert }: { n?: number; vert?: boolean }) {
  // Zero draws nothing, and so does a path without a count, since undefined becomes 0 through the
  // default.
  if (!n) return null;
  return (
    <span
      className={classes(
        "chiffres absolute -top-1 left-1/2 ml-3 grid h-4.5 min-w-4.5 place-items-center rounded-full px-1 text-2xs leading-none font-bold ring-2 ring-surface",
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

/**
 * With `end: false` a path also matches the screens below it, so "/salle" is current at
 * "/salle/12" but not at "/salles". A link may name a second path in `ouvre` that marks it too;
 * without one, `vers` is merely tested twice.
 */
const estOuverte = ({ vers, ouvre }: LienNavigation, chemin: string) =>
  [vers, ouvre?.vers ?? vers].some((path) => matchPath({ path, end: false }, chemin));

function EntreeNavigation({
  lien,
  compteurs,
  className,
  onClick,
}: {
  lien: LienNavigation;
  compteurs: Compteurs;
  className?: string;
  /**
   * Runs along with the navigation of the link itself; the dialog uses it to close.
   */
  onClick?: () => void;
}) {
  const { vers, libelle, icone: Symbole } = lien;
  const { pathname } = useLocation();
  return (
    <Link
      to={vers}
      aria-current={estOuverte(lien, pathname) ? "page" : undefined}
      onClick={onClick}
      className={classes(ENTREE, className)}
    >
      <span className="relative">
        <Symbole className="size-5" />
        <PastilleNavigation n={compteurs[vers]} vert={vers === "/salle"} />
      </span>
      <span className="line-clamp-2 max-w-full pb-px hyphens-auto wrap-anywhere">{libelle}</span>
    </Link>
  );
}

/** As many entries as there are places; the last place then leads to all of them. */
function Rubriques({
  liens,
  compteurs,
  places,
  className,
}: ProprietesNavigation & { places: number; className: string }) {
  // The dialog depends on this state alone, so it stays open even if the rail grows meanwhile and
  // the "Plus" button goes away.
  const [toutes, setToutes] = useState(false);
  const { pathname } = useLocation();
  // When there are too many links, one place is given up for the "Plus" button: 7 links in 5
  // places show 4 entries and the button, while 5 links show all 5. At least one entry remains
  // even when the measured number of places is 0.
  const visibles = liens.length > places ? liens.slice(0, Math.max(1, places - 1)) : liens;
  // Whatever follows the visible prefix, so no link is lost or shown twice outside the dialog. The
  // button carries the sum of their counts, so that work waiting behind it still shows.
  const cachees = liens.slice(visibles.length);
  // The "Plus" button is marked as current when the open screen belongs to a hidden entry;
  // otherwise nothing in the bar would show where one is.
  const dansCachees = cachees.some((lien) => estOuverte(lien, pathname));
  return (
    <>
      {visibles.map((lien) => (
        <EntreeNavigation key={lien.vers} lien={lien} compteurs={compteurs} className={className} />
      ))}
      {cachees.length > 0 && (
        <button
          type="button"
          aria-haspopup="dialog"
          aria-current={dansCachees ? "page" : undefined}
          onClick={() => setToutes(true)}
          className={classes(ENTREE, className)}
        >
          <span className="relative">
            <Ellipsis className="size-5" />
            <PastilleNavigation n={sommeDe(cachees, ({ vers }) => compteurs[vers] ?? 0)} />
          </span>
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
    </>
  );
}

/** Height of an entry of the rail, some of whose labels take two lines, in rem. */
const HAUTEUR_ENTREE = 2.9;

/** Entries that the height of the rail has room for. */
function usePlaces(refRail: RefObject<HTMLElement | null>): number {
  // Infinity until the first measurement, which makes Rubriques show every link.
  const [places, setPlaces] = useState(Number.POSITIVE_INFINITY);
  // A layout effect, so that the measured number replaces Infinity before the browser paints and
  // the surplus entries don't flash.
  useLayoutEffect(() => {
    const rail = refRail.current;
    if (!rail) return;
    // Rounded down, so that a partly fitting entry counts as none: with a rem of 16 px an entry
    // takes 46.4 px, and 600 px give 12 places. A rail hidden by CSS measures 0.
    const mesurer = () => setPlaces(Math.floor(rail.clientHeight / (HAUTEUR_ENTREE * taillerem())));
    mesurer();
    // Window resizing and the rail's switch between hidden and shown both change its size, and so
    // measure again. The list gets its height from the column rather than from its entries, so
    // showing fewer of them doesn't set off another round.
    const observateur = new ResizeObserver(mesurer);
    observateur.observe(rail);
    return () => observateur.disconnect();
  }, [refRail]);
  return places;
}

/** Wide screens. */
export function RailNavigation({
  liens,
  compteurs,
  onVerrouiller,
}: ProprietesNavigation & { onVerrouiller: () => void }) {
  // Refers to the list between the logo and the lock button, not to the whole rail, so that only
  // the height left for entries is divided up.
  const liste = useRef<HTMLDivElement>(null);
  const places = usePlaces(liste);
  return (
    <nav
      aria-label={traduire("Navigation principale")}
      className="flex w-22 shrink-0 flex-col items-center border-r border-trait bg-surface max-md:hidden"
    >
      <LogoMarque avecNom={false} className="h-16 shrink-0" />
      <div
        ref={liste}
        className="sans-barre flex min-h-0 w-full flex-1 flex-col overflow-y-auto overscroll-contain px-1 text-2xs"
      >
        <Rubriques
          liens={liens}
          compteurs={compteurs}
          places={places}
          className="max-h-15 min-h-11 shrink-0 grow py-0.5"
        />
      </div>
      <BoutonIcone
        icone={Lock}
        libelle={traduire("Verrouiller la session")}
        onClick={onVerrouiller}
        className="my-2 size-11"
      />
    </nav>
  );
}

/** Entries that the bottom bar of a phone has room for. */
const PLACES = 5;

export function BarreBasse({ liens, compteurs }: ProprietesNavigation) {
  // A single link leads nowhere else, so the bar would only take height from the screen.
  if (liens.length < 2) return null;
  return (
    <nav
      aria-label={traduire("Navigation principale")}
      className="grid shrink-0 auto-cols-fr grid-flow-col gap-1 border-t border-trait bg-surface px-1.5 pt-1.5 pb-[max(0.375rem,env(safe-area-inset-bottom))] couche:py-0.5 text-[clamp(0.6rem,2.7vw,0.6875rem)] md:hidden"
    >
      <Rubriques
        liens={liens}
        compteurs={compteurs}
        places={PLACES}
        className="h-13 couche:h-10 couche:gap-0.5"
      />
    </nav>
  );
}
