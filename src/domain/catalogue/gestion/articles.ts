/*
 * Decides what saving a stock article changes, or refuses it. The form is first reduced to clean
 * fields, then a change of packaging on an existing article is dated, and the record is prepared
 * by the shared saving rule. Links to returnable packaging are checked against the whole catalogue
 * before that decision is returned. A revaluation adds a cost entry to it, which holds both the
 * new and the old cost.
 */
import type { Article } from "@/core/data/documents/catalogue";
import type { CoutArticle } from "@/core/data/documents/stock";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { changerLe, type MomentReglage } from "@/core/settings/valeursDatees";
import {
  type Contexte,
  enregistrerFiche,
  type Fiche,
  momentReglage,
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
  // Only a strict true makes a packaging; all the fields below that depend on it are then forced
  // to 0, false or undefined, whatever the form sent.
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

/** The empties of what was sold before stay those of the bottle that it came in. */
function emballageChange(
  { emballageId, avant }: Article,
  voulu: Pick<Article, "emballageId">,
  moment: MomentReglage,
): Pick<Article, "emballageId" | "avant"> {
  // Only the packaging link is dated: the other fields of the form go straight into the record.
  const change = changerLe<typeof voulu & Pick<Article, "avant">>(
    { emballageId, avant },
    { emballageId: voulu.emballageId },
    ["emballageId"],
    moment,
  );
  // The key `avant` is there even when the change brings none, so that the fields laid over the
  // record always say what becomes of it.
  return { avant: undefined, ...change };
}

/**
 * An article can name a packaging for its piece and another for its pack. Both checks below go
 * through here, so a new kind of link has to be added here to be covered by them.
 */
const emballagesLies = ({ emballageId, conditionnement }: Pick<Article, "emballageId" | "conditionnement">) =>
  [emballageId, conditionnement?.emballageId].flatMap((id) => id || []);

/** The cost of an article from now on. */
export const nouveauCout = ({ _id, cout: ancien }: Article, cout: number, contexte: Contexte): CoutArticle =>
  nouvelle<CoutArticle>("cout_article", { articleId: _id, cout, ancien, parId: contexte.parId }, contexte);

export const enregistrerArticle: Regle<FicheArticle, { id: string }> = (catalogue, demande, contexte) => {
  const { articles } = catalogue;
  const parId = indexerParId(articles);
  const ancien = parId.get(demande._id ?? "");
  const saisis = champsArticle(demande);
  const moment = { ...momentReglage(catalogue, contexte, "calendrier"), jusquici: contexte.maintenant };
  // The dated packaging is spread last, to win over the plain one from the form. A new article has
  // no past to keep and takes the form's value as it is.
  const champs = { ...saisis, ...(ancien && emballageChange(ancien, saisis, moment)) };
  const decision = enregistrerFiche<Article>(
    { type: "article", fiches: articles, doublon: refusNomArticle },
    demande,
    champs,
    contexte,
  );
  // Each linked packaging must exist, be returnable in the catalogue as it stands, and not be the
  // article itself.
  if (emballagesLies(champs).some((id) => id === demande._id || !parId.get(id)?.consigne))
    throw new RefusGestion(traduire("Choisissez un emballage consigné."));
  if (!ancien) return decision;
  // Clearing the returnable mark would leave other articles linked to something that the check
  // above refuses. Archived articles count too, as the search covers the full list.
  if (ancien.consigne && !champs.consigne && articles.some((a) => emballagesLies(a).includes(ancien._id)))
    throw new RefusGestion(
      traduire("« {nom} » est l’emballage consigné d’autres articles : retirez d’abord ce lien.", {
        nom: ancien.nom,
      }),
    );
  // The entry is added when it is asked for, even if the cost is the same. New articles have
  // returned already, having no old cost to record.
  if (!demande.revaloriser || champs.consigne) return decision;
  return { ...decision, faits: [nouveauCout(ancien, demande.cout, contexte)] };
};
