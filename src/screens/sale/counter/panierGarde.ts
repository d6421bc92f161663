import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { lireJson } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";
import { clientVente, commandeEnCours, type EtatVente, etatVente, recalculerPrixPanier } from "./etatVente";
import { copierPanier, type PanierGarde, retrouverPanier } from "./panierPerdu";

/** Each seller has one, of this window alone: another one would sell the same articles a second time. */
const cle = (): string => `mavek_panier_${utilisateurCourant()?._id}`;

function garder({ panier, commandeId, clientId, enRoute }: EtatVente): void {
  const garde: PanierGarde = { panier, commandeId, clientId, enRoute };
  try {
    if (panier.length || enRoute) sessionStorage.setItem(cle(), JSON.stringify(garde));
    else sessionStorage.removeItem(cle());
  } catch {
    // The cart then lasts as long as the screen.
  }
  copierPanier(panier.length || enRoute ? garde : undefined);
}

function lire(): Partial<PanierGarde> {
  try {
    return (lireJson(sessionStorage.getItem(cle())) ?? {}) as Partial<PanierGarde>;
  } catch {
    return {};
  }
}

/** Keeps what was not saved yet of the sale, for whoever looks at another screen or has to reload; gives what stops it. */
export const suivrePanier = (): (() => void) =>
  etatVente.subscribe((vente, avant) => {
    if (vente.panier !== avant.panier || vente.clientId !== avant.clientId || vente.enRoute !== avant.enRoute)
      garder(vente);
  });

/** Takes up the cart that its seller left, at the prices of now. */
export const reprendrePanierGarde = (): void => reprendre(lire());

/** The same for one that a power cut took from them. It comes a moment later, while nothing else is on the screen. */
export const reprendrePanierPerdu = (ouvert: () => boolean): Promise<void> =>
  retrouverPanier(
    () => {
      const { commandeId, panier, enRoute } = etatVente.getState();
      return ouvert() && !commandeId && !panier.length && !enRoute;
    },
    (perdu) => {
      reprendre(perdu);
      notifier(traduire("Panier retrouvé"), {
        detail: traduire("Ces articles n’étaient pas encore encaissés quand l’application s’est arrêtée."),
      });
    },
  );

function reprendre({ panier = [], enRoute, clientId, ...garde }: Partial<PanierGarde>): void {
  const arrive = !!enRoute && indexerParId(donneesLocales.getState().lignes).has(enRoute.premiereId);
  const lignes = enRoute && !arrive ? [...enRoute.articles, ...panier] : panier;
  if (!lignes.length && !arrive) return;
  etatVente.setState({
    commandeId: commandeEnCours(undefined, { commandeId: arrive ? enRoute.commandeId : garde.commandeId }),
    clientId,
    panier: recalculerPrixPanier(lignes, clientVente(undefined, clientId)?.tarif),
  });
}
