import { ChevronLeft, ChevronRight } from "lucide-react";
import {
  type ReactNode,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { traduire } from "@/core/i18n/traduire";
import { classes } from "@/ui/theme/classes";

/** Pixels over which the strip fades out, and that stay free beside the chosen item. */
const BORD = 48;

/** Brings the pressed or selected item of a strip into view, `marge` pixels from its edges. */
export function montrerDansBande(bande: HTMLElement, marge = BORD, allure: ScrollBehavior = "smooth") {
  const choisi = bande.querySelector('[aria-pressed="true"], [aria-selected="true"]');
  if (!choisi) return;
  const cadre = bande.getBoundingClientRect();
  const element = choisi.getBoundingClientRect();
  const aGauche = element.left - cadre.left - marge;
  const aDroite = element.right - cadre.right + marge;
  const ecart = aGauche < 0 ? aGauche : Math.max(0, aDroite);
  if (ecart) bande.scrollBy({ left: ecart, behavior: allure });
}

/** Keeps it there when the device is turned. */
export function useChoisiEnVue(bande: RefObject<HTMLElement | null>, marge?: number): void {
  useEffect(() => {
    const cadre = bande.current;
    if (!cadre) return;
    const observateur = new ResizeObserver(() => montrerDansBande(cadre, marge, "instant"));
    observateur.observe(cadre);
    return () => observateur.disconnect();
  }, [bande, marge]);
}

/** Whether more stands before and after what a strip shows. */
const suitesDe = ({ scrollLeft, clientWidth, scrollWidth }: HTMLElement) => ({
  avant: scrollLeft > 2,
  apres: scrollLeft + clientWidth < scrollWidth - 2,
});

const masque = ({ avant, apres }: ReturnType<typeof suitesDe>, bord = BORD) =>
  avant || apres
    ? `linear-gradient(to right, ${avant ? "transparent" : "black"}, black ${bord}px calc(100% - ${bord}px), ${apres ? "transparent" : "black"})`
    : undefined;

/** Fades out the edges beyond which there is more: a number that is cut there reads as another one. */
export function useBordsFondus(bande: RefObject<HTMLElement | null>, bord: number): void {
  useEffect(() => {
    const cadre = bande.current;
    if (!cadre) return;
    const fondre = () => {
      cadre.style.webkitMaskImage = masque(suitesDe(cadre), bord) ?? "";
    };
    const observateur = new ResizeObserver(fondre);
    observateur.observe(cadre);
    cadre.addEventListener("scroll", fondre, { passive: true });
    return () => {
      observateur.disconnect();
      cadre.removeEventListener("scroll", fondre);
    };
  }, [bande, bord]);
}

interface ProprietesDefileur {
  children: ReactNode;
  /** Classes of the strip itself: the gap between its items. */
  classeBande?: string;
  /** Identifies the chosen item, which the caller marks `aria-pressed`: it is brought into view when this changes. */
  actif?: unknown;
  className?: string;
}

/** One row that scrolls sideways, with arrows for the mouse. */
export function Defileur({ children, classeBande = "gap-2", actif, className }: ProprietesDefileur) {
  const refBande = useRef<HTMLDivElement>(null);
  const [cache, setCache] = useState({ avant: false, apres: false });

  const mesurer = useCallback(() => {
    const bande = refBande.current;
    if (!bande) return;
    const suites = suitesDe(bande);
    setCache((connu) => (connu.avant === suites.avant && connu.apres === suites.apres ? connu : suites));
  }, []);

  useLayoutEffect(mesurer);
  useChoisiEnVue(refBande);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the items to observe are the new content's
  useEffect(() => {
    const bande = refBande.current;
    if (!bande) return;
    const observateur = new ResizeObserver(mesurer);
    for (const element of [bande, ...bande.children]) observateur.observe(element);
    return () => observateur.disconnect();
  }, [mesurer, children]);

  useEffect(() => {
    const bande = refBande.current;
    if (!bande) return;
    const tourner = (evenement: WheelEvent) => {
      const { deltaX, deltaY } = evenement;
      if (Math.abs(deltaY) <= Math.abs(deltaX) || bande.scrollWidth <= bande.clientWidth) return;
      const auBout =
        deltaY < 0 ? bande.scrollLeft <= 0 : bande.scrollLeft + bande.clientWidth >= bande.scrollWidth - 1;
      if (auBout) return;
      evenement.preventDefault();
      bande.scrollLeft += deltaY;
    };
    // React listens to the wheel passively and could not keep the page still.
    bande.addEventListener("wheel", tourner, { passive: false });
    return () => bande.removeEventListener("wheel", tourner);
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the strip moves when the choice does
  useEffect(() => {
    if (refBande.current) montrerDansBande(refBande.current);
  }, [actif]);

  const pousser = (sens: 1 | -1) => {
    const bande = refBande.current;
    bande?.scrollBy({ left: sens * Math.max(160, bande.clientWidth * 0.7), behavior: "smooth" });
  };

  return (
    <div className={classes("relative min-w-0", className)}>
      <div
        ref={refBande}
        onScroll={mesurer}
        style={{ WebkitMaskImage: masque(cache) }}
        className={classes("sans-barre flex overflow-x-auto", classeBande)}
      >
        {children}
      </div>
      {cache.avant && (
        <Fleche cote="left-0" libelle={traduire("Voir les précédents")} onClick={() => pousser(-1)}>
          <ChevronLeft className="size-4" />
        </Fleche>
      )}
      {cache.apres && (
        <Fleche cote="right-0" libelle={traduire("Voir les suivants")} onClick={() => pousser(1)}>
          <ChevronRight className="size-4" />
        </Fleche>
      )}
    </div>
  );
}

interface ProprietesFleche {
  cote: string;
  libelle: string;
  onClick: () => void;
  children: ReactNode;
}

const Fleche = ({ cote, libelle, onClick, children }: ProprietesFleche) => (
  <button
    type="button"
    tabIndex={-1}
    aria-label={libelle}
    onClick={onClick}
    className={classes(
      "absolute top-1/2 grid size-8 -translate-y-1/2 place-items-center rounded-full border border-trait bg-surface text-encre-2 shadow-flottant hover:text-encre",
      cote,
    )}
  >
    {children}
  </button>
);
