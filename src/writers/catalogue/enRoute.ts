const ATTENTE_MAX_MS = 30_000;

/**
 * A value that this device has just sent to the server and that replication hasn't brought back yet: the next change
 * builds on it, not on the older one that the store still holds.
 */
export class EnRoute<V> {
  private envoi: { valeur: V; jusqua: number; depassees: Set<string> } | undefined;

  /** The latest value known, given the store's. One that is neither ours nor older was made elsewhere since. */
  actuelle(lue: V): V {
    const { envoi } = this;
    if (envoi && performance.now() < envoi.jusqua && envoi.depassees.has(JSON.stringify([lue])))
      return envoi.valeur;
    this.envoi = undefined;
    return lue;
  }

  noter(lue: V, valeur: V): void {
    const depassees = this.envoi?.depassees ?? new Set();
    if (this.envoi) depassees.add(JSON.stringify([this.envoi.valeur]));
    depassees.add(JSON.stringify([lue]));
    this.envoi = { valeur, jusqua: performance.now() + ATTENTE_MAX_MS, depassees };
  }
}
