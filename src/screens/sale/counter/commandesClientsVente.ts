/*
 * Turns the cart into a client's order, or into goods set aside when there is an `echeance`, and
 * shows the notices that follow, with their receipts and WhatsApp links. The steps depend on each
 * other: the cart is saved to get an order id, the client is noted on it, the record is written,
 * and the store is reloaded before the sale is cleared. The notices read the store, so they come
 * after that reload.
 */
import type { CommandeClient, Paiement } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { estConflit } from "@/core/data/ecrireDocument";
import { notifier, signalerEchec } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { debutJourneeCourante } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { lienWhatsApp, lienWhatsAppLibre } from "@/core/settings/telephones";
import { comptesClients } from "@/domain/customers/comptesClients";
import { blocClientSaisi } from "@/domain/customers/ficheClient";
import { commandeClientDe, numeroCommandeClient, numeroMiseDeCote } from "@/domain/orders/commandesClients";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { creerCommandeClient, suivreEmporter } from "@/writers/orders/commandes";
import type { SaisieCommandeClient } from "../dialogs/FenetreCommandeClient";
import { imprimerRecuMiseDeCote, texteRecuMiseDeCote } from "../dialogs/recuMiseDeCote";
import { enregistrerPanier, noterClient } from "./enregistrerPanier";
import { etatVente, fermerFenetre, nouvelleVente, ouvrirFenetre } from "./etatVente";

/** Sets the cart aside for a customer; a failure is for the dialog to show. */
export async function enregistrerCommandeClient({ acompte, ...saisie }: SaisieCommandeClient): Promise<void> {
  const commandeId = await enregistrerPanier();
  // Without a saved order there is nothing to attach the record to, so the dialog stays open.
  if (!commandeId) return;
  const { nom, telephone = "" } = saisie.client;
  // Read while the sale still has its client, since a new sale starts further down.
  const { clientId } = etatVente.getState();
  const comptes = comptesClients(donneesLocales.getState());
  await noterClient(commandeId, blocClientSaisi(comptes, { nom, telephone }, { nom, clientId }));
  const { commandesClients } = donneesLocales.getState();
  // Goods set aside have their own numbering. That of the other orders also takes the start of the
  // current day into account.
  const numero = saisie.echeance
    ? numeroMiseDeCote(commandesClients)
    : numeroCommandeClient(commandesClients, debutJourneeCourante().toISOString());
  // Any failure other than a conflict leaves here, before the window closes and the sale is
  // cleared, so the dialog can be sent again.
  await creerCommandeClient({ ...saisie, commandeId, numero, parId: utilisateurCourant()._id }).catch(
    (echec) => {
      // One per order: an earlier try has already written it.
      if (!estConflit(echec)) throw echec;
    },
  );
  await relireDonnees();
  fermerFenetre();
  nouvelleVente();
  // Read back rather than built from the input: after a conflict, the stored record is the one
  // from the earlier try, with its own number.
  const fiche = commandeClientDe(donneesLocales.getState(), commandeId);
  if (!fiche) return;
  if (saisie.echeance) annoncerMiseDeCote(fiche, acompte);
  else annoncerCommande(fiche);
}

const imprimerRecu = (fiche: CommandeClient, paiements: Paiement[] = []) => ({
  libelle: traduire("Imprimer le reçu"),
  // The data and the cashier's name are read at the click, so the receipt shows the state at that
  // moment.
  onClick: () =>
    imprimerRecuMiseDeCote(donneesLocales.getState(), fiche, utilisateurCourant().nom, paiements),
});

function annoncerMiseDeCote(fiche: CommandeClient, acompte?: number): void {
  const { commandeId, numero, client } = fiche;
  // A deposit opens the payment window with its amount. With none, or 0, the notice offers the
  // receipt at once.
  if (acompte) ouvrirFenetre({ genre: "versement", commandeId, montant: acompte });
  else
    notifier(traduire("Mise de côté {numero} enregistrée", { numero }), {
      detail: client.nom,
      action: imprimerRecu(fiche),
    });
}

function annoncerCommande({ numero, client, commandeId }: CommandeClient): void {
  // The message quotes what remains to be paid, so payments already made are deducted.
  const { reste } = totauxCommande(donneesLocales.getState(), commandeId);
  const message = traduire(
    "Bonjour {nom}, nous avons bien reçu votre commande {numero} ({montant}). Nous vous prévenons dès qu’elle est prête.",
    { nom: client.nom, numero, montant: formaterMontant(reste) },
  );
  // When no link comes back for the client's number, the notice is shown without its WhatsApp
  // entry.
  const href = lienWhatsApp(client.telephone, message);
  notifier(traduire("Commande {numero} enregistrée", { numero }), {
    detail: traduire("{client} · à retrouver dans « Commandes »", { client: client.nom }),
    action: {
      libelle: traduire("Voir les commandes"),
      onClick: () => ouvrirFenetre({ genre: "commandesClients" }),
    },
    ...(href && { lien: { libelle: traduire("Confirmer sur WhatsApp"), href } }),
  });
}

/** A pickup order that was paid waits in the list until its client has it: most take it at once. */
export function proposerRemiseClient({ _id, numero, client }: CommandeClient): void {
  // Taken when the notice appears: the hand-over is recorded under that user, whoever clicks
  // later.
  const { _id: parId } = utilisateurCourant();
  notifier(traduire("Commande {numero} · {nom}", { numero, nom: client.nom }), {
    detail: traduire("Payée"),
    action: {
      libelle: traduire("Remise au client"),
      // The store is reloaded only once the status is written. A failed write is reported instead.
      onClick: () => void suivreEmporter(_id, "remis", parId).then(relireDonnees, signalerEchec),
    },
  });
}

/** An instalment that leaves something to pay. */
export function versementPartiel(
  commandeId: string,
  { montant, reste, paiement }: { montant: number; reste: number; paiement: Paiement },
): void {
  fermerFenetre();
  const fiche = commandeClientDe(donneesLocales.getState(), commandeId);
  // The payment window is already closed at this point. An order without a client record just gets
  // no notice.
  if (!fiche) return;
  // The payment just made is passed along explicitly, so the text and the printed receipt both
  // concern this instalment.
  const recu = texteRecuMiseDeCote(donneesLocales.getState(), fiche, utilisateurCourant().nom, [paiement]);
  notifier(traduire("Versement enregistré"), {
    detail: traduire("{numero} · {montant} · reste {reste}", {
      numero: fiche.numero,
      montant: formaterMontant(montant),
      reste: formaterMontant(reste),
    }),
    action: imprimerRecu(fiche, [paiement]),
    lien: {
      libelle: traduire("Envoyer sur WhatsApp"),
      href: lienWhatsAppLibre(fiche.client.telephone, recu),
    },
  });
}
