import type { Article } from "@/core/data/documents/catalogue";
import { sommeDe } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { estConsigne } from "./emballages";
import type { histoireStock } from "./niveaux";
import { DEDUIT, suivreDepart } from "./stockDepart";
import { type Fait, suivreArticle } from "./suiviArticle";
import { debutVentesGardees, niveauConnu } from "./ventesGardees";

/** At cost. */
export interface VariationStock {
  valeur: number;
  /** Part of it that articles started with. */
  initial: number;
}

/**
 * Follows an article through its facts, and tells what each adds to the value that it started with, which nobody bought: what
 * is found beyond the level that was expected, and what the first known cost makes of goods already there.
 */
function suivreValeurDepart(suivi: ReturnType<typeof suivreArticle>) {
  const ditDepart = suivreDepart();
  let trouve = 0;
  return (fait: Fait): number => {
    const depart = ditDepart(fait);
    if (fait.type === "sortie" || fait.type === "vide") {
      suivi.noter(fait);
      return 0;
    }
    const avant = suivi.niveau();
    suivi.noter(fait);
    const apres = suivi.niveau();
    const deja = Math.max(0, trouve);
    if (depart) trouve += apres.valeur - avant.valeur;
    else if (!avant.coutMoyen) trouve += Math.round(Math.max(0, avant.quantite) * apres.coutMoyen);
    return Math.max(0, trouve) - deja;
  };
}

/**
 * Adds what the value of one article did to the periods that these instants end, each as it was known then: what was cancelled
 * later had left the shelf, and comes back in the period of its cancellation.
 */
function varier(
  article: Article,
  faits: readonly Fait[],
  instants: readonly string[],
  variations: readonly VariationStock[],
): void {
  const periode = (le: string) => instants.findIndex((fin) => le < fin);
  const revenues = faits.flatMap(({ creeLe, annuleLe }) =>
    annuleLe && periode(creeLe) < periode(annuleLe) ? periode(annuleLe) : [],
  );
  const reprises = [...new Set([0, ...revenues])].sort((a, b) => a - b);
  let valeur = 0;
  for (const [numero, premiere] of reprises.entries()) {
    const fins = instants.slice(0, reprises[numero + 1]);
    const connus = faits.filter(({ annuleLe }) => !annuleLe || annuleLe >= (fins.at(-1) ?? ""));
    const suivi = suivreArticle(article, connus);
    const noter = suivreValeurDepart(suivi);
    let suivant = 0;
    for (const [rang, fin] of fins.entries()) {
      const debut = suivant;
      for (let fait = connus[suivant]; fait && fait.creeLe < fin; fait = connus[++suivant]) {
        const depart = noter(fait);
        if (rang >= premiere) (variations[rang] as VariationStock).initial += depart;
      }
      if (rang < premiere || (suivant === debut && rang > premiere)) continue;
      const atteinte = suivi.niveau().valeur;
      (variations[rang] as VariationStock).valeur += atteinte - valeur;
      valeur = atteinte;
    }
  }
}

/**
 * The facts of an article whose old sales this device has forgotten: the first count since an instant tells what there
 * was at that instant. What was archived without one has sold what it then had: its sales cost what they did.
 */
function retrouverNiveau(faits: readonly Fait[], depuis: string, connu: boolean): readonly Fait[] {
  const avant = faits.filter(({ creeLe }) => creeLe < depuis);
  const apres = faits.slice(avant.length);
  const compte = apres.find(({ type }) => type === "inventaire");
  if (!compte && connu) return faits;
  const connus = apres
    .slice(0, compte && apres.indexOf(compte))
    .filter(({ annuleLe }) => !annuleLe || (compte && annuleLe > compte.creeLe));
  const bouge = sommeDe(connus, ({ type, quantite }) => (type === "sortie" ? -quantite : quantite));
  const quantite = arrondiQuantite((compte?.theorique ?? 0) - bouge);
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
  const [depart = ""] = instants;
  const debut = debutVentesGardees(etats, oublie ? depart : "");
  for (const etat of etats.values()) {
    const { article, departSeul } = etat;
    const siens = faits.get(article._id);
    if (!siens || estConsigne(article) || departSeul) continue;
    const connus = oublie ? retrouverNiveau(siens, depart, niveauConnu(etat, debut)) : siens;
    varier(article, connus, instants, variations);
    yield;
  }
  return variations;
}
