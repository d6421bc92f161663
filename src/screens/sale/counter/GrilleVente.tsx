import { PackageSearch } from "lucide-react";
import { memo, useDeferredValue, useMemo, useState } from "react";
import { useShallow } from "zustand/react/shallow";
import type { Categorie, Forfait, Produit, Promotion } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexer, indexerParId, memoriser } from "@/core/data/listes";
import { instantCourant, maintenantServeur } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { sansAccents } from "@/core/settings/textes";
import { CarteProduit, PastilleCarte } from "@/dialogs/articles/CarteProduit";
import { GrilleArticles } from "@/dialogs/articles/GrilleArticles";
import { detailMedicament, listesMedicaments } from "@/domain/catalogue/medicaments";
import { libelleParUnite, uniteMesure } from "@/domain/catalogue/mesures";
import { chercherProduits, produitsActifs, produitsRayon, rayonsVente } from "@/domain/catalogue/rayons";
import { type EntreeCatalogue, fourchettePrix, regrouperParModele } from "@/domain/catalogue/variantes";
import { meilleurePromotion } from "@/domain/offers/promotions";
import { enRupture } from "@/domain/orders/etatsLignes";
import { equivalentsDisponibles, limiteStock, type StockVendable } from "@/domain/orders/panier";
import { plusVendus } from "@/domain/orders/plusVendus";
import { portionsDisponibles } from "@/domain/stock/niveaux";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Onglets } from "@/ui/blocks/Onglets";
import { ajouterAuPanier, ouvrirVariantes } from "./ajouterAuPanier";
import { chiffresVente, etatVente, ouvrirDialogue, rayonnages } from "./etatVente";
import { CarteForfait } from "./ForfaitsVente";

const forfaitsActifs = memoriser((forfaits: readonly Forfait[]) => forfaits.filter(({ actif }) => actif));

const AUCUN_PRODUIT: readonly Produit[] = [];
const AUCUN_FORFAIT: readonly Forfait[] = [];

/** Fewer would not be worth a tab. */
const MINIMUM_FAVORIS = 4;

const favorisVente = memoriser(
  (
    lignes: Collections["lignes"],
    annulations: Collections["annulations"],
    actifs: readonly Produit[],
  ): readonly Produit[] => {
    const favoris = plusVendus({ lignes, annulations }, actifs, maintenantServeur());
    return favoris.length < MINIMUM_FAVORIS ? AUCUN_PRODUIT : favoris;
  },
);

const compterEntrees = memoriser(
  (actifs: readonly Produit[], modeles: Collections["modeles"]) => regrouperParModele(actifs, modeles).length,
);

/** Keeps a list the same object while it holds the same articles in the same order. */
function useMemesArticles(liste: readonly Produit[]): readonly Produit[] {
  const [connue, setConnue] = useState(liste);
  if (connue === liste) return connue;
  if (connue.length === liste.length && connue.every((produit, i) => produit === liste[i])) return connue;
  setConnue(liste);
  return liste;
}

function useFavoris(actifs: readonly Produit[]) {
  // Counted again once the sale that changed them is out of the way.
  const lignes = useDeferredValue(donneesLocales((d) => d.lignes));
  const annulations = useDeferredValue(donneesLocales((d) => d.annulations));
  return useMemesArticles(favorisVente(lignes, annulations, actifs));
}

