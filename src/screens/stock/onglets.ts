/*
 * Declares the tabs of the stock screen as one table and works out which of them a person gets. An
 * entry carries its label, a loader that imports its component on demand, and in some cases a
 * condition (si) and a number to show (compte). Both read the same context of role, sector, data
 * and analysis, so they are pure functions of those four. The exported function is wrapped in
 * memoriserListes and passes the table with the context to ongletsVisibles.
 */
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import type { Article } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { memoriserListes } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import type { AnalyseStock } from "@/domain/purchasing/analyseStock";
import { estConsigne } from "@/domain/stock/emballages";
import { type OngletEcran, ongletsVisibles } from "@/ui/blocks/ongletsEcran";
import { estSuivi } from "./list/listeArticles";
import type { ProprietesOnglet } from "./proprietesOnglet";

interface ContexteOnglets {
  role: string | undefined;
  secteur: string;
  donnees: Collections;
  /** Comes a moment after the levels. */
  analyse: AnalyseStock | undefined;
}

/**
 * Shared by the condition and the count of the "emballages" tab, so that both speak of the same
 * articles.
 */
const estEmballage = (article: Article) => article.actif && estConsigne(article);

/** Those that follow the articles. */
const ONGLETS: readonly OngletEcran<ContexteOnglets, ProprietesOnglet>[] = [
  {
    id: "articles",
    libelle: traduire("Articles"),
    compte: ({ donnees }) => donnees.articles.filter(estSuivi).length,
    charger: () => import("./list/OngletArticles").then((m) => m.OngletArticles),
  },
  {
    id: "categories",
    libelle: traduire("Catégories"),
    si: ({ role }) => aDroit(role, "admin"),
    compte: ({ donnees }) => donnees.categories.length,
    charger: () => import("./OngletCategories").then((m) => m.OngletCategories),
  },
  {
    id: "mouvements",
    libelle: traduire("Mouvements"),
    // An inventory counts as one entry beside the movements: 40 movements and 3 inventories show
    // 43.
    compte: ({ donnees }) => donnees.mouvements.length + donnees.inventaires.length,
    charger: () => import("./log/OngletMouvements").then((m) => m.OngletMouvements),
  },
  {
    id: "inventaires",
    libelle: traduire("Inventaires"),
    compte: ({ donnees }) => donnees.inventaires.length,
    charger: () => import("./log/OngletInventaires").then((m) => m.OngletInventaires),
  },
  {
    id: "pilotage",
    libelle: traduire("Analyse"),
    si: ({ role }) => voitCouts(role),
    // Recommendations of gravity "info" are left out: two of them beside one of another gravity
    // give 1. Without an analysis the result is undefined, not 0.
    compte: ({ analyse }) => analyse?.recommandations.filter(({ gravite }) => gravite !== "info").length,
    charger: () => import("./analysis/OngletAnalyse").then((m) => m.OngletAnalyse),
  },
  {
    id: "lots",
    libelle: traduire("Lots"),
    // The sector "sante" is enough even with no article. Elsewhere it takes one active perishable
    // article that estConsigne turns down.
    si: ({ secteur, donnees }) =>
      secteur === "sante" ||
      donnees.articles.some((article) => article.actif && article.perissable && !estConsigne(article)),
    // Undefined until the analysis is there. Then recalls are added to the lots whose date is
    // today or earlier; a lot without a date never counts. Two recalls, one lot ending today and
    // one ending tomorrow give 3.
    compte: ({ donnees, analyse }) =>
      analyse &&
      donnees.rappelsLots.length +
        analyse.lots.filter(({ peremption }) => peremption && peremption <= analyse.aujourdhui).length,
    charger: () => import("./tracking/OngletLots").then((m) => m.OngletLots),
  },
  {
    id: "series",
    libelle: traduire("Numéros de série"),
    // Unlike the lots, this does not look at actif: an inactive article with serie keeps the tab.
    si: ({ secteur, donnees }) => secteur === "electronique" || donnees.articles.some(({ serie }) => serie),
    charger: () => import("./tracking/OngletSeries").then((m) => m.OngletSeries),
  },
  {
    id: "emballages",
    libelle: traduire("Emballages"),
    // An admin gets the tab before any such article exists, with a count of 0.
    si: ({ role, donnees }) => donnees.articles.some(estEmballage) || aDroit(role, "admin"),
    compte: ({ donnees }) => donnees.articles.filter(estEmballage).length,
    charger: () => import("./tracking/OngletEmballages").then((m) => m.OngletEmballages),
  },
  {
    id: "balles",
    libelle: traduire("Balles"),
    si: ({ secteur, donnees }) =>
      secteur === "mode" || donnees.balles.length > 0 || donnees.produits.some(({ prixLibre }) => prixLibre),
    // The subtraction supposes at most one end for a bale: 5 bales and 2 ends give 3.
    compte: ({ donnees }) => donnees.balles.length - donnees.finsBalles.length,
    charger: () => import("./tracking/OngletBalles").then((m) => m.OngletBalles),
  },
];

/** The tabs that somebody gets, counted again only when one of these lists has changed: not at each sale. */
export const ongletsStock = memoriserListes(
  (donnees, role: string | undefined, secteur: string, analyse: AnalyseStock | undefined) =>
    ongletsVisibles(ONGLETS, { donnees, role, secteur, analyse }),
);
