import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { garderCle, lireCle, lireJson } from "@/core/device/stockage";
import type { DevisSaisi } from "@/domain/documents/devisSaisi";

/** A quote that its seller was typing when the session locked, the phone rang or the power went. */
export interface DevisEnCours {
  /** The quote that it changes, or the id that a new one takes. */
  id: `proforma:${string}`;
  valeurs: DevisSaisi;
}

const cle = () => `mavek_devis_en_cours:${auteurCourant()}`;

export const garderDevisEnCours = (devis: DevisEnCours | undefined): Promise<void> =>
  garderCle(cle(), devis ? JSON.stringify(devis) : null);

export function devisEnCours(): DevisEnCours | undefined {
  const lu = lireJson(lireCle(cle())) as Partial<DevisEnCours> | null | undefined;
  return lu?.id && Array.isArray(lu.valeurs?.lignes) ? (lu as DevisEnCours) : undefined;
}
