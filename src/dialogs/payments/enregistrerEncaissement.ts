import type { Session } from "@/core/data/documents/caisse";
import type { Ressource, Utilisateur } from "@/core/data/documents/catalogue";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { estResponsable } from "@/core/data/documents/roles";
import type { Paiement, Ticket, TiersPayant } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { sommeMontants } from "@/core/data/listes";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { type CompteClient, comptesClients, depassePlafond } from "@/domain/customers/comptesClients";
import type { FaconMontant } from "@/domain/orders/calculEncaissement";
import { creditPrepaye, repartirPrepaye } from "@/domain/payments/modesPaiement";
import { solderGroupe } from "@/writers/orders/cloturerAvecTicket";
import { type ChampsPaiement, enregistrerPaiements } from "@/writers/orders/paiements";
import { preparerEspeces } from "@/writers/till/caisse";
import type { DemandeMomo } from "./demandeMomo";
import { maximumEncaisse } from "./formulaireEncaissement";
import { champsMoyen, type MoyenRecu, refusInsuffisant, refusReference } from "./formulairePaiement";

/** Part of a bill that an insurer takes on. */
export interface PartAssureur extends TiersPayant {
  assureurId: string;
}

export interface Approbation {
  parId: IdPersonne;
  motif: string;
}

/** What the cashier asks to record. */
export interface Encaissement extends MoyenRecu {
  commandeId: string;
  caissier: Utilisateur;
  session: Session;
  /** What remains to pay before this payment. */
  reste: number;
  montant: number;
  facon: FaconMontant;
  articles: readonly { ligneId: string; qte: number }[];
  banque: string;
  /** Cash handed over; 0 when none was typed. */
  remis: number;
  rendu: number;
  insuffisant: boolean;
  /** Client whose tab or credit pays. */
  compte?: CompteClient;
  assureur?: PartAssureur;
  clientFidele?: string;
  pourboire?: { montant: number; intervenant: Ressource };
  /** An instalment; an open one never settles the bill. */
  versement?: { ouverte?: boolean };
}

export type Verdict =
  | { refus: string }
  /** The tab goes over its limit: a responsible must approve. */
  | { plafond: true }
  | { approbation?: Approbation };

export function refusMontant({
  montant,
  reste,
  facon,
  assureur,
}: Pick<Encaissement, "montant" | "reste" | "facon" | "assureur">): string | undefined {
  if (montant <= 0)
    return facon === "articles"
      ? traduire("Choisissez les articles réglés.")
      : traduire("Saisissez un montant.");
  if (montant > reste)
    return traduire("Le montant dépasse le reste à payer ({montant}).", { montant: formaterMontant(reste) });
  const maximum = maximumEncaisse(reste, assureur);
  if (montant > maximum)
    return traduire("L’assureur prend en charge {montant} au plus.", { montant: formaterMontant(maximum) });
}

/** Whether a payment may be recorded as it was entered. */
export function validerEncaissement(encaissement: Encaissement): Verdict {
  const { moyen, montant, compte, caissier, session } = encaissement;
  const refus = refusMontant(encaissement);
  if (refus) return { refus };
  if (encaissement.insuffisant) return { refus: refusInsuffisant() };
  if (moyen.mode === "ardoise") {
    if (!compte) return { refus: traduire("Choisissez le client qui prend la vente sur son ardoise.") };
    if (!depassePlafond(compte, montant)) return {};
    if (!estResponsable(caissier.role)) return { plafond: true };
    // Only the journal shows it, and the journal is kept in French.
    return { approbation: { parId: caissier._id, motif: "Autorisé par un responsable" } };
  }
  const sansReference = refusReference(encaissement, session);
  return sansReference ? { refus: sansReference } : {};
}

/** What one payment writes, under ids drawn before its first try, so that a further try completes it. */
export interface Tentative {
  readonly ids: {
    readonly prepaye: IdDe<"paiement">;
    readonly paiement: IdDe<"paiement">;
    readonly pourboire: IdDe<"mouvement_caisse">;
  };
  /** Set once the money is recorded: a further try then leaves it as it is. */
  paiements?: readonly Paiement[];
}

export const nouvelleTentative = (paiement = tirerId("paiement")): Tentative => ({
  ids: { prepaye: tirerId("paiement"), paiement, pourboire: tirerId("mouvement_caisse") },
});

/** What a payment has got from others before it is written. */
export interface Obtenu {
  approbation?: Approbation;
  /** A request that the customer has paid: its amount is what was received, whatever the dialog shows by then. */
  demande?: DemandeMomo;
}

interface Recu {
  montant: number;
  /** What remains to pay after it. */
  reste: number;
  paiement: Paiement;
}

export type Issue =
  | (Recu & { etat: "solde"; ticket: Ticket })
  /** An instalment, a payment in part, or an insurer's share. */
  | (Recu & { etat: "versement" | "partiel" | "assureur" });

