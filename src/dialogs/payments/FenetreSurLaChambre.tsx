/*
 * Lists the stays that are present, narrows them while the user types, and hands the picked one to
 * the caller. The typed text is the only state here; the matches are worked out from it again at
 * each render. A stay is picked by pressing its row or with Enter in the search field, and both
 * paths end in `onChoisir`. Picking does not close the window by itself: that is left to the
 * caller.
 */
import { BedDouble } from "lucide-react";
import { useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { sansAccents } from "@/core/settings/textes";
import type { SejourPresent } from "@/domain/bookings/sejoursPresents";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { ChampRecherche } from "@/ui/forms/Saisie";

interface Proprietes {
  presents: readonly SejourPresent[];
  /** A sale is being charged: a further press waits. */
  occupe: boolean;
  /**
   * Not called while `occupe` is true: the rows are disabled and Enter is ignored.
   */
  onChoisir: (sejour: SejourPresent) => void;
  onFermer: () => void;
}

/** The guest on whose bill a sale goes. */
export function FenetreSurLaChambre({ presents, occupe, onChoisir, onFermer }: Proprietes) {
  const [recherche, setRecherche] = useState("");
  // The search and the searched text go through the same folding, or an accent on one side would
  // hide a match. Once `cherche` is empty, `includes` is true for every stay and the whole list
  // shows.
  const cherche = sansAccents(recherche);
  // Room and name form one text with a space between them, so "12 Du" finds Dupont in room 12, but
  // also in room 112.
  const trouves = presents.filter(({ chambre, client }) =>
    sansAccents(`${chambre} ${client.nom}`).includes(cherche),
  );
  // `autres` is empty when there is one match or none, hence the test of both for Enter. Enter
  // also needs a search: with a single guest present and nothing typed, it picks nobody.
  const [seul, ...autres] = trouves;
  return (
    <Fenetre
      titre={traduire("Sur la chambre")}
      description={traduire("La vente rejoint la note du client, réglée à son départ.")}
      icone={BedDouble}
      onFermer={onFermer}
    >
      <ChampRecherche
        valeur={recherche}
        onChange={setRecherche}
        onEntree={() => cherche && seul && !autres.length && !occupe && onChoisir(seul)}
        placeholder={traduire("Chambre ou client")}
      />
      {trouves.length ? (
        <ul className="mt-3 divide-y divide-trait rounded-xl border border-trait">
          {trouves.map((sejour) => (
            <li key={sejour._id}>
              <button
                type="button"
                disabled={occupe}
                onClick={() => onChoisir(sejour)}
                className="flex min-h-14 w-full items-center gap-3 px-3.5 py-2.5 text-left hover:bg-surface-2 focus-visible:-outline-offset-2"
              >
                <b className="chiffres max-w-1/2 min-w-12 text-lg leading-6 wrap-anywhere">
                  {sejour.chambre}
                </b>
                <span className="min-w-0 flex-1 wrap-anywhere">{sejour.client.nom}</span>
                <span className="text-xs text-encre-3">
                  {traduire("départ {date}", {
                    date: formaterDate(sejour.depart, { weekday: "short", day: "numeric" }),
                  })}
                </span>
              </button>
            </li>
          ))}
        </ul>
      ) : (
        <p className="py-6 text-center text-petit text-encre-3">{traduire("Aucun client présent.")}</p>
      )}
    </Fenetre>
  );
}
