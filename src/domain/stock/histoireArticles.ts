import type { Article } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import type { CoutArticle, Inventaire, Mouvement } from "@/core/data/documents/stock";
import type { Annulation, Ligne, Retour } from "@/core/data/documents/ventes";
import { dateLigneInventaire } from "@/core/data/listes";
import { valeurLe } from "@/core/settings/valeursDatees";
import { COMPTEURS_MOUVEMENT, entreEnStock } from "./natures";
import { consoRevenue } from "./retoursStock";
import { estStockInitial } from "./stockInitial";
import type { Fait } from "./suiviArticle";

/** The packaging in which an article left the shelf, to the day. */
export function emballageLe(article: Article | undefined, instant: string): string | undefined {
  const { emballageId, avant } = article ?? {};
  return avant ? valeurLe({ emballageId, avant }, instant.slice(0, 10) as Jour).emballageId : emballageId;
}

/** What happened to each stock article, as the documents that are noted here tell it. */
export function histoireArticles(suivis: readonly Article[]) {
  const articles = new Map(suivis.map((article) => [article._id, article]));
  const faits = new Map<string, Fait[]>();
  const comptes = new Map<string, readonly Fait[]>();
  /** When each cancelled line was. */
  const annulees = new Map<string, string>();
  /** Those whose state has to be worked out again. */
  const touches = new Set(articles.keys());

  const noter = (articleId: string, fait: Fait) => {
    if (!articles.has(articleId)) return;
    const connus = faits.get(articleId);
    if (connus) connus.push(fait);
    else faits.set(articleId, [fait]);
    touches.add(articleId);
  };

  /** A device whose clock ran ahead doesn't keep its count above the one that was put in its place. */
  const noterCompte = (articleId: string, fait: Fait) => {
    const deja = comptes.get(articleId) ?? [];
    if (deja.some(({ remplace, creeLe }) => remplace === fait.compte && creeLe <= fait.creeLe)) return;
    const evince = fait.remplace && deja.find(({ compte }) => compte === fait.remplace);
    if (evince && evince.creeLe >= fait.creeLe)
      faits.set(
        articleId,
        (faits.get(articleId) ?? []).filter((autre) => autre !== evince),
      );
    comptes.set(articleId, [...deja, fait]);
    noter(articleId, fait);
  };

  const noterInventaire = (inventaire: Inventaire) => {
    const source = inventaire.creeLe + inventaire._id;
    for (const ligne of inventaire.lignes) {
      const creeLe = dateLigneInventaire(inventaire, ligne);
      const { compte: quantite, coutMoyen: cout, theorique, remplace } = ligne;
      const fait = { creeLe, type: "inventaire", rang: 0, quantite, cout, theorique, source } as const;
      noterCompte(ligne.articleId, { ...fait, compte: inventaire._id, remplace });
    }
  };

  const noterMouvement = (mouvement: Mouvement) => {
    const { _id: source, creeLe, nature, lignes } = mouvement;
    const compteur = COMPTEURS_MOUVEMENT[nature];
    const initial = estStockInitial(mouvement);
    const type = entreEnStock(mouvement) ? "entree" : "sortie";
    for (const { articleId, quantite, cout } of lignes) {
      const coutRecu = nature === "reception" ? cout : undefined;
      noter(articleId, { creeLe, type, rang: 1, compteur, quantite, cout: coutRecu, initial, source });
    }
  };

  const noterVente = ({ _id: source, creeLe, conso }: Ligne) => {
    if (!conso) return;
    const annuleLe = annulees.get(source);
    for (const { articleId, quantite } of conso) {
      const vente = { creeLe, rang: 2, quantite, source, annuleLe };
      noter(articleId, { ...vente, type: "sortie", compteur: "ventes" });
      const emballage = emballageLe(articles.get(articleId), creeLe);
      if (emballage) noter(emballage, { ...vente, type: "vide", compteur: "vides" });
    }
  };

  const noterRetour = (retour: Retour, lignes: readonly Ligne[]) => {
    const { _id: source, creeLe, conso } = retour;
    if (!conso?.length) return;
    const revenue = consoRevenue(retour, annulees, lignes);
    const annuleLe = retour.lignes.flatMap(({ ligneId }) => annulees.get(ligneId) ?? []).sort()[0];
    for (const [rang, { articleId, quantite }] of conso.entries()) {
      const tenue = revenue[rang]?.quantite ?? 0;
      const reprise = { creeLe, type: "sortie", rang: 3, compteur: "ventes", source } as const;
      noter(articleId, { ...reprise, quantite: -tenue });
      if (tenue < quantite) noter(articleId, { ...reprise, quantite: tenue - quantite, annuleLe });
    }
  };

  const noterCout = ({ _id: source, creeLe, articleId, cout, ancien }: CoutArticle) =>
    noter(articleId, { creeLe, type: "cout", rang: 4, quantite: 0, cout, ancien, source });

  const retirerVente = ({ _id, creeLe, conso }: Ligne) => {
    for (const { articleId } of conso ?? [])
      for (const id of [articleId, emballageLe(articles.get(articleId), creeLe)]) {
        const connus = id && faits.get(id);
        if (!connus) continue;
        faits.set(
          id,
          connus.map((fait) => (fait.source === _id ? { ...fait, annuleLe: annulees.get(_id) } : fait)),
        );
        touches.add(id);
      }
  };

  /** To call before the sales that come with it are noted. `notees`: those that were already. */
  const annuler = ({ ligneId, creeLe }: Annulation, notees: readonly Ligne[]) => {
    const deja = annulees.get(ligneId);
    if (!deja || creeLe < deja) annulees.set(ligneId, creeLe);
    const ligne = notees.findLast(({ _id }) => _id === ligneId);
    if (ligne) retirerVente(ligne);
  };

  return {
    articles,
    faits,
    touches,
    noterInventaire,
    noterMouvement,
    noterVente,
    noterRetour,
    noterCout,
    annuler,
  };
}
