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
  const connus = new Map<string, PartLot>();
  /** Sold of lots that had run out, or of undated goods before they were received. */
  let du = 0;
  let depuis = creeLe;
  const rappels: Rappels[number][] = [];

  /** The first to expire first, undated goods among them. */
  const restants = () => [...connus.values()].filter(({ qte }) => qte > 0).sort(ordreLots);
  /** What could be sold at an instant: near enough in any time zone for what nobody noted. */
  const vendables = (instant: string) => {
    const jour = jourIso(Date.parse(instant));
    return restants().filter((lot) => seVend(lot, jour, rappels));
  };
  const reunir = (quantite: number, notes: readonly PartLot[]) =>
    prendreLots(
      articleId,
      quantite,
      notes.map((part) => ({ ...part })),
    );
  const ajouter = (part: PartLot) => {
    const etiquette = etiquetteLot(part);
    const meme = connus.get(etiquette);
    if (meme) meme.qte = arrondiQuantite(meme.qte + part.qte);
    else connus.set(etiquette, part);
  };

  return {
    noter({ creeLe: instant, type, compteur, quantite, lots }: Fait) {
      if (type === "rappel") rappels.push(...(lots as Rappels));
      if (type === "inventaire") {
        // Before counts noted them, what was missing had been the first to expire.
        const trouves = reunir(quantite, lots ?? restants().reverse());
        for (const lot of connus.values()) lot.qte = 0;
        trouves.forEach(ajouter);
        du = 0;
        depuis = instant;
      }
      if (!compteur || instant <= depuis) return;
      const entre = type === "sortie" ? -quantite : quantite;
      if (entre > 0) reunir(entre, lots ?? []).forEach(ajouter);
      else if (lots) {
        for (const part of lots) {
          const lot = connus.get(etiquetteLot(part));
          // Whoever received it has a clock that runs ahead.
          if (!lot && (part.lot || part.peremption)) ajouter({ ...part, qte: -part.qte });
          else du += lot ? puiser(part.qte, [lot]) : part.qte;
        }
      } else du += compteur === "ventes" ? -entre : puiser(-entre, restants());
      if (du > 0) du = puiser(du, vendables(instant));
    },
    restants,
  };
}
