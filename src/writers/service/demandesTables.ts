import type { Audit } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { type ADocument, cleId } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type {
  AppelTable,
  ArticleCommande,
  DemandeTable,
  EtapeDemande,
  Ligne,
} from "@/core/data/documents/ventes";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import type { TexteStocke } from "@/core/i18n/traduire";
import { traduire } from "@/core/i18n/traduire";
import { compterArticles } from "@/core/settings/nombres";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { couper } from "@/core/settings/textes";
import { appliquerPromosLot } from "@/domain/offers/promosLot";
import { prochainNumeroTable } from "@/domain/orders/commandes";
import {
  idCommandeDemande,
  idEnvoiDemande,
  idEtapeDemande,
  idFinAppel,
} from "@/domain/service/demandesTables";
import { LONGUEUR_MOTIF_REFUS, prefixeLignesEnvoi, quantiteArticles } from "@/domain/service/envoisCaisse";
import { ecrireUneFois, lireOperation } from "../ecriture";
import { entreeNom, entreeOuverture, estReglee, preparerCommande, preparerNom } from "../orders/commandes";
import { type CommandeServie, entreeLignes, preparerLignes } from "../orders/lignes";
import { entreeEnvoi, preparerEnvoiCommande } from "./envoisCaisse";

const erreurDemandeDejaTraitee = (): Error =>
  new Error(traduire("Un collègue a déjà traité cette commande."));

const etape = (
  { _id: demandeId }: Pick<DemandeTable, "_id">,
  statut: EtapeDemande["statut"],
  parId: IdPersonne,
  motif = "",
): ADocument<EtapeDemande> => ({
  _id: idEtapeDemande(demandeId),
  type: "demande_etape",
  demandeId,
  statut,
  parId,
  ...(motif && { motif }),
});

async function decider(decision: ADocument<EtapeDemande>, ...recit: readonly ADocument<Audit>[]) {
  if (!(await ecrireUneFois(decision, ...recit))) throw erreurDemandeDejaTraitee();
}

export async function refuserDemandeTable(
  demande: DemandeTable,
  motif: TexteStocke,
  libelle: string,
  parId: IdPersonne,
): Promise<void> {
  const raison = motif.trim();
  await decider(
    etape(demande, "refusee", parId, couper(raison, LONGUEUR_MOTIF_REFUS)),
    entree(parId, "commande_table.refus", `${libelle} · ${raison}`),
  );
}

/** Somebody goes to the table; two who go are one answer. */
export async function terminerAppel({ _id: appelId }: Pick<AppelTable, "_id">, parId: IdPersonne) {
  await ecrireUneFois({ _id: idFinAppel(appelId), type: "appel_fin", appelId, parId });
}

export const messagePlusRien = (): string =>
  traduire("Plus aucun article de cette commande n’est disponible.");
export const messageTableDisparue = (): string => traduire("Cette table n'existe pas ou a été supprimée.");

interface Acceptation {
  articles: readonly ArticleCommande[];
  /** Places of the articles in the request: their lines have the same ids whatever ran out on another device. */
  rangs?: readonly number[];
  /** The open bill that gets them; without it they open one. */
  commande?: CommandeServie;
  /** Number and name of the bill that they open. */
  numero?: number;
  nom?: string;
  /** Name of the table in the journal. */
  libelle: string;
  parId: IdPersonne;
  /** This person's orders go through the till. */
  parCaisse: boolean;
}

/**
 * Puts a guest's order on a bill and sends it to the stations, or to the till. The decision, the bill that it opens and
 * the articles are one write whose ids follow from the request: what fails leaves the request as it was, and what two
 * devices accept is cooked and billed once. Gives the lines that this call wrote, none of an order gone to the till.
 */
export async function accepterDemandeTable(
  donnees: Collections & Parameters<typeof appliquerPromosLot>[0],
  demande: DemandeTable,
  { libelle, parId, parCaisse, nom = "", rangs, ...choix }: Acceptation,
): Promise<Ligne[]> {
  const { _id: demandeId, tableId, creeLe } = demande;
  if (!choix.articles.length) throw new Error(messagePlusRien());
  // Its bill would stand nowhere: nobody could find it, nor pay it.
  if (!indexerParId(donnees.tables).has(tableId)) throw new Error(messageTableDisparue());
  if (await lireOperation(idEtapeDemande(demandeId))) throw erreurDemandeDejaTraitee();

  const reglee = choix.commande && (await estReglee(donnees, choix.commande._id));
  const numero = reglee ? prochainNumeroTable(donnees, tableId) : choix.numero;
  const ouverte =
    !choix.commande || reglee
      ? preparerCommande(tableId, parId, numero, idCommandeDemande(demandeId))
      : undefined;
  const commande = ouverte ?? (choix.commande as CommandeServie);
  const baptisee = ouverte && nom.trim();

  const articles = appliquerPromosLot(donnees, choix.articles, creeLe, fuseauEtablissement());
  const envoiCaisseId = idEnvoiDemande(demandeId);
  const suite = parCaisse
    ? [preparerEnvoiCommande(commande, articles, { id: envoiCaisseId, parId, demandeId })]
    : preparerLignes(commande, articles, {
        parId,
        champs: { demandeId, envoiCaisseId },
        prefixe: prefixeLignesEnvoi(envoiCaisseId),
        rangs,
      });
  const ecrits = await ecrireDocuments(
    [
      etape(demande, "acceptee", parId),
      ...(ouverte ? [ouverte] : []),
      ...(baptisee ? [preparerNom(ouverte._id, nom, parId, `commande_nom:${cleId(ouverte._id)}`)] : []),
      ...suite,
    ],
    ...(ouverte ? [entreeOuverture(ouverte)] : []),
    ...(baptisee ? [entreeNom(nom, parId)] : []),
    parCaisse ? entreeEnvoi(parId, libelle, articles) : entreeLignes(parId, articles),
    entree(
      parId,
      "commande_table.acceptation",
      `${libelle} · ${compterArticles(quantiteArticles(articles))}`,
    ),
  );
  // A colleague's articles may have come before the colleague's decision.
  const siens = ecrits.filter(({ type }) => type === suite[0]?.type);
  if (!siens.length) throw erreurDemandeDejaTraitee();
  return parCaisse ? [] : (siens as Ligne[]);
}
