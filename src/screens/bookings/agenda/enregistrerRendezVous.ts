/*
 * Turns what the booking form holds into a written appointment and tells the user and the client
 * about it. The same day calculation serves the form while it is filled in and the save itself,
 * which repeats it on the latest local data, so a person is assigned from what is known at that
 * moment. Saving doesn't notify: the caller announces afterwards, with the fields that were
 * returned. The arrival of a client is the exception, written and announced in one call.
 */
import type { Ressource } from "@/core/data/documents/catalogue";
import type { IdDe } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { heureLocaleVersIso } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import { fuseauEtablissement, reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { lienWhatsApp } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { occupations, ressourcesActives } from "@/domain/bookings/creneauxRdv";
import { messageConfirmationRendezVous } from "@/domain/bookings/messagesRendezVous";
import {
  type ChampsRdv,
  comptesRendezVous,
  ETATS_RDV,
  type RendezVous,
  vueRendezVous,
} from "@/domain/bookings/rendezVous";
import { champsSaisis, disponibilites, type RendezVousSaisi } from "@/domain/bookings/rendezVousSaisi";
import { dateReservation } from "@/domain/bookings/reservationsTables";
import { comptesClients } from "@/domain/customers/comptesClients";
import { blocClientSaisi } from "@/domain/customers/ficheClient";
import { arriveeRdv, creerRdv, modifierRdv } from "@/writers/bookings/rendezVous";

/** What takes people and stations on a day and in the night after it, beside the appointment that is being moved. */
export function journeeLibre(
  tous: readonly RendezVous[],
  personnes: readonly Ressource[],
  { jour, sauf }: { jour: Jour; sauf: string | undefined },
  fuseau: string,
) {
  const minuit = (un: Jour) => heureLocaleVersIso(un, "00:00", fuseau);
  // Two days from local midnight, so that a visit running past midnight still meets what is booked
  // after it. For the 12th the window goes from 00:00 on the 12th to 00:00 on the 14th.
  const [debut, fin] = [minuit(jour), minuit(decalerJour(jour, 2))];
  // Keeps whatever touches the window, even if it began the day before. The comparisons are
  // strict: an appointment that ends exactly at the first midnight, or starts exactly at the last,
  // is left out.
  const autres = tous.filter((rdv) => rdv._id !== sauf && rdv.fin > debut && rdv.debut < fin);
  return {
    personnes: personnes.map(({ _id }) => _id),
    autres: occupations(autres, maintenantServeur()),
    fuseau,
  };
}

/** Writes the appointment, with the order of its deposit when one is asked. `rdv`: as it was when the form opened. */
export async function enregistrerRendezVous(
  saisi: RendezVousSaisi,
  cle: string,
  rdv: RendezVous | undefined,
): Promise<{ champs: ChampsRdv; commandeId?: string | undefined }> {
  const donnees = donneesLocales.getState();
  const tous = vueRendezVous(donnees);
  const fuseau = fuseauEtablissement();
  // The appointment as it stands now, as opposed to `rdv`, which dates from the opening of the
  // form. The status is checked on this one, so a visit that was started, finished or cancelled
  // meanwhile isn't moved.
  const actuel = rdv && indexerParId(tous).get(rdv._id);
  if (actuel && actuel.statut !== "prevu" && actuel.statut !== "confirme")
    throw new Error(
      traduire("Ce rendez-vous a changé entre-temps : {statut}.", {
        statut: ETATS_RDV[actuel.statut].libelle.toLowerCase(),
      }),
    );
  const personnes = ressourcesActives(donnees.ressources, "personne");
  // A new appointment leaves out its own future id too: if an earlier try with the same key was
  // already stored, it mustn't take up the slot it is asking for.
  const journee = journeeLibre(tous, personnes, { jour: saisi.jour, sauf: rdv?._id ?? `rdv:${cle}` }, fuseau);
  const { nom, telephone } = saisi;
  // A missing phone number counts as equal to an empty field. When neither value changed, the
  // client block is kept as it is instead of being matched again among the customers. For a new
  // appointment the names can't be equal, so matching takes place.
  const memeClient = rdv?.client.nom === nom && (rdv.client.telephone ?? "") === telephone;
  const client = memeClient
    ? rdv.client
    : blocClientSaisi(comptesClients(donnees), { nom, telephone }, rdv?.client);
  // The person comes from the availability just computed, not straight from the field, which may
  // be empty for no preference.
  const champs = champsSaisis(saisi, client, disponibilites(saisi, journee).ressourceId, fuseau);
  const parId = auteurCourant();
  if (rdv) {
    // The writer receives the opening snapshot beside the new fields, not the current copy. No
    // order comes back from an edit.
    await modifierRdv(rdv._id as IdDe<"rdv">, rdv, champs, parId);
    return { champs };
  }
  // The deposit is reduced to yes or no here; the amount itself is left to the payment step that
  // the caller opens.
  const commandeId = await creerRdv(champs, parId, `rdv:${cle}`, { acompte: saisi.acompte > 0 });
  return { champs, commandeId };
}

/** What a client is told of an appointment, and how it is sent. */
export function lienConfirmation({ client, debut, ressourceId, prestations }: ChampsRdv): string | undefined {
  const { ressources } = donneesLocales.getState();
  // With no person booked the lookup finds nothing and `avec` is undefined. The result can be
  // undefined too, so callers must cope with having no link.
  return lienWhatsApp(
    client.telephone,
    messageConfirmationRendezVous({
      nom: client.nom,
      etablissement: reglagesEtablissement().nom,
      jour: dateReservation(jourLocal(debut)),
      heure: formaterHeure(debut),
      avec: indexerParId(ressources).get(ressourceId ?? "")?.nom,
      prestations: prestations.map(({ nom }) => nom).join(", "),
    }),
  );
}

/**
 * Expects the fields that were written, so the notice names the person finally assigned. The
 * confirmation link is added just when one could be built.
 */
export function annoncer(champs: ChampsRdv, modifie: boolean): void {
  const { client, debut, ressourceId } = champs;
  const { ressources } = donneesLocales.getState();
  const href = lienConfirmation(champs);
  notifier(modifie ? traduire("Rendez-vous modifié") : traduire("Rendez-vous enregistré"), {
    detail: joindre(
      client.nom,
      `${dateReservation(jourLocal(debut))} ${formaterHeure(debut)}`,
      indexerParId(ressources).get(ressourceId ?? "")?.nom,
    ),
    ...(href && { lien: { libelle: traduire("Confirmer sur WhatsApp"), href } }),
  });
}

/** The client is in the chair. `ressourceId`: who serves them, when nobody was booked. */
export async function accueillir(rdv: RendezVous, ressourceId?: string): Promise<void> {
  // The write is awaited first, and the balance below is read from the local data after it, so a
  // failed arrival shows no notice.
  await arriveeRdv(rdv, auteurCourant(), ressourceId);
  notifier(traduire("Client arrivé"), {
    detail: traduire("{client} · à encaisser à la fin : {montant}", {
      client: rdv.client.nom,
      montant: formaterMontant(comptesRendezVous(donneesLocales.getState(), rdv).reste),
    }),
  });
}
