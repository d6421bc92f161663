/*
 * Lists the salary advances deducted from one month's pay, and lets people add or cancel one while
 * that pay has no `retenue`. The list is derived from the local data at each render, not kept in
 * state, so a cancellation shows up once that data has been read again. Adding happens in a window
 * of its own, opened by a local flag.
 */
import { Plus, X } from "lucide-react";
import { useState } from "react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { moisDe } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import { type AvanceRetenue, avancesARetenir } from "@/domain/staff/avances";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useEcriture } from "@/ui/forms/useEcriture";
import { annulerAvanceSalaire } from "@/writers/staff/paies";
import { usePersonnel } from "../usePersonnel";
import { FenetreAvance } from "./FenetreAvance";
import type { PaieAffichee } from "./paiesAffichees";

/** What the month's pay takes back of the money that was given before it. */
export function AvancesDuMois({ paie: { employe, ligne, retenue } }: { paie: PaieAffichee }) {
  // `aujourdhui` limits new advances to the current month: for an earlier payslip the list is
  // still shown, but the button to add one is not.
  const { donnees, fuseau, aujourdhui } = usePersonnel();
  const [nouvelle, setNouvelle] = useState(false);
  // Cancelling goes through `ecrire`, and `occupe` disables the cancel buttons of all the rows,
  // not just the one pressed.
  const { occupe, ecrire } = useEcriture();
  // Uses the payslip's month, not today's. An entry holds both the amount given and `retenu`, the
  // part this pay takes back, and the two can differ. The cancel button requires them to be equal,
  // along with `horsCaisse`: an advance of 50,000 of which 30,000 is taken back here can't be
  // cancelled from this list.
  const avances = avancesARetenir(donnees, employe.id, ligne.mois, fuseau);
  const annuler = async ({ id, montant }: AvanceRetenue) => {
    // The order matters: a write that fails throws here, so neither the confirmation nor the new
    // reading of the data takes place.
    await annulerAvanceSalaire({ _id: id, montant }, employe, auteurCourant());
    notifier(traduire("Avance annulée"));
    await relireDonnees();
  };
  return (
    <SectionFormulaire
      titre={traduire("Avances sur salaire")}
      actions={
        !retenue &&
        ligne.mois === moisDe(aujourdhui) && (
          <Bouton taille="sm" icone={Plus} onClick={() => setNouvelle(true)}>
            {traduire("Nouvelle avance")}
          </Bouton>
        )
      }
    >
      {avances.length ? (
        <ul className="divide-y divide-trait">
          {avances.map((avance) => (
            <li key={avance.id} className="flex min-h-11 items-center gap-3 py-1.5">
              <span className="min-w-0 flex-1 text-petit wrap-anywhere">
                {avance.motif}
                <span className="block text-xs text-encre-3">
                  {joindre(
                    formaterDate(avance.creeLe, {
                      day: "numeric",
                      month: "long",
                      hour: "2-digit",
                      minute: "2-digit",
                    }),
                    avance.source,
                  )}
                </span>
              </span>
              <Montant valeur={avance.retenu} className="text-petit font-medium" />
              {!retenue && avance.horsCaisse && avance.retenu === avance.montant && (
                <BoutonIcone
                  icone={X}
                  libelle={traduire("Annuler cette avance")}
                  disabled={occupe}
                  onClick={() => void ecrire(() => annuler(avance))}
                />
              )}
            </li>
          ))}
        </ul>
      ) : (
        <p className="text-petit text-encre-3">
          {traduire(
            "Aucune avance ce mois-ci. Une avance versée (caisse, Mobile Money, virement) est déduite d’elle-même de la paie du mois.",
          )}
        </p>
      )}
      {nouvelle && <FenetreAvance employe={employe} onFermer={() => setNouvelle(false)} />}
    </SectionFormulaire>
  );
}
