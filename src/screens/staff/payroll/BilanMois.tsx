/*
 * Displays the attendance summary kept with a payslip: days clocked, lateness and absences. The
 * figures come ready-made in `presence`; only their formatting, their colour and the choice of
 * rows are decided here.
 */
import type { ReactNode } from "react";
import type { PresencePaie } from "@/core/data/documents/personnel";
import { traduire } from "@/core/i18n/traduire";
import { formatDuree } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { joursDAbsence } from "@/domain/staff/bulletin";
import { texteJours } from "@/domain/staff/libellesPersonnel";

interface ProprietesValeur {
  libelle: string;
  /**
   * Accepts false so that callers can write a condition followed by `&&` and a class name; the
   * value then adds no class.
   */
  couleur?: string | false;
  children: ReactNode;
}

const Valeur = ({ libelle, couleur, children }: ProprietesValeur) => (
  <div>
    <dt className="text-xs text-encre-3">{libelle}</dt>
    <dd className={`chiffres text-petit font-medium ${couleur || ""}`}>{children}</dd>
  </div>
);

/** What a payslip knows of the person's month. */
export function BilanMois({ presence }: { presence: PresencePaie | undefined }) {
  // A payslip may carry no summary at all, and a sentence explains it, since showing zeros would
  // claim a month without any attendance.
  if (!presence)
    return (
      <p className="text-petit text-encre-3">
        {traduire("Paie validée avant le suivi des présences : pas de bilan enregistré avec elle.")}
      </p>
    );
  // The justified figures may be missing and then count as zero, which leaves any lateness
  // coloured as unjustified. With 3 late arrivals, 1 justified keeps the alert colour and 3
  // justified remove it.
  const { joursTravailles, retards, minutesRetard, retardsJustifies = 0, minutesJustifiees = 0 } = presence;
  return (
    <dl className="grid grid-cols-2 gap-x-6 gap-y-3 sm:grid-cols-3">
      <Valeur libelle={traduire("Jours pointés")}>{joursTravailles}</Valeur>
      <Valeur libelle={traduire("Retards")} couleur={retards > retardsJustifies && "text-alerte"}>
        {retards ? joindre(String(retards), formatDuree(minutesRetard)) : 0}
      </Valeur>
      {retardsJustifies > 0 && (
        <Valeur libelle={traduire("Dont justifiés")}>
          {joindre(String(retardsJustifies), formatDuree(minutesJustifiees))}
        </Valeur>
      )}
      {joursDAbsence(presence)
        .filter(({ jours, facultatif }) => jours || !facultatif)
        .map(({ libelle, jours, nonPayes }) => (
          <Valeur key={libelle} libelle={libelle} couleur={nonPayes && jours > 0 && "text-danger"}>
            {texteJours(jours)}
          </Valeur>
        ))}
    </dl>
  );
}
