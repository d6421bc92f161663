import { ROUTE_STATION } from "@/core/access/ecrans";
import type { Collections } from "@/core/data/documents/collections";
import { preparerIndex } from "@/core/data/indexer";
import { indexer, memoriser } from "@/core/data/listes";
import { passeComplet } from "@/core/data/passeConnu";
import { preparerAdditions } from "@/domain/orders/additionsEnCours";
import { stockASurveiller } from "@/domain/reports/tableauDeBord";
import { type DebutsService, type LigneEnCours, lignesEnCours } from "@/domain/service/lignesEnCours";
import { preparerStock, stockCourant } from "@/domain/stock/niveaux";

/** Counts by path; a path without one counts 0. */
export type Compteurs = Readonly<Record<string, number>>;

const service = memoriser((enCours: readonly LigneEnCours[]): Compteurs => {
  const envois = new Map<string, Set<string>>();
  let pretes = 0;
  for (const { ligne, etat } of enCours) {
    if (etat === "prete") {
      pretes++;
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
});

const sansDecision = memoriser(
  (demandes: Collections["demandesAchat"], decisions: Collections["decisionsDemandesAchat"]) =>
    demandes.filter(({ _id }) => !indexer(decisions, "demandeId").has(_id)).length,
);

/** A count that can't be made leaves the others, and every screen, in use. */
function sansArreter<T>(compter: () => T, sinon: T): T {
  try {
    return compter();
  } catch (erreur) {
    console.error(erreur);
    return sinon;
  }
}

const LIGNES_PAR_MORCEAU = 5_000;

/** What they and the first screen rest on, in pieces. */
export function* preparerCompteurs(donnees: Collections, debuts: DebutsService): Generator<void> {
  yield* preparerIndex(donnees.etats, "ligneId");
  yield* preparerIndex(donnees.lignes, "commandeId");
  // The rule keeps what it knows of the lines before when a list has only grown.
  const { lignes } = donnees;
  for (let fin = LIGNES_PAR_MORCEAU; fin < lignes.length; fin += LIGNES_PAR_MORCEAU) {
    lignesEnCours({ ...donnees, lignes: lignes.slice(0, fin) }, debuts);
    yield;
  }
  lignesEnCours(donnees, debuts);
  yield* preparerAdditions(donnees);
  yield* preparerStock(donnees);
}

/** What waits behind each entry of the navigation. */
export const compteursNavigation = (donnees: Collections, debuts: DebutsService): Compteurs => ({
  ...sansArreter(() => service(lignesEnCours(donnees, debuts)), {}),
  "/stock": passeComplet() ? sansArreter(() => stockASurveiller(stockCourant(donnees)).aSurveiller, 0) : 0,
  "/demandes": sansArreter(() => sansDecision(donnees.demandesAchat, donnees.decisionsDemandesAchat), 0),
});
