/** Who is signed in, for what is drawn again when that changes. */

import { useStore } from "zustand";
import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { aDroit } from "./droits";
import type { Droit } from "./tables/groupesDroits";

export const useUtilisateur = (): Utilisateur | null =>
  useStore(sessionUtilisateur, ({ utilisateur }) => utilisateur);

export const useRole = (): Role | undefined =>
  useStore(sessionUtilisateur, ({ utilisateur }) => utilisateur?.role);

export const useDroit = (droit: Droit): boolean =>
  useStore(sessionUtilisateur, ({ utilisateur }) => aDroit(utilisateur?.role, droit));
