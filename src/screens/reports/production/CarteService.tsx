/*
 * Draws the card of one shift from a summary computed elsewhere: who worked, where, for how long
 * and with what output. The presence of `fin` separates a closed shift from an open one and drives
 * the border, the times, the badge and the note. The card holds no state and doesn't judge rights:
 * its parent passes `onCloturer` when the shift may be ended, and the button exists only then.
 */
import { LogOut, TriangleAlert } from "lucide-react";
import { nomUtilisateur } from "@/core/access/roles";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formatDuree } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { IndicateursProduction } from "@/dialogs/till/IndicateursProduction";
import type { BilanQuart } from "@/domain/service/quarts";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes } from "@/ui/theme/classes";
import { NomStation } from "@/ui/theme/NomStation";

interface Proprietes {
  /**
   * Both props are required. `onCloturer` accepts undefined but can't be left out, so a parent has
   * to decide on it for each card.
   */
  bilan: BilanQuart;
  /** For those who may end the shift of somebody else. */
  onCloturer: (() => void) | undefined;
}

/** One shift at a station, with what it produced. */
export function CarteService({ bilan, onCloturer }: Proprietes) {
  const { utilisateurs } = useListes();
  // `fin` is the closing record, with its author and note, and is absent while the shift runs.
  // `jusqua` is shown as the end time only when it exists.
  const { quart, fin, jusqua, dureeMinutes } = bilan;
  const nom = nomUtilisateur({ utilisateurs }, quart.parId);
  const duree = formatDuree(dureeMinutes);
  // A shift starts when its record was created; there is no separate start time here.
  const debut = formaterHeure(quart.creeLe);
  // The person who closed the shift is named only when it isn't the one who worked it, for
  // instance a manager ending a forgotten shift. The avatar falls back to the `barman` role when
  // the worker is missing from the users or the shift has no `parId`.
  return (
    <CadreCarte className={classes("flex min-w-0 flex-col gap-3 p-4", !fin && "border-succes/50")}>
      <header className="flex flex-wrap items-center gap-3">
        <AvatarRole nom={nom} role={indexerParId(utilisateurs).get(quart.parId ?? "")?.role ?? "barman"} />
        <div className="min-w-0 flex-[1_1_10rem]">
          <h3 className="flex flex-wrap items-baseline gap-x-2 leading-5 font-semibold wrap-anywhere">
            {nom}
            <span className="text-xs font-normal text-encre-3">
              <NomStation id={quart.station} />
            </span>
          </h3>
          <p className="text-xs leading-4.5 text-encre-3">
            {joindre(
              fin
                ? traduire("De {debut} à {fin} · {duree}", {
                    debut,
                    fin: formaterHeure(jusqua),
                    duree,
                  })
                : traduire("Depuis {heure} · {duree}", { heure: debut, duree }),
              fin &&
                fin.parId !== quart.parId &&
                traduire("clôturé par {nom}", { nom: nomUtilisateur({ utilisateurs }, fin.parId) }),
            )}
          </p>
        </div>
        {fin ? (
          <Pastille>{traduire("Clôturé")}</Pastille>
        ) : (
          <Pastille ton="succes" point>
            {traduire("En service")}
          </Pastille>
        )}
        {onCloturer && (
          <Bouton icone={LogOut} onClick={onCloturer}>
            {traduire("Clôturer")}
          </Bouton>
        )}
      </header>
      <IndicateursProduction bilan={bilan} compact />
      {fin?.note && (
        <p className="flex items-start gap-2.5 text-petit text-encre-2">
          <TriangleAlert className="mt-0.5 size-4 shrink-0 text-alerte" />
          <span className="min-w-0 wrap-anywhere">{fin.note}</span>
        </p>
      )}
    </CadreCarte>
  );
}
