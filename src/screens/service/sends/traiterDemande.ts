/*
 * Carries out the staff's answer to an order sent by guests. Each path writes first, then tells
 * the person who acted, then rereads the local data. An acceptance also prints preparation slips
 * from the lines that the write returns. A failed write rejects the promise before any slip or
 * notice, so callers have to handle it.
 */
import { doitValiderParCaisse } from "@/core/access/droits";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { ArticleCommande, Commande } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire, traduirePluriel, traduireStocke } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { prochainNumeroTable } from "@/domain/orders/commandes";
import type { ArticlesDemande } from "@/domain/service/articlesDemande";
import type { DemandeEnCours } from "@/domain/service/demandesTables";
import { quantiteArticles } from "@/domain/service/envoisCaisse";
import { accepterDemandeTable, refuserDemandeTable } from "@/writers/service/demandesTables";
import { imprimerFiches } from "./traiterEnvoi";

interface Acceptation extends ArticlesDemande {
  demande: DemandeEnCours;
  /** None opens a new bill, named after the customer. */
  addition?: Commande;
  utilisateur: Utilisateur;
  /**
   * Attached to the button of the notice, so it may run after the card that supplied it has gone.
   */
  onOuvrir: () => void;
}

/**
 * Counts with quantiteArticles rather than by the length of the list, as the other notices about
 * sends do.
 */
const resumeEnvoi = (articles: readonly ArticleCommande[]): string => {
  const n = quantiteArticles(articles);
  return traduirePluriel(n, "{n} article envoyé", "{n} articles envoyés");
};

export async function accepterDemande({
  demande,
  articles,
  rangs,
  indisponibles,
  addition,
  utilisateur,
  onOuvrir,
}: Acceptation): Promise<void> {
  const { table, tableId, nom } = demande;
  const { _id: parId, role } = utilisateur;
  const donnees = donneesLocales.getState();
  // Depends on the role of the person who accepts, not on the guest. The flag goes to the write
  // and also chooses between "envoyée à la caisse" and the number of articles in the notice.
  const parCaisse = doitValiderParCaisse(role);
  // With a bill, the order joins it and neither number nor name is passed. Without one, the
  // table's next number is worked out from the snapshot, and a name is added only if the guest
  // gave one: "Léa" gives numero and nom, an empty name gives numero alone.
  const lignes = await accepterDemandeTable(donnees, demande, {
    articles,
    rangs,
    libelle: table,
    parId,
    parCaisse,
    ...(addition
      ? { commande: addition }
      : { numero: prochainNumeroTable(donnees, tableId), ...(nom && { nom }) }),
  });
  // Uses the lines returned by the write, not the articles asked for, so it cannot be moved before
  // the await.
  imprimerFiches({ table, parId }, lignes);
  // Unavailable articles reach the notice alone; they are not passed to the write above.
  notifier(traduire("Commande acceptée"), {
    detail: joindre(
      table,
      parCaisse ? traduire("envoyée à la caisse") : resumeEnvoi(articles),
      indisponibles.length > 0 && traduire("sans : {liste}", { liste: indisponibles.join(", ") }),
    ),
    action: { libelle: traduire("Ouvrir la table"), onClick: onOuvrir },
  });
  await relireDonnees();
}

/**
 * The reason arrives in its stored form and is written as received. Only the notice trims and
 * translates it, so the reader sees it in the language of the device.
 */
export async function refuserDemande(
  demande: DemandeEnCours,
  motif: string,
  parId: IdPersonne,
): Promise<void> {
  await refuserDemandeTable(demande, motif, demande.table, parId);
  notifier(traduire("Commande refusée"), { detail: `${demande.table} · ${traduireStocke(motif.trim())}` });
  await relireDonnees();
}
