import { typeId } from "./commun";
import type { Documents, TypeOperation } from "./definitions";

/**
 * What is said for good of money and of who did something. Replication lets whoever knows an id send another first
 * version under it, as two devices do that settle the same matter out of touch: those never differ in this.
 */
const ACQUIS: { readonly [T in TypeOperation]?: (fait: Documents[T]) => readonly unknown[] } = {
  // Two tills may both keep the deposit of a reservation.
  paiement: ({ montant, mode, prepaye, caissierId }) => [montant, mode, prepaye || caissierId],
  reglement: ({ montant, mode, clientId, caissierId }) => [montant, mode, clientId, caissierId],
  session: ({ fondInitial, caissierId }) => [fondInitial, caissierId],
  audit: ({ action, detail, parId }) => [action, detail, parId],
};

const acquisDe = (type: string) =>
  Object.hasOwn(ACQUIS, type)
    ? (ACQUIS[type as TypeOperation] as (fait: object) => readonly unknown[])
    : undefined;

export interface OperationRecue {
  _id: string;
  _rev?: string;
  _deleted?: boolean;
  _revisions?: { start: number; ids: readonly string[] };
}

/** Only the mark of a sold-out article comes and goes. */
const changeEnPlace = ({ _id }: OperationRecue): boolean => _id.startsWith("rupture:");

/** Whether it stands by itself: nothing that happened is ever edited or erased. */
export const estEntiere = (recue: OperationRecue): boolean =>
  changeEnPlace(recue) ||
  (!recue._deleted &&
    !!recue._rev?.startsWith("1-") &&
    (!recue._revisions || (recue._revisions.start === 1 && recue._revisions.ids.length === 1)));

/** What another version of an operation would say otherwise of what is said for good, from one value to the other. */
export function retouches(connue: OperationRecue, recue: OperationRecue): [unknown, unknown][] {
  const lire = acquisDe(typeId(connue._id));
  if (!lire) return [];
  const voulus = lire(recue);
  return lire(connue).flatMap((valeur, rang) => (valeur === voulus[rang] ? [] : [[valeur, voulus[rang]]]));
}

/** Whether it has something that is said for good. */
export const aDesAcquis = ({ _id }: OperationRecue): boolean => !!acquisDe(typeId(_id));
