import { expect, test } from "vitest";
import { initiales, teinteDeNom } from "./Avatars";

test.each([
  ["Awa Ndiaye", "AN"],
  ["  éric   fotso kamga ", "ÉF"],
  ["Sandrine", "S"],
  ["Awa (Mimi) Ndiaye", "AN"],
  ["(Mimi)", "("],
  ["", ""],
])("initials of %j are %j", (nom, attendu) => {
  expect(initiales(nom)).toBe(attendu);
});

test("a name has the same hue on every device", () => {
  expect(teinteDeNom("abc")).toBe("teinte-330");
  expect(teinteDeNom("")).toBe("teinte-96");
});
