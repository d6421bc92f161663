import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { CommandeClient, Ligne } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriserListes, quantitesParLigne } from "@/core/data/listes";
import { compositionMultipliee } from "@/domain/catalogue/options";
import { produitAcompteConserve } from "./commandes";
import { idRevendue, lignesVendues } from "./lignesVendues";
import { idAcompteRendu } from "./retours";

interface VenteContredite {
  /** The sheet of the order, and who sold it. */
  emporterId: string;
  parId: IdPersonne;
  /** Articles that left with the client, and what was served with them, to stand on the bill again. */
  revendues: readonly Ligne[];
  /** Deposits that another device has kept: they pay for the articles. */
  conserves: readonly Ligne[];
}

function contredite(
  donnees: Collections,
  { _id: emporterId, commandeId }: CommandeClient,
): VenteContredite | undefined {
  const { lignes, annulations, retours, tickets } = donnees;
  const emis = indexer(tickets, "commandeId").get(commandeId);
  if (!emis) return;
  const siennes = indexer(lignes, "commandeId").get(commandeId) ?? [];
  const conserves = siennes.filter(({ produitId }) => produitId === produitAcompteConserve);
  const rendus = (indexer(retours, "commandeId").get(commandeId) ?? []).flatMap((retour) => retour.lignes);
  const ventes = emis.filter(
    (ticket) => !lignesVendues(donnees, ticket).some(({ produitId }) => produitId === produitAcompteConserve),
  );
  // Whoever gives up what they know to be sold takes it back from its ticket.
  const ignoree = conserves.length
    ? ventes.length < emis.length && emis.some(({ doublonDe }) => doublonDe)
    : !rendus.length || rendus.some(({ ligneId }) => ligneId === idAcompteRendu(commandeId));
  if (!ignoree) return;
  const connues = indexerParId(lignes);
  const annulees = indexer(annulations, "ligneId");
  const revenues = quantitesParLigne(rendus);
  const articles = siennes.filter(({ produitId }) => produitId !== produitAcompteConserve);
  const vendues = new Map(
    ventes.flatMap((ticket) => lignesVendues(donnees, ticket)).map(({ _id, qte }) => [_id, qte]),
  );
  const revendues = articles.flatMap((ligne) => {
    const { _id, qte } = connues.get(ligne.parentId ?? "") ?? ligne;
    const part = ((vendues.get(_id) ?? 0) - (revenues.get(_id) ?? 0)) / qte;
    if (part <= 0 || !annulees.has(ligne._id) || connues.has(idRevendue(ligne._id))) return [];
    return { ...ligne, qte: ligne.qte * part, conso: compositionMultipliee(ligne.conso, part) };
  });
  const [vente] = ventes;
  return vente && revendues.length
    ? { emporterId, parId: vente.caissierId, revendues, conserves }
    : undefined;
}

const feuillesAnnulees = memoriserListes(({ suivisEmporter, commandesClients }): readonly CommandeClient[] =>
  suivisEmporter.flatMap(({ statut, emporterId }) =>
    statut === "annule" ? (indexerParId(commandesClients).get(emporterId) ?? []) : [],
  ),
);

/**
 * Customer orders that one device gave up while another, out of touch, sold them: the client has left with the articles, and
 * owes what was given back of their deposit.
 */
export const ventesContredites = memoriserListes((donnees): readonly VenteContredite[] =>
  feuillesAnnulees(donnees).flatMap((feuille) => contredite(donnees, feuille) ?? []),
);

/** Their orders, once the articles stand there again. */
export const commandesRevendues = memoriserListes((donnees): readonly string[] =>
  feuillesAnnulees(donnees).flatMap(({ commandeId }) =>
    indexer(donnees.lignes, "commandeId")
      .get(commandeId)
      ?.some(({ _id }) => _id.endsWith(idRevendue("")))
      ? commandeId
      : [],
  ),
);
