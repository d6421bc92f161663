/*
 * Decides on the device whether an operations document belongs to its window, using the very
 * selector that replication asks with, so that what is pulled and what is kept can't drift apart.
 * The selector's branches are compiled into plain functions once per window, and a document stays
 * if one of them accepts it.
 */
import type { FenetreConservation, Selecteur } from "@/core/data/documents/gardes";
import { selecteurReplication } from "./selecteurReplication";

type Test = (valeur: unknown) => boolean;

/**
 * Any operator that selecteurReplication uses needs an entry here: an unknown name fails with an
 * error while the selector is compiled.
 */
const OPERATEURS: Record<string, (attendu: never) => Test> = {
  $gte: (attendu: string) => (valeur) => typeof valeur === "string" && valeur >= attendu,
  $in: (attendus: readonly unknown[]) => {
    const ensemble = new Set(attendus);
    return (valeur) => ensemble.has(valeur);
  },
  $exists: () => (valeur) => valeur !== undefined,
  $elemMatch: (attendu: Selecteur) => {
    const test = compiler(attendu);
    return (valeur) => Array.isArray(valeur) && valeur.some(test);
  },
};

/** The test that a selector stands for, made once for all documents. */
function compiler(selecteur: Selecteur): Test {
  const champs = Object.entries(selecteur).map(([champ, attendu]): [string, Test[]] => [
    champ,
    typeof attendu === "object" && attendu
      ? Object.entries(attendu).map(([nom, valeur]) => (OPERATEURS[nom] as (v: unknown) => Test)(valeur))
      : [(valeur) => valeur === attendu],
  ]);
  return (document) => {
    const valeurs = document as Record<string, unknown> | null;
    return champs.every(([champ, tests]) => tests.every((test) => test(valeurs?.[champ])));
  };
}

/**
 * Keyed by the window object itself, and released with it. A window must not be altered after its
 * first use, or the old tests would go on answering for it.
 */
const tests = new WeakMap<FenetreConservation, Test[]>();

/** Whether a document of the operations database stays on the device: what it would ask for, it keeps. */
export function dansFenetre(
  document: { _id: string; creeLe?: string },
  fenetre: FenetreConservation,
): boolean {
  const { _id, creeLe } = document;
  // The cheap answers come first. A document without a creation date is never judged by age, and a
  // linked one stays however old it is.
  if (!creeLe || creeLe >= fenetre.historique || fenetre.liens?.has(_id)) return true;
  let siens = tests.get(fenetre);
  if (!siens) {
    siens = selecteurReplication(fenetre).$or.map(compiler);
    tests.set(fenetre, siens);
  }
  return siens.some((test) => test(document));
}
