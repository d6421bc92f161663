/*
 * Describes how a displayed payslip becomes a row of the payroll table: what each cell shows, what
 * it sorts by and which amounts are totalled. Figures are read from the payslip line, whether
 * projected or validated, while the status depends on the validated payslip, if there is one. The
 * status labels are shared with the CSV export, and the text on repeated payments takes the place
 * of the status when it applies.
 */
import type { PresencePaie } from "@/core/data/documents/personnel";
import { sommeMontants } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { type PaieRetenue, type StatutPaie, statutPaie } from "@/domain/staff/paies";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import type { Ton } from "@/ui/theme/classes";
import { Identite } from "../employee/colonnesEffectif";
import type { PaieAffichee } from "./paiesAffichees";

/**
 * The Record type demands an entry for each StatutPaie, so a new status won't compile until it has
 * a label and a tone here.
 */
export const STATUTS: Readonly<Record<StatutPaie, { libelle: string; ton: Ton }>> = {
  projet: { libelle: traduire("Projet"), ton: "neutre" },
  validee: { libelle: traduire("Validée¦paie"), ton: "laiton" },
  versee: { libelle: traduire("Versée"), ton: "succes" },
};

/** The sums that were paid, when a month was paid more than once. */
export const texteVersements = ({ versements }: PaieRetenue): string | undefined =>
  versements.length > 1
    ? traduire("Versée {n} fois : {montants}", {
        n: versements.length,
        montants: versements.map(({ montant }) => formaterMontant(montant)).join(", "),
      })
    : undefined;

interface ProprietesPresence {
  presence: PresencePaie | undefined;
  /**
   * Empty for a validated payslip, since usePaiesAffichees takes missing departures from
   * projections only.
   */
  departsManquants: readonly string[];
}

function PastillesPresence({ presence, departsManquants }: ProprietesPresence) {
  if (!presence) return "—";
  // retardsJustifies may be absent and then counts as 0. The pill shows all late arrivals and the
  // tone tells whether some are unjustified: 3 with 2 justified is an alert, 3 with 3 justified is
  // neutral.
  const { joursTravailles, retards, retardsJustifies = 0 } = presence;
  // Three kinds of unpaid day are merged into one figure: 1 day of unpaid leave and 2 unjustified
  // absences show as 3.
  const nonPayes = presence.congesSansSolde + presence.permissionsNonPayees + presence.absencesInjustifiees;
  // Sick leave and training count as paid absence, next to paid leave and paid permissions.
  const payes = presence.congesPayes + presence.permissionsPayees + presence.maladie + presence.formation;
  return (
    <span className="flex flex-wrap gap-1 py-1">
      <Pastille>{traduire("{n} j pointés", { n: joursTravailles })}</Pastille>
      {retards > 0 && (
        <Pastille ton={retards > retardsJustifies ? "alerte" : "neutre"}>
          {traduirePluriel(retards, "{n} retard", "{n} retards")}
        </Pastille>
      )}
      {nonPayes > 0 && (
        <Pastille ton="danger">
          {traduirePluriel(nonPayes, "{n} j non payé", "{n} j non payés", { n: nonPayes })}
        </Pastille>
      )}
      {payes > 0 && <Pastille>{traduire("{n} j d’absence payée", { n: payes })}</Pastille>}
      {departsManquants.length > 0 && (
        <Pastille ton="alerte">
          {traduirePluriel(departsManquants.length, "{n} départ non pointé", "{n} départs non pointés")}
        </Pastille>
      )}
    </span>
  );
}

/**
 * Advances are left out because they have their own column, and so is the absence deduction. For
 * example 8,000 + 2,000 + 5,000 + 500 + 4,500 gives 20,000.
 */
const retenuesDe = ({ ligne }: PaieAffichee): number =>
  ligne.cnps + ligne.cfc + ligne.irpp + ligne.cac + sommeMontants(ligne.retenues);

export const COLONNES: readonly Colonne<PaieAffichee>[] = [
  {
    cle: "employe",
    titre: traduire("Employé"),
    cellule: ({ employe }) => <Identite {...employe} />,
    tri: ({ employe }) => employe.nom,
  },
  {
    cle: "presences",
    titre: traduire("Présences"),
    cellule: ({ ligne, departsManquants }) => (
      <PastillesPresence presence={ligne.presence} departsManquants={departsManquants} />
    ),
    largeur: 12,
  },
  { cle: "brut", titre: traduire("Brut"), montant: ({ ligne }) => ligne.brut, total: true, largeur: 8 },
  {
    cle: "retenues",
    titre: traduire("Retenues"),
    // A zero sum yields false, which React renders as nothing, so the cell stays empty instead of
    // showing "− 0".
    cellule: (paie) =>
      retenuesDe(paie) > 0 && (
        <span className="whitespace-nowrap">
          − <Montant valeur={retenuesDe(paie)} />
        </span>
      ),
    tri: retenuesDe,
    droite: true,
    largeur: 9,
    carte: "absente",
  },
  {
    cle: "avances",
    titre: traduire("Avances"),
    cellule: ({ ligne }) =>
      ligne.avances > 0 && (
        <span className="whitespace-nowrap">
          − <Montant valeur={ligne.avances} />
        </span>
      ),
    // Sorts by the number itself, so rows whose cell is empty still rank as 0.
    tri: ({ ligne }) => ligne.avances,
    droite: true,
    largeur: 10,
  },
  {
    cle: "net",
    titre: traduire("Net à payer¦colonne"),
    // Changes the look only; montant below still supplies the plain number.
    cellule: ({ ligne }) => <Montant valeur={ligne.net} className="text-titre font-semibold" />,
    montant: ({ ligne }) => ligne.net,
    total: true,
    largeur: 8,
    carte: "valeur",
  },
  {
    cle: "cout",
    titre: traduire("Coût employeur¦colonne"),
    montant: ({ ligne }) => ligne.coutEmployeur,
    total: true,
    largeur: 11,
    carte: "absente",
  },
  {
    cle: "statut",
    titre: traduire("Statut"),
    // Without a validated payslip, texteVersements isn't called and the pill is shown. With two
    // payments or more, the red text listing the sums replaces the pill, so that a repeated
    // payment stands out.
    cellule: ({ retenue }) => {
      const { libelle, ton } = STATUTS[statutPaie(retenue)];
      const versements = retenue && texteVersements(retenue);
      return versements ? (
        <span className="block py-1 text-xs text-danger">{versements}</span>
      ) : (
        <Pastille ton={ton}>{libelle}</Pastille>
      );
    },
    // Sorts on the status code, not on the translated label; in alphabetical order projet, validee
    // and versee also follow the progress of a payslip.
    tri: ({ retenue }) => statutPaie(retenue),
    largeur: 7,
  },
];
