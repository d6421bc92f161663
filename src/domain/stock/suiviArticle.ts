import type { Article } from "@/core/data/documents/catalogue";
import type { PartLot } from "@/core/data/documents/commun";
import { parCreation } from "@/core/data/documents/ordres";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { comparerTextes } from "@/core/settings/textes";
import { suivreDepart } from "./stockDepart";
import { suivreLots } from "./suiviLots";

/** `aCompter`: nobody has said yet how much there was, so it may be sold. */
export type StatutStock = "epuise" | "bas" | "ok" | "aCompter";

export interface EtatStockArticle {
  article: Article;
  quantite: number;
  /** Always `ok` for a returnable packaging. */
  statut: StatutStock;
  /** Last purchase cost. */
  cout: number;
  coutMoyen: number;
  /** The average cost since each instant, oldest first. */
  couts: readonly CoutDepuis[];
  valeur: number;
  /** Archived before anything happened to what was entered at first: mostly a mistake. */
  departSeul: boolean;
  /** The last count, or the article's creation. What follows counts from there. */
  reference: { date: string; quantite: number; inventaire: boolean };
  entrees: number;
  ventes: number;
  pertes: number;
  /** Empties left by sales. */
  vides: number;
  sorties: number;
  /** Counts that should have found something else than they were told. */
  comptesRevus: readonly CompteRevu[];
  /** What there is of each lot of a perishable article, the first to expire first, undated goods among them. */
  lots: readonly PartLot[];
}

export interface CoutDepuis {
  depuis: string;
  cout: number;
}

export interface CompteRevu {
  source: string;
  attendu: number;
  /** The count before it, or the article's creation. */
  depuis: string;
}

export type Compteur = "entrees" | "ventes" | "pertes" | "vides" | "sorties";

/** One thing that happened to one article. */
export interface Fait {
  creeLe: string;
  /** `vide`: an empty left by a sale; it has no part in the average cost. */
  type: "inventaire" | "entree" | "sortie" | "cout" | "vide" | "rappel";
  quantite: number;
  cout?: number;
  /** Order at one instant: count, movement, sale, return, cost change. */
  rang: number;
  compteur?: Compteur;
  ancien?: number;
  /** Of a count: its document, and the one that it replaces. */
  compte?: string;
  remplace?: string;
  /** What a count expected. */
  theorique?: number;
  /** Neither bought nor found: the article starts with it. */
  initial?: boolean;
  /** Cancelled at that instant: it never was, but for whoever looked at the shelf before. */
  annuleLe?: string;
  /** Which lots it moved, found or recalled; missing where nobody noted them. */
  lots?: readonly PartLot[];
  /** Document that says so; it settles what comes first at one instant, in whatever order documents arrive. */
  source: string;
}

const AUCUN: readonly never[] = [];

const statutStock = (quantite: number, seuil?: number): StatutStock => {
  if (quantite <= TOLERANCE_QUANTITE) return "epuise";
  return seuil !== undefined && quantite <= seuil + TOLERANCE_QUANTITE ? "bas" : "ok";
};

export const vaManquer = ({ statut }: Pick<EtatStockArticle, "statut">): boolean =>
  statut === "epuise" || statut === "bas";

/**
 * Whether an article started with a stock that was never told: it was neither counted nor received before its first sale.
 * What comes in later tells its level, unless more than that was sold already.
 */
function departInconnu(
  { reference, entrees, quantite }: Pick<EtatStockArticle, "reference" | "entrees" | "quantite">,
  faits: readonly Fait[],
): boolean {
  if (reference.inventaire || (entrees > 0 && quantite >= 0)) return false;
  const premier = faits.find(({ type, annuleLe }) => !annuleLe && (type === "entree" || type === "sortie"));
  return premier?.type !== "entree";
}

const porteCout = (cout: number | undefined): cout is number => cout !== undefined && cout >= 0;

/** An average of 0 says that no purchase price is known yet: it neither holds down the first one nor replaces it. */
const estConnu = (coutMoyen: number | undefined): coutMoyen is number => !!coutMoyen && coutMoyen > 0;

/** Follows the average cost through what happens to an article. */
function suivreCout(coutDepart: number) {
  let quantite = 0;
  let cout = coutDepart;
  const couts: CoutDepuis[] = [{ depuis: "", cout }];
  return {
    couts,
    noter(e: Fait) {
      const avant = cout;
      if (e.type === "inventaire") {
        quantite = e.quantite;
        if (estConnu(e.cout)) cout = e.cout;
      } else if (e.type === "cout") {
        cout = e.cout ?? cout;
      } else if (e.type === "sortie") {
        quantite -= e.quantite;
      } else if (e.type === "entree") {
        if (porteCout(e.cout)) {
          const total = quantite + e.quantite;
          const moyenne = quantite > TOLERANCE_QUANTITE && estConnu(cout);
          cout = moyenne ? (quantite * cout + e.quantite * e.cout) / total : e.cout;
        }
        quantite += e.quantite;
      }
      if (cout !== avant) couts.push({ depuis: e.creeLe, cout });
    },
    moyen: () => Math.round(cout * 100) / 100,
  };
}

