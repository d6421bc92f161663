import { donneesLocales } from "@/core/data/donneesLocales";
import { finJourneeCommerciale } from "@/core/settings/journeeCommerciale";
import { verifierCloture } from "@/domain/till/clotureJournee";
import { cloturerJournee } from "@/writers/sales/tresorerie";
import { chiffresDuJour, stockDuJour } from "./journeeVue";
import { lignesSaisies, type SaisieCloture } from "./saisieCloture";

/**
 * Closes a day as it was typed, unless a till or a sale that arrived since then forbids it: nothing is written, and the
 * reason given.
 */
export async function cloturerCommeSaisi(
  jour: string,
  saisie: SaisieCloture,
  parId: string,
): Promise<ReturnType<typeof verifierCloture>> {
  const donnees = donneesLocales.getState();
  const chiffres = chiffresDuJour(donnees, jour);
  const canaux = lignesSaisies(chiffres, saisie);
  const refus = verifierCloture(chiffres, canaux);
  if (refus) return refus;
  const { ttc, ardoises, encaisse } = chiffres.ventes;
  await cloturerJournee(
    {
      jour,
      fin: finJourneeCommerciale(jour).toISOString(),
      canaux,
      ventes: { ttc, ardoises, encaisse },
      sessions: chiffres.sessions.length,
      stock: stockDuJour(donnees, jour).valeurs,
      note: saisie.note.trim() || undefined,
    },
    parId,
  );
  return null;
}
