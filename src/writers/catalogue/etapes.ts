import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage } from "@/core/data/ecrireDocument";

type Liste = "articles" | "produits" | "ressources";

interface Fiche {
  _id?: string;
  nom: string;
}

/**
 * The records that one form saves in a row. After a failure the next try leaves alone those that are written and haven't
 * changed since, and saves the others under the ids that they were given.
 */
export class Etapes {
  private readonly faites = new Map<string, { contenu: string; id: string }>();
  private readonly tentees = new Map<string, string>();

  /** What a new record was called, once it is written. */
  id(liste: Liste): string | undefined {
    return this.faites.get(liste)?.id;
  }

  /** Whether an earlier try has asked for it: its name may be in use by now. */
  tentee(cle: string): boolean {
    return this.tentees.has(cle);
  }

  /** `cle` tells several records of one list apart. */
  async ecrire<F extends Fiche>(
    liste: Liste,
    fiche: F,
    enregistrer: (fiche: F) => Promise<{ id: string }>,
    cle: string = liste,
  ): Promise<string> {
    const contenu = JSON.stringify(fiche);
    const faite = this.faites.get(cle);
    if (faite?.contenu === contenu) return faite.id;
    const _id = fiche._id ?? faite?.id ?? this.perdue(liste, fiche.nom, this.tentees.get(cle));
    this.tentees.set(cle, this.tentees.get(cle) ?? horodatage());
    const { id } = await enregistrer({ ...fiche, _id });
    this.faites.set(cle, { contenu, id });
    return id;
  }

  /** The server made the record, but its answer never came: replication has brought it since. */
  private perdue(liste: Liste, nom: string, tentee: string | undefined): string | undefined {
    return (
      tentee &&
      donneesLocales.getState()[liste].find((fiche) => fiche.nom === nom && fiche.creeLe >= tentee)?._id
    );
  }
}
