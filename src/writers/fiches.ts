import type { Audit } from "@/core/data/documents/caisse";
import type { ADocument, DocumentBase, IdDe } from "@/core/data/documents/commun";
import type { Documents, TypeOperation } from "@/core/data/documents/definitions";
import type { IdPersonne } from "@/core/data/documents/formes";
import { ecrireDocuments, type Operation, tirerId } from "@/core/data/ecrireDocument";
import { ecrireActe, sansVides } from "./ecriture";

/** What a screen enters: the record without what the writer adds. */
export type Champs<D extends DocumentBase, Retires extends string = never> = Omit<
  D,
  "_id" | "_rev" | "type" | "creeLe" | "appareil" | "parId" | Retires
>;

type TypeModif = Extract<TypeOperation, `${string}_modif` | "fiche_client">;
type TypeEtape = Extract<TypeOperation, `${string}_etape`>;

/** A base record, as first entered, by whoever the journal names. */
export const creerFiche = <T extends TypeOperation>(
  type: T,
  champs: Champs<Documents[T]>,
  recit: ADocument<Audit>,
  id: IdDe<T>,
): Promise<Documents[T]> =>
  ecrireActe<T>(
    { ...sansVides(champs), _id: id, type, parId: recit.parId } as unknown as { type: T } & ADocument<
      Documents[T]
    >,
    recit,
  );

/** A change carries every editable field again; the latest one wins. */
export async function modifierFiche<T extends TypeModif>(
  type: T,
  champs: Champs<Documents[T]>,
  parId: IdPersonne,
  ...recit: readonly ADocument<Audit>[]
) {
  const modif = { ...sansVides(champs), _id: tirerId(type), type, parId };
  await ecrireDocuments([modif as unknown as ADocument<Operation>, ...recit]);
}

/** A step that may repeat: `cle`, which holds what it is a step of, tells one from the next. */
export async function etapeRepetee<T extends TypeEtape>(
  type: T,
  champs: Champs<Documents[T]> & { parId: IdPersonne },
  cle: string,
  ...recit: readonly ADocument<Audit>[]
) {
  const fait = { ...sansVides(champs), _id: `${type}:${cle}`, type };
  await ecrireDocuments([fait as unknown as ADocument<Operation>], ...recit);
}
