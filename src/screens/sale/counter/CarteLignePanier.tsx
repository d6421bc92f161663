import { Minus, Pencil, Plus, Trash2, X } from "lucide-react";
import { memo, type ReactNode } from "react";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { VignetteLigne } from "@/dialogs/articles/VignetteArticle";
import { libellePrixUnite, uniteMesure } from "@/domain/catalogue/mesures";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { texteOptions } from "@/domain/catalogue/options";
import { type LignePanier, prixNormalLigne } from "@/domain/orders/panier";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { changerQuantiteLigne, retirerLigne } from "./ajouterAuPanier";
import { niveauVendeur, ouvrirDialogue } from "./etatVente";

const texteNiveau = ({ promotion, niveau }: Pick<Ligne, "promotion" | "niveau">): string | undefined => {
  if (promotion) return promotion.nom;
  if (niveau === "gros") return traduire("prix de gros");
  return niveau === "demiGros" ? traduire("prix de demi-gros") : undefined;
};

interface ProprietesCarte {
  ligne: LignePanier | Ligne;
  donnees: Collections;
  detail: string;
  /** Stands before the detail: the quantity. */
  quantite?: ReactNode;
  /** At the end: what takes the article away. */
  retrait?: ReactNode;
}

/** One article of the sale: what it is, what it costs, and what can still be done with it. */
function CarteLigne({ ligne, donnees, detail, quantite, retrait }: ProprietesCarte) {
  const { nom, poids, series = [] } = ligne;
  const normal = poids ? undefined : prixNormalLigne(ligne, donnees.produits);
  return (
    <li className="flex gap-3 border-b border-trait py-3 last:border-b-0">
      <VignetteLigne ligne={ligne} />
      <div className="min-w-0 flex-1">
        <div className="flex items-start justify-between gap-3">
          <p className="line-clamp-2 text-petit leading-4.5 font-medium wrap-anywhere">{nom}</p>
          <p className="chiffres shrink-0 text-sm leading-4.5 font-semibold">
            {formaterMontant(montantLigne(ligne))}
          </p>
        </div>
        {series.length > 0 && (
          <p className="chiffres text-xs leading-4 wrap-anywhere text-encre-3">
            {series.map(({ numero }) => numero).join(" · ")}
          </p>
        )}
        <div className="mt-1 flex min-h-10 items-center gap-3">
          {quantite}
          <p className="chiffres min-w-0 flex-1 text-xs leading-4 text-encre-3">
            {normal !== undefined && normal > ligne.prix && (
              <>
                <s>{formaterMontant(normal)}</s>{" "}
              </>
            )}
            {detail}
          </p>
          {retrait}
        </div>
      </div>
    </li>
  );
}

const detailLigne = (ligne: LignePanier | Ligne, prix = formaterMontant(ligne.prix)): string =>
  joindre(prix, texteOptions(ligne.options), texteNiveau(ligne));

interface ProprietesEnregistree {
  ligne: Ligne;
  donnees: Collections;
  /** Number of the package whose sessions pay the line. */
  forfait?: string;
}

export const CarteLigneEnregistree = memo(({ ligne, donnees, forfait }: ProprietesEnregistree) => (
  <CarteLigne
    ligne={ligne}
    donnees={donnees}
    detail={joindre(
      detailLigne(ligne, `${ligne.qte} × ${formaterMontant(ligne.prix)}`),
      forfait && traduire("payé par le forfait {numero}", { numero: forfait }),
    )}
    retrait={
      <span className="flex items-center text-xs text-encre-3">
        {traduire("Enregistré")}
        {niveauVendeur("ligne.annuler") && (
          <BoutonIcone
            icone={X}
            libelle={traduire("Annuler {nom}", { nom: ligne.nom })}
            onClick={() => ouvrirDialogue({ nom: "annulation", ligne })}
            className="-mr-2.5"
          />
        )}
      </span>
    }
  />
));

interface ProprietesPanier {
  ligne: LignePanier;
  donnees: Collections;
  /** Its place in the cart; none for a line that is being saved. */
  index?: number;
}

/** A scan draws its own line again, not the forty before it. */
export const CarteLignePanier = memo(({ ligne, donnees, index }: ProprietesPanier) => {
  const produit = ligne.poids ? indexerParId(donnees.produits).get(ligne.produitId) : undefined;
  return (
    <CarteLigne
      ligne={ligne}
      donnees={donnees}
      detail={
        produit ? libellePrixUnite(formaterMontant(produit.prix), uniteMesure(produit)) : detailLigne(ligne)
      }
      quantite={index !== undefined && <ActionsQuantite ligne={ligne} index={index} />}
      retrait={
        index !== undefined && (
          <BoutonIcone
            icone={Trash2}
            libelle={traduire("Retirer {nom}", { nom: ligne.nom })}
            onClick={() => retirerLigne(index)}
            className="-mr-2.5"
          />
        )
      }
    />
  );
});

function ActionsQuantite({
  ligne: { nom, qte, poids, forfait },
  index,
}: {
  ligne: LignePanier;
  index: number;
}) {
  const modifier = () => ouvrirDialogue({ nom: "ligne", index });
  if (forfait) return <span className="chiffres text-xs text-encre-3">{forfait.numero}</span>;
  if (poids)
    return niveauVendeur("remise.appliquer") ? (
      <BoutonIcone
        icone={Pencil}
        variante="secondaire"
        libelle={traduire("Modifier {nom}", { nom })}
        onClick={modifier}
      />
    ) : null;
  return (
    <div className="flex h-10 items-stretch overflow-hidden rounded-lg border border-trait-fort/70 sombre:border-trait">
      <BoutonIcone
        icone={Minus}
        libelle={traduire("Retirer un {nom}", { nom })}
        onClick={() => changerQuantiteLigne(index, -1)}
        className="h-full rounded-none -outline-offset-2"
      />
      <button
        type="button"
        title={traduire("Quantité, remise")}
        aria-label={`${traduire("Modifier {nom}", { nom })} · ${qte}`}
        onClick={modifier}
        className="chiffres min-w-9 px-1 text-sm font-semibold -outline-offset-2 hover:bg-surface-2"
      >
        {qte}
      </button>
      <BoutonIcone
        icone={Plus}
        libelle={traduire("Ajouter un {nom}", { nom })}
        onClick={() => changerQuantiteLigne(index, 1)}
        className="h-full rounded-none -outline-offset-2"
      />
    </div>
  );
}
