/*
 * Works out the state and actions of the window that takes payments on a bill. Each render derives
 * the bill from the local store, the form and the payments written here; `usePaiement` holds the
 * form and the current step. A press on validate becomes a `PaiementAEcrire`, whose `ecrire` saves
 * through the current `tentative` and hands the result to `suite`, which ends the window or
 * prepares the next payment. A retry keeps the same `tentative`, and only a part paid with more to
 * come replaces it. Changes to the bill itself go through `modifier`, which holds back validation
 * meanwhile.
 */
import { useEffect, useState } from "react";
import { aDroit } from "@/core/access/droits";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Paiement } from "@/core/data/documents/ventes";
import { attendrePaiement, donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { horodatage } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { refusAttente } from "@/core/data/retour";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { moyensActifs } from "@/core/settings/moyensPaiement";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { clientVente } from "@/domain/bookings/clientVente";
import { dossierDeCommande } from "@/domain/bookings/dossiers";
import { reservationAddition } from "@/domain/bookings/reservationsTables";
import { fideliteCommandes } from "@/domain/offers/fidelite";
import { etatAddition, type LignesEnRoute } from "@/domain/orders/calculEncaissement";
import { groupeCommandes } from "@/domain/orders/commandes";
import { alignerVente } from "@/writers/bookings/dossiers";
import { solderGroupe } from "@/writers/orders/cloturerAvecTicket";
import {
  annoncerPartAssureur,
  annoncerPartiel,
  annoncerTropPercu,
  annoncerVersement,
  conclureSansPaiement,
  conclureVente,
} from "./avisEncaissement";
import type { DemandeMomo } from "./demandeMomo";
import {
  enregistrerEncaissement,
  type Issue,
  nouvelleTentative,
  type Obtenu,
  type VenteSoldee,
  validerEncaissement,
} from "./enregistrerEncaissement";
import type { PaiementAEcrire } from "./etapePaiement";
import {
  apresChangement,
  apresPartiel,
  type FormulaireEncaissement,
  formulaireInitial,
} from "./formulaireEncaissement";
import { usePaiement } from "./usePaiement";
import { vueEncaissement } from "./vueEncaissement";

/**
 * A payment towards a bill, taken for another screen. Its amount is capped by what remains: 5,000
 * proposed on 3,000 due opens the form at 3,000.
 */
export interface Versement {
  titre: string;
  /** Proposed at first. */
  montant?: number;
  /** The owner keeps the order open: paying it in full issues no ticket. */
  ouverte?: boolean;
  /** Without it the window stays until nothing is left to pay: several people share it. */
  onPartiel?: (versement: { montant: number; reste: number; paiement: Paiement }) => void;
}

export interface ProprietesEncaissement {
  commandeId: string;
  /**
   * Also called when a `versement` leaves nothing due although the bill isn't settled; a settled
   * bill calls `onSolde` instead.
   */
  onFermer: () => void;
  /** The bill is settled: the owner removes the dialog. */
  onSolde: (vente: VenteSoldee) => void;
  /** Whose purchase the seller says it is, `null` for nobody's; otherwise whoever is known from the order. */
  client?: string | null;
  versement?: Versement;
  /** The counter sale screen tells by itself that the sale is done. */
  ecranVente?: boolean;
  /** The bill is still being saved: the payment is recorded after it, or not at all. */
  enRoute?: LignesEnRoute & { enregistree: Promise<unknown> };
}

/** Whether the bill is written: the payment of a counter sale opens before. */
function useEnregistree(enRoute: ProprietesEncaissement["enRoute"]): boolean {
  const [enregistree, setEnregistree] = useState(!enRoute);
  useEffect(() => {
    // A failed save leaves the flag false. The empty handler only avoids an unhandled rejection
    // here: `ecrire` awaits the same promise and fails with it.
    enRoute?.enregistree.then(
      () => setEnregistree(true),
      () => {},
    );
  }, [enRoute]);
  return enregistree;
}

/** Takes the payments of a bill, one after the other, as `vueEncaissement` works them out. */
export function useEncaissement(proprietes: ProprietesEncaissement, caissier: Utilisateur, session: Session) {
  const { commandeId, versement, enRoute, onFermer } = proprietes;
  const donnees = useListes();
  const { tresorerie } = useReglagesCourants();
  const enregistree = useEnregistree(enRoute);
  const [ecrits, setEcrits] = useState<readonly Paiement[]>([]);
  const [reservation] = useState(() => (versement ? undefined : reservationAddition(donnees, commandeId)));

  // Fixed at opening. `undefined` looks the customer up from the order, while `null` means nobody
  // and must not trigger that lookup.
  const [client] = useState(() =>
    proprietes.client === undefined ? clientVente(donnees, commandeId) : (proprietes.client ?? undefined),
  );

  const [ouvertA] = useState(horodatage);
  // Orders of the group that the store doesn't hold yet add nothing, so `depuis` falls back on the
  // opening time.
  const debuts = groupeCommandes(donnees, commandeId).flatMap(
    (id) => indexerParId(donnees.commandes).get(id)?.creeLe ?? [],
  );
  const depuis = [ouvertA, ...debuts].sort()[0];

  const gereClients = aDroit(caissier.role, "clients.gerer");
  // Without the right to manage customers, the tab isn't offered at all.
  const moyens = moyensActifs(tresorerie).filter(({ mode }) => mode !== "ardoise" || gereClients);
  const paiement = usePaiement<FormulaireEncaissement>({
    pour: commandeId,
    droit: "commande.encaisser",
    moyens,
    completer: (formulaire) => {
      const { reste, groupe } = etatAddition(donnees, commandeId, [], enRoute);
      // A customer already tied to the group's loyalty discount comes before the one known from
      // the sale.
      const fidele = fideliteCommandes(donnees.remises, groupe).clientId ?? client;
      const montant = Math.min(versement?.montant ?? reste, reste);
      return formulaireInitial({ ...formulaire, montant }, { clientArdoise: client, clientFidele: fidele });
    },
    depuis,
    onFermer,
  });
  const { formulaire, changer, setFormulaire, moyen, occupe, interrompue, etape, passer } = paiement;
  // Only the first attempt takes over the id that `usePaiement` kept; the next ones start without
  // it.
  const [tentative, setTentative] = useState(() =>
    nouvelleTentative(paiement.documentRetenu as IdDe<"paiement">),
  );

  // Lines in flight are passed only until the bill is written, and `ecrits` adds the payments made
  // in this window.
  const vue = vueEncaissement({
    donnees,
    commandeId,
    caissier,
    session,
    moyen,
    formulaire,
    ecrits,
    enRoute: enregistree ? undefined : enRoute,
    versement,
    client,
    reservation,
  });
  const { encaissement, cloturee } = vue;
  const { reste } = encaissement;
  const [propose, setPropose] = useState(formulaire.montant);
  // A payment that the store shows only once the window is open lowers what it proposes, not what somebody types.
  if (!paiement.occupe && reste > 0 && propose !== undefined && propose > reste) {
    // Set during render, so the form isn't shown with the old sum; lowering `propose` makes the
    // condition false on the next pass. If 5,000 was proposed and 3,000 remains, an untouched
    // 5,000 becomes 3,000, but a typed 4,000 stays.
    setPropose(reste);
    if (formulaire.montant === propose) setFormulaire((avant) => ({ ...avant, montant: reste }));
  }
  // An interrupted payment has to be completed before the bill can be closed without one.
  const aTerminer = vue.aTerminer && !interrompue;

  /** True when the bill has more to pay. */
  const suite = async (issue: Issue): Promise<boolean> => {
    const { montant, reste, paiement: recu } = issue;
    // The sum taken can exceed what was due when this payment was prepared: 5,000 against 3,000
    // announces 2,000 too much.
    if (montant > encaissement.reste) annoncerTropPercu(montant - encaissement.reste);
    if (issue.etat === "solde") {
      proprietes.onSolde(conclureVente(encaissement, issue, { avis: !proprietes.ecranVente }));
      return false;
    }
    // The owner takes over from here, so the form isn't prepared for another payment.
    if (versement?.onPartiel) {
      versement.onPartiel({ montant, reste, paiement: recu });
      return false;
    }
    if (versement && !reste) {
      annoncerVersement(versement.titre, issue);
      onFermer();
      return false;
    }
    const { facon, partsReglees, personnes } = formulaire;
    // `partsReglees` goes up only in `apresPartiel`, hence the 1 added here: the first of two
    // shares reads 1 of 2.
    const part = facon === "personnes" ? { n: partsReglees + 1, total: personnes } : undefined;
    if (issue.etat === "assureur") annoncerPartAssureur(encaissement, issue);
    else annoncerPartiel(encaissement, issue, part);
    const nouveaux = tentative.paiements ?? [];
    void relireDonnees();
    // The form moves on only once the store shows these payments. The new attempt then gives the
    // next payment its own ids instead of those just used.
    await Promise.all(nouveaux.map(({ _id }) => attendrePaiement(_id)));
    setEcrits((avant) => [...avant, ...nouveaux]);
    setTentative(nouvelleTentative());
    changer(apresPartiel(formulaire, issue, moyens));
    return true;
  };

  const aEcrire = (obtenu: Obtenu): PaiementAEcrire => ({
    montant: obtenu.demande?.montant ?? encaissement.montant,
    demande: obtenu.demande,
    // Read when called, not when built: after a failure it decides between `interrompue`, where
    // only the rest is completed, and a return to `saisie`.
    enregistre: () => !!tentative.paiements,
    ecrire: async () => {
      // If the bill's save fails, this throws before any payment is recorded.
      await enRoute?.enregistree;
      return suite(await enregistrerEncaissement(encaissement, obtenu, tentative));
    },
  });

  const terminer = async () => {
    const { clientFidele } = formulaire;
    // Reads the store at the time of the press, since `donnees` dates from the last render.
    const ticket = await solderGroupe(donneesLocales.getState(), commandeId, caissier._id, { clientFidele });
    proprietes.onSolde(conclureSansPaiement(ticket, caissier.nom, { avis: !proprietes.ecranVente }));
    return false;
  };

  /** Changes the bill itself, and then proposes what remains of it. */
  const modifier = async (ecrire: () => Promise<unknown>) => {
    // Nothing is written if the step doesn't accept the change, for example while a customer is
    // being asked to pay.
    if (!passer({ nom: "modifier" })) return;
    let refus: string | undefined;
    try {
      await ecrire();
      // `donnees` in this closure predates the write, so what remains is worked out from the
      // store.
      const change = etatAddition(donneesLocales.getState(), commandeId, ecrits);
      setFormulaire((avant) => ({ ...avant, ...apresChangement(avant, change) }));
    } catch (echec) {
      refus = (echec as Error).message;
    }
    // Reached after a failure too; otherwise the form would stay in `modification`, where
    // validation does nothing.
    passer({ nom: "modifiee", refus });
  };
  const reservee = !!dossierDeCommande(donnees, commandeId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the payment opens
  useEffect(() => {
    if (!reservee) return;
    const relire = (changee: boolean) => {
      // A `versement` keeps its proposed amount and only rereads the data; otherwise the new
      // remainder is proposed.
      if (changee) void (versement ? relireDonnees() : modifier(relireDonnees));
    };
    void alignerVente(commandeId).then(relire, () => {});
  }, []);

  // While this window writes its own payment, the bill may close too; that must not be reported as
  // settled elsewhere.
  const regleeAilleurs = !occupe && !interrompue && cloturee;
  return {
    donnees,
    vue,
    paiement,
    aTerminer,
    gereClients,
    erreur: regleeAilleurs
      ? traduire("Cette vente a déjà été réglée sur un autre appareil.")
      : paiement.erreur,
    /** Id under which the next payment is recorded. */
    documentId: tentative.ids.paiement,
    modifiee: etape === "modification",
    modifier,
    valider: () => {
      if (etape === "modification") return;
      if (aTerminer) {
        const refus = refusAttente(depuis);
        return void (refus
          ? passer({ nom: "refuser", refus })
          : paiement.lancer({ montant: 0, ecrire: terminer }));
      }
      // The callback gives a refusal as text, a payment to write, or `undefined` once the step has
      // moved to `plafond`.
      paiement.valider(() => {
        const verdict = validerEncaissement(encaissement);
        if ("refus" in verdict) return verdict.refus;
        if (!("plafond" in verdict)) return aEcrire(verdict);
        passer({ nom: "demanderAccord" });
        return undefined;
      });
    },
    // Skips `validerEncaissement`: the customer has already paid, so the form can no longer refuse
    // the money.
    confirmerDemande: (demande: DemandeMomo) => void paiement.lancer(aEcrire({ demande })),
    /** The tab goes over its limit: a responsible is asked. */
    plafond: etape === "plafond" && {
      approuver: (motif: string, parId: IdPersonne) =>
        paiement.lancer(aEcrire({ approbation: { motif, parId } })),
      renoncer: () => passer({ nom: "renoncer" }),
    },
  };
}

export type EtatEncaissement = ReturnType<typeof useEncaissement>;
