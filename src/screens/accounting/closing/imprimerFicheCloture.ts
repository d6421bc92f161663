import type { ClotureJournee } from "@/core/data/documents/caisse";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { htmlFicheCloture, styleFicheCloture } from "@/devices/pages/ficheCloture";
import type { JourneeVue } from "./journeeVue";

/** `couts`: the person sees what the stock costs. */
export function imprimerFicheCloture(journee: JourneeVue, cloture: ClotureJournee, couts: boolean): void {
  const { jour, gardee, bilans, points, mouvements } = journee;
  const reglages = reglagesEtablissement();
  // The tills of a day that this device no longer has would show invented gaps.
  const connus = gardee ? { bilans, points } : { bilans: [], points: [] };
  imprimerPageHtml(
    traduire("Clôture de la journée · {jour}", { jour }),
    styleFicheCloture(reglages),
    htmlFicheCloture({ cloture, mouvements, couts, ...connus }, donneesLocales.getState(), reglages),
  );
}