/** Order at one instant: what a document says comes first whatever order documents arrive in. */
export const ordreFaits = (a: Fait, b: Fait) =>
  parCreation(a, b) || a.rang - b.rang || comparerTextes(a.source, b.source);

const AUCUN_MOUVEMENT: Readonly<Record<Compteur, number>> = {
  entrees: 0,
  ventes: 0,
  pertes: 0,
  vides: 0,
  sorties: 0,
};

/** Follows the level and the value of an article through all of its facts, given in their order. */
export function suivreArticle(article: Article, faits: readonly Fait[]) {
  const cout = suivreCout(faits.find(({ type }) => type === "cout")?.ancien ?? article.cout);
  let reference = { date: article.creeLe, quantite: 0, inventaire: false };
  let total = { ...AUCUN_MOUVEMENT };
  return {
    couts: cout.couts,
    noter(fait: Fait) {
      const { creeLe: date, quantite, compteur } = fait;
      if (fait.type === "inventaire") {
        reference = { date, quantite, inventaire: true };
        total = { ...AUCUN_MOUVEMENT };
      } else if (compteur && date > reference.date) total[compteur] += quantite;
      cout.noter(fait);
    },
    niveau() {
      const entrees = arrondiQuantite(total.entrees);
      const ventes = arrondiQuantite(total.ventes);
      const pertes = arrondiQuantite(total.pertes);
      const vides = arrondiQuantite(total.vides);
      const sorties = arrondiQuantite(total.sorties);
      const quantite = arrondiQuantite(reference.quantite + entrees + vides - ventes - pertes - sorties);
      const coutMoyen = cout.moyen();
      const valeur = Math.round(Math.max(0, quantite) * coutMoyen);
      return { reference, entrees, ventes, pertes, vides, sorties, quantite, coutMoyen, valeur };
    },
  };
}

/** Whoever counts without network knows neither what the others sell meanwhile nor what they have just counted. */
function revoirComptes({ creeLe }: Article, faits: readonly Fait[]): readonly CompteRevu[] {
  const revus: CompteRevu[] = [];
  let reference = { date: creeLe, quantite: 0 };
  let suivants: Fait[] = [];
  for (const fait of faits) {
    const { creeLe: date, type, quantite, source, theorique = 0 } = fait;
    if (type !== "inventaire") {
      if (date > reference.date) suivants.push(fait);
      continue;
    }
    let attendu = reference.quantite;
    // What was cancelled later had left the shelf.
    for (const { type, quantite, annuleLe } of suivants)
      if (!annuleLe || annuleLe > date) attendu += type === "sortie" ? -quantite : quantite;
    attendu = arrondiQuantite(attendu);
    if (Math.abs(attendu - theorique) > TOLERANCE_QUANTITE)
      revus.push({ source, attendu, depuis: reference.date });
    reference = { date, quantite };
    suivants = [];
  }
  return revus;
}

function statutArticle(
  { consigne, seuil }: Article,
  niveau: Parameters<typeof departInconnu>[0],
  faits: readonly Fait[],
): StatutStock {
  if (consigne) return "ok";
  return departInconnu(niveau, faits) ? "aCompter" : statutStock(niveau.quantite, seuil);
}

export function etatArticle(article: Article, faits: readonly Fait[]): EtatStockArticle {
  const suivi = suivreArticle(article, faits);
  const lots = article.perissable && suivreLots(article);
  for (const fait of faits) {
    if (fait.annuleLe) continue;
    suivi.noter(fait);
    if (lots) lots.noter(fait);
  }
  const niveau = suivi.niveau();
  const achat = faits.findLast((f) => f.type === "cout" || (f.type === "entree" && porteCout(f.cout)));
  return {
    article,
    ...niveau,
    couts: suivi.couts,
    statut: statutArticle(article, niveau, faits),
    cout: achat?.cout ?? article.cout,
    departSeul: !article.actif && faits.filter(({ annuleLe }) => !annuleLe).every(suivreDepart()),
    comptesRevus: revoirComptes(article, faits),
    lots: lots ? lots.restants() : AUCUN,
  };
}
