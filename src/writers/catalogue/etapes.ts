/**
 * The records that one save writes in a row. After a failure the next try leaves alone those that are written and haven't
 * changed since, and saves the others under the ids that they were given.
 */
export class Etapes {
  private readonly faites = new Map<string, { contenu: string; id: string }>();

  /** What a new record was called, once it is written. */
  id(etape: string): string | undefined {
    return this.faites.get(etape)?.id;
  }

  async ecrire<F extends { _id?: string }>(
    etape: string,
    fiche: F,
    enregistrer: (fiche: F) => Promise<{ id: string }>,
  ): Promise<string> {
    const contenu = JSON.stringify(fiche);
    const faite = this.faites.get(etape);
    if (faite?.contenu === contenu) return faite.id;
    const { id } = await enregistrer({ ...fiche, _id: fiche._id ?? faite?.id });
    this.faites.set(etape, { contenu, id });
    return id;
  }
}
