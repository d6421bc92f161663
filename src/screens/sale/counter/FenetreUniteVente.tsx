/*
 * Asks whether a product is sold by the piece or as one of its packs, then puts the choice in the
 * cart. Both paths go through ajouterAuPanier but treat the window differently: a piece closes it
 * before adding, a pack closes it after a successful add.
 */
import type { Produit, UniteVente } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { usePrixDuMoment } from "@/dialogs/articles/contextePrix";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { ajouterAuPanier } from "./ajouterAuPanier";
import { etatVente, fermerFenetre } from "./etatVente";

interface ProprietesChoix {
  nom: string;
  /**
   * For a pack, the number of pieces and the rounded price of one: 12 pieces at 5000 show 417
   * each. The rounding is for display; the pack keeps its price of 5000.
   */
  detail?: string;
  prix: number;
  onClick: () => void;
}

const Choix = ({ nom, detail, prix, onClick }: ProprietesChoix) => (
  <button
    type="button"
    onClick={onClick}
    className="flex min-h-16 w-full items-center justify-between gap-4 rounded-xl border border-trait-fort/70 px-4 py-3 text-left transition-colors hover:border-laiton hover:bg-laiton/5 sombre:border-trait"
  >
    <span className="min-w-0">
      <span className="block text-titre font-medium">{nom}</span>
      {detail && <span className="chiffres block text-xs text-encre-3">{detail}</span>}
    </span>
    <Montant valeur={prix} className="shrink-0 text-lg font-semibold" />
  </button>
);

/** Stays open while the stock refuses the pack: the customer may take single pieces. */
function vendreUnite(produit: Produit, unite: UniteVente): void {
  // Remembers which window was open before the add. If adding has put another one in its place,
  // the comparison fails and that new window is left open.
  const { fenetre } = etatVente.getState();
  if (ajouterAuPanier(produit, { unite }) && etatVente.getState().fenetre === fenetre) fermerFenetre();
}

/** By the piece, or by one of the packs that the product is sold in. */
export function FenetreUniteVente({ produit }: { produit: Produit }) {
  // The price of a single piece at this moment; packs show the price stored on them.
  const prix = usePrixDuMoment()(produit);
  return (
    <Fenetre
      titre={produit.nom}
      description={traduire("Vendre à l’unité ou par lot")}
      onFermer={fermerFenetre}
    >
      <div className="flex flex-col gap-2.5">
        <Choix
          nom={traduire("À l’unité")}
          prix={prix}
          onClick={() => {
            // Closing comes first here, so that a window opened by the add is not closed straight
            // after.
            fermerFenetre();
            ajouterAuPanier(produit);
          }}
        />
        {produit.unitesVente?.map((unite) => (
          <Choix
            key={unite.id}
            nom={unite.nom}
            detail={traduire("{n} articles · {prix} l’article", {
              n: unite.quantite,
              prix: formaterMontant(Math.round(unite.prix / unite.quantite)),
            })}
            prix={unite.prix}
            onClick={() => vendreUnite(produit, unite)}
          />
        ))}
      </div>
    </Fenetre>
  );
}
