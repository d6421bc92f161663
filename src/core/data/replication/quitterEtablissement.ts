import { lirePoste } from "@/core/device/poste";
import { type Base, baseCatalogue, baseOperations, detruireBases, ouvrirBases } from "../bases";
import { baseDistante } from "./baseDistante";
import { filtreEnvoi } from "./lancerReplication";
import { avecRefusNotes, reoffrirRefuses } from "./refus";

/** Sends everything; false when nothing more gets through for a while. */
function envoyerTout(cible: Base, patience: number): Promise<boolean> {
  return new Promise((terminer) => {
    const envoi = baseOperations.replicate.to(cible, {
      filter: filtreEnvoi,
      retry: true,
      back_off_function: () => 500,
      batch_size: 50,
    });
    const abandonner = () => {
      envoi.cancel();
      terminer(false);
    };
    let minuterie = setTimeout(abandonner, patience);
    envoi.on("change", () => {
      clearTimeout(minuterie);
      minuterie = setTimeout(abandonner, patience);
    });
    envoi
      .then(({ status }) => terminer(status === "complete"), abandonner)
      .finally(() => clearTimeout(minuterie));
  });
}

async function serveurTientTout(patience: number): Promise<boolean> {
  const poste = lirePoste();
  if (!poste) return true;
  const distante = baseDistante(poste.bases.operations);
  const cible = avecRefusNotes(distante, baseOperations, () => {});
  return (await envoyerTout(cible, patience)) && !(await reoffrirRefuses(baseOperations, distante));
}

/**
 * For a device that passes to another establishment, before its record is replaced. The data of the old one leave the
 * device, except sales that could not be sent: they go out once the device is back in that establishment.
 */
export async function quitterEtablissement(patience = 10_000): Promise<void> {
  ouvrirBases();
  if (await serveurTientTout(patience).catch(() => false)) await detruireBases();
  else await baseCatalogue.destroy().catch(() => {});
}
