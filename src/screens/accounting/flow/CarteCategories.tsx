/*
 * Draws one card that splits an amount of money by category and adds the total of the same
 * entries, or a short text when there is no category. It holds no state: the parent passes the
 * entries and the chosen category, and a press on a part hands its key back to the parent, which
 * decides what the choice changes.
 */
import { sommeMontants } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { CATEGORIES_FLUX, type CategorieFlux, type TotauxFlux } from "@/domain/accounting/flux";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { TexteVide } from "@/ui/blocks/EtatVide";
import type { Icone } from "@/ui/theme/classes";
import { PartsMontants } from "../PartsMontants";

interface Proprietes {
  titre: string;
  sousTitre: string;
  icone: Icone;
  categories: TotauxFlux["categories"];
  /**
   * The parent gives the same choice to more than one card, so it may name a category that is not
   * among the parts of this one.
   */
  choisie: CategorieFlux | undefined;
  onChoisir: (categorie: CategorieFlux) => void;
}

/** What money came from, or went to. A press on a part shows its lines. */
export const CarteCategories = ({ titre, sousTitre, icone, categories, choisie, onChoisir }: Proprietes) => (
  <CadreCarte className="min-w-0 overflow-hidden">
    <EnteteCarte icone={icone} titre={titre} sousTitre={sousTitre} />
    {categories.length ? (
      <PartsMontants
        parts={categories.map(({ categorie, montant }) => ({
          cle: categorie,
          libelle: CATEGORIES_FLUX[categorie].libelle,
          montant,
        }))}
        total={{ libelle: traduire("Total"), montant: sommeMontants(categories) }}
        choisie={choisie}
        onChoisir={(cle) => onChoisir(cle as CategorieFlux)}
      />
    ) : (
      <TexteVide>{traduire("Rien sur la période.")}</TexteVide>
    )}
  </CadreCarte>
);
