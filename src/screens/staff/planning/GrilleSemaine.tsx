/*
 * Draws a week's shifts as a table and passes a pressed cell back to the caller. The shifts are
 * indexed once for cells, once for row totals and once for column totals, and the rows, columns
 * and cell function built from these go to the shared grid. No state is held here: what shows
 * comes from the properties, so an edit is seen only once the caller passes new shifts.
 */
import { useCallback, useMemo } from "react";
import type { Jour } from "@/core/data/documents/formes";
import type { Creneau } from "@/core/data/documents/personnel";
import { grouper, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { dateLongueCloture, formatDuree, formaterJour } from "@/core/settings/fuseaux";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { employeActif } from "@/domain/staff/employes";
import { cleCreneau, dureeCreneau } from "@/domain/staff/plannings";
import { type Case, Grille, type Pas, type Piste } from "@/ui/grid/Grille";

export interface ProprietesSemaine {
  employes: readonly EmployeCourant[];
  jours: readonly Jour[];
  aujourdhui: Jour;
  creneaux: readonly Creneau[];
  /**
   * Gets the person and the day, never the shift, since an empty cell can be pressed too. The
   * underscore is there because "case" is a reserved word.
   */
  onOuvrir: (case_: Pick<Creneau, "employeId" | "jour">) => void;
}

/** A row for each person, a column for each day. */
export function GrilleSemaine({ employes, jours, aujourdhui, creneaux, onOuvrir }: ProprietesSemaine) {
  // One lookup for each cell instead of a search through the list. The key must come from the
  // employee and the day alone, as a cell knows nothing else. Should two shifts share a key, the
  // later one wins.
  const parCase = useMemo(() => new Map(creneaux.map((un) => [cleCreneau(un), un])), [creneaux]);
  const pistes = useMemo((): Piste[] => {
    const parEmploye = grouper(creneaux, ({ employeId }) => employeId);
    return employes.map(({ id, nom, poste }) => {
      const siens = parEmploye.get(id);
      return {
        id,
        nom,
        titre: (
          <>
            <span className="block truncate font-medium">{nom}</span>
            <span className="block truncate text-xs text-encre-3">{poste}</span>
          </>
        ),
        total: siens ? formatDuree(sommeDe(siens, dureeCreneau)) : "—",
      };
    });
  }, [employes, creneaux]);
  // The column total counts the day's shifts, so it equals the number of people as long as each
  // has one shift a day. A day without shifts shows a dash, not 0.
  const pas = useMemo((): Pas[] => {
    const parJour = grouper(creneaux, ({ jour }) => jour);
    return jours.map((jour) => ({
      id: jour,
      titre: formaterJour(jour, { weekday: "short", day: "numeric" }),
      actuel: jour === aujourdhui,
      total: parJour.get(jour)?.length ?? "—",
    }));
  }, [jours, creneaux, aujourdhui]);
  const parId = useMemo(
    () => new Map(employes.map((employe) => [employe.id as string, employe])),
    [employes],
  );
  // A shift shows its hours even on a day when the person is not active. The "+" appears only on
  // an active day without a shift; an inactive one stays blank.
  const cellule = useCallback(
    ({ id: employeId, nom }: Piste, { id }: Pas): Case => {
      // Column ids were made from the days above, so reading one back as a day is sound.
      const jour = id as Jour;
      const creneau = parCase.get(cleCreneau({ employeId, jour }));
      const employe = parId.get(employeId);
      const actif = !!employe && employeActif(employe, jour);
      return {
        nom: traduire("{nom}, {jour}", { nom, jour: dateLongueCloture(jour) }),
        inactive: !actif,
        contenu: creneau ? (
          <span className="chiffres block px-1 text-center text-xs leading-4">
            {`${creneau.debut}–${creneau.fin}`}
            {creneau.poste && <span className="block truncate text-encre-3">{creneau.poste}</span>}
          </span>
        ) : (
          actif && <span className="block text-center text-encre-3">+</span>
        ),
      };
    },
    [parCase, parId],
  );
  return (
    <Grille
      libelle={traduire("Planning")}
      pistes={pistes}
      pas={pas}
      cellule={cellule}
      onCellule={(employeId, jour) => onOuvrir({ employeId, jour: jour as Jour })}
      titres={{
        pistes: traduire("Employé"),
        totaux: traduire("Heures"),
        totauxPas: traduire("Personnes prévues"),
      }}
    />
  );
}
