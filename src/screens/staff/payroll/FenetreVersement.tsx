/*
 * Pays the net salary of one payslip, in cash or by another mode. Cash passes through the till
 * helpers, which can refuse it and then wrap the payroll write, while the other modes call that
 * write directly with the typed reference. After a successful write the user is notified, local
 * data is reread and the dialog closes, in that order. The mode watched from the form decides
 * which notice and which field appear.
 */
import { HandCoins } from "lucide-react";
import { demandeAccord } from "@/core/access/droits";
import type { Paie, ReglementPaie } from "@/core/data/documents/personnel";
import { relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { AvisCaisse, useCaisse } from "@/dialogs/till/AvecCaisse";
import { bougerEspeces, type Especes, refusEspeces } from "@/dialogs/till/especes";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { MODES_PAIEMENT_SALAIRE } from "@/domain/staff/libellesPersonnel";
import { Encart } from "@/ui/blocks/Encart";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { ICONES_MODES } from "@/ui/theme/icones";
import { verserSalaire } from "@/writers/staff/paies";
import { numeroVersement } from "../employee/numeroVersement";

type Mode = ReglementPaie["mode"];

/**
 * Object.entries gives its keys as plain strings, hence the casts back to Mode. The choices keep
 * the key order of MODES_PAIEMENT_SALAIRE.
 */
const MODES = Object.entries(MODES_PAIEMENT_SALAIRE).map(([id, libelle]) => ({
  id: id as Mode,
  libelle,
  icone: ICONES_MODES[id as Mode],
}));

interface Proprietes {
  employe: EmployeCourant;
  paie: Paie;
  onFermer: () => void;
}

export function FenetreVersement({ employe, paie, onFermer }: Proprietes) {
  const { nom, paiement } = employe;
  const numero = numeroVersement(employe);
  // The form has no amount field: a payment is for the whole net of the payslip.
  const { net } = paie.ligne;
  const caisse = useCaisse();
  // The movement id derives from the payslip's id, so a second try for the same payslip names the
  // same till movement instead of a new one.
  const especes: Especes = {
    montant: net,
    id: `mouvement_caisse:${paie._id}`,
    // A text returned here is a refusal, and undefined lets the cash go.
    verifier: () =>
      demandeAccord(utilisateurCourant().role, "caisse.sortie")
        ? traduire("Une sortie d’espèces demande un gérant : demandez-lui de verser le salaire.")
        : undefined,
  };
  const formulaire = useFormulaire<{ mode: Mode; reference: string }>({
    bref: true,
    // Starts on the employee's own payment mode, or on cash when none is recorded.
    depart: () => ({ mode: paiement?.mode ?? "especes", reference: "" }),
    // The till is consulted for cash alone; for another mode the comparison yields false, which
    // stands for no error.
    verifier: ({ mode }) => ({ mode: mode === "especes" && refusEspeces(especes) }),
    enregistrer: async ({ mode, reference }) => {
      // Read once, so that the till movement and the salary payment carry the same author.
      const parId = auteurCourant();
      // For cash, the drawer comes from bougerEspeces through its callback, and the reference is
      // left out: text typed before switching back to cash isn't recorded.
      await (mode === "especes"
        ? bougerEspeces(especes, parId, (tiroir) => verserSalaire(paie, nom, { mode, caisse: tiroir }, parId))
        : verserSalaire(paie, nom, { mode, reference }, parId));
      notifier(traduire("Salaire versé"), { detail: joindre(nom, formaterMontant(net)) });
      // Awaited before closing, so the dialog stays until the reread is over. If the write throws,
      // neither the notification, the reread nor the closing happens.
      await relireDonnees();
      onFermer();
    },
  });
  const mode = useValeurs(formulaire, (valeurs) => valeurs.mode);
  return (
    <FenetreFormulaire
      de={formulaire}
      icone={HandCoins}
      titre={traduire("Verser {montant} à {nom}", { montant: formaterMontant(net), nom })}
      onFermer={onFermer}
      action={traduire("Confirmer le versement")}
    >
      <ChampDe groupe de={formulaire} nom="mode" libelle={traduire("Moyen")}>
        {({ valeur, onChange }) => (
          <GroupeChoix
            libelle={traduire("Moyen")}
            options={MODES}
            valeur={valeur}
            onChoisir={onChange}
            className="sm:grid-cols-3"
          />
        )}
      </ChampDe>
      {mode === "especes" && !caisse && (
        <AvisCaisse>{traduire("Ouvrez votre caisse pour verser un salaire en espèces.")}</AvisCaisse>
      )}
      {mode === "especes" && caisse && (
        <Encart ton="info">
          {traduire(
            "Le salaire sort de votre caisse ouverte : une dépense « Salaires », inscrite au journal.",
          )}
        </Encart>
      )}
      {mode !== "especes" && (
        <Encart ton="info">
          {traduire(
            "Le solde de ce compte ne bouge pas de lui-même : notez aussi la dépense dans Comptabilité, rubrique « Entrées et dépenses ».",
          )}
        </Encart>
      )}
      {mode !== "especes" && (
        <ChampDe
          de={formulaire}
          nom="reference"
          libelle={traduire("Référence de la transaction")}
          aide={numero && traduire("Numéro de l’employé : {numero}", { numero })}
        >
          {(champ) => <SaisieTexte {...champ} maxLength={40} />}
        </ChampDe>
      )}
    </FenetreFormulaire>
  );
}
