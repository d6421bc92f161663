import type { Audit } from "@/core/data/documents/caisse";
import type { ADocument, DocumentBase, IdDe } from "@/core/data/documents/commun";
import type { Documents, TypeOperation } from "@/core/data/documents/definitions";
import type { IdPersonne } from "@/core/data/documents/formes";
import { ecrireDocuments, entree, type Operation, tirerId } from "@/core/data/ecrireDocument";
import { ecrireActe, sansVides } from "./ecriture";

/** What a screen enters: the record without what the writer adds. */
export type Champs<D extends DocumentBase, Retires extends string = never> = Omit<
  D,
  "_id" | "_rev" | "type" | "creeLe" | "appareil" | "parId" | Retires
>;

type TypeModif = Extract<TypeOperation, `${string}_modif` | "fiche_client">;
type TypeEtape = Extract<TypeOperation, `${string}_etape`>;
type Etape<T extends TypeEtape> = Documents[T] extends { etape: infer E extends string } ? E : never;

/** A base record, as first entered. */
export const creerFiche = <T extends TypeOperation>(
  type: T,
  champs: Champs<Documents[T]>,
  parId: IdPersonne,
  action: string,
  detail: string,
  id: IdDe<T>,
): Promise<Documents[T]> =>
  ecrireActe<T>(
    { ...sansVides(champs), _id: id, type, parId } as unknown as { type: T } & ADocument<Documents[T]>,
    entree(parId, action, detail),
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

/** A step that may repeat: `cle` tells one from the next. */
export async function etapeRepetee<T extends TypeEtape>(
  type: T,
  baseId: string,
  etape: Etape<T>,
  champs: Champs<Documents[T], "etape">,
  parId: IdPersonne,
  cle: string,
  ...recit: readonly ADocument<Audit>[]
) {
  const fait = { ...sansVides(champs), _id: `${type}:${baseId}:${cle}`, type, etape, parId };
  await ecrireDocuments([fait as unknown as ADocument<Operation>], ...recit);
}
