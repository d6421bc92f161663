/*
 * Turns the vehicle, measurements and next service of a job into short texts, used by both the job
 * window and the deposit slip, so the two read alike.
 */
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterEntier } from "@/core/settings/formats";
import { dateLongue } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { NIVEAUX_CARBURANT } from "@/domain/workshop/tablesAtelier";
import type { EtatTravail } from "@/domain/workshop/travaux";

/**
 * Both a missing reading and 0 give false instead of a "0 km" text.
 */
const kilometres = (km: number | undefined) => !!km && traduire("{n} km", { n: formaterEntier(km) });

function carburant(niveau: string | undefined) {
  // The level is stored as free text, so the cast only satisfies the index type. A level absent
  // from the table gives undefined, and no fuel text is made.
  const libelle = NIVEAUX_CARBURANT[niveau as keyof typeof NIVEAUX_CARBURANT];
  return libelle && traduire("Carburant : {niveau}", { niveau: libelle });
}

/** Each on one line, empty when nothing was entered. */
export const decrireTravail = ({ vehicule, mesures = {}, rappel }: EtatTravail) => ({
  vehicule: joindre(
    vehicule?.annee,
    kilometres(vehicule?.km),
    carburant(vehicule?.carburant),
    vehicule?.chassis,
  ),
  mesures: Object.entries(mesures)
    .map(([nom, valeur]) => `${nom} ${valeur}`.trim())
    .join(", "),
  rappel: joindre(rappel?.motif, rappel?.le && dateLongue(jourLocal(rappel.le)), kilometres(rappel?.km)),
});
