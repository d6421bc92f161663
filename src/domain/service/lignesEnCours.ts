import { ajoutsDepuis } from "@/core/data/ajouts";
import { ordreCollection } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { memoriserListes } from "@/core/data/listes";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { type EtatLigne, etatsLignes, sePrepare } from "@/domain/orders/etatsLignes";

export interface LigneEnCours {
  ligne: Ligne;
  etat: Exclude<EtatLigne, "servie" | "annulee">;
}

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
  return memoriserListes(
    ["lignes", "etats", "annulations"],
    ({ lignes, etats, annulations }, debut: string): readonly LigneEnCours[] => {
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
      const parLigne = etatsLignes({ etats, annulations });
      restantes = candidates.flatMap((ligne) => {
        const etat = parLigne.get(ligne._id) ?? "envoyee";
        return etat === "servie" || etat === "annulee" || ligne.creeLe < debut ? [] : { ligne, etat };
      });
      return restantes;
    },
  );
}

/** Lines of tables and of take-away orders still to prepare or to serve. `debut`: start of the history kept here. */
export const lignesEnCours = suivre();
