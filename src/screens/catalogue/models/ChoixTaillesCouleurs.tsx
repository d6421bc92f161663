/*
 * Lets the user choose the sizes and colours of a clothing model inside a form. Both choices read
 * and write one dimension of the entry through `useDimension`, and each change goes through
 * `redimensionner` before it reaches the form. Ready-made options, removable chips and a free text
 * field all work on the same list of names: each computes the next full list and passes it to
 * `changer`.
 */
import { Plus, X } from "lucide-react";
import { type KeyboardEvent, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { PastilleCouleur } from "@/dialogs/articles/PastilleCouleur";
import { COULEURS_VETEMENTS, dedoublonnerNoms, GRILLES_TAILLES } from "@/domain/catalogue/variantes";
import { redimensionner, type SaisieModele } from "@/domain/stock/modeleSaisi";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { vaEnregistrer } from "@/ui/forms/vaEnregistrer";

type Dimension = "tailles" | "couleurs";

function useDimension(de: Formulaire<SaisieModele>, dimension: Dimension) {
  const valeurs = useValeurs(de, (saisie) => saisie[dimension]);
  // Reads the form's values at the moment of the change, not those of the last render, so a change
  // made in between isn't overwritten.
  const changer = (suivantes: readonly string[]) =>
    de.changer(redimensionner(de.etat.getState().valeurs, { [dimension]: suivantes }));
  return [valeurs, changer] as const;
}

export function ChoixTailles({ de }: { de: Formulaire<SaisieModele> }) {
  const [tailles, changer] = useDimension(de, "tailles");
  // No chosen grid is stored: it is recognised by comparing the sizes, order included. Adding or
  // removing one size from a grid is therefore enough to unlight its button, unless the result
  // matches another grid.
  const grille = GRILLES_TAILLES.find((une) => une.tailles.join() === tailles.join());
  return (
    <ChampDe de={de} nom="tailles" libelle={traduire("Tailles courantes")} groupe>
      {() => (
        <div className="flex flex-col gap-3">
          <ChoixRapides
            options={GRILLES_TAILLES.map(({ id, nom }) => ({ libelle: nom, valeur: id }))}
            actif={grille?.id}
            onChoisir={(id) => changer(GRILLES_TAILLES.find((une) => une.id === id)?.tailles ?? [])}
          />
          <PucesValeurs valeurs={tailles} onChange={changer} />
          <AjoutValeurs
            libelle={traduire("Ajouter une taille")}
            placeholder={traduire("Autre taille (ex. : 50, ou 3XL, 4XL)")}
            valeurs={tailles}
            onChange={changer}
          />
        </div>
      )}
    </ChampDe>
  );
}

/**
 * Ignores case, so a colour typed in small letters is still recognised as the ready-made one.
 */
const memeCouleur = (nom: string) => (autre: string) => autre.toLowerCase() === nom.toLowerCase();

export function ChoixCouleurs({ de }: { de: Formulaire<SaisieModele> }) {
  const [couleurs, changer] = useDimension(de, "couleurs");
  // Colours without a ready-made button, shown as chips instead. The chips know only this part, so
  // their change is merged back: a colour leaves the full list only if it was among these and is
  // no longer kept, and the ready-made ones stay in place.
  const autres = couleurs.filter(
    (couleur) => !COULEURS_VETEMENTS.some(({ nom }) => memeCouleur(nom)(couleur)),
  );
  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap gap-2">
        {COULEURS_VETEMENTS.map(({ nom }) => {
          // Compared without case, as is the removal below, so a click on a lit button takes out
          // the colour however it was written.
          const choisie = couleurs.some(memeCouleur(nom));
          return (
            <button
              key={nom}
              type="button"
              aria-pressed={choisie}
              onClick={() =>
                changer(
                  choisie ? couleurs.filter((couleur) => !memeCouleur(nom)(couleur)) : [...couleurs, nom],
                )
              }
              className="choix flex h-10 items-center gap-2 px-3"
            >
              <PastilleCouleur couleur={nom} />
              {nom}
            </button>
          );
        })}
      </div>
      <PucesValeurs
        valeurs={autres}
        onChange={(gardees) =>
          changer(couleurs.filter((couleur) => !autres.includes(couleur) || gardees.includes(couleur)))
        }
        couleurs
      />
      <AjoutValeurs
        libelle={traduire("Ajouter une couleur")}
        placeholder={traduire("Autre couleur ou motif (ex. : Bordeaux, Kente)")}
        valeurs={couleurs}
        onChange={changer}
      />
    </div>
  );
}

interface ProprietesValeurs {
  valeurs: readonly string[];
  onChange: (valeurs: readonly string[]) => void;
}

/**
 * Each value is the key of its chip and what removal compares, so the list must hold no
 * duplicates. With `couleurs`, a swatch comes before the name.
 */
const PucesValeurs = ({ valeurs, onChange, couleurs }: ProprietesValeurs & { couleurs?: boolean }) => (
  <ul className="flex flex-wrap gap-2 empty:hidden">
    {valeurs.map((valeur) => (
      <li key={valeur} className="flex items-center rounded-full bg-surface-2 pl-3.5 text-petit font-medium">
        {couleurs && <PastilleCouleur couleur={valeur} className="mr-2 size-4" />}
        {valeur}
        <BoutonIcone
          icone={X}
          libelle={traduire("Retirer {nom}", { nom: valeur })}
          onClick={() => onChange(valeurs.filter((autre) => autre !== valeur))}
        />
      </li>
    ))}
  </ul>
);

interface ProprietesAjout extends ProprietesValeurs {
  libelle: string;
  placeholder: string;
}

/** Several at once, with commas between them. */
function AjoutValeurs({ libelle, placeholder, valeurs, onChange }: ProprietesAjout) {
  const [texte, setTexte] = useState("");
  const ajouter = () => {
    // Existing and new names go through `dedoublonnerNoms` together, so a repeat of a size already
    // there is caught as well. With S and M chosen, "L, XL" is cut at the comma and passed on as
    // S, M, "L" and " XL", the space still in place.
    onChange(dedoublonnerNoms([...valeurs, ...texte.split(",")]));
    setTexte("");
  };
  const toucher = (evenement: KeyboardEvent) => {
    // With nothing typed, Enter keeps its usual effect in the form. With text, it adds the values
    // instead.
    if (evenement.key !== "Enter" || !texte.trim()) return;
    // The form isn't finished for that.
    evenement.preventDefault();
    ajouter();
  };
  // Text still waiting in the field is also added when the focus leaves it, provided
  // `vaEnregistrer` accepts the event, so a value typed just before saving isn't lost.
  return (
    <span className="flex max-w-md gap-2">
      <SaisieTexte
        aria-label={libelle}
        placeholder={placeholder}
        valeur={texte}
        onChange={setTexte}
        onKeyDown={toucher}
        onBlur={(evenement) => texte.trim() && vaEnregistrer(evenement) && ajouter()}
        maxLength={60}
        className="min-w-0 flex-1"
      />
      <Bouton icone={Plus} disabled={!texte.trim()} onClick={ajouter}>
        {traduire("Ajouter")}
      </Bouton>
    </span>
  );
}
