import { traduire } from "@/core/i18n/traduire";
import { billetsEtPieces } from "@/core/settings/devises";
import { formaterMontant } from "@/core/settings/formats";
import { deviseEtablissement } from "@/core/settings/reglagesEtablissement";
import { montantsSuggeres } from "@/domain/payments/modesPaiement";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { classes } from "@/ui/theme/classes";
import { classeCible } from "./PaveNumerique";
import type { EtatEncaissement } from "./useEncaissement";

/** A keyboard is at hand: the field may take the focus without calling one up on the screen. */
const clavierPhysique = () => matchMedia("(pointer: fine)").matches;

/** Cash that the customer hands over, typed or by the notes that they are likely to give. */
export function SommeRemise({ formulaire, changer, viser, calcul }: EtatEncaissement) {
  const billets = billetsEtPieces(deviseEtablissement())
    .filter(({ nature }) => nature === "billet")
    .map(({ valeur }) => valeur);
  const options = [
    { libelle: traduire("Exact"), valeur: calcul.base },
    ...montantsSuggeres(calcul.base, billets).map((valeur) => ({ libelle: formaterMontant(valeur), valeur })),
  ].filter(({ valeur }) => valeur > 0);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only follows the focus of its field
    <div onFocus={() => viser("remis")} className={classeCible(formulaire.cible === "remis")}>
      <Champ libelle={traduire("Somme remise par le client")}>
        <SaisieMontant
          grand
          autoFocus={clavierPhysique()}
          placeholder={traduire("Facultatif")}
          valeur={formulaire.remis}
          onChange={(remis) => changer({ remis })}
        />
      </Champ>
      {options.length > 0 && (
        <div role="group" aria-label={traduire("Billets reçus")} className="mt-2">
          <ChoixRapides
            options={options}
            actif={Number(formulaire.remis) || undefined}
            onChoisir={(valeur) => changer({ remis: String(valeur), cible: "remis" })}
            // Two even rows rather than one with a leftover.
            className={classes("*:grow *:px-1.5", options.length > 4 && "*:basis-[30%]")}
          />
        </div>
      )}
    </div>
  );
}
