/*
 * Lays a month out for Grille as six weeks of seven days, a track for each week and a step for
 * each day. A track's id is the date of its first day and a step's id is an offset in days, so
 * adding the two gives the date again, both to draw a cell and to tell which day was pressed.
 * Events are cut by week into bars on the same scale.
 */
import { type ReactNode, useCallback, useMemo } from "react";
import type { Jour, Mois } from "@/core/data/documents/formes";
import { dateLongueCloture, formaterJour, nomMois } from "@/core/settings/fuseaux";
import { decalerJour, joursEcoules, lundiSemaine, moisDe } from "@/core/settings/jours";
import { classes } from "@/ui/theme/classes";
import { type Barre, type Case, Grille, type Pas, type Piste } from "./Grille";

/** Something that takes a day, or several. */
export interface EvenementMois {
  id: string;
  /** First and last day, `YYYY-MM-DD`. */
  du: Jour;
  au: Jour;
  nom: string;
  contenu: ReactNode;
  className?: string;
}

interface Proprietes {
  /** `YYYY-MM`. */
  mois: Mois;
  aujourdhui: Jour;
  /** Keep the same list while nothing has changed. */
  evenements: readonly EvenementMois[];
  onEvenement: (id: string) => void;
  onJour: (jour: Jour) => void;
}

/**
 * A month can touch six weeks: 31 days that begin on a Sunday need 6 + 31 = 37 places, more than
 * 35. Shorter months get six rows too.
 */
const SEMAINES = [0, 1, 2, 3, 4, 5];
const JOURS = [0, 1, 2, 3, 4, 5, 6];

/** One bar for each week that an event is in. */
const barresDe = (semaines: readonly Piste[], evenements: readonly EvenementMois[]): Barre[] =>
  semaines.flatMap(({ id: lundi }) =>
    evenements.flatMap(({ du, au, ...evenement }) => {
      // The last day counts whole, hence the + 1. Wednesday to the next Tuesday gives 2 to 9 in
      // the first week and -5 to 2 in the second; placer cuts these to 2 to 7 and 0 to 2.
      const [debut, fin] = [joursEcoules(lundi as Jour, du), joursEcoules(lundi as Jour, au) + 1];
      return debut < 7 && fin > 0 ? { ...evenement, piste: lundi, debut, fin } : [];
    }),
  );

/** A month by weeks, its days to press and what happens on them. */
export function GrilleMois({ mois, aujourdhui, evenements, onEvenement, onJour }: Proprietes) {
  const { semaines, jours } = useMemo(() => {
    const premier = lundiSemaine(`${mois}-01`);
    return {
      semaines: SEMAINES.map((n): Piste => {
        const id = decalerJour(premier, 7 * n);
        return { id, nom: dateLongueCloture(id) };
      }),
      jours: JOURS.map(
        (n): Pas => ({
          id: String(n),
          titre: formaterJour(decalerJour(premier, n), { weekday: "short" }).replace(".", ""),
        }),
      ),
    };
  }, [mois]);
  const barres = useMemo(() => barresDe(semaines, evenements), [semaines, evenements]);
  // The cells are memoized on this function: it changes with the month or with today, not with the
  // events.
  const cellule = useCallback(
    (semaine: Piste, { id }: Pas): Case => {
      const jour = decalerJour(semaine.id as Jour, Number(id));
      return {
        nom: dateLongueCloture(jour),
        contenu: (
          <span
            aria-hidden="true"
            className={classes(
              "chiffres m-1 grid size-6 place-items-center rounded-full text-petit",
              jour === aujourdhui && "bg-laiton font-semibold text-laiton-encre",
              moisDe(jour) !== mois && "text-encre-3",
            )}
          >
            {Number(jour.slice(8))}
          </span>
        ),
      };
    },
    [mois, aujourdhui],
  );
  return (
    <Grille
      libelle={nomMois(mois)}
      pistes={semaines}
      pas={jours}
      cellule={cellule}
      onCellule={(lundi, rang) => onJour(decalerJour(lundi as Jour, Number(rang)))}
      barres={barres}
      onBarre={onEvenement}
      sousContenu
      className="max-h-none"
    />
  );
}
