import { type CSSProperties, memo, type ReactNode, useMemo } from "react";
import { classes } from "@/ui/theme/classes";
import { couloirs } from "./couloirs";

/** A person, a room, a week: what the steps of time repeat for. */
export interface Piste {
  id: string;
  /** Accessible name. */
  nom: string;
  /** Its heading, which stays in sight. */
  titre?: ReactNode;
  total?: ReactNode;
}

/** What its cells know of a track: they stay as they are while its heading and its bars change. */
export type PisteNommee = Pick<Piste, "id" | "nom">;

/** A day, a quarter of an hour. */
export interface Pas {
  id: string;
  titre?: ReactNode;
  /** Today, or now. */
  actuel?: boolean;
  /** What separates it from the one before, a line when it isn't told. */
  trait?: "aucun" | "pointille";
  total?: ReactNode;
}

export interface Case {
  /** Accessible name, read before what it shows: "Awa, lundi 8 mars". */
  nom: string;
  contenu?: ReactNode;
  inactive?: boolean;
  className?: string;
}

/** Something that lasts. */
export interface Barre {
  id: string;
  /** Id of its track. */
  piste: string;
  /** In steps since the start of the first one, with their fractions. */
  debut: number;
  fin: number;
  /** Accessible name. */
  nom: string;
  contenu: ReactNode;
  /** Its colours. */
  className?: string;
}

interface Proprietes {
  rang: number;
  piste: Piste;
  pas: readonly Pas[];
  barres: readonly Barre[];
  cellule: (piste: PisteNommee, pas: Pas) => Case;
  colonnes: boolean;
}

const pourcent = (part: number) => `${part * 100}%`;

/** Where a bar stands: along the time, and in its lane across it. */
function placer(
  { debut, fin }: Barre,
  { rang, nombre }: { rang: number; nombre: number },
  pas: number,
  colonnes: boolean,
): CSSProperties {
  const [de, a] = [Math.max(0, debut) / pas, Math.min(pas, fin) / pas];
  return colonnes
    ? {
        top: pourcent(de),
        height: pourcent(a - de),
        left: pourcent(rang / nombre),
        width: pourcent(1 / nombre),
      }
    : ({ left: pourcent(de), width: pourcent(a - de), "--rang": rang } as CSSProperties);
}

/** Most of what a grid draws, and what changes least. */
const Cases = memo(function Cases({
  rang,
  id,
  nom,
  pas,
  cellule,
}: PisteNommee & Pick<Proprietes, "rang" | "pas" | "cellule">) {
  return pas.map((un, i) => {
    const { nom: nomCase, contenu, inactive, className } = cellule({ id, nom }, un);
    return (
      <button
        key={un.id}
        type="button"
        tabIndex={-1}
        data-piste={rang}
        data-debut={i}
        data-fin={i + 1}
        data-couloir={0}
        aria-label={contenu === undefined ? nomCase : undefined}
        disabled={inactive}
        className={classes("case-grille", un.trait, un.actuel && "actuel", className)}
      >
        {contenu !== undefined && <span className="sr-only">{nomCase}</span>}
        {contenu}
      </button>
    );
  });
});

/** The cells of a track and the bars over them. Hundreds are drawn at once: what they lead to is asked by the grid. */
export const CasesPiste = memo(function CasesPiste({
  rang,
  piste,
  pas,
  barres,
  cellule,
  colonnes,
}: Proprietes) {
  const { id, nom } = piste;
  const places = useMemo(() => couloirs(barres), [barres]);
  const nombre = Math.max(0, ...places.map((place) => place.rang + 1));
  return (
    <div
      role="group"
      aria-label={nom}
      style={
        colonnes
          ? undefined
          : {
              gridTemplateColumns: `repeat(${pas.length}, minmax(0, 1fr))`,
              minHeight: `calc(var(--haut) + ${nombre} * var(--couloir) + var(--bas))`,
            }
      }
      className={classes("relative min-w-0 flex-1", !colonnes && "grid")}
    >
      <Cases {...{ rang, id, nom, pas, cellule }} />
      {barres.map((barre, i) => (
        <button
          key={barre.id}
          type="button"
          tabIndex={-1}
          data-piste={rang}
          data-debut={barre.debut}
          data-fin={barre.fin}
          data-couloir={places[i]!.rang + 1}
          data-barre={barre.id}
          aria-label={barre.nom}
          title={barre.nom}
          style={placer(barre, places[i]!, pas.length, colonnes)}
          className="barre-grille"
        >
          <span aria-hidden="true" className={barre.className}>
            <span>{barre.contenu}</span>
          </span>
        </button>
      ))}
    </div>
  );
});
