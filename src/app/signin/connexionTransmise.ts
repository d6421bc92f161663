/** A member whom the access-link screen has identified is signed in by the lock screen of the next start. */

import type { Utilisateur } from "@/core/data/documents/catalogue";

const CLE_CONNEXION_LIEN = "mavek_connexion_lien";
const VALIDITE_MS = 3 * 60_000;

export function transmettreConnexion(id: string | undefined): void {
  try {
    sessionStorage.setItem(CLE_CONNEXION_LIEN, JSON.stringify({ id, jusqua: Date.now() + VALIDITE_MS }));
  } catch {
    // The lock screen then asks for the code.
  }
}

/** The member to sign in, once. Their document may still be on its way from the server: the next call then finds it. */
export function reprendreConnexion(actifs: readonly Utilisateur[]): Utilisateur | undefined {
  try {
    const { id, jusqua } = JSON.parse(sessionStorage.getItem(CLE_CONNEXION_LIEN) ?? "{}");
    if (!id) return;
    const perimee = !(jusqua >= Date.now());
    const membre = perimee ? undefined : actifs.find(({ _id }) => _id === id);
    if (perimee || membre) sessionStorage.removeItem(CLE_CONNEXION_LIEN);
    return membre;
  } catch {
    return;
  }
}
