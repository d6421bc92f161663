import { traduire } from "@/core/i18n/traduire";

/** Printed on the contracts of an establishment that hasn't written its own. */
export const conditionsEvenementParDefaut = (): string =>
  [
    traduire(
      "1. La réservation devient ferme à la réception de l’acompte. En cas d’annulation par le client, l’acompte reste acquis à l’établissement.",
    ),
    traduire(
      "2. Les versements suivent l’échéancier ci-dessus ; le solde est réglé au plus tard une semaine avant l’événement.",
    ),
    traduire(
      "3. La caution est rendue après l’état des lieux. La casse, les dégâts et un nettoyage exceptionnel sont retenus sur la caution.",
    ),
    traduire(
      "4. Les heures au-delà de l’horaire prévu sont facturées au tarif en vigueur, de même que le carburant du groupe électrogène.",
    ),
    traduire(
      "5. Les prestataires extérieurs (traiteur, décoration, DJ) choisis par le client restent sous sa responsabilité.",
    ),
    traduire("6. Le client respecte la capacité de la salle, le voisinage et les consignes de sécurité."),
  ].join("\n");