/** The tabs of the catalogue, hidden while something is searched. */
export function OngletsVente() {
  const [produits, categories, modeles, forfaits] = donneesLocales(
    useShallow((d) => [d.produits, d.categories, d.modeles, d.forfaits] as const),
  );
  const { onglet, sousCategorie } = etatVente(
    useShallow(({ onglet, sousCategorie }) => ({ onglet, sousCategorie })),
  );
  const enRecherche = etatVente(({ recherche }) => recherche.trim() !== "");
  const actifs = produitsActifs(produits);
  const favoris = useFavoris(actifs);
  if (enRecherche) return null;

  const rayons = rayonsVente(actifs, categories, modeles);
  const nombreForfaits = forfaitsActifs(forfaits).length;
  const sousRayons = rayons.find(({ categorie }) => categorie._id === onglet)?.sousRayons ?? [];
  const options = [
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
    ...rayons.map(({ categorie: { _id, nom }, compte }) => ({ id: _id, libelle: nom, compte })),
    ...(nombreForfaits ? [{ id: "forfaits", libelle: traduire("Forfaits"), compte: nombreForfaits }] : []),
  ];
  return (
    <div className="flex flex-col gap-2">
      <Onglets
        libelle={traduire("Catégories")}
        valeur={onglet}
        onChange={(id) => etatVente.setState({ onglet: id, sousCategorie: "toutes" })}
        options={options}
      />
      {sousRayons.length > 0 && (
        <Onglets
          libelle={traduire("Sous-catégories")}
          valeur={sousCategorie}
          onChange={(id) => etatVente.setState({ sousCategorie: id })}
          options={[
            { id: "toutes", libelle: traduire("Toute la catégorie") },
            ...sousRayons.map(({ _id, nom }) => ({ id: _id, libelle: nom })),
          ]}
        />
      )}
    </div>
  );
}

/** What the cards read besides their own product: the same object until something of it changes. */
interface ContexteCartes extends StockVendable {
  ruptures: Collections["ruptures"];
  promotions: readonly Promotion[];
  categories: readonly Categorie[];
  instant: number;
}

function useContexteCartes(): ContexteCartes {
  const instant = instantCourant(60_000);
  const { stock, bloquees } = donneesLocales(rayonnages);
  const [ruptures, promotions, categories] = donneesLocales(
    useShallow((d) => [d.ruptures, d.promotions, d.categories] as const),
  );
  return useMemo(
    () => ({ stock, bloquees, ruptures, promotions, categories, instant }),
    [stock, bloquees, ruptures, promotions, categories, instant],
  );
}

/** Units left worth announcing. */
const PEU = 5;

function pastilleProduit(produit: Produit) {
  const { sante, parPoids, prixLibre, unitesVente } = produit;
  if (sante?.liste)
    return (
      <PastilleCarte ton={sante.liste === "stupefiant" ? "danger" : "alerte"}>
        {listesMedicaments[sante.liste]}
      </PastilleCarte>
    );
  const texte = parPoids
    ? libelleParUnite(uniteMesure(produit))
    : prixLibre
      ? traduire("Prix libre")
      : unitesVente?.[0]?.nom;
  return texte && <PastilleCarte>{texte}</PastilleCarte>;
}

const toucherProduit = (produit: Produit) =>
  produit.unitesVente?.length ? ouvrirDialogue({ nom: "unites", produit }) : ajouterAuPanier(produit);

interface ProprietesCarteVente {
  produit: Produit;
  contexte: ContexteCartes;
  /** Of the whole sale. */
  quantite: number;
  enregistree: number;
}

