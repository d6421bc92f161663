/*
 * Takes a washer's share out of the till drawer, as an outgoing cash movement of the expense kind
 * filed under the salary category.
 */
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { IdDe } from "@/core/data/documents/commun";
import type { TexteStocke } from "@/core/i18n/traduire";
import { CATEGORIE_SALAIRES } from "@/domain/staff/paies";
import { mouvementCaisse, type Tiroir } from "../till/caisse";

interface PartVersee {
  /**
   * Pulled out of the spread and written as `intervenantId`, so the movement itself has no
   * `laveurId`.
   */
  laveurId: string;
  montant: number;
  motif: TexteStocke;
}

/** The share of a washer leaves the drawer as a salary does. */
export const verserPartLaveur = (
  { laveurId, ...part }: PartVersee,
  tiroir: Tiroir,
  id: IdDe<"mouvement_caisse">,
): Promise<MouvementCaisse> =>
  mouvementCaisse(
    {
      ...part,
      ...tiroir,
      sens: "sortie",
      nature: "depense",
      categorie: CATEGORIE_SALAIRES,
      intervenantId: laveurId,
    },
    id,
  );
