/*
 * Lets the user find products by text or by category and puts them in the order's list. The typed
 * text, the category and the list live in etatCommande: the search field and the tabs write to it,
 * the grid and its tiles read it, so the two exported parts need no props from each other.
 * Products, stock, shortages and promotions come from donneesLocales. The tiles are memoised, and
 * much of the code here keeps their props unchanged so that they can skip a redraw.
 */
import { SearchX, SlidersHorizontal } from "lucide-react";
import { memo, useDeferredValue, useMemo } from "react";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import type { Categorie, Produit, Promotion } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexer, indexerParId } from "@/core/data/listes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { CarteProduit, PastilleCarte } from "@/dialogs/articles/CarteProduit";
import { descendreAuxArticles } from "@/dialogs/articles/flechesArticles";
import { GrilleArticles } from "@/dialogs/articles/GrilleArticles";
import { OngletsRayons, TOUTE_CATEGORIE } from "@/dialogs/articles/OngletsRayons";
import { VenteVide } from "@/dialogs/articles/VenteVide";
import { chercherProduits, produitsActifs, produitsRayon, rayonsVente } from "@/domain/catalogue/rayons";
import { meilleurePromotion } from "@/domain/offers/promotions";
import { enRupture } from "@/domain/orders/etatsLignes";
import { quantitesParProduit } from "@/domain/orders/panier";
import { type EtatsStock, portionsDisponibles, stockCourant } from "@/domain/stock/niveaux";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { etatCommande } from "./etatCommande";
import { ajouterArticleCommande, choisirOptions, validerRechercheCommande } from "./panierCommande";

/** Main categories with something to order, and the one chosen: the first until another is. */
function useRayons() {
  // The selector builds a new array each time it runs. useShallow compares the entries instead,
  // without which each read would count as a change.
  const [produits, categories, modeles] = useStore(
    donneesLocales,
    useShallow((d) => [d.produits, d.categories, d.modeles] as const),
  );
  const { categorie, sousCategorie } = useStore(
    etatCommande,
    useShallow(({ categorie, sousCategorie }) => ({ categorie, sousCategorie })),
  );
  const actifs = produitsActifs(produits);
  const rayons = rayonsVente(actifs, categories, modeles);
  // The stored category may be unset or no longer have anything to sell; the first one then takes
  // its place, without writing to the state. The result is undefined only when there is no
  // category at all.
  const choisi = rayons.find(({ categorie: { _id } }) => _id === categorie) ?? rayons[0];
  return { actifs, categories, rayons, choisi, sousCategorie };
}

export function RechercheCommande() {
  const recherche = useStore(etatCommande, (etat) => etat.recherche);
  const { actifs } = useRayons();
  const texte = recherche.trim();
  // Counts on the text as typed, while the grid works on a deferred copy: on a slow device the
  // number can be ahead of the tiles for a moment.
  const n = texte ? chercherProduits(actifs, texte).length : 0;
  return (
    <div className="flex flex-col gap-2.5">
      <ChampRecherche
        valeur={recherche}
        onChange={(saisi) => etatCommande.setState({ recherche: saisi })}
        onEntree={validerRechercheCommande}
        onTouche={descendreAuxArticles}
        placeholder={traduire("Rechercher un article")}
      />
      {texte ? (
        <p role="status" className="py-2.5 text-petit text-encre-2">
          {traduirePluriel(n, "{n} résultat pour « {q} »", "{n} résultats pour « {q} »", { q: texte })}
        </p>
      ) : (
        <Categories />
      )}
    </div>
  );
}

/**
 * Draws nothing when no category has anything to sell. A choice writes the category and its
 * subcategory in one go, so the grid never filters one category by a subcategory left over from
 * another.
 */
function Categories() {
  const { rayons, choisi, sousCategorie } = useRayons();
  return (
    choisi && (
      <OngletsRayons
        rayons={rayons}
        valeur={choisi.categorie._id}
        sousCategorie={sousCategorie}
        onChange={(categorie, sous) => etatCommande.setState({ categorie, sousCategorie: sous })}
      />
    )
  );
}

/** What the tiles read besides their own product: the same object until something of it changes. */
interface ContexteTuiles {
  stock: EtatsStock;
  ruptures: Collections["ruptures"];
  promotions: readonly Promotion[];
  categories: readonly Categorie[];
  /**
   * The time at which promotions are judged. It is part of the context, so each new value redraws
   * the tiles.
   */
  instant: number;
}

function useContexteTuiles(): ContexteTuiles {
  const instant = useMaintenant(60_000);
  const stock = useStore(donneesLocales, stockCourant);
  const [ruptures, promotions, categories] = useStore(
    donneesLocales,
    useShallow((d) => [d.ruptures, d.promotions, d.categories] as const),
  );
  // TuileProduitCommande compares its context by reference. A new object at each render of the
  // grid would redraw every tile at each letter typed or category chosen.
  return useMemo(
    () => ({ stock, ruptures, promotions, categories, instant }),
    [stock, ruptures, promotions, categories, instant],
  );
}

