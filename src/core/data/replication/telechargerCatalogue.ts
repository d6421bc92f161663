import { lirePoste } from "@/core/device/poste";
import { baseCatalogue } from "../bases";
import { baseDistante } from "./baseDistante";
import { repliquer } from "./repliquer";

/** First copy of the establishment's catalogue, always from the central server. */
export async function telechargerCatalogue(): Promise<void> {
  const poste = lirePoste();
  // A batch of products with their photos must get through a poor network.
  if (poste) await repliquer(baseDistante(poste.bases.catalogue), baseCatalogue, { batch_size: 50 });
}
