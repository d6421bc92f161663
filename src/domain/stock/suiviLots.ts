import type { Article } from "@/core/data/documents/catalogue";
import type { PartLot } from "@/core/data/documents/commun";
import { jourIso } from "@/core/settings/jours";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { etiquetteLot, ordreLots, type Rappels, seVend } from "./lots";
import type { Fait } from "./suiviArticle";

/** Takes a quantity from these lots, in their order, and leaves them the rest. What they don't hold is undated. */
export function prendreLots(articleId: string, quantite: number, lots: Iterable<PartLot>): PartLot[] {
  const pris: PartLot[] = [];
  const manque = puiser(quantite, lots, (lot, qte) => pris.push({ ...lot, qte }));
  if (manque) pris.push({ articleId, qte: manque });
  return pris;
}

/** The same, telling only how much is missing. */
function puiser(
  quantite: number,
  lots: Iterable<PartLot>,
  noter?: (lot: PartLot, qte: number) => void,
): number {
  let reste = quantite;
  for (const lot of lots) {
    if (reste <= TOLERANCE_QUANTITE) return 0;
    const qte = arrondiQuantite(Math.min(lot.qte, reste));
    if (qte <= 0) continue;
    noter?.(lot, qte);
    lot.qte = arrondiQuantite(lot.qte - qte);
    reste = arrondiQuantite(reste - qte);
  }
  return reste;
}

/**
 * Follows what there is of each lot of an article through its facts, given in their order. Those that were noted say which
 * lots they moved. Two tills may both note the last box of one: the second sold the next that could be sold.
 */
export function suivreLots({ _id: articleId, creeLe }: Article) {
  /** The first to expire first, undated goods among them. */
  let presents = new Map<string, PartLot>();
  /** Sold of lots that had run out, or of undated goods before they were received. */
  let du = 0;
  let depuis = creeLe;
  const rappels: Rappels[number][] = [];

  const ajouter = (part: PartLot) => {
    const etiquette = etiquetteLot(part);
    const meme = presents.get(etiquette);
    if (meme) meme.qte = arrondiQuantite(meme.qte + part.qte);
    else presents = new Map([...presents.set(etiquette, part)].sort(([, a], [, b]) => ordreLots(a, b)));
  };
  const entrer = (quantite: number, notes: readonly PartLot[]) => {
    const parts = notes.map((part) => ({ ...part }));
    prendreLots(articleId, quantite, parts).forEach(ajouter);
  };
  /** What could be sold at an instant: near enough in any time zone for what nobody noted. */
  const vendables = (instant: string) => {
    const jour = jourIso(Date.parse(instant));
    return [...presents.values()].filter((lot) => seVend(lot, jour, rappels));
  };

  return {
    noter({ creeLe: instant, type, compteur, quantite, lots }: Fait) {
      if (type === "rappel") rappels.push(...(lots as Rappels));
      if (type === "inventaire") {
        // Before counts noted them, what was missing had been the first to expire.
        const trouves = lots ?? [...presents.values()].reverse().map((lot) => ({ ...lot }));
        for (const lot of presents.values()) lot.qte = 0;
        du = 0;
        depuis = instant;
        entrer(quantite, trouves);
      }
      if (!compteur || instant <= depuis) return;
      const entre = type === "sortie" ? -quantite : quantite;
      if (entre > 0) entrer(entre, lots ?? []);
      else if (lots) {
        for (const part of lots) {
          const lot = presents.get(etiquetteLot(part));
          // Whoever received it has a clock that runs ahead.
          if (!lot && (part.lot || part.peremption)) ajouter({ ...part, qte: -part.qte });
          else du += lot ? puiser(part.qte, [lot]) : part.qte;
        }
      } else du += compteur === "ventes" ? -entre : puiser(-entre, presents.values());
      if (du > 0) du = puiser(du, vendables(instant));
    },
    restants: (): readonly PartLot[] => [...presents.values()].filter(({ qte }) => qte > 0),
  };
}
