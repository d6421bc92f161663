import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { ErreurApi } from "@/core/device/appelServeur";
import { auteurCourant } from "@/core/device/sessionUtilisateur";

type Liste =
  | "articles"
  | "categories"
  | "forfaits"
  | "fournisseurs"
  | "modeles"
  | "produits"
  | "promotions"
  | "ressources"
  | "tables";

/** A save that is not known to be done. */
interface Envoi {
  /** The server knows the next try by it. */
  essai: string;
  contenu: string;
  liste: Liste;
  nom: string;
  /** The list before it. */
  avant: readonly { _id: string }[];
  /** Asks for it again: its answer never came. */
  terminer?: () => Promise<unknown>;
}

/**
 * The records that one form or one run saves, each under a key: its list, unless several are of one list. After a failure
 * the next try leaves alone those that are written and haven't changed since, makes none of the others twice, and saves
 * them under the ids that they were given.
 */
export class FichesEcrites {
  private readonly faites = new Map<string, { contenu: string; id: string }>();
  private readonly envois = new Map<string, Envoi>();

  constructor(private readonly parId = auteurCourant()) {}

  /** What a new record is called, once it is written. */
  id(cle: string): string | undefined {
    return this.faites.get(cle)?.id ?? this.sansReponse(cle);
  }

  /** Whether an earlier try has asked for it: its name may be in use by now. */
  tentee(cle: string): boolean {
    return this.faites.has(cle) || this.envois.has(cle);
  }

  async ecrire<F extends { _id?: string; nom: string }>(
    liste: Liste,
    fiche: F,
    enregistrer: (fiche: F, parId: IdPersonne, essai?: string) => Promise<{ id: string }>,
    cle: string = liste,
  ): Promise<string> {
    const contenu = JSON.stringify(fiche);
    const faite = this.faites.get(cle);
    if (faite?.contenu === contenu) return faite.id;
    const precedent = this.envois.get(cle);
    if (precedent?.contenu !== contenu)
      await precedent?.terminer?.().catch((echec) => {
        if (precedent.terminer) throw echec;
      });
    const _id = fiche._id ?? this.faites.get(cle)?.id;
    const { nom } = fiche;
    const essai = precedent?.essai ?? nouvelId();
    const avant = precedent?.nom === nom ? precedent.avant : donneesLocales.getState()[liste];
    const envoi: Envoi = { essai, contenu, liste, nom, avant };
    this.envois.set(cle, envoi);
    const demander = async () => {
      envoi.terminer = undefined;
      try {
        const { id } = await enregistrer({ ...fiche, _id }, this.parId, _id ? undefined : essai);
        this.faites.set(cle, { contenu, id });
        this.envois.delete(cle);
        return id;
      } catch (erreur) {
        if (!_id && erreur instanceof ErreurApi && erreur.status === 0) envoi.terminer = demander;
        throw erreur;
      }
    };
    return demander();
  }

  /** The server made the record, but its answer never came: replication has brought it since. */
  private sansReponse(cle: string): string | undefined {
    const envoi = this.envois.get(cle);
    const connus = new Set(envoi?.avant.map(({ _id }) => _id));
    return (
      envoi &&
      donneesLocales.getState()[envoi.liste].find(({ _id, nom }) => nom === envoi.nom && !connus.has(_id))
        ?._id
    );
  }
}
