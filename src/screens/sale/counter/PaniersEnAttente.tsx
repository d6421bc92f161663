/*
 * Sets the current sale aside and takes up one that was left open. Parking and resuming both go
 * through laisserVente, which must succeed before anything else changes. The window lists the
 * waiting orders from the store, and its button puts the chosen order and its customer into
 * etatVente. garderPanier does the parking without the seller asking for it.
 */
import { Clock } from "lucide-react";
import { useMemo } from "react";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { nomUtilisateur } from "@/core/access/roles";
import type { Commande } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMoment } from "@/core/settings/dates";
import { clientVente } from "@/domain/bookings/clientVente";
import { dossierEnCours, libelleDossier } from "@/domain/bookings/commandesAutresModules";
import { comptesClients } from "@/domain/customers/comptesClients";
import { estCloturee } from "@/domain/orders/commandes";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { attendTicket, paniersEnAttente } from "./attente";
import { laisserVente, noterClient } from "./enregistrerPanier";
import { etatVente, fermerFenetre, niveauVendeur, occuper } from "./etatVente";
import { montrerPanier } from "./focaliserRecherche";

/** Hook: the carts that can be taken up again. */
export function usePaniersEnAttente(): readonly Commande[] {
  // Only these two fields are followed, so other changes in the sale do not run the search for
  // waiting carts again. The selector builds a new object each time, which is why useShallow
  // compares the fields.
  const { commandeId, derniereSoldee } = useStore(
    etatVente,
    useShallow(({ commandeId, derniereSoldee }) => ({ commandeId, derniereSoldee })),
  );
  const donnees = useListes();
  return useMemo(
    () => paniersEnAttente(donnees, commandeId, derniereSoldee),
    [donnees, commandeId, derniereSoldee],
  );
}

/** Leaves the sale open for later, on this device or any other, with its client; the note of a booking goes back to it. */
export const mettreEnAttente = (): Promise<unknown> => occuper(parquer);

/**
 * Kept apart from occuper so that garderPanier can await it directly: an error from laisserVente
 * then reaches its caller, and the sign-out can be held back.
 */
async function parquer(): Promise<void> {
  const { commandeId } = etatVente.getState();
  // Read before the sale is left, since afterwards the state may no longer point to this order. A
  // cart that was never saved has no order and so no note, and gets the ordinary message.
  const note = commandeId && dossierEnCours(donneesLocales.getState(), commandeId);
  // Both messages wait for this call, so a sale that could not be left is not announced as kept.
  await laisserVente();
  if (note) notifier(traduire("Note enregistrée"), { detail: note });
  else
    notifier(traduire("Panier mis en attente"), {
      detail: niveauVendeur("commande.encaisser")
        ? traduire("Reprenez-le avec « En attente ».")
        : traduire("La caisse le reprend avec « En attente »."),
    });
}

/** Before the idle lock signs the seller out: what was scanned must not be lost. A failure keeps them signed in. */
export async function garderPanier(): Promise<void> {
  // Articles not saved yet need the full parking. Without any, there is only the choice of
  // customer to record, and no message about a parked cart is shown.
  if (etatVente.getState().panier.length) await parquer();
  else await noterClient();
}

export const reprendrePanier = (commandeId: string): Promise<unknown> =>
  occuper(async () => {
    // The sale in hand is left first. If that fails, the lines below do not run and it stays on
    // screen instead of being replaced.
    await laisserVente();
    const clientId = clientVente(donneesLocales.getState(), commandeId);
    // All three fields change in one update, so no render can pair the new order with the former
    // customer. venteFaite is cleared because the result of the previous sale does not belong to
    // the order taken up.
    etatVente.setState({ commandeId, clientId, venteFaite: undefined });
    fermerFenetre();
    montrerPanier();
  });

export function FenetrePaniersEnAttente() {
  const donnees = useListes();
  // Disables all the resume buttons while an operation runs, so that a second tap cannot start
  // another change of sale in the middle of the first.
  const occupe = useStore(etatVente, (vente) => vente.occupe);
  // usePaniersEnAttente is called inside this JSX. That respects the order of hooks only because
  // each render reaches this return; an early return placed above would break it.
  return (
    <Fenetre titre={traduire("Paniers en attente")} icone={Clock} taille="xl" onFermer={fermerFenetre}>
      <ul className="flex flex-col gap-2.5">
        {usePaniersEnAttente().map(({ _id, creeLe, serveurId }, rang) => {
          // The booking's label takes precedence over the customer's name: with both, only the
          // label is shown, and with neither the line is left out.
          const note = libelleDossier(donnees, _id);
          const client = comptesClients(donnees).get(clientVente(donnees, _id) ?? "")?.client.nom;
          // Lines attached to a parent are left out, so the summary names the main articles only.
          // The amount shown is still that of the whole order.
          const articles = lignesActives(donnees, _id).filter(({ parentId }) => !parentId);
          return (
            <li key={_id} className="flex items-center gap-4 rounded-xl border border-trait p-3.5">
              <div className="min-w-0 flex-1">
                {(note || client) && <p className="text-petit font-medium text-laiton">{note ?? client}</p>}
                {estCloturee(donnees, _id) && (
                  <p className="text-petit font-medium text-alerte">
                    {traduire("Déjà réglée, puis complétée sur un autre appareil")}
                  </p>
                )}
                {attendTicket(donnees, _id) && (
                  <p className="text-petit font-medium text-alerte">
                    {traduire("Déjà payée : terminez la vente pour émettre son ticket.")}
                  </p>
                )}
                <p className="text-lg leading-6 font-semibold">
                  <Montant valeur={totauxCommande(donnees, _id).reste} />
                </p>
                <p className="line-clamp-2 text-petit leading-5 text-encre-3">
                  {[
                    formaterMoment(creeLe),
                    nomUtilisateur(donnees, serveurId),
                    articles.map(({ nom }) => nom).join(", "),
                  ].join(" · ")}
                </p>
              </div>
              <Bouton autoFocus={rang === 0} disabled={occupe} onClick={() => reprendrePanier(_id)}>
                {traduire("Reprendre")}
              </Bouton>
            </li>
          );
        })}
      </ul>
    </Fenetre>
  );
}
