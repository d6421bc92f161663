/*
 * Asks for the reason of a refusal, by quick choices or free typing, and hands it to the caller.
 * Choices and field share one piece of state, so a chosen reason fills the field and can still be
 * edited. The form writes nothing itself and keeps no trace of the reason once it is unmounted.
 */
import { ArrowLeft } from "lucide-react";
import { useState } from "react";
import { type TexteStocke, traduire } from "@/core/i18n/traduire";
import { motifAStocker, motifsProposes } from "@/dialogs/approval/motifs";
import { LONGUEUR_MOTIF_REFUS } from "@/domain/service/envoisCaisse";
import { Bouton } from "@/ui/blocks/Bouton";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { Saisie } from "@/ui/forms/Saisie";

interface Proprietes {
  /** Offered as buttons. */
  motifs: readonly TexteStocke[];
  /**
   * Set by the caller while its work runs: it blocks the way back and shows the submit button as
   * loading.
   */
  occupe: boolean;
  onRetour: () => void;
  onRefuser: (motif: string) => void;
}

/** Why an order is refused: whoever sent it reads it. */
export function FormulaireRefus({ motifs, occupe, onRetour, onRefuser }: Proprietes) {
  const [motif, setMotif] = useState("");
  return (
    <form
      className="mt-4 flex flex-col gap-3"
      onSubmit={(evenement) => {
        // Without this the browser would submit the form itself and reload the page.
        evenement.preventDefault();
        // A reason of spaces alone trims to "" and is not sent. The text passes through
        // motifAStocker with the original reasons, not the displayed options, so callers receive
        // the stored form and have to translate it before showing it.
        if (motif.trim()) onRefuser(motifAStocker(motif, motifs));
      }}
    >
      <ChoixRapides options={motifsProposes(motifs)} actif={motif} onChoisir={setMotif} />
      <Saisie
        aria-label={traduire("Motif du refus")}
        placeholder={traduire("Motif du refus")}
        maxLength={LONGUEUR_MOTIF_REFUS}
        value={motif}
        onChange={({ target }) => setMotif(target.value)}
      />
      <div className="flex flex-wrap gap-2 *:grow">
        <Bouton icone={ArrowLeft} disabled={occupe} onClick={onRetour}>
          {traduire("Retour")}
        </Bouton>
        <Bouton
          type="submit"
          variante="destructif"
          chargement={occupe}
          manque={!motif.trim() && traduire("Indiquez un motif.")}
        >
          {traduire("Refuser la commande")}
        </Bouton>
      </div>
    </form>
  );
}
