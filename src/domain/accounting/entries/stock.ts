/*
 * Gives each day the change in value of the stock, from the first known day to the present one.
 * The days and their closing instants are built side by side, and variationsStock answers in the
 * same order, so one index links all three.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { jourNumero, numeroJour, veille } from "@/core/settings/jours";
import { variationsStock } from "@/domain/stock/variationsStock";
import { type Contexte, ecrire, type Fait } from "../ecriture";

const premierJour = (
  { inventaires, mouvements, lignes }: Collections,
  { jourDe, premier }: Contexte,
): Jour | undefined => {
  if (premier) return veille(premier);
  // Only the first item of each list is looked at, which relies on lists kept oldest first.
  const [plusAncien] = [inventaires, mouvements, lignes].flatMap(([un]) => un?.creeLe ?? []).sort();
  return plusAncien ? jourDe(plusAncien) : undefined;
};

/** What each day took from the shelves or put on them, so that it bears the cost of what it sold. */
export const stock: Fait = function* (donnees, contexte) {
  const depart = premierJour(donnees, contexte);
  if (!depart) return;
  const numero = numeroJour(depart);
  const jours = Array.from({ length: numeroJour(contexte.aujourdhui) - numero + 1 }, (_, rang) =>
    jourNumero(numero + rang),
  );
  const fins = jours.map((_, rang) => contexte.debutDe(jourNumero(numero + rang + 1)));
  const variations = yield* variationsStock(contexte.stock, fins, !!contexte.premier);
  for (const [rang, { valeur, initial }] of variations.entries()) {
    const date = jours[rang] as Jour;
    // One millisecond before the next day begins, the entry still falls within its own day.
    const le = new Date(Date.parse(fins[rang] as string) - 1).toISOString();
    yield* ecrire(
      { id: `AN-${date}`, date, le, journal: "AN", libelle: traduire("Stock de départ") },
      [["311", initial]],
      ["104"],
    );
    const libelle = traduire("Variation des stocks (coût moyen pondéré)");
    // The opening stock is no variation: with valeur at 50 000 and initial at 30 000, 311 gets 30
    // 000 against 104, then 20 000 against 6031.
    yield* ecrire(
      { id: `VS-${date}`, date, le, journal: "OD", piece: "INV", libelle },
      [["311", valeur - initial]],
      ["6031"],
    );
  }
};
