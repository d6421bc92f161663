/*
 * Builds the vigilance tab of one day: counters on top, the day's points below, then a table per
 * person. The points are computed once; the counters are derived from that result and the list
 * receives the same array, so figures and rows agree. The table per person comes from a separate
 * calculation and is left out when that gives no row.
 */
import { Banknote, Info, ShieldAlert, TriangleAlert } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import {
  montantEnJeu,
  pointsAControler,
  pointsVigilance,
  vigilanceSemaine,
} from "@/domain/reports/vigilance";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { PointsDuJour } from "./PointsDuJour";
import { VigilanceParPersonne } from "./VigilanceParPersonne";

/** What a manager should ask about, of one business day. */
export function OngletVigilance({ jour, debut, fin, gardeDepuis }: ProprietesOnglet) {
  const { monnaie } = useReglagesCourants();
  const donnees = useListes();
  const points = pointsVigilance(donnees, { debut, fin, gardeDepuis }, monnaie);
  // Receives no `debut`: the start of its longer period is not the start of the day shown, so
  // these rows are not expected to add up to the counters.
  const personnes = vigilanceSemaine(donnees, { fin, gardeDepuis }, monnaie);
  const aControler = pointsAControler(points);
  const graves = aControler.filter(({ gravite }) => gravite === "danger").length;
  // Whatever is to be checked and is not "danger" counts as an alert. With 10 points of which 6
  // are to be checked and 2 are grave, the counters read 2 grave, 4 alerts and 4 pieces of
  // information.
  const alertes = aControler.length - graves;
  return (
    <>
      <BandeauChiffres libelle={traduire("Chiffres de la vigilance")}>
        <Indicateur
          libelle={traduire("Points graves")}
          valeur={formaterEntier(graves)}
          detail={traduire("Annulé après service, manque, vol")}
          icone={ShieldAlert}
          className={graves > 0 ? "border-danger/60 plie:border-trait" : undefined}
        />
        <Indicateur
          libelle={traduire("Alertes")}
          valeur={formaterEntier(alertes)}
          detail={traduire("Remises, retours, sorties")}
          icone={TriangleAlert}
          className={alertes > 0 ? "border-alerte/60 plie:border-trait" : undefined}
        />
        <Indicateur
          libelle={traduire("Montant en jeu")}
          valeur={formaterMontant(montantEnJeu(aControler))}
          detail={traduire("Points graves et alertes")}
          icone={Banknote}
        />
        <Indicateur
          libelle={traduire("Informations")}
          valeur={formaterEntier(points.length - aControler.length)}
          detail={traduire("Opérations courantes, pour mémoire")}
          icone={Info}
        />
      </BandeauChiffres>
      <PointsDuJour jour={jour} points={points} />
      {personnes.length > 0 && <VigilanceParPersonne lignes={personnes} />}
    </>
  );
}
