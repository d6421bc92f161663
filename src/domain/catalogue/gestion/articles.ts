import type { Article } from "@/core/data/documents/catalogue";
import type { CoutArticle } from "@/core/data/documents/stock";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import {
  type Contexte,
  enregistrerFiche,
  type Fiche,
  nomDemande,
  nouvelle,
  RefusGestion,
  type Regle,
} from "./regle";

/** With `revaloriser`, the cost counts from now on: what was bought before keeps its own. */
export type FicheArticle = Fiche<Article> & { revaloriser?: boolean };

/** An archived article is in no list where somebody would look for it. */
export const refusNomArticle = (nom: string, { actif }: Pick<Article, "actif">): string =>
  actif
    ? traduire("L'article de stock « {nom} » existe déjà.", { nom })
    : traduire(
        "L'article de stock « {nom} » existe déjà, archivé : rouvrez-le dans Stock, parmi les « Archivés ».",
        { nom },
      );

/** What a returnable packaging never has: a level to watch, lots, serial numbers, a packaging of its own. */
function champsArticle(fiche: FicheArticle) {
  const consigne = fiche.consigne === true || undefined;
  return {
    nom: nomDemande(fiche),
    famille: fiche.famille?.trim() || "Divers",
    unite: fiche.unite,
    cout: fiche.cout,
    couverture: fiche.couverture ?? 7,
    fournisseurId: fiche.fournisseurId || undefined,
    consigne,
    seuil: consigne ? 0 : fiche.seuil,
    bloquer: !consigne && fiche.bloquer === true,
    perissable: !consigne && fiche.perissable === true,
    serie: (!consigne && fiche.serie) || undefined,
    conditionnement: (!consigne && fiche.conditionnement) || undefined,
    emballageId: (!consigne && fiche.emballageId) || undefined,
  } satisfies Partial<Article>;
}

const emballagesLies = ({ emballageId, conditionnement }: Pick<Article, "emballageId" | "conditionnement">) =>
  [emballageId, conditionnement?.emballageId].flatMap((id) => id || []);

/** The cost of an article from now on. */
export const nouveauCout = ({ _id, cout: ancien }: Article, cout: number, contexte: Contexte): CoutArticle =>
  nouvelle<CoutArticle>("cout_article", { articleId: _id, cout, ancien, parId: contexte.parId }, contexte);

export const enregistrerArticle: Regle<FicheArticle, { id: string }> = (catalogue, demande, contexte) => {
  const { articles } = catalogue;
  const champs = champsArticle(demande);
  const decision = enregistrerFiche<Article>(
    { type: "article", fiches: articles, doublon: refusNomArticle },
    demande,
    champs,
    contexte,
  );
  const parId = indexerParId(articles);
  if (emballagesLies(champs).some((id) => id === demande._id || !parId.get(id)?.consigne))
    throw new RefusGestion(traduire("Choisissez un emballage consigné."));
  const ancien = parId.get(demande._id ?? "");
  if (!ancien) return decision;
  if (ancien.consigne && !champs.consigne && articles.some((a) => emballagesLies(a).includes(ancien._id)))
    throw new RefusGestion(
      traduire("« {nom} » est l’emballage consigné d’autres articles : retirez d’abord ce lien.", {
        nom: ancien.nom,
      }),
    );
  if (!demande.revaloriser || champs.consigne) return decision;
  return { ...decision, faits: [nouveauCout(ancien, demande.cout, contexte)] };
};
