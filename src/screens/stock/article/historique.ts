import { nomUtilisateur } from "@/core/access/roles";
import type { Article } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Inventaire, Mouvement } from "@/core/data/documents/stock";
import type { Retour } from "@/core/data/documents/ventes";
import { indexer, indexerParId, sommeChamp } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { debutGarde } from "@/core/settings/dates";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { arrondiQuantite } from "@/core/settings/nombres";
import { comparerTextes, joindre } from "@/core/settings/textes";
import { comptesRevus } from "@/domain/stock/comptesRevus";
import { MOUVEMENTS_EMBALLAGE } from "@/domain/stock/emballages";
import { emballageLe } from "@/domain/stock/histoireArticles";
import { stockCourant } from "@/domain/stock/niveaux";
import { consoRevenue } from "@/domain/stock/retoursStock";
import { estStockInitial } from "@/domain/stock/stockInitial";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { ecartCompte, motifPerte, quantiteSignee, sensMouvement } from "../log/journalStock";

export interface EntreeHistorique {
  cle: string;
  le: string;
  libelle: string;
  detail: string;
  /** What it added to the stock; a count sets it instead. */
  change?: number;
}

function deMouvement(mouvement: Mouvement, articleId: string, auteur: string): EntreeHistorique[] {
  const { _id, creeLe, nature, fournisseur, note, lignes } = mouvement;
  const libelle = () => {
    if (estStockInitial(mouvement)) return traduire("Stock initial");
    if (nature === "reception") return traduire("Réception");
    if (nature === "perte")
      return traduire("Perte : {motif}", { motif: motifPerte(mouvement).toLowerCase() });
    return MOUVEMENTS_EMBALLAGE[nature].libelle;
  };
  return lignes.flatMap((ligne, rang) =>
    ligne.articleId === articleId
      ? {
          cle: `${_id} ${rang}`,
          le: creeLe,
          libelle: libelle(),
          detail: joindre(nature !== "perte" && fournisseur, nature !== "reception" && note, auteur),
          change: sensMouvement(mouvement) * ligne.quantite,
        }
      : [],
  );
}

function deComptage(
  inventaire: Inventaire,
  { _id: articleId, unite }: Article,
  auteur: string,
): EntreeHistorique[] {
  const { _id, creeLe, lignes } = inventaire;
  const ligne = lignes.find((comptee) => comptee.articleId === articleId);
  if (!ligne) return [];
  const initial = estStockInitial(inventaire);
  return [
    {
      cle: _id,
      le: creeLe,
      libelle: initial ? traduire("Stock initial") : traduire("Inventaire"),
      detail: joindre(
        traduire("Compté {quantite}", { quantite: quantiteAvecUnite(ligne.compte, unite) }),
        !initial && traduire("écart {ecart}", { ecart: quantiteSignee(ecartCompte(ligne)) }),
        auteur,
      ),
    },
  ];
}

/** What a customer brought back to the shelf. */
const deRetour = (
  { _id, creeLe, ticketNumero }: Retour,
  conso: readonly ConsommationArticle[],
  articleId: string,
  auteur: string,
): EntreeHistorique[] =>
  conso
    .filter((rendu) => rendu.articleId === articleId && rendu.quantite > 0)
    .map(({ quantite }) => ({
      cle: _id,
      le: creeLe,
      detail: auteur,
      change: quantite,
      libelle: traduire("Retour · {numero}", { numero: ticketNumero }),
    }));

/** One entry a day: what sales took of the article, or the empties that they left. */
function ventesParJour(
  article: Article,
  { articles, lignes, annulations }: Collections,
  fuseau: string,
): EntreeHistorique[] {
  const parId = indexerParId(articles);
  const annulees = indexer(annulations, "ligneId");
  const concerne = article.consigne
    ? (articleId: string, le: string) => emballageLe(parId.get(articleId), le) === article._id
    : (articleId: string) => articleId === article._id;
  const jours = new Map<string, { le: string; quantite: number; lignes: number }>();
  for (const { _id, creeLe, conso } of lignes) {
    const prises = conso?.filter(({ articleId }) => concerne(articleId, creeLe));
    if (!prises?.length || annulees.has(_id)) continue;
    const jour = jourDansFuseau(creeLe, fuseau);
    const connu = jours.get(jour) ?? { quantite: 0, lignes: 0 };
    // Lines come in their order: the day's entry stands where its last one does.
    jours.set(jour, {
      le: creeLe,
      quantite: connu.quantite + sommeChamp(prises, "quantite"),
      lignes: connu.lignes + 1,
    });
  }
  return [...jours].map(([jour, { le, quantite, lignes: nombre }]) => ({
    cle: jour,
    le,
    libelle: article.consigne ? traduire("Vides laissés par les ventes") : traduire("Ventes de la journée"),
    detail: traduirePluriel(nombre, "{n} ligne de commande", "{n} lignes de commande"),
    change: arrondiQuantite(article.consigne ? quantite : -quantite),
  }));
}

/** What happened to an article, newest first. */
export function historiqueArticle(
  article: Article,
  donnees: Collections,
  fuseau: string,
): EntreeHistorique[] {
  const auteur = (parId: IdPersonne | undefined) => nomUtilisateur(donnees, parId);
  const annulees = indexer(donnees.annulations, "ligneId");
  return [
    ...donnees.mouvements.flatMap((m) => deMouvement(m, article._id, auteur(m.parId))),
    ...comptesRevus(donnees.inventaires, stockCourant(donnees), debutGarde()).flatMap((i) =>
      deComptage(i, article, auteur(i.parId)),
    ),
    ...donnees.retours.flatMap((retour) =>
      deRetour(retour, consoRevenue(retour, annulees, donnees.lignes), article._id, auteur(retour.parId)),
    ),
    ...ventesParJour(article, donnees, fuseau),
  ].sort((a, b) => comparerTextes(b.le, a.le));
}
