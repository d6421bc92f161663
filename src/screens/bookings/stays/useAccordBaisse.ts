/*
 * Puts a manager's approval between a lower stay amount and its writing. The hook gives the
 * function to await and the window that the calling component has to render for the question to
 * show.
 */
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useAccordGerant } from "@/dialogs/approval/useAccordGerant";
import type { SejourSuivi } from "@/domain/bookings/sejours";

/** A lower bill is approved by a responsible, however it comes: `accorder` gives who did. */
export function useAccordBaisse() {
  const { demander, fenetre } = useAccordGerant();
  // Asks only for a real drop: from 30,000 to 20,000 it submits 10,000 out of 30,000. An equal or
  // higher amount returns the current user at once.
  const accorder = async ({ numero }: SejourSuivi, avant: number, apres: number) =>
    apres < avant
      ? demander({
          droit: "ligne.annuler",
          titre: traduire("Baisser le séjour {numero}", { numero }),
          montant: avant - apres,
          total: avant,
          explication: traduire(
            "L’hébergement passe de {avant} à {apres} : la ligne de la note est annulée et remplacée, un gérant valide.",
            { avant: formaterMontant(avant), apres: formaterMontant(apres) },
          ),
        })
      : auteurCourant();
  return { accorder, fenetre };
}
export type AccorderBaisse = ReturnType<typeof useAccordBaisse>["accorder"];
