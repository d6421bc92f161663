/** Texts that a reservation leaves to others: to the customer by message, and to the journal. */

import { traduire } from "@/core/i18n/traduire";
import { enMs, heureDansFuseau, type Instant, jourDansFuseau } from "@/core/settings/fuseaux";
import { JOUR_MS } from "@/core/settings/jours";
import { formaterMontantDevise } from "@/core/settings/montants";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { type ChampsReservation, dateReservation, type VueReservation } from "./reservationsTables";

/** Kept in French: the journal translates it where it is shown. */
export const texteJournalReservation = ({
  client,
  couverts,
}: Pick<ChampsReservation, "client" | "couverts">): string => `${client.nom} · ${couverts} pers.`;

/** `tables` are the names of the tables reserved, as they stand after the word "Table". */
export function messageConfirmationReservation(
  { client, debut, couverts, verse, acompte }: VueReservation,
  tables: string,
  { nom: etablissement, fuseau, monnaie }: Pick<Reglages, "nom" | "fuseau" | "monnaie">,
): string {
  // Day and hour are both read from `debut` in the zone of the establishment. With the zone of the
  // device, a late booking could show another date than the one the customer agreed to.
  const lignes = [
    traduire("Bonjour {nom},", { nom: client.nom }),
    traduire(
      "Votre réservation chez {etablissement} est confirmée : {jour} à {heure}, pour {couverts} personne(s).",
      {
        etablissement,
        jour: dateReservation(jourDansFuseau(debut, fuseau)),
        heure: heureDansFuseau(debut, fuseau),
        couverts,
      },
    ),
  ];
  // An empty `tables` drops the line, so no label is left without a name.
  if (tables) lignes.push(traduire("Table : {tables}.", { tables }));
  // Money received goes before money asked: with 2,000 paid of 5,000 asked, only the 2,000
  // received is told. When both are 0, the message doesn't speak of a deposit.
  if (verse > 0)
    lignes.push(
      traduire("Acompte reçu : {montant}, déduit de votre addition.", {
        montant: formaterMontantDevise(verse, monnaie),
      }),
    );
  else if (acompte > 0)
    lignes.push(
      traduire("Acompte demandé pour garantir la table : {montant}.", {
        montant: formaterMontantDevise(acompte, monnaie),
      }),
    );
  return [...lignes, traduire("À très bientôt !")].join("\n");
}

export function messageRappelReservation(
  { client, debut }: VueReservation,
  maintenant: Instant,
  { nom: etablissement, fuseau }: Pick<Reglages, "nom" | "fuseau">,
): string {
  const jour = jourDansFuseau(debut, fuseau);
  // Compares calendar days, not a distance of 24 hours: at 23:00 on the 1st, a table at 20:00 on
  // the 2nd is "demain", and one at 00:30 on the 3rd is told by its date. A table for today is
  // told by its date too.
  const demain = jour === jourDansFuseau(enMs(maintenant) + JOUR_MS, fuseau);
  return [
    traduire("Bonjour {nom},", { nom: client.nom }),
    traduire("Petit rappel : votre table chez {etablissement} vous attend {quand} à {heure}.", {
      etablissement,
      quand: demain ? traduire("demain") : traduire("le {jour}", { jour: dateReservation(jour) }),
      heure: heureDansFuseau(debut, fuseau),
    }),
    traduire("Un empêchement ? Prévenez-nous en répondant à ce message."),
  ].join("\n");
}
