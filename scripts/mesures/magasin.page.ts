/*
 * Times how long the store takes to reload after one new order line, and gives the median of
 * thirty tries. Each try writes its line before the clock starts, so the database write is not
 * counted.
 */
import { baseOperations } from "@/core/data/bases";
import { donneesLocales } from "@/core/data/donneesLocales";
import { ecrireDocument, tirerId } from "@/core/data/ecrireDocument";
import type { MesurePage } from "./mesure";
import { mediane } from "./mesure";

const ESSAIS = 30;

/** What the store does when one document changed, the 80 ms of quiet aside. */
const mesurer: MesurePage = async () => {
  const { charger, commandes, produits } = donneesLocales.getState();
  const commande = commandes.at(-1);
  const produit = produits[0];
  const temps: number[] = [];
  for (let i = 0; i < ESSAIS; i++) {
    const ligne = {
      _id: tirerId("ligne"),
      type: "ligne" as const,
      tableId: "table:1",
      commandeId: commande?._id ?? "",
      produitId: produit?._id ?? "",
    };
    await ecrireDocument(baseOperations, { ...ligne, nom: "Eru", prix: 2500, qte: 1, station: "cuisine" });
    const debut = performance.now();
    await charger();
    temps.push(performance.now() - debut);
    // A reload that missed the line would give a fine but empty figure, so the run stops unless
    // the new line comes last in the store.
    if (donneesLocales.getState().lignes.at(-1)?._id !== ligne._id)
      throw new Error("The line is not in the store");
  }
  return [{ quoi: "One changed document, in the store", valeur: mediane(temps), unite: "ms", auPlus: 10 }];
};
export default mesurer;
