/*
 * Draws the lines of the sale, both those still in the cart and those already saved, on one shared
 * row. The two exported cards differ in what they put at its head: a saved line gets a cancel
 * button, a cart line gets buttons that change its quantity. Those buttons address the line by its
 * index in the cart, and edits that need more input go through a window of the sale. The amount
 * comes from montantLigne, while the small text under the name gathers what explains that amount.
 */
import { Minus, Pencil, Plus, Trash2, X } from "lucide-react";
import { memo, type ReactNode } from "react";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { quantiteMesuree } from "@/domain/catalogue/articleCompte";
import { libellePrixUnite } from "@/domain/catalogue/mesures";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { texteOptions } from "@/domain/catalogue/options";
import { type LignePanier, prixNormalLigne } from "@/domain/orders/panier";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import { classes } from "@/ui/theme/classes";
import { changerQuantiteLigne, retirerLigne } from "./ajouterAuPanier";
import { niveauVendeur, ouvrirFenetre } from "./etatVente";

/**
 * Says why the price isn't the usual one. A promotion hides the wholesale level when a line has
 * both, and a line at the ordinary price gives undefined.
 */
const texteNiveau = ({ promotion, niveau }: Pick<Ligne, "promotion" | "niveau">): string | undefined => {
  if (promotion) return promotion.nom;
  if (niveau === "gros") return traduire("prix de gros");
  return niveau === "demiGros" ? traduire("prix de demi-gros") : undefined;
};

interface ProprietesCarte {
  ligne: LignePanier | Ligne;
  donnees: Collections;
  /**
   * May be empty: the row then drops its second line of text, unless a struck price has to be
   * shown.
   */
  detail: string;
  /** At the head of the row: how many, and what changes it. */
  quantite: ReactNode;
  /**
   * Affects the width of the head of the row only. Saved and weighed lines take the room they need
   * from a minimum, the others get a fixed width so that the names line up.
   */
  enregistree?: boolean;
}

/** One article of the sale, in a row as low as its buttons: a long cart stays in sight. */
function CarteLigne({ ligne, donnees, detail, quantite, enregistree = false }: ProprietesCarte) {
  const { nom, poids, series = [] } = ligne;
  // A weighed line has no normal price to compare with, so nothing is ever struck out on it.
  const normal = poids ? undefined : prixNormalLigne(ligne, donnees.produits);
  // Struck out only when the line costs less than normal: 1,000 normal and 800 on the line shows
  // 1,000 crossed out, while a line raised to 1,200 shows nothing.
  const barre = normal !== undefined && normal > ligne.prix;
  return (
    <li className="flex min-h-11 items-center gap-2.5 border-b border-trait py-px last:border-b-0">
      <div className={classes("flex shrink-0 items-center", enregistree || poids ? "min-w-15" : "w-27")}>
        {quantite}
      </div>
      <div className="min-w-0 flex-1">
        <p className="line-clamp-2 text-petit leading-4 font-medium wrap-anywhere">{nom}</p>
        {(barre || detail) && (
          <p className="chiffres truncate text-xs leading-4 text-encre-3" title={detail}>
            {barre && (
              <s className="mr-1">
                <Montant valeur={normal} />
              </s>
            )}
            {detail}
          </p>
        )}
        {series.length > 0 && (
          <p className="chiffres text-xs leading-4 wrap-anywhere text-encre-3">
            {series.map(({ numero }) => numero).join(" · ")}
          </p>
        )}
      </div>
      <Montant valeur={montantLigne(ligne)} className="text-sm font-semibold" />
    </li>
  );
}

/** The unit price only where the amount doesn't tell it. */
function prixUnite(ligne: LignePanier | Ligne): string | false {
  // For a measured line the price per measure takes the place of the line's own price, which
  // remains the fallback.
  const prix = formaterMontant(quantiteMesuree(ligne)?.prix ?? ligne.prix);
  if (ligne.mesure) return libellePrixUnite(prix, ligne.mesure.unite);
  // Three at 500 add "500 l’unité" beside an amount of 1,500. For a single piece the amount is
  // already the price, and the result is false.
  return ligne.qte > 1 && traduire("{prix} l’unité", { prix });
}

/**
 * The order is that of reading: who does the work, unit price, options, then the reason for the
 * price. A line without intervenantId simply finds no name.
 */
const detailLigne = (ligne: LignePanier | Ligne, { ressources }: Collections): string =>
  joindre(
    indexerParId(ressources).get(ligne.intervenantId ?? "")?.nom,
    prixUnite(ligne),
    texteOptions(ligne.options),
    texteNiveau(ligne),
  );

