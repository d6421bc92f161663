/*
 * Builds the tabs above the sale grid and the lists that the tabs and the grid share. OngletsVente
 * reads the catalogue, counts what each tab would show and writes the chosen tab to etatVente.
 * useFavoris ranks the best sellers and keeps the same array while the ranking stands, so that new
 * sale lines alone do not disturb what is built on it.
 */
import { useDeferredValue, useState } from "react";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import type { Forfait, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { OngletsRayons } from "@/dialogs/articles/OngletsRayons";
import { produitsActifs, rayonsVente } from "@/domain/catalogue/rayons";
import { regrouperParModele } from "@/domain/catalogue/variantes";
import { plusVendus } from "@/domain/orders/plusVendus";
import { etatVente } from "./etatVente";

/**
 * Memoised once for the module, so the tabs and the grid go through the same filter.
 */
export const forfaitsActifs = memoriser((forfaits: readonly Forfait[]) =>
  forfaits.filter(({ actif }) => actif),
);

const AUCUN_PRODUIT: readonly Produit[] = [];

/** Fewer would not be worth a tab. */
const MINIMUM_FAVORIS = 4;

/**
 * Takes the two collections it needs instead of the whole store, so that changes elsewhere do not
 * cause a new ranking. The time is read inside and is not an argument: the passing of time alone
 * does not cause one either.
 */
const favorisVente = memoriser(
  (
    lignes: Collections["lignes"],
    annulations: Collections["annulations"],
    actifs: readonly Produit[],
  ): readonly Produit[] => {
    const favoris = plusVendus({ lignes, annulations }, actifs, maintenantServeur());
    // Three best sellers give the empty list and no tab; four give the tab.
    return favoris.length < MINIMUM_FAVORIS ? AUCUN_PRODUIT : favoris;
  },
);

/**
 * Counts entries after grouping by model, because the grid shows a card for each entry and not for
 * each product.
 */
const compterEntrees = memoriser(
  (actifs: readonly Produit[], modeles: Collections["modeles"]) => regrouperParModele(actifs, modeles).length,
);

/** Keeps a list the same object while it holds the same articles in the same order. */
function useMemesArticles(liste: readonly Produit[]): readonly Produit[] {
  const [connue, setConnue] = useState(liste);
  if (connue === liste) return connue;
  // Products are compared by identity. A new array holding the same A, B, C returns the old array;
  // a changed order, or a product replaced by an edited copy, counts as a new list.
  if (connue.length === liste.length && connue.every((produit, i) => produit === liste[i])) return connue;
  // Setting state during a render makes React run the component again at once. It does not loop,
  // because the next pass meets one of the two tests above.
  setConnue(liste);
  return liste;
}

export function useFavoris(actifs: readonly Produit[]) {
  // Counted again once the sale that changed them is out of the way.
  const lignes = useDeferredValue(useStore(donneesLocales, (d) => d.lignes));
  const annulations = useDeferredValue(useStore(donneesLocales, (d) => d.annulations));
  // New lines or cancellations give a new array even when the ranking has not moved; this step
  // hands back the earlier one.
  return useMemesArticles(favorisVente(lignes, annulations, actifs));
}

/** The tabs of the catalogue, hidden while something is searched. */
export function OngletsVente() {
  const [produits, categories, modeles, forfaits] = useStore(
    donneesLocales,
    useShallow((d) => [d.produits, d.categories, d.modeles, d.forfaits] as const),
  );
  const { onglet, sousCategorie } = useStore(
    etatVente,
    useShallow(({ onglet, sousCategorie }) => ({ onglet, sousCategorie })),
  );
  // The selector returns a boolean, so further typing does not redraw the tabs, only the passage
  // between no search and a search. Spaces alone do not count as one.
  const enRecherche = useStore(etatVente, ({ recherche }) => recherche.trim() !== "");
  const actifs = produitsActifs(produits);
  const favoris = useFavoris(actifs);
  // Placed after the hooks, which React needs to be called in the same order at each render.
  if (enRecherche) return null;

  const rayons = rayonsVente(actifs, categories, modeles);
  const nombreForfaits = forfaitsActifs(forfaits).length;
  // The ids "toutes", "favoris" and "forfaits" are the words that listeProduits tests in the grid.
  // An id changed here alone would be taken there for a department. The first count adds packages
  // to grouped products, as that tab shows both: 40 entries and 3 packages give 43.
  return (
    <OngletsRayons
      rayons={rayons}
      avant={[
        { id: "toutes", libelle: traduire("Tout"), compte: compterEntrees(actifs, modeles) + nombreForfaits },
        ...(favoris.length
          ? [
              {
                id: "favoris",
                libelle: traduire("Les plus vendus"),
                compte: regrouperParModele(favoris, modeles).length,
              },
            ]
          : []),
      ]}
      apres={
        nombreForfaits ? [{ id: "forfaits", libelle: traduire("Forfaits"), compte: nombreForfaits }] : []
      }
      valeur={onglet}
      sousCategorie={sousCategorie}
      onChange={(id, sous) => etatVente.setState({ onglet: id, sousCategorie: sous })}
    />
  );
}
