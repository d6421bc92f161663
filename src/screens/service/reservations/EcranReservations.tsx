/*
 * Shows the reservations of one chosen day with that day's figures, and beside them the next
 * active ones of later days. The lists are derived from the local data at each render; the state
 * holds only the day, the open window and a deposit to collect. A row opens its panel, the panel
 * can lead to the entry form, and either can hand back a deposit, which opens the payment window
 * once theirs is closed. Choosing an upcoming reservation only changes the day.
 */
import { CalendarClock, CalendarPlus, CalendarX, Users, Wallet } from "lucide-react";
import { useState } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { sommeChamp } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { localeCourante, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { EncaisserCompteClient } from "@/dialogs/customers/EncaisserCompteClient";
import {
  dateReservation,
  reservationActive,
  type VueReservation,
  vueReservations,
} from "@/domain/bookings/reservationsTables";
import { comptesClients } from "@/domain/customers/comptesClients";
import { PremieresActions } from "@/ui/blocks/ActionsPage";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { classes } from "@/ui/theme/classes";
import type { AcompteDu } from "./enregistrerReservation";
import { FenetreSaisieReservation } from "./FenetreSaisieReservation";
import { LigneReservation } from "./LigneReservation";
import { PanneauReservation } from "./PanneauReservation";

/**
 * Limits what the side list shows, not what is searched: the column appears as soon as one
 * reservation is ahead.
 */
const NOMBRE_PROCHAINES = 6;

/** With its first letter in upper case. */
const titreJour = (jour: Jour): string => {
  const texte = dateReservation(jour);
  // The locale decides the capital, as some languages have their own rule for a letter. Only the
  // first character changes, and an empty text stays empty.
  return texte.charAt(0).toLocaleUpperCase(localeCourante()) + texte.slice(1);
};

/**
 * One window at a time, told apart by the key that is present. The strings are ids rather than
 * reservations, so an open window follows the current data instead of a copy taken at the click.
 */
type Ouvert = { nouvelle: true } | { modifier: string } | { detail: string };

/** Table reservations, day by day. */
export function EcranReservations() {
  const donnees = useListes();
  const maintenant = useMaintenant(60_000);
  // Read once, when the screen opens: the clock passing midnight does not change the day on
  // display.
  const [jour, setJour] = useState(() => jourLocal(maintenant));
  const [ouvert, setOuvert] = useState<Ouvert>();
  // Kept apart from the open window, because closing the form or the panel must not lose the
  // deposit that it has just handed over.
  const [acompte, setAcompte] = useState<AcompteDu>();
  const fermer = () => setOuvert(undefined);

  const toutes = vueReservations(donnees);
  // The start is turned into a local day before it is compared. Cancelled and absent reservations
  // stay in, since the figures count them.
  const duJour = toutes.filter(({ debut }) => jourLocal(debut) === jour);
  // Later than the day on display, not than today: with the 12th chosen, one on the 12th stays out
  // and one on the 13th comes in. This needs days whose values sort in date order.
  const prochaines = toutes.filter((une) => reservationActive(une) && jourLocal(une.debut) > jour);
  const parId = (id: string) => toutes.find(({ _id }) => _id === id);
  // Without an account for that client in the data, the payment window stays closed while the
  // deposit is kept; it opens at the render that finds the account.
  const compte = acompte && comptesClients(donnees).get(acompte.clientId);
  const choisie = ouvert && "detail" in ouvert ? parId(ouvert.detail) : undefined;
  // Undefined when the id is no longer in the list. The form checks for this, or it would open
  // blank, as for a new reservation.
  const modifiee = ouvert && "modifier" in ouvert ? parId(ouvert.modifier) : undefined;

  const gestes = [
    {
      libelle: traduire("Nouvelle réservation"),
      icone: CalendarPlus,
      agir: () => setOuvert({ nouvelle: true }),
    },
  ];
  return (
    <CadreEcran
      titre={traduire("Réservations")}
      aide={traduire("Tables réservées, acomptes et arrivées")}
      choix={<ChoixDate pas="jour" valeur={jour} onChange={setJour} />}
      gestes={gestes}
    >
      <Chiffres reservations={duJour} />
      <div
        className={classes(
          "grid items-start gap-4",
          prochaines.length > 0 && "xl:grid-cols-[minmax(0,1fr)_22rem]",
        )}
      >
        <CadreCarte className="overflow-hidden">
          {duJour.length > 0 ? (
            <ul className="divide-y divide-trait">
              {duJour.map((reservation) => (
                <li key={reservation._id}>
                  <LigneReservation
                    reservation={reservation}
                    maintenant={maintenant}
                    onOuvrir={() => setOuvert({ detail: reservation._id })}
                  />
                </li>
              ))}
            </ul>
          ) : (
            <EtatVide
              icone={CalendarClock}
              titre={traduire("Aucune réservation ce jour-là")}
              description={traduire(
                "Notez les réservations au téléphone : heure, personnes, tables et acompte.",
              )}
              action={
                <span className="max-sm:hidden">
                  <PremieresActions actions={gestes} />
                </span>
              }
            />
          )}
        </CadreCarte>
        {prochaines.length > 0 && (
          <Prochaines reservations={prochaines.slice(0, NOMBRE_PROCHAINES)} onChoisir={setJour} />
        )}
      </div>
      {ouvert && ("nouvelle" in ouvert || modifiee) && (
        <FenetreSaisieReservation
          jour={jour}
          reservation={modifiee}
          toutes={toutes}
          onFermer={fermer}
          onEnregistre={({ debut, acompte: du }) => {
            fermer();
            // Goes to the day of the saved reservation, which may not be the one on display:
            // entered for the 14th while the 12th shows, it would otherwise be missing from the
            // day's list.
            setJour(jourLocal(debut));
            setAcompte(du);
          }}
        />
      )}
      {choisie && (
        <PanneauReservation
          reservation={choisie}
          onFermer={fermer}
          onModifier={() => setOuvert({ modifier: choisie._id })}
          onAcompte={(du) => {
            // The panel is drawn as long as its id is held, so it has to be let go or it would
            // stay open along with the payment window.
            fermer();
            setAcompte(du);
          }}
        />
      )}
      {acompte && compte && (
        <EncaisserCompteClient compte={compte} acompte={acompte} onFermer={() => setAcompte(undefined)} />
      )}
    </CadreEcran>
  );
}

function Chiffres({ reservations }: { reservations: readonly VueReservation[] }) {
  const attendues = reservations.filter(reservationActive).length;
  const annulees = reservations.filter(({ statut }) => statut === "annulee").length;
  // Of ten reservations with two cancelled and one absent, the first figure is 8 and the people
  // are summed over 7. Deposits are summed over all ten, whatever became of the reservation.
  const venues = reservations.filter(({ statut }) => statut !== "annulee" && statut !== "absente");
  return (
    <BandeauChiffres libelle={traduire("Chiffres du jour")}>
      <Indicateur
        accent
        libelle={traduire("Réservations")}
        icone={CalendarClock}
        valeur={reservations.length - annulees}
        detail={traduirePluriel(attendues, "{n} attendue", "{n} attendues")}
      />
      <Indicateur libelle={traduire("Personnes")} icone={Users} valeur={sommeChamp(venues, "couverts")} />
      <Indicateur
        libelle={traduire("Acomptes versés")}
        icone={Wallet}
        valeur={formaterMontant(sommeChamp(reservations, "verse"))}
      />
      <Indicateur libelle={traduire("Annulées¦réservations")} icone={CalendarX} valeur={annulees} />
    </BandeauChiffres>
  );
}

interface ProprietesProchaines {
  reservations: readonly VueReservation[];
  /**
   * Receives the day, not the reservation: the click brings that day's list up and opens no panel.
   * The upcoming ones then start after the new day.
   */
  onChoisir: (jour: Jour) => void;
}

const Prochaines = ({ reservations, onChoisir }: ProprietesProchaines) => (
  <CadreCarte className="overflow-hidden">
    <EnteteCarte titre={traduire("Prochaines réservations")} />
    <ul className="divide-y divide-trait">
      {reservations.map(({ _id, debut, client, couverts }) => (
        <li key={_id}>
          <button
            type="button"
            onClick={() => onChoisir(jourLocal(debut))}
            className="flex w-full items-center gap-3 px-4 py-2.5 text-left transition-colors hover:bg-surface-2 focus-visible:-outline-offset-2"
          >
            <span className="min-w-0 flex-1">
              <span className="block truncate font-medium">{client.nom}</span>
              <span className="chiffres block text-xs leading-4.5 text-encre-3">
                {titreJour(jourLocal(debut))} · {formaterHeure(debut)}
              </span>
            </span>
            <span className="chiffres text-petit text-encre-2">{traduire("{n} pers.", { n: couverts })}</span>
          </button>
        </li>
      ))}
    </ul>
  </CadreCarte>
);
