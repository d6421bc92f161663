import { Check } from "lucide-react";
import { type ReactNode, useEffect, useRef, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { classes } from "@/ui/theme/classes";
import { Bouton } from "./Bouton";

export interface Etape {
  cle: string;
  titre: string;
  /** What is still to be done before the next one. */
  manque?: string | false;
  /** What came before is written: nobody goes back from here. */
  sansRetour?: boolean;
  contenu?: ReactNode;
}

export interface Parcours {
  etapes: readonly Etape[];
  rang: number;
  aller: (rang: number) => void;
  /** What the step shows. */
  contenu: ReactNode;
}

/** Something done in several screens: an import, the closing of the day. `FilEtapes` stands above, `PiedEtapes` below. */
export function useEtapes(etapes: readonly Etape[]): Parcours {
  const [cle, aller] = useState(etapes[0]?.cle);
  const rang = Math.max(
    0,
    etapes.findIndex((etape) => etape.cle === cle),
  );
  return { etapes, rang, aller: (vers) => aller(etapes[vers]?.cle), contenu: etapes[rang]?.contenu };
}

const retourPossible = ({ etapes, rang }: Pick<Parcours, "etapes" | "rang">, vers: number) =>
  vers < rang && !etapes.slice(vers + 1, rang + 1).some(({ sansRetour }) => sansRetour);

interface ProprietesFil {
  /** Without `aller`, what was done alone leads from one step to the next. */
  de: Pick<Parcours, "etapes" | "rang"> & Partial<Pick<Parcours, "aller">>;
  className?: string;
}

/** All steps with their names; where there is little room, only the present one's. */
export function FilEtapes({ de, className }: ProprietesFil) {
  const { etapes, rang, aller } = de;
  const courante = useRef<HTMLLIElement>(null);
  const montree = useRef(rang);
  useEffect(() => {
    if (montree.current === rang) return;
    montree.current = rang;
    // The button that was pressed may be gone; the reading goes on from the new step's name.
    courante.current?.focus();
  }, [rang]);
  return (
    <div className={classes("@container", className)}>
      <p aria-hidden="true" className="mb-2 flex items-baseline justify-between gap-3 @lg:hidden">
        <span className="truncate text-petit font-semibold">{etapes[rang]?.titre}</span>
        <span className="chiffres shrink-0 text-xs text-encre-3">
          {traduire("Étape {n} sur {total}", { n: rang + 1, total: etapes.length })}
        </span>
      </p>
      <ol aria-label={traduire("Étapes")} className="flex gap-1.5 @lg:gap-3">
        {etapes.map(({ cle, titre }, place) => {
          const nom = (
            <>
              <span
                className={classes(
                  "chiffres grid size-6 shrink-0 place-items-center rounded-full text-xs font-semibold",
                  place === rang ? "bg-laiton text-laiton-encre" : "bg-surface-3 text-encre-2",
                )}
              >
                {place < rang ? <Check className="size-3.5" /> : place + 1}
              </span>
              <span className="truncate">{titre}</span>
            </>
          );
          return (
            <li
              key={cle}
              ref={place === rang ? courante : undefined}
              tabIndex={place === rang ? -1 : undefined}
              aria-current={place === rang ? "step" : undefined}
              className={classes(
                "relative min-w-0 text-petit outline-none @max-lg:h-1.5 @max-lg:flex-1 @max-lg:rounded-full @lg:flex @lg:items-center @lg:gap-3",
                place <= rang ? "@max-lg:bg-laiton" : "@max-lg:bg-surface-3",
                place === rang ? "font-semibold" : "text-encre-3",
              )}
            >
              {place > 0 && <span aria-hidden="true" className="h-px w-6 bg-trait-fort @max-lg:hidden" />}
              {aller && retourPossible(de, place) ? (
                <button
                  type="button"
                  onClick={() => aller(place)}
                  className="flex h-10 min-w-0 items-center gap-2 hover:text-encre @max-lg:hidden"
                >
                  {nom}
                </button>
              ) : (
                <span className="flex h-10 min-w-0 items-center gap-2 @max-lg:sr-only">{nom}</span>
              )}
            </li>
          );
        })}
      </ol>
    </div>
  );
}

interface ProprietesPied {
  de: Parcours;
  /** Words of the last step's button. */
  terminer: string;
  onTerminer: () => void;
  /** What the last press started is under way. */
  chargement?: boolean;
}

/** Back and on, with what the step still waits for. In the footer of a window, or under the step. */
export function PiedEtapes({ de, terminer, onTerminer, chargement = false }: ProprietesPied) {
  const { etapes, rang, aller } = de;
  const derniere = rang === etapes.length - 1;
  return (
    <>
      {retourPossible(de, rang - 1) && rang > 0 && (
        <Bouton variante="fantome" disabled={chargement} onClick={() => aller(rang - 1)} className="mr-auto">
          {traduire("Retour")}
        </Bouton>
      )}
      <Bouton
        variante="principal"
        manque={etapes[rang]?.manque}
        chargement={chargement}
        onClick={() => (derniere ? onTerminer() : aller(rang + 1))}
      >
        {derniere ? terminer : traduire("Continuer")}
      </Bouton>
    </>
  );
}
