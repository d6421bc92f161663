/*
 * Replaces the month in memory with a generated year, mounts the accounting screen on its income
 * statement and times it, then switches between two periods. One waiting function serves both: it
 * acts, lets the page breathe in a loop until a condition holds, and notes the longest gap between
 * two turns. The conditions read the text of the grid. The state from before is kept whole and put
 * back after the screen is removed.
 */
import "@/ui/theme/theme.css";
import { createElement } from "react";
import { createRoot } from "react-dom/client";
import { MemoryRouter } from "react-router";
import { COLLECTION_PAR_TYPE, COLLECTIONS_VIDES } from "@/core/data/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { grouper } from "@/core/data/listes";
import { connecter } from "@/core/device/sessionUtilisateur";
import type { RaccourciPeriode } from "@/core/settings/jours";
import { stockCourant } from "@/domain/stock/niveaux";
import { EcranComptabilite } from "@/screens/accounting/EcranComptabilite";
import { type MesurePage, mediane, peinture } from "./mesure";
import { moisDeRestaurant } from "./moisDeRestaurant";

const ESSAIS = 5;

/** Twenty thousand tickets and all that goes with them. */
function ouvrirAnnee(): void {
  const { catalogue, operations } = moisDeRestaurant({ jours: 365, documents: 400_000 });
  // Sorts the documents by the collection their type belongs to; the entries of the result become
  // the fields of the store just below.
  const listes = grouper(
    [...catalogue, ...operations],
    ({ type }: DocumentBase) => COLLECTION_PAR_TYPE[type as keyof typeof COLLECTION_PAR_TYPE],
  );
  // The empty collections come first and the year's lists overwrite them. A collection that the
  // year does not fill thus ends up empty instead of keeping the month's documents.
  donneesLocales.setState({ ...COLLECTIONS_VIDES, ...Object.fromEntries(listes) });
  // The frame knows it since the application opened: it tells what runs out.
  stockCourant(donneesLocales.getState());
}

/** Until the text shows, and the longest that the page did nothing else meanwhile. */
async function attendre(agir: () => void, pret: () => boolean): Promise<{ duree: number; arret: number }> {
  const debut = performance.now();
  agir();
  // The clock starts before agir runs, so a blocking first render counts as a stop.
  let [arret, dernier] = [0, debut];
  for (;;) {
    // A timer can fire only when the page is free, so the gap between two turns shows how long it
    // was held. Turns at 5, 9 and 260 ms give a stop of 251 ms.
    await new Promise((suite) => setTimeout(suite));
    const maintenant = performance.now();
    arret = Math.max(arret, maintenant - dernier);
    dernier = maintenant;
    // The duration runs on to the next paint, while the longest stop covers the turns up to the
    // one where the condition held.
    if (pret()) return { duree: (await peinture()) - debut, arret };
    if (maintenant - debut > 60_000) throw new Error("It never came");
  }
}

/** The books of a year: from opening them to a statement, then from one period to another. */
const mesurer: MesurePage = async () => {
  const avant = donneesLocales.getState();
  ouvrirAnnee();
  // Read from the store again, because the staff now come from the generated year and not from the
  // state in avant.
  const proprietaire = donneesLocales.getState().utilisateurs.find(({ role }) => role === "proprietaire");
  if (!proprietaire) throw new Error("The year has no owner");
  connecter(proprietaire);
  const cadre = document.body.appendChild(document.createElement("main"));
  cadre.style.cssText = "height:100vh;overflow:auto";
  const ecran = createRoot(cadre);
  const adresse = ["/comptabilite?onglet=resultat"];
  const montrer = () =>
    ecran.render(createElement(MemoryRouter, { initialEntries: adresse }, createElement(EcranComptabilite)));
  const choisirPeriode = (id: RaccourciPeriode) => {
    // Setting the value alone tells React nothing; the change event must bubble to reach the
    // listener it keeps at the root.
    const liste = cadre.querySelector<HTMLSelectElement>('[aria-label="Période"] select');
    if (!liste) throw new Error("The books have no period to choose");
    liste.value = id;
    liste.dispatchEvent(new Event("change", { bubbles: true }));
  };
  // Empty text while there is no grid, so the first wait goes on until the statement is there.
  const etat = () => cadre.querySelector('[role="grid"]')?.textContent ?? "";

  const ouverture = await attendre(montrer, () => etat().includes("Résultat net"));
  const periodes: number[] = [];
  // The two periods alternate, so each choice differs from the one before. Choosing the period
  // already shown would leave the text as it was, and the wait would end in its error. Five rounds
  // give ten times.
  for (let essai = 0; essai < ESSAIS; essai++)
    for (const periode of ["anneeDerniere", "moisDernier"] as const) {
      const connu = etat();
      periodes.push(
        (
          await attendre(
            () => choisirPeriode(periode),
            () => etat() !== connu,
          )
        ).duree,
      );
    }
  ecran.unmount();
  cadre.remove();
  donneesLocales.setState(avant);
  return [
    { quoi: "A year's books: to the income statement", valeur: ouverture.duree, unite: "ms", auPlus: 2_000 },
    { quoi: "A year's books: the screen's longest stop", valeur: ouverture.arret, unite: "ms", auPlus: 300 },
    { quoi: "A year's books: another period", valeur: mediane(periodes), unite: "ms", auPlus: 200 },
    {
      quoi: "A year's books: another period, at worst",
      valeur: Math.max(...periodes),
      unite: "ms",
      auPlus: 200,
    },
  ];
};
export default mesurer;
