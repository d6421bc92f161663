import type { Collections } from "@/core/data/documents/collections";
import type { BlocClient } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { nettoyerTelephone } from "@/core/settings/telephones";
import {
  acompteRestant,
  debutReservation,
  refusReservation,
  type SaisieReservation,
  type VueReservation,
} from "@/domain/bookings/reservationsTables";
import { comptesClients } from "@/domain/customers/comptesClients";
import { clientMemeTelephone } from "@/domain/customers/ficheClient";
import { sessionOuverte } from "@/domain/till/bilanSession";
import {
  clientPourAcompte,
  creerReservation,
  modifierReservation,
} from "@/writers/bookings/reservationsTables";

export interface FormulaireSaisi extends SaisieReservation {
  tables: readonly string[];
  note: string;
}

export interface AcompteDu {
  reservationId: string;
  clientId: string;
  montant: number;
}

export interface ReservationEnregistree {
  debut: string;
  /** Deposit to collect now, when the person's till is open. */
  acompte?: AcompteDu;
}

/**
 * The client of a reservation with their account, when they have one. A changed reservation keeps its account, unless it
 * passed to somebody else: a deposit must not land on the account of whoever had the table before.
 */
function clientReserve(
  donnees: Collections,
  saisie: Pick<SaisieReservation, "nom" | "telephone">,
  actuelle?: VueReservation,
): BlocClient {
  const nom = saisie.nom.trim();
  const telephone = nettoyerTelephone(saisie.telephone);
  const { client, verse = 0 } = actuelle ?? {};
  const memePersonne = verse > 0 || client?.nom === nom || client?.telephone === telephone;
  const clientId =
    (memePersonne && client?.clientId) || clientMemeTelephone(comptesClients(donnees), telephone)?._id;
  return { nom, ...(telephone && { telephone }), ...(clientId && { clientId }) };
}

/** Writes what the form holds, already checked; the ids are made from the form's key. */
export async function enregistrerReservation(
  donnees: Collections,
  saisie: FormulaireSaisi,
  { parId, cle }: { parId: IdPersonne; cle: string },
  actuelle?: VueReservation,
): Promise<ReservationEnregistree> {
  const refus = actuelle && refusReservation(donnees, actuelle._id);
  if (refus) throw new Error(refus);
  const { jour, heure, couverts, tables, acompte } = saisie;
  const debut = debutReservation(jour, heure, fuseauEtablissement()) ?? "";
  const note = saisie.note.trim();
  const client = clientReserve(donnees, saisie, actuelle);
  if (acompte > 0) client.clientId = await clientPourAcompte(donnees, client, parId, `client:${cle}`);
  const champs = { client, debut, couverts, tables: [...tables], acompte, ...(note && { note }) };
  const nouvelle = `reservation:${cle}` as const;
  const reservationId = actuelle?._id ?? nouvelle;
  if (actuelle) await modifierReservation(reservationId, champs, parId, `reservation_modif:${cle}`);
  else await creerReservation(champs, parId, nouvelle);

  const montant = acompteRestant({ acompte, verse: actuelle?.verse ?? 0 });
  const { clientId } = client;
  if (!montant || !clientId || !sessionOuverte(donnees, parId)) return { debut };
  return { debut, acompte: { reservationId, clientId, montant } };
}
