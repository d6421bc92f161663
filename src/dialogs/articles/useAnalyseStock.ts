import { useEffect, useState } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { usePasseComplet } from "@/core/data/passeConnu";
import { maintenantServeur } from "@/core/device/horloge";
import { debutGarde } from "@/core/settings/dates";
import { fuseauEtablissement, reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import { type AnalyseStock, analyseStockPeriode } from "@/domain/purchasing/analyseStock";
import { auRepos } from "@/ui/blocks/apresAffichage";

const analyser = (jours: number): AnalyseStock =>
  analyseStockPeriode(donneesLocales.getState(), {
    maintenant: maintenantServeur(),
    fuseau: fuseauEtablissement(),
    tauxTva: tauxTva(reglagesEtablissement()),
    jours,
    gardeDepuis: debutGarde(),
  });

/** In ms. Sales come one after the other, and each changes the analysis by little. */
const ATTENTE_VENTES = 10_000;

/**
 * The analysis of the last `jours` days, made when the device is at rest: levels show without waiting for it, and it
 * follows them. Nothing while some of the past is missing.
 */
export function useAnalyseStock(jours = 30): AnalyseStock | undefined {
  const [analyse, setAnalyse] = useState<AnalyseStock>();
  const complet = usePasseComplet();
  useEffect(() => {
    if (!complet) return;
    let suivie = true;
    let attente: ReturnType<typeof setTimeout> | undefined;
    const refaire = () =>
      auRepos(() => {
        attente = undefined;
        if (suivie) setAnalyse(analyser(jours));
      });
    refaire();
    const arreter = donneesLocales.subscribe((donnees, avant) => {
      const vente = donnees.lignes !== avant.lignes && donnees.mouvements === avant.mouvements;
      if (vente) {
        attente ??= setTimeout(refaire, ATTENTE_VENTES);
        return;
      }
      clearTimeout(attente);
      attente = setTimeout(refaire);
    });
    return () => {
      suivie = false;
      clearTimeout(attente);
      arreter();
    };
  }, [jours, complet]);
  return analyse;
}
