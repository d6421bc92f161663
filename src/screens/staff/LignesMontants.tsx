/*
 * Edits a list of rows, each some words and an amount, that belongs to the caller. It keeps no
 * copy: adding, typing and removing each build a new array for `onChange`, and the screen follows
 * once the caller hands it back as `valeur`.
 */
import { Plus, Trash2 } from "lucide-react";
import type { ReactNode } from "react";
import type { LibelleMontant } from "@/core/data/documents/personnel";
import { traduire } from "@/core/i18n/traduire";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Saisie } from "@/ui/forms/Saisie";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";

interface Proprietes {
  titre: ReactNode;
  /** Shown while there is no row. */
  aide: string;
  /**
   * Placeholder of the field of words, the same in each row.
   */
  exemple: string;
  /** Accessible name of the field of words. */
  libelle?: string;
  valeur: readonly LibelleMontant[];
  onChange: (lignes: LibelleMontant[]) => void;
}

/** Amounts with their words: bonuses, deductions. */
export function LignesMontants({
  titre,
  aide,
  exemple,
  libelle: nom = traduire("Libellé"),
  valeur,
  onChange,
}: Proprietes) {
  // Rows have no id, so their position tells them apart. With three rows, `changer(1, { montant:
  // 50 })` copies row 1 with its words kept and passes rows 0 and 2 on as the same objects;
  // `valeur` itself is never mutated.
  const changer = (rang: number, changement: Partial<LibelleMontant>) =>
    onChange(valeur.map((ligne, i) => (i === rang ? { ...ligne, ...changement } : ligne)));
  // A new row starts with no words and 0, which is what `autoFocus` tests: the cursor goes to it
  // as it mounts. The key is the position and not the words, otherwise each letter typed would
  // remount the row and lose the focus.
  return (
    <div>
      <div className="flex items-center justify-between gap-2">
        <span className="text-sm font-medium">{titre}</span>
        <Bouton
          taille="sm"
          variante="fantome"
          icone={Plus}
          onClick={() => onChange([...valeur, { libelle: "", montant: 0 }])}
        >
          {traduire("Ajouter")}
        </Bouton>
      </div>
      {valeur.length === 0 && <p className="text-xs text-encre-3">{aide}</p>}
      <div className="flex flex-col gap-2">
        {valeur.map(({ libelle, montant }, rang) => (
          <div key={rang} className="flex items-center gap-2">
            <Saisie
              aria-label={nom}
              value={libelle}
              onChange={({ target }) => changer(rang, { libelle: target.value })}
              maxLength={60}
              placeholder={exemple}
              autoComplete="off"
              autoFocus={!libelle && !montant}
              className="flex-[2_1_8rem]"
            />
            <SaisieSomme
              aria-label={traduire("Montant")}
              valeur={montant}
              onChange={(somme) => changer(rang, { montant: somme })}
              className="flex-[1_1_7rem]"
            />
            <BoutonIcone
              icone={Trash2}
              libelle={traduire("Retirer")}
              onClick={() => onChange(valeur.filter((_, i) => i !== rang))}
            />
          </div>
        ))}
      </div>
    </div>
  );
}
