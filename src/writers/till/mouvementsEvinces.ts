import type { MouvementCaisse } from "@/core/data/documents/caisse";
import { ecrireEnLot } from "../ecriture";
import { evinces } from "../evinces";

/**
 * Two tills out of touch may each pay the same expense, or give back the same deposit. Both drawers are lighter, but only
 * one cash-out is kept: the other till files its own again. `avant`, `apres`: the list of the store around a change.
 */
export async function classerMouvementsEvinces(
  avant: readonly MouvementCaisse[],
  apres: readonly MouvementCaisse[],
): Promise<void> {
  await ecrireEnLot(
    evinces(avant, apres, "creeLe").map(({ _rev, ...mouvement }) => ({
      ...mouvement,
      _id: `${mouvement._id}:${mouvement.sessionId}`,
    })),
  );
}
