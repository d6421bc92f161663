import { ArrowLeft } from "lucide-react";
import { useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { LONGUEUR_MOTIF_REFUS } from "@/domain/service/envoisCaisse";
import { Bouton } from "@/ui/blocks/Bouton";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { Saisie } from "@/ui/forms/Saisie";

interface Proprietes {
  /** Offered as buttons. */
  motifs: readonly string[];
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
        evenement.preventDefault();
        if (motif.trim()) onRefuser(motif);
      }}
    >
      <ChoixRapides
        options={motifs.map((texte) => ({ libelle: texte, valeur: texte }))}
        actif={motif}
        onChoisir={setMotif}
      />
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
