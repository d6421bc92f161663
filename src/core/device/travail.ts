import { fermerCle, garderCle } from "./stockage";

/** Keys of what people have typed or begun on this device. It belongs to the establishment, like its databases. */
export const CLES_TRAVAIL = {
  saisies: "mavek_saisies",
  paniers: "mavek_commandes_non_envoyees",
  demandesMomo: "mavek_demandes_momo",
  cloture: "mavek_cloture_commencee",
  prix: "mavek_prix_en_cours",
  bons: "mavek_bons_non_imprimes",
} as const;

/** Until the page is loaded again nothing more is kept: the screens that close would write theirs once more. */
export function figerTravail(): void {
  for (const cle of Object.values(CLES_TRAVAIL)) fermerCle(cle);
}

export async function effacerTravail(): Promise<void> {
  const effaces = Object.values(CLES_TRAVAIL).map((cle) => garderCle(cle, null));
  figerTravail();
  await Promise.all(effaces);
}
