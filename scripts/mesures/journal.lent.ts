/*
 * Measures how the journal's search holds up with 100,000 entries. The store is filled with copies
 * of the audits it already holds, the tab is mounted in a new element, and two texts are typed,
 * the second one frame after the first. A long-task observer runs alongside to record the freezes.
 */
import "@/ui/theme/theme.css";
import { createElement } from "react";
import { createRoot } from "react-dom/client";
import { MemoryRouter } from "react-router";
import type { Audit } from "@/core/data/documents/caisse";
import { donneesLocales } from "@/core/data/donneesLocales";
import { OngletJournal } from "@/screens/management/OngletJournal";
import { type MesurePage, peinture } from "./mesure";

const ENTREES = 100_000;

function taper(texte: string): void {
  const champ = document.querySelector('input[type="search"]') as HTMLInputElement;
  // React watches the value set on the field itself; going through the prototype's setter leaves
  // its record old, so the event counts as a change.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(champ, texte);
  champ.dispatchEvent(new Event("input", { bubbles: true }));
}

/** The journal of a busy year, searched as soon as it is open: the keys, and what holds them up. */
const mesurer: MesurePage = async () => {
  const { audits } = donneesLocales.getState();
  const annee = Array.from({ length: ENTREES }, (_, rang): Audit => {
    const modele = audits[rang % audits.length] as Audit;
    // With 10 audits, entries 3 and 13 copy the same model; the rank keeps their ids apart.
    return { ...modele, _id: `${modele._id}:${rang}` };
  });
  donneesLocales.setState({ audits: annee });
  const gels: number[] = [];
  new PerformanceObserver((liste) => {
    for (const { duration } of liste.getEntries()) gels.push(duration);
  }).observe({ type: "longtask" });
  const racine = createRoot(document.body.appendChild(document.createElement("div")));
  racine.render(createElement(MemoryRouter, null, createElement(OngletJournal)));
  await peinture();
  await new Promise((suite) => setTimeout(suite, 500));

  // Drops the freezes of the first render, so that the maximum covers the search alone.
  gels.length = 0;
  const debut = performance.now();
  taper("c");
  const lettre = (await peinture()) - debut;
  const nombre = document.querySelectorAll("tr").length;
  // This text must match fewer entries than the first key did: the loop below ends when the table
  // has lost rows.
  taper("clôture zz");
  while (document.querySelectorAll("tr").length >= nombre)
    await new Promise((suite) => setTimeout(suite, 20));
  const trouve = performance.now() - debut;
  racine.unmount();
  return [
    { quoi: "Journal of 100,000, CPU ÷ 4: the first key", valeur: lettre, unite: "ms", auPlus: 100 },
    { quoi: "Journal: longest freeze of the search", valeur: Math.max(0, ...gels), unite: "ms", auPlus: 300 },
    { quoi: "Journal: first search, on the screen", valeur: trouve, unite: "ms" },
  ];
};
export default mesurer;
