import type { Ligne } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexer } from "@/core/data/listes";
import { notifier, oublierReussites } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { annoncerVersement, texteTropPercu } from "@/dialogs/payments/avisEncaissement";
import type { VenteSoldee } from "@/dialogs/payments/enregistrerEncaissement";
import { dossierEnCours } from "@/domain/bookings/commandesAutresModules";
import { medicamentsListes, medicamentsNonInscrits } from "@/domain/catalogue/medicaments";
import type { LignesEnRoute } from "@/domain/orders/calculEncaissement";
import { commandeClientDe } from "@/domain/orders/commandesClients";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { apresAffichage } from "@/ui/blocks/apresAffichage";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { proposerRemiseClient } from "./commandesClientsVente";
import { enregistrerPanier, lignesDuPanier } from "./enregistrerPanier";
import {
  chiffresEnCours,
  etatVente,
  fermerFenetre,
  occuper,
  ouvrirFenetre,
  quitterCommande,
} from "./etatVente";
import { focaliserRecherche } from "./focaliserRecherche";

/** An article scanned during the save is of the same customer: it is paid with the others. */
async function enregistrerTout(): Promise<string | undefined> {
  let commandeId = await enregistrerPanier();
  while (etatVente.getState().panier.length) commandeId = await enregistrerPanier();
  return commandeId;
}

/** Takes what the sale owes; one that owes nothing ends at once. */
export async function encaisserVente(): Promise<void> {
  const { panier, clientId, occupe } = etatVente.getState();
  if (occupe) return;
  if (!clientId && panier.some(({ forfait }) => forfait)) {
    demanderClientForfait("erreur");
    return;
  }
  const { totaux } = chiffresEnCours();
  if (panier.length && totaux.reste > 0) {
    const { commandeId, lignes } = lignesDuPanier();
    if (!sansOrdonnance(commandeId, lignes).length) {
      await payerPendantEnregistrement(commandeId, { lignes, totaux });
      return;
    }
  }
  await occuper(async () => {
    const enregistree = await enregistrerTout();
    if (enregistree) await regler(enregistree);
  });
}

/** The payment opens on the figures of the cart, which is saved behind it: the customer never waits for the disk. */
async function payerPendantEnregistrement(commandeId: string, enRoute: LignesEnRoute): Promise<void> {
  const enregistree = apresAffichage().then(async () => {
    if (!(await occuper(enregistrerTout))) throw new Error(traduire("Échec de l'enregistrement"));
  });
  const fenetre = { genre: "encaissement", commandeId, enRoute: { ...enRoute, enregistree } } as const;
  ouvrirFenetre(fenetre);
  await enregistree.catch(() => {
    if (etatVente.getState().fenetre === fenetre) fermerFenetre();
  });
}

/** Goes on once the prescription is in the register. */
export const reprendreReglement = (commandeId: string): Promise<boolean> =>
  occuper(async () => {
    await relireDonnees();
    await regler(commandeId);
  });

/** Regulated drugs of the sale that no prescription covers yet. `nouvelles`: lines that aren't saved. */
function sansOrdonnance(commandeId: string, nouvelles: readonly Ligne[] = []) {
  const donnees = donneesLocales.getState();
  const lignes = [...lignesActives(donnees, commandeId), ...nouvelles];
  const inscrites = indexer(donnees.ordonnances, "commandeId").get(commandeId) ?? [];
  return medicamentsNonInscrits(medicamentsListes(lignes, donnees.produits), inscrites);
}

/** No regulated drug leaves the shop without its prescription, even when nothing is left to pay. True when one misses. */
export function demanderOrdonnance(commandeId: string): boolean {
  const lignes = sansOrdonnance(commandeId);
  if (lignes.length) ouvrirFenetre({ genre: "ordonnance", commandeId, lignes });
  return lignes.length > 0;
}

async function regler(commandeId: string): Promise<void> {
  if (demanderOrdonnance(commandeId)) return;
  if (totauxCommande(donneesLocales.getState(), commandeId).reste > 0)
    ouvrirFenetre({ genre: "encaissement", commandeId });
  else await terminerVente(commandeId);
}

/** Closes a sale that earlier payments, discounts or packages have covered, or that was given away. */
async function terminerVente(commandeId: string): Promise<void> {
  const reserve = dossierEnCours(donneesLocales.getState(), commandeId);
  if (reserve) {
    quitterCommande(commandeId);
    notifier(traduire("Note enregistrée"), { detail: reserve });
    return;
  }
  const ticket = await cloturerAvecTicket(donneesLocales.getState(), commandeId, utilisateurCourant()._id);
  quitterCommande(commandeId);
  const { enTrop: aRendre } = totauxCommande(donneesLocales.getState(), commandeId);
  const numero = ticket
    ? traduire("Ticket {numero}", { numero: ticket.numero })
    : traduire("Aucun montant à payer");
  notifier(
    traduire("Vente terminée"),
    aRendre > 0 ? { ton: "erreur", detail: texteTropPercu(aRendre) } : { detail: numero },
  );
  focaliserRecherche();
}

/** A package of sessions is sold in somebody's name. */
export function demanderClientForfait(ton: "erreur" | "info"): void {
  notifier(traduire("Choisissez le client du forfait"), {
    ton,
    detail: traduire("Le forfait est à son nom : ses séances lui serviront aux prochaines visites."),
  });
  ouvrirFenetre({ genre: "client" });
}

/** An advance on the order of a booking, which ends elsewhere. */
export function avanceRecue(
  commandeId: string,
  titre: string,
  avance: { montant: number; reste: number },
): void {
  fermerFenetre();
  quitterCommande(commandeId);
  annoncerVersement(titre, avance);
}

/** The payment dialog has settled the sale: the change to give back shows, and the next sale can begin. */
export function venteSoldee(commandeId: string, vente?: VenteSoldee): void {
  oublierReussites();
  fermerFenetre();
  quitterCommande(commandeId);
  etatVente.setState(({ panier }) => ({ venteFaite: panier.length ? undefined : vente }));
  const fiche = commandeClientDe(donneesLocales.getState(), commandeId);
  if (fiche?.mode === "retrait" && !fiche.echeance) proposerRemiseClient(fiche);
}
