/*
 * Shows an employee's portrait, taken from a file passed in or from the photo stored in the local
 * data, and falls back to an initials avatar while no address is available.
 */
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { documentsEmploye } from "@/domain/staff/fichiersEmploye";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { classes, TAILLES_AVATAR, type TailleAvatar } from "@/ui/theme/classes";
import { type SourceFichier, useAdresseFichier } from "./useAdresseFichier";

interface Proprietes {
  employeId?: string;
  nom: string;
  taille: TailleAvatar;
  /** In place of the stored photo; null for none. */
  fichier?: SourceFichier | null;
}

/** A person's portrait; initials while there is none. */
export function PhotoEmploye({ employeId = "", nom, taille, fichier }: Proprietes) {
  const stockee = useStore(donneesLocales, (donnees) => documentsEmploye(donnees, employeId).photo?._id);
  // Null has to be tested on its own: `??` alone would treat it like undefined and bring the
  // stored photo back.
  const adresse = useAdresseFichier(fichier === null ? undefined : (fichier ?? stockee));
  if (!adresse) return <AvatarTeinte nom={nom} taille={taille} />;
  return <img src={adresse} alt="" className={classes("avatar object-cover", TAILLES_AVATAR[taille])} />;
}
