/*
 * Form that notes the lateness of one person on one day, in minutes, with or without a
 * justification. `FenetreRetard` starts it from a proposal, which may be empty, and looks up the
 * clocked arrival whenever the person or the day changes. `Minutes` turns an arrival time into
 * minutes when a slot is planned; otherwise they are typed. The arrival only helps to fill the
 * form in: it is dropped at saving, and the minutes are what the writer receives.
 */
import { AlarmClock } from "lucide-react";
import type { Jour } from "@/core/data/documents/formes";
import type { Retard } from "@/core/data/documents/personnel";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { dateCourte, minutesHoraire } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { creneauDuJour, minutesDeRetard } from "@/domain/staff/plannings";
import { situationDuJour } from "@/domain/staff/situations";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieHeure, SaisieJour } from "@/ui/forms/SaisieMoment";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerRetard } from "@/writers/staff/personnel";
import type { RetardPropose, SuiteFenetre } from "../fenetres";
import { type Personnel, usePersonnel } from "../usePersonnel";
import { ChoixEmploye } from "./ChoixEmploye";

/**
 * Upper limit of the minutes field: 720 minutes, or 12 hours.
 */
const MINUTES_MAX = 720;

interface SaisieRetard extends Pick<Retard, "employeId" | "jour" | "justifie"> {
  /** Time of arrival; only the minutes are kept. */
  arrivee: string;
  /**
   * Undefined is a field left empty, which is refused; 0 is an answer, somebody who came on time.
   */
  minutes?: number;
  motif: string;
}

/** When the person first came on that day. */
function heureArrivee(personnel: Personnel, employeId: string, jour: Jour): string {
  // Empty when the employee is unknown, the day is missing or nobody clocked in, which leaves the
  // time field blank.
  const employe = fichesEmployes(personnel.donnees).get(employeId);
  const arrivee = employe && jour && situationDuJour(personnel.donnees, employe, jour, personnel).arrivee;
  return arrivee ? formaterHeure(arrivee) : "";
}

interface Proprietes extends SuiteFenetre {
  retard?: RetardPropose;
}

/** Notes, justifies or corrects somebody's lateness of a day. */
export function FenetreRetard({ retard = {}, onFermer }: Proprietes) {
  const personnel = usePersonnel();
  const { actifs, aujourdhui, donnees } = personnel;
  // Undefined when no employee is proposed. `includes` below compares objects and not ids, so it
  // relies on this record being the very one that `actifs` holds; a copy would put the person in
  // the list twice.
  const concerne = fichesEmployes(donnees).get(retard.employeId ?? "");
  // Somebody who left since can still be justified.
  const employes = concerne && !actifs.includes(concerne) ? [concerne, ...actifs] : actifs;
  const formulaire = useFormulaire<SaisieRetard>({
    // The minutes come from the proposal alone. Opened with an empty one, the form may show the
    // clocked arrival while the minutes are still to be given.
    depart: () => {
      const employeId = concerne?.id ?? actifs[0]?.id ?? "";
      const jour = retard.jour ?? aujourdhui;
      return {
        employeId,
        jour,
        arrivee: heureArrivee(personnel, employeId, jour),
        minutes: retard.minutes,
        justifie: retard.justifie ?? false,
        motif: retard.motif ?? "",
      };
    },
    // Tests for undefined and not for a falsy value, since 0 minutes must pass.
    verifier: ({ employeId, jour, minutes }) => ({
      employeId: !employeId && traduire("Choisissez l’employé."),
      jour: !jour && traduire("Choisissez le jour."),
      minutes: minutes === undefined && traduire("Indiquez les minutes, 0 pour une arrivée à l’heure."),
    }),
    // `arrivee` is taken out here so that it doesn't reach the writer. The default of 0 doesn't
    // stand for an empty field, which `verifier` refuses; it gives the writer a number in place of
    // an optional one.
    enregistrer: async ({ employeId, arrivee: _, minutes = 0, ...saisie }, cle) => {
      // Looked up again in the store at saving; without a record nothing is written and the window
      // stays open.
      const employe = fichesEmployes(donneesLocales.getState()).get(employeId);
      if (!employe) return;
      await enregistrerRetard({ ...saisie, minutes }, employe, auteurCourant(), `retard:${cle}`);
      notifier(saisie.justifie ? traduire("Retard justifié") : traduire("Retard noté"), {
        detail: joindre(employe.nom, dateCourte(saisie.jour), traduire("{n} min", { n: minutes })),
      });
      onFermer();
    },
  });
  // The title follows the proposal the window was opened with, not the switch: it doesn't change
  // while the form is being filled in. The message after saving does follow the switch.
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      icone={AlarmClock}
      titre={retard.justifie ? traduire("Justifier un retard") : traduire("Noter un retard")}
      onFermer={onFermer}
    >
      <ChampDe de={formulaire} nom="employeId" libelle={traduire("Employé")}>
        {({ valeur }) => (
          <ChoixEmploye
            employes={employes}
            valeur={valeur}
            onChange={(employeId) => {
              // The arrival depends on both person and day, but this field only knows its own
              // value, so the day is read from the state of the form at that moment. Both go in
              // one change, so the new name is never shown with the arrival of the former.
              const { jour } = formulaire.etat.getState().valeurs;
              formulaire.changer({ employeId, arrivee: heureArrivee(personnel, employeId, jour) });
            }}
          />
        )}
      </ChampDe>
      <ChampDe de={formulaire} nom="jour" libelle={traduire("Jour")}>
        {({ valeur }) => (
          <SaisieJour
            max={aujourdhui}
            valeur={valeur}
            onChange={(jour) => {
              // Clearing the date is ignored: the last day chosen stays, and with it the arrival
              // that was found.
              if (!jour) return;
              const { employeId } = formulaire.etat.getState().valeurs;
              formulaire.changer({ jour, arrivee: heureArrivee(personnel, employeId, jour) });
            }}
          />
        )}
      </ChampDe>
      <Minutes de={formulaire} />
      <ChampDe groupe de={formulaire} nom="justifie" libelle="">
        {({ valeur, onChange }) => (
          <InterrupteurAide
            titre={traduire("Retard justifié")}
            aide={traduire("Compté dans les présences, jamais retenu sur le salaire.")}
            actif={valeur}
            onChange={onChange}
          />
        )}
      </ChampDe>
      <Motif de={formulaire} />
      <p className="text-xs text-encre-3">
        {traduire("Pour ce jour, le retard noté remplace celui calculé sur le pointage.")}
      </p>
    </FenetreFormulaire>
  );
}

