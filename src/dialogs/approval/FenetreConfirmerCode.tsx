/*
 * Shows a keypad in a window and trades the typed code for a management session on the server,
 * then tells the caller to go on. Closing the window calls `onAnnuler` instead.
 */
import { ShieldCheck } from "lucide-react";
import { useUtilisateur } from "@/core/access/session";
import { ouvrirSessionGestion } from "@/core/device/apiGestion";
import { sansTarder } from "@/core/device/appelServeur";
import { traduire } from "@/core/i18n/traduire";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { PaveCode } from "@/ui/forms/PaveCode";
import { useSaisieCode } from "@/ui/forms/useSaisieCode";

interface Proprietes {
  onConfirmer: () => void;
  onAnnuler: () => void;
}

/** Asks the signed-in person for their code and opens the management session that the server wants. */
export function FenetreConfirmerCode({ onConfirmer, onAnnuler }: Proprietes) {
  const utilisateur = useUtilisateur();
  const { erreur, pave } = useSaisieCode(async (code) => {
    // With nobody signed in there is no id to open a session for: the code is dropped and
    // `onConfirmer` is not called.
    if (!utilisateur) return;
    // Must be awaited before `onConfirmer`: a failed opening throws here, so the caller goes on
    // only once the session is open.
    await sansTarder(ouvrirSessionGestion(utilisateur._id, code));
    onConfirmer();
  });

  return (
    <Fenetre titre={traduire("Confirmez votre code")} icone={ShieldCheck} onFermer={onAnnuler}>
      <p className="mb-5 text-center text-encre-2">
        {traduire(
          "Les modifications du menu et de l'équipe sont enregistrées en ligne, pour tous les postes de l'établissement.",
        )}
      </p>
      <PaveCode {...pave} />
      <p role="alert" className="mt-4 min-h-5 text-center text-petit text-danger">
        {erreur}
      </p>
    </Fenetre>
  );
}
