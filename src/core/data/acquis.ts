import { typeId } from "./documents/commun";
import type { Documents, TypeOperation } from "./documents/definitions";
import { identiques } from "./identiques";

/**
 * What is said for good of money and of who did something. Replication lets whoever knows an id send another first
 * version under it, as two devices do that settle the same matter out of touch: those never differ in this.
 */
const ACQUIS: { readonly [T in TypeOperation]?: readonly (keyof Documents[T])[] } = {
  paiement: ["montant", "mode", "commandeId", "prepaye", "caissierId", "sessionId"],
  reglement: ["montant", "mode", "clientId", "caissierId", "sessionId"],
  session: ["fondInitial", "caissierId"],
  audit: ["action", "detail", "parId", "creeLe"],
};
const champsAcquis = new Map<string, readonly string[]>(Object.entries(ACQUIS));

export interface OperationRecue {
  _id: string;
  _rev?: string;
  _deleted?: boolean;
  _revisions?: { start: number; ids: readonly string[] };
  appareil?: string;
}

/** Only the mark of a sold-out article comes and goes. */
const changeEnPlace = ({ _id }: OperationRecue): boolean => _id.startsWith("rupture:");

/** Whether it stands by itself: nothing that happened is ever edited or erased. */
export const estEntiere = (recue: OperationRecue): boolean =>
  changeEnPlace(recue) ||
  (!recue._deleted &&
    !!recue._rev?.startsWith("1-") &&
    (!recue._revisions || (recue._revisions.start === 1 && recue._revisions.ids.length === 1)));

type Champs = Readonly<Record<string, unknown>>;

/** A power cut makes a device write the same again, at another instant: only entries of the journal bear theirs in their id. */
const autreInstant = ({ _id }: OperationRecue, champ: string): boolean =>
  champ === "creeLe" && !/^audit:\d/.test(_id);

/** Two tills may both keep the deposit of a reservation. */
const autreTiroir = ({ prepaye }: Champs, champ: string): boolean =>
  !!prepaye && (champ === "caissierId" || champ === "sessionId");

/**
 * What another version of an operation would say otherwise of what is said for good, from one value to the other. That is
 * all of it when both bear the name of one device, which never tells the same thing in two ways.
 */
export function retouches(connue: OperationRecue, recue: OperationRecue): [unknown, unknown][] {
  if (changeEnPlace(connue)) return [];
  const [avant, apres] = [connue, recue] as unknown as [Champs, Champs];
  const memeAuteur = connue.appareil === recue.appareil;
  const champs: readonly string[] = memeAuteur
    ? Object.keys({ ...avant, ...apres }).filter((champ) => !champ.startsWith("_"))
    : (champsAcquis.get(typeId(connue._id)) ?? []);
  return champs.flatMap((champ) =>
    autreInstant(connue, champ) ||
    (!memeAuteur && autreTiroir(avant, champ)) ||
    identiques(avant[champ], apres[champ])
      ? []
      : [[avant[champ], apres[champ]]],
  );
}
