/*
 * Switches between two states of an answer: the pair of buttons to refuse or accept, and the form
 * that asks for a reason. The caller owns the switch and the callbacks, so this component holds no
 * state. Pressing refuse only opens the form; onRefuser runs once a reason is submitted.
 */
import { ChefHat, X } from "lucide-react";
import { type TexteStocke, traduire } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonsDemande } from "./CadreDemande";
import { FormulaireRefus } from "./FormulaireRefus";

interface Proprietes {
  /** The reason of a refusal is being given. */
  refus: boolean;
  /**
   * Called with true by the refuse button and with false by the form's way back, which unmounts
   * the form and drops the text typed in it.
   */
  setRefus: (refus: boolean) => void;
  /** Reasons offered. */
  motifs: readonly TexteStocke[];
  occupe: boolean;
  onRefuser: (motif: string) => void;
  libelleAccepter: string;
  /**
   * When false, only acceptance is disabled; the order can still be refused.
   */
  acceptable: boolean;
  onAccepter: () => void;
}

/** Sends an order to the kitchen, or refuses it with a reason. */
export const ReponseDemande = ({
  refus,
  setRefus,
  motifs,
  occupe,
  onRefuser,
  libelleAccepter,
  acceptable,
  onAccepter,
}: Proprietes) =>
  refus ? (
    <FormulaireRefus motifs={motifs} occupe={occupe} onRetour={() => setRefus(false)} onRefuser={onRefuser} />
  ) : (
    <BoutonsDemande>
      <Bouton variante="danger" icone={X} disabled={occupe} onClick={() => setRefus(true)}>
        {traduire("Refuser")}
      </Bouton>
      <Bouton
        variante="principal"
        icone={ChefHat}
        chargement={occupe}
        disabled={!acceptable}
        onClick={onAccepter}
      >
        {libelleAccepter}
      </Bouton>
    </BoutonsDemande>
  );
