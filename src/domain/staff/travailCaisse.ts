/*
 * Sums up one account's activity from a starting instant: its sales, the payments it cashed and
 * its preparation figures. Sales and payments are looked up by account, then filtered by date,
 * while preparation is delegated with the same start and an open end.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import { indexer, sommeDe, sommeMontants } from "@/core/data/listes";
import { nombreArticles } from "@/domain/catalogue/articleCompte";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { statistiquesPreparation } from "@/domain/service/quarts";

/**
 * Instants are compared as text, and this sorts after any ISO instant with a four-digit year
 * before 9999.
 */
const SANS_FIN = "9999";

/** What an account did on the devices since an instant: sales, bills cashed, articles prepared. */
export function travailCaisse(donnees: Collections, utilisateurId: IdPersonne, depuis: string) {
  const { lignes, annulations, paiements } = donnees;
  const annulees = indexer(annulations, "ligneId");
  // Lines attached to a parent line and cancelled ones are left out of both the amount and the
  // article count.
  const ventes = (indexer(lignes, "parId").get(utilisateurId) ?? []).filter(
    ({ _id, creeLe, parentId }) => creeLe >= depuis && !parentId && !annulees.has(_id),
  );
  const encaissements = (indexer(paiements, "caissierId").get(utilisateurId) ?? []).filter(
    ({ creeLe }) => creeLe >= depuis,
  );
  const prepare = statistiquesPreparation(donnees, { debut: depuis, fin: SANS_FIN, parId: utilisateurId });
  // Bills are counted by distinct order: two payments on one order add both amounts but count as
  // one bill.
  return {
    ventes: { montant: sommeDe(ventes, montantLigne), articles: nombreArticles(ventes) },
    encaisse: {
      montant: sommeMontants(encaissements),
      additions: new Set(encaissements.map(({ commandeId }) => commandeId)).size,
    },
    prepare: { articles: prepare.articles, minutes: prepare.minutesMoyennes },
  };
}
