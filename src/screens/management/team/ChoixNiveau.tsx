/*
 * Shows the levels of one right as a row of radio buttons and reports the one pressed. It keeps no
 * state: the caller holds `valeur` and must give back the new one after `onChange`. The table of
 * levels is exported too, so that other screens can name a level with the same words.
 */
import { Check, KeyRound, X } from "lucide-react";
import type { NiveauDroit } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import { suivreFleches } from "@/ui/blocks/fleches";
import { classes, type Icone, TONS_PASTILLE } from "@/ui/theme/classes";

interface Niveau {
  id: NiveauDroit;
  libelle: string;
  icone: Icone;
  /** When it is the chosen one. */
  classe: string;
}

/**
 * The order here is the order of the buttons. Labels are translated once, when the module loads.
 */
export const NIVEAUX_DROIT: readonly Niveau[] = [
  { id: "oui", libelle: traduire("Oui"), icone: Check, classe: TONS_PASTILLE.succes },
  { id: "gerant", libelle: traduire("Code gérant"), icone: KeyRound, classe: TONS_PASTILLE.alerte },
  { id: "non", libelle: traduire("Non"), icone: X, classe: "bg-surface-3 text-encre ring-trait-fort" },
];

interface Proprietes {
  /** Name of the right. */
  libelle: string;
  /** The manager's code may be asked for. */
  accord: boolean;
  valeur: NiveauDroit;
  onChange: (niveau: NiveauDroit) => void;
}

/**
 * Only the chosen button can be reached with Tab; from there the arrow keys move, and the click on
 * the button `suivreFleches` returns also chooses it. So `valeur` should be one of the levels
 * offered: with `accord` false, "gerant" is left out and "oui" and "non" remain.
 */
export const ChoixNiveau = ({ libelle, accord, valeur, onChange }: Proprietes) => (
  <div
    role="radiogroup"
    aria-label={libelle}
    onKeyDown={(evenement) => suivreFleches(evenement, '[role="radio"]')?.click()}
    className="flex gap-1"
  >
    {NIVEAUX_DROIT.filter(({ id }) => accord || id !== "gerant").map(
      ({ id, libelle: texte, icone: Symbole, classe }) => (
        <button
          key={id}
          type="button"
          role="radio"
          aria-checked={id === valeur}
          tabIndex={id === valeur ? 0 : -1}
          onClick={() => onChange(id)}
          className={classes(
            "flex h-10 items-center gap-1.5 rounded-lg px-3 text-petit font-medium whitespace-nowrap",
            id === valeur
              ? `${classe} ring-1 ring-inset`
              : "text-encre-3 hover:bg-surface-2 hover:text-encre",
          )}
        >
          {id === valeur && <Symbole className="size-4" />}
          {texte}
        </button>
      ),
    )}
  </div>
);
