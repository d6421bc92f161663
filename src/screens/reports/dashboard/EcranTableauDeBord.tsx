/*
 * Builds the dashboard of a chosen period. The choice is resolved into a first and a last day,
 * from which one activity is computed; the figures, charts, best customers, daily table and export
 * all read that same result. The low stock card and the list of things to do describe the present
 * and ignore the period. The role decides once whether costs appear, and the answer is passed down
 * to the blocks that need it.
 */
import { Download } from "lucide-react";
import { useState } from "react";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { usePasseComplet } from "@/core/data/passeConnu";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial, premierJourGarde } from "@/core/settings/dates";
import { formaterJour } from "@/core/settings/fuseaux";
import { decalerJour, joursChoisis, type Periode, type PeriodeChoisie } from "@/core/settings/jours";
import { tauxTva, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { activitePeriode, stockASurveiller } from "@/domain/reports/tableauDeBord";
import { stockCourant } from "@/domain/stock/niveaux";
import { AvisHistorique } from "@/ui/blocks/AvisHistorique";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { ChoixPeriode } from "@/ui/forms/ChoixPeriode";
import { AFaireAujourdhui } from "./AFaireAujourdhui";
import { CarteStockASurveiller } from "./CarteStockASurveiller";
import { ChiffresPeriode } from "./ChiffresPeriode";
import { exporterActivite } from "./exporterActivite";
import { JourParJour } from "./JourParJour";
import { MeilleursClients } from "./MeilleursClients";
import { BilanPeriode, CourbesPeriode } from "./VentesEtBenefice";

const RACCOURCIS = ["jour", "7", "30", "mois", "moisDernier"] as const;

/**
 * A single day is written with its weekday. For a range, only the last day carries the year.
 */
function sousTitre({ du, au }: Periode): string {
  if (du === au) return formaterJour(du, { weekday: "long", day: "numeric", month: "long" });
  return traduire("Du {du} au {au}", {
    du: formaterJour(du, { day: "numeric", month: "long" }),
    au: formaterJour(au, { day: "numeric", month: "long", year: "numeric" }),
  });
}

/** How the business goes: what it sold and earned, what it is owed and owes, and what runs out. */
export function EcranTableauDeBord() {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  const couts = voitCouts(useRole());
  // Renews the time every minute, so a screen left open moves to the next business day by itself.
  const maintenant = useMaintenant(60_000);
  const aujourdhui = jourCommercial(maintenant);
  const premier = premierJourGarde(maintenant);
  // Opens on the "7" shortcut. The two dates cover 14 days, today included: on the 14th, du is the
  // 1st.
  const [choisie, setChoisie] = useState<PeriodeChoisie>({
    raccourci: "7",
    du: decalerJour(aujourdhui, -13),
    au: aujourdhui,
  });
  // Resolved again on each render from the choice and today, instead of being stored, so that a
  // shortcut follows the date.
  const periode = joursChoisis(choisie, aujourdhui);
  const { du, au } = periode;
  // premier goes in with the period because the range may begin before the first day kept; the
  // screen then also shows a notice.
  const activite = activitePeriode(
    donnees,
    { du, au, premier, maintenant, taux: tauxTva(reglages) },
    reglages,
  );
  // Stock is worked out only once the past is complete; until then the value is false and the card
  // is left out. The hook comes first in the condition, so it runs on each render.
  const stock = usePasseComplet() && stockASurveiller(stockCourant(donnees));
  const { jours } = activite;

  // The curves are dropped for a single day that has tickets, as one point draws no line; with no
  // ticket the block stays whatever the length. The stock card also needs at least one tracked
  // article. Export is disabled when the period has no days to write.
  return (
    <CadreEcran
      titre={traduire("Tableau de bord")}
      sousTitre={<span className="inline-block first-letter:uppercase">{sousTitre(periode)}</span>}
      actions={
        <Bouton
          icone={Download}
          disabled={!jours.length}
          onClick={() => exporterActivite(periode, jours, couts)}
        >
          {traduire("Exporter")}
        </Bouton>
      }
    >
      <AFaireAujourdhui jour={aujourdhui} />
      <ChoixPeriode valeur={choisie} onChange={setChoisie} raccourcis={RACCOURCIS} />
      {premier && du < premier && <AvisHistorique />}
      <ChiffresPeriode activite={activite} maintenant={maintenant} couts={couts} />
      <div className="flex flex-wrap gap-4 *:flex-[1_1_min(100%,20rem)]">
        {(jours.length > 1 || !activite.totaux.tickets) && (
          <CourbesPeriode activite={activite} aujourdhui={aujourdhui} couts={couts} />
        )}
        {couts && <BilanPeriode totaux={activite.totaux} />}
        <MeilleursClients clients={activite.clients} couts={couts} />
        {stock && stock.suivis > 0 && <CarteStockASurveiller {...stock} />}
      </div>
      <JourParJour jours={jours} couts={couts} />
    </CadreEcran>
  );
}
