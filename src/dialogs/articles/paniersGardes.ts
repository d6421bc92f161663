import type { IdPersonne } from "@/core/data/documents/formes";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { maintenantServeur } from "@/core/device/horloge";
import { garderBientot, garderCle, lireCle, lireJson } from "@/core/device/stockage";
import { CLES_TRAVAIL } from "@/core/device/travail";

/** A list that somebody had no time to write, as the screen that shows it will need it. */
export interface PanierGarde {
  parId: IdPersonne;
  /** A table, a record of the counter, or the counter itself. */
  tableId: string;
  commandeId?: string;
  articles: readonly ArticleCommande[];
}

type Date<G> = G & { le: number };

const CLE = CLES_TRAVAIL.paniers;
/** Nobody waits longer for what they ordered. */
const DUREE_MS = 12 * 3_600_000;

function lire<G extends PanierGarde>(): Date<G>[] {
  const lus = lireJson(lireCle(CLE));
  const depuis = maintenantServeur() - DUREE_MS;
  return Array.isArray(lus) ? (lus as Date<G>[]).filter(({ le }) => le > depuis) : [];
}

/** Those of this device, through a reload and a power cut. */
export const paniersGardes = <G extends PanierGarde>(sien: (garde: G) => boolean): Date<G>[] =>
  lire<G>().filter(sien);

/**
 * Keeps a list in place of others; without one, forgets them: at once, unless something else tells that they were sent,
 * or they might be sent again after a power cut. `presse`: fulfilled once the disk has it.
 */
export async function garderPanier<G extends PanierGarde>(
  garde: G | undefined,
  remplace: (garde: G) => boolean,
  presse = !garde,
): Promise<void> {
  const connus = lire<G>();
  const gardes = connus.filter((autre) => !remplace(autre));
  if (!garde && gardes.length === connus.length) return;
  if (garde) gardes.push({ ...garde, le: maintenantServeur() });
  const texte = gardes.length ? JSON.stringify(gardes) : null;
  if (presse) await garderCle(CLE, texte);
  else garderBientot(CLE, texte);
}
