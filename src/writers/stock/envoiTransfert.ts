import type { Mouvement } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { apiGestion } from "@/core/device/apiGestion";
import { ErreurApi } from "@/core/device/appelServeur";
import { sousCodeGestion } from "@/core/device/codeGestion";

export interface Transfert extends Omit<Parameters<typeof apiGestion.transfererStock>[0], "destination"> {
  vers: { id: string; nom: string };
}

const envois = (): Mouvement[] =>
  donneesLocales.getState().mouvements.filter(({ nature }) => nature === "envoi");

const contenu = (lignes: Transfert["lignes"]): string =>
  JSON.stringify(lignes.map(({ articleId, quantite }) => [articleId, quantite]));

/**
 * A transfer that somebody is sending. The server writes it, and twice when it is asked twice: after an answer that never
 * came, only what replication brings tells whether the goods have left.
 */
export class EnvoiTransfert {
  /** Transfers known before the request that got no answer. */
  private anciens: ReadonlySet<string> | undefined;

  private parti({ vers, lignes }: Transfert): Mouvement | undefined {
    return envois().find(
      (envoi) =>
        this.anciens?.has(envoi._id) === false &&
        envoi.etablissement?.nom === vers.nom &&
        contenu(envoi.lignes) === contenu(lignes),
    );
  }

  /** The last request may have been heard, and nothing tells yet. */
  estIncertain(transfert: Transfert): boolean {
    return !!this.anciens && !this.parti(transfert);
  }

  async envoyer(transfert: Transfert): Promise<{ numero: string; crees: string[] }> {
    const parti = this.parti(transfert);
    if (parti) return { numero: parti.reference ?? "", crees: [] };
    const anciens = this.anciens ?? new Set(envois().map(({ _id }) => _id));
    const { vers, ...champs } = transfert;
    try {
      return await sousCodeGestion(() => apiGestion.transfererStock({ ...champs, destination: vers.id }));
    } catch (echec) {
      if (echec instanceof ErreurApi && echec.status === 0) this.anciens = anciens;
      throw echec;
    }
  }
}
