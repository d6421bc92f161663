import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { ModeEncaissement } from "@/core/data/documents/commun";
import type { Reglement } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import type { DemandeMomo } from "@/dialogs/payment/demandeMomo";
import type { CompteClient } from "@/domain/customers/comptesClients";
import { REFERENCES_MODES } from "@/domain/payments/libellesModes";
import { suitSoldesTelephones } from "@/domain/till/comptageTiroir";
import { enregistrerReglement } from "@/writers/sales/clients";
import { imprimerRecuReglement, soldeApresReglement } from "./imprimerRecuReglement";

/** Money that a client brings outside a sale: what it is for. */
export type NatureReglement = "ardoise" | "prepaiement" | "acompte";

export interface SaisieReglement {
  compte: CompteClient;
  caissier: Utilisateur;
  session: Session;
  nature: NatureReglement;
  reservationId?: string;
  montant: number;
  mode: ModeEncaissement;
  reference: string;
  operateur?: "mtn" | "orange";
}

export const messageArdoiseDue = ({ client, du }: CompteClient): string =>
  traduire("{client} doit déjà {montant} : réglez d’abord son ardoise, puis encaissez cet argent.", {
    client: client.nom,
    montant: formaterMontant(du),
  });

export function refusMontantReglement({
  compte,
  nature,
  montant,
}: Pick<SaisieReglement, "compte" | "nature" | "montant">): string | undefined {
  if (montant <= 0) return traduire("Saisissez le montant réglé.");
  if (nature !== "ardoise") return compte.du > 0 ? messageArdoiseDue(compte) : undefined;
  if (montant > compte.du)
    return traduire("Le montant dépasse ce que doit le client ({montant}).", {
      montant: formaterMontant(Math.max(0, compte.du)),
    });
}

/** Why a settlement may not be recorded as it was entered. */
export function refusReglement(saisie: SaisieReglement): string | undefined {
  const { mode, reference, operateur, session } = saisie;
  const refus = refusMontantReglement(saisie);
  if (refus || mode === "especes") return refus;
  if (!reference.trim()) return REFERENCES_MODES[mode].manque;
  if (mode === "momo" && !operateur && suitSoldesTelephones(session))
    return traduire(
      "Choisissez l’opérateur qui a reçu le paiement (MTN ou Orange) : les soldes des téléphones sont suivis.",
    );
}

/** Records a settlement under an id drawn by its dialog; `demande` is what the client has already paid by phone. */
export function ecrireReglement(
  saisie: SaisieReglement,
  id: string,
  demande?: DemandeMomo,
): Promise<Reglement> {
  const { compte, mode, nature, reference } = saisie;
  const momo = demande && {
    demande: demande.id,
    operateur: demande.operateur,
    telephone: demande.telephone,
  };
  return enregistrerReglement(
    {
      clientId: compte.client._id,
      montant: demande?.montant ?? saisie.montant,
      mode,
      reference: mode === "especes" ? undefined : (demande?.transaction ?? reference.trim()) || undefined,
      caissierId: saisie.caissier._id,
      sessionId: saisie.session._id,
      momo,
      operateur: mode === "momo" && !demande ? saisie.operateur : undefined,
      nature: nature === "ardoise" ? undefined : nature,
      reservationId: saisie.reservationId,
    },
    compte.client.nom,
    id,
  );
}

/** Prints the receipt where the device does so by itself, and tells what the client owes or holds from now on. */
export function annoncerReglement({ compte, nature }: SaisieReglement, reglement: Reglement): void {
  const donnees = donneesLocales.getState();
  const { nom } = reglagesEtablissement();
  if (reglagesMateriel.getState().ticketAuto) void imprimerRecuReglement(donnees, nom, reglement, true);

  const du = soldeApresReglement(donnees, reglement);
  const montant = formaterMontant(reglement.montant);
  const ardoise = nature === "ardoise";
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
      onClick: () => void imprimerRecuReglement(donneesLocales.getState(), nom, reglement),
    },
  });
}
