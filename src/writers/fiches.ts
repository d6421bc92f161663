import { COLLECTION_PAR_TYPE } from "@/core/data/collections";
import type { Audit } from "@/core/data/documents/caisse";
import type { ADocument, DocumentBase, IdDe } from "@/core/data/documents/commun";
import type { Documents, TypeOperation } from "@/core/data/documents/definitions";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { ecrireDocuments, type Operation, tirerId } from "@/core/data/ecrireDocument";
import { dernierChangement, indexer } from "@/core/data/listes";
import { ecrireActe, ecrireUneFois, sansVides } from "./ecriture";

/** What a screen enters: the record without what the writer adds. */
export type Champs<D extends DocumentBase, Retires extends string = never> = Omit<
  D,
  "_id" | "_rev" | "type" | "creeLe" | "appareil" | "parId" | Retires
>;

/** What each change is of: the latest one stands. */
const SUJETS = {
  bon_modif: ["bonId"],
  employe_modif: ["employeId"],
  fiche_client: ["clientId"],
  planning: ["semaine"],
  proforma_modif: ["proformaId"],
  reglages_personnel: [],
  reservation_modif: ["reservationId"],
  retard: ["employeId", "jour"],
} as const;

/** What each of these lists tells of; the last one said of it stands. */
const FAITS_SUIVIS = {
  menages: "chambreId",
  nomsCommandes: "commandeId",
  pointages: "employeId",
  transferts: "commandeId",
} as const;

/** The one that the next fact about the same thing comes after, whatever the clocks of both devices say. */
export function faitPrecedent(liste: keyof typeof FAITS_SUIVIS, sujetId: string): string | undefined {
  const faits: readonly (DocumentBase & { [champ: string]: unknown })[] = donneesLocales.getState()[liste];
  return dernierChangement(indexer(faits, FAITS_SUIVIS[liste]).get(sujetId))?._id;
}

type TypeModif = keyof typeof SUJETS;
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

/**
 * A change carries every editable field again, and comes after the one that stands on this device. `id` is drawn for it:
 * what was corrected after a try that seemed to fail is one more change.
 */
export async function modifierFiche<T extends TypeModif>(
  type: T,
  champs: Champs<Documents[T], "remplace">,
  { parId, id }: { parId: IdPersonne; id: IdDe<T> },
  ...recit: readonly ADocument<Audit>[]
): Promise<void> {
  await relireDonnees();
  const sujet = (changement: object) =>
    SUJETS[type].map((champ) => (changement as Record<string, unknown>)[champ]).join(" ");
  const changements: readonly Documents[TypeModif][] = donneesLocales.getState()[COLLECTION_PAR_TYPE[type]];
  const siens = changements.filter((autre) => autre._id !== id && sujet(autre) === sujet(champs));
  const modif = { ...sansVides(champs), remplace: dernierChangement(siens)?._id, _id: id, type, parId };
  const document = sansVides(modif) as unknown as ADocument<Operation>;
  if (!(await ecrireUneFois(document, ...recit)))
    await modifierFiche(type, champs, { parId, id: tirerId(type) }, ...recit);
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
