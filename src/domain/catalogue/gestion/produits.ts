import { type Article, type Produit, produit } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { numeroterNoms } from "@/core/settings/textes";
import { autrePorteur, codesDuProduit } from "../codesBarres";
import { refusNomArticle } from "./articles";
import {
  type Catalogue,
  type Contexte,
  changee,
  choisirPresents,
  exigerCategorie,
  type Fiche,
  montantJournal,
  nomDemande,
  nouvelle,
  RefusGestion,
  type Regle,
  rempli,
  retrouver,
} from "./regle";

/** All that a request may change: its name is read apart, and a variant follows its model. */
const { _id, _rev, type, creeLe, appareil, parId, nom, variante, ...DETAILS } = produit.champs;
type Detail = keyof typeof DETAILS;
const NOMS_DETAILS = Object.keys(DETAILS) as Detail[];

/** Null, an empty text and an empty group remove a detail. */
export type DemandeProduit = { _id?: string; nom: string } & {
  [C in Detail]?: Produit[C] | null | (C extends "validation" ? boolean : never);
};

export type FicheProduit = Fiche<Produit>;

/** The request that saves a whole product: what it lacks is told, since an absent field would stay as it is. */
export function demandeProduit(produit: FicheProduit): DemandeProduit {
  const { diluant, diluantsCompris } = produit;
  return {
    _id: produit._id,
    nom: produit.nom,
    prix: produit.prix,
    categorieId: produit.categorieId,
    actif: produit.actif,
    composition: produit.composition ?? [],
    options: produit.options ?? [],
    formule: produit.formule ?? false,
    codeBarre: produit.codeBarre ?? "",
    parPoids: produit.parPoids ?? false,
    prixLibre: produit.prixLibre ?? false,
    mesure: produit.mesure ?? null,
    duree: produit.duree ?? null,
    parc: produit.parc ?? null,
    sante: produit.sante ?? null,
    garantieMois: produit.garantieMois ?? null,
    photo: produit.photo ?? null,
    marque: produit.marque ?? "",
    validation: produit.validation ?? false,
    prixGros: produit.prixGros ?? {},
    unitesVente: produit.unitesVente ?? [],
    // The mixers of a bottle have a form of their own.
    ...("diluant" in produit && { diluant: diluant ?? null }),
    ...("diluantsCompris" in produit && { diluantsCompris: diluantsCompris ?? null }),
  };
}

/** Without the texts that are blank and the groups that hold nothing. */
const epurer = (produit: Produit): Produit => ({
  ...produit,
  codeBarre: produit.codeBarre?.trim() || undefined,
  marque: produit.marque?.trim() || undefined,
  photo: produit.photo || undefined,
  mesure: (produit.parPoids && produit.mesure) || undefined,
  unitesVente: rempli(produit.unitesVente),
  prixGros: rempli(produit.prixGros),
  sante: rempli(produit.sante),
  validation: produit.validation || undefined,
});

export const enregistrerProduit: Regle<DemandeProduit, { id: string }> = (catalogue, demande, contexte) => {
  const { produits } = catalogue;
  const ancien = retrouver(produits, demande._id);
  const nom = nomDemande(demande) || ancien?.nom;
  if (!nom) throw new RefusGestion(traduire("Indiquez un nom."));
  const modele = indexerParId(catalogue.modeles).get(ancien?.variante?.modeleId ?? "");
  const champs = {
    nom,
    ...choisirPresents(demande, NOMS_DETAILS),
    ...(modele && { categorieId: modele.categorieId }),
  } as Partial<Produit>;
  const produit = epurer(
    ancien ? { ...ancien, ...champs } : nouvelle<Produit>("produit", { actif: true, ...champs }, contexte),
  );

  exigerCategorie(catalogue, produit, ancien);

  const codes = codesDuProduit(produit);
  const pris = codes.some((code) => autrePorteur(produits, code, produit._id));
  if (pris || new Set(codes).size < codes.length)
    throw new RefusGestion(traduire("Ce code-barres est déjà utilisé par un autre article."));

  const [avant, apres] = [ancien ?? produit, produit].map(({ prix }) => montantJournal(catalogue, prix));
  return {
    fiches: [changee(produit, {})],
    journal: ancien
      ? { action: "produit.modification", detail: `${nom} : ${avant} → ${apres}` }
      : { action: "produit.creation", detail: nom },
    reponse: { id: produit._id },
  };
};

/** A new stock article that counts one product and stops its sale when it runs out. */
export const articleDeProduit = (
  champs: Pick<Article, "nom" | "famille" | "unite" | "seuil" | "cout">,
  contexte: Contexte,
): Article => nouvelle<Article>("article", { ...champs, bloquer: true, actif: true }, contexte);

/** Family of a stock article that follows a product: the name of its category. */
export const familleDeCategorie = ({ categories }: Pick<Catalogue, "categories">, id: string): string =>
  categories.find(({ _id }) => _id === id)?.nom ?? "Divers";

export interface SuiviProduit {
  produitId: string;
  unite: string;
  seuil: number;
  cout: number;
}

/** Gives products of the menu a stock article each: all together or none, as a second try would find their names taken. */
export const suivreDepuisMenu: Regle<
  { produits: readonly SuiviProduit[] },
  { articles: { produitId: string; articleId: string }[] }
> = (catalogue, { produits: suivis }, contexte) => {
  const parId = indexerParId(catalogue.produits);
  const numeros = numeroterNoms([
    ...catalogue.articles.map(({ nom }) => nom),
    ...suivis.flatMap(({ produitId }) => parId.get(produitId)?.nom ?? []),
  ]);
  const pris = new Map(catalogue.articles.map((article) => [numeros.get(article.nom), article]));
  const crees = suivis.map(({ produitId, unite, seuil, cout }) => {
    const produit = parId.get(produitId);
    if (!produit) throw new RefusGestion(traduire("Article du menu introuvable."), "introuvable");
    const { nom } = produit;
    const numero = numeros.get(nom);
    const existant = pris.get(numero);
    if (existant)
      throw new RefusGestion(
        existant.actif
          ? traduire("L'article de stock « {nom} » existe déjà : liez-le depuis la fiche du produit.", {
              nom,
            })
          : refusNomArticle(nom, existant),
      );
    const famille = familleDeCategorie(catalogue, produit.categorieId);
    const article = articleDeProduit({ nom, famille, unite, seuil, cout }, contexte);
    pris.set(numero, article);
    return { article, produit: changee(produit, { composition: [{ articleId: article._id, quantite: 1 }] }) };
  });
  const n = crees.length;
  return {
    fiches: crees.flatMap(({ article, produit }) => [article, produit]),
    journal: { action: "stock.suivi", detail: n > 1 ? `${n} articles du menu` : `${n} article du menu` },
    reponse: {
      articles: crees.map(({ article, produit }) => ({ produitId: produit._id, articleId: article._id })),
    },
  };
};
