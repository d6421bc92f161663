/*
 * Turns a stay into a coloured pill, using the state statutMontre derives from the lists and the
 * stay.
 */
import { useListes } from "@/core/data/useListes";
import { ETATS_SEJOUR, type SejourSuivi, statutMontre } from "@/domain/bookings/sejours";
import { Pastille } from "@/ui/blocks/Pastille";

export function PastilleSejour({ sejour }: { sejour: SejourSuivi }) {
  const { libelle, ton } = ETATS_SEJOUR[statutMontre(useListes(), sejour)];
  return <Pastille ton={ton}>{libelle}</Pastille>;
}
