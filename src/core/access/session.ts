/** Who is signed in, for what is drawn again when that changes. */

import { useStore } from "zustand";
import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { type Accord, aDroit, demandeAccord } from "./droits";
import type { Droit } from "./tables/groupesDroits";

export const useUtilisateur = (): Utilisateur | null =>
  useStore(sessionUtilisateur, ({ utilisateur }) => utilisateur);

/**
 * Selecting the role alone means that other changes to the person don't cause a redraw.
 */
export const useRole = (): Role | undefined =>
  useStore(sessionUtilisateur, ({ utilisateur }) => utilisateur?.role);

export const useDroit = (droit: Droit): boolean =>
  useStore(sessionUtilisateur, ({ utilisateur }) => aDroit(utilisateur?.role, droit));

/** Follows the owner's changes too. */
export function useDemandeAccord(accord: Accord | undefined): boolean {
  const role = useRole();
  // The selector ignores the local data it is handed: the subscription is there to run
  // `demandeAccord` again whenever that data changes, and the component redraws only when the
  // answer differs.
  return useStore(donneesLocales, () => demandeAccord(role, accord));
}
