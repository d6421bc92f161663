/*
 * Shows the articles of the chosen tab, or those that a search finds, as a grid of cards.
 * GrilleVente turns products, models and packages into one list of entries, which Rangees draws by
 * rank with the card suited to each kind. Under a search it adds the available equivalents of what
 * was found. The catalogue comes from donneesLocales, while the quantities of the sale are read
 * lower down, in Rangees.
 */
import { PackageSearch } from "lucide-react";
import { memo, useMemo } from "react";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import type { Categorie, Forfait, Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexer, indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { sansAccents } from "@/core/settings/textes";
import { CarteProduit, PastilleCarte } from "@/dialogs/articles/CarteProduit";
import { GrilleArticles } from "@/dialogs/articles/GrilleArticles";
import { VenteVide } from "@/dialogs/articles/VenteVide";
import { detailMedicament } from "@/domain/catalogue/medicaments";
import { chercherProduits, produitsActifs, produitsRayon } from "@/domain/catalogue/rayons";
import { type EntreeCatalogue, regrouperParModele } from "@/domain/catalogue/variantes";
import { prixDuMoment } from "@/domain/offers/promotions";
import { equivalentsDisponibles } from "@/domain/orders/panier";
import { EtatVide } from "@/ui/blocks/EtatVide";
import {
  CarteArticle,
  CarteModele,
  type ContexteCartes,
  toucherProduit,
  useContexteCartes,
} from "./CartesVente";
import { chiffresEnCours, etatVente } from "./etatVente";
import { CarteForfait } from "./ForfaitsVente";
import { forfaitsActifs, useFavoris } from "./OngletsVente";

/**
 * One shared array, not a new [] on each call: the list is a dependency of the memos in
 * GrilleVente, and a fresh empty array would make them run again at every render.
 */
const AUCUN_PRODUIT: readonly Produit[] = [];
const AUCUN_FORFAIT: readonly Forfait[] = [];

/**
 * No field names the kind of an entry. The code tells them apart by which key is present:
 * "forfait", then "modele", and otherwise a single product.
 */
type Entree = EntreeCatalogue<Produit> | { forfait: Forfait };

/**
 * The id serves both as the React key and, for packages and single products, as the key into the
 * quantities of the sale. It must therefore stay the same id that cart lines carry in produitId.
 */
const cleEntree = (entree: Entree): string =>
  "forfait" in entree ? entree.forfait._id : "modele" in entree ? entree.modele._id : entree.produit._id;

/** Products of a tab, or those that a search finds. */
function listeProduits(
  actifs: readonly Produit[],
  favoris: readonly Produit[],
  categories: readonly Categorie[],
  { recherche, onglet, sousCategorie }: ProprietesGrille,
): readonly Produit[] {
  // A search comes before the tab and covers all active products, whatever tab and subcategory are
  // selected.
  if (recherche) return chercherProduits(actifs, recherche);
  if (onglet === "toutes") return actifs;
  if (onglet === "favoris") return favoris;
  // This tab holds no products; GrilleVente adds the packages to the entries itself.
  if (onglet === "forfaits") return AUCUN_PRODUIT;
  // Here "toutes" is the subcategory value for a whole department, not the tab of the same name
  // tested above. A subcategory without active products has no entry in the index, hence the
  // fallback.
  return sousCategorie === "toutes"
    ? produitsRayon(actifs, categories, onglet)
    : (indexer(actifs, "categorieId").get(sousCategorie) ?? AUCUN_PRODUIT);
}

interface ProprietesGrille {
  recherche: string;
  onglet: string;
  sousCategorie: string;
  /** The element that scrolls, which the grid shares with what stands above it. */
  defilant: HTMLElement | null;
}

/**
 * With memo, a parent that renders again with the same four properties does not redraw the grid.
 * Changes in the stores still reach it through the hooks inside.
 */
export const GrilleVente = memo(function GrilleVente(proprietes: ProprietesGrille) {
  const { recherche, onglet, sousCategorie, defilant } = proprietes;
  // The selector builds a new array at each call, so useShallow compares its four members; without
  // it, each read would look like a change.
  const [produits, categories, modeles, forfaits] = useStore(
    donneesLocales,
    useShallow((d) => [d.produits, d.categories, d.modeles, d.forfaits] as const),
  );
  const actifs = produitsActifs(produits);
  const favoris = useFavoris(actifs);
  const contexte = useContexteCartes();

  const liste = listeProduits(actifs, favoris, categories, proprietes);
  const entrees = useMemo((): Entree[] => {
    const enVente = forfaitsActifs(forfaits);
    // Accents are removed from the search and from the package names alike, so "epaule" finds
    // "épaule".
    const cherche = sansAccents(recherche);
    // A search keeps the packages whose name contains the text, whatever the tab. Without one,
    // "toutes" and "forfaits" show all the active packages, and the favourites and the departments
    // show none.
    const aCote = recherche
      ? enVente.filter(({ nom }) => sansAccents(nom).includes(cherche))
      : onglet === "toutes" || onglet === "forfaits"
        ? enVente
        : AUCUN_FORFAIT;
    return [...regrouperParModele(liste, modeles, actifs), ...aCote.map((forfait) => ({ forfait }))];
  }, [liste, modeles, actifs, forfaits, recherche, onglet]);
  // Worked out from the products found, so only a search can give any; on a plain tab the list is
  // empty and the section below is not drawn.
  const equivalents = useMemo(
    () => (recherche ? equivalentsDisponibles(liste, actifs, contexte.ruptures, contexte) : []),
    [recherche, liste, actifs, contexte],
  );

  // Two kinds of empty. VenteVide stands for a catalogue with no active product and no entry to
  // show; if there are active products but the tab or search yields nothing, the message below
  // appears instead.
  if (!actifs.length && !entrees.length) return <VenteVide />;
  return (
    <>
      {entrees.length === 0 ? (
        <EtatVide
          icone={PackageSearch}
          titre={traduire("Aucun article")}
          description={traduire("Vérifiez l’orthographe, ou scannez le code-barres.")}
        />
      ) : (
        <Rangees
          liste={`${onglet} ${sousCategorie} ${recherche && "recherche"}`}
          entrees={entrees}
          contexte={contexte}
          defilant={defilant}
        />
      )}
      {equivalents.length > 0 && (
        <section className="mt-6">
          <h2 className="mb-3 text-titre font-semibold">{traduire("Équivalents disponibles (même DCI)")}</h2>
          <div className="grid grid-cols-[repeat(auto-fill,minmax(10.5rem,1fr))] gap-3">
            {equivalents.map((produit) => (
              <CarteProduit
                key={produit._id}
                nom={produit.nom}
                photo={produit.photo}
                teinteDe={produit.categorieId}
                categorie={indexerParId(categories).get(produit.categorieId)?.nom}
                prix={prixDuMoment(produit, contexte)}
                prixNormal={produit.prix}
                detail={detailMedicament(produit)}
                pastille={<PastilleCarte ton="succes">{traduire("Équivalent")}</PastilleCarte>}
                onClick={() => toucherProduit(produit)}
              />
            ))}
          </div>
        </section>
      )}
    </>
  );
});

interface ProprietesRangees {
  /**
   * Identifies the list shown. A search adds only the fixed word "recherche", not the text typed,
   * so going from "sav" to "savon" leaves it unchanged, while changing tab or starting a search
   * alters it.
   */
  liste: string;
  entrees: readonly Entree[];
  contexte: ContexteCartes;
  defilant: HTMLElement | null;
}

function Rangees({ liste, entrees, contexte, defilant }: ProprietesRangees) {
  // The quantities of the sale, read here so that a tap draws again only the cards it concerns.
  useStore(
    etatVente,
    useShallow(({ panier, enRoute, commandeId }) => [panier, enRoute, commandeId]),
  );
  // The value of the useStore call above is dropped: it only triggers the render. The figures are
  // then read here from the current state, so a field they come to depend on must be added to that
  // selector.
  const { quantites, quantitesEnregistrees } = chiffresEnCours();

  const carte = (rang: number) => {
    const entree = entrees[rang];
    // A rank beyond the end of the entries draws nothing.
    if (!entree) return null;
    const cle = cleEntree(entree);
    if ("forfait" in entree)
      return <CarteForfait key={cle} forfait={entree.forfait} dansPanier={quantites.get(cle) ?? 0} />;
    // A model stands for several products, so its card receives the whole map of quantities; the
    // other cards need only the one number under their own id.
    if ("modele" in entree)
      return <CarteModele key={cle} entree={entree} contexte={contexte} quantites={quantites} />;
    return (
      <CarteArticle
        key={cle}
        produit={entree.produit}
        contexte={contexte}
        quantite={quantites.get(cle) ?? 0}
        enregistree={quantitesEnregistrees.get(cle) ?? 0}
      />
    );
  };
  return (
    <GrilleArticles
      nombre={entrees.length}
      liste={liste}
      carte={carte}
      defilant={defilant}
      className="scroll-mt-15 lg:scroll-mt-32"
    />
  );
}
