/*
 * Collects what is entered by hand for one month's payslip: days worked, bonuses, whether lateness
 * is deducted, and other deductions. It keeps no state of its own: each field hands onElements a
 * copy of the whole elements object with one key replaced. The salary period and the recorded
 * lateness decide which fields appear.
 */
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formatDuree } from "@/core/settings/fuseaux";
import { retardNonJustifie } from "@/domain/staff/bilanPresences";
import { reglagesPaieDuMois, reglesRetards } from "@/domain/staff/reglagesPaie";
import { Champ } from "@/ui/forms/Champ";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { LignesMontants } from "../LignesMontants";
import { usePersonnel } from "../usePersonnel";
import type { ProprietesPaie } from "./FenetrePaie";

/**
 * The longest month sets the limit for typed days.
 */
const JOURS_MAX = 31;

/** What the manager adds to a payslip before it is validated. */
export function ElementsDuMois({ paie: { employe, ligne }, elements, onElements }: ProprietesPaie) {
  const personnel = usePersonnel();
  // Asks for the rules of the payslip's own month, which may differ from those of today.
  const reglages = reglagesPaieDuMois(personnel.donnees.reglagesPersonnel, ligne.mois, personnel);
  const { periode } = employe.salaire;
  // Without attendance data the lateness is 0, which also hides the switch below.
  const retard = ligne.presence ? retardNonJustifie(ligne.presence) : 0;
  // Undefined means that nothing was chosen for this payslip, so the rule from the settings
  // applies. An explicit false is a choice and ?? keeps it, where || would fall back to the
  // settings.
  const retenir = elements.retenirRetards ?? reglesRetards(reglages).retenir;
  // The amount is added to the help text only when the deduction is on and not 0.
  const retenu = retenir && ligne.retenueRetards ? ` : − ${formaterMontant(ligne.retenueRetards)}` : "";
  // Typed days concern daily pay only. The lateness switch is left out for hourly pay, which
  // already follows the time clocked.
  return (
    <SectionFormulaire titre={traduire("Éléments du mois")}>
      {periode === "jour" && (
        <Champ
          libelle={traduire("Jours travaillés")}
          aide={traduire("Laissez vide pour compter les jours pointés.")}
        >
          <SaisieDecimale
            decimales={0}
            max={JOURS_MAX}
            valeur={elements.jours}
            onChange={(jours) => onElements({ ...elements, jours })}
          />
        </Champ>
      )}
      <LignesMontants
        titre={traduire("Primes")}
        aide={traduire("Prime de rendement, de transport, gratification…")}
        exemple={traduire("Ex. : Prime de rendement")}
        valeur={elements.primes}
        onChange={(primes) => onElements({ ...elements, primes })}
      />
      {retard > 0 && periode !== "heure" && (
        <InterrupteurAide
          titre={traduire("Retenir les retards sur cette paie")}
          aide={`${traduire("{duree} de retard non justifié, au taux horaire", { duree: formatDuree(retard) })}${retenu}. ${traduire("Les retards justifiés ne sont jamais retenus.")}`}
          actif={retenir}
          onChange={(retenirRetards) => onElements({ ...elements, retenirRetards })}
        />
      )}
      <LignesMontants
        titre={traduire("Retenues du mois")}
        aide={traduire("Casse, manquant de caisse, remboursement…")}
        exemple={traduire("Ex. : Manquant de caisse")}
        valeur={elements.retenues}
        onChange={(retenues) => onElements({ ...elements, retenues })}
      />
    </SectionFormulaire>
  );
}
