import type { ArticleCommande } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { garderCle, lireCle } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";
import { estCloturee, tableDeCommande } from "@/domain/orders/commandes";
import { routeTable } from "@/domain/orders/routesSalle";
import { libelleArticles, quantiteArticles } from "@/domain/service/envoisCaisse";
import { type EnvoiRepris, etatCommande } from "./etatCommande";

/** An order that its waiter had no time to send. */
export interface PanierGarde {
  tableId: string;
  /** Label of the table and the bill. */
  table: string;
  /** The bill that the order was for; none for one that it opens. */
  commandeId?: string;
  /** Name, possibly empty, of a further bill that it opens. */
  nouvelle?: string;
  parId: string;
  articles: readonly ArticleCommande[];
  repris?: EnvoiRepris;
}

const CLE = "mavek_commandes_non_envoyees";
/** Nobody waits longer for what they ordered. */
const DUREE_MS = 12 * 3_600_000;

type Stocke = PanierGarde & { le: number };

function lire(): Stocke[] {
  try {
    const lus: unknown = JSON.parse(lireCle(CLE) ?? "[]");
    const depuis = maintenantServeur() - DUREE_MS;
    return Array.isArray(lus) ? lus.filter(({ le, articles }) => le > depuis && articles?.length) : [];
  } catch {
    return [];
  }
}

type Place = Pick<PanierGarde, "tableId" | "commandeId" | "parId">;

/** Where the bill of an order stands now: another device may have moved it. */
function tableActuelle({ tableId, commandeId = "" }: Place): string {
  const donnees = donneesLocales.getState();
  return (!estCloturee(donnees, commandeId) && tableDeCommande(donnees, commandeId)) || tableId;
}

const estDe = (place: Place) => {
  const tableId = tableActuelle(place);
  return (garde: Place): boolean => garde.parId === place.parId && tableActuelle(garde) === tableId;
};

/** Keeps an order on this device, in place of the one kept before for the same table. */
export function garderPanier(garde: PanierGarde): void {
  const autres = lire().filter((autre) => !estDe(garde)(autre));
  const gardes = garde.articles.length ? [...autres, { ...garde, le: maintenantServeur() }] : autres;
  void garderCle(CLE, gardes.length ? JSON.stringify(gardes) : null);
}

export const panierGarde = (place: Place): PanierGarde | undefined => lire().find(estDe(place));

export const oublierPanier = (place: Place): void => garderPanier({ ...place, table: "", articles: [] });

/** Parameters of the address that shows the bill of an order. */
export function parametresAddition({
  commandeId,
  nouvelle,
}: Pick<PanierGarde, "commandeId" | "nouvelle">): Record<string, string> {
  if (nouvelle !== undefined) return { addition: "nouvelle", ...(nouvelle && { nom: nouvelle }) };
  return commandeId ? { addition: commandeId } : {};
}

type Naviguer = (route: string, options?: { replace: boolean }) => unknown;

const proposer = ({ table, articles }: PanierGarde, onClick: () => void): void =>
  notifier(traduire("Commande non envoyée · {table}", { table }), {
    ton: "info",
    detail: libelleArticles(quantiteArticles(articles)),
    action: { libelle: traduire("Reprendre"), onClick },
  });

/** Offers to take up again an order that was left unsent. */
export function proposerReprise(garde: PanierGarde, naviguer: Naviguer): void {
  proposer(garde, () => {
    const tableId = tableActuelle(garde);
    const route = routeTable(tableId, parametresAddition(garde));
    const ouverte = etatCommande.getState().tableId === tableId;
    if (ouverte) {
      const { articles, commandeId: pour, repris } = garde;
      etatCommande.setState(({ panier, ...etat }) => ({
        panier: [...articles, ...panier],
        pour,
        repris: repris ?? etat.repris,
      }));
    } else garderPanier(garde);
    naviguer(route, { replace: ouverte });
  });
}

/** To whoever comes back: their orders that the idle lock, or the phone, closed before they were sent. */
export function rappelerPaniers(parId: string, naviguer: Naviguer): void {
  for (const garde of lire())
    if (garde.parId === parId)
      proposer(garde, () => {
        // The sheet took its list back when it opened.
        const tableId = tableActuelle(garde);
        if (etatCommande.getState().tableId !== tableId)
          naviguer(routeTable(tableId, parametresAddition(garde)));
      });
}
