import type { Inventaire } from "@/core/data/documents/stock";
import { memoriser } from "@/core/data/listes";
import type { EtatsStock } from "./niveaux";
import { estStockInitial } from "./stockInitial";

/**
 * The counts, each beside what the shelf should have held, whatever the device that counted knew. Those that follow a count
 * from before `gardeDepuis`, since when this device has all the sales, stay as they were recorded.
 */
export const comptesRevus = memoriser(
  (inventaires: readonly Inventaire[], etats: EtatsStock, gardeDepuis?: string): readonly Inventaire[] => {
    const attendus = new Map<string, Map<string, number>>();
    for (const { article, comptesRevus } of etats.values())
      for (const { source, attendu, depuis } of comptesRevus) {
        if (gardeDepuis && !(depuis >= gardeDepuis)) continue;
        const siens = attendus.get(source) ?? new Map<string, number>();
        attendus.set(source, siens.set(article._id, attendu));
      }
    if (!attendus.size) return inventaires;
    return inventaires.map((inventaire) => {
      const siens = attendus.get(inventaire.creeLe + inventaire._id);
      if (!siens || estStockInitial(inventaire)) return inventaire;
      const lignes = inventaire.lignes.map((ligne) => ({
        ...ligne,
        theorique: siens.get(ligne.articleId) ?? ligne.theorique,
      }));
      return { ...inventaire, lignes };
    });
  },
);
