/*
 * Form that records an absence or a leave over a range of days. The values live in the form
 * object: `FenetreAbsence` sets their start, their checks and their saving, while `Jours` follows
 * them to show the number of days and the leave that would remain. `joursDe` gives that number to
 * the check, the display and the write, so what is shown is what is saved. The window closes only
 * once the write has succeeded.
 */
import { CalendarOff } from "lucide-react";
import type { Jour } from "@/core/data/documents/formes";
import type { Absence } from "@/core/data/documents/personnel";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joursOuvres } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import { soldeConges } from "@/domain/staff/conges";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { NATURES_ABSENCE } from "@/domain/staff/libellesPersonnel";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerAbsence } from "@/writers/staff/personnel";
import type { SuiteFenetre } from "../fenetres";
import { usePersonnel } from "../usePersonnel";
import { ChoixEmploye } from "./ChoixEmploye";

/**
 * The number of days is not a field: it is worked out from `du` and `au`, so the two can't
 * disagree.
 */
interface SaisieAbsence extends Pick<Absence, "employeId" | "nature" | "du" | "au" | "payee"> {
  motif: string;
}

/**
 * `Object.entries` types its keys as plain strings, hence the cast back to the natures.
 */
const NATURES = Object.entries(NATURES_ABSENCE).map(([id, { libelle }]) => ({
  id: id as Absence["nature"],
  libelle,
}));

/**
 * Gives 0 while a date is missing, so an unfinished range is refused by the same test as one
 * without a working day, such as a single Sunday.
 */
const joursDe = ({ du, au }: SaisieAbsence) => (du && au ? joursOuvres(du, au) : 0);

interface Proprietes extends SuiteFenetre {
  employeId?: string;
  /** A day on which somebody didn't come. */
  jour?: Jour;
}

export function FenetreAbsence({ employeId, jour, onFermer }: Proprietes) {
  const { actifs, aujourdhui } = usePersonnel();
  const formulaire = useFormulaire<SaisieAbsence>({
    // Coming from a given day, somebody didn't show up: the nature starts as "absence" on that
    // day. Otherwise it starts as a leave from today. Both begin as a range of one day, with the
    // pay that goes with the nature.
    depart: () => {
      const nature = jour ? "absence" : "conge";
      const debut = jour ?? aujourdhui;
      return {
        employeId: employeId ?? actifs[0]?.id ?? "",
        nature,
        du: debut,
        au: debut,
        motif: "",
        payee: NATURES_ABSENCE[nature].payee,
      };
    },
    // A false value means no error. The message about the days is attached to `au`, the end of the
    // range.
    verifier: (saisie) => ({
      employeId: !saisie.employeId && traduire("Choisissez l’employé."),
      au: !joursDe(saisie) && traduire("Choisissez au moins un jour ouvrable."),
    }),
    enregistrer: async (saisie, cle) => {
      // Read from the store at the moment of saving and not from the last render. If the record is
      // gone, nothing is written and the window stays open.
      const employe = fichesEmployes(donneesLocales.getState()).get(saisie.employeId);
      if (!employe) return;
      // The employee goes to the writer as a record of its own, so the id is taken out of the
      // rest.
      const { employeId: _, ...absence } = saisie;
      const jours = joursDe(saisie);
      await enregistrerAbsence({ ...absence, jours }, employe, auteurCourant(), `absence:${cle}`);
      notifier(traduire("Absence enregistrée"), {
        detail: joindre(employe.nom, traduirePluriel(jours, "{n} jour", "{n} jours")),
      });
      onFermer();
    },
  });
  // Choosing a nature also sets `payee` to the default of that nature, in a single change. A
  // choice made by hand on the switch is therefore replaced if the nature is changed afterwards,
  // but can be set again.
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      icone={CalendarOff}
      titre={traduire("Nouvelle absence ou congé")}
      onFermer={onFermer}
    >
      <ChampDe de={formulaire} nom="employeId" libelle={traduire("Employé")}>
        {(champ) => <ChoixEmploye {...champ} employes={actifs} />}
      </ChampDe>
      <ChampDe groupe de={formulaire} nom="nature" libelle={traduire("Nature")}>
        {({ valeur }) => (
          <GroupeChoix
            libelle={traduire("Nature")}
            options={NATURES}
            valeur={valeur}
            onChoisir={(nature) => formulaire.changer({ nature, payee: NATURES_ABSENCE[nature].payee })}
          />
        )}
      </ChampDe>
      <Jours de={formulaire} />
      <ChampDe groupe de={formulaire} nom="payee" libelle="">
        {({ valeur, onChange }) => (
          <InterrupteurAide
            titre={traduire("Absence payée")}
            aide={traduire("Non payée : retenue sur la paie du mois.")}
            actif={valeur}
            onChange={onChange}
          />
        )}
      </ChampDe>
      <ChampDe de={formulaire} nom="motif" libelle={traduire("Motif (facultatif)")}>
        {(champ) => <SaisieTexte {...champ} maxLength={120} />}
      </ChampDe>
    </FenetreFormulaire>
  );
}

/** From and to, with what they cost of the leave that is left. */
function Jours({ de }: { de: Formulaire<SaisieAbsence> }) {
  const personnel = usePersonnel();
  // Follows all the values, so the days and the balance are worked out again at each change of the
  // form.
  const saisie = useValeurs(de, (valeurs) => valeurs);
  const { employeId, nature, du, au } = saisie;
  const jours = joursDe(saisie);
  // False for any nature but a leave, as only leave is taken from the balance, and undefined when
  // the employee has no record.
  const employe = nature === "conge" && fichesEmployes(personnel.donnees).get(employeId);
  // Inherits that false or undefined, which is why the display tests for both instead of for a
  // truthy value: a balance of exactly 0 must be shown. With 10 days left and 12 asked for, it
  // reads -2 in the colour of an alert; this warns but doesn't prevent saving.
  const solde = employe && soldeConges(personnel.donnees, employe, personnel).solde - jours;
  // A start moved beyond the end takes the end with it: from the 5th to the 8th, a start set to
  // the 10th gives the 10th to the 10th. An emptied start is ignored and the former one stays. The
  // end can't be chosen before the start, thanks to `min`.
  return (
    <div>
      <div className="grid grid-cols-2 gap-4">
        <ChampDe de={de} nom="du" libelle={traduire("Du")}>
          {({ valeur }) => (
            <SaisieJour
              valeur={valeur}
              onChange={(jour) => jour && de.changer({ du: jour, ...(jour > au && { au: jour }) })}
            />
          )}
        </ChampDe>
        <ChampDe de={de} nom="au" libelle={traduire("Au (inclus)")}>
          {(champ) => <SaisieJour {...champ} min={du} />}
        </ChampDe>
      </div>
      <p className="mt-2 text-petit text-encre-2">
        {traduirePluriel(jours, "{n} jour ouvrable (dimanche exclu)", "{n} jours ouvrables (dimanche exclu)")}
        {solde !== false && solde !== undefined && (
          <span className={solde < 0 ? "font-medium text-alerte" : undefined}>
            {" · "}
            {traduire("solde après : {n} j", { n: solde })}
          </span>
        )}
      </p>
    </div>
  );
}
