import { donneesLocales } from "@/core/data/donneesLocales";
import { indexer } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { medicamentsListes, medicamentsNonInscrits } from "@/domain/catalogue/medicaments";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { enregistrerPanier } from "./enregistrerPanier";
import {
  etatVente,
  fermerDialogue,
  occuper,
  ouvrirDialogue,
  quitterCommande,
  type VenteEncaissee,
} from "./etatVente";

export const ouvrirEncaissement = (commandeId: string) => ouvrirDialogue({ nom: "encaissement", commandeId });

/** Saves the cart and takes its payment, once the prescription of its regulated drugs is in the register. */
export async function encaisserVente(): Promise<void> {
  const { panier, clientId } = etatVente.getState();
  if (!clientId && panier.some(({ forfait }) => forfait)) {
    demanderClientForfait("erreur");
    return;
  }
  await occuper(async () => {
    let commandeId = await enregistrerPanier();
    // An article scanned during the save is of the same customer: it is paid with the others.
    while (etatVente.getState().panier.length) commandeId = await enregistrerPanier();
    if (!commandeId) return;
    const donnees = donneesLocales.getState();
    const listes = medicamentsListes(lignesActives(donnees, commandeId), donnees.produits);
    const inscrites = indexer(donnees.ordonnances, "commandeId").get(commandeId) ?? [];
    const lignes = medicamentsNonInscrits(listes, inscrites);
    if (lignes.length) ouvrirDialogue({ nom: "ordonnance", commandeId, lignes });
    else ouvrirEncaissement(commandeId);
  });
}

/** A package of sessions is sold in somebody's name. */
export function demanderClientForfait(ton: "erreur" | "info"): void {
  notifier(traduire("Choisissez le client du forfait"), {
    ton,
    detail: traduire("Le forfait est à son nom : ses séances lui serviront aux prochaines visites."),
  });
  ouvrirDialogue({ nom: "client" });
}

/** The payment dialog has settled the sale: the next one can begin. */
export function venteSoldee(commandeId: string, vente?: VenteEncaissee): void {
  fermerDialogue();
  quitterCommande(commandeId);
  etatVente.setState(({ panier }) => ({ venteFaite: panier.length ? undefined : vente }));
}
