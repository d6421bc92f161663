import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage } from "@/core/data/ecrireDocument";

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
  id(liste: "articles" | "produits"): string | undefined {
    return this.faites.get(liste)?.id;
  }

  async ecrire<F extends Fiche>(
    liste: "articles" | "produits",
    fiche: F,
    enregistrer: (fiche: F) => Promise<{ id: string }>,
  ): Promise<string> {
    const contenu = JSON.stringify(fiche);
    const faite = this.faites.get(liste);
    if (faite?.contenu === contenu) return faite.id;
    const _id = fiche._id ?? faite?.id ?? this.perdue(liste, fiche.nom);
    this.tentees.set(liste, this.tentees.get(liste) ?? horodatage());
    const { id } = await enregistrer({ ...fiche, _id });
    this.faites.set(liste, { contenu, id });
    return id;
  }

  /** The server made the record, but its answer never came: replication has brought it since. */
  private perdue(liste: "articles" | "produits", nom: string): string | undefined {
    const tentee = this.tentees.get(liste);
    return (
      tentee &&
      donneesLocales.getState()[liste].find((fiche) => fiche.nom === nom && fiche.creeLe >= tentee)?._id
    );
  }
}
