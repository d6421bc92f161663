/** Selectors of the replication protocol, as far as the application uses them. Texts compare by code unit. */
type Selecteur = Record<string, unknown>;

const estObjet = (valeur: unknown): valeur is Record<string, unknown> =>
  typeof valeur === "object" && valeur !== null && !Array.isArray(valeur);

/**
 * Objects and arrays are compared through their JSON, so key order counts: {a: 1, b: 2} does not
 * equal {b: 2, a: 1}.
 */
const egal = (a: unknown, b: unknown) =>
  a === b ||
  (typeof a === "object" && typeof b === "object" && !!a && !!b && JSON.stringify(a) === JSON.stringify(b));

/** A text never compares with a number, nor anything with a missing field. */
const comparer = (a: unknown, b: unknown, test: (a: string, b: string) => boolean) =>
  typeof a === typeof b && (typeof a === "string" || typeof a === "number") && test(a as string, b as string);

const OPERATEURS: Record<string, (valeur: unknown, attendu: never) => boolean> = {
  $eq: (valeur, attendu) => egal(valeur, attendu),
  // A missing field does not satisfy `$ne`, whereas it does satisfy `$nin` below.
  $ne: (valeur, attendu) => valeur !== undefined && !egal(valeur, attendu),
  $gt: (valeur, attendu) => comparer(valeur, attendu, (a, b) => a > b),
  $gte: (valeur, attendu) => comparer(valeur, attendu, (a, b) => a >= b),
  $lt: (valeur, attendu) => comparer(valeur, attendu, (a, b) => a < b),
  $lte: (valeur, attendu) => comparer(valeur, attendu, (a, b) => a <= b),
  $in: (valeur, attendus: unknown[]) => attendus.some((attendu) => egal(valeur, attendu)),
  $nin: (valeur, attendus: unknown[]) => !attendus.some((attendu) => egal(valeur, attendu)),
  $exists: (valeur, attendu) => (valeur !== undefined) === attendu,
  $elemMatch: (valeur, attendu: Selecteur) =>
    Array.isArray(valeur) && valeur.some((element) => correspond(element, attendu)),
};

/**
 * Every entry must hold, so an empty selector matches anything. For {prix: {$gt: 5}} the field
 * `prix` is taken first, then the function calls itself with that value and {$gt: 5}.
 */
export function correspond(valeur: unknown, selecteur: Selecteur): boolean {
  return Object.entries(selecteur).every(([cle, attendu]) => {
    if (cle === "$or") return (attendu as Selecteur[]).some((choix) => correspond(valeur, choix));
    if (cle === "$and") return (attendu as Selecteur[]).every((choix) => correspond(valeur, choix));
    if (cle === "$not") return !correspond(valeur, attendu as Selecteur);
    if (cle.startsWith("$")) {
      const operateur = OPERATEURS[cle];
      // Throws rather than answering false, so a caller learns that the selector can't be applied;
      // `changements` catches this while a long poll waits.
      if (!operateur) throw new Error(`Unknown selector operator ${cle}`);
      return operateur(valeur, attendu as never);
    }
    // "a.b" steps into `a`, then `b`. A step through anything but a plain object gives undefined,
    // as for a missing field.
    const champ = cle
      .split(".")
      .reduce<unknown>((objet, partie) => (estObjet(objet) ? objet[partie] : undefined), valeur);
    // An object is read as a further selector, not as a value: {a: {b: 1}} also matches when `a`
    // has other fields.
    return estObjet(attendu) ? correspond(champ, attendu) : egal(champ, attendu);
  });
}
