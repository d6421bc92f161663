import type { Audit } from "@/core/data/documents/caisse";
import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type {
  Annulation,
  ArticleCommande,
  Commande,
  Etat,
  Ligne,
  StatutPreparation,
} from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { ecrireDocuments, entree, horodatage, type Operation } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import type { TexteStocke } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { commandeClientDe } from "@/domain/orders/commandesClients";
import { construireLignes, idLigneRang } from "@/domain/orders/construireLignes";
import { servirLots } from "@/domain/stock/lotsEnStock";
import { ecrireActe, ecrireUneFois } from "../ecriture";

/** Fixed line ids: a send written a second time adds nothing. */
export interface IdsLignes {
  prefixe: IdDe<"ligne">;
  rangs?: readonly number[];
}

/** The order that gets articles. */
export type CommandeServie = Pick<Commande, "_id" | "tableId">;

/** An order to be opened, written together with what it is opened for: none stays behind when that fails. */
export interface Ouverture {
  documents: readonly ADocument<Operation>[];
  recit: readonly ADocument<Audit>[];
}

export const DEJA_OUVERTE: Ouverture = { documents: [], recit: [] };

export type LignePreparee = Ligne & ADocument<Ligne>;

/** Who sends articles, under which ids, and what their lines carry besides. */
export interface EnvoiLignes extends IdsLignes {
  parId: IdPersonne;
  champs?: Partial<Ligne>;
}

/** The lines of articles, with one instant for all and the lots that they take, ready to be written. */
export function preparerLignes(
  commande: CommandeServie,
  articles: readonly ArticleCommande[],
  { parId, champs = {}, ...ids }: EnvoiLignes,
): LignePreparee[] {
  const creeLe = horodatage();
  const donnees = donneesLocales.getState();
  const { produits, ressources } = donnees;
  const agenda = ressources.some(({ genre }) => genre === "personne");
  const servir = servirLots(donnees, jourLocal(creeLe));
  return articles.flatMap((article, position) => {
    const rang = ids.rangs?.[position] ?? position;
    const _id = idLigneRang(ids.prefixe, rang);
    const contexte = {
      commandeId: commande._id,
      tableId: commande.tableId,
      parId,
      creeLe,
      idLigne: () => _id,
    };
    const prestation = agenda && { prestation: !!indexerParId(produits).get(article.produitId)?.duree };
    return construireLignes(article, contexte).map((ligne) => {
      const lots = servir(ligne.conso);
      const notes = { ...(!ligne.parentId && prestation), ...(lots.length && { lots }) };
      return { ...ligne, ...notes, ...champs } as LignePreparee;
    });
  });
}

export const entreeLignes = (parId: IdPersonne, articles: readonly ArticleCommande[]) =>
  entree(parId, "commande.envoi", `${articles.length} article(s)`);

export async function envoyerLignes(
  commande: CommandeServie,
  articles: readonly ArticleCommande[],
  envoi: EnvoiLignes,
  { documents, recit }: Ouverture = DEJA_OUVERTE,
): Promise<Ligne[]> {
  const lignes = preparerLignes(commande, articles, envoi);
  await ecrireDocuments([...documents, ...lignes], ...recit, entreeLignes(envoi.parId, articles));
  return lignes;
}

interface Decision {
  motif: TexteStocke;
  parId: IdPersonne;
  valideParId: IdPersonne;
  /** The goods had been set aside for a client: whoever counted the shelf meanwhile didn't find them there. */
  misDeCote?: boolean;
}

/** A line that is taken off its bill. */
export const preparerAnnulation = (
  { _id: ligneId, commandeId, series, conso, lots }: Ligne,
  { motif, parId, valideParId, misDeCote }: Decision,
  _id: IdDe<"annulation"> = `annulation:${ligneId}`,
): ADocument<Annulation> => ({
  _id,
  type: "annulation",
  ligneId,
  commandeId,
  motif,
  parId,
  valideParId,
  ...(series?.length && { series }),
  ...(misDeCote && conso && { conso, ...(lots && { lots }) }),
});

export const entreeAnnulation = (
  { qte, nom }: Pick<Ligne, "qte" | "nom">,
  { motif, parId }: Pick<Decision, "motif" | "parId">,
) => entree(parId, "ligne.annulation", `${qte} × ${nom} — ${motif}`);

export async function annulerLigne(ligne: Ligne, decision: Decision, id: IdDe<"annulation">) {
  const misDeCote = decision.misDeCote || !!commandeClientDe(donneesLocales.getState(), ligne.commandeId);
  await ecrireActe(
    preparerAnnulation(ligne, { ...decision, misDeCote }, id),
    entreeAnnulation(ligne, decision),
  );
}

export const etatDe = (ligneId: string, statut: StatutPreparation, parId: IdPersonne): ADocument<Etat> => ({
  _id: `etat:${ligneId}:${statut}`,
  type: "etat",
  ligneId,
  statut,
  parId,
});

export async function changerEtatLigne(ligneId: string, statut: StatutPreparation, parId: IdPersonne) {
  await ecrireUneFois(etatDe(ligneId, statut, parId));
}

/** A whole ticket in one write: no power cut leaves half of it behind. Lines that had the state already keep it. */
export async function changerEtatsLignes(
  ligneIds: readonly string[],
  statut: StatutPreparation,
  parId: IdPersonne,
) {
  await ecrireDocuments(ligneIds.map((ligneId) => etatDe(ligneId, statut, parId)));
}
