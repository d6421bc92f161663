import type { Collections } from "@/core/data/documents/collections";
import { estCloturee, estFusionnee } from "@/domain/orders/commandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { type SeanceJeu, seancesJeux } from "./jeux";

export interface SeanceDue {
  seance: SeanceJeu;
  fin: NonNullable<SeanceJeu["fin"]>;
  reste: number;
}

/** Games that ended and whose own bill is still open: it owes money, or misses its ticket. */
export const seancesAEncaisser = (donnees: Collections): SeanceDue[] =>
  seancesJeux(donnees).flatMap((seance) => {
    const { fin, commandeId } = seance;
    if (!fin || estCloturee(donnees, commandeId) || estFusionnee(donnees, commandeId)) return [];
    return [{ seance, fin, reste: totauxCommande(donnees, commandeId).reste }];
  });
