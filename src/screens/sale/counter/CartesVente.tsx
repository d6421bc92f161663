/*
 * Turns catalogue entries into the cards that a seller touches: CarteArticle for a single product,
 * CarteModele for a model with variants. Both read prices, stock and shortages from one context
 * object, built once by useContexteCartes and passed down, so that cards don't subscribe to the
 * store one by one. Quantities come separately from the sale. Touching a card either adds the
 * product to the cart or opens a window to choose a unit or a variant first.
 */
import { memo, useMemo } from "react";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import type { Categorie, Produit, Promotion } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { CarteProduit, PastilleCarte } from "@/dialogs/articles/CarteProduit";
import { rayonnages } from "@/dialogs/articles/rayonnages";
import { detailMedicament, LISTES_MEDICAMENTS } from "@/domain/catalogue/medicaments";
import { libelleParUnite, uniteMesure, vendALaPiece } from "@/domain/catalogue/mesures";
import { type EntreeCatalogue, fourchettePrix } from "@/domain/catalogue/variantes";
import { meilleurePromotion, prixDuMoment } from "@/domain/offers/promotions";
import { enRupture } from "@/domain/orders/etatsLignes";
import { limiteStock, type StockVendable } from "@/domain/orders/panier";
import { portionsDisponibles } from "@/domain/stock/niveaux";
import { ajouterAuPanier } from "./ajouterAuPanier";
import { ouvrirFenetre } from "./etatVente";

/** What the cards read besides their own product: the same object until something of it changes. */
export interface ContexteCartes extends StockVendable {
  ruptures: Collections["ruptures"];
  promotions: readonly Promotion[];
  categories: readonly Categorie[];
  /**
   * The moment at which promotions are judged, so that all cards sharing this context agree on
   * which ones apply.
   */
  instant: number;
  fuseau: string;
}

export function useContexteCartes(): ContexteCartes {
  const instant = useMaintenant(60_000);
  // Passed without useShallow, so rayonnages has to return the same object while its data is
  // unchanged, or each store update would redraw the cards.
  const { stock, bloquees } = useStore(donneesLocales, rayonnages);
  // This selector builds a new array on every read; useShallow compares its three entries instead,
  // so other changes in the store don't cause a redraw.
  const [ruptures, promotions, categories] = useStore(
    donneesLocales,
    useShallow((d) => [d.ruptures, d.promotions, d.categories] as const),
  );
  const { fuseau } = useReglagesCourants();
  // The identity of this object is what memo compares in CarteArticle. A new instant alone
  // replaces it, and that lets a timed promotion begin or end on screen.
  return useMemo(
    () => ({ stock, bloquees, ruptures, promotions, categories, instant, fuseau }),
    [stock, bloquees, ruptures, promotions, categories, instant, fuseau],
  );
}

/** Units left worth announcing. */
const PEU = 5;

/**
 * One badge at most, by priority: the medicine list, then the unit for goods sold by weight, then
 * the free price, then the first selling unit. A plain product gets none.
 */
function pastilleProduit(produit: Produit) {
  const { sante, parPoids, prixLibre, unitesVente } = produit;
  if (sante?.liste)
    return (
      <PastilleCarte ton={sante.liste === "stupefiant" ? "danger" : "alerte"}>
        {LISTES_MEDICAMENTS[sante.liste]}
      </PastilleCarte>
    );
  const texte = parPoids
    ? libelleParUnite(uniteMesure(produit))
    : prixLibre
      ? traduire("Prix libre")
      : unitesVente?.[0]?.nom;
  return texte && <PastilleCarte>{texte}</PastilleCarte>;
}

/**
 * The choice of unit is worth asking only when the product sells both by the piece and in other
 * units. If it isn't sold by the piece, it goes straight to ajouterAuPanier.
 */
export const toucherProduit = (produit: Produit) =>
  produit.unitesVente?.length && vendALaPiece(produit)
    ? ouvrirFenetre({ genre: "unites", produit })
    : ajouterAuPanier(produit);

