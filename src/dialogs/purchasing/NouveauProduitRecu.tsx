/*
 * Opens a form for a product or an article that isn't in the catalogue yet, then gives the new id
 * to the caller. The product form comes first and can switch to the article form; both share the
 * same closing and saving steps.
 */
import { PackagePlus } from "lucide-react";
import { useState } from "react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { FenetreSaisieArticle } from "@/dialogs/articles/FenetreSaisieArticle";
import { FenetreSaisieProduitStock } from "@/dialogs/products/FenetreSaisieProduitStock";
import { Bouton } from "@/ui/blocks/Bouton";
import { rafraichirCatalogue } from "@/writers/catalogue/rafraichirCatalogue";

/** Goods that come for the first time: their form, and back to the delivery that brings them. */
export function NouveauProduitRecu({ onCree }: { onCree: (articleId: string) => void }) {
  // Undefined when no form is open; a single value, so the two can't be open together.
  const [forme, setForme] = useState<"produit" | "article">();
  const suite = {
    livre: true,
    onFermer: () => setForme(undefined),
    onEnregistre: async (articleId: string) => {
      // The catalogue is refreshed before onCree, because the delivery line looks its article up
      // in the local data. If the refresh fails, the data are read again instead.
      await rafraichirCatalogue().catch(relireDonnees);
      onCree(articleId);
    },
  };
  return (
    <>
      <Bouton icone={PackagePlus} onClick={() => setForme("produit")}>
        {traduire("Nouveau produit")}
      </Bouton>
      {forme === "produit" && (
        <FenetreSaisieProduitStock {...suite} onAutreType={() => setForme("article")} />
      )}
      {forme === "article" && (
        <FenetreSaisieArticle {...suite} onEnregistre={({ _id }) => suite.onEnregistre(_id)} />
      )}
    </>
  );
}
