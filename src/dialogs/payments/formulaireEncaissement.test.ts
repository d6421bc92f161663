/*
 * Checks what the form proposes after its bill has changed, with and without an insurer.
 */
import { expect, test } from "vitest";
import { apresChangement } from "./formulaireEncaissement";

test("a discount on an insured bill lowers the insurer's part, and never charges them what the insured owes", () => {
  const assureur = { assureurId: "client:cnps", assure: "Ngo Bassa", taux: 80, base: 10_000 };
  const propose = (bill: { net: number; reste: number }) => {
    const { montant, assureur: part } = apresChangement({ assureur }, bill);
    return [montant, part?.base];
  };
  expect(propose({ net: 5_000, reste: 5_000 })).toEqual([4_000, 5_000]);
  // 80% of 5,000 is 4,000, but only 1,500 remains and caps it; the base still follows the net.
  expect(propose({ net: 5_000, reste: 1_500 })).toEqual([1_500, 5_000]);
  expect(apresChangement({}, { net: 5_000, reste: 1_500 }).montant).toBe(1_500);
});
