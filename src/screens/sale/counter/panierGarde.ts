import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { garderPanier, type PanierGarde, paniersGardes } from "@/dialogs/articles/paniersGardes";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { actualiserPrixPanier, clientEnCours, commandeEnCours, type EtatVente, etatVente } from "./etatVente";

/** Each seller has one in each window: another one would sell the same articles a second time. */
interface VenteGardee extends PanierGarde, Pick<EtatVente, "clientId" | "enRoute"> {
  fenetre: string;
}

const verrou = (cle: string): string => `mavek_fenetre|${cle}`;

let fenetre: string | undefined;

/** The same through a reload. Its lock tells the other windows that it lives. */
function cetteFenetre(): string {
  if (fenetre) return fenetre;
  try {
    fenetre = sessionStorage.getItem("mavek_fenetre") ?? nouvelId();
    sessionStorage.setItem("mavek_fenetre", fenetre);
  } catch {
    fenetre = nouvelId();
  }
  void navigator.locks?.request(verrou(fenetre), () => new Promise(() => {}));
  return fenetre;
}

const duVendeur = (garde: VenteGardee): boolean =>
  garde.tableId === TABLE_COMPTOIR && garde.parId === utilisateurCourant()?._id;
const deFenetre = (cle: string) => (garde: VenteGardee) => duVendeur(garde) && garde.fenetre === cle;

function garder({ panier: articles, commandeId, clientId, enRoute }: EtatVente): void {
  const cle = cetteFenetre();
  const place = { parId: utilisateurCourant()?._id, tableId: TABLE_COMPTOIR, fenetre: cle };
  const garde = { ...place, articles, commandeId, clientId, enRoute };
  // Once they are sold, `venduDepuis` tells it.
  void garderPanier(articles.length || enRoute ? garde : undefined, deFenetre(cle), false);
}

/** Keeps what was not saved yet of the sale, for whoever looks at another screen or has to reload; gives what stops it. */
export const suivrePanier = (): (() => void) =>
  etatVente.subscribe((vente, avant) => {
    if (vente.panier !== avant.panier || vente.clientId !== avant.clientId || vente.enRoute !== avant.enRoute)
      garder(vente);
  });

/** Takes up the cart that its seller left, at the prices of now. */
export function reprendrePanierGarde(): void {
  const [garde] = paniersGardes(deFenetre(cetteFenetre()));
  if (garde) reprendre(garde);
}

/** What the seller did since went through: the storage may have gone before it forgot the cart. */
const venduDepuis = (le: number): boolean => {
  const instant = new Date(le).toISOString();
  const { _id } = utilisateurCourant();
  return donneesLocales.getState().lignes.some(({ parId, creeLe }) => creeLe >= instant && parId === _id);
};

/**
 * The same for the last one of a window that is gone, as after a power cut: once, and only when the seller, whose screen
 * tells that it is still `ouvert`, has begun nothing else by then.
 */
export async function reprendrePanierPerdu(ouvert: () => boolean): Promise<void> {
  await navigator.locks?.request("mavek_paniers_perdus", async () => {
    const { held = [], pending = [] } = await navigator.locks.query();
    const vivantes = new Set([...held, ...pending].map(({ name }) => name));
    const { commandeId, panier, enRoute } = etatVente.getState();
    if (!ouvert() || commandeId || panier.length || enRoute) return;
    const perdu = (garde: VenteGardee) => duVendeur(garde) && !vivantes.has(verrou(garde.fenetre));
    const dernier = paniersGardes(perdu).at(-1);
    void garderPanier(undefined, perdu);
    if (!dernier || venduDepuis(dernier.le)) return;
    reprendre(dernier);
    notifier(traduire("Panier retrouvé"), {
      detail: traduire("Ces articles n’étaient pas encore encaissés quand l’application s’est arrêtée."),
    });
  });
}

function reprendre({ articles, enRoute, clientId, ...garde }: VenteGardee): void {
  const arrive = !!enRoute && indexerParId(donneesLocales.getState().lignes).has(enRoute.premiereId);
  const lignes = enRoute && !arrive ? [...enRoute.articles, ...articles] : articles;
  if (!lignes.length && !arrive) return;
  etatVente.setState({
    commandeId: commandeEnCours(undefined, { commandeId: arrive ? enRoute.commandeId : garde.commandeId }),
    clientId,
    panier: actualiserPrixPanier(lignes, clientEnCours(undefined, clientId)?.tarif),
  });
}
