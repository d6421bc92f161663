import type { ArticleCommande } from "@/core/data/documents/ventes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";
import { routeTable } from "@/domain/orders/feuilleCommande";
import { libelleArticles, quantiteArticles } from "@/domain/service/envoisCaisse";
import { type AdditionAffichee, type EnvoiRepris, etatCommande } from "./etatCommande";

/** An order that its waiter had no time to send. */
export interface BrouillonGarde {
  tableId: string;
  /** Label of the table and the bill. */
  table: string;
  /** Query of the address: the bill that the order was for. */
  recherche: string;
  parId: string;
  articles: readonly ArticleCommande[];
  repris?: EnvoiRepris;
}

const CLE = "mavek_commandes_non_envoyees";
/** Nobody waits longer for what they ordered. */
const DUREE_MS = 12 * 3_600_000;

type Stocke = BrouillonGarde & { le: number };

function lire(): Stocke[] {
  try {
    const lus: unknown = JSON.parse(lireCle(CLE) ?? "[]");
    const depuis = maintenantServeur() - DUREE_MS;
    return Array.isArray(lus) ? lus.filter(({ le, articles }) => le > depuis && articles?.length) : [];
  } catch {
    return [];
  }
}

type Place = Pick<BrouillonGarde, "tableId" | "parId">;

const estDe =
  ({ tableId, parId }: Place) =>
  (garde: Place): boolean =>
    garde.tableId === tableId && garde.parId === parId;

/** Keeps an order on this device, in place of the one kept before for the same table. */
export function garderBrouillon(garde: BrouillonGarde): void {
  const autres = lire().filter((autre) => !estDe(garde)(autre));
  const gardes = garde.articles.length ? [...autres, { ...garde, le: maintenantServeur() }] : autres;
  ecrireCle(CLE, gardes.length ? JSON.stringify(gardes) : null);
}

export const brouillonGarde = (place: Place): BrouillonGarde | undefined => lire().find(estDe(place));

export const oublierBrouillon = (place: Place): void =>
  garderBrouillon({ ...place, table: "", recherche: "", articles: [] });

export const rechercheAddition = ({
  commande,
  nouvelle,
}: Pick<AdditionAffichee, "commande" | "nouvelle">): string => {
  if (nouvelle !== undefined)
    return new URLSearchParams({ addition: "nouvelle", ...(nouvelle && { nom: nouvelle }) }).toString();
  return commande ? new URLSearchParams({ addition: commande._id }).toString() : "";
};

/** Offers to take up again an order that was left unsent. */
export function proposerReprise(garde: BrouillonGarde): void {
  const { tableId, table, recherche, articles } = garde;
  notifier(traduire("Commande non envoyée · {table}", { table }), {
    ton: "info",
    detail: libelleArticles(quantiteArticles(articles)),
    action: {
      libelle: traduire("Reprendre"),
      onClick: () => {
        if (etatCommande.getState().tableId === tableId) return;
        garderBrouillon(garde);
        location.hash = routeTable(tableId, Object.fromEntries(new URLSearchParams(recherche)));
      },
    },
  });
}

/** To whoever comes back: their orders that the idle lock, or the phone, closed before they were sent. */
export function rappelerBrouillons(parId: string): void {
  for (const garde of lire()) if (garde.parId === parId) proposerReprise(garde);
}
