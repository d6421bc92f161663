import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { lireJson } from "@/core/device/stockage";
import {
  clientVente,
  commandeEnCours,
  type EnvoiPanier,
  type EtatVente,
  etatVente,
  recalculerPrixPanier,
  vendeur,
} from "./etatVente";

interface PanierGarde extends Pick<EtatVente, "commandeId" | "clientId" | "panier"> {
  /** Lines on their way to the database, before those of the cart: they may have arrived. */
  envoi?: EnvoiPanier;
}

/** Each seller has one, of this window alone: another one would sell the same articles a second time. */
const cle = (): string => `mavek_panier_${vendeur()?._id}`;

function garder({ panier, commandeId, clientId, envoi }: EtatVente): void {
  const garde: PanierGarde = { panier, commandeId, clientId, envoi };
  try {
    if (panier.length || envoi) sessionStorage.setItem(cle(), JSON.stringify(garde));
    else sessionStorage.removeItem(cle());
  } catch {
    // The cart then lasts as long as the screen.
  }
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
    if (vente.panier !== avant.panier || vente.clientId !== avant.clientId || vente.envoi !== avant.envoi)
      garder(vente);
  });

/** Takes up the cart that its seller left, at the prices of now. */
export function reprendrePanierGarde(): void {
  const { panier = [], envoi, clientId, ...garde } = lire();
  const arrive = !!envoi && indexerParId(donneesLocales.getState().lignes).has(envoi.premiereId);
  const lignes = envoi && !arrive ? [...envoi.lignes, ...panier] : panier;
  if (!lignes.length && !arrive) return;
  etatVente.setState({
    commandeId: commandeEnCours(undefined, { commandeId: arrive ? envoi.commandeId : garde.commandeId }),
    clientId,
    panier: recalculerPrixPanier(lignes, clientVente(undefined, clientId)?.tarif),
  });
}
