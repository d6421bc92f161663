/*
 * Carries orders and bills to the till and records how each send ends. A send is one document; its
 * end is another, whose id is derived from the send's, so refusal, withdrawal, printing and
 * validation compete for the same id and the first one written wins. Validation also turns the
 * kept articles into order lines, with ids derived from the send, and puts them in one batch with
 * the end. Journal entries follow the write they tell of.
 */
import { baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type { ArticleCommande, Commande, EnvoiCaisse, FinEnvoi, Ligne } from "@/core/data/documents/ventes";
import {
  ecrireDocument,
  estConflit,
  horodatage,
  journaliserApres,
  nomAppareil,
  nouvelId,
} from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import {
  commandePrincipale,
  type ListesCommandes,
  prochainNumeroTable,
  tableDeCommande,
} from "@/domain/orders/commandes";
import {
  ARTICLES_MAX_ENVOI,
  articlesDejaPartis,
  idFinEnvoi,
  type ListesEnvois,
  LONGUEUR_MOTIF_REFUS,
  libelleArticles,
  prefixeLignesEnvoi,
  quantiteArticles,
} from "@/domain/service/envoisCaisse";
import { ecrireActe, ecrireEnLot, lireOperation, sansVides } from "../ecriture";
import { estReglee, ouvrirCommande } from "./commandes";
import { type CommandeServie, journaliserLignes, preparerLignes } from "./lignes";

export const nombreArticles = (articles: readonly ArticleCommande[]): string =>
  libelleArticles(quantiteArticles(articles));

export const erreurEnvoiDejaTraite = (): Error => new Error(traduire("La caisse a déjà traité cet envoi."));

/** Ready to be written, by itself or together with what it comes from. */
export function preparerEnvoiCommande(
  commande: CommandeServie,
  articles: readonly ArticleCommande[],
  parId: string,
  { demandeId, repriseDe }: Pick<EnvoiCaisse, "demandeId" | "repriseDe"> = {},
  id = `envoi_caisse:${nouvelId()}`,
): ADocument<EnvoiCaisse> {
  // Checked before anything is built or written, so a send that is too long leaves no trace.
  if (articles.length > ARTICLES_MAX_ENVOI)
    throw new Error(traduire("200 articles au plus par envoi : envoyez la commande en plusieurs fois."));
  // The total is worked out from the articles as given, once, and stored with them. `demandeId`
  // and `repriseDe` are left out altogether when empty, not written as undefined.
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

export const journaliserEnvoi = (
  parId: string,
  libelle: string,
  articles: readonly ArticleCommande[],
): Promise<void> => journaliserApres(parId, "caisse.envoi", `${libelle} · ${nombreArticles(articles)}`);

export async function envoyerCommandeCaisse(
  commande: CommandeServie,
  articles: readonly ArticleCommande[],
  libelle: string,
  parId: string,
  suite?: Pick<EnvoiCaisse, "demandeId" | "repriseDe">,
  id?: string,
): Promise<EnvoiCaisse> {
  const envoi = preparerEnvoiCommande(commande, articles, parId, suite, id);
  const { document, nouveau } = await ecrireActe<EnvoiCaisse>(envoi);
  // With an `id` used before, `ecrireActe` reports that nothing is new: the journal then gets no
  // second entry, and the caller gets the document that came back.
  if (nouveau) await journaliserEnvoi(parId, libelle, articles);
  return document;
}

export async function envoyerAdditionCaisse(
  commande: CommandeServie,
  total: number,
  parId: string,
  id = `envoi_caisse:${nouvelId()}`,
): Promise<EnvoiCaisse> {
  // A bill carries no articles: the caller gives its total, and nothing is journaled.
  const { document } = await ecrireActe<EnvoiCaisse>({
    _id: id,
    type: "envoi_caisse",
    nature: "addition",
    commandeId: commande._id,
    tableId: commande.tableId,
    total,
    parId,
  });
  return document;
}

type DetailsFin = Pick<FinEnvoi, "motif" | "retires">;

/**
 * Builds the end without its time or device: `validerEnvoiCaisse` has to add both itself, because
 * it writes the end in a batch with the lines.
 */
const finEnvoi = (
  envoi: EnvoiCaisse,
  statut: FinEnvoi["statut"],
  parId: string,
  { motif, retires }: DetailsFin = {},
): ADocument<FinEnvoi> => ({
  _id: idFinEnvoi(envoi._id),
  type: "envoi_caisse_fin",
  envoiId: envoi._id,
  statut,
  parId,
  ...(motif && { motif }),
  ...(retires?.length && { retires }),
});

export async function terminerEnvoi(
  envoi: EnvoiCaisse,
  statut: FinEnvoi["statut"],
  parId: string,
  details?: DetailsFin,
): Promise<void> {
  try {
    // The id depends on the send alone, not on `statut`: refusing a send that was already
    // withdrawn therefore meets a conflict instead of adding a second end.
    await ecrireDocument(baseOperations, finEnvoi(envoi, statut, parId, details));
  } catch (erreur) {
    // Only a conflict means that the send was dealt with; other errors go up unchanged, so that a
    // write that failed is not taken for a decision.
    throw estConflit(erreur) ? erreurEnvoiDejaTraite() : erreur;
  }
}

/** The order that gets the articles: the send's own or, once its bill is settled, a further bill of the table. */
async function commandeServie(donnees: ListesCommandes, envoi: EnvoiCaisse): Promise<CommandeServie> {
  const { commandeId } = envoi;
  // As long as the bill isn't settled, the send's own order is read from the database and not from
  // `donnees`.
  if (!(await estReglee(donnees, commandeId))) return await baseOperations.get<Commande>(commandeId);
  // The further order's id comes from the send: "envoi_caisse:abc" gives "commande:envoi-abc". A
  // validation that opened it and then failed finds it again at the next try instead of opening
  // another.
  const id = `commande:envoi-${envoi._id.slice("envoi_caisse:".length)}`;
  const ouverte = await lireOperation<Commande>(id);
  if (ouverte) return ouverte;
  // The main order's present table comes first, since the order may have moved after the send; the
  // table noted on the send serves when none is found.
  const tableId = tableDeCommande(donnees, commandePrincipale(donnees, commandeId)) || envoi.tableId;
  try {
    return await ouvrirCommande(tableId, envoi.parId ?? "", prochainNumeroTable(donnees, tableId), id);
  } catch (erreur) {
    // Somebody opened the same order between the read above and this write: theirs is used.
    if (estConflit(erreur)) return await baseOperations.get<Commande>(id);
    throw erreur;
  }
}

/**
 * Sends the kept articles to preparation. The lines and the outcome are one write: a validation that fails leaves
 * neither, and one made on two devices gives the same lines.
 */
export async function validerEnvoiCaisse(
  donnees: ListesCommandes & ListesEnvois & Parameters<typeof articlesDejaPartis>[0],
  envoi: EnvoiCaisse,
  gardes: readonly ArticleCommande[],
  libelle: string,
  caissierId: string,
  retires: readonly string[] = [],
): Promise<Ligne[]> {
  // Spares the work below when the end is already known. It decides nothing for good, as another
  // device can still end the send before the batch is written.
  if (await lireOperation(idFinEnvoi(envoi._id))) throw erreurEnvoiDejaTraite();
  const doublons = articlesDejaPartis(donnees, envoi.repriseDe, gardes);
  if (doublons.length) throw new Error(libelleDejaPartis(doublons));

  const auteur = envoi.parId ?? "";
  // With nothing kept, no order is looked up or opened, and the end is written alone.
  const lignes = gardes.length
    ? preparerLignes(
        await commandeServie(donnees, envoi),
        gardes,
        auteur,
        {
          envoiCaisseId: envoi._id,
          valideParId: caissierId,
          ...(envoi.demandeId && { demandeId: envoi.demandeId }),
        },
        { prefixe: prefixeLignesEnvoi(envoi._id), rangs: rangsDansEnvoi(envoi, gardes) },
      )
    : [];
  // Takes the instant of the first line, so that lines and end bear the same time; without lines,
  // the present one.
  const fin: FinEnvoi = {
    ...finEnvoi(envoi, "validee", caissierId, { retires: [...retires] }),
    creeLe: lignes[0]?.creeLe ?? horodatage(),
    appareil: nomAppareil(),
  };
  const ecrits = await ecrireEnLot([...lignes, fin]);
  // Whoever ended the send in between did it before these lines: they are what counts.
  if (!ecrits.size) throw erreurEnvoiDejaTraite();
  // Two entries for two people: the preparation under the name of whoever made the send, the
  // validation under the cashier's.
  if (lignes.length) await journaliserLignes(auteur, gardes);
  await journaliserApres(caissierId, "caisse.validation", `${libelle} · ${nombreArticles(gardes)}`);
  return lignes;
}

export const libelleDejaPartis = (noms: readonly string[]): string =>
  traduire("Déjà en préparation depuis l’envoi que celui-ci remplace : {liste}. Refusez cette commande.", {
    liste: noms.join(", "),
  });

/** Place of each kept article in the send, so that its line has the same id whatever was removed. */
function rangsDansEnvoi({ articles = [] }: EnvoiCaisse, gardes: readonly ArticleCommande[]): number[] {
  // Sent [A, B, C] and kept [A, C] gives ranks [0, 2], so the lines end in 01 and 03 and C keeps
  // its number without B. The search is by reference: kept articles have to be the very objects of
  // the send, as a copy gets its position among the kept ones.
  return gardes.map((article, position) => {
    const rang = articles.indexOf(article);
    return rang < 0 ? position : rang;
  });
}

export async function refuserEnvoiCaisse(
  envoi: EnvoiCaisse,
  motif: string,
  libelle: string,
  caissierId: string,
): Promise<void> {
  const raison = motif.trim();
  // The stored reason is cut to the maximum length; the journal entry below gets all of it.
  await terminerEnvoi(envoi, "refusee", caissierId, { motif: raison.slice(0, LONGUEUR_MOTIF_REFUS) });
  await journaliserApres(caissierId, "caisse.refus", `${libelle} · ${raison}`);
}

/** The waiter takes a waiting send back to change it. */
export const retirerEnvoiCaisse = (envoi: EnvoiCaisse, parId: string): Promise<void> =>
  terminerEnvoi(envoi, "retiree", parId);

/** One that another till marked already, or that can't be marked now, is no reason to stop. */
export async function marquerAdditionsImprimees(
  envois: readonly EnvoiCaisse[],
  parId: string,
): Promise<void> {
  for (const envoi of envois)
    if (envoi.nature === "addition") await terminerEnvoi(envoi, "imprimee", parId).catch(() => {});
}
