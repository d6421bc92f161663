const estCompose = (valeur: unknown): valeur is Readonly<Record<string, unknown>> =>
  Array.isArray(valeur) ||
  (typeof valeur === "object" && valeur !== null && Object.getPrototypeOf(valeur) === Object.prototype);

/** Whether two values hold the same, whoever made them. A field without a value is as good as none. */
export function identiques(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (!estCompose(a) || !estCompose(b) || Array.isArray(a) !== Array.isArray(b) || a.length !== b.length)
    return false;
  return Object.keys({ ...a, ...b }).every((nom) => identiques(a[nom], b[nom]));
}
