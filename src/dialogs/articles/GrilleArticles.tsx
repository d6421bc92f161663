import { useVirtualizer } from "@tanstack/react-virtual";
import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { hautDans } from "@/ui/blocks/defilement";
import { classes } from "@/ui/theme/classes";
import { GRILLE, suivreArticles } from "./flechesArticles";

const LARGEUR_CARTE = 176;
const ESPACE = 12;
/** Usual height of a row; each is measured once it shows. */
const HAUTEUR_RANGEE = 216;

interface Proprietes {
  nombre: number;
  /** Names what is listed: another list starts at its top. */
  liste?: string;
  /** The card of that rank, with its key. */
  carte: (rang: number) => ReactNode;
  /** The element that scrolls, which the grid shares with what stands above it. */
  defilant: HTMLElement | null;
  /** `scroll-mt-*`: height of what stays in place above the grid when the page scrolls. */
  className?: string;
}

/** The cards of a catalogue. Only the rows on the screen exist: a shop has tens of thousands of articles. */
export function GrilleArticles({ nombre, liste, carte, defilant, className }: Proprietes) {
  const grille = useRef<HTMLDivElement>(null);
  const [{ colonnes, marge }, setMesures] = useState({ colonnes: 0, marge: 0 });

  // biome-ignore lint/correctness/useExhaustiveDependencies: another list starts at its top, under what stays in place when the page scrolls
  useLayoutEffect(() => {
    const element = grille.current;
    if (element && defilant && hautDans(element, defilant) < 0)
      element.scrollIntoView({ behavior: "instant" });
  }, [defilant, liste]);

  useLayoutEffect(() => {
    const element = grille.current;
    if (!element || !defilant) return;
    const mesurer = () => {
      const voulues = Math.floor((element.clientWidth + ESPACE) / (LARGEUR_CARTE + ESPACE));
      const haut = hautDans(element, defilant) + defilant.scrollTop;
      setMesures((connues) => {
        const suivantes = { colonnes: Math.max(2, voulues), marge: Math.round(haut) };
        return connues.colonnes === suivantes.colonnes && connues.marge === suivantes.marge
          ? connues
          : suivantes;
      });
    };
    mesurer();
    // What stands above moves the grid without changing its size: all that scrolls with it tells.
    const observateur = new ResizeObserver(mesurer);
    for (const bloc of defilant.children) observateur.observe(bloc);
    return () => observateur.disconnect();
  }, [defilant]);

  const virtuel = useVirtualizer({
    count: colonnes ? Math.ceil(nombre / colonnes) : 0,
    getScrollElement: () => defilant,
    estimateSize: () => HAUTEUR_RANGEE,
    gap: ESPACE,
    overscan: 1,
    scrollMargin: marge,
  });

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: leads the arrows from one of its buttons to the next
    <div
      ref={grille}
      {...{ [GRILLE]: "" }}
      onKeyDown={(evenement) => suivreArticles(evenement, colonnes, nombre)}
      className={classes("relative w-full", className)}
      style={{ height: virtuel.getTotalSize() }}
    >
      {virtuel.getVirtualItems().map(({ index, key, start }) => (
        <div
          key={key}
          ref={virtuel.measureElement}
          data-index={index}
          className={classes("absolute inset-x-0 top-0 grid gap-3", className)}
          style={{
            gridTemplateColumns: `repeat(${colonnes}, minmax(0, 1fr))`,
            transform: `translateY(${start - marge}px)`,
          }}
        >
          {Array.from({ length: Math.min(colonnes, nombre - index * colonnes) }, (_, i) =>
            carte(index * colonnes + i),
          )}
        </div>
      ))}
    </div>
  );
}