/** What was weighed or cut has it in its name. */
const Quantite = ({ ligne }: { ligne: LignePanier | Ligne }) =>
  !ligne.poids && (
    <span className="chiffres text-sm font-semibold">
      {quantiteMesuree(ligne)?.quantite ?? `${texteDecimal(ligne.qte)} ×`}
    </span>
  );

interface ProprietesEnregistree {
  ligne: Ligne;
  donnees: Collections;
  /** What pays the line, or is off it. */
  avantage?: string;
}

/**
 * The cancel button needs the seller to have some level for "ligne.annuler", and it opens the
 * cancellation window without touching the line itself. A saved line has no plus or minus. As
 * donnees is a prop, memo redraws the row whenever that object is replaced.
 */
export const CarteLigneEnregistree = memo(({ ligne, donnees, avantage }: ProprietesEnregistree) => (
  <CarteLigne
    enregistree
    ligne={ligne}
    donnees={donnees}
    detail={joindre(traduire("Enregistré"), avantage, detailLigne(ligne, donnees))}
    quantite={
      <>
        {niveauVendeur("ligne.annuler") && (
          <BoutonIcone
            icone={X}
            libelle={traduire("Annuler {nom}", { nom: ligne.nom })}
            onClick={() => ouvrirFenetre({ genre: "annulation", ligne })}
            className="-ml-2.5"
          />
        )}
        <Quantite ligne={ligne} />
      </>
    }
  />
));

/**
 * Without an index there is nothing the buttons could act on, so the quantity is shown as plain
 * text.
 */
interface ProprietesPanier {
  ligne: LignePanier;
  donnees: Collections;
  /** Its place in the cart; none for a line that is being saved. */
  index?: number;
}

/** A scan draws its own line again, not the forty before it. */
export const CarteLignePanier = memo(({ ligne, donnees, index }: ProprietesPanier) => (
  <CarteLigne
    ligne={ligne}
    donnees={donnees}
    detail={detailLigne(ligne, donnees)}
    quantite={
      index === undefined ? <Quantite ligne={ligne} /> : <ActionsQuantite ligne={ligne} index={index} />
    }
  />
));

const CADRE =
  "flex h-10 items-stretch overflow-hidden rounded-lg border border-trait-fort/70 sombre:border-trait";
/**
 * The negative offset draws the focus outline inside the button; outside, the overflow-hidden of
 * the frame would cut it off.
 */
const DANS_CADRE = "h-full w-9 rounded-none -outline-offset-2";

function ActionsQuantite({
  ligne: { nom, qte, poids, forfait },
  index,
}: {
  ligne: LignePanier;
  /**
   * Must be the line's current position in the cart, since removal, quantity changes and the edit
   * window all find the line by it.
   */
  index: number;
}) {
  const modifier = () => ouvrirFenetre({ genre: "ligne", index });
  const retirer = (
    <BoutonIcone
      icone={Trash2}
      libelle={traduire("Retirer {nom}", { nom })}
      onClick={() => retirerLigne(index)}
      className={DANS_CADRE}
    />
  );
  // A package or a weighed article can't be counted up or down, so there is no stepper. A weighed
  // one can still be edited, provided the seller has a level for discounts.
  if (forfait || poids)
    return (
      <div className={CADRE}>
        {retirer}
        {poids && niveauVendeur("remise.appliquer") && (
          <BoutonIcone
            icone={Pencil}
            libelle={traduire("Modifier {nom}", { nom })}
            onClick={modifier}
            className={DANS_CADRE}
          />
        )}
      </div>
    );
  // Minus works down to one and then gives way to the bin: from 3 it goes to 2, then 1, and the
  // next press on that spot removes the line. Stepping therefore never leaves a line at zero.
  return (
    <div className={CADRE}>
      {qte > 1 ? (
        <BoutonIcone
          icone={Minus}
          libelle={traduire("Retirer un {nom}", { nom })}
          onClick={() => changerQuantiteLigne(index, -1)}
          className={DANS_CADRE}
        />
      ) : (
        retirer
      )}
      <button
        type="button"
        title={traduire("Quantité, remise")}
        aria-label={`${traduire("Modifier {nom}", { nom })} · ${qte}`}
        onClick={modifier}
        className="chiffres min-w-8 px-1 text-sm font-semibold -outline-offset-2 hover:bg-surface-2"
      >
        {qte}
      </button>
      <BoutonIcone
        icone={Plus}
        libelle={traduire("Ajouter un {nom}", { nom })}
        onClick={() => changerQuantiteLigne(index, 1)}
        className={DANS_CADRE}
      />
    </div>
  );
}
