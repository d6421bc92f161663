import { baseOperations } from "@/core/data/bases";
import type { Audit } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { type ADocument, cleId, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { ArticleCommande, Commande, EnvoiCaisse, FinEnvoi, Ligne } from "@/core/data/documents/ventes";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import type { TexteStocke } from "@/core/i18n/traduire";
import { traduire } from "@/core/i18n/traduire";
import { compterArticles } from "@/core/settings/nombres";
import { couper } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { commandePrincipale, prochainNumeroTable, tableDeCommande } from "@/domain/orders/commandes";
import {
  ARTICLES_MAX_ENVOI,
  articlesDejaPartis,
  commandesSansObjet,
  idFinEnvoi,
  LONGUEUR_MOTIF_REFUS,
  prefixeLignesEnvoi,
  quantiteArticles,
} from "@/domain/service/envoisCaisse";
import { ecrireActe, ecrireUneFois, lireOperation, sansVides } from "../ecriture";
import { estReglee, ouvrirCommande, preparerCloture } from "../orders/commandes";
import {
  type CommandeServie,
  DEJA_OUVERTE,
  entreeLignes,
  type Ouverture,
  preparerLignes,
} from "../orders/lignes";

const erreurEnvoiDejaTraite = (): Error => new Error(traduire("La caisse a déjà traité cet envoi."));

interface Envoi extends Pick<EnvoiCaisse, "demandeId" | "repriseDe"> {
  id: IdDe<"envoi_caisse">;
  parId: IdPersonne;
}

/** Ready to be written, by itself or together with what it comes from. */
export function preparerEnvoiCommande(
  commande: CommandeServie,
  articles: readonly ArticleCommande[],
  { id, parId, demandeId, repriseDe }: Envoi,
): ADocument<EnvoiCaisse> {
  if (articles.length > ARTICLES_MAX_ENVOI)
    throw new Error(traduire("200 articles au plus par envoi : envoyez la commande en plusieurs fois."));
  return {
    _id: id,
    type: "envoi_caisse",
    nature: "commande",
    commandeId: commande._id,
    tableId: commande.tableId,
    articles: articles.map(sansVides),
    total: sommeDe(articles, montantLigne),
    parId,
    ...(demandeId && { demandeId }),
    ...(repriseDe && { repriseDe }),
  };
}

export const entreeEnvoi = (parId: IdPersonne, libelle: string, articles: readonly ArticleCommande[]) =>
  entree(parId, "caisse.envoi", `${libelle} · ${compterArticles(quantiteArticles(articles))}`);

export async function envoyerCommandeCaisse(
  commande: CommandeServie,
  articles: readonly ArticleCommande[],
  { libelle, ...suite }: Envoi & { libelle: string },
  { documents, recit }: Ouverture = DEJA_OUVERTE,
): Promise<EnvoiCaisse> {
  const envoi = preparerEnvoiCommande(commande, articles, suite);
  await ecrireDocuments([...documents, envoi], ...recit, entreeEnvoi(suite.parId, libelle, articles));
  return baseOperations.get<EnvoiCaisse>(suite.id);
}

export const envoyerAdditionCaisse = (
  commande: CommandeServie,
  total: number,
  parId: IdPersonne,
  id: IdDe<"envoi_caisse">,
): Promise<EnvoiCaisse> =>
  ecrireActe({
    _id: id,
    type: "envoi_caisse",
    nature: "addition",
    commandeId: commande._id,
    tableId: commande.tableId,
    total,
    parId,
  });

type DetailsFin = Pick<FinEnvoi, "motif" | "retires">;

const finEnvoi = (
  envoi: EnvoiCaisse,
  statut: FinEnvoi["statut"],
  parId: IdPersonne,
  { motif, retires }: DetailsFin = {},
): ADocument<FinEnvoi> & { parId: IdPersonne } => ({
  _id: idFinEnvoi(envoi._id),
  type: "envoi_caisse_fin",
  envoiId: envoi._id,
  statut,
  parId,
  ...(motif && { motif }),
  ...(retires?.length && { retires }),
});

async function verifierEnAttente(envoi: EnvoiCaisse): Promise<void> {
  if (await lireOperation(idFinEnvoi(envoi._id))) throw erreurEnvoiDejaTraite();
}

/** The bill that was opened for a send alone goes with it when it comes to nothing. */
const cloturesSansObjet = (donnees: Collections, envoi: EnvoiCaisse, parId: IdPersonne) =>
  commandesSansObjet(donnees, envoi).map((id, _, [principale]) => preparerCloture(id, parId, principale));

async function renoncer(
  donnees: Collections,
  envoi: EnvoiCaisse,
  fin: ADocument<FinEnvoi> & { parId: IdPersonne },
  ...recit: readonly ADocument<Audit>[]
): Promise<void> {
  await verifierEnAttente(envoi);
  const ecrits = await ecrireDocuments([fin, ...cloturesSansObjet(donnees, envoi, fin.parId)], ...recit);
  if (!ecrits.some(({ _id }) => _id === fin._id)) throw erreurEnvoiDejaTraite();
}

/** The order that gets the articles: the send's own or, once its bill is settled, a further bill of the table. */
async function commandeServie(donnees: Collections, envoi: EnvoiCaisse): Promise<CommandeServie> {
  const { commandeId } = envoi;
  if (!(await estReglee(donnees, commandeId))) return await baseOperations.get<Commande>(commandeId);
  const id = `commande:envoi-${cleId(envoi._id)}` as const;
  const tableId = tableDeCommande(donnees, commandePrincipale(donnees, commandeId)) || envoi.tableId;
  return ouvrirCommande(tableId, envoi.parId ?? "", prochainNumeroTable(donnees, tableId), id);
}

interface Acceptation {
  gardes: readonly ArticleCommande[];
  retires?: readonly string[];
  libelle: string;
  caissierId: IdPersonne;
}

/**
 * Sends the kept articles to preparation. The lines and the outcome are one write: a validation that fails leaves
 * neither, and one made on two devices gives the same lines.
 */
export async function validerEnvoiCaisse(
  donnees: Collections,
  envoi: EnvoiCaisse,
  { gardes, retires = [], libelle, caissierId }: Acceptation,
): Promise<Ligne[]> {
  await verifierEnAttente(envoi);
  const doublons = articlesDejaPartis(donnees, envoi.repriseDe, gardes);
  if (doublons.length) throw new Error(libelleDejaPartis(doublons));

  const auteur = envoi.parId ?? "";
  const lignes = gardes.length
    ? preparerLignes(await commandeServie(donnees, envoi), gardes, {
        parId: auteur,
        champs: {
          envoiCaisseId: envoi._id,
          valideParId: caissierId,
          ...(envoi.demandeId && { demandeId: envoi.demandeId }),
        },
        prefixe: prefixeLignesEnvoi(envoi._id),
        rangs: rangsDansEnvoi(envoi, gardes),
      })
    : [];
  const suites = lignes.length ? lignes : cloturesSansObjet(donnees, envoi, caissierId);
  const ecrits = await ecrireDocuments(
    [...suites, finEnvoi(envoi, "validee", caissierId, { retires: [...retires] })],
    ...(lignes.length ? [entreeLignes(auteur, gardes)] : []),
    entree(caissierId, "caisse.validation", `${libelle} · ${compterArticles(quantiteArticles(gardes))}`),
  );
  // Whoever ended the send in between did it before these lines: they are what counts.
  if (!ecrits.length) throw erreurEnvoiDejaTraite();
  return lignes;
}

export const libelleDejaPartis = (noms: readonly string[]): string =>
  traduire("Déjà en préparation depuis l’envoi que celui-ci remplace : {liste}. Refusez cette commande.", {
    liste: noms.join(", "),
  });

/** Place of each kept article in the send, so that its line has the same id whatever was removed. */
function rangsDansEnvoi({ articles = [] }: EnvoiCaisse, gardes: readonly ArticleCommande[]): number[] {
  return gardes.map((article, position) => {
    const rang = articles.indexOf(article);
    return rang < 0 ? position : rang;
  });
}

export async function refuserEnvoiCaisse(
  donnees: Collections,
  envoi: EnvoiCaisse,
  { motif, libelle, caissierId }: { motif: TexteStocke; libelle: string; caissierId: IdPersonne },
): Promise<void> {
  const raison = motif.trim();
  const details = { motif: couper(raison, LONGUEUR_MOTIF_REFUS) };
  const recit = entree(caissierId, "caisse.refus", `${libelle} · ${raison}`);
  await renoncer(donnees, envoi, finEnvoi(envoi, "refusee", caissierId, details), recit);
}

/** The waiter takes a waiting send back to change it. */
export const retirerEnvoiCaisse = (
  donnees: Collections,
  envoi: EnvoiCaisse,
  parId: IdPersonne,
): Promise<void> => renoncer(donnees, envoi, finEnvoi(envoi, "retiree", parId));

/** One that another till marked already, or that can't be marked now, is no reason to stop. */
export async function marquerAdditionsImprimees(
  envois: readonly EnvoiCaisse[],
  parId: IdPersonne,
): Promise<void> {
  for (const envoi of envois)
    if (envoi.nature === "addition") await ecrireUneFois(finEnvoi(envoi, "imprimee", parId)).catch(() => {});
}