interface ProprietesCarteVente {
  produit: Produit;
  contexte: ContexteCartes;
  /** Of the whole sale. */
  quantite: number;
  /**
   * The part of quantite that is already saved with the order.
   */
  enregistree: number;
}

export const CarteArticle = memo(function CarteArticle({
  produit,
  contexte,
  quantite,
  enregistree,
}: ProprietesCarteVente) {
  const { _id, nom, photo, categorieId, prix, composition, sante, parPoids } = produit;
  const promo = meilleurePromotion(produit, contexte.promotions, {
    instant: contexte.instant,
    fuseau: contexte.fuseau,
    categories: contexte.categories,
  });
  // A declared shortage is separate from the stock count: it marks the card as sold out and
  // unavailable even when units remain.
  const rupture = enRupture(contexte.ruptures, _id);
  // Saved units are added back because quantite counts them too. With 3 left to sell, 2 saved and
  // 4 in the sale, the limit is 5 and 1 remains.
  const limite = limiteStock(produit, contexte) + enregistree;
  const reste = limite - quantite;
  // The remainder is announced from 5 down; at 6 the card gets undefined. Sold out depends on the
  // limit and not on the remainder, so a cart that takes the last units shows 0 left without being
  // marked sold out. Goods sold by weight are marked by a declared shortage only.
  return (
    <CarteProduit
      nom={nom}
      photo={photo}
      teinteDe={categorieId}
      categorie={indexerParId(contexte.categories).get(categorieId)?.nom}
      prix={promo?.prix ?? prix}
      prixNormal={promo && prix}
      promotion={promo?.promotion.nom}
      pastille={pastilleProduit(produit)}
      detail={sante && detailMedicament(produit)}
      reste={reste <= PEU ? reste : undefined}
      suivi={!!composition?.length}
      dansPanier={quantite}
      epuise={rupture || (!parPoids && limite <= 0)}
      indisponible={rupture}
      onClick={() => toucherProduit(produit)}
    />
  );
});

/**
 * Picks the catalogue entries that carry a model, leaving out single products.
 */
type EntreeModele = Extract<EntreeCatalogue<Produit>, { modele: unknown }>;

export function CarteModele({
  entree: { modele, variantes },
  contexte,
  quantites,
}: {
  entree: EntreeModele;
  contexte: ContexteCartes;
  /** Of each variant in the sale. */
  quantites: ReadonlyMap<string, number>;
}) {
  // Prices of the moment, promotions included: 500 and 700 read "dès 500", while equal prices show
  // the plain amount.
  const { min, max } = fourchettePrix(variantes, (variante) => prixDuMoment(variante, contexte));
  // The usual prices, without the context. They are passed on only when all variants share one,
  // since a range has no single price to compare with.
  const normal = fourchettePrix(variantes);
  // Undefined stands for a variant whose stock isn't followed, which differs from 0. It adds
  // nothing to the pieces, but it keeps the model from being sold out: 0, undefined and 4 give 4
  // pieces, and 0 with undefined gives no stock text yet stays on sale.
  const portions = variantes.map((variante) => portionsDisponibles(variante, contexte.stock)?.portions);
  const pieces = sommeDe(portions, (nombre) => nombre ?? 0);
  return (
    <CarteProduit
      nom={modele.nom}
      photo={variantes.find(({ photo }) => photo)?.photo}
      teinteDe={modele.categorieId}
      categorie={indexerParId(contexte.categories).get(modele.categorieId)?.nom}
      prix={min === max ? min : traduire("dès {prix}", { prix: formaterMontant(min) })}
      prixNormal={normal.min === normal.max ? normal.min : undefined}
      pastille={
        <PastilleCarte>{traduirePluriel(variantes.length, "{n} variante", "{n} variantes")}</PastilleCarte>
      }
      stock={pieces > 0 ? traduirePluriel(pieces, "{n} pièce", "{n} pièces") : undefined}
      // One that isn't followed is there.
      dansPanier={sommeDe(variantes, ({ _id }) => quantites.get(_id) ?? 0)}
      epuise={portions.every((nombre) => nombre === 0)}
      onClick={() => ouvrirFenetre({ genre: "variantes", modele, variantes })}
    />
  );
}
