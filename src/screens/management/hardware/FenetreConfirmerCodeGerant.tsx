/*
 * Has the signed-in user retype their code and passes it to onConfirme when it matches. The pad's
 * state and the error text come from useSaisieCode; the callback given to it only decides,
 * returning when there is nothing to report and throwing when the code is refused.
 */
import { ShieldCheck } from "lucide-react";
import { useEffect, useRef } from "react";
import { useUtilisateur } from "@/core/access/session";
import { LONGUEUR_PIN, verifierPin } from "@/core/device/codePin";
import { traduire } from "@/core/i18n/traduire";
import { essayerCode } from "@/dialogs/approval/limiteCodesIncorrects";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { PaveCode } from "@/ui/forms/PaveCode";
import { useSaisieCode } from "@/ui/forms/useSaisieCode";

interface Proprietes {
  /** Receives the code: the server asks for it again when the local server is paired. */
  onConfirme: (code: string) => void;
  onAnnule: () => void;
}

export function FenetreConfirmerCodeGerant({ onConfirme, onAnnule }: Proprietes) {
  const utilisateur = useUtilisateur();
  const ouvert = useRef(true);
  useEffect(() => {
    // Restores the flag when React's strict mode replays the effect after its cleanup; without it
    // a correct code would be dropped as if the window had closed.
    ouvert.current = true;
    return () => {
      ouvert.current = false;
    };
  }, []);

  const { erreur, pave } = useSaisieCode(async (code) => {
    if (!utilisateur) return;
    // Comes before essayerCode, so a code of the wrong length doesn't pass through the wrong-code
    // limit.
    if (code.length < LONGUEUR_PIN)
      throw new Error(
        traduire("Votre code doit avoir 6 chiffres : choisissez-en un nouveau dans Gestion › Équipe."),
      );
    // The check is passed as a function, not a started promise, which leaves essayerCode to run
    // it.
    const juste = await essayerCode(() => verifierPin(code, utilisateur.sel, utilisateur.pinHash));
    // Closed while the code was checked: the person gave it up.
    if (!ouvert.current) return;
    if (juste) return onConfirme(code);
    // Thrown rather than set as state, because the error shown below is the one the hook returns.
    throw new Error(traduire("Code incorrect."));
  });

  return (
    <Fenetre
      icone={ShieldCheck}
      titre={traduire("Confirmez votre code")}
      description={traduire("Le propriétaire ou un gérant confirme avec son code à 6 chiffres.")}
      onFermer={onAnnule}
    >
      <PaveCode {...pave} longueur={LONGUEUR_PIN} />
      <p role="alert" className="mt-4 min-h-5 text-center text-petit text-danger">
        {erreur}
      </p>
    </Fenetre>
  );
}
