/*
 * Draws one reservation as a row that can be pressed, with its hour, its party and badges for
 * lateness, deposit and status. It only displays: the caller supplies the current time and decides
 * what a press opens. The party-size text and the status badge are exported so that the dialogs
 * and the panel word them the same way.
 */
import { Clock } from "lucide-react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { citer } from "@/core/settings/textes";
import {
  acompteRestant,
  nomsTables,
  reservationActive,
  reservationEnRetard,
  STATUTS_RESERVATION,
  type VueReservation,
} from "@/domain/bookings/reservationsTables";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes } from "@/ui/theme/classes";

export const texteCouverts = (n: number): string => traduirePluriel(n, "{n} personne", "{n} personnes");

export const PastilleStatut = ({ statut }: Pick<VueReservation, "statut">) => {
  // Label and tone come from one table keyed by status, so a status looks the same wherever this
  // badge is used.
  const { libelle, ton } = STATUTS_RESERVATION[statut];
  return <Pastille ton={ton}>{libelle}</Pastille>;
};

interface Proprietes {
  reservation: VueReservation;
  /**
   * Compared with the start to tell whether the party is late; passed in so that the row needs no
   * clock of its own.
   */
  maintenant: number;
  onOuvrir: () => void;
}

/** A reservation among those of its day. */
export function LigneReservation({ reservation, maintenant, onOuvrir }: Proprietes) {
  const { debut, client, couverts, tables, note, verse, statut } = reservation;
  // The selector returns text, which is compared by value, so store changes that leave these names
  // alone do not redraw the row.
  const noms = useStore(donneesLocales, (donnees) => nomsTables(donnees, tables));
  // A reservation that is over no longer asks for money, hence 0 and no badge. Paid and remaining
  // amounts are tested separately, so a deposit paid in part shows both badges.
  const restant = reservationActive(reservation) ? acompteRestant(reservation) : 0;
  return (
    <button
      type="button"
      onClick={onOuvrir}
      className={classes(
        "flex w-full flex-wrap items-center gap-x-4 gap-y-2 px-4 py-3 text-left transition-colors hover:bg-surface-2 focus-visible:-outline-offset-2",
        statut === "annulee" && "text-encre-3 *:font-normal",
      )}
    >
      <span className="chiffres w-14 text-lg font-semibold">{formaterHeure(debut)}</span>
      <span className="min-w-0 flex-[1_1_12rem]">
        <span className="block truncate text-titre leading-5.5 font-semibold">{client.nom}</span>
        <span className="block text-petit leading-5 text-encre-3">
          {texteCouverts(couverts)}
          {noms && ` · ${noms}`}
          {note && ` · ${citer(note)}`}
        </span>
      </span>
      <span className="flex flex-wrap gap-1.5 max-sm:w-full max-sm:pl-18">
        {reservationEnRetard(reservation, maintenant) && (
          <Pastille ton="alerte" icone={Clock}>
            {traduire("En retard")}
          </Pastille>
        )}
        {verse > 0 && (
          <Pastille ton="succes" className="chiffres">
            <Montant valeur={verse} />
          </Pastille>
        )}
        {restant > 0 && (
          <Pastille ton="alerte" className="chiffres">
            {traduire("Acompte à verser : {montant}", { montant: montantDansPhrase(restant) })}
          </Pastille>
        )}
        <PastilleStatut statut={statut} />
      </span>
    </button>
  );
}
