import { Check } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { Bouton } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";

interface Proprietes {
  libelle: string;
  montant?: number;
  /** Change to give back; nothing when no more was handed over. */
  rendu?: number;
  aide?: string;
  occupe: boolean;
  disabled: boolean;
  onValider: () => void;
}

/** What to give back, in sight whatever the form shows, and the button that takes the money. */
export const PiedPaiement = ({ libelle, montant, rendu, aide, occupe, disabled, onValider }: Proprietes) => (
  <>
    {rendu === undefined ? (
      <span className="chiffres hidden text-petit text-encre-3 empty:hidden sm:block sm:w-76">{aide}</span>
    ) : (
      <div
        role="status"
        className="flex min-h-12 items-center justify-between gap-3 rounded-xl bg-succes/10 px-4 text-succes max-sm:min-h-11 max-sm:basis-full sm:mr-4 sm:w-72"
      >
        <span className="text-sm font-medium">{traduire("Monnaie à rendre")}</span>
        <b className="text-2xl font-bold">
          <Montant valeur={rendu} />
        </b>
      </div>
    )}
    <Bouton
      variante="principal"
      taille="lg"
      icone={Check}
      chargement={occupe}
      disabled={disabled}
      onClick={onValider}
      className="chiffres text-base sm:flex-1 bas:h-12"
    >
      {libelle}
      {montant !== undefined && ` · ${formaterMontant(montant)}`}
    </Bouton>
  </>
);
