import type { Article } from "@/core/data/documents/catalogue";
import { sommeDe } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { estConsigne } from "./emballages";
import type { histoireStock } from "./niveaux";
import { type Fait, suivreArticle } from "./suiviArticle";

/** At cost. */
export interface VariationStock {
  valeur: number;
  /** Part of it that articles started with. */
  initial: number;
}

/** Source of a level that no document tells. */
const DEDUIT = "";

/** Adds what the value of one article did to the periods that these instants end. */
function varier(
  article: Article,
  faits: readonly Fait[],
  instants: readonly string[],
  variations: readonly VariationStock[],
): void {
  const suivi = suivreArticle(article, faits);
  let [rang, valeur, connu] = [0, 0, false];
  const clore = () => {
    const variation = variations[rang];
    const atteinte = suivi.niveau().valeur;
    if (variation) variation.valeur += atteinte - valeur;
    valeur = atteinte;
  };
  for (const fait of faits) {
    if (fait.creeLe >= (instants[rang] ?? "")) {
      clore();
      while (rang < instants.length && fait.creeLe >= (instants[rang] as string)) rang++;
      if (rang === instants.length) return;
    }
    const initial = fait.initial || (fait.type === "inventaire" && !connu);
    const avant = initial ? suivi.niveau().valeur : 0;
    suivi.noter(fait);
    if (initial) (variations[rang] as VariationStock).initial += suivi.niveau().valeur - avant;
    connu ||= fait.source !== DEDUIT && (fait.type === "inventaire" || fait.compteur === "entrees");
  }
  clore();
}

/**
 * The facts of an article whose old sales this device has forgotten: the first count since an instant tells what there
 * was at that instant.
 */
function retrouverNiveau(faits: readonly Fait[], depuis: string): readonly Fait[] {
  const avant = faits.filter(({ creeLe }) => creeLe < depuis);
  const apres = faits.slice(avant.length);
  const rang = apres.findIndex(({ type }) => type === "inventaire");
  const compte = apres[rang];
  if (!compte) return faits;
  const bouge = sommeDe(apres.slice(0, rang), ({ type, quantite }) =>
    type === "sortie" ? -quantite : quantite,
  );
  const quantite = arrondiQuantite((compte.theorique ?? 0) - bouge);
  const creeLe = new Date(Date.parse(depuis) - 1).toISOString();
  return [...avant, { creeLe, type: "inventaire", rang: 0, quantite, source: DEDUIT }, ...apres];
}

/**
 * What the value of the stock did until each of these instants since the one before, returnable packaging aside.
 * `oublie`: this device has forgotten sales from before the first of them. It stops after each article, for whoever has
 * thousands of them and something else to do.
 */
export function* variationsStock(
  { etats, faits }: ReturnType<typeof histoireStock>,
  instants: readonly string[],
  oublie: boolean,
): Generator<undefined, VariationStock[]> {
  const variations = instants.map(() => ({ valeur: 0, initial: 0 }));
  for (const { article } of etats.values()) {
    const siens = faits.get(article._id);
    if (!siens || estConsigne(article)) continue;
    varier(article, oublie ? retrouverNiveau(siens, instants[0] ?? "") : siens, instants, variations);
    yield;
  }
  return variations;
}
