/*
 * Checks colour picking on made-up pixel lists, so no picture has to be decoded.
 */
import { expect, it } from "vitest";
import { couleurDominantePixels } from "./couleurDominante";

const BLANC = [255, 255, 255, 255];
const NOIR = [0, 0, 0, 255];
const ORANGE = [180, 84, 31, 255];
/**
 * Repeats each pixel the given number of times and flattens the result into one list of bytes,
 * four to a pixel.
 */
const image = (...pixels: [nombre: number, pixel: number[]][]) =>
  pixels.flatMap(([nombre, pixel]) => Array.from({ length: nombre }, () => pixel).flat());

// Of 1000 pixels, 5 must share a shade: 10 orange ones pass, 4 don't. Close shades are averaged:
// 180 and 184 give 182, or B6.
it.each([
  ["black on white", image([700, BLANC], [300, NOIR]), undefined],
  ["a little orange among much white", image([990, BLANC], [10, ORANGE]), "#B4541F"],
  ["a trace of it", image([996, BLANC], [4, ORANGE]), undefined],
  ["see-through orange under blue", image([90, [180, 84, 31, 20]], [10, [30, 90, 170, 255]]), "#1E5AAA"],
  ["two close shades", image([5, [180, 80, 30, 255]], [5, [184, 84, 20, 255]]), "#B65219"],
])("tells the colour of a logo in %s", (_, pixels, couleur) => {
  expect(couleurDominantePixels(pixels)).toBe(couleur);
});
