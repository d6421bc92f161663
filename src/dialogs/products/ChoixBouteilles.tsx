/*
 * Lets someone tick bottles of the bar in a searchable list grouped by shelf. The ticked ids
 * belong to the parent: they come in as `valeur`, and each tick sends a whole new list through
 * `onChange`, while only the search text is kept here. Shelves and bottles are flattened into one
 * sequence of lines, which `useListeProgressive` cuts into what is shown and what follows.
 */
import { useMemo, useState } from "react";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { type Bouteille, bouteillesDuBar, type RayonBouteilles, rangerBouteilles } from "./bouteilles";

interface Proprietes {
  /** Ids of the bottles, in the order in which they were ticked. */
  valeur: readonly string[];
  onChange: (ids: readonly string[]) => void;
  diluantId: string | undefined;
}

export function ChoixBouteilles({ valeur, onChange, diluantId }: Proprietes) {
  const { produits, categories } = useListes();
  const [recherche, setRecherche] = useState("");
  // Kept until `valeur` changes: a new Set at each render would also make `lignes` be computed
  // again each time, since it depends on this one.
  const choisies = useMemo(() => new Set(valeur), [valeur]);
  const bouteilles = useMemo(
    () => bouteillesDuBar(produits, categories, diluantId),
    [produits, categories, diluantId],
  );
  // Headings and bottles share one array, each shelf just before its own bottles. The rendering
  // tells them apart by the `bouteilles` key, which a bottle must therefore never have.
  const lignes = useMemo(
    () =>
      rangerBouteilles(bouteilles, choisies, recherche).flatMap((rayon): (RayonBouteilles | Bouteille)[] => [
        rayon,
        ...rayon.bouteilles,
      ]),
    [bouteilles, choisies, recherche],
  );
  const { debut, suite } = useListeProgressive(lignes);
  // Ticking appends and the Set drops repeats at their later place, so the order of ticking
  // survives: [a, b] with [b, c] ticked gives [a, b, c]. Unticking b then leaves [a, c]. Ids
  // outside `celles` stay as they are, even when the search doesn't show them.
  const cocher = (celles: readonly Bouteille[], coche: boolean) => {
    const ids = celles.map(({ id }) => id);
    onChange(coche ? [...new Set([...valeur, ...ids])] : valeur.filter((id) => !ids.includes(id)));
  };
  return (
    <div className="rounded-xl border border-trait">
      <div className="flex items-center gap-3 border-b border-trait p-2">
        <ChampRecherche
          valeur={recherche}
          onChange={setRecherche}
          onTouche={(evenement) => {
            // The form isn't finished for that.
            if (evenement.key === "Enter") evenement.preventDefault();
          }}
          placeholder={traduire("Rechercher une bouteille")}
          className="flex-1"
        />
        <span className="shrink-0 pr-1 text-petit text-encre-2">
          {traduirePluriel(valeur.length, "{n} choisie", "{n} choisies")}
        </span>
      </div>
      {lignes.length ? (
        <ul className="max-h-72 overflow-y-auto p-2">
          {debut.map((ligne) =>
            "bouteilles" in ligne ? (
              <TitreRayon key={`rayon ${ligne.rayon}`} rayon={ligne} choisies={choisies} onCocher={cocher} />
            ) : (
              <li key={ligne.id}>
                <label className="flex min-h-10 cursor-pointer items-center gap-3 rounded-lg px-2 hover:bg-surface-2">
                  <input
                    type="checkbox"
                    checked={choisies.has(ligne.id)}
                    onChange={({ target }) => cocher([ligne], target.checked)}
                    className="case"
                  />
                  <span className="min-w-0 wrap-anywhere">{ligne.nom}</span>
                </label>
              </li>
            ),
          )}
          {suite}
        </ul>
      ) : (
        <TexteVide>{traduire("Aucune bouteille du bar ne correspond.")}</TexteVide>
      )}
    </div>
  );
}

interface ProprietesTitre {
  rayon: RayonBouteilles;
  choisies: ReadonlySet<string>;
  onCocher: (bouteilles: readonly Bouteille[], coche: boolean) => void;
}

function TitreRayon({ rayon: { rayon, bouteilles }, choisies, onCocher }: ProprietesTitre) {
  // A shelf ticked in part counts as not ticked: with two of three bottles chosen, the button
  // ticks the third, and only the next press unticks all three.
  const toutes = bouteilles.every(({ id }) => choisies.has(id));
  return (
    <li className="flex items-center justify-between gap-2 pl-2">
      <span className="text-xs font-semibold text-encre-3">{rayon}</span>
      <Bouton taille="sm" variante="fantome" onClick={() => onCocher(bouteilles, !toutes)}>
        {toutes ? traduire("Tout décocher") : traduire("Tout cocher")}
      </Bouton>
    </li>
  );
}
