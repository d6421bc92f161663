/*
 * Draws one day of appointments as a grid of quarter hours, with a column for each person and a
 * bar for each appointment. The span of hours is settled first, from the appointments themselves;
 * its first minute is then the origin from which the steps, the bars and the line for the present
 * time are placed, so the three must share it. A press on a cell reports a day, time and person,
 * and a press on a bar reports the appointment's id. Nothing is written here.
 */
import { useCallback, useMemo } from "react";
import { useDroit } from "@/core/access/session";
import type { Ressource } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import { grouper } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { dateFuseau, heureMinutes } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { rendezVousActif } from "@/domain/bookings/creneauxRdv";
import { ETATS_RDV, type RendezVous, type StatutRendezVous } from "@/domain/bookings/rendezVous";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { type Barre, type Case, Grille, type Pas, type Piste, type PisteNommee } from "@/ui/grid/Grille";
import { quartsHeure, rangQuart } from "@/ui/grid/heures";
import { classes } from "@/ui/theme/classes";
import type { PlaceAgenda } from "./fenetres";

/**
 * Typed as a record over the statuses, so a new status doesn't compile until it has an entry here.
 * The cancelled one is empty because such appointments aren't passed to the grid.
 */
const COULEURS: Readonly<Record<StatutRendezVous, string>> = {
  prevu: "border-l-3 border-[#8b5cf6] bg-[#8b5cf6]/12",
  confirme: "border-l-3 border-info bg-info/12",
  encours: "border-l-3 border-succes bg-succes/15",
  termine: "border-l-3 border-trait-fort bg-surface-2 text-encre-2",
  absent: "border-l-3 border-danger bg-danger/8 text-encre-2",
  annule: "",
};

/** The last column, for whom nobody was booked. */
const SANS_PREFERENCE = "";
/** Minutes that a bar is drawn for at least, so that its client can be read. */
const LISIBLE = 25;
/**
 * Minutes in an hour; times in this file are counted in minutes from local midnight.
 */
const HEURE = 60;

interface Proprietes {
  jour: Jour;
  /** Those of the day that aren't cancelled. */
  rendezVous: readonly RendezVous[];
  /**
   * Their order is the order of the columns.
   */
  personnes: readonly Ressource[];
  /** Only for today. */
  maintenant: number | undefined;
  onPlace: (place: PlaceAgenda) => void;
  onRendezVous: (rdvId: string) => void;
}

/** The hours of the house, and more when somebody comes before or stays after them. */
function useHeures(rendezVous: readonly RendezVous[], fuseau: string) {
  const { places, debut, fin } = useMemo(() => {
    const places = rendezVous.map((rdv) => ({ rdv, debut: dateFuseau(rdv.debut, fuseau).minutes }));
    // Rounded down to a full hour and never later than 7:00. A start at 6:40 is minute 400, which
    // gives 360, so the grid opens at 6:00; with no appointments it opens at 420.
    const debut = Math.min(7 * HEURE, ...places.map((place) => Math.floor(place.debut / HEURE) * HEURE));
    // Rounded up to a full hour and never earlier than 21:00. A start at 20:30 for 90 minutes ends
    // at 1230 + 90 = 1320, so the grid runs to 22:00. The cap below is minute 1800, which is 6:00
    // the next morning.
    const derniere = Math.max(
      21 * HEURE,
      ...places.map((place) => Math.ceil((place.debut + place.rdv.duree) / HEURE) * HEURE),
    );
    // Whatever goes on for days is cut at the end of the night.
    const fin = Math.min(30 * HEURE, derniere);
    return { places, debut, fin };
  }, [rendezVous, fuseau]);
  // The steps depend on two numbers, so they are kept as they are when appointments change without
  // moving the bounds.
  return { places, debut, pas: useMemo(() => quartsHeure(debut, fin), [debut, fin]) };
}

