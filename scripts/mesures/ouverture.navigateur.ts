import { type MesureNavigateur, mediane } from "./mesure";
import type { Atelier } from "./page";

declare const atelier: Atelier;
const ESSAIS = 5;

/** Side by side, each time in a new page: a start that reads every document, and one that reads the blocks. */
const mesurer: MesureNavigateur = async ({ contexte, adressePage }) => {
  const temps: Record<"complet" | "blocs", number[]> = { complet: [], blocs: [] };
  for (let i = 0; i < ESSAIS; i++)
    for (const nom of ["complet", "blocs"] as const) {
      const page = await contexte.newPage();
      await page.goto(adressePage);
      temps[nom].push(await page.evaluate((sansBlocs) => atelier.ouvrir(sansBlocs), nom === "complet"));
      await page.close();
    }
  const [complet, blocs] = [mediane(temps.complet), mediane(temps.blocs)];
  return [
    { quoi: "Loading the store, every document read", valeur: complet, unite: "ms" },
    { quoi: "Loading the store, from blocks", valeur: blocs, unite: "ms" },
    { quoi: "Loading the store, gain", valeur: complet / blocs, unite: "times", auMoins: 5 },
  ];
};
export default mesurer;
