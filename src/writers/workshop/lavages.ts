import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { CATEGORIE_SALAIRES } from "@/domain/staff/paies";
import { mouvementCaisse } from "../till/caisse";

interface PartVersee {
  sessionId: string;
  laveurId: string;
  montant: number;
  motif: string;
  parId: IdPersonne;
}

/** The share of a washer leaves the drawer as a salary does. */
export const verserPartLaveur = (
  { laveurId, ...part }: PartVersee,
  valideParId: IdPersonne,
  id: IdDe<"mouvement_caisse">,
): Promise<MouvementCaisse> =>
  mouvementCaisse(
    {
      ...part,
      sens: "sortie",
      nature: "depense",
      categorie: CATEGORIE_SALAIRES,
      intervenantId: laveurId,
    },
    valideParId,
    id,
  );
