import { ajoutsDepuis } from "@/core/data/ajouts";
import { ordreCollection } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexer, memoriserListes } from "@/core/data/listes";
import { debutJournee, type Journees, numeroJournee } from "@/core/settings/fuseaux";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { debutHistorique } from "@/domain/orders/debutHistorique";
import { type EtatLigne, etatsLignes, jalonsPreparation, sePrepare } from "@/domain/orders/etatsLignes";

export interface LigneEnCours {
  ligne: Ligne;
  etat: Exclude<EtatLigne, "servie" | "annulee">;
}

/** Since when lines can wait for somebody. */
export interface DebutsService {
  /** Start of the history kept on this device: the states of what came before are gone. */
  historique: string;
  /** Start of the business day: what was paid before it was had, or given up. */
  journee: string;
  /** What was ready before, and has been paid since, was had. */
  pretes: string;
}

/** A waiter fetches what is ready within this time, even if its guests pay meanwhile. */
const ATTENTE_PRETE_MS = 10 * 60_000;

export const debutsService = (
  reglages: Pick<Reglages, "historique"> & Journees,
  maintenant: number,
): DebutsService => ({
  historique: debutHistorique(reglages.historique, maintenant),
  journee: new Date(debutJournee(numeroJournee(maintenant, reglages), reglages)).toISOString(),
  // Of a whole minute: what rests on it is worked out once in each.
  pretes: new Date(Math.ceil((maintenant - ATTENTE_PRETE_MS) / 60_000) * 60_000).toISOString(),
});

const ordreLignes = ordreCollection("lignes");

const aServir = (ligne: Ligne) => sePrepare(ligne) && ligne.tableId !== TABLE_COMPTOIR;

/**
 * A line that is served or cancelled stays so, as long as states and cancellations are only added: a new line then
 * costs the few of the evening and not those of the month.
 */
function suivre() {
  let vues: Pick<Collections, "lignes" | "etats" | "annulations"> = {
    lignes: [],
    etats: [],
    annulations: [],
  };
  let restantes: readonly LigneEnCours[] = [];
  let depuis = "";
  return memoriserListes((donnees, debut: string): readonly LigneEnCours[] => {
    const { lignes, etats, annulations } = donnees;
    const suite =
      debut === depuis &&
      ajoutsDepuis(vues.etats, etats) &&
      ajoutsDepuis(vues.annulations, annulations) &&
      ajoutsDepuis(vues.lignes, lignes);
    const candidates = suite
      ? [...restantes.map(({ ligne }) => ligne), ...suite.filter(aServir)].sort(ordreLignes)
      : lignes.filter(aServir);
    vues = { lignes, etats, annulations };
    depuis = debut;
    const parLigne = etatsLignes(donnees);
    restantes = candidates.flatMap((ligne) => {
      const etat = parLigne.get(ligne._id) ?? "envoyee";
      return etat === "servie" || etat === "annulee" || ligne.creeLe < debut ? [] : { ligne, etat };
    });
    return restantes;
  });
}

const nonServies = suivre();

/**
 * Guests who paid after their dish was ready have had it a few minutes later, whether or not the waiter said so. Those
 * who paid before are served like the others.
 */
const attendues = memoriserListes(
  (donnees, lignes: readonly LigneEnCours[], journee: string, pretes: string): readonly LigneEnCours[] => {
    const closes = indexer(donnees.clotures, "commandeId");
    return lignes.filter(({ ligne, etat }) => {
      const reglee = closes.get(ligne.commandeId)?.[0]?.creeLe;
      if (!reglee) return true;
      if (reglee < journee && ligne.creeLe < journee) return false;
      const preteLe = jalonsPreparation(donnees, [ligne]).prete?.creeLe ?? "";
      return etat !== "prete" || reglee <= preteLe || preteLe >= pretes;
    });
  },
);

/** Lines of tables and of take-away orders still to prepare or to serve. */
export const lignesEnCours = (
  donnees: Collections,
  { historique, journee, pretes }: DebutsService,
): readonly LigneEnCours[] => attendues(donnees, nonServies(donnees, historique), journee, pretes);
