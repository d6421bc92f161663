/*
 * Asks the signed-in user for their code again and hands it to onConfirme once it matches the
 * stored hash. The pad's text, error and busy flag are held here, and valider runs the checks in
 * order: refusal after too many wrong codes, length, then the hash. A mismatch is counted before
 * the error is shown, so the next attempt meets the updated limit.
 */
import { ShieldCheck } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { LONGUEUR_PIN, verifierPin } from "@/core/device/codePin";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { compterCodeIncorrect, refusCodesIncorrects } from "@/dialogs/approval/limiteCodesIncorrects";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { PaveCode } from "@/ui/forms/PaveCode";

interface Proprietes {
  /** Receives the code: the server asks for it again when the local server is paired. */
  onConfirme: (code: string) => void;
  onAnnule: () => void;
}

export function ConfirmationCodeGerant({ onConfirme, onAnnule }: Proprietes) {
  const utilisateur = sessionUtilisateur((session) => session.utilisateur);
  const [code, setCode] = useState("");
  const [erreur, setErreur] = useState("");
  const [occupe, setOccupe] = useState(false);
  // A ref rather than state, because valider must read the current value after its await, not the
  // one captured when it started.
  const ouvert = useRef(true);
  useEffect(() => {
    // Set again on mount because React's strict mode runs the cleanup and then the effect once
    // more; otherwise the ref would stay false.
    ouvert.current = true;
    return () => {
      ouvert.current = false;
    };
  }, []);

  const saisir = (valeur: string) => {
    setCode(valeur);
    setErreur("");
  };
  // Empties the pad so the next attempt starts from nothing. It doesn't go through saisir, which
  // would erase the message.
  const refuser = (message: string) => {
    setCode("");
    setErreur(message);
  };
  const valider = async () => {
    if (occupe || !utilisateur) return;
    const refus = refusCodesIncorrects();
    if (refus) return refuser(refus);
    // A shorter code, say 4 digits, is turned away before the hash check and isn't counted as a
    // wrong attempt.
    if (code.length < LONGUEUR_PIN)
      return refuser(
        traduire("Votre code doit avoir 6 chiffres : choisissez-en un nouveau dans Gestion › Équipe."),
      );
    setOccupe(true);
    try {
      const juste = await verifierPin(code, utilisateur.sel, utilisateur.pinHash);
      // Closed while the code was checked: the person gave it up.
      if (!ouvert.current) return;
      // Returns with occupe still true, so the same code can't be submitted a second time.
      if (juste) return onConfirme(code);
      compterCodeIncorrect();
      refuser(traduire("Code incorrect."));
    } catch (echec) {
      // A check that fails to run shows its own message and doesn't count as a wrong code.
      refuser((echec as Error).message);
    }
    setOccupe(false);
  };

  return (
    <Fenetre
      icone={ShieldCheck}
      titre={traduire("Confirmez votre code")}
      description={traduire("Le propriétaire ou un gérant confirme avec son code à 6 chiffres.")}
      onFermer={onAnnule}
    >
      <PaveCode
        valeur={code}
        onChange={saisir}
        onValider={valider}
        longueur={LONGUEUR_PIN}
        occupe={occupe}
        erreur={!!erreur}
      />
      <p role="alert" className="mt-4 min-h-5 text-center text-[13px] text-danger">
        {erreur}
      </p>
    </Fenetre>
  );
}
