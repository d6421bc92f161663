import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { champsRetour, type RetourSaisi, refusRetour } from "@/domain/purchasing/retours";
import { stockCourant } from "@/domain/stock/niveaux";
import { etatNumerosSerieCourant } from "@/domain/stock/series";
import { enregistrerMouvementStock } from "@/writers/stock/mouvements";

const idRetour = (cle: string) => `mouvement:${cle}` as const;

/** A first try that broke off may have taken the goods out of the stock: that is no reason to refuse the next. */
export function verifierRetour(retour: RetourSaisi, cle: string): Partial<ReturnType<typeof refusRetour>> {
  const donnees = donneesLocales.getState();
  if (indexerParId(donnees.mouvements).has(idRetour(cle))) return {};
  return refusRetour(retour, stockCourant(donnees), etatNumerosSerieCourant(donnees));
}

export const enregistrerRetour = (retour: RetourSaisi, parId: string, cle: string) =>
  enregistrerMouvementStock(
    champsRetour(retour, stockCourant(donneesLocales.getState())),
    parId,
    idRetour(cle),
  );
