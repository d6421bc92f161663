/*
 * Holds the state of the payment form and carries a payment from the press to its record. Each
 * render derives the amount, the means, the accounts and the payment itself from the local data
 * and the form. A press goes through `valider`, then `enregistrer`, then `suite`, which hands over
 * to the owner or prepares the form for the next part. One attempt serves for its retries, and a
 * payment that fails once money has moved is kept to be repeated as it was.
 */
import { useRef, useState } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { ModePaiement } from "@/core/data/documents/commun";
import type { Paiement } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { attendrePaiement } from "@/core/data/magasin";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { moyensActifs } from "@/core/settings/moyensPaiement";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { reservationAddition } from "@/domain/bookings/reservationsTables";
import { comptesClients } from "@/domain/customers/comptesClients";
import { fideliteCommandes } from "@/domain/offers/fidelite";
import { articlesRegles, calculerEncaissement, etatAddition } from "@/domain/orders/calculEncaissement";
import { estCloturee, groupeCommandes } from "@/domain/orders/commandes";
import { creditPrepaye } from "@/domain/payments/modesPaiement";
import { annoncerPartAssureur, annoncerPartiel, annoncerTropPercu, conclureVente } from "./avisEncaissement";
import { type DemandeMomo, demandeRetenue, retenirDemande } from "./demandeMomo";
import {
  type Accord,
  type Encaissement,
  enregistrerEncaissement,
  type Issue,
  nouvelleTentative,
  type VenteSoldee,
  validerEncaissement,
} from "./enregistrerEncaissement";
import {
  apresChangement,
  apresPartiel,
  demandePossible,
  estMoyenADemande,
  type Formulaire,
  formulaireInitial,
  idDeMode,
  intervenantsDe,
  moyenChoisi,
} from "./formulaireEncaissement";
import { useConfigMomo } from "./useConfigMomo";

/**
 * Makes the dialog take a payment towards an order rather than simply settle a bill.
 */
export interface Versement {
  titre: string;
  /** Proposed at first. */
  montant?: number;
  /** The owner keeps the order open: paying it in full issues no ticket. */
  ouverte?: boolean;
  /**
   * Called with what was paid and what remains; the form stays locked afterwards, so the owner
   * must take it away.
   */
  onPartiel: (versement: { montant: number; reste: number; paiement: Paiement }) => void;
}

export interface ProprietesEncaissement {
  commandeId: string;
  onFermer: () => void;
  /** The bill is settled: the owner removes the dialog. */
  onSolde: (vente: VenteSoldee) => void;
  /** Loyalty client of a bill whose discounts name none. */
  clientFidele?: string;
  /** Client proposed for the tab and for paying with their credit. */
  clientSuggere?: string;
  versement?: Versement;
  /** The counter sale screen tells by itself that the sale is done. */
  ecranVente?: boolean;
}

/** A payment that was recorded, or that the customer has already sent, while something after it failed. */
interface Interrompu {
  /**
   * As it was at the press: the live one follows the form and the bill, and a retry must record
   * the same thing.
   */
  encaissement: Encaissement;
  accord: Accord;
}

