import { donneesLocales } from "@/core/data/donneesLocales";
import { ErreurApi } from "@/core/device/appelServeur";
import { rafraichirCatalogue } from "./rafraichirCatalogue";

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

const homonymes = (liste: Liste, nom: string): string[] =>
  donneesLocales.getState()[liste].flatMap((fiche) => (fiche.nom === nom ? fiche._id : []));

interface Envoi {
  liste: Liste;
  nom: string;
  /** What the list held under that name before. */
  dejaLa: readonly string[];
}

/**
 * The records that one form saves in a row, each under a key: its list, unless several are of one list. After a failure
 * the next try leaves alone those that are written and haven't changed since, and saves the others under the ids that they
 * were given.
 */
export class FichesEcrites {
  private readonly faites = new Map<string, { contenu: string; id: string }>();
  private readonly envois = new Map<string, Envoi>();
  /** The last request was left without an answer: only the catalogue can tell what became of it. */
  private incertaine = false;

  /** What a new record is called, once it is written. */
  id(cle: string): string | undefined {
    return this.faites.get(cle)?.id ?? this.sansReponse(cle);
  }

  /** Whether an earlier try has asked for it: its name may be in use by now. */
  tentee(cle: string): boolean {
    return this.envois.has(cle);
  }

  async ecrire<F extends { _id?: string; nom: string }>(
    liste: Liste,
    fiche: F,
    enregistrer: (fiche: F) => Promise<{ id: string }>,
    cle: string = liste,
  ): Promise<string> {
    const contenu = JSON.stringify(fiche);
    const faite = this.faites.get(cle);
    if (faite?.contenu === contenu) return faite.id;
    if (this.incertaine) await rafraichirCatalogue();
    this.incertaine = false;
    const { nom, _id = this.id(cle) } = fiche;
    if (this.envois.get(cle)?.nom !== nom)
      this.envois.set(cle, { liste, nom, dejaLa: homonymes(liste, nom) });
    const { id } = await enregistrer({ ...fiche, _id }).catch((erreur) => {
      this.incertaine = erreur instanceof ErreurApi && erreur.status === 0;
      throw erreur;
    });
    this.faites.set(cle, { contenu, id });
    return id;
  }

  /** The server made the record, but its answer never came: replication has brought it since. */
  private sansReponse(cle: string): string | undefined {
    const envoi = this.envois.get(cle);
    return envoi && homonymes(envoi.liste, envoi.nom).find((id) => !envoi.dejaLa.includes(id));
  }
}
