/*
 * Creates an ordonnance together with its journal entry, under an id that the caller chooses.
 */
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Ordonnance } from "@/core/data/documents/ventes";
import { entree } from "@/core/data/ecrireDocument";
import { type Champs, creerFiche } from "../fiches";

export const entreeOrdonnance = (
  { numero, patient, prescripteur }: Pick<Ordonnance, "numero" | "patient" | "prescripteur">,
  parId: IdPersonne,
) => entree(parId, "ordonnance", [numero, patient.nom, prescripteur].join(" · "));

/**
 * `parId` is split off from the fields: it signs the journal entry and is not among the fields
 * given to creerFiche.
 */
export function creerOrdonnance(
  { parId, ...champs }: Champs<Ordonnance> & { parId: IdPersonne },
  id: IdDe<"ordonnance">,
): Promise<Ordonnance> {
  return creerFiche("ordonnance", champs, entreeOrdonnance(champs, parId), id);
}
