import { baseOperations } from "@/core/data/bases";
import type { ADocument, DocumentBase } from "@/core/data/documents/commun";
import { ecrireDocument, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { ecrireActe, ecrireUneFois, sansVides } from "./ecriture";

/** What a screen enters: the record without what the writer adds. */
export type Champs<D extends DocumentBase, Retires extends string = never> = Omit<
  D,
  "_id" | "_rev" | "type" | "creeLe" | "appareil" | "parId" | Retires
>;

/** A base record, as first entered. */
export async function creerFiche<D extends DocumentBase>(
  type: D["type"],
  champs: Champs<D>,
  parId: string,
  action: string,
  detail: string,
  id = `${type}:${nouvelId()}`,
): Promise<D> {
  const fiche = { ...sansVides(champs), _id: id, type, parId } as unknown as ADocument<D>;
  const { document, nouveau } = await ecrireActe<D>(fiche);
  if (nouveau) await journaliserApres(parId, action, detail);
  return document;
}

/** A change carries every editable field again; the latest one wins. */
export async function modifierFiche(type: string, champs: object, parId: string) {
  await ecrireDocument(baseOperations, { ...sansVides(champs), _id: `${type}:${nouvelId()}`, type, parId });
}

/** A step that can happen once; a second write is swallowed and journaled all the same. */
export async function etapeUnique(
  type: string,
  baseId: string,
  etape: string,
  champs: object,
  parId: string,
  action: string,
) {
  await ecrireUneFois({
    ...sansVides(champs),
    _id: `${type}:${baseId}:${etape}`,
    type,
    etape,
    parId,
  } as ADocument<DocumentBase>);
  await journaliserApres(parId, `${action}.${etape}`, baseId);
}

/** A step that may repeat. */
export async function etapeRepetee(
  type: string,
  baseId: string,
  etape: string,
  champs: object,
  parId: string,
) {
  const _id = `${type}:${baseId}:${nouvelId()}`;
  await ecrireDocument(baseOperations, { ...sansVides(champs), _id, type, etape, parId });
}
