import type { Base } from "@/core/data/bases";

export interface Repere {
  _id: string;
  _rev?: string;
}

/** What a database keeps of its own replication; `vide` before the first note. */
export const lireNote = <N extends Repere>(base: Base, vide: N): Promise<N> =>
  base.get<N>(vide._id).catch((erreur) => {
    if (erreur?.status !== 404) throw erreur;
    return vide;
  });

/**
 * A replication notes its progress on the remote after each batch, and waits for two answers before the next: over a
 * distant network that is most of its time. Here the first note is waited for and the later ones follow behind. One
 * that never arrives only makes a later replication begin earlier.
 */
export function reperesDifferes(distante: Base) {
  const lire = distante.get.bind(distante) as (id: string, ...reste: unknown[]) => Promise<Repere>;
  const ecrire = distante.put.bind(distante) as (repere: Repere) => Promise<PouchDB.Core.Response>;
  const connus = new Map<string, Repere>();
  const enRetard = new Set<string>();
  const enCours = new Set<string>();

  async function envoyer(id: string) {
    if (enCours.has(id)) return;
    enCours.add(id);
    for (let repere = connus.get(id); repere && enRetard.delete(id); repere = connus.get(id)) {
      const reponse = await ecrire(repere).catch(() => undefined);
      const dernier = connus.get(id);
      if (reponse && dernier) connus.set(id, { ...dernier, _rev: reponse.rev });
      else connus.delete(id);
    }
    enCours.delete(id);
  }

  return {
    get: async (id: string, ...reste: unknown[]) => {
      const connu = connus.get(id);
      return connu ? { ...connu } : lire(id, ...reste);
    },
    async put(repere: Repere) {
      const { _id: id } = repere;
      const connu = connus.get(id);
      if (!connu) {
        const reponse = await ecrire(repere);
        if (id.startsWith("_local/")) connus.set(id, { ...repere, _rev: reponse.rev });
        return reponse;
      }
      connus.set(id, { ...repere, _rev: connu._rev });
      enRetard.add(id);
      void envoyer(id);
      return { ok: true, id, rev: connu._rev };
    },
    /** After a failure: the server that comes back may have been restored from a copy, with older notes. */
    oublier: () => connus.clear(),
  };
}
