/**
 * For tests in Node: gives the local databases what they need of a browser. Import it before anything else, then
 * `ouvrirBases()` opens real databases in memory and `detruireBases()` empties them.
 */

import "fake-indexeddb/auto";

const cles = new Map<string, string>();
const stockage = {
  getItem: (cle: string) => cles.get(cle) ?? null,
  setItem: (cle: string, valeur: string) => void cles.set(cle, String(valeur)),
  removeItem: (cle: string) => void cles.delete(cle),
  clear: () => cles.clear(),
};

const page = new EventTarget();

const manquants = {
  self: globalThis,
  navigator: { userAgent: "node" },
  localStorage: stockage,
  addEventListener: page.addEventListener.bind(page),
  removeEventListener: page.removeEventListener.bind(page),
  dispatchEvent: page.dispatchEvent.bind(page),
};
for (const [nom, value] of Object.entries(manquants))
  if (!(nom in globalThis))
    Object.defineProperty(globalThis, nom, { value, configurable: true, writable: true });
