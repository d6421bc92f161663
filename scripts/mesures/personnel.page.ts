/*
 * Mounts the real staff screen in the page over made-up data, then presses it as a user would and
 * times the paints that follow. The store is filled and the owner connected before React renders.
 * Afterwards appuyer moves from tab to tab and into a payslip, where figures are typed one after
 * the other. Each step needs what the step before brought to the screen, and a missing element
 * stops the measure with an error instead of giving a false time. At the end the screen goes away
 * and the store gets its former content back.
 */
import "@/ui/theme/theme.css";
import { createElement } from "react";
import { createRoot } from "react-dom/client";
import { MemoryRouter } from "react-router";
import type { Employe, Pointage } from "@/core/data/documents/personnel";
import { donneesLocales } from "@/core/data/donneesLocales";
import { connecter } from "@/core/device/sessionUtilisateur";
import { decalerJour, jourIso, listeJours } from "@/core/settings/jours";
import { EcranPersonnel } from "@/screens/staff/EcranPersonnel";
import { type MesurePage, mediane, peinture } from "./mesure";

const EMPLOYES = 30;
const ANNEES = 5;

/**
 * Both kinds of pay are present: i % 5 is 0 for employees 0, 5, 10 and so on, who are paid by the
 * hour, 6 of the 30. Amounts run from 150,000 to 179,000.
 */
const employes = Array.from(
  { length: EMPLOYES },
  (_, i): Employe => ({
    _id: `employe:${i}`,
    type: "employe",
    creeLe: "2015-01-01T08:00:00.000Z",
    nom: `Employé ${i}`,
    poste: "Salle",
    contrat: { type: "cdi", debut: "2015-01-01" },
    salaire: { montant: 150_000 + i * 1_000, periode: i % 5 ? "mois" : "heure" },
  }),
);

/** More than a hundred thousand: everybody comes and goes each day. */
function pointages(): Pointage[] {
  const aujourdhui = jourIso(Date.now());
  // Oldest year first: annee 5 asks for offsets -1825 to -1461, annee 4 for -1460 to -1096, and
  // annee 1 for -365 to -1. The "- 1" at the end of a range keeps a day from falling in two of
  // them, which would give two punches the same _id. Today has none.
  const jours = Array.from({ length: ANNEES }, (_, i) => ANNEES - i).flatMap((annee) =>
    listeJours(decalerJour(aujourdhui, -365 * annee), decalerJour(aujourdhui, -365 * (annee - 1) - 1)),
  );
  // Day by day, all the arrivals come before all the departures, so creeLe rises along the list.
  // The index i is also the minute, 07:00 to 07:29 for thirty people, so EMPLOYES must stay at 60
  // or below for the times to be valid.
  return jours.flatMap((jour) =>
    (["arrivee", "depart"] as const).flatMap((sens) =>
      employes.map(
        ({ _id: employeId }, i): Pointage => ({
          _id: `pointage:${jour}-${sens}-${i}`,
          type: "pointage",
          creeLe: `${jour}T${sens === "arrivee" ? "07" : "15"}:${String(i).padStart(2, "0")}:00.000Z`,
          employeId,
          sens,
          par: "code",
        }),
      ),
    ),
  );
}

/**
 * The number of paints to wait for before giving up, so that a screen that never comes ends in an
 * error and not in an endless loop.
 */
const ESSAIS_MAXIMUM = 200;

/** Time from a press to what it should bring. */
async function appuyer(element: HTMLElement | undefined, attendu: string): Promise<number> {
  if (!element) throw new Error(`There is nothing to press for ${attendu}`);
  const debut = performance.now();
  element.click();
  // Looks once after each paint and counts up to the time that peinture gives. The selector must
  // match nothing before the press, or the first paint would pass for the answer.
  for (let essai = 0; essai < ESSAIS_MAXIMUM; essai++) {
    const maintenant = await peinture();
    if (document.querySelector(attendu)) return maintenant - debut;
  }
  throw new Error(`${attendu} never came`);
}

/** A team of thirty and five years of punches: the payroll opens, and a typed bonus changes its line. */
const mesurer: MesurePage = async () => {
  // avant keeps the rest of the state, with the employees and punches as they were, to be put back
  // at the end. The users are left out because nothing here replaces them.
  const { utilisateurs, ...avant } = donneesLocales.getState();
  const proprietaire = utilisateurs.find(({ role }) => role === "proprietaire");
  if (!proprietaire) throw new Error("The month has no owner");
  connecter(proprietaire);
  donneesLocales.setState({ employes, pointages: pointages() });
  const cadre = document.body.appendChild(document.createElement("main"));
  cadre.style.cssText = "height:100vh;overflow:auto";
  const ecran = createRoot(cadre);
  ecran.render(createElement(MemoryRouter, null, createElement(EcranPersonnel)));
  // Searched again at each call, so an element that React has since replaced is never pressed. A
  // label may go on after the name, hence startsWith.
  const onglet = (nom: string) =>
    [...cadre.querySelectorAll<HTMLElement>('[role="tab"]')].find((un) => un.textContent?.startsWith(nom));
  // The code of the tabs comes while one reads the first.
  await new Promise((suite) => setTimeout(suite, 5_000));
  const ouvertures: number[] = [];
  // Going through Planning takes the payroll rows off the screen, so that their return can be
  // timed. Only the way to Paie is kept. The first time is reported alone, and it also counts
  // among the five given to mediane.
  for (let essai = 0; essai < 5; essai++) {
    await appuyer(onglet("Planning"), ".grille");
    ouvertures.push(await appuyer(onglet("Paie"), "main tr[data-index]"));
  }
  await appuyer(cadre.querySelectorAll<HTMLElement>("tr[data-index] td")[0], '[role="dialog"]');
  const panneau = document.querySelector<HTMLElement>('[role="dialog"]');
  const ajouter = [...(panneau?.querySelectorAll("button") ?? [])].find((un) => un.textContent === "Ajouter");
  await appuyer(ajouter, '[role="dialog"] input[inputmode="numeric"]');
  const champ = panneau?.querySelector<HTMLInputElement>('input[inputmode="numeric"]');
  // React puts its own value setter on the input to remember what it last saw. Writing through the
  // prototype's setter goes round it, so the input event that follows is taken for a real change;
  // with champ.value = texte React would ignore it.
  const ecrire = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set;
  if (!champ || !ecrire) throw new Error("There is no bonus to type");
  const frappes: number[] = [];
  // Each text is the whole content of the field after one more key, up to 12500. The panel's text
  // must differ after a single paint, and the slowest of the five keys is the one reported.
  for (const texte of ["1", "12", "125", "1250", "12500"]) {
    const connu = panneau?.textContent;
    const debut = performance.now();
    ecrire.call(champ, texte);
    champ.dispatchEvent(new Event("input", { bubbles: true }));
    frappes.push((await peinture()) - debut);
    if (panneau?.textContent === connu) throw new Error("The payslip has not changed");
  }
  // Unmounted before the store is put back, so the screen doesn't render once more for the old
  // data.
  ecran.unmount();
  cadre.remove();
  donneesLocales.setState(avant);
  return [
    {
      quoi: "Payroll of 30, 5 years of punches: first opened",
      valeur: ouvertures[0] ?? 0,
      unite: "ms",
      auPlus: 300,
    },
    { quoi: "Payroll: opened again", valeur: mediane(ouvertures), unite: "ms", auPlus: 300 },
    { quoi: "Payroll: a figure typed in a payslip", valeur: Math.max(...frappes), unite: "ms", auPlus: 50 },
  ];
};
export default mesurer;
