/*
 * Books the demo restaurant's tables by writing reservation records, their later steps and
 * matching journal entries into the chronique. The inner function reserver does this for each
 * party, with times set relative to the installation so that the scene stays current whenever the
 * demo is installed. A booking is stored first, because its step needs the generated id and start
 * time. Customers known to the house come from blocClient, others are written out in full.
 */
import type { EtapeReservation, Reservation } from "@/core/data/documents/reservations";
import { entree } from "@/core/data/ecrireDocument";
import { texteJournalReservation } from "@/domain/bookings/messagesReservation";
import type { Chronique } from "../chronique";
import { idDe } from "../metier";

type Champs = Partial<Reservation> & Pick<Reservation, "client" | "debut" | "couverts">;
type Suite = Pick<EtapeReservation, "etape"> & Partial<EtapeReservation> & { le: string };

const tables = (...noms: string[]) => noms.map((nom) => idDe("table", nom));

/** The first quarter of an hour so many minutes after the installation, or before. */
const quart = ({ maintenant }: Chronique, minutes: number): string =>
  new Date(Math.ceil((maintenant + minutes * 60_000) / 900_000) * 900_000).toISOString();

/** Parties expected today and on the next days; one has sat down, one is late, one won't come. */
export function reserverTables(chronique: Chronique): void {
  const parId = chronique.caissier;
  // le is when the booking was made, not when the party is due; that is champs.debut. Without a
  // suite the reservation stays as created.
  const reserver = (cle: string, le: string, champs: Champs, suite?: Suite) => {
    // The defaults come before champs so that a booking can override them, and parId comes last so
    // that it can't be overridden. "voisine" names no table and so gets an empty list.
    const commun = { tables: [], acompte: 0, ...champs, parId };
    const reservation = chronique.noter<Reservation>("reservation", `demo-${cle}`, le, commun);
    const { _id: reservationId, client, debut } = reservation;
    chronique.journal(le, entree(parId, "reservation.creation", texteJournalReservation(reservation)));
    if (!suite) return;
    const { le: quand, etape, ...reste } = suite;
    // le has been taken out of reste because noter receives it separately. The step repeats the
    // reservation's debut unless the suite gives its own.
    const faits = { reservationId, etape, debut, ...reste, parId };
    // The key joins reservation and step, so the same step noted twice for one reservation would
    // have the same key.
    chronique.noter<EtapeReservation>("reservation_etape", `${reservationId}:${etape}`, quand, faits);
    chronique.journal(quand, entree(parId, `reservation.${etape}`, client.nom));
  };

  // quart rounds up by less than 15 minutes, so this start falls between 70 and 55 minutes ago.
  // The arrival 53 minutes ago therefore comes after it, whatever the minute of the installation.
  reserver(
    "anniversaire",
    chronique.instant(2, 980),
    {
      client: { nom: "Carole Etoa", telephone: "237600000111" },
      debut: quart(chronique, -70),
      couverts: 4,
      tables: tables("Terrasse 1"),
      note: "Anniversaire, gâteau au frais dès midi.",
    },
    { etape: "arrivee", le: chronique.ilYA(53), tableId: idDe("table", "Terrasse 1") },
  );
  // With no step noted, this party is overdue by 35 to 50 minutes: at 14:07, 50 minutes earlier is
  // 13:17, rounded up to 13:30.
  reserver("retard", chronique.instant(1, 1_020), {
    client: { nom: "Blaise Ekwalla", telephone: "237600000112" },
    debut: quart(chronique, -50),
    couverts: 2,
    tables: tables("Table 3"),
  });
  reserver("habitue", chronique.instant(1, 1_080), {
    client: chronique.blocClient("habitue"),
    debut: quart(chronique, 45),
    couverts: 2,
    tables: tables("Table 6"),
  });
  reserver("abonne", chronique.instant(1, 1_090), {
    client: chronique.blocClient("abonne"),
    debut: quart(chronique, 120),
    couverts: 4,
    tables: tables("Terrasse 2"),
    acompte: 15_000,
    note: "Au calme, loin de la sono.",
  });
  reserver(
    "voisine",
    chronique.instant(3, 700),
    { client: chronique.blocClient("voisine"), debut: quart(chronique, 90), couverts: 3 },
    { etape: "annulee", le: chronique.instant(1, 1_100), motif: "Annulée par le client" },
  );

  // The key makes the id that DEPOTS_PREPAYES_DEMO names as "reservation:demo-famille", with the
  // same 20,000; change both together. The booking of day 3 comes before that payment and the
  // confirmation, both on day 2. A negative day lies after the installation.
  reserver(
    "famille",
    chronique.instant(3, 640),
    {
      client: chronique.blocClient("famille"),
      debut: chronique.instant(-1, 1_110),
      couverts: 8,
      tables: tables("Terrasse 5"),
      acompte: 20_000,
      note: "Anniversaire de la grand-mère : gâteau apporté par la famille.",
    },
    { etape: "confirmee", le: chronique.instant(2, 1_101) },
  );
  reserver("docteur", chronique.instant(1, 760), {
    client: { nom: "Dr Solange Mbida", telephone: "237600000113" },
    debut: chronique.instant(-1, 1_140),
    couverts: 2,
    tables: tables("Table 6"),
  });
  reserver("societe", chronique.instant(2, 600), {
    client: chronique.blocClient("societe"),
    debut: chronique.instant(-1, 720),
    couverts: 6,
    tables: tables("Table 1", "Table 2"),
    note: "Repas d’affaires, facture au nom de la société.",
  });
  reserver("equipe", chronique.instant(1, 700), {
    client: chronique.blocClient("equipe"),
    debut: chronique.instant(-2, 690),
    couverts: 10,
    tables: tables("Salon VIP"),
    note: "Déjeuner d’équipe, deux végétariens.",
  });
}
