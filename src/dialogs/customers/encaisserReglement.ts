/*
 * Takes the money that a client brings outside a sale through three steps: the amount is checked,
 * the settlement is written, and the result is announced. A refused amount comes back as a
 * message, while a refused write throws. The announcement works from the settlement that the write
 * returns. The balance keeps one sign throughout: above zero the client owes it, below zero it is
 * their credit.
 */
import type { Reglement } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import type { ArgentRecu } from "@/dialogs/payments/FenetrePaiement";
import { refusReservation } from "@/domain/bookings/reservationsTables";
import type { CompteClient } from "@/domain/customers/comptesClients";
import { enregistrerReglement } from "@/writers/customers/clients";
import { imprimerRecuReglement, soldeApresReglement } from "./imprimerRecuReglement";

/** Money that a client brings outside a sale: what it is for. */
export type NatureReglement = "ardoise" | "prepaiement" | "acompte";

export interface ArgentClient {
  compte: CompteClient;
  nature: NatureReglement;
  /** Reservation that the deposit is for. */
  reservationId?: string;
}

/**
 * Makes sense only for a balance above zero, which both of its callers test first. The payment
 * window shows the same sentence to block the entry.
 */
export const messageArdoiseDue = ({ client, du }: CompteClient): string =>
  traduire("{client} doit déjà {montant} : réglez d’abord son ardoise, puis encaissez cet argent.", {
    client: client.nom,
    montant: formaterMontant(du),
  });

/**
 * Returns the reason for refusing, or undefined when the amount is accepted.
 */
export function refusMontantReglement({
  compte,
  nature,
  montant,
}: ArgentClient & { montant: number }): string | undefined {
  if (montant <= 0) return traduire("Saisissez le montant réglé.");
  // A card or a deposit has no upper limit here, but waits for the tab: with 5 001 due, any amount
  // is refused.
  if (nature !== "ardoise") return compte.du > 0 ? messageArdoiseDue(compte) : undefined;
  // The exact debt passes. For a client in credit the message says 0 and not a negative debt: with
  // a balance of -2 000, a payment of 500 is refused as more than 0.
  if (montant > compte.du)
    return traduire("Le montant dépasse ce que doit le client ({montant}).", {
      montant: formaterMontant(Math.max(0, compte.du)),
    });
}

/** Records a settlement, once for the id that its money carries. */
export async function ecrireReglement(
  { compte: { client }, nature, reservationId }: ArgentClient,
  { _id, montant, mode, reference, momo, operateur, caissierId, sessionId }: ArgentRecu<"reglement">,
): Promise<Reglement> {
  // What the client's phone has already paid is recorded all the same.
  const refus = reservationId && !momo && refusReservation(donneesLocales.getState(), reservationId);
  // Stops before the write, so a refused reservation leaves no settlement behind.
  if (refus) throw new Error(refus);
  // A tab settlement is stored without a nature; only a card or a deposit names its own.
  return enregistrerReglement(
    {
      clientId: client._id,
      montant,
      mode,
      reference,
      caissierId,
      sessionId,
      momo,
      operateur,
      nature: nature === "ardoise" ? undefined : nature,
      reservationId,
    },
    client.nom,
    _id,
  );
}

/** Prints the receipt where the device does so by itself, and tells what the client owes or holds from now on. */
export function annoncerReglement({ compte, nature }: ArgentClient, reglement: Reglement): void {
  // This state may not hold the new settlement yet, which is why it is passed on separately to the
  // receipt and to the balance.
  const donnees = donneesLocales.getState();
  const { nom } = reglagesEtablissement();
  // Not awaited, so the notice does not wait for the printer.
  if (reglagesMateriel.getState().ticketAuto) void imprimerRecuReglement(donnees, nom, reglement, true);

  const du = soldeApresReglement(donnees, reglement);
  const montant = formaterMontant(reglement.montant);
  const ardoise = nature === "ardoise";
  // For a tab of 5 001 with 2 501 paid, du is 2 500 and the notice says what is left; at 0 it says
  // that the tab is settled. For a card or a deposit the sign is turned round, so -10 000 reads as
  // a balance of 10 000.
  const solde = ardoise
    ? du > 0
      ? traduire("reste dû {montant}", { montant: formaterMontant(du) })
      : traduire("ardoise soldée")
    : traduire("solde {montant}", { montant: formaterMontant(-du) });
  const titres = {
    ardoise: traduire("Règlement enregistré"),
    prepaiement: traduire("Carte chargée"),
    acompte: traduire("Acompte reçu"),
  };
  notifier(titres[nature], {
    detail: [compte.client.nom, ardoise ? montant : `+${montant}`, solde].join(" · "),
    action: {
      libelle: traduire("Imprimer le reçu"),
      // Reads the store again at the click, as it may have been reloaded since the notice
      // appeared.
      onClick: () => void imprimerRecuReglement(donneesLocales.getState(), nom, reglement),
    },
  });
}
