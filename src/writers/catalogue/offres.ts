/*
 * Saves and deletes promotions and packages through the shared record functions, after bringing
 * the form into the shape to be stored: empty details become undefined, and fields that don't
 * apply to the chosen formula are dropped.
 */
import type { Forfait, Promotion } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { enregistrerFiche, supprimerFiche } from "./enregistrement";
import type { Fiche } from "./produits";

export function enregistrerPromotionLocal(
  fiche: Omit<Fiche<Promotion>, "actif"> & { actif?: boolean },
  parId: string,
) {
  const { debut, fin, du, au } = fiche;
  // The days are sorted as numbers, on a copy so that the form's own list isn't reordered.
  return enregistrerFiche<Promotion>(
    "promotion",
    {
      ...fiche,
      jours: [...fiche.jours].sort((a, b) => a - b),
      debut: debut || undefined,
      fin: fin || undefined,
      du: du || undefined,
      au: au || undefined,
    },
    parId,
    (nom) => traduire("La promotion « {nom} » existe déjà.", { nom }),
  );
}

export const supprimerPromotionLocal = supprimerFiche;

export function enregistrerForfaitLocal(
  fiche: Omit<Fiche<Forfait>, "actif"> & { actif?: boolean },
  parId: string,
) {
  // Sessions are counted in one place only. With "seances" each service keeps its own count and
  // the overall one is cleared; with another formula the services lose theirs and the overall one
  // stays.
  const parSeances = fiche.formule === "seances";
  return enregistrerFiche<Forfait>(
    "forfait",
    {
      ...fiche,
      prestations: fiche.prestations.map(({ produitId, seances }) =>
        parSeances ? { produitId, seances } : { produitId },
      ),
      seances: parSeances ? undefined : fiche.seances,
      validite: fiche.validite || undefined,
    },
    parId,
    (nom) => traduire("Le forfait « {nom} » existe déjà.", { nom }),
  );
}

export const supprimerForfaitLocal = supprimerFiche;
