import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import {
  champsRetour,
  type RetourSaisi,
  refusRetourFournisseur,
} from "@/domain/purchasing/retoursFournisseurs";
import { stockCourant } from "@/domain/stock/niveaux";
import { etatNumerosSerie } from "@/domain/stock/series";
import { enregistrerMouvementStock } from "@/writers/stock/mouvements";

const idRetour = (cle: string) => `mouvement:${cle}` as const;

/** A first try that broke off may have taken the goods out of the stock: that is no reason to refuse the next. */
export function verifierRetourFournisseur(
  retour: RetourSaisi,
  cle: string,
): Partial<ReturnType<typeof refusRetourFournisseur>> {
  const donnees = donneesLocales.getState();
  if (indexerParId(donnees.mouvements).has(idRetour(cle))) return {};
  return refusRetourFournisseur(retour, stockCourant(donnees), etatNumerosSerie(donnees));
}

export const rendreAuFournisseur = (retour: RetourSaisi, parId: IdPersonne, cle: string) =>
  enregistrerMouvementStock(
    champsRetour(retour, stockCourant(donneesLocales.getState())),
    parId,
    idRetour(cle),
  );
