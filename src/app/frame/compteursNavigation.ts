import { ajoutsDepuis } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexer, memoriser } from "@/core/data/listes";
import { PRODUIT_FRAIS_LIVRAISON, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { etatsLignes } from "@/domain/orders/etatsLignes";
import { type DonneesStock, type EtatsStock, stockCourant } from "@/domain/stock/niveaux";
import { ROUTE_STATION } from "./routesNavigation";

/** Counts by path; a path without one counts 0. */
export type Compteurs = Readonly<Record<string, number>>;

type ListesService = Pick<Collections, "lignes" | "etats" | "annulations" | "clotures">;
type ListesCompteurs = ListesService &
  DonneesStock &
  Pick<Collections, "demandesAchat" | "decisionsDemandesAchat">;

const aServir = ({ formule, tableId, produitId }: Ligne) =>
  !formule && tableId !== TABLE_COMPTOIR && produitId !== PRODUIT_FRAIS_LIVRAISON;

/**
 * Follows the lines that still move. One that is served or cancelled never counts again, so that a new line costs the
 * few of the evening and not those of the month.
 */
function suiviService() {
  let vues: Collections["lignes"] = [];
  let enCours: Ligne[] = [];
  let depuis = "";
  return memoriser(
    (
      lignes: Collections["lignes"],
      etats: Collections["etats"],
      annulations: Collections["annulations"],
      clotures: Collections["clotures"],
      debut: string,
    ): Compteurs => {
      const ajouts = debut === depuis ? ajoutsDepuis(vues, lignes) : undefined;
      const candidates = ajouts ? [...enCours, ...ajouts.filter(aServir)] : lignes.filter(aServir);
      [vues, depuis] = [lignes, debut];
      enCours = [];
      const parLigne = etatsLignes({ etats, annulations });
      const closes = indexer(clotures, "commandeId");
      const envois = new Map<string, Set<string>>();
      let pretes = 0;
      for (const ligne of candidates) {
        const etat = parLigne.get(ligne._id) ?? "envoyee";
        if (etat === "servie" || etat === "annulee" || ligne.creeLe < debut) continue;
        enCours.push(ligne);
        if (etat === "prete") {
          if (!closes.has(ligne.commandeId)) pretes++;
        } else if (ligne.station) {
          const vers = ROUTE_STATION + ligne.station;
          const groupes = envois.get(vers) ?? new Set();
          envois.set(vers, groupes.add(`${ligne.commandeId} ${ligne.creeLe}`));
        }
      }
      return {
        ...Object.fromEntries([...envois].map(([vers, groupes]) => [vers, groupes.size])),
        "/salle": pretes,
      };
    },
  );
}

const service = suiviService();

const aReapprovisionner = memoriser(
  (stock: EtatsStock) =>
    [...stock.values()].filter(({ article, statut }) => article.actif && statut !== "ok").length,
);

const sansDecision = memoriser(
  (demandes: Collections["demandesAchat"], decisions: Collections["decisionsDemandesAchat"]) =>
    demandes.filter(({ _id }) => !indexer(decisions, "demandeId").has(_id)).length,
);

/** What waits behind each entry of the navigation. `debut` is the start of the history kept on the device. */
export const compteursNavigation = (donnees: ListesCompteurs, debut: string): Compteurs => ({
  ...service(donnees.lignes, donnees.etats, donnees.annulations, donnees.clotures, debut),
  "/stock": aReapprovisionner(stockCourant(donnees)),
  "/demandes": sansDecision(donnees.demandesAchat, donnees.decisionsDemandesAchat),
});
