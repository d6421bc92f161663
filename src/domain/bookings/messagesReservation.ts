/** Texts that a reservation leaves to others: to the customer by message, and to the journal. */
import { traduire } from "@/core/i18n/traduire";
import { enMs, formaterHeure, type Instant, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { JOUR_MS } from "@/core/settings/jours";
import { type ChampsReservation, dateReservation, type VueReservation } from "./reservationsTables";

/** Kept in French: the journal translates it where it is shown. */
export const texteJournalReservation = ({
  client,
  couverts,
}: Pick<ChampsReservation, "client" | "couverts">): string => `${client.nom} · ${couverts} pers.`;

/** `tables` are the names of the tables reserved. */
export function messageConfirmationReservation(
  { client, debut, couverts, verse, acompte }: VueReservation,
  { etablissement, tables }: { etablissement: string; tables: string },
): string {
  const lignes = [
    traduire("Bonjour {nom},", { nom: client.nom }),
    traduire(
      "Votre réservation chez {etablissement} est confirmée : {jour} à {heure}, pour {couverts} personne(s).",
      { etablissement, jour: dateReservation(jourLocal(debut)), heure: formaterHeure(debut), couverts },
    ),
  ];
  if (tables) lignes.push(traduire("Table : {tables}.", { tables }));
  if (verse > 0)
    lignes.push(
      traduire("Acompte reçu : {montant}, déduit de votre addition.", { montant: formaterMontant(verse) }),
    );
  else if (acompte > 0)
    lignes.push(
      traduire("Acompte demandé pour garantir la table : {montant}.", { montant: formaterMontant(acompte) }),
    );
  return [...lignes, traduire("À très bientôt !")].join("\n");
}

export function messageRappelReservation(
  { client, debut }: VueReservation,
  { etablissement, maintenant }: { etablissement: string; maintenant: Instant },
): string {
  const jour = jourLocal(debut);
  const demain = jour === jourLocal(enMs(maintenant) + JOUR_MS);
  return [
    traduire("Bonjour {nom},", { nom: client.nom }),
    traduire("Petit rappel : votre table chez {etablissement} vous attend {quand} à {heure}.", {
      etablissement,
      quand: demain ? traduire("demain") : traduire("le {jour}", { jour: dateReservation(jour) }),
      heure: formaterHeure(debut),
    }),
    traduire("Un empêchement ? Prévenez-nous en répondant à ce message."),
  ].join("\n");
}