/** State and actions of the payment form. */
export function useEncaissement(proprietes: ProprietesEncaissement, caissier: Utilisateur, session: Session) {
  const { commandeId, versement, clientSuggere } = proprietes;
  const donnees = useStore(donneesLocales);
  const reglages = useReglagesCourants();
  // Payments recorded from this dialog, counted with the local data in the state of the bill.
  const [ecrits, setEcrits] = useState<readonly Paiement[]>([]);
  const etat = etatAddition(donnees, commandeId, ecrits);
  const { reste } = etat;

  // Read once, on opening: a request that was under way before a reload gives its id to the
  // attempt, its means to the form, and starts it waiting.
  const [retenue] = useState(() => demandeRetenue(commandeId));
  const [reservation] = useState(() =>
    versement ? undefined : reservationAddition(donnees, commandeId, maintenantServeur()),
  );
  const [tentative, setTentative] = useState(() => nouvelleTentative(retenue?.documentId));
  const config = useConfigMomo();
  const [erreur, setErreur] = useState("");
  const [occupe, setOccupe] = useState(false);
  const [enAttente, setEnAttente] = useState(!!retenue);
  /** The bill itself is being changed from the dialog. */
  const [modifiee, setModifiee] = useState(false);
  const [plafond, setPlafond] = useState(false);
  const [interrompu, setInterrompu] = useState<Interrompu>();
  // A second press may come before the screen shows that the first one runs.
  const enCours = useRef(false);
  // Gives up the request that is waiting; `fermer` calls it in place of closing.
  const abandon = useRef<(() => void) | undefined>(undefined);

  const gereClients = aDroit(caissier.role, "clients.gerer");
  const moyens = moyensActifs(reglages.tresorerie).filter(({ mode }) => mode !== "ardoise" || gereClients);

  // Runs on opening only, so later changes of the bill don't overwrite what is typed. A proposed
  // 15000 on a bill with 12000 left opens at 12000.
  const [formulaire, setFormulaire] = useState(() =>
    formulaireInitial(moyens, {
      montant: Math.min(versement?.montant ?? reste, reste),
      demande: retenue?.demande,
      clientArdoise: clientSuggere,
      clientFidele:
        fideliteCommandes(donnees.remises, groupeCommandes(donnees, commandeId)).clientId ??
        proprietes.clientFidele,
    }),
  );
  // Merges into the latest state, so that two changes in a row both hold, and clears the last
  // refusal.
  const changer = (changement: Partial<Formulaire>) => {
    setFormulaire((avant) => ({ ...avant, ...changement }));
    setErreur("");
  };

  const moyen = moyenChoisi(moyens, formulaire.moyenId);
  const especes = moyen.mode === "especes";
  const intervenants = intervenantsDe(etat, donnees.ressources);
  const calcul = calculerEncaissement({ ...formulaire, especes }, etat, intervenants.length > 0);
  const { montant } = calcul;

  const compteDe = (id: string | undefined) => (id ? comptesClients(donnees).get(id) : undefined);
  const compte = moyen.mode === "ardoise" ? compteDe(formulaire.clientArdoise) : undefined;
  // A negative `du` is credit: with -5000, a payment of 3000 leaves -2000 and is covered, while
  // one of 8000 leaves 3000 due and isn't.
  const avecCredit = !!compte && compte.du + montant <= 0;
  // A party that sat down with a deposit, whoever among them shows a loyalty card.
  const compteClient = compteDe(clientSuggere ?? formulaire.clientFidele ?? proprietes.clientFidele);
  const compteReserve = compteDe(reservation?.client.clientId);
  const compteCredit = creditPrepaye(compteClient) > 0 ? compteClient : compteReserve;

  const aDemande = estMoyenADemande(moyen) && demandePossible(moyen, config);
  // `enAttente` counts by itself because the configuration starts inactive: after a reload
  // `aDemande` is still false while the request waits. An interrupted payment hides the panel,
  // which would otherwise keep `valider` from retrying.
  const panneauDemande = !interrompu && (enAttente || (aDemande && formulaire.voie === "demande"));
  const intervenant = intervenants.find(({ _id }) => _id === formulaire.intervenantId) ?? intervenants[0];

  // Leaves out what the form still holds from another choice: cash typed before switching to a
  // card counts as 0, articles count only when paying by articles, and an insurer only with a tab
  // account.
  const encaissement: Encaissement = {
    commandeId,
    caissier,
    session,
    reste,
    montant,
    facon: formulaire.facon,
    articles: formulaire.facon === "articles" ? articlesRegles(etat.aPayer, formulaire.quantites) : [],
    moyen,
    reference: formulaire.reference,
    banque: formulaire.banque,
    operateur: formulaire.operateur,
    remis: especes ? Number(formulaire.remis) || 0 : 0,
    rendu: calcul.rendu,
    insuffisant: calcul.insuffisant,
    compte,
    assureur: compte ? formulaire.assureur : undefined,
    clientFidele: formulaire.clientFidele,
    pourboire: intervenant && calcul.pourboire > 0 ? { montant: calcul.pourboire, intervenant } : undefined,
    versement,
  };

  // Runs inside the `try` of `enregistrer`: a failure here comes after the record, and so leads to
  // a retry. A settled bill or a deposit returns with the lock still on, since the dialog is done.
  const suite = async (issue: Issue, fait: Encaissement) => {
    if (issue.montant > fait.reste) annoncerTropPercu(issue.montant - fait.reste);
    if (issue.etat === "solde")
      return proprietes.onSolde(conclureVente(fait, issue, { avis: !proprietes.ecranVente }));
    if (issue.etat === "versement")
      return versement?.onPartiel({ montant: issue.montant, reste: issue.reste, paiement: issue.paiement });

    const nouveaux = tentative.paiements ?? [];
    // The form still has the count from before this payment: with 1 part settled out of 3 people,
    // the notice says 2 of 3.
    const { facon, partsReglees, personnes } = formulaire;
    if (issue.etat === "assureur") annoncerPartAssureur(fait, issue);
    else
      annoncerPartiel(
        fait,
        issue,
        facon === "personnes" ? { n: partsReglees + 1, total: personnes } : undefined,
      );
    void relireDonnees();
    // The form reopens only after this wait, so that the next part starts from a bill that
    // includes these payments.
    await Promise.all(nouveaux.map(({ _id }) => attendrePaiement(_id)));
    setEcrits((avant) => [...avant, ...nouveaux]);
    // The next part needs ids of its own; the old attempt would bring back those of the payment
    // just made.
    setTentative(nouvelleTentative());
    changer(apresPartiel(formulaire, issue, moyens));
    enCours.current = false;
    setOccupe(false);
  };

  const enregistrer = async (fait: Encaissement, accord: Accord) => {
    if (enCours.current) return;
    enCours.current = true;
    setOccupe(true);
    setErreur("");
    try {
      const issue = await enregistrerEncaissement(fait, accord, tentative);
      // Forgotten only once the payment is recorded: until then a reload must find the request
      // again.
      if (accord.demande) retenirDemande(commandeId, undefined);
      setInterrompu(undefined);
      setPlafond(false);
      await suite(issue, fait);
    } catch (echec) {
      setErreur((echec as Error).message);
      // Kept only if something was written or the customer has already paid by phone. Otherwise
      // the form stays open to changes and the next press starts afresh.
      if (tentative.paiements || accord.demande) setInterrompu({ encaissement: fait, accord });
      setPlafond(false);
      enCours.current = false;
      setOccupe(false);
    }
  };

  const valider = () => {
    if (enCours.current || modifiee || panneauDemande) return;
    // Repeats the kept payment without validating it again, since its money has already moved.
    if (interrompu) return void enregistrer(interrompu.encaissement, interrompu.accord);
    const verdict = validerEncaissement(encaissement);
    if ("refus" in verdict) setErreur(verdict.refus);
    else if ("plafond" in verdict) setPlafond(true);
    else enregistrer(encaissement, verdict);
  };

  // The dialog's own payment also brings the bill to 0 and closes it; `occupe`, still set then,
  // keeps that from passing for another device's.
  const regleeAilleurs = !occupe && !interrompu && reste === 0 && estCloturee(donnees, commandeId);
  return {
    donnees,
    reglages,
    caissier,
    etat,
    moyens,
    moyen,
    formulaire,
    changer,
    calcul,
    encaissement,
    erreur: regleeAilleurs ? traduire("Cette addition a déjà été réglée sur un autre appareil.") : erreur,
    setErreur,
    occupe,
    enAttente,
    modifiee,
    setModifiee,
    plafond,
    setPlafond,
    interrompu,
    /** Something is under way that must end before the bill may change, or the form go. */
    fige: occupe || enAttente || !!interrompu,
    config,
    tentative,
    aDemande,
    panneauDemande,
    compte,
    avecCredit,
    gereClients,
    intervenants,
    intervenant,
    /** Holds money paid beforehand, perhaps as the deposit of the party's reservation. */
    compteCredit: gereClients ? compteCredit : undefined,
    acompteReserve: compteCredit !== undefined && compteCredit === compteReserve,
    idDeMode: (mode: ModePaiement) => idDeMode(moyens, mode),
    /** Field that the pad types into; unlike a change, it leaves the last refusal on the screen. */
    viser: (cible: Formulaire["cible"]) =>
      setFormulaire((avant) => (avant.cible === cible ? avant : { ...avant, cible })),
    /** After a change of the bill itself, which the form didn't wait for. */
    proposerReste: () => {
      // Reads the store directly: the data of this render may date from before the change.
      const change = etatAddition(donneesLocales.getState(), commandeId, ecrits);
      setFormulaire((avant) => ({ ...avant, ...apresChangement(avant, change) }));
      setErreur("");
    },
    valider,
    // Skips `validerEncaissement`, which had asked for this approval.
    approuver: (motif: string, parId: string) => enregistrer(encaissement, { approbation: { motif, parId } }),
    confirmerDemande: (demande: DemandeMomo) => void enregistrer(encaissement, { demande }),
    suivreAttente: (attend: boolean, abandonner?: () => void) => {
      abandon.current = attend ? abandonner : undefined;
      setEnAttente(attend);
    },
    fermer: () => {
      // A refusal of the database must still find the dialog that tells it.
      if (!occupe || tentative.paiements) (abandon.current ?? proprietes.onFermer)();
    },
  };
}

export type EtatEncaissement = ReturnType<typeof useEncaissement>;
