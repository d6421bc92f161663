/*
 * Shows the card from which a cashier opens a till, with the form for the opening cash and the
 * button that submits it. The state and the submission come from `useOuvertureCaisse`; this
 * component only lays them out.
 */
import { LockOpen } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { FormulaireFondCaisse } from "@/dialogs/till/FormulaireFondCaisse";
import { useOuvertureCaisse } from "@/dialogs/till/useOuvertureCaisse";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";

/** In place of the till while it is closed. */
export function OuvertureCaisse() {
  // `formulaire` is spread into the form and its `id` is reused on the button. The button sits
  // outside the form component, so that shared id is what makes it submit the form.
  const { utilisateur, occupe, manque, formulaire } = useOuvertureCaisse();
  return (
    <CadreCarte className="p-5">
      <h1 className="titre-page">{traduire("Ouvrir ma caisse")}</h1>
      <p className="mt-0.5 mb-4 text-encre-3">
        {traduire("Comptez la monnaie présente dans le tiroir avant le début du service.")}
      </p>
      <FormulaireFondCaisse {...formulaire} />
      <div className="mt-5 flex flex-col gap-2">
        <Bouton
          variante="principal"
          taille="lg"
          icone={LockOpen}
          manque={manque}
          chargement={occupe}
          type="submit"
          form={formulaire.id}
        >
          {traduire("Ouvrir la caisse")}
        </Bouton>
      </div>
      <p className="mt-3 text-center text-xs text-encre-3">
        {traduire("Caissier : {nom}", { nom: utilisateur?.nom ?? "" })}
      </p>
    </CadreCarte>
  );
}
