/*
 * Lists the products given to it in a table where each can be put under stock tracking. The search
 * text filters them by the rule used for medicines, and the category names are looked up from the
 * list of categories. The toolbar comes ready made from the parent, which also decides what
 * following a product does.
 */
import { useMemo } from "react";
import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { VignetteArticle } from "@/dialogs/articles/VignetteArticle";
import { rechercheMedicament } from "@/domain/catalogue/medicaments";
import { Bouton } from "@/ui/blocks/Bouton";
import type { Colonne } from "@/ui/table/colonnes";
import { IdentiteLigne } from "@/ui/table/IdentiteLigne";
import type { Outils } from "@/ui/table/OutilsTableau";
import { Tableau } from "@/ui/table/Tableau";
import { AucunArticle } from "./AucunArticle";

interface Proprietes {
  produits: readonly Produit[];
  categories: readonly Categorie[];
  recherche: string;
  outils: Outils;
  /**
   * Called with the same id from the row and from its button.
   */
  onSuivre: (produitId: string) => void;
}

const cle = ({ _id }: Produit) => _id;

/** Products of the menu whose sales take nothing from the stock. */
export function ProduitsNonSuivis({ produits, categories, recherche, outils, onSuivre }: Proprietes) {
  // Rebuilt when `categories` or `onSuivre` changes identity, because the cells close over both.
  const colonnes = useMemo((): readonly Colonne<Produit>[] => {
    // Gives `undefined` for a product without a known category. The picture, the category cell and
    // its sort all use this one lookup, so they agree.
    const nomCategorie = ({ categorieId }: Produit) => indexerParId(categories).get(categorieId)?.nom;
    return [
      {
        cle: "produit",
        titre: traduire("Produit"),
        cellule: (produit) => (
          <IdentiteLigne
            image={
              <VignetteArticle
                nom={produit.nom}
                photo={produit.photo}
                teinteDe={produit.categorieId}
                categorie={nomCategorie(produit)}
                className="size-8 rounded-lg"
              />
            }
            nom={produit.nom}
          />
        ),
      },
      {
        cle: "categorie",
        titre: traduire("Catégorie"),
        cellule: nomCategorie,
        tri: nomCategorie,
        carte: "sousTitre",
      },
      {
        cle: "prix",
        titre: traduire("Prix de vente"),
        // Given as a number through `montant`, with no cell of its own, so the formatting is left
        // to the table.
        montant: ({ prix }) => prix,
        largeur: 9,
        carte: "valeur",
      },
      {
        cle: "actions",
        titre: traduire("Actions"),
        cellule: ({ _id }) => (
          <Bouton taille="sm" onClick={() => onSuivre(_id)}>
            {traduire("Suivre le stock")}
          </Bouton>
        ),
        largeur: 10,
        carte: "actions",
      },
    ];
  }, [categories, onSuivre]);
  // `rechercheMedicament` is called once per search text and returns the test applied to each
  // product; `filter` keeps the order of `produits`.
  const trouves = useMemo(() => produits.filter(rechercheMedicament(recherche)), [produits, recherche]);
  return (
    <Tableau
      libelle={traduire("Produits non suivis")}
      outils={outils}
      colonnes={colonnes}
      lignes={trouves}
      cle={cle}
      onOuvrir={({ _id }) => onSuivre(_id)}
      vide={<AucunArticle />}
    />
  );
}
