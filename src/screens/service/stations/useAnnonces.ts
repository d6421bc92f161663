/*
 * Reacts to changes in a station's slips: a sound and a print for those that come, a sound and a
 * notice for those cancelled. Printing waits until the local data is ready, and cancellations are
 * found by comparing the slips remembered from the previous change with the current ones.
 */
import { useEffect, useRef } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { etatLigne } from "@/domain/orders/etatsLignes";
import { type BonStation, lignesAFaire } from "@/domain/service/bonsEnCours";
import { bipStation } from "@/ui/theme/sons";
import { useNouveautes } from "../useNouveautes";
import { imprimerNouveaux } from "./actionsBons";
import { texteArticles } from "./CarteBon";

/** Sounds and prints the tickets that come, and says which ones were called off. */
export function useAnnonces(
  station: string,
  bons: readonly BonStation[],
  actifs: readonly BonStation[],
  sonActif: boolean,
): void {
  useNouveautes(
    actifs,
    ({ cle }) => cle,
    () => sonActif && bipStation(),
    true,
  );

  const pret = useStore(donneesLocales, (donnees) => donnees.pret);
  // Undefined until the first run, so the first list of a station counts as an opening; going from
  // one station to another counts as one again.
  const ouverte = useRef<string>(undefined);
  useEffect(() => {
    if (!pret) return;
    void imprimerNouveaux(station, actifs, ouverte.current !== station);
    ouverte.current = station;
  }, [station, actifs, pret]);

  const precedents = useRef(actifs);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the tickets is what is waited for
  useEffect(() => {
    // Built from all the slips, not just the active ones, so a slip that merely stopped being
    // active is not taken for cancelled.
    const restants = new Set(bons.map(({ cle }) => cle));
    const donnees = donneesLocales.getState();
    // Vanishing is not enough, as a served slip can vanish too: every line must be cancelled.
    const annules = precedents.current.filter(
      ({ cle, lignes }) =>
        !restants.has(cle) && lignes.every(({ _id }) => etatLigne(donnees, _id) === "annulee"),
    );
    precedents.current = actifs;
    if (annules.length && sonActif) bipStation();
    for (const bon of annules)
      notifier(traduire("Annulé, ne pas préparer"), {
        ton: "erreur",
        detail: `${bon.table} · ${texteArticles(lignesAFaire(bon))}`,
      });
  }, [bons]);
}
