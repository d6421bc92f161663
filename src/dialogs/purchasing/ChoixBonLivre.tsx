/*
 * Lists the awaited orders in a dropdown and carries the chosen one into the delivery form it is
 * given. The orders are read from the local data, and a choice either joins what was already typed
 * or replaces the form's values with those of the order.
 */
import { useState } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { dateCourteCloture } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { bonsAttendus, type ReceptionSaisie, valeursReception } from "./receptionSaisie";

/** The order that a delivery answers: it fills the form, but for what was already typed. */
export function ChoixBonLivre({ de }: { de: Formulaire<ReceptionSaisie> }) {
  // Computed on mount only, so the options stay the same while the form is open, even when the
  // local data changes.
  const [attendus] = useState(() => bonsAttendus(donneesLocales.getState()));
  if (!attendus.length) return null;
  const choisir = (id: string) => {
    // The option without an order matches no id, so bon is undefined and valeursReception is
    // called without one.
    const bon = attendus.find((etat) => etat.bon._id === id);
    const livraison = valeursReception(bon);
    const { fournisseur } = de.etat.getState().valeurs;
    // On an edited form only the order changes, and the supplier if it was blank; typed lines are
    // kept. An untouched form is handed all of livraison.
    if (de.estModifie()) de.changer({ bon, fournisseur: fournisseur.trim() || livraison.fournisseur });
    else de.reprendre(livraison);
  };
  return (
    <ChampDe de={de} nom="bon" libelle={traduire("Bon de commande")}>
      {({ valeur }) => (
        <SaisieListe valeur={valeur?.bon._id ?? ""} onChange={choisir}>
          <option value="">{traduire("Sans bon de commande")}</option>
          {attendus.map(({ bon: { _id, fournisseur, numero, livraison } }) => (
            <option key={_id} value={_id}>
              {joindre(fournisseur, livraison && dateCourteCloture(livraison), numero)}
            </option>
          ))}
        </SaisieListe>
      )}
    </ChampDe>
  );
}