type De = { de: Formulaire<SaisieRetard> };

/** The time of arrival gives the minutes, where the planning says when the person was expected. */
function Minutes({ de }: De) {
  // Follows the values of the form by itself, as the slot must be looked up again when the
  // employee or the day changes.
  const { donnees } = usePersonnel();
  const { employeId, jour } = useValeurs(de, (valeurs) => valeurs);
  // Without a slot there is no hour to compare with: the time is disabled and the minutes are
  // typed by hand.
  const prevu = jour ? creneauDuJour(donnees.plannings, employeId, jour) : undefined;
  return (
    <div className="grid grid-cols-2 gap-4">
      <ChampDe
        de={de}
        nom="arrivee"
        libelle={traduire("Arrivée à")}
        aide={
          prevu
            ? traduire("Prévu à {heure} au planning", { heure: prevu.debut })
            : traduire("Pas de créneau au planning")
        }
      >
        {({ valeur }) => (
          <SaisieHeure
            valeur={valeur}
            disabled={!prevu}
            onChange={(arrivee) => {
              // Null when the text is not a full time. Then only the text is kept and the minutes
              // stay as they were; otherwise those worked out from the slot replace them,
              // including any typed before. The minutes can still be corrected afterwards, which
              // doesn't touch the time.
              const heure = minutesHoraire(arrivee);
              de.changer({
                arrivee,
                ...(heure !== null && prevu && { minutes: minutesDeRetard(prevu, heure) }),
              });
            }}
          />
        )}
      </ChampDe>
      <ChampDe
        de={de}
        nom="minutes"
        libelle={traduire("Minutes de retard")}
        aide={traduire("0 : arrivé à l’heure, le retard du pointage est effacé pour ce jour.")}
      >
        {(champ) => <SaisieDecimale {...champ} decimales={0} max={MINUTES_MAX} suffixe="min" />}
      </ChampDe>
    </div>
  );
}

/**
 * Follows only `justifie`, to change the label. The words stay optional in both cases: `verifier`
 * doesn't ask for them.
 */
function Motif({ de }: De) {
  const justifie = useValeurs(de, (valeurs) => valeurs.justifie);
  return (
    <ChampDe
      de={de}
      nom="motif"
      libelle={justifie ? traduire("Justification") : traduire("Motif (facultatif)")}
    >
      {(champ) => (
        <SaisieTexte
          {...champ}
          maxLength={120}
          placeholder={traduire("Ex. : rendez-vous médical, panne de transport")}
        />
      )}
    </ChampDe>
  );
}
