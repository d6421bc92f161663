/** How long documents stay on a device that keeps only some days of history. */

/** A condition in the selector language of the replication protocol. */
export type Selecteur = Record<string, unknown>;

export interface MisesDeCote {
  /** Orders of layaways, bookings and jobs. */
  toutes: string[];
  /** Those not closed yet, kept with all their documents. */
  ouvertes: string[];
  /** Records whose steps are kept: open layaways. */
  fiches: string[];
}

/** What stays on the device. Instants are compared as text. */
export interface FenetreConservation {
  /** Everything from here on. */
  historique: string;
  /** What moves stock, from here on: the oldest last count of an article. */
  stock: string;
  /** A week before the last Z report, when that is before the history. */
  z?: string;
  /** First day of the previous month. */
  mois?: string;
  /** First balance of the bank and Mobile Money accounts. */
  comptes?: string;
  /** Cash paid for goods stays too: they may have come long before, and are bought once. */
  achats?: true;
  misesDeCote?: MisesDeCote;
  /** Sales of the products of open bales. */
  balles?: { produits: string[]; depuis: string };
  /** Bookings moved into the window. */
  bases?: string[];
  /** Single documents that something kept can't do without; some may still be missing here. */
  liens?: ReadonlySet<string>;
}

/**
 * Which documents of a type stay although they are older than the history: those that meet the condition. What it
 * depends on may still be unknown: it then says nothing.
 */
export type Garde = Selecteur | ((connu: Partial<FenetreConservation>) => Selecteur | undefined);

type Instant = "historique" | "stock" | "z" | "mois" | "comptes";

/** From that instant of the window on. */
export const depuis =
  (instant: Instant, condition: Selecteur = {}, champ = "creeLe"): Garde =>
  (connu) =>
    connu[instant] ? { ...condition, [champ]: { $gte: connu[instant] } } : undefined;

export const parmi = (valeurs: readonly string[]) => ({ $in: valeurs });
export const present = { $exists: true };

export const TOUJOURS: Garde = {};
/** Nothing beyond the days of history. */
export const RECENTS: readonly Garde[] = [];
