import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { compterArticles } from "@/core/settings/nombres";
import { garderPanier, type PanierGarde, paniersGardes } from "@/dialogs/articles/paniersGardes";
import { estCloturee, TABLE_COMPTOIR, tableDeCommande } from "@/domain/orders/commandes";
import { routeTable } from "@/domain/orders/routesSalle";
import { quantiteArticles } from "@/domain/service/envoisCaisse";
import { type EnvoiRepris, etatCommande } from "./etatCommande";

/** An order that its waiter had no time to send, perhaps for a bill that it opens. */
export interface CommandeGardee extends PanierGarde {
  /** Label of the table and the bill. */
  table: string;
  /** Name, possibly empty, of a further bill that it opens. */
  nouvelle?: string;
  repris?: EnvoiRepris;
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

/** Keeps an order on this device, in place of the one kept before for the same table: it may be about to close. */
export const garderCommande = (garde: CommandeGardee): Promise<void> =>
  garderPanier(garde.articles.length ? garde : undefined, estDe(garde), true);

export const commandeGardee = (place: Place): CommandeGardee | undefined =>
  paniersGardes<CommandeGardee>(estDe(place))[0];

export const oublierCommande = (place: Place): void => void garderPanier(undefined, estDe(place));

/** Parameters of the address that shows the bill of an order. */
export function parametresAddition({
  commandeId,
  nouvelle,
}: Pick<CommandeGardee, "commandeId" | "nouvelle">): Record<string, string> {
  if (nouvelle !== undefined) return { addition: "nouvelle", ...(nouvelle && { nom: nouvelle }) };
  return commandeId ? { addition: commandeId } : {};
}

type Naviguer = (route: string, options?: { replace: boolean }) => unknown;

const proposer = ({ table, articles }: CommandeGardee, onClick: () => void): void =>
  notifier(traduire("Commande non envoyée · {table}", { table }), {
    ton: "info",
    detail: compterArticles(quantiteArticles(articles)),
    action: { libelle: traduire("Reprendre"), onClick },
  });

/** Offers to take up again an order that was left unsent. */
export function proposerReprise(garde: CommandeGardee, naviguer: Naviguer): void {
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
    } else void garderCommande(garde);
    naviguer(route, { replace: ouverte });
  });
}

/** To whoever comes back: their orders that the idle lock, or the phone, closed before they were sent. */
export function rappelerCommandes(parId: IdPersonne, naviguer: Naviguer): void {
  const siennes = paniersGardes<CommandeGardee>(
    (garde) => garde.parId === parId && garde.tableId !== TABLE_COMPTOIR,
  );
  for (const garde of siennes)
    proposer(garde, () => {
      // The sheet took its list back when it opened.
      const tableId = tableActuelle(garde);
      if (etatCommande.getState().tableId !== tableId)
        naviguer(routeTable(tableId, parametresAddition(garde)));
    });
}
