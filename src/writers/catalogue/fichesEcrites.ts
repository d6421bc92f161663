import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { ErreurApi, peutEtreFait } from "@/core/device/appelServeur";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import { derniereFiche, type ListeFiches } from "./derniereFiche";

/** A save that is not known to be done. */
interface Envoi {
  /** The server knows the next try by it. */
  essai: string;
  contenu: string;
  liste: ListeFiches;
  nom: string;
  /** The list before it. */
  avant: readonly { _id: string }[];
  /** Asks for it again: its answer never came. */
  terminer?: () => Promise<unknown>;
}

interface Suite<F> {
  /** Among several records of one list. */
  cle?: string;
  /** The stored record as the form showed it: only what was changed there is laid on the latest version. */
  avant?: F;
}

type Ecrite<F> = F & { _id: string };

/** The server has said no: it has not done it, and won't at the next try. */
const estRefus = (erreur: unknown): boolean =>
  erreur instanceof ErreurApi && !erreur.peutEtreFait && erreur.status !== 401;

/**
 * The records that one form or one run saves, each under a key: its list, unless several are of one list. After a failure
 * the next try leaves alone those that are written and haven't changed since, makes none of the others twice, and saves
 * them under the ids that they were given.
 */
export class FichesEcrites {
  private readonly faites = new Map<string, { contenu: string; fiche: Ecrite<object> }>();
  private readonly envois = new Map<string, Envoi>();

  constructor(private readonly parId = auteurCourant()) {}

  /** What a new record is called, once it is written. */
  id(cle: string): string | undefined {
    return this.faites.get(cle)?.fiche._id ?? this.sansReponse(cle);
  }

  /** Whether an earlier try has asked for it: its name may be in use by now. */
  tentee(cle: string): boolean {
    return this.faites.has(cle) || this.envois.has(cle);
  }

  /** Gives the record as it was saved. */
  async ecrire<F extends { _id?: string; nom: string }>(
    liste: ListeFiches,
    fiche: F,
    enregistrer: (fiche: F, parId: IdPersonne, essai?: string) => Promise<{ id: string }>,
    { cle = liste, avant: montree }: Suite<F> = {},
  ): Promise<Ecrite<F>> {
    const contenu = JSON.stringify(fiche);
    const faite = this.faites.get(cle);
    if (faite?.contenu === contenu) return faite.fiche as Ecrite<F>;
    const precedent = this.envois.get(cle);
    if (precedent?.contenu !== contenu)
      await precedent?.terminer?.().catch((echec) => {
        if (precedent.terminer) throw echec;
      });
    const _id = fiche._id ?? this.faites.get(cle)?.fiche._id;
    const { nom } = fiche;
    const essai = precedent?.essai ?? nouvelId();
    const avant = precedent?.nom === nom ? precedent.avant : donneesLocales.getState()[liste];
    const envoi: Envoi = { essai, contenu, liste, nom, avant };
    this.envois.set(cle, envoi);
    const demander = async () => {
      const incertain = envoi.terminer;
      envoi.terminer = undefined;
      try {
        const voulue = { ...(montree ? await surDerniere(liste, montree, fiche) : fiche), _id };
        const { id } = await enregistrer(voulue, this.parId, _id ? undefined : essai);
        const ecrite = { ...voulue, _id: id };
        this.faites.set(cle, { contenu, fiche: ecrite });
        this.envois.delete(cle);
        return ecrite;
      } catch (erreur) {
        if (peutEtreFait(erreur) || (incertain && !estRefus(erreur))) envoi.terminer = demander;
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
      (donneesLocales.getState()[envoi.liste] as readonly { _id: string; nom: string }[]).find(
        ({ _id, nom }) => nom === envoi.nom && !connus.has(_id),
      )?._id
    );
  }
}

/** What a form changed of a record, laid on the latest version of it. */
async function surDerniere<F extends { _id?: string }>(
  liste: ListeFiches,
  montree: F,
  voulue: F,
): Promise<F> {
  const derniere = voulue._id && (await derniereFiche(liste, voulue._id));
  return derniere ? reporter(montree, voulue)(derniere as unknown as F) : voulue;
}
