/** Eight characters that stand for a text: the same on every device. */
export function empreinte(texte: string): string {
  let [haut, bas] = [0xdeadbeef, 0x41c6ce57];
  for (let rang = 0; rang < texte.length; rang++) {
    const code = texte.charCodeAt(rang);
    haut = Math.imul(haut ^ code, 2654435761);
    bas = Math.imul(bas ^ code, 1597334677);
  }
  haut = Math.imul(haut ^ (haut >>> 16), 2246822507) ^ Math.imul(bas ^ (bas >>> 13), 3266489909);
  return (haut >>> 0).toString(16).padStart(8, "0");
}
