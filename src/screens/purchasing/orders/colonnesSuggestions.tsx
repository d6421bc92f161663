/*
 * Defines the columns of the table of reorder suggestions, the last of which becomes an input for
 * a person who may order. Typed quantities live in a zustand store given by the caller, keyed by
 * article id, and not in the rows. The column definitions therefore do not depend on what is
 * typed: the quantity cell subscribes to the store and writes back to it by itself.
 */
import { useStore } from "zustand";
import type { StoreApi } from "zustand/vanilla";
import { traduire } from "@/core/i18n/traduire";
import { formaterNombre } from "@/core/settings/nombres";
import type { PropositionReappro } from "@/domain/purchasing/analyseStock";
import {
  type ChoixSuggestions,
  quantiteSaisie,
  texteJoursRestants,
  URGENCES_SUGGESTION,
} from "@/domain/purchasing/suggestions";
import { quantiteEnStock, texteQuantiteLot, uniteAccordee } from "@/domain/stock/unites";
import { Pastille } from "@/ui/blocks/Pastille";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import type { Colonne } from "@/ui/table/colonnes";

export type EtatChoix = StoreApi<ChoixSuggestions>;

/** `commande`: whether the person may order, and so choose how much. */
export const colonnesSuggestions = (
  choix: EtatChoix,
  commande: boolean,
): readonly Colonne<PropositionReappro>[] => [
  {
    cle: "article",
    titre: traduire("Article"),
    cellule: ({ analyse, urgence }) => {
      const { libelle, ton } = URGENCES_SUGGESTION[urgence];
      return (
        <span className="flex flex-wrap items-center gap-x-2.5 gap-y-1 py-1">
          {analyse.etat.article.nom}
          <Pastille ton={ton}>{libelle}</Pastille>
        </span>
      );
    },
  },
  {
    cle: "stock",
    titre: traduire("En stock"),
    // Negative stock is coloured like empty stock, since both fail the `> 0` test.
    cellule: ({ analyse: { etat } }) => (
      <span className={etat.quantite > 0 ? undefined : "text-danger"}>{quantiteEnStock(etat)}</span>
    ),
    droite: true,
    largeur: 8.5,
  },
  {
    cle: "sorties",
    titre: traduire("Sorties / jour"),
    // Keeps one decimal: 2.34 a day becomes 23.4, then 23, then 2.3. A very slow article at 0.04
    // shows as 0.
    cellule: ({ analyse }) => formaterNombre(Math.round(analyse.sortiesJour * 10) / 10),
    droite: true,
    largeur: 7.5,
    carte: "absente",
  },
  {
    cle: "couverture",
    titre: traduire("Jours de stock"),
    cellule: ({ analyse }) => texteJoursRestants(analyse.couverture),
    droite: true,
    largeur: 8,
  },
  {
    cle: "enCommande",
    titre: traduire("En commande"),
    // With nothing on order this yields `false`, which React leaves blank; returning the number
    // itself would print a 0.
    cellule: ({ enCommande }) => enCommande > 0 && formaterNombre(enCommande),
    droite: true,
    largeur: 7.5,
    carte: "absente",
  },
  {
    cle: "quantite",
    titre: traduire("À commander"),
    // Without the right to order, the cell shows the proposed quantity as text and does not read
    // the store.
    cellule: (suggestion) =>
      commande ? (
        <Quantite suggestion={suggestion} choix={choix} />
      ) : (
        texteQuantiteLot(suggestion.quantite, suggestion.analyse.etat.article)
      ),
    droite: true,
    largeur: 14.5,
    carte: "valeur",
  },
];

/**
 * Edits one article's quantity. Every change copies the map before setting the entry, so the store
 * gets a new reference and the old state stays untouched. The entry also keeps the quantity on
 * order at the time of typing, next to the typed one.
 */
function Quantite({ suggestion, choix }: { suggestion: PropositionReappro; choix: EtatChoix }) {
  const { article } = suggestion.analyse.etat;
  // The selector narrows the store to this row's value, so typing in another row does not redraw
  // this cell while its own result stays the same.
  const saisie = useStore(choix, (etat) => quantiteSaisie(suggestion, etat));
  // `??` lets a typed 0 stand. With 24 proposed, no entry gives 24, an entry of 6 gives 6 and an
  // entry of 0 gives 0.
  const voulue = saisie ?? suggestion.quantite;
  return (
    <span className="flex flex-col items-end gap-x-2 gap-y-0.5 py-1 sm:flex-row sm:items-center sm:justify-end">
      <SaisieDecimale
        aria-label={traduire("Quantité à commander de {nom}", { nom: article.nom })}
        placeholder={formaterNombre(suggestion.quantite)}
        valeur={saisie}
        onChange={(quantite) =>
          choix.setState(({ quantites }) => ({
            quantites: new Map(quantites).set(article._id, { quantite, enCommande: suggestion.enCommande }),
          }))
        }
        className="w-24 text-right"
      />
      <span className="text-xs font-normal text-balance text-encre-3 sm:w-22 sm:text-left">
        {article.conditionnement && voulue > 0
          ? texteQuantiteLot(voulue, article)
          : uniteAccordee(article.unite, voulue)}
      </span>
    </span>
  );
}
