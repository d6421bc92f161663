import type { Article, Categorie } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import type { FicheArticle } from "@/domain/catalogue/gestion/articles";
import { coutUnitaire, type EtatStockArticle } from "./niveaux";

/** A stock article as its forms hold it. */
export interface SaisieArticle {
  nom: string;
  famille: string;
  unite: string;
  consigne: boolean;
  parLot: boolean;
  nomLot: string;
  tailleLot?: number;
  /** Returnable crate that comes with each pack; empty for none, as the next ones. */
  casierId: string;
  emballageId: string;
  fournisseurId: string;
  seuil?: number;
  /** 0 when it isn't known. */
  cout: number;
  /** What is there on the day the article is created. */
  stock?: number;
  couverture?: number;
  perissable: boolean;
  serie: "" | NonNullable<Article["serie"]>;
  bloquer: boolean;
  actif: boolean;
}

/** Sectors that count bottles and dishes, and whose bottles come with soft drinks to mix them with. */
export const secteurDeBar = (secteur: string): boolean => secteur === "restauration" || secteur === "loisirs";

interface Metier {
  secteur: string;
  modules: readonly string[];
}

/** How a trade counts what it buys and sells as it is. The boxes of a pharmacy have a last day. */
export const articleDuMetier = (secteur: string): Pick<SaisieArticle, "unite" | "perissable"> => ({
  unite: secteur === "sante" ? "boîte" : secteurDeBar(secteur) ? "bouteille" : "pièce",
  perissable: secteur === "sante",
});

/** The same for what a product on sale takes from the stock: where meals are served, the bar pours bottles. */
export function articleDuRayon(
  { secteur, modules }: Metier,
  { station }: Partial<Pick<Categorie, "station">> = {},
): Pick<SaisieArticle, "unite" | "perissable"> {
  const sien = articleDuMetier(secteur);
  if (sien.perissable || !modules.includes("restauration")) return sien;
  return { ...sien, unite: station === "bar" ? "bouteille" : "portion" };
}

/** The purchase price that a form shows: what the purchases have averaged. */
const coutConnu = (article: Article | undefined, etat: EtatStockArticle | undefined): number =>
  etat && !article?.consigne ? Math.round(coutUnitaire(etat)) : (article?.cout ?? 0);

export const saisieDArticle = (
  article: Article | undefined,
  etat: EtatStockArticle | undefined,
  initiale: Partial<SaisieArticle> = {},
): SaisieArticle => {
  const { conditionnement } = article ?? {};
  return {
    nom: "",
    famille: "",
    unite: "bouteille",
    consigne: false,
    perissable: false,
    serie: "",
    seuil: 6,
    bloquer: true,
    actif: true,
    couverture: 7,
    fournisseurId: "",
    emballageId: "",
    ...initiale,
    ...article,
    cout: coutConnu(article, etat),
    parLot: !!conditionnement,
    nomLot: conditionnement?.nom ?? initiale.nomLot ?? traduire("casier"),
    tailleLot: conditionnement?.quantite ?? 24,
    casierId: conditionnement?.emballageId ?? "",
  };
};

/** What keeps a stock article from being saved, by field. */
export const verifierArticle = ({
  nom,
  unite,
  consigne,
  parLot,
  nomLot,
  tailleLot = 0,
  seuil,
}: SaisieArticle) => ({
  nom: !nom.trim() && traduire("Indiquez le nom de l’article."),
  unite: !unite && traduire("Choisissez l’unité de comptage."),
  ...(!consigne && {
    seuil: seuil === undefined && traduire("Indiquez le seuil d’alerte."),
    nomLot: parLot && !nomLot.trim() && traduire("Indiquez le nom du lot."),
    tailleLot: parLot && tailleLot < 2 && traduire("Un lot compte au moins 2 unités."),
  }),
});

const COUVERTURE_MAX = 90;

/**
 * The article that a form without faults describes. `stocke` is the one that it changes, `coutMontre` the cost that it
 * showed first: a cost that nobody changed goes back as it is stored, since the average shown comes from it.
 */
export function articleSaisi(
  saisie: SaisieArticle,
  stocke: Article | undefined,
  coutMontre: number,
): FicheArticle {
  const { nom, famille, unite, consigne, parLot, nomLot, tailleLot = 0, cout, seuil = 0 } = saisie;
  const change = cout !== coutMontre;
  return {
    _id: stocke?._id,
    nom: nom.trim(),
    famille: famille.trim() || "Divers",
    unite,
    consigne: consigne || undefined,
    conditionnement:
      parLot && !consigne
        ? { nom: nomLot.trim(), quantite: tailleLot, emballageId: saisie.casierId || undefined }
        : undefined,
    seuil: consigne ? 0 : seuil,
    cout: stocke && !change ? stocke.cout : cout,
    ...(stocke && change && !consigne && { revaloriser: true }),
    bloquer: !consigne && saisie.bloquer,
    perissable: !consigne && saisie.perissable,
    serie: (!consigne && saisie.serie) || undefined,
    emballageId: (!consigne && saisie.emballageId) || undefined,
    fournisseurId: saisie.fournisseurId || undefined,
    couverture: Math.min(COUVERTURE_MAX, saisie.couverture || 7),
    actif: saisie.actif,
  };
}
