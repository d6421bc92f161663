/*
 * Edits a list of stays, each a number of hours with a price. The component is controlled: it
 * keeps no copy of the list, and each change hands a new array to the parent, which passes it back
 * as the value. The choices offered keep a length from being used twice. PrixHeure replaces the
 * whole list at once from an hourly price.
 */
import { Plus, X } from "lucide-react";
import { useState } from "react";
import type { Passage } from "@/core/data/documents/catalogue";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { HEURES_PASSAGE } from "@/domain/bookings/chambres";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Champ } from "@/ui/forms/Champ";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";

interface Proprietes {
  valeur: readonly Passage[];
  onChange: (passages: Passage[]) => void;
}

/** Stays of some hours, each length at its price. */
export function SaisiePassages({ valeur: passages, onChange }: Proprietes) {
  // The stay to change is found by object identity, so it must come from the current array. The
  // others are passed on as they are.
  const changer = (ancien: Passage, changement: Partial<Passage>) =>
    onChange(passages.map((passage) => (passage === ancien ? { ...passage, ...changement } : passage)));
  // Lengths not yet in the list. If 1 h and 3 h are taken, neither is here, and both are disabled
  // in the other rows.
  const libres = HEURES_PASSAGE.filter((heures) => !passages.some((passage) => passage.heures === heures));
  // The first free length is the one the add button proposes, at a price of 0. When all are taken
  // this is undefined and the button disappears.
  const [libre] = libres;
  // The position is noted before sorting and serves as React key, so a row keeps its inputs when a
  // new length moves it. From 3 h, 1 h the rows show 1 h (key 1) then 3 h (key 0); turning 1 h
  // into 6 h swaps them but not their keys. The map also spares the parent's array from the sort.
  const lignes = passages
    .map((passage, rang) => ({ passage, rang }))
    .sort((a, b) => a.passage.heures - b.passage.heures);
  return (
    <div className="flex flex-col gap-3">
      {lignes.map(({ passage, rang }) => {
        // The row's own length is not free, yet it must stay enabled in its own list. The list
        // gives back text, hence the conversion to a number before hours are compared strictly.
        const { heures, prix } = passage;
        return (
          <div key={rang} className="flex items-center gap-2">
            <ListeDeroulante
              aria-label={traduire("Durée du passage")}
              value={heures}
              onChange={({ target }) => changer(passage, { heures: Number(target.value) })}
              className="w-32 shrink-0"
            >
              {HEURES_PASSAGE.map((n) => (
                <option key={n} value={n} disabled={n !== heures && !libres.includes(n)}>
                  {traduirePluriel(n, "{n} heure", "{n} heures")}
                </option>
              ))}
            </ListeDeroulante>
            <SaisieSomme
              aria-label={traduire("Prix du passage de {heures} h", { heures })}
              valeur={prix}
              onChange={(montant) => changer(passage, { prix: montant })}
              className="min-w-0 flex-1"
            />
            <BoutonIcone
              icone={X}
              libelle={traduire("Retirer le passage de {heures} h", { heures })}
              onClick={() => onChange(passages.filter((autre) => autre !== passage))}
            />
          </div>
        );
      })}
      {libre && (
        <Bouton
          icone={Plus}
          taille="sm"
          onClick={() => onChange([...passages, { heures: libre, prix: 0 }])}
          className="self-start"
        >
          {traduire("Ajouter une durée")}
        </Bouton>
      )}
      <PrixHeure onRemplir={onChange} />
    </div>
  );
}

/** Makes all lengths from one price, to be adjusted afterwards. */
function PrixHeure({ onRemplir }: { onRemplir: (passages: Passage[]) => void }) {
  // Local to this block and not part of the stays. At 0 the fill button is disabled.
  const [prixHeure, setPrixHeure] = useState(0);
  // Filling discards the stays entered so far and makes one for each length offered, priced in
  // proportion: at 10 an hour, 3 h gets 30.
  return (
    <Champ
      groupe
      libelle={traduire("Prix de l’heure")}
      aide={traduire("Puis ajustez les prix (moins cher à l’heure pour les longues durées, par exemple).")}
    >
      <div className="flex flex-wrap gap-2">
        <SaisieSomme
          aria-label={traduire("Prix de l’heure")}
          valeur={prixHeure}
          onChange={setPrixHeure}
          className="flex-[1_1_8rem]"
        />
        <Bouton
          disabled={!prixHeure}
          onClick={() => onRemplir(HEURES_PASSAGE.map((heures) => ({ heures, prix: heures * prixHeure })))}
        >
          {traduire("Remplir de 1 h à 12 h")}
        </Bouton>
      </div>
    </Champ>
  );
}
