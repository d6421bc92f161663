import { useEffect, useState } from "react";
import { aDroit } from "@/core/access/droits";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { IdDe, ModePaiement } from "@/core/data/documents/commun";
import type { Paiement } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { attendrePaiement } from "@/core/data/magasin";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { moyensActifs } from "@/core/settings/moyensPaiement";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { reservationAddition } from "@/domain/bookings/reservationsTables";
import { comptesClients } from "@/domain/customers/comptesClients";
import { fideliteCommandes } from "@/domain/offers/fidelite";
import {
  articlesRegles,
  calculerEncaissement,
  etatAddition,
  type LignesEnRoute,
} from "@/domain/orders/calculEncaissement";
import { estCloturee, groupeCommandes } from "@/domain/orders/commandes";
import { creditPrepaye } from "@/domain/payments/modesPaiement";
import { solderGroupe } from "@/writers/orders/cloturerAvecTicket";
import {
  annoncerPartAssureur,
  annoncerPartiel,
  annoncerTropPercu,
  conclureSansPaiement,
  conclureVente,
} from "./avisEncaissement";
import type { DemandeMomo } from "./demandeMomo";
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
  type Formulaire,
  formulaireInitial,
  intervenantsDe,
} from "./formulaireEncaissement";
import { idDeMode } from "./formulairePaiement";
import { type Ecriture, usePaiement } from "./usePaiement";

export interface Versement {
  titre: string;
  /** Proposed at first. */
  montant?: number;
  /** The owner keeps the order open: paying it in full issues no ticket. */
  ouverte?: boolean;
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
  /** The bill is still being saved: the payment is recorded after it, or not at all. */
  enRoute?: LignesEnRoute & { enregistree: Promise<unknown> };
}

