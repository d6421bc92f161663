import type { IdPersonne, Jour } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { verifierCloture } from "@/domain/till/clotureJournee";
import { cloturerJournee } from "@/writers/till/tresorerie";
import { chiffresAFiger } from "./journeeVue";
import { lignesSaisies, type SaisieCloture } from "./saisieCloture";

/**
 * Closes a day as it was typed, unless a till or a sale that arrived since then forbids it: nothing is written, and the
 * reason given.
 */
export async function cloturerCommeSaisi(
  jour: Jour,
  saisie: SaisieCloture,
  parId: IdPersonne,
): Promise<ReturnType<typeof verifierCloture>> {
  const { bornes, chiffres, stock } = chiffresAFiger(donneesLocales.getState(), jour);
  const canaux = lignesSaisies(chiffres, saisie);
  const refus = verifierCloture(chiffres, canaux);
  if (refus) return refus;
  const { ttc, ardoises, encaisse } = chiffres.ventes;
  await cloturerJournee(
    {
      jour,
      fin: bornes[1],
      canaux,
      ventes: { ttc, ardoises, encaisse },
      sessions: chiffres.sessions.length,
      stock: stock.valeurs,
      note: saisie.note.trim() || undefined,
    },
    parId,
  );
  return null;
}
