import { useRef, useState } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import type { Droit } from "@/core/access/tables/groupesDroits";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { libelleMoyen } from "@/core/settings/moyensPaiement";
import { type DemandeMomo, demandeRetenue, oublierDemande } from "./demandeMomo";
import { demandePossible, type FormulairePaiement, formulaireVide, moyenChoisi } from "./formulairePaiement";
import { useConfigMomo } from "./useConfigMomo";

/** One payment to write, with all that follows from it. */
export interface Ecriture {
  montant: number;
  /** The request that the customer has paid. */
  demande?: DemandeMomo;
  /** Can be called again after a failure: it completes what misses. True when the form goes on with another payment. */
  ecrire: () => Promise<boolean>;
  /** The money is recorded, whatever fails after it. */
  enregistre?: () => boolean;
}

interface Options<F> {
  /** What the money is for: a request to a phone is found again under it after a reload. */
  pour: string;
  /** Whoever loses it while the form stands open takes no more money with it. */
  droit: Droit;
  moyens: readonly MoyenPaiement[];
  /** The form that opens, when it asks for more than the money. */
  completer: (formulaire: FormulairePaiement) => F;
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
  onFermer,
}: Options<F>) {
  const [retenue] = useState(() => demandeRetenue(pour));
  const [formulaire, setFormulaire] = useState(() =>
    completer(formulaireVide(moyens, (retenue?.demande ?? retenue)?.operateur)),
  );
  const config = useConfigMomo();
  const [erreur, setErreur] = useState("");
  const [occupe, setOccupe] = useState(false);
  const [enAttente, setEnAttente] = useState(!!retenue?.demande);
  const [interrompue, setInterrompue] = useState<Ecriture>();
  // A second press may come before the screen shows that the first one runs.
  const enCours = useRef<Ecriture>(undefined);
  const abandon = useRef<(() => void) | undefined>(undefined);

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
  /** Why no more money can be taken, whatever is typed. */
  const retrait = !permis
    ? traduire("Votre rôle ne permet plus d’encaisser ce paiement : demandez à un responsable.")
    : retire &&
      traduire("« {moyen} » n’est plus accepté : choisissez un autre moyen de paiement.", {
        moyen: libelleMoyen(retire),
      });
  const engage = enAttente || !!interrompue;

  const lancer = async (ecriture: Ecriture) => {
    if (enCours.current) return;
    enCours.current = ecriture;
    setOccupe(true);
    setErreur("");
    try {
      const continuer = await ecriture.ecrire();
      oublierDemande(pour);
      // Otherwise the owner removes the form, which takes no further press until then.
      if (!continuer) return;
      setInterrompue(undefined);
    } catch (echec) {
      setErreur((echec as Error).message);
      if (ecriture.demande || ecriture.enregistre?.()) setInterrompue(ecriture);
    }
    enCours.current = undefined;
    setOccupe(false);
  };

  return {
    pour,
    moyens,
    moyen,
    formulaire,
    changer: (changement: Partial<F>) => {
      setFormulaire((avant) => ({ ...avant, ...changement }));
      setErreur("");
    },
    /** Unlike a change, leaves the last refusal on the screen. */
    setFormulaire,
    config,
    /** Id under which an earlier run of the application meant to record the request that is still followed. */
    documentRetenu: retenue?.documentId,
    retrait,
    erreur: (!engage && retrait) || erreur,
    setErreur,
    occupe,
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
    valider: (preparer: () => Ecriture | string | undefined) => {
      // What was withdrawn stands on the screen already.
      if (enCours.current || panneauDemande || (retrait && !interrompue)) return;
      const ecriture = interrompue ?? preparer();
      if (typeof ecriture === "string") setErreur(ecriture);
      else if (ecriture) void lancer(ecriture);
    },
    suivreAttente: (attend: boolean, abandonner?: () => void) => {
      abandon.current = attend ? abandonner : undefined;
      setEnAttente(attend);
    },
    fermer: () => {
      // A refusal of the database must still find the dialog that tells it.
      if (!enCours.current || enCours.current.enregistre?.()) (abandon.current ?? onFermer)();
    },
  };
}

export type EtatPaiement<F extends FormulairePaiement = FormulairePaiement> = ReturnType<
  typeof usePaiement<F>
>;
