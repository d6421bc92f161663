/*
 * Shows the day's treasury movements made outside the tills and opens the window for adding one.
 * The rows come from the caller and are rendered as given, with no sorting or filtering; the only
 * state held here is whether the window is open. Saving is left to that window, so a new movement
 * appears once the caller passes an updated list.
 */
import { ArrowLeftRight, Plus } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Jour } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { comptesMouvement, LIBELLES_NATURES_TRESORERIE } from "@/domain/till/mouvementsTresorerie";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Montant } from "@/ui/blocks/Montant";
import { FenetreMouvementTresorerie } from "./FenetreMouvementTresorerie";

interface Proprietes {
  jour: Jour;
  /**
   * Not used by the card itself: it is passed to the window next to the day on show, which may be
   * an earlier one.
   */
  aujourdhui: Jour;
  mouvements: readonly MouvementTresorerie[];
  /**
   * Governs the "Ajouter" button. Without it the card is a plain list, as nothing in the rows can
   * be edited.
   */
  modifiable: boolean;
}

/** Money that moved outside of the tills. */
export function CarteMouvements({ jour, aujourdhui, mouvements, modifiable }: Proprietes) {
  const listes = useListes();
  // The window is mounted while this is true and removed when it closes, so any state it keeps
  // starts afresh at each opening instead of carrying over an abandoned entry.
  const [ajout, setAjout] = useState(false);
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={ArrowLeftRight}
        titre={traduire("Entrées et sorties justifiées")}
        sousTitre={traduire(
          "Remise en banque, retrait Mobile Money, frais, dépense payée hors caisse, apport…",
        )}
        actions={
          modifiable && (
            <Bouton icone={Plus} onClick={() => setAjout(true)}>
              {traduire("Ajouter")}
            </Bouton>
          )
        }
      />
      {mouvements.length === 0 ? (
        <p className="px-4 py-3 text-petit text-encre-3">
          {traduire("Aucun mouvement hors des caisses pour cette journée.")}
        </p>
      ) : (
        <ul className="divide-y divide-trait">
          {mouvements.map((mouvement) => {
            // The nature selects the heading, which is joined with the accounts derived from the
            // whole movement. The second line gathers the reason, the document reference and the
            // author's name; a missing or empty reference leaves out the word "Pièce" as well, so
            // that no label stands without its value.
            const { _id, nature, montant, motif, piece, parId } = mouvement;
            return (
              <li key={_id} className="flex items-start justify-between gap-3 px-4 py-3">
                <div className="min-w-0">
                  <p className="text-sm font-medium">
                    {joindre(LIBELLES_NATURES_TRESORERIE[nature], comptesMouvement(mouvement))}
                  </p>
                  <p className="text-petit text-encre-2 wrap-anywhere">
                    {joindre(
                      motif,
                      piece && traduire("Pièce {piece}", { piece }),
                      nomUtilisateur(listes, parId),
                    )}
                  </p>
                </div>
                <Montant valeur={montant} className="text-sm font-semibold" />
              </li>
            );
          })}
        </ul>
      )}
      {ajout && (
        <FenetreMouvementTresorerie jour={jour} aujourdhui={aujourdhui} onFermer={() => setAjout(false)} />
      )}
    </CadreCarte>
  );
}
