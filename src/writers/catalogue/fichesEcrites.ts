import { DejaEnregistre, type Demandes, demandesSous, estCleReprise } from "@/core/data/clesSaisies";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { plusRecent } from "@/core/data/listes";
import { ErreurApi, peutEtreFait } from "@/core/device/appelServeur";
import { empreinte } from "@/core/device/empreinte";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import { derniereFiche, type ListeFiches } from "./derniereFiche";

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

  constructor(
    private readonly parId = auteurCourant(),
    /** The server knows each try by it. */
    private readonly essai = nouvelId(),
    /** New records as they were asked for, done or not. */
    private readonly demandes: Demandes = {},
  ) {}

  /** What a new record is called, once it is written. Its answer may never have come: replication brings it all the same. */
  id(liste: ListeFiches): string | undefined {
    const faite = this.faites.get(liste)?.fiche._id;
    const demandee = this.demandee<{ nom: string }>(liste);
    if (faite || !demandee) return faite;
    const fiches: readonly { _id: string; nom: string; creeLe: string }[] = donneesLocales.getState()[liste];
    return plusRecent(fiches.filter(({ nom }) => nom === demandee.nom))?._id;
  }

  /** Whether an earlier try has asked for it: its name may be in use by now. */
  tentee(cle: string): boolean {
    return this.faites.has(cle) || !!this.demandee(cle);
  }

  private demandee<F extends object>(cle: string): F | undefined {
    return Object.hasOwn(this.demandes, cle) ? (this.demandes[cle] as F) : undefined;
  }

  /** Gives the record as it was saved. */
  async ecrire<F extends { _id?: string; nom: string }>(
    liste: ListeFiches,
    fiche: F,
    enregistrer: (fiche: F, parId: IdPersonne, essai?: string) => Promise<{ id: string }>,
    { cle = liste, avant: montree }: Suite<F> = {},
  ): Promise<Ecrite<F>> {
    const contenu = JSON.stringify(fiche);
    const noter = (ecrite: Ecrite<F>, demande: string) => {
      this.faites.set(cle, { contenu: demande, fiche: ecrite });
      return ecrite;
    };
    const creer = async (nouvelle: F) => {
      const incertaine = !!this.demandee(cle);
      this.demandes[cle] = nouvelle;
      try {
        const { id } = await enregistrer(nouvelle, this.parId, `${this.essai}-${empreinte(cle)}`);
        return noter({ ...nouvelle, _id: id }, JSON.stringify(nouvelle));
      } catch (erreur) {
        if (!peutEtreFait(erreur) && (!incertaine || estRefus(erreur))) delete this.demandes[cle];
        throw erreur;
      }
    };

    const faite = this.faites.get(cle);
    if (faite?.contenu === contenu) return faite.fiche as Ecrite<F>;
    const demandee = fiche._id || faite ? undefined : this.demandee<F>(cle);
    if (demandee && JSON.stringify(demandee) !== contenu) {
      await creer(demandee).catch((echec) => {
        if (this.tentee(cle)) throw echec;
      });
      // A form that came back after a cut may show what was made just before: another name there means another one.
      if (this.faites.has(cle) && estCleReprise(this.essai) && demandee.nom !== fiche.nom)
        throw new DejaEnregistre(demandee.nom);
    }
    const _id = fiche._id ?? this.faites.get(cle)?.fiche._id;
    if (!_id) return creer(fiche);
    const voulue = { ...(montree ? await surDerniere(liste, montree, fiche) : fiche), _id };
    await enregistrer(voulue, this.parId);
    return noter(voulue, contenu);
  }
}

const desSaisies = new Map<string, FichesEcrites>();

/** Those that a form saves, by its key: they outlive an interruption with what is typed. */
export function fichesSaisies(cle: string): FichesEcrites {
  const fiches = desSaisies.get(cle) ?? new FichesEcrites(undefined, cle, demandesSous(cle));
  desSaisies.set(cle, fiches);
  return fiches;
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
