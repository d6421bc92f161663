import { lireJson } from "@/core/device/stockage";
import {
  clientVente,
  commandeEnCours,
  type EtatVente,
  etatVente,
  recalculerPrixPanier,
  vendeur,
} from "./etatVente";

type PanierGarde = Pick<EtatVente, "commandeId" | "clientId" | "panier">;

/** Each seller has one, of this window alone: another one would sell the same articles a second time. */
const cle = (): string => `mavek_panier_${vendeur()?._id}`;

function garder({ panier, commandeId, clientId }: EtatVente): void {
  const garde: PanierGarde = { panier, commandeId, clientId };
  try {
    if (panier.length) sessionStorage.setItem(cle(), JSON.stringify(garde));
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
    const change = vente.panier !== avant.panier || vente.clientId !== avant.clientId;
    // Until they are stored, lines on their way may still be needed.
    if (!vente.envoi && (change || avant.envoi)) garder(vente);
  });

/** Takes up the cart that its seller left, at the prices of now. */
export function reprendrePanierGarde(): void {
  const { panier, commandeId, clientId } = lire();
  if (!panier?.length) return;
  etatVente.setState({
    commandeId: commandeEnCours(undefined, { commandeId }),
    clientId,
    panier: recalculerPrixPanier(panier, clientVente(undefined, clientId)?.tarif),
  });
}