/** One day of appointments, a column for each person who receives. */
export function GrilleAgenda({ jour, rendezVous, personnes, maintenant, onPlace, onRendezVous }: Proprietes) {
  const { fuseau } = useReglagesCourants();
  const gere = useDroit("agenda.gerer");
  const { places, debut, pas } = useHeures(rendezVous, fuseau);

  const { pistes, barres } = useMemo(() => {
    const connues = new Set(personnes.map(({ _id }) => _id));
    // Appointments with no person, and those whose person isn't among the columns, share the last
    // column. Without this fallback the latter would point at a column that doesn't exist.
    const pisteDe = ({ ressourceId = "" }: RendezVous) =>
      connues.has(ressourceId) ? ressourceId : SANS_PREFERENCE;
    const parPiste = grouper(rendezVous, pisteDe);
    const colonnes = personnes.map(({ _id, nom }) => ({ id: _id, nom }));
    // Added when something falls into it, so a day on which each appointment has a listed person
    // shows no empty extra column.
    if (parPiste.has(SANS_PREFERENCE))
      colonnes.push({ id: SANS_PREFERENCE, nom: traduire("Sans préférence") });
    return {
      pistes: colonnes.map(({ id, nom }): Piste => {
        // Counts what `rendezVousActif` accepts, so the figure can be lower than the number of
        // bars drawn in the column.
        const nombre = parPiste.get(id)?.filter(rendezVousActif).length ?? 0;
        return {
          id,
          nom: traduire("Agenda de {nom}", { nom }),
          titre: (
            <span className="flex items-center gap-2">
              <AvatarTeinte nom={nom} taille="sm" className="max-sm:hidden" />
              <span className="min-w-0">
                <span className="block truncate font-medium">{nom}</span>
                <span className="block truncate text-xs text-encre-3">
                  {traduire("{n} rendez-vous", { n: nombre })}
                </span>
              </span>
            </span>
          ),
        };
      }),
      barres: places.map(({ rdv, debut: minutes }): Barre => {
        const { _id, client, statut, duree } = rdv;
        const heure = heureMinutes(minutes);
        const lignes = [
          `${heure} ${client.nom}`,
          rdv.prestations.map(({ nom }) => nom).join(", "),
          ETATS_RDV[statut].libelle,
        ];
        // Lines that fit the height of the bar: under 30 minutes the time and client, from 30 to
        // 44 the services as well, from 45 the status too. The full text remains in the bar's name
        // whatever its height.
        const place = duree < 30 ? 1 : duree < 45 ? 2 : 3;
        // A visit of 10 minutes at 9:00 is drawn until 9:25, since the larger of 10 and 25 is
        // used; its real duration is untouched. Both ends are ranks counted from the grid's first
        // minute.
        return {
          id: _id,
          piste: pisteDe(rdv),
          debut: rangQuart(minutes, debut),
          fin: rangQuart(minutes + Math.max(duree, LISIBLE), debut),
          nom: lignes.join(" "),
          className: COULEURS[statut],
          contenu: lignes.slice(0, place).map((ligne, rang) => (
            <span
              key={ligne}
              className={classes(
                "block truncate",
                rang === 0 ? "font-medium" : "text-encre-2",
                rang === 0 && statut === "absent" && "line-through",
              )}
            >
              {`${ligne} `}
            </span>
          )),
        };
      }),
    };
  }, [personnes, rendezVous, places, debut]);

  // Cells can't be pressed without the right to manage the agenda. The callback is memoised, so
  // its identity changes with that right alone.
  const cellule = useCallback(
    (personne: PisteNommee, { id }: Pas): Case => ({ nom: `${personne.nom}, ${id}`, inactive: !gere }),
    [gere],
  );
  // Tested against undefined rather than for truth, because on other days there is no present time
  // to mark, and minute 0 is a valid one.
  const ici = maintenant === undefined ? undefined : dateFuseau(maintenant, fuseau).minutes;
  return (
    <>
      <CadreCarte className="overflow-hidden">
        <Grille
          libelle={traduire("Agenda")}
          colonnes
          pistes={pistes}
          pas={pas}
          cellule={cellule}
          onCellule={(ressourceId, heure) => onPlace({ jour, heure, ressourceId })}
          barres={barres}
          onBarre={onRendezVous}
          maintenant={ici === undefined ? undefined : rangQuart(ici, debut)}
        />
      </CadreCarte>
      {gere && (
        <p className="text-petit text-encre-3">
          {traduire("Touchez un créneau libre pour réserver à cette heure.")}
        </p>
      )}
    </>
  );
}