const CarteArticle = memo(function CarteArticle({
  produit,
  contexte,
  quantite,
  enregistree,
}: ProprietesCarteVente) {
  const { _id, nom, photo, categorieId, prix, composition, sante, parPoids } = produit;
  const promo = meilleurePromotion(
    produit,
    contexte.promotions,
    contexte.instant,
    fuseauEtablissement(),
    contexte.categories,
  );
  const rupture = enRupture(contexte, _id);
  const limite = limiteStock(produit, contexte) + enregistree;
  const reste = limite - quantite;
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

type EntreeModele = Extract<EntreeCatalogue<Produit>, { modele: unknown }>;

function CarteModele({
  entree: { modele, variantes },
  contexte,
}: {
  entree: EntreeModele;
  contexte: ContexteCartes;
}) {
  const { min, max } = fourchettePrix(variantes);
  const pieces = variantes.reduce(
    (somme, variante) => somme + (portionsDisponibles(variante, contexte.stock)?.portions ?? 0),
    0,
  );
  return (
    <CarteProduit
      nom={modele.nom}
      photo={variantes.find(({ photo }) => photo)?.photo}
      teinteDe={modele.categorieId}
      categorie={indexerParId(contexte.categories).get(modele.categorieId)?.nom}
      prix={min === max ? min : traduire("dès {prix}", { prix: formaterMontant(min) })}
      pastille={
        <PastilleCarte>{traduirePluriel(variantes.length, "{n} variante", "{n} variantes")}</PastilleCarte>
      }
      stock={pieces > 0 ? traduirePluriel(pieces, "{n} pièce", "{n} pièces") : undefined}
      epuise={pieces === 0}
      onClick={() => ouvrirVariantes(modele, variantes)}
    />
  );
}

type Entree = EntreeCatalogue<Produit> | { forfait: Forfait };

const cleEntree = (entree: Entree): string =>
  "forfait" in entree ? entree.forfait._id : "modele" in entree ? entree.modele._id : entree.produit._id;

/** Products of a tab, or those that a search finds. */
function listeProduits(
  actifs: readonly Produit[],
  favoris: readonly Produit[],
  categories: readonly Categorie[],
  { recherche, onglet, sousCategorie }: ProprietesGrille,
): readonly Produit[] {
  if (recherche) return chercherProduits(actifs, recherche);
  if (onglet === "toutes") return actifs;
  if (onglet === "favoris") return favoris;
  if (onglet === "forfaits") return AUCUN_PRODUIT;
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

export const GrilleVente = memo(function GrilleVente(proprietes: ProprietesGrille) {
  const { recherche, onglet, sousCategorie, defilant } = proprietes;
  const [produits, categories, modeles, forfaits] = donneesLocales(
    useShallow((d) => [d.produits, d.categories, d.modeles, d.forfaits] as const),
  );
  const actifs = produitsActifs(produits);
  const favoris = useFavoris(actifs);
  const contexte = useContexteCartes();

  const liste = listeProduits(actifs, favoris, categories, proprietes);
  const entrees = useMemo((): Entree[] => {
    const enVente = forfaitsActifs(forfaits);
    const cherche = sansAccents(recherche);
    const aCote = recherche
      ? enVente.filter(({ nom }) => sansAccents(nom).includes(cherche))
      : onglet === "toutes" || onglet === "forfaits"
        ? enVente
        : AUCUN_FORFAIT;
    return [...regrouperParModele(liste, modeles), ...aCote.map((forfait) => ({ forfait }))];
  }, [liste, modeles, forfaits, recherche, onglet]);
  const equivalents = useMemo(
    () => (recherche ? equivalentsDisponibles(liste, actifs, contexte, contexte) : []),
    [recherche, liste, actifs, contexte],
  );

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
          key={`${onglet} ${sousCategorie} ${recherche && "recherche"}`}
          entrees={entrees}
          contexte={contexte}
          defilant={defilant}
        />
      )}
      {equivalents.length > 0 && (
        <section className="mt-6">
          <h2 className="mb-3 text-[15px] font-semibold">{traduire("Équivalents disponibles (même DCI)")}</h2>
          <div className="grid grid-cols-[repeat(auto-fill,minmax(10.5rem,1fr))] gap-3">
            {equivalents.map((produit) => (
              <CarteProduit
                key={produit._id}
                nom={produit.nom}
                photo={produit.photo}
                teinteDe={produit.categorieId}
                categorie={indexerParId(categories).get(produit.categorieId)?.nom}
                prix={produit.prix}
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
  entrees: readonly Entree[];
  contexte: ContexteCartes;
  defilant: HTMLElement | null;
}

function Rangees({ entrees, contexte, defilant }: ProprietesRangees) {
  // The quantities of the sale, read here so that a tap draws again only the cards it concerns.
  etatVente(useShallow(({ panier, envoi, commandeId }) => [panier, envoi, commandeId]));
  const { quantites, quantitesEnregistrees } = chiffresVente();

  const carte = (rang: number) => {
    const entree = entrees[rang];
    if (!entree) return null;
    const cle = cleEntree(entree);
    if ("forfait" in entree)
      return <CarteForfait key={cle} forfait={entree.forfait} dansPanier={quantites.get(cle) ?? 0} />;
    if ("modele" in entree) return <CarteModele key={cle} entree={entree} contexte={contexte} />;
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
      carte={carte}
      defilant={defilant}
      className="scroll-mt-18 lg:scroll-mt-32"
    />
  );
}
