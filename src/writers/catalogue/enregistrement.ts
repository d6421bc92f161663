import { baseCatalogue } from "@/core/data/bases";
import type { ADocument, DocumentBase } from "@/core/data/documents/commun";
import { ecrireDocument, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { nomsIdentiques } from "@/core/settings/textes";
import { lireCatalogueParType, sansVides } from "../ecriture";

type Nomme = DocumentBase & { nom: string };

/** Refuses a name that another record of the list has, case and accents apart. */
export function refuserDoublon(
  existants: readonly Nomme[],
  { _id, nom }: { _id?: string; nom: string },
  message: (nom: string) => string,
) {
  if (existants.some((autre) => autre._id !== _id && nomsIdentiques(autre.nom, nom)))
    throw new Error(message(nom));
}

/** Puts a stored record back with its changes; it keeps its first `creeLe` and `appareil`. */
export async function changerFiche<D extends DocumentBase>(fiche: D): Promise<void> {
  await baseCatalogue.put(sansVides(fiche));
}

/**
 * The common save of a catalogue record: its name is unique, an id lays the fields over the stored record (a detail
 * that was emptied disappears), no id creates it active.
 */
export async function enregistrerFiche<D extends Nomme & { actif: boolean }>(
  type: D["type"],
  { _id, ...champs }: Partial<D> & { nom: string },
  parId: string,
  doublon: (nom: string) => string,
  surCreation: (existants: readonly D[]) => Partial<D> = () => ({}),
): Promise<{ id: string }> {
  const existants = await lireCatalogueParType<D>(type);
  refuserDoublon(existants, { _id, nom: champs.nom }, doublon);
  const ancien = existants.find((fiche) => fiche._id === _id);
  if (ancien) {
    await changerFiche({ ...ancien, ...champs, actif: champs.actif ?? ancien.actif });
    await journaliserApres(parId, `${type}.modification`, champs.nom);
    return { id: ancien._id };
  }
  const id = `${type}:${nouvelId()}`;
  const neuf = { actif: true, ...surCreation(existants), ...sansVides(champs), _id: id, type };
  await ecrireDocument(baseCatalogue, neuf as unknown as ADocument<D>);
  await journaliserApres(parId, `${type}.creation`, champs.nom);
  return { id };
}

/** Deletes a record and journals its name. */
export async function supprimerFiche(id: string, parId: string) {
  const fiche = await baseCatalogue.get<Nomme>(id);
  await baseCatalogue.remove(fiche);
  await journaliserApres(parId, `${fiche.type}.suppression`, fiche.nom);
}

export const prochainOrdre = (fiches: readonly { ordre: number }[]) =>
  fiches.reduce((plusHaut, { ordre }) => Math.max(plusHaut, ordre), -1) + 1;
