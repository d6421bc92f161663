/*
 * Asks how much cash the customer hands over, by a field or by quick choices of the exact amount
 * and likely sums in notes. Both ways call the same `onChange`, and the value lives in the parent,
 * so the field and the marked choice can't disagree.
 */
import { traduire } from "@/core/i18n/traduire";
import { billetsEtPieces } from "@/core/settings/devises";
import { formaterMontant } from "@/core/settings/formats";
import { deviseEtablissement } from "@/core/settings/reglagesEtablissement";
import { montantsSuggeres } from "@/domain/payments/modesPaiement";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { prendLeClavier } from "@/ui/forms/pointeurFin";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  /** What is to be paid. */
  montant: number;
  /**
   * Undefined while nothing has been entered, which is allowed: the field is optional.
   */
  valeur: number | undefined;
  onChange: (valeur: number | undefined) => void;
}

/** Cash that the customer hands over, typed or by the notes that they are likely to give. */
export function SommeRemise({ montant, valeur, onChange }: Proprietes) {
  // Coins are left out, so the suggestions are worked out from the notes of the establishment's
  // currency alone.
  const billets = billetsEtPieces(deviseEtablissement())
    .filter(({ nature }) => nature === "billet")
    .map((billet) => billet.valeur);
  // The exact amount comes first. The filter matters when nothing is to be paid: "Exact" would
  // then offer 0, and if no choice remains, the whole group disappears.
  const options = [
    { libelle: traduire("Exact"), valeur: montant },
    ...montantsSuggeres(montant, billets).map((somme) => ({
      libelle: formaterMontant(somme),
      valeur: somme,
    })),
  ].filter((option) => option.valeur > 0);
  return (
    <>
      <Champ libelle={traduire("Somme remise par le client")}>
        <SaisieMontant
          grand
          autoFocus={prendLeClavier()}
          data-premiere-saisie=""
          placeholder={traduire("Facultatif")}
          valeur={valeur}
          onChange={onChange}
        />
      </Champ>
      {options.length > 0 && (
        <div role="group" aria-label={traduire("Billets reçus")} className="mt-2">
          <ChoixRapides
            options={options}
            actif={valeur || undefined}
            onChoisir={onChange}
            // Two even rows rather than one with a leftover.
            className={classes("*:grow *:px-1.5", options.length > 4 && "*:basis-[30%]")}
          />
        </div>
      )}
    </>
  );
}