/** The list follows the typed text when the device has time for it. */
export const GrilleCommande = memo(function GrilleCommande({ defilant }: { defilant: HTMLElement | null }) {
  // Trimmed inside the selector, so a space typed after "thé" gives the same value and no new
  // search.
  const recherche = useDeferredValue(useStore(etatCommande, (etat) => etat.recherche.trim()));
  const { actifs, categories, choisi, sousCategorie } = useRayons();
  const contexte = useContexteTuiles();
  const rayon = choisi?.categorie._id ?? "";
  // A search goes through all active products and leaves the chosen category aside. Without one,
  // TOUTE_CATEGORIE takes the whole main category; any other value is looked up as the product's
  // own category, and an unknown one gives an empty list.
  const produits = recherche
    ? chercherProduits(actifs, recherche)
    : sousCategorie === TOUTE_CATEGORIE
      ? produitsRayon(actifs, categories, rayon)
      : (indexer(actifs, "categorieId").get(sousCategorie) ?? []);
  // Comes before the test on the filtered list: with nothing on sale at all, advice to try another
  // word would lead nowhere.
  if (!actifs.length) return <VenteVide />;
  if (!produits.length)
    return (
      <EtatVide
        icone={SearchX}
        titre={traduire("Aucun article trouvé")}
        description={traduire("Essayez un autre mot ou choisissez une catégorie.")}
      />
    );
  // The list's name holds the fact that a search is on, not its text. With category r1 and
  // subcategory s1, typing "th" and then "thé" gives "r1 s1 recherche" both times; clearing the
  // field changes the name.
  return (
    <Tuiles
      liste={`${rayon} ${sousCategorie} ${recherche && "recherche"}`}
      produits={produits}
      contexte={contexte}
      defilant={defilant}
    />
  );
});

interface ProprietesTuiles {
  liste: string;
  produits: readonly Produit[];
  contexte: ContexteTuiles;
  defilant: HTMLElement | null;
}

/** Reads the list itself, so that a tap draws again only the tiles it concerns. */
function Tuiles({ liste, produits, contexte, defilant }: ProprietesTuiles) {
  // The map is new at each render, so each tile gets its own number from it and not the map.
  // Adding one unit of a product then changes the props of that tile alone.
  const quantites = quantitesParProduit(useStore(etatCommande, ({ panier }) => panier));
  // A rank past the end of the products gives undefined, and so no tile.
  const tuile = (rang: number) => {
    const produit = produits[rang];
    return (
      produit && (
        <TuileProduitCommande
          key={produit._id}
          produit={produit}
          contexte={contexte}
          quantite={quantites.get(produit._id) ?? 0}
        />
      )
    );
  };
  return (
    <GrilleArticles
      nombre={produits.length}
      liste={liste}
      carte={tuile}
      defilant={defilant}
      className="scroll-mt-36"
    />
  );
}

interface ProprietesTuile {
  produit: Produit;
  contexte: ContexteTuiles;
  /** Units in the list. */
  quantite: number;
}

const TuileProduitCommande = memo(function TuileProduitCommande({
  produit,
  contexte,
  quantite,
}: ProprietesTuile) {
  const { _id, nom, photo, categorieId, prix, formule, options } = produit;
  const { stock, promotions, categories, instant } = contexte;
  const promo = meilleurePromotion(produit, promotions, {
    instant,
    fuseau: fuseauEtablissement(),
    categories,
  });
  // Undefined stands for a product whose stock is not followed, which is not the same as zero
  // portions: the card gets suivi from this difference.
  const portions = portionsDisponibles(produit, stock);
  const rupture = enRupture(contexte.ruptures, _id);
  // A declared shortage wins over the count, so a product is never both. No portions left closes
  // the tile only if the stock is blocking: with 0 portions and bloquant false, it shows as used
  // up but can still be ordered.
  const epuise = !rupture && portions?.portions === 0;
  const ferme = rupture || (epuise && !!portions?.bloquant);
  // The remainder appears when stock is low or the list takes all of it. With 5 portions, not low,
  // 2 in the list show nothing, while 5 in the list show 0. The normal price is passed only beside
  // a promotion's price.
  return (
    <div className="relative h-full min-w-0">
      <CarteProduit
        nom={nom}
        photo={photo}
        teinteDe={categorieId}
        categorie={indexerParId(categories).get(categorieId)?.nom}
        prix={promo?.prix ?? prix}
        prixNormal={promo && prix}
        promotion={promo?.promotion.nom}
        pastille={formule && <PastilleCarte ton="laiton">{traduire("Menu¦formule")}</PastilleCarte>}
        reste={
          portions && (portions.bas || portions.portions <= quantite)
            ? portions.portions - quantite
            : undefined
        }
        suivi={!!portions}
        dansPanier={quantite}
        epuise={epuise}
        indisponible={ferme}
        onClick={() => ajouterArticleCommande(produit)}
      />
      {!!options?.length && (
        <BoutonIcone
          icone={SlidersHorizontal}
          variante="secondaire"
          libelle={traduire("Options de {nom}", { nom })}
          disabled={ferme}
          onClick={() => choisirOptions(produit)}
          className="absolute top-11 right-1.5"
        />
      )}
    </div>
  );
});
