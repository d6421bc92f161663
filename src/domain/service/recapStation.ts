import type { Collections } from "@/core/data/documents/collections";
import type { Canal } from "@/core/data/documents/commun";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import type { Ligne } from "@/core/data/documents/ventes";
import { grouper, indexer, indexerParId, parCreation, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { comptesClients, type DonneesComptes } from "@/domain/customers/comptesClients";
import { commandePrincipale, groupeCommandes, type ListesCommandes } from "@/domain/orders/commandes";
import { lignesActives, sePrepare } from "@/domain/orders/etatsLignes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { type CanalMobile, canalPaiement, estCanalMobile, LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { estPrepaye } from "@/domain/payments/modesPaiement";

export type CleReglement = Canal | "ardoise" | "prepaye";

export const libelleReglement = (cle: CleReglement): string => {
  if (cle === "ardoise") return traduire("Ardoise (impayé)");
  return cle === "prepaye" ? traduire("Carte prépayée ou acompte") : LIBELLES_CANAUX[cle];
};

interface PartPaiement {
  id: string;
  creeLe: string;
  table: string;
  /** The station's share of the payment. */
  part: number;
  /** The whole payment. */
  montant: number;
}

export interface RecapJourStation {
  articles: { cle: string; nom: string; qte: number; total: number; diluant: boolean }[];
  total: number;
  /** By channel, the largest first. */
  regle: Map<CleReglement, number>;
  /** What open bills still owe. */
  attente: number;
  /** What settled bills did not collect: discounts, free articles. */
  reduit: number;
  mobile: (PartPaiement & { canal: CanalMobile; reference?: string })[];
  ardoises: (PartPaiement & { client: string })[];
}

export type ListesRecap = ListesCommandes &
  DonneesComptes &
  Pick<Collections, "lignes" | "annulations" | "nomsCommandes" | "tables" | "emporters">;

/** Value of each line of a bill: a composed menu is shared equally among what is served with it. */
function valeursAddition(actives: readonly Ligne[]): Map<string, number> {
  const parId = indexerParId(actives);
  const servies = indexer(actives, "parentId");
  const valeurs = new Map<string, number>();
  for (const ligne of actives) {
    if (ligne.formule && servies.has(ligne._id)) continue;
    const menu = ligne.parentId ? parId.get(ligne.parentId) : undefined;
    if (menu?.formule) valeurs.set(ligne._id, montantLigne(menu) / (servies.get(menu._id)?.length ?? 1));
    else valeurs.set(ligne._id, ligne.parentId ? 0 : montantLigne(ligne));
  }
  return valeurs;
}

/**
 * What a station sold in [debut, fin[, and how its share of each bill was paid: a payment of a bill counts for the part
 * that the station has in it.
 */
export function recapStation(
  donnees: ListesRecap,
  station: string,
  debut: string,
  fin: string,
  moyens: readonly MoyenPaiement[],
): RecapJourStation {
  const annulees = indexer(donnees.annulations, "ligneId");
  const vendues = donnees.lignes.filter(
    (ligne) =>
      ligne.creeLe >= debut &&
      ligne.creeLe < fin &&
      ligne.station === station &&
      sePrepare(ligne) &&
      !annulees.has(ligne._id),
  );
  const additions = grouper(vendues, ({ commandeId }) => commandePrincipale(donnees, commandeId));

  const articles = new Map<string, RecapJourStation["articles"][number]>();
  const regle = new Map<CleReglement, number>();
  const recap: RecapJourStation = {
    articles: [],
    total: 0,
    regle,
    attente: 0,
    reduit: 0,
    mobile: [],
    ardoises: [],
  };
  const paiements = indexer(donnees.paiements, "commandeId");
  const clients = comptesClients(donnees);
  const closes = indexer(donnees.clotures, "commandeId");

  for (const [principale, siennes] of additions) {
    const valeurs = valeursAddition(lignesActives(donnees, principale));
    for (const { _id, produitId, nom, qte, diluant = false } of siennes) {
      const cle = diluant ? `${produitId}#` : produitId;
      const article = articles.get(cle) ?? { cle, nom, qte: 0, total: 0, diluant };
      article.qte = arrondiQuantite(article.qte + qte);
      article.total += valeurs.get(_id) ?? 0;
      articles.set(cle, article);
    }
    const part = sommeDe(siennes, ({ _id }) => valeurs.get(_id) ?? 0);
    const total = sommeDe([...valeurs.values()], (valeur) => valeur);
    const taux = total > 0 ? Math.min(1, part / total) : 0;
    recap.total += part;
    let paye = 0;
    for (const commandeId of taux > 0 ? groupeCommandes(donnees, principale) : [])
      for (const paiement of paiements.get(commandeId) ?? []) {
        const { _id: id, creeLe, montant, clientId, reference } = paiement;
        const cle = estPrepaye(paiement) ? "prepaye" : (canalPaiement(paiement, moyens) ?? "ardoise");
        const sienne = montant * taux;
        paye += sienne;
        regle.set(cle, (regle.get(cle) ?? 0) + sienne);
        const table = () => libelleTableCommande(donnees, commandeId);
        const base = { id, creeLe, part: Math.round(sienne), montant };
        if (estCanalMobile(cle)) recap.mobile.push({ ...base, table: table(), canal: cle, reference });
        if (cle !== "ardoise") continue;
        const client = clients.get(clientId ?? "")?.client.nom ?? traduire("Client");
        recap.ardoises.push({ ...base, table: table(), client });
      }
    recap[closes.has(principale) ? "reduit" : "attente"] += Math.max(0, part - paye);
  }

  return {
    articles: [...articles.values()]
      .map((article) => ({ ...article, total: Math.round(article.total) }))
      .sort((a, b) => Number(a.diluant) - Number(b.diluant) || b.total - a.total || b.qte - a.qte),
    total: Math.round(recap.total),
    regle: new Map(
      [...regle].map(([cle, montant]) => [cle, Math.round(montant)] as const).sort(([, a], [, b]) => b - a),
    ),
    attente: Math.round(recap.attente),
    reduit: Math.round(recap.reduit),
    mobile: recap.mobile.sort(parCreation),
    ardoises: recap.ardoises.sort(parCreation),
  };
}
