import { baseCatalogue, baseOperations, effacerEtablissement, ouvrirBases } from "@/core/data/bases";
import { enMoinsDe } from "@/core/device/enMoinsDe";
import { lirePoste } from "@/core/device/poste";
import { baseDistante } from "./baseDistante";
import { Envoi } from "./envoi";

const ESSAIS = 3;
const PAUSE = 500;
/** So long somebody waits for what is left to be sent. */
const PATIENCE = 30_000;

/** Sends what the server lacks; true when it then holds everything. */
async function envoyerReste(): Promise<boolean> {
  const poste = lirePoste();
  if (!poste) return true;
  const envoi = new Envoi(baseOperations, baseDistante(poste.bases.operations));
  for (let essai = 1; ; essai++)
    try {
      return await envoi.achever();
    } catch {
      if (essai === ESSAIS) return false;
      await new Promise((suite) => setTimeout(suite, PAUSE));
    }
}

/**
 * For a device that passes to another establishment, before its record is replaced. The data of the old one leave the
 * device, except sales that could not be sent: they go out once the device is back in that establishment.
 */
export async function quitterEtablissement(): Promise<void> {
  ouvrirBases();
  const tropLong = () => new Error("The sending goes on for too long.");
  if (await enMoinsDe(PATIENCE, envoyerReste(), tropLong).catch(() => false)) await effacerEtablissement();
  else await baseCatalogue.destroy().catch(() => {});
}