/** The payment of a bill: shares, insurer, tab, tip and loyalty on top of the money itself. */
export function useEncaissement(proprietes: ProprietesEncaissement, caissier: Utilisateur, session: Session) {
  const { commandeId, versement, clientSuggere, enRoute, onFermer } = proprietes;
  const donnees = useListes();
  const reglages = useReglagesCourants();
  const [ecrits, setEcrits] = useState<readonly Paiement[]>([]);
  const [enregistree, setEnregistree] = useState(!enRoute);
  useEffect(() => {
    enRoute?.enregistree.then(
      () => setEnregistree(true),
      () => {},
    );
  }, [enRoute]);
  const etat = etatAddition(donnees, commandeId, ecrits, enregistree ? undefined : enRoute);
  const { reste } = etat;
  const [reservation] = useState(() =>
    versement ? undefined : reservationAddition(donnees, commandeId, maintenantServeur()),
  );
  /** The bill itself is being changed from the dialog. */
  const [modifiee, setModifiee] = useState(false);
  const [plafond, setPlafond] = useState(false);

  const gereClients = aDroit(caissier.role, "clients.gerer");
  const moyens = moyensActifs(reglages.tresorerie).filter(({ mode }) => mode !== "ardoise" || gereClients);
  const paiement = usePaiement<Formulaire>({
    pour: commandeId,
    droit: "commande.encaisser",
    moyens,
    montant: Math.min(versement?.montant ?? reste, reste),
    completer: (formulaire) =>
      formulaireInitial(formulaire, {
        clientArdoise: clientSuggere,
        clientFidele:
          fideliteCommandes(donnees.remises, groupeCommandes(donnees, commandeId)).clientId ??
          proprietes.clientFidele,
      }),
    onFermer,
  });
  const { formulaire, changer, setFormulaire, moyen, occupe, interrompue, erreur, setErreur } = paiement;
  const [tentative, setTentative] = useState(() =>
    nouvelleTentative(paiement.documentRetenu as IdDe<"paiement">),
  );

  const especes = moyen.mode === "especes";
  const intervenants = intervenantsDe(etat, donnees.ressources);
  const calcul = calculerEncaissement({ ...formulaire, especes }, etat, intervenants.length > 0);
  const { montant } = calcul;

  const compteDe = (id: string | undefined) => (id ? comptesClients(donnees).get(id) : undefined);
  const compte = moyen.mode === "ardoise" ? compteDe(formulaire.clientArdoise) : undefined;
  const avecCredit = !!compte && compte.du + montant <= 0;
  // A party that sat down with a deposit, whoever among them shows a loyalty card.
  const compteClient = compteDe(clientSuggere ?? formulaire.clientFidele ?? proprietes.clientFidele);
  const compteReserve = compteDe(reservation?.client.clientId);
  const compteCredit = creditPrepaye(compteClient) > 0 ? compteClient : compteReserve;
  const intervenant = intervenants.find(({ _id }) => _id === formulaire.intervenantId) ?? intervenants[0];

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
    remis: especes ? (formulaire.remis ?? 0) : 0,
    rendu: calcul.rendu,
    insuffisant: calcul.insuffisant,
    compte,
    assureur: compte ? formulaire.assureur : undefined,
    clientFidele: formulaire.clientFidele,
    pourboire: intervenant && calcul.pourboire > 0 ? { montant: calcul.pourboire, intervenant } : undefined,
    versement,
  };

  /** True when the bill has more to pay. */
  const suite = async (issue: Issue): Promise<boolean> => {
    if (issue.montant > reste) annoncerTropPercu(issue.montant - reste);
    if (issue.etat === "solde") {
      proprietes.onSolde(conclureVente(encaissement, issue, { avis: !proprietes.ecranVente }));
      return false;
    }
    if (issue.etat === "versement") {
      versement?.onPartiel({ montant: issue.montant, reste: issue.reste, paiement: issue.paiement });
      return false;
    }
    const nouveaux = tentative.paiements ?? [];
    const { facon, partsReglees, personnes } = formulaire;
    if (issue.etat === "assureur") annoncerPartAssureur(encaissement, issue);
    else
      annoncerPartiel(
        encaissement,
        issue,
        facon === "personnes" ? { n: partsReglees + 1, total: personnes } : undefined,
      );
    void relireDonnees();
    await Promise.all(nouveaux.map(({ _id }) => attendrePaiement(_id)));
    setEcrits((avant) => [...avant, ...nouveaux]);
    setTentative(nouvelleTentative());
    changer(apresPartiel(formulaire, issue, moyens));
    return true;
  };

  const ecriture = (accord: Accord): Ecriture => ({
    montant: accord.demande?.montant ?? montant,
    demande: accord.demande,
    enregistre: () => !!tentative.paiements,
    ecrire: async () => {
      try {
        await enRoute?.enregistree;
        return await suite(await enregistrerEncaissement(encaissement, accord, tentative));
      } finally {
        setPlafond(false);
      }
    },
  });

  const cloturee = reste === 0 && estCloturee(donnees, commandeId);
  /** Nothing is left to pay of a bill that is still open. */
  const aTerminer = reste === 0 && !cloturee && !versement && !interrompue && etat.lignes.length > 0;
  const terminer = () =>
    paiement.lancer({
      montant: 0,
      ecrire: async () => {
        const { clientFidele } = formulaire;
        const ticket = await solderGroupe(donneesLocales.getState(), commandeId, caissier._id, {
          clientFidele,
        });
        proprietes.onSolde(conclureSansPaiement(ticket, caissier.nom, { avis: !proprietes.ecranVente }));
        return false;
      },
    });

  const regleeAilleurs = !occupe && !interrompue && cloturee;
  return {
    ...paiement,
    donnees,
    reglages,
    caissier,
    etat,
    calcul,
    encaissement,
    erreur: regleeAilleurs ? traduire("Cette addition a déjà été réglée sur un autre appareil.") : erreur,
    aTerminer,
    modifiee,
    setModifiee,
    plafond,
    setPlafond,
    documentId: tentative.ids.paiement,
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
      const change = etatAddition(donneesLocales.getState(), commandeId, ecrits);
      setFormulaire((avant) => ({ ...avant, ...apresChangement(avant, change) }));
      setErreur("");
    },
    valider: () => {
      if (modifiee) return;
      if (aTerminer) return void terminer();
      paiement.valider(() => {
        const verdict = validerEncaissement(encaissement);
        if ("refus" in verdict) return verdict.refus;
        if (!("plafond" in verdict)) return ecriture(verdict);
        setPlafond(true);
        return undefined;
      });
    },
    approuver: (motif: string, parId: string) => paiement.lancer(ecriture({ approbation: { motif, parId } })),
    confirmerDemande: (demande: DemandeMomo) => void paiement.lancer(ecriture({ demande })),
  };
}

export type EtatEncaissement = ReturnType<typeof useEncaissement>;
