/*
 * Checks the path of ticket text towards a thermal printer: bytes for each code page, removal of
 * control characters, word wrap, and a label set against its value. The cases are tables of inputs
 * with exact outputs, so a change to a fallback or a wrapping rule shows up as a changed row.
 */
import { expect, it } from "vitest";
import {
  couperLignes,
  encoderTexteImprimante,
  ligneGaucheDroite,
  type TableCaracteres,
  translitterer,
} from "./caracteres";

/**
 * For expectations written as strings, whose characters are plain ASCII and so equal their bytes.
 */
const octets = (texte: string) => Array.from(texte, (c) => c.charCodeAt(0));

// The two PC pages differ at byte 213 alone: "€" in cp858, "ı" in cp850. Each page then falls back
// for the one it lacks, "EUR" for the euro and "?" for "ı", which has no base letter to fall back
// to.
it.each<[string, Record<TableCaracteres, number[] | string>]>([
  [
    "Crème brûlée",
    {
      cp858: [67, 114, 138, 109, 101, 32, 98, 114, 150, 108, 130, 101],
      cp850: [67, 114, 138, 109, 101, 32, 98, 114, 150, 108, 130, 101],
      wpc1252: [67, 114, 232, 109, 101, 32, 98, 114, 251, 108, 233, 101],
      ascii: "Creme brulee",
    },
  ],
  ["5\u202f€", { cp858: [53, 32, 213], cp850: "5 EUR", wpc1252: [53, 32, 128], ascii: "5 EUR" }],
  ["ı", { cp858: "?", cp850: [213], wpc1252: "?", ascii: "?" }],
  ["«·»", { cp858: [174, 250, 175], cp850: [174, 250, 175], wpc1252: [171, 183, 187], ascii: '"-"' }],
  ["½ßŸ", { cp858: [171, 225, 89], cp850: [171, 225, 89], wpc1252: [189, 223, 89], ascii: "??Y" }],
  [
    "₦→₵ œuf… 👍",
    {
      cp858: "NGN->C oeuf... ?",
      cp850: "NGN->C oeuf... ?",
      wpc1252: "NGN->C oeuf... ?",
      ascii: "NGN->C oeuf... ?",
    },
  ],
])("prints %s in every code page", (texte, attendus) => {
  for (const [table, attendu] of Object.entries(attendus))
    expect(encoderTexteImprimante(texte, table as TableCaracteres), table).toEqual(
      typeof attendu === "string" ? octets(attendu) : attendu,
    );
});

// Only the ESC goes, so the "p" after it prints as a letter; the carriage return goes too, but the
// line feed stays.
it("lets no command through, and reads accents typed as two characters", () => {
  // ESC p opens the cash drawer; 0x9b starts a command on some printers.
  expect(translitterer("sans\tpiment\u001bp\u0000\u0019\u00fa\u009b\r\nme\u0301lange\u007f", "cp858")).toBe(
    "sans pimentpú\nmélange",
  );
  // What comes with emoji and with numbers pasted from a contact has no shape of its own.
  expect(translitterer("Merci ❤️ 👍🏽 \u202a+237 699\u202c", "cp858")).toBe("Merci ? ? +237 699");
});

// In "1 2 3 4 5 6 7" each space lies between digits, so no break is a good one and the last space
// that fits is used, at index 5. With "25 000 F" an earlier space exists, and the amount moves
// down whole.
it.each([
  ["Poulet braisé avec alloco et sauce piment", 16, ["Poulet braisé", "avec alloco et", "sauce piment"]],
  ["ab cdefghijklmnop", 10, ["ab cdefghi", "jklmnop"]],
  ["exactement seize", 10, ["exactement", "seize"]],
  ["a\n\nb", 10, ["a", "", "b"]],
  ["    ", 10, [""]],
  ["👍👍👍👍👍", 4, ["👍👍👍👍", "👍"]],
  ["Merci pour vos achats, à bientôt !", 32, ["Merci pour vos achats, à", "bientôt !"]],
  ["Prochain versement : 25 000 F", 23, ["Prochain versement :", "25 000 F"]],
  ["Mamé Élise « spécial »", 12, ["Mamé Élise", "« spécial »"]],
  ["1 2 3 4 5 6 7", 5, ["1 2 3", "4 5 6", "7"]],
])("wraps %j to %i", (texte, largeur, lignes) => {
  expect(couperLignes(texte, largeur)).toEqual(lignes);
});

// "17 000 FCFA" has 11 characters, which leaves 32 - 11 - 1 = 20 for the label. The reference has
// 24 and leaves 7, too few for "Référence", so it takes its own line behind 8 spaces.
it.each([
  ["TOTAL TTC", "17 000 FCFA", ["TOTAL TTC            17 000 FCFA"]],
  [
    "2 x Poisson braisé entier sauce tomate",
    "17 000 FCFA",
    ["2 x Poisson braisé", "entier sauce tomate  17 000 FCFA"],
  ],
  ["Client", "Société Générale de Transport SA", ["Client", "Société Générale de Transport SA"]],
  [
    "Client",
    "Établissements Nguema & Fils SARL",
    ["Client", "Établissements Nguema & Fils".padStart(32), "SARL".padStart(32)],
  ],
  ["Référence", "MP260130.2330.A123456789", ["Référence", "        MP260130.2330.A123456789"]],
])("lays out %s against its value on 32 columns", (gauche, droite, lignes) => {
  expect(ligneGaucheDroite(gauche, droite, 32)).toEqual(lignes);
});
