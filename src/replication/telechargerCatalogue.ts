import { baseCatalogue } from "@/core/data/bases";
import { lirePoste } from "@/core/device/poste";
import { baseDistante } from "./baseDistante";
import { lireNote, type Repere } from "./reperes";
import { repliquer } from "./repliquer";

interface Copie extends Repere {
  enCours: boolean;
}

const lireCopie = () => lireNote<Copie>(baseCatalogue, { _id: "_local/premiere-copie", enCours: false });

/** Also when its first copy was cut short: half a catalogue lacks members, rights or prices. */
export async function catalogueIncomplet(): Promise<boolean> {
  return (await baseCatalogue.info()).doc_count === 0 || (await lireCopie()).enCours;
}

/** The establishment's catalogue as it stands, always from the central server. */
export async function telechargerCatalogue(): Promise<void> {
  const poste = lirePoste();
  if (!poste) return;
  const premiere = await catalogueIncomplet();
  // Refused when another window is at it too.
  const noter = async (enCours: boolean) =>
    baseCatalogue.put({ ...(await lireCopie()), enCours }).catch(() => {});
  if (premiere) await noter(true);
  // A batch of products with their photos must get through a poor network.
  await repliquer(baseDistante(poste.bases.catalogue), baseCatalogue, { batch_size: 50 });
  if (premiere) await noter(false);
}
