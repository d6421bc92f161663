/**
 * Next number of a series of papers, from the numbers present. Neither their count nor the highest one is enough
 * alone: two devices may have drawn the same number, and the oldest papers may have left the device.
 */
export function rangSuivant(numeros: Iterable<string | number | undefined>): number {
  let nombre = 0;
  let plusHaut = 0;
  for (const numero of numeros) {
    nombre++;
    plusHaut = Math.max(plusHaut, Number(/\d+$/.exec(String(numero))?.[0] ?? 0));
  }
  return Math.max(nombre, plusHaut) + 1;
}
