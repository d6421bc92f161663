import { type ReactNode, useEffect, useRef, useState } from "react";

/** More rows than any screen shows. */
const PAS = 60;

/**
 * The beginning of a long list, and the row that stands for what follows: more are drawn when it comes into sight.
 * Thousands of rows at once would keep a window from opening.
 */
export function useListeProgressive<T>(elements: readonly T[]): { debut: readonly T[]; suite: ReactNode } {
  const [nombre, setNombre] = useState(PAS);
  const fin = useRef<HTMLLIElement>(null);
  const complete = nombre >= elements.length;
  useEffect(() => {
    if (complete || !fin.current) return;
    const observateur = new IntersectionObserver(([entree]) => {
      if (entree?.isIntersecting) setNombre(nombre + PAS);
    });
    observateur.observe(fin.current);
    return () => observateur.disconnect();
  }, [complete, nombre]);
  return {
    debut: complete ? elements : elements.slice(0, nombre),
    suite: complete ? null : <li ref={fin} aria-hidden="true" className="h-14 shrink-0" />,
  };
}
