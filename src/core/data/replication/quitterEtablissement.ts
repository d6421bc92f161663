import { lirePoste } from "@/core/device/poste";
import { baseCatalogue, baseOperations, detruireBases, ouvrirBases } from "../bases";
import { baseDistante } from "./baseDistante";
import { filtreEnvoi } from "./lancerReplication";
import { avecRefusNotes, reoffrirRefuses } from "./refus";
import { repliquer } from "./repliquer";

const ESSAIS = 3;
const PAUSE = 500;

/** Sends what the server lacks; true when it then holds everything. */
async function envoyerReste(): Promise<boolean> {
  const poste = lirePoste();
  if (!poste) return true;
  const distante = baseDistante(poste.bases.operations);
  const cible = avecRefusNotes(distante, baseOperations, () => {});
  for (let essai = 1; ; essai++)
    try {
      await repliquer(baseOperations, cible, { filter: filtreEnvoi, batch_size: 50 });
      return !(await reoffrirRefuses(baseOperations, distante));
    } catch {
      if (essai === ESSAIS) return false;
      await new Promise((suite) => setTimeout(suite, PAUSE));
    }
}

/**
 * For a device that passes to another establishment, before its record is replaced. The data of the old one leave the
 * device, except sales that could not be sent: they go out once the device is back in that establishment.
 */
export async function quitterEtablissement(patience = 30_000): Promise<void> {
  ouvrirBases();
  const tropLong = new Promise<boolean>((finir) => setTimeout(finir, patience, false));
  if (await Promise.race([envoyerReste(), tropLong])) await detruireBases();
  else await baseCatalogue.destroy().catch(() => {});
}
