import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexer } from "@/core/data/listes";
import { notifier, oublierReussites } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { medicamentsListes, medicamentsNonInscrits } from "@/domain/catalogue/medicaments";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { cloturerAvecTicket } from "@/writers/sales/cloturerAvecTicket";
import { enregistrerPanier } from "./enregistrerPanier";
import {
  etatVente,
  fermerDialogue,
  occuper,
  ouvrirDialogue,
  quitterCommande,
  type VenteEncaissee,
  vendeur,
} from "./etatVente";
import { focaliserRecherche } from "./focaliserRecherche";

/** Saves the cart, then takes what the sale owes; one that owes nothing ends at once. */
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
    if (commandeId) await regler(commandeId);
  });
}

/** Goes on once the prescription is in the register. */
export const reprendreReglement = (commandeId: string): Promise<void> =>
  occuper(async () => {
    await relireDonnees();
    await regler(commandeId);
  });

/** No regulated drug leaves the shop without its prescription, even when nothing is left to pay. */
async function regler(commandeId: string): Promise<void> {
  const donnees = donneesLocales.getState();
  const listes = medicamentsListes(lignesActives(donnees, commandeId), donnees.produits);
  const inscrites = indexer(donnees.ordonnances, "commandeId").get(commandeId) ?? [];
  const lignes = medicamentsNonInscrits(listes, inscrites);
  if (lignes.length) ouvrirDialogue({ nom: "ordonnance", commandeId, lignes });
  else if (totauxCommande(donnees, commandeId).reste > 0) ouvrirDialogue({ nom: "encaissement", commandeId });
  else await terminerVente(commandeId);
}

/** Closes a sale that earlier payments, discounts or packages have covered, or that was given away. */
async function terminerVente(commandeId: string): Promise<void> {
  const ticket = await cloturerAvecTicket(donneesLocales.getState(), commandeId, vendeur()._id);
  quitterCommande(commandeId);
  notifier(traduire("Vente terminée"), {
    detail: ticket
      ? traduire("Ticket {numero}", { numero: ticket.numero })
      : traduire("Aucun montant à payer"),
  });
  focaliserRecherche();
}

/** A package of sessions is sold in somebody's name. */
export function demanderClientForfait(ton: "erreur" | "info"): void {
  notifier(traduire("Choisissez le client du forfait"), {
    ton,
    detail: traduire("Le forfait est à son nom : ses séances lui serviront aux prochaines visites."),
  });
  ouvrirDialogue({ nom: "client" });
}

/** The payment dialog has settled the sale: the change to give back shows, and the next sale can begin. */
export function venteSoldee(commandeId: string, vente?: VenteEncaissee): void {
  oublierReussites();
  fermerDialogue();
  quitterCommande(commandeId);
  etatVente.setState(({ panier }) => ({ venteFaite: panier.length ? undefined : vente }));
}
