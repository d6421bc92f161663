import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { maintenantServeur } from "@/core/device/horloge";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { lireJson } from "@/core/device/stockage";
import { garderValeur, valeursGardees } from "@/core/device/valeurCommune";
import type { EtatVente } from "./etatVente";

export interface PanierGarde extends Pick<EtatVente, "commandeId" | "clientId" | "panier" | "enRoute"> {}

type Copie = PanierGarde & { le: number };

/** Nobody comes back later for what they had on the counter. */
const DUREE_MS = 12 * 3_600_000;

/** Of the seller, in each window: a power cut takes what a window keeps for itself. */
const prefixe = (): string => `panier|${utilisateurCourant()?._id}|`;
const verrou = (fenetre: string): string => `mavek_fenetre|${fenetre}`;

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

/** Keeps a copy on the device, or removes it once nothing waits. */
export function copierPanier(garde: PanierGarde | undefined): void {
  const copie: Copie | undefined = garde && { ...garde, le: maintenantServeur() };
  garderValeur(prefixe() + cetteFenetre(), copie && JSON.stringify(copie)).catch(() => {});
}

/** What the seller did since went through: the storage may have gone before it forgot the cart. */
const venduDepuis = (le: number): boolean => {
  const instant = new Date(le).toISOString();
  const { _id } = utilisateurCourant();
  return donneesLocales.getState().lignes.some(({ parId, creeLe }) => creeLe >= instant && parId === _id);
};

/**
 * Gives the seller's last cart of a window that is gone to `reprendre`, once, unless they have begun something else by
 * then.
 */
export async function retrouverPanier(
  libre: () => boolean,
  reprendre: (perdu: PanierGarde) => void,
): Promise<void> {
  const mienne = cetteFenetre();
  await navigator.locks?.request("mavek_paniers_perdus", async () => {
    const debut = prefixe();
    const copies = await valeursGardees(debut).catch(() => new Map<string, string>());
    const { held = [], pending = [] } = await navigator.locks.query();
    const vivantes = new Set([...held, ...pending].map(({ name }) => name));
    if (!libre()) return;
    const perdues = [...copies].filter(([cle]) => {
      const autre = cle.slice(debut.length);
      return autre !== mienne && !vivantes.has(verrou(autre));
    });
    for (const [cle] of perdues) garderValeur(cle, undefined).catch(() => {});
    const derniere = perdues
      .map(([, texte]) => lireJson(texte) as Copie)
      .sort((a, b) => a.le - b.le)
      .at(-1);
    if (derniere && derniere.le > maintenantServeur() - DUREE_MS && !venduDepuis(derniere.le))
      reprendre(derniere);
  });
}
