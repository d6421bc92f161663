/*
 * Draws fourteen days of rooms as a grid, with a bar for each stretch a stay spends in a room.
 * Rows come from the rooms, columns from the first day chosen and bars from the stays, each
 * memoised apart so that the clock's ticking doesn't rebuild them. Pressing a cell opens the entry
 * form with that room and day, and pressing a bar opens its stay.
 */
import { useCallback, useMemo, useState } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { dateCourte, dateLongueCloture, formaterJour } from "@/core/settings/fuseaux";
import { decalerJour, veille } from "@/core/settings/jours";
import { barresPlanning, chambresActives } from "@/domain/bookings/chambresDuJour";
import { type StatutSejour, statutMontre } from "@/domain/bookings/sejours";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { FinDeLigne } from "@/ui/blocks/LigneOnglets";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { type Case, Grille, type Pas, type Piste } from "@/ui/grid/Grille";
import type { ProprietesOnglet } from "./proprietesOnglet";
import { useSejours } from "./useSejours";

/**
 * Columns are numbered 0 to 13, so the last day shown is debut plus 13: from the 3rd to the 16th.
 * The filter on bars uses the same number.
 */
const JOURS_PLANNING = 14;

/**
 * Also decides which stays are drawn: a state without an entry, such as annule, gets no bar at
 * all.
 */
const BARRES: Partial<Record<StatutSejour, string>> = {
  reserve: "border border-dashed border-laiton bg-laiton/10 text-laiton",
  confirme: "border border-laiton bg-laiton/25 text-laiton",
  enCours: "bg-succes/20 text-succes",
  parti: "bg-surface-3 text-encre-3",
};

/** Two weeks of the rooms: a press on a free day books it. */
export function PlanningChambres({ ouvrir }: ProprietesOnglet) {
  const { donnees, tous, aujourdhui, maintenant, fuseau } = useSejours();
  // Starts a day early so that last night's stays are in view. The function runs only on the first
  // render; afterwards the user's choice stands, even when the day changes.
  const [debut, setDebut] = useState(() => veille(aujourdhui));
  const { ressources, paiements } = donnees;
  const pistes = useMemo(
    () =>
      chambresActives(ressources).map(
        ({ _id: id, nom, typeChambre, horsService }): Piste => ({
          id,
          nom,
          titre: (
            <>
              <span className="chiffres block font-semibold wrap-anywhere">{nom}</span>
              {horsService ? (
                <span className="block text-xs text-danger">{traduire("Hors service")}</span>
              ) : (
                <span className="block truncate text-xs text-encre-3">{typeChambre}</span>
              )}
            </>
          ),
        }),
      ),
    [ressources],
  );
  // A set, because cellule looks rooms up for each cell of the grid.
  const fermees = useMemo(
    () => new Set(ressources.filter(({ horsService }) => horsService).map(({ _id }) => _id)),
    [ressources],
  );
  const pas = useMemo(
    () =>
      Array.from({ length: JOURS_PLANNING }, (_, n): Pas => {
        const id = decalerJour(debut, n);
        return {
          id,
          titre: formaterJour(id, { weekday: "short", day: "numeric" }).replace(".", ""),
          actuel: id === aujourdhui,
        };
      }),
    [debut, aujourdhui],
  );
  // The minute doesn't move a bar, the day does.
  const jour = jourLocal(maintenant);
  // biome-ignore lint/correctness/useExhaustiveDependencies: drawn again each day, not each minute
  const barres = useMemo(
    () =>
      tous.flatMap((sejour) => {
        // The colour follows the state shown, which depends on payments as well; hence paiements
        // among the dependencies.
        const className = BARRES[statutMontre({ paiements }, sejour)];
        if (!className) return [];
        const { _id: id, numero, client } = sejour;
        const nom = `${numero} ${client.nom}`;
        // Positions count in days from debut. A bar is kept if it touches columns 0 to 13: one
        // from -2 to 1 stays, while one from -2 to 0 or starting at 14 goes. The bar's id is the
        // stay's id, a space and a rank; onBarre cuts it at the space to find the stay again, so
        // keep that form.
        return barresPlanning(sejour, debut, maintenant, fuseau)
          .filter((barre) => barre.debut < JOURS_PLANNING && barre.fin > 0)
          .map(({ chambreId: piste, ...place }, rang) => ({
            // A guest may come back to a room.
            id: `${id} ${rang}`,
            piste,
            ...place,
            nom,
            contenu: client.nom,
            className,
          }));
      }),
    [tous, paiements, debut, jour, fuseau],
  );
  // Past days and closed rooms can't be booked, but only closed rooms are hatched. Days compare
  // correctly as text because they are written year first.
  const cellule = useCallback(
    ({ id, nom }: Piste, { id: jourCase }: Pas): Case => ({
      nom: traduire("Réserver {chambre} le {jour}", {
        chambre: nom,
        jour: dateLongueCloture(jourCase as Jour),
      }),
      inactive: jourCase < aujourdhui || fermees.has(id),
      className: fermees.has(id) ? "hachures" : undefined,
    }),
    [aujourdhui, fermees],
  );
  return (
    <>
      <FinDeLigne>
        <ChoixDate
          pas="semaine"
          valeur={debut}
          actuelle={veille(aujourdhui)}
          onChange={setDebut}
          nom={`${dateCourte(debut)} → ${dateCourte(decalerJour(debut, JOURS_PLANNING - 1))}`}
        />
      </FinDeLigne>
      <CadreCarte className="overflow-hidden">
        <Grille
          libelle={traduire("Planning des chambres")}
          pistes={pistes}
          pas={pas}
          cellule={cellule}
          onCellule={(chambreId, choisi) => ouvrir({ genre: "saisie", chambreId, jour: choisi as Jour })}
          barres={barres}
          onBarre={(barre) => ouvrir({ genre: "sejour", sejourId: barre.split(" ", 1)[0] ?? "" })}
        />
      </CadreCarte>
    </>
  );
}
