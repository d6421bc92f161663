/*
 * Checks which payment modes are offered, which cash amounts are suggested, how a sum is split
 * between prepaid credit and the tab, and who holds a loyalty card. All the functions are pure, so
 * the cases pass literal values and compare whole results.
 */
import { expect, it } from "vitest";
import { clientParCarte, codeCarteValide, normaliserCarte } from "./cartesClient";
import { modesAffiches, modesPaiementActifs, montantsSuggeres, repartirPrepaye } from "./modesPaiement";

it("lists the modes that the establishment accepts, cash always", () => {
  const moyens = [
    { id: "momo", mode: "momo", actif: false },
    { id: "m-1", mode: "carte", actif: true },
  ] as const;
  // Cash comes back although no tile names it; the inactive momo tile doesn't.
  expect(modesPaiementActifs({ moyens: [...moyens] })).toEqual(["especes", "carte"]);
  expect(modesPaiementActifs({ modes: ["cheque"] })).toEqual(["especes", "cheque"]);
  expect(modesPaiementActifs()).toEqual(["especes", "momo", "carte", "ardoise"]);
  expect(modesAffiches(["especes", "virement", "cheque"], { cheque: 5 })).toEqual(["especes", "cheque"]);
});

it("suggests what a customer hands over", () => {
  // For 3700, rounding up to each note gives 4000, 5000 and 10000. For 5000 the exact sum is left
  // out, and one note more of 2000 or 5000 gives 6000 and 10000.
  const cas: [number, number[]][] = [
    [3700, [4000, 5000, 10000]],
    [5000, [6000, 10000]],
    [12300, [12500, 13000, 14000, 15000, 20000]],
    [250, [500, 1000, 2000, 5000, 10000]],
    [0, []],
  ];
  for (const [du, attendu] of cas) expect(montantsSuggeres(du)).toEqual(attendu);
  expect(montantsSuggeres(700, [])).toEqual([]);
});

it("takes prepaid credit first", () => {
  expect(repartirPrepaye(3000, 5000)).toEqual({ prepaye: 3000, ardoise: 2000 });
  expect(repartirPrepaye(0, 5000)).toEqual({ prepaye: 0, ardoise: 5000 });
  expect(repartirPrepaye(9000, 5000)).toEqual({ prepaye: 5000, ardoise: 0 });
});

it("gives each card to one active client", () => {
  expect(normaliserCarte(" ab-12 34")).toBe("AB-1234");
  expect(["", "AB-1234", "ABC", "AB_1234", "A".repeat(41)].map(codeCarteValide)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
  const client = (_id: string, carte: string, actif = true) => ({ client: { _id, carte, actif } });
  // The inactive holder comes first and must be passed over. Excluding awa's own id lets her keep
  // her card, and a blank code matches nobody, not even a client without a card.
  const comptes = [client("parti", "AB-1234", false), client("awa", "ab-1234")];
  expect(clientParCarte(comptes, "AB-12 34")?._id).toBe("awa");
  expect(clientParCarte(comptes, "AB-1234", "awa")).toBeUndefined();
  expect(clientParCarte([client("sans", "")], " ")).toBeUndefined();
});
