import { useRef, useState } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import type { Droit } from "@/core/access/tables/groupesDroits";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { donneesLocales } from "@/core/data/donneesLocales";
import { refusAttente, useRefusAttente } from "@/core/data/retour";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { libelleMoyen } from "@/core/settings/moyensPaiement";
import { DOUBLE_APPUI } from "@/ui/blocks/delaisMain";
import { laisserLire } from "@/ui/blocks/doubleAppui";
import { demandeRetenue, oublierDemande } from "./demandeMomo";
import {
  apresEvenement,
  type EtapePaiement,
  type EvenementPaiement,
  type PaiementAEcrire,
} from "./etapePaiement";
import { demandePossible, type FormulairePaiement, formulaireVide, moyenChoisi } from "./formulairePaiement";
import { useConfigMomo } from "./useConfigMomo";

/** The change to give back shows as the window goes: so long, a hand that comes down again doesn't press it away, in ms. */
const LECTURE_MONNAIE = 2_000;

interface Options<F> {
  /** What the money is for: a request to a phone is found again under it after a reload. */
  pour: string;
  /** Whoever loses it while the form stands open takes no more money with it. */
  droit: Droit;
  moyens: readonly MoyenPaiement[];
  /** The form that opens, when it asks for more than the money. */
  completer: (formulaire: FormulairePaiement) => F;
  /** When that began which is paid: others may have paid it while this device was away. */
  depuis?: string;
  onFermer: () => void;
}

/**
 * Takes money: its means, the request to the customer's phone, one write at a time, and after a failure only what
 * completes it. `FenetrePaiement` is the window for all that isn't a bill.
 */
export function usePaiement<F extends FormulairePaiement>({
  pour,
  droit,
  moyens,
  completer,
  depuis,
  onFermer,
}: Options<F>) {
  const [retenue] = useState(() => demandeRetenue(pour));
  const [formulaire, setFormulaire] = useState(() =>
    completer(formulaireVide(moyens, (retenue?.demande ?? retenue)?.operateur)),
  );
  const config = useConfigMomo();
  const [etape, setEtape] = useState<EtapePaiement>({ nom: retenue?.demande ? "attente" : "saisie" });
  // A second press may come before the screen shows what the first one did.
  const courante = useRef(etape);
  /** Whether the event had its place. */
  const passer = (evenement: EvenementPaiement): boolean => {
    const avant = courante.current;
    courante.current = apresEvenement(avant, evenement);
    setEtape(courante.current);
    return courante.current !== avant;
  };
  const enAttente = etape.nom === "attente";
  const occupe = etape.nom === "enregistrement" || etape.nom === "finie";
  const interrompue = etape.nom === "interrompue" ? etape.aEcrire : undefined;

  // The owner may withdraw the chosen means: no other takes its place by itself.
  const accepte = moyens.find(({ id }) => id === formulaire.moyenId);
  const [dernier, setDernier] = useState(accepte);
  if (accepte && accepte.id !== dernier?.id) setDernier(accepte);
  const retire = !accepte && dernier?.id === formulaire.moyenId ? dernier : undefined;
  const moyen = retire ?? moyenChoisi(moyens, formulaire.moyenId);
  const aDemande = demandePossible(moyen, config);
  const panneauDemande = !interrompue && (enAttente || (aDemande && formulaire.voie === "demande"));

  const permis = useStore(donneesLocales, () =>
    aDroit(sessionUtilisateur.getState().utilisateur?.role, droit),
  );
  const attente = useRefusAttente(depuis);
  /** Why no more money can be taken, whatever is typed. */
  const retrait = !permis
    ? traduire("Votre rôle ne permet plus d’encaisser ce paiement : demandez à un responsable.")
    : retire
      ? traduire("« {moyen} » n’est plus accepté : choisissez un autre moyen de paiement.", {
          moyen: libelleMoyen(retire),
        })
      : attente;
  const engage = enAttente || !!interrompue;

  const reprise = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** Who presses again and again still means what is paid, until they pause. */
  const patienter = () => {
    clearTimeout(reprise.current);
    reprise.current = setTimeout(() => passer({ nom: "reprendre" }), DOUBLE_APPUI);
  };

  const lancer = async (aEcrire: PaiementAEcrire) => {
    if (!passer({ nom: "ecrire", aEcrire })) return patienter();
    try {
      const continuer = await aEcrire.ecrire();
      oublierDemande(pour);
      passer({ nom: "reussir", continuer });
      if (continuer) patienter();
      laisserLire(continuer ? undefined : LECTURE_MONNAIE);
    } catch (echec) {
      passer({ nom: "echouer", refus: (echec as Error).message });
    }
  };

  return {
    pour,
    moyens,
    moyen,
    formulaire,
    changer: (changement: Partial<F>) => {
      setFormulaire((avant) => ({ ...avant, ...changement }));
      passer({ nom: "saisir" });
    },
    /** Unlike a change, leaves the last refusal on the screen. */
    setFormulaire,
    config,
    /** Id under which an earlier run of the application meant to record the request that is still followed. */
    documentRetenu: retenue?.documentId,
    retrait,
    erreur: (!engage && retrait) || ("refus" in etape ? etape.refus : undefined),
    etape: etape.nom,
    passer,
    occupe,
    /** The main button takes no press, and shows it. */
    boutonOccupe: occupe || etape.nom === "suite",
    enAttente,
    interrompue,
    /** The money is on its way, or received: nothing of it can change any more. */
    engage,
    /** Something is under way that must end before the form may go. */
    fige: occupe || enAttente || !!interrompue,
    aDemande,
    panneauDemande,
    lancer,
    /** The main button. `preparer` gives what to write, why it can't be, or nothing when something else is asked first. */
    valider: (preparer: () => PaiementAEcrire | string | undefined) => {
      // What was withdrawn stands on the screen already.
      if (panneauDemande || (retrait && !interrompue)) return;
      const aEcrire = interrompue ?? refusAttente(depuis) ?? preparer();
      if (typeof aEcrire === "string") passer({ nom: "refuser", refus: aEcrire });
      else if (aEcrire) void lancer(aEcrire);
    },
    suivreAttente: (attend: boolean, abandonner?: () => void) => {
      passer(attend ? { nom: "attendre", abandonner } : { nom: "renoncer" });
    },
    fermer: () => {
      const actuelle = courante.current;
      if (actuelle.nom === "attente" && actuelle.abandonner) actuelle.abandonner();
      // A refusal of the database must still find the dialog that tells it.
      else if (actuelle.nom !== "enregistrement" || actuelle.aEcrire.enregistre?.()) onFermer();
    },
  };
}

export type EtatPaiement<F extends FormulairePaiement = FormulairePaiement> = ReturnType<
  typeof usePaiement<F>
>;
