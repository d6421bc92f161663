/*
 * Shows one day of the week at a time, with tabs to choose it and a button for each person that
 * hands that person and day to the caller. It takes the same properties as the grid, so the parent
 * can swap one for the other. The only state is the chosen day; shifts and edits stay with the
 * parent.
 */
import { useState } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { grouper, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { dateLongueCloture, formatDuree, formaterJour } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { employeActif } from "@/domain/staff/employes";
import { dureeCreneau } from "@/domain/staff/plannings";
import { Bouton } from "@/ui/blocks/Bouton";
import { Onglets } from "@/ui/blocks/Onglets";
import { IdentiteLigne } from "@/ui/table/IdentiteLigne";
import type { ProprietesSemaine } from "./GrilleSemaine";

/** The same a day at a time, for a phone. */
export function JoursSemaine({ employes, jours, aujourdhui, creneaux, onOuvrir }: ProprietesSemaine) {
  // Starts on today even when the week shown does not contain it; the next line settles which day
  // is really displayed.
  const [choisi, setChoisi] = useState<Jour>(aujourdhui);
  // The choice is checked against the week on each render instead of being reset. With today a
  // Wednesday and another week passed in, no day matches and the first of that week is shown;
  // coming back to the first week finds Wednesday again. The list of days must not be empty.
  const jour = jours.find((un) => un === choisi) ?? jours[0]!;
  const parEmploye = grouper(creneaux, ({ employeId }) => employeId);
  return (
    <>
      <div className="border-b border-trait p-2">
        <Onglets
          libelle={traduire("Choisir la journée")}
          valeur={jour}
          onChange={setChoisi}
          options={jours.map((id) => ({
            id,
            libelle: formaterJour(id, { weekday: "short", day: "numeric" }),
          }))}
        />
      </div>
      <ul className="divide-y divide-trait">
        {employes.map((employe) => {
          const { id: employeId, nom, poste } = employe;
          // Holds the person's shifts of the whole week: the hours beside the name are the week's
          // total, while the button shows the chosen day alone. Without shifts the total is left
          // out and only the post remains.
          const siens = parEmploye.get(employeId) ?? [];
          const creneau = siens.find((un) => un.jour === jour);
          const actif = employeActif(employe, jour);
          return (
            <li key={employeId} className="flex items-center gap-2 px-3 py-1">
              <div className="min-w-0 flex-1 text-sm font-medium">
                <IdentiteLigne
                  nom={nom}
                  detail={joindre(siens.length > 0 && formatDuree(sommeDe(siens, dureeCreneau)), poste)}
                />
              </div>
              <Bouton
                disabled={!actif}
                onClick={() => onOuvrir({ employeId, jour })}
                className="w-36 shrink-0"
              >
                <span className="sr-only">
                  {traduire("{nom}, {jour}", { nom, jour: dateLongueCloture(jour) })}
                </span>
                {creneau ? (
                  <span className="chiffres min-w-0 leading-4">
                    {`${creneau.debut}–${creneau.fin}`}
                    {creneau.poste && (
                      <span className="block truncate text-xs text-encre-3">{creneau.poste}</span>
                    )}
                  </span>
                ) : (
                  actif && "+"
                )}
              </Bouton>
            </li>
          );
        })}
      </ul>
    </>
  );
}
