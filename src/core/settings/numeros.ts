/**
 * Next number of a series of papers, from the numbers present. Neither their count nor the highest one is enough
 * alone: two devices may have drawn the same number, and the oldest papers may have left the device.
 */
export function rangSuivant(numeros: Iterable<string | number | undefined>): number {
  let nombre = 0;
  let plusHaut = 0;
  for (const numero of numeros) {
    nombre++;
    plusHaut = Math.max(plusHaut, Number(/(?<!\d)\d+$/.exec(String(numero))?.[0] ?? 0));
  }
  return Math.max(nombre, plusHaut) + 1;
}

/** The number of a new paper, in a series of its own: `EV-012`. */
export const numeroPapier = (serie: string, papiers: readonly { numero?: string }[], chiffres = 4): string =>
  `${serie}-${String(rangSuivant(papiers.map(({ numero }) => numero))).padStart(chiffres, "0")}`;

/** The number after the highest one of a series, `<prefixe>-000123`. */
export function numeroSuivant(numeros: Iterable<string | undefined>, prefixe: string): string {
  let plusHaut = 0;
  for (const numero of numeros)
    if (numero?.startsWith(`${prefixe}-`))
      plusHaut = Math.max(plusHaut, Number(numero.slice(prefixe.length + 1)) || 0);
  return `${prefixe}-${String(plusHaut + 1).padStart(6, "0")}`;
}

/** Tells the tickets of one device from those of the others. */
export const prefixeTicket = (posteId: string): string =>
  posteId
    .slice(posteId.lastIndexOf(":") + 1)
    .replace(/[^A-Za-z0-9]/g, "")
    .slice(0, 4)
    .toUpperCase() || "P1";
