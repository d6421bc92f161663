/*
 * Lays out one payslip line as a list that reads from top to bottom: gains, gross, deductions,
 * net. The domain functions supply labelled amounts, and the code here only orders, signs and
 * formats them; gross and net come from the line as they stand and are not summed again. Notices
 * for advances carried over and for a negative net follow the list, then the text on charges.
 */
import type { LignePaie } from "@/core/data/documents/personnel";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { formatDuree } from "@/core/settings/fuseaux";
import { gainsPaie, type RangBulletin, retenuesPaie, texteCharges } from "@/domain/staff/bulletin";
import { Montant } from "@/ui/blocks/Montant";
import { classes } from "@/ui/theme/classes";

interface ProprietesRang extends RangBulletin {
  fort?: boolean;
}

/**
 * The sign is printed apart from the figure, so -5000 shows as a minus followed by the amount
 * 5000. A missing amount counts as 0 and gets no sign.
 */
const Rang = ({ libelle, montant = 0, fort = false }: ProprietesRang) => (
  <div
    className={classes("flex justify-between gap-4 py-1 text-petit", fort ? "font-semibold" : "text-encre-2")}
  >
    <dt className="min-w-0 wrap-anywhere">{libelle}</dt>
    <dd className="whitespace-nowrap">
      {montant < 0 && "− "}
      <Montant valeur={Math.abs(montant)} />
    </dd>
  </div>
);

/** How the net comes about. */
export function CalculPaie({ ligne }: { ligne: LignePaie }) {
  const { brut, net, avancesReportees = 0 } = ligne;
  // A gain without an amount is dropped, whereas a deduction without one stays as 0. Negating that
  // 0 gives -0, which is not below 0, so no minus appears.
  return (
    <div>
      <dl>
        {gainsPaie(ligne, formatDuree)
          .filter(({ montant }) => montant !== undefined)
          .map((rang, i) => (
            <Rang key={i} {...rang} />
          ))}
        <Rang fort libelle={traduire("Salaire brut")} montant={brut} />
        {retenuesPaie(ligne).map(({ libelle, montant = 0 }, i) => (
          <Rang key={i} libelle={libelle} montant={-montant} />
        ))}
        <Rang fort libelle={traduire("Net à payer")} montant={net} />
      </dl>
      {avancesReportees > 0 && (
        <p className="text-petit text-alerte">
          {traduire("{montant} d’avances dépassent le net : reportés sur la paie suivante.", {
            montant: montantDansPhrase(avancesReportees),
          })}
        </p>
      )}
      {net < 0 && (
        <p className="text-petit text-alerte">
          {traduire("Les retenues dépassent le salaire : {montant} à reprendre sur la paie suivante.", {
            montant: montantDansPhrase(-net),
          })}
        </p>
      )}
      <p className="mt-2 text-xs text-encre-3">{texteCharges(ligne, formaterMontant)}</p>
    </div>
  );
}
