/*
 * Frames the form for the opening float in a window. `useOuvertureCaisse` holds the state and the
 * opening itself; this component spreads its form props into the fields and wires the button to
 * them. That button sits in the footer, so it submits through the id of the form.
 */
import { LockOpen } from "lucide-react";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { FormulaireFondCaisse } from "./FormulaireFondCaisse";
import { useOuvertureCaisse } from "./useOuvertureCaisse";

interface Proprietes {
  onFermer: () => void;
  /** In place of `onFermer` once the till is open. */
  onOuverte?: () => void;
}

/**
 * Without `onOuverte`, a successful opening simply closes the window.
 */
export function FenetreOuvertureCaisse({ onFermer, onOuverte = onFermer }: Proprietes) {
  // `manque` and `occupe` go to the submit button, as what is still lacking and as work in
  // progress.
  const { utilisateur, occupe, manque, formulaire } = useOuvertureCaisse(onOuverte);
  // For display only: this time is not passed to the opening.
  const instant = useMaintenant();
  return (
    <Fenetre
      titre={traduire("Ouvrir ma caisse")}
      description={traduire("Comptez la monnaie présente dans le tiroir avant le début du service.")}
      icone={LockOpen}
      onFermer={onFermer}
      pied={
        <>
          <BoutonQuitter onClick={onFermer} />
          <Bouton
            variante="principal"
            manque={manque}
            chargement={occupe}
            type="submit"
            form={formulaire.id}
            className="grow"
          >
            {traduire("Ouvrir la caisse")}
          </Bouton>
        </>
      }
    >
      <FormulaireFondCaisse {...formulaire} />
      <p className="mt-4 text-xs text-encre-3">
        {traduire("Caissier : {nom}", { nom: utilisateur?.nom ?? "" })} ·{" "}
        {traduire("ouverture à {heure}", { heure: formaterHeure(instant) })}
      </p>
    </Fenetre>
  );
}
