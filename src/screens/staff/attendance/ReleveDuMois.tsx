/*
 * Works out, for a chosen month, what each active employee clocked: days, time, overtime, late
 * arrivals and missing departures. releveDe computes one row from the stored clockings and the pay
 * settings of that month. The component keeps the month in its state, computes the rows again when
 * the month or the staff data changes, and gives the same rows to the table and to the CSV export,
 * so the two rest on the same figures.
 */
import { Download, UsersRound } from "lucide-react";
import { type ReactNode, useMemo, useState } from "react";
import type { Mois } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { formatDuree } from "@/core/settings/fuseaux";
import { moisDe } from "@/core/settings/jours";
import { exporterCsv } from "@/devices/output/fichiers";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { moisJusqua } from "@/domain/staff/employes";
import { heuresSupPeriode } from "@/domain/staff/heuresSup";
import { heuresTravaillees, periodesPresence, presencesParJour } from "@/domain/staff/presences";
import { reglagesPaieDuMois, reglesRetards } from "@/domain/staff/reglagesPaie";
import { retardsEmploye } from "@/domain/staff/retards";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { Identite } from "../employee/colonnesEffectif";
import { type Personnel, usePersonnel } from "../usePersonnel";

/**
 * Raw numbers, not display text: minutes is in minutes while heuresSup is in hours. The table and
 * the export each format them in their own way.
 */
interface Releve {
  employe: EmployeCourant;
  jours: number;
  minutes: number;
  heuresSup: number;
  retards: number;
  departsManquants: number;
}

/**
 * Rounds to one decimal: 7.25 becomes 72.5, then 73, then 7.3.
 */
const dixieme = (heures: number) => Math.round(heures * 10) / 10;

/**
 * Each tri returns the number or name behind the cell and not its formatted text, so durations
 * sort by length. Counts of zero are left blank in the last three columns, which makes the rows
 * that need a look stand out.
 */
const COLONNES: readonly Colonne<Releve>[] = [
  {
    cle: "employe",
    titre: traduire("Employé"),
    cellule: ({ employe }) => <Identite {...employe} />,
    tri: ({ employe }) => employe.nom,
  },
  {
    cle: "jours",
    titre: traduire("Jours pointés"),
    cellule: ({ jours }) => jours,
    tri: ({ jours }) => jours,
    droite: true,
    largeur: 9,
  },
  {
    cle: "heures",
    titre: traduire("Heures"),
    cellule: ({ minutes }) => formatDuree(minutes),
    tri: ({ minutes }) => minutes,
    droite: true,
    largeur: 7,
    carte: "valeur",
  },
  {
    cle: "heuresSup",
    titre: traduire("Heures supplémentaires"),
    // The false that comes out at zero is drawn as nothing by React.
    cellule: ({ heuresSup }) => heuresSup > 0 && traduire("{n} h", { n: dixieme(heuresSup) }),
    tri: ({ heuresSup }) => heuresSup,
    droite: true,
    largeur: 15,
  },
  {
    cle: "retards",
    titre: traduire("Retards"),
    // A bare 0 would be printed by React, hence the null.
    cellule: ({ retards }) => retards || null,
    tri: ({ retards }) => retards,
    droite: true,
    largeur: 8,
  },
  {
    cle: "departs",
    titre: traduire("Départs non pointés"),
    cellule: ({ departsManquants }) =>
      departsManquants > 0 && <span className="text-alerte">{departsManquants}</span>,
    tri: ({ departsManquants }) => departsManquants,
    droite: true,
    largeur: 13,
  },
];

const cle = ({ employe }: Releve) => employe.id;

/**
 * The order matters: the period bounds the presences, and the presences feed both the worked time
 * and the late arrivals.
 */
function releveDe(personnel: Personnel, employe: EmployeCourant, mois: Mois): Releve {
  const { donnees, aujourdhui, maintenant, fuseau } = personnel;
  // Settings are looked up for the month on display, so an older month is counted with its own
  // overtime rules and late tolerance.
  const reglages = reglagesPaieDuMois(donnees.reglagesPersonnel, mois, personnel);
  // The day is passed along with the month, and the resulting period is used for presences and
  // late arrivals alike, so both cover the same days.
  const periode = moisJusqua(mois, aujourdhui);
  const periodes = periodesPresence(donnees, employe.id, periode, fuseau);
  // parJour keeps the detail by day that the overtime calculation needs; minutes and jours are the
  // totals for the row.
  const { parJour, minutes, jours, departsManquants } = heuresTravaillees(periodes, maintenant);
  const retards = retardsEmploye(
    donnees,
    { employeId: employe.id, periode, presences: presencesParJour(periodes) },
    { tolerance: reglesRetards(reglages).tolerance, fuseau },
  );
  // The late list can hold entries with no minutes of delay, and those are not counted. For
  // missing departures the list is reduced to its length.
  return {
    employe,
    jours,
    minutes,
    heuresSup: heuresSupPeriode(parJour, reglages),
    retards: retards.filter((retard) => retard.minutes > 0).length,
    departsManquants: departsManquants.length,
  };
}

/** What each person clocked in a month. */
export function ReleveDuMois({ vues }: { vues: ReactNode }) {
  const personnel = usePersonnel();
  const { donnees, actifs, aujourdhui } = personnel;
  const courant = moisDe(aujourdhui);
  // The first render opens on the current month. Later changes come from the picker, whose max is
  // that same month, so the future is not offered.
  const [mois, setMois] = useState(courant);
  const { dureeLegale } = reglagesPaieDuMois(donnees.reglagesPersonnel, mois, personnel);
  // Goes through the clockings of the whole team, so it is kept until the staff data or the month
  // changes.
  const releves = useMemo(
    () => actifs.map((employe) => releveDe(personnel, employe, mois)),
    [personnel, actifs, mois],
  );
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        titre={traduire("Relevé du mois")}
        sousTitre={traduire("Heures supplémentaires au-delà de {n} h par semaine", {
          n: dureeLegale,
        })}
        actions={
          <>
            {vues}
            <ChoixDate pas="mois" valeur={mois} actuelle={courant} max={courant} onChange={setMois} />
            <Bouton icone={Download} onClick={() => exporter(mois, releves)}>
              <span className="max-sm:sr-only">{traduire("Exporter")}</span>
            </Bouton>
          </>
        }
      />
      <Tableau
        libelle={traduire("Relevé du mois")}
        colonnes={COLONNES}
        lignes={releves}
        cle={cle}
        vide={<EtatVide icone={UsersRound} titre={traduire("Aucun employé en poste")} />}
      />
    </CadreCarte>
  );
}

/**
 * Rows follow the order of releves, whatever sorting the table shows. The values must stay in the
 * order of the titles, since only their position links them. Time goes out as decimal hours, not
 * as a formatted duration: 435 minutes become 7.25, then 7.3.
 */
const exporter = (mois: Mois, releves: readonly Releve[]): void =>
  exporterCsv(traduire("presences-{mois}.csv", { mois }), [
    [
      traduire("Employé"),
      traduire("Poste¦emploi"),
      traduire("Jours pointés"),
      traduire("Heures"),
      traduire("Heures supplémentaires"),
      traduire("Retards"),
      traduire("Départs non pointés"),
    ],
    ...releves.map(({ employe, jours, minutes, heuresSup, retards, departsManquants }) => [
      employe.nom,
      employe.poste,
      jours,
      dixieme(minutes / 60),
      heuresSup,
      retards,
      departsManquants,
    ]),
  ]);
