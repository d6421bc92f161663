import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Ressource } from "@/core/data/documents/catalogue";
import type { IdDe } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { enFrancais, type TexteStocke } from "@/core/i18n/traduire";
import { pourboiresDus } from "@/domain/reports/commissions";
import { mouvementCaisse, type Tiroir } from "./caisse";

interface Remise {
  personne: Pick<Ressource, "_id" | "nom">;
  montant: number;
  motif: TexteStocke;
}

/**
 * Hands a person their tips, from a till. Nothing is written when another device handed them some since the amount was
 * read: they would be paid twice.
 */
export async function remettrePourboires(
  { personne, montant, motif }: Remise,
  tiroir: Tiroir,
  id: IdDe<"mouvement_caisse">,
): Promise<MouvementCaisse | undefined> {
  // An earlier try of this same act may have been stored.
  const mouvementsCaisse = donneesLocales.getState().mouvementsCaisse.filter(({ _id }) => _id !== id);
  if (pourboiresDus(mouvementsCaisse, personne._id) < montant) return undefined;
  return mouvementCaisse(
    {
      ...tiroir,
      sens: "sortie",
      nature: "pourboire",
      montant,
      motif: enFrancais("{motif} · {nom}", { motif, nom: personne.nom }),
      intervenantId: personne._id,
    },
    id,
  );
}
