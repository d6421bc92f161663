import type { Session } from "@/core/data/documents/caisse";
import type { Ressource, Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import type { Paiement } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import type { VueReservation } from "@/domain/bookings/reservationsTables";
import { type CompteClient, comptesClients } from "@/domain/customers/comptesClients";
import {
  articlesRegles,
  calculerEncaissement,
  type EtatAddition,
  etatAddition,
  type LignesEnRoute,
} from "@/domain/orders/calculEncaissement";
import { estCloturee } from "@/domain/orders/commandes";
import { telephoneCommande } from "@/domain/orders/commandesClients";
import { creditPrepaye } from "@/domain/payments/modesPaiement";
import type { Encaissement } from "./enregistrerEncaissement";
import type { FormulaireEncaissement } from "./formulaireEncaissement";

/** What a bill is paid from: the store, what the cashier typed, and what was recorded a moment ago. */
export interface SituationEncaissement {
  donnees: Collections;
  commandeId: string;
  caissier: Utilisateur;
  session: Session;
  moyen: MoyenPaiement;
  formulaire: FormulaireEncaissement;
  /** Payments of this window: they count while the store doesn't show them yet. */
  ecrits: readonly Paiement[];
  /** Articles of the bill that are still being written. */
  enRoute?: LignesEnRoute;
  versement?: Encaissement["versement"];
  /** Whose purchase it is. */
  client?: string | undefined;
  /** Of the party that sat down for this bill. */
  reservation?: Pick<VueReservation, "client">;
}

/** Staff named on the lines of a bill. */
function intervenantsDe({ lignes }: EtatAddition, ressources: readonly Ressource[]): Ressource[] {
  const ids = new Set(lignes.flatMap(({ intervenantId }) => intervenantId ?? []));
  return [...ids].flatMap((id) => indexerParId(ressources).get(id) ?? []);
}

/** Money paid beforehand that may pay this bill; that of a reservation is the party's, whoever shows a loyalty card. */
function credit(
  { formulaire, client: acheteur, reservation }: SituationEncaissement,
  compteDe: (id: string | undefined) => CompteClient | undefined,
): { compte: CompteClient; acompte: boolean } | undefined {
  const [client, reserve] = [
    compteDe(acheteur ?? formulaire.clientFidele),
    compteDe(reservation?.client.clientId),
  ];
  const compte = creditPrepaye(client) > 0 ? client : reserve;
  return compte && creditPrepaye(compte) > 0 ? { compte, acompte: compte === reserve } : undefined;
}

/** All that the window of a bill shows and records. */
export function vueEncaissement(situation: SituationEncaissement) {
  const { donnees, commandeId, moyen, formulaire, versement } = situation;
  const etat = etatAddition(donnees, commandeId, situation.ecrits, situation.enRoute);
  const intervenants = intervenantsDe(etat, donnees.ressources);
  const especes = moyen.mode === "especes";
  const calcul = calculerEncaissement({ ...formulaire, especes }, etat, intervenants.length > 0);
  const intervenant = intervenants.find(({ _id }) => _id === formulaire.intervenantId) ?? intervenants[0];
  const compteDe = (id: string | undefined) => (id ? comptesClients(donnees).get(id) : undefined);
  const compte = moyen.mode === "ardoise" ? compteDe(formulaire.clientArdoise) : undefined;
  const { facon } = formulaire;

  const encaissement: Encaissement = {
    commandeId,
    versement,
    moyen,
    facon,
    compte,
    reference: formulaire.reference,
    banque: formulaire.banque,
    operateur: formulaire.operateur,
    caissier: situation.caissier,
    session: situation.session,
    reste: etat.reste,
    montant: calcul.montant,
    articles: facon === "articles" ? articlesRegles(etat.aPayer, formulaire.quantites) : [],
    remis: especes ? (formulaire.remis ?? 0) : 0,
    rendu: calcul.rendu,
    insuffisant: calcul.insuffisant,
    assureur: compte ? formulaire.assureur : undefined,
    clientFidele: formulaire.clientFidele,
    pourboire: intervenant && calcul.pourboire > 0 ? { montant: calcul.pourboire, intervenant } : undefined,
  };
  const cloturee = etat.reste === 0 && estCloturee(donnees, commandeId);
  return {
    etat,
    calcul,
    encaissement,
    intervenants,
    intervenant,
    /** The chosen client has paid beforehand all that this payment asks. */
    avecCredit: !!compte && compte.du + calcul.montant <= 0,
    credit: credit(situation, compteDe),
    /** Where the customer may be asked for money. */
    telephone:
      telephoneCommande(donnees, commandeId) ||
      compteDe(situation.client ?? formulaire.clientFidele)?.client.telephone,
    cloturee,
    /** Nothing is left to pay of a bill that is still open. */
    aTerminer: etat.reste === 0 && !cloturee && !versement && etat.lignes.length > 0,
  };
}

export type VueEncaissement = ReturnType<typeof vueEncaissement>;
