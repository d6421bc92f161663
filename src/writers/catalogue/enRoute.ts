import { sommeDe } from "@/core/data/listes";

const ATTENTE_MAX_MS = 30_000;

/** How often records were changed, by the numbers that their revisions begin with. */
export const changementsDe = (fiches: readonly { _rev?: string }[]): number =>
  sommeDe(fiches, ({ _rev = "" }) => Number.parseInt(_rev, 10) || 0);

/**
 * A value that this device has just sent to the server and that replication hasn't brought back yet: the next change
 * builds on it, not on the older one that the store still holds. The count of changes tells which one is older: somebody
 * may have put the former value back.
 */
export class EnRoute<V> {
  private envoi: { valeur: V; changements: number; jusqua: number } | undefined;

  /** The latest value known, given the store's and how often it was changed. */
  actuelle(lue: V, changements: number): V {
    const { envoi } = this;
    if (envoi && performance.now() < envoi.jusqua && changements < envoi.changements) return envoi.valeur;
    this.envoi = undefined;
    return lue;
  }

  /** `fiches`: how many records this change has written. */
  noter(valeur: V, changements: number, fiches = 1): void {
    const avant = Math.max(changements, this.envoi?.changements ?? 0);
    this.envoi = { valeur, changements: avant + fiches, jusqua: performance.now() + ATTENTE_MAX_MS };
  }
}
