/*
 * Offers the active suppliers in a drop-down list, with an empty value for none, and leaves the
 * value and its changes to the caller's props.
 */
import type { ComponentProps } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";

/** One of the suppliers in use, by the id of their record, or none. */
export function ListeFournisseurs(proprietes: Omit<ComponentProps<typeof SaisieListe<string>>, "children">) {
  // Selects the stored array and filters it while rendering: a filter inside the selector would
  // return a new array each time, which useStore would take for a change.
  const fournisseurs = useStore(donneesLocales, (donnees) => donnees.fournisseurs);
  return (
    <SaisieListe {...proprietes}>
      <option value="">{traduire("Aucun")}</option>
      {fournisseurs
        .filter(({ actif }) => actif)
        .map(({ _id, nom }) => (
          <option key={_id} value={_id}>
            {nom}
          </option>
        ))}
    </SaisieListe>
  );
}
