/** What a client reads on WhatsApp about their visit. */

import { traduire } from "@/core/i18n/traduire";

interface Message {
  /**
   * The fields go into the texts as given, so the caller has already put the hour in the zone and
   * the form that the client should read.
   */
  nom: string;
  etablissement: string;
  heure: string;
}

/**
 * `prestations` is one ready-made text, not a list. Without `avec`, or with an empty one, the
 * sentence leaves out who receives the client.
 */
export function messageConfirmationRendezVous({
  nom,
  etablissement,
  jour,
  heure,
  avec,
  prestations,
}: Message & { jour: string; avec?: string | undefined; prestations: string }): string {
  const valeurs = { etablissement, jour, heure };
  // The two variants are whole sentences, not one sentence with a piece added, so a translation
  // can place the person where its grammar wants. One array entry makes one line of the message.
  return [
    traduire("Bonjour {nom},", { nom }),
    avec
      ? traduire("Votre rendez-vous chez {etablissement} est confirmé : {jour} à {heure}, avec {avec}.", {
          ...valeurs,
          avec,
        })
      : traduire("Votre rendez-vous chez {etablissement} est confirmé : {jour} à {heure}.", valeurs),
    traduire("Prestations : {prestations}.", { prestations }),
    traduire("Pour le déplacer ou l’annuler, répondez simplement à ce message."),
  ].join("\n");
}

/** `jour`: "demain", or the day with its article. */
export const messageRappelRendezVous = ({
  nom,
  etablissement,
  jour,
  heure,
}: Message & { jour: string }): string =>
  [
    traduire("Bonjour {nom},", { nom }),
    traduire("Petit rappel : votre rendez-vous chez {etablissement} est {jour} à {heure}.", {
      etablissement,
      jour,
      heure,
    }),
    traduire("Si vous avez un empêchement, prévenez-nous en répondant à ce message. À bientôt !"),
  ].join("\n");

export const messageTourProche = ({ nom, etablissement, heure }: Message): string =>
  [
    traduire("Bonjour {nom},", { nom }),
    traduire("C’est bientôt votre tour chez {etablissement} : vers {heure}.", { etablissement, heure }),
    traduire("À tout de suite !"),
  ].join("\n");