/** A bill paid in full. */
export interface VenteSoldee {
  ticket: Ticket;
  /** The payment that settled it, which others may have preceded. */
  montant: number;
  /** Cash handed over and change given back; 0 for what was not paid in cash. */
  recu: number;
  rendu: number;
  /** Where the customer may get the receipt. */
  telephone?: string;
}

const tiersPayant = ({ assure, carte, employeur, taux, base }: PartAssureur): TiersPayant => ({
  assure,
  ...(carte && { carte }),
  ...(employeur && { employeur }),
  taux,
  base,
});

function champsPaiement(encaissement: Encaissement, { approbation, demande }: Obtenu): ChampsPaiement {
  const { moyen, compte, assureur, articles, remis, montant, banque } = encaissement;
  const { mode } = moyen;
  const comptant = mode === "especes" && remis > 0;
  return {
    commandeId: encaissement.commandeId,
    montant: demande?.montant ?? montant,
    ...champsMoyen(encaissement, demande),
    caissierId: encaissement.caissier._id,
    sessionId: encaissement.session._id,
    articles: articles.length ? [...articles] : undefined,
    clientId: compte?.client._id,
    valideParId: compte && approbation?.parId,
    tiersPayant: assureur && compte?.client._id === assureur.assureurId ? tiersPayant(assureur) : undefined,
    banque: mode === "cheque" || mode === "virement" ? banque.trim() || undefined : undefined,
    recu: comptant ? Math.max(remis, montant) : undefined,
    rendu: comptant ? encaissement.rendu : undefined,
  };
}

/** The drawer holds a tip as soon as it holds the payment that it came with. */
function ecrituresPourboire({ pourboire, session, caissier }: Encaissement, { ids }: Tentative) {
  if (!pourboire) return [];
  const { montant, intervenant } = pourboire;
  const { documents, recit } = preparerEspeces(
    {
      sessionId: session._id,
      parId: caissier._id,
      valideParId: caissier._id,
      sens: "entree",
      nature: "pourboire",
      montant,
      motif: enFrancais("Pourboire · {nom}", { nom: intervenant.nom }),
      intervenantId: intervenant._id,
    },
    ids.pourboire,
  );
  return [...documents, ...recit];
}

/** The client's credit pays first; what it doesn't cover goes on the tab as a payment of its own. */
function payer(encaissement: Encaissement, obtenu: Obtenu, tentative: Tentative): Promise<Paiement[]> {
  const { ids } = tentative;
  const { compte, assureur } = encaissement;
  const champs = champsPaiement(encaissement, obtenu);
  const actuel = compte && comptesClients(donneesLocales.getState()).get(compte.client._id);
  const { prepaye, ardoise } = repartirPrepaye(assureur ? 0 : creditPrepaye(actuel), champs.montant);
  const credit = { prepaye: true, libelle: enFrancais("Crédit client") } as const;
  const { commandeId, mode, caissierId, sessionId, clientId } = champs;
  const paiements =
    prepaye > 0 && ardoise > 0
      ? [
          {
            _id: ids.prepaye,
            commandeId,
            montant: prepaye,
            mode,
            caissierId,
            sessionId,
            clientId,
            ...credit,
          },
          { ...champs, _id: ids.paiement, montant: ardoise },
        ]
      : [{ ...champs, ...(prepaye > 0 && credit), _id: ids.paiement }];
  return enregistrerPaiements(
    paiements,
    [ids.prepaye, ids.paiement],
    compte && { nom: compte.client.nom, motif: obtenu.approbation?.motif },
    ecrituresPourboire(encaissement, tentative),
  );
}

/**
 * Records a payment with its tip and, when nothing remains to pay, the ticket, the loyalty points and the closings. After
 * a failure, the same call with the same attempt completes what misses and doubles nothing.
 */
export async function enregistrerEncaissement(
  encaissement: Encaissement,
  obtenu: Obtenu,
  tentative: Tentative,
): Promise<Issue> {
  const { commandeId, caissier, versement, assureur } = encaissement;
  tentative.paiements ??= await payer(encaissement, obtenu, tentative);
  const { paiements } = tentative;
  const montant = sommeMontants(paiements);
  const recu = {
    montant,
    reste: Math.max(0, encaissement.reste - montant),
    paiement: paiements.at(-1) as Paiement,
  };
  if (recu.reste > 0 || versement?.ouverte)
    return { ...recu, etat: versement ? "versement" : assureur ? "assureur" : "partiel" };

  const { clientFidele } = encaissement;
  const ticket = await solderGroupe(donneesLocales.getState(), commandeId, caissier._id, {
    paiements,
    clientFidele,
  });
  return { ...recu, etat: "solde", ticket };
}
