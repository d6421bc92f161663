/*
 * Lists the days of a period in a table, where opening a row leads to the reports of that day. The
 * columns are fixed lists built once: a basic one, and a longer one with profit and purchases for
 * those who may see costs. Zeros are mostly left blank, so that days with activity stand out.
 */
import { CalendarDays } from "lucide-react";
import { useMemo } from "react";
import { useNavigate } from "react-router";
import { traduire } from "@/core/i18n/traduire";
import { formaterJour } from "@/core/settings/fuseaux";
import type { ChiffresJour } from "@/domain/reports/tableauDeBord";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Montant } from "@/ui/blocks/Montant";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";

/**
 * Identifies a row and also sorts the first column, so the list must hold each day only once.
 * Sorting on the written label would follow the weekday names and put "jeudi" before "lundi".
 */
const cle = ({ jour }: ChiffresJour) => jour;

const JOURS: readonly Colonne<ChiffresJour>[] = [
  {
    cle: "jour",
    titre: traduire("Jour"),
    cellule: ({ jour }) => (
      <span className="inline-block first-letter:uppercase">
        {formaterJour(jour, { weekday: "long", day: "numeric", month: "short" })}
      </span>
    ),
    tri: cle,
  },
  {
    cle: "tickets",
    titre: traduire("Tickets"),
    // Null leaves the cell blank, where a bare 0 would be printed.
    cellule: ({ tickets }) => tickets || null,
    // Sorts on the real number, so blank days still rank as zero.
    tri: ({ tickets }) => tickets,
    droite: true,
    largeur: 7,
  },
  {
    cle: "ventes",
    titre: traduire("Ventes"),
    montant: ({ ventes }) => ventes || null,
    largeur: 8,
    carte: "valeur",
  },
  { cle: "credit", titre: traduire("À crédit"), montant: ({ credit }) => credit || null, largeur: 8 },
];

/**
 * Added after the basic columns when costs may be seen.
 */
const COUTS: readonly Colonne<ChiffresJour>[] = [
  {
    cle: "benefice",
    titre: traduire("Bénéfice"),
    // Blank without tickets, and also when the profit is exactly zero. A loss is drawn in the
    // danger colour, which is why this column has its own cell.
    cellule: ({ tickets, benefice }) =>
      tickets > 0 &&
      benefice !== 0 && <Montant valeur={benefice} className={benefice < 0 ? "text-danger" : undefined} />,
    // Sorts on the profit even where the cell is blank.
    tri: ({ benefice }) => benefice,
    droite: true,
    largeur: 8,
  },
  { cle: "achats", titre: traduire("Achats"), montant: ({ achats }) => achats || null, largeur: 8 },
  {
    cle: "paye",
    titre: traduire("Payé"),
    montant: ({ fournisseursPayes }) => fournisseursPayes || null,
    largeur: 8,
  },
];
/**
 * Joined once here, so that the table gets the same array on each render.
 */
const TOUTES = [...JOURS, ...COUTS];

/** The latest day first; each opens its report. */
export function JourParJour({ jours, couts }: { jours: readonly ChiffresJour[]; couts: boolean }) {
  const naviguer = useNavigate();
  // The days arrive oldest first. They are copied before being reversed, because reverse works in
  // place and would turn round the caller's list, which the other blocks also read. The copy is
  // kept until jours changes.
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={CalendarDays}
        titre={traduire("Jour par jour")}
        sousTitre={couts && traduire("Ventes, bénéfice et achats")}
      />
      <Tableau
        libelle={traduire("Jour par jour")}
        colonnes={couts ? TOUTES : JOURS}
        lignes={useMemo(() => [...jours].reverse(), [jours])}
        onOuvrir={({ jour }) => naviguer(`/rapports?jour=${jour}`)}
        cle={cle}
        vide={null}
      />
    </CadreCarte>
  );
}
