/** Where the taking of a payment stands: one thing at a time, whatever is pressed meanwhile. */

import type { DemandeMomo } from "./demandeMomo";

/** One payment to write, with all that follows from it. */
export interface PaiementAEcrire {
  montant: number;
  /** The request that the customer has paid. */
  demande?: DemandeMomo;
  /** Can be called again after a failure: it completes what misses. True when the form goes on with another payment. */
  ecrire: () => Promise<boolean>;
  /** The money is recorded, whatever fails after it. */
  enregistre?: () => boolean;
}

export type EtapePaiement =
  /** The form is filled in. */
  | { nom: "saisie"; refus?: string }
  /** The bill itself is being changed from the window: it isn't paid before the change shows. */
  | { nom: "modification" }
  /** The tab goes over its limit: a responsible is asked. */
  | { nom: "plafond" }
  /** The customer is asked on their phone; `abandonner` gives that up, with its warning. */
  | { nom: "attente"; abandonner?: () => void }
  | { nom: "enregistrement"; aEcrire: PaiementAEcrire }
  /** The money is there, and something that goes with it isn't written: only that can be completed. */
  | { nom: "interrompue"; aEcrire: PaiementAEcrire; refus?: string }
  /** A part is paid and the rest has just been proposed: whoever still presses means what is paid. */
  | { nom: "suite" }
  /** All is done: the owner removes the form, which takes no further press until then. */
  | { nom: "finie" };

export type EvenementPaiement =
  /** Whatever is typed answers the last refusal. */
  | { nom: "saisir" }
  /** What is typed can't be taken. */
  | { nom: "refuser"; refus: string }
  | { nom: "modifier" }
  | { nom: "modifiee"; refus?: string }
  | { nom: "demanderAccord" }
  | { nom: "attendre"; abandonner?: () => void }
  /** Nothing is asked any more, of a customer or of a responsible. */
  | { nom: "renoncer" }
  | { nom: "ecrire"; aEcrire: PaiementAEcrire }
  | { nom: "reussir"; continuer: boolean }
  /** Whoever presses now has seen what remains. */
  | { nom: "reprendre" }
  | { nom: "echouer"; refus: string };

/** The step after an event; the same one where the event has no place. */
export function apresEvenement(etape: EtapePaiement, evenement: EvenementPaiement): EtapePaiement {
  const enSaisie = etape.nom === "saisie";
  switch (evenement.nom) {
    case "saisir":
      return enSaisie || etape.nom === "interrompue" ? { ...etape, refus: undefined } : etape;
    case "refuser":
      return enSaisie ? { nom: "saisie", refus: evenement.refus } : etape;
    case "modifier":
      return enSaisie || etape.nom === "suite" ? { nom: "modification" } : etape;
    case "modifiee":
      return etape.nom === "modification" ? { nom: "saisie", refus: evenement.refus } : etape;
    case "demanderAccord":
      return enSaisie ? { nom: "plafond" } : etape;
    case "attendre":
      return estPrise(etape) ? etape : { nom: "attente", abandonner: evenement.abandonner };
    case "renoncer":
      return etape.nom === "attente" || etape.nom === "plafond" ? { nom: "saisie" } : etape;
    case "ecrire":
      return etape.nom === "enregistrement" || etape.nom === "suite" || etape.nom === "finie"
        ? etape
        : { nom: "enregistrement", aEcrire: evenement.aEcrire };
    case "reussir":
      if (etape.nom !== "enregistrement") return etape;
      return { nom: evenement.continuer ? "suite" : "finie" };
    case "reprendre":
      return etape.nom === "suite" ? { nom: "saisie" } : etape;
    case "echouer": {
      if (etape.nom !== "enregistrement") return etape;
      const { aEcrire } = etape;
      const { refus } = evenement;
      return aEcrire.demande || aEcrire.enregistre?.()
        ? { nom: "interrompue", aEcrire, refus }
        : { nom: "saisie", refus };
    }
  }
}

/** The money is being written, or is there: no customer is asked for it again. */
const estPrise = ({ nom }: EtapePaiement): boolean =>
  nom === "enregistrement" || nom === "interrompue" || nom === "finie";
