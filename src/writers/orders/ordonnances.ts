import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Ordonnance } from "@/core/data/documents/ventes";
import { entree } from "@/core/data/ecrireDocument";
import { type Champs, creerFiche } from "../fiches";

export function creerOrdonnance(
  { parId, ...champs }: Champs<Ordonnance> & { parId: IdPersonne },
  id: IdDe<"ordonnance">,
): Promise<Ordonnance> {
  const detail = [champs.numero, champs.patient.nom, champs.prescripteur].join(" · ");
  return creerFiche("ordonnance", champs, entree(parId, "ordonnance", detail), id);
}
