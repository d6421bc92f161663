import { useStore } from "zustand";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { aDroit } from "./droits";
import type { Droit } from "./tables/groupesDroits";

/** Whether the signed-in person has a right. */
export const useDroit = (droit: Droit): boolean =>
  useStore(sessionUtilisateur, ({ utilisateur }) => aDroit(utilisateur?.role, droit));
