/*
 * Edits or removes the slot planned for one day. The quick choices and the two time fields feed
 * the same form, whose current values give the displayed duration and the highlighted quick
 * choice. Nothing is saved here: validating hands the slot to onChoisir, and removing hands it
 * undefined.
 */
import { CalendarClock } from "lucide-react";
import type { Creneau } from "@/core/data/documents/personnel";
import { traduire } from "@/core/i18n/traduire";
import { formatDuree, minutesHoraire } from "@/core/settings/fuseaux";
import { dureeCreneau } from "@/domain/staff/plannings";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { BoutonFormulaire, CadreFormulaire, ResumeRefus } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieHeure } from "@/ui/forms/SaisieMoment";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";

/**
 * Each pair lasts eight hours. An end earlier than the start falls on the next day, as in 18:00 to
 * 02:00.
 */
const TYPES = [
  ["08:00", "16:00"],
  ["10:00", "18:00"],
  ["16:00", "00:00"],
  ["18:00", "02:00"],
] as const;

/**
 * Just the part of a slot that this dialog edits; the caller supplies the rest.
 */
export type Horaire = Pick<Creneau, "debut" | "fin" | "poste">;

interface Proprietes {
  titre: string;
  /** What is planned for the day, if anything. */
  creneau: Creneau | undefined;
  /** Nothing takes the slot away. */
  onChoisir: (horaire: Horaire | undefined) => void;
  /**
   * Called for cancelling or closing. Nothing here calls it after onChoisir, so the caller closes
   * the dialog once a choice is made.
   */
  onFermer: () => void;
}

export function FenetreCreneau({ titre, creneau, onChoisir, onFermer }: Proprietes) {
  const formulaire = useFormulaire({
    bref: true,
    // For an empty day the defaults equal the first quick choice, which therefore starts
    // highlighted.
    depart: () => ({
      debut: creneau?.debut ?? "08:00",
      fin: creneau?.fin ?? "16:00",
      poste: creneau?.poste ?? "",
    }),
    // An end before the start is accepted, since it means passing midnight. Equal times are
    // refused, as they could be read as no time at all or as a full day.
    verifier: ({ debut, fin }) => ({
      debut: !debut && traduire("Indiquez le début."),
      fin: (!fin || fin === debut) && traduire("Indiquez une fin différente du début."),
    }),
    // A post made only of spaces is trimmed to nothing and passed on as undefined.
    enregistrer: ({ debut, fin, poste }) => onChoisir({ debut, fin, poste: poste.trim() || undefined }),
  });
  const { debut, fin } = useValeurs(formulaire, (valeurs) => valeurs);
  // Worked out on each change, when a time may still be incomplete: both must parse before
  // dureeCreneau is called, otherwise no duration is shown.
  const valide = minutesHoraire(debut) !== null && minutesHoraire(fin) !== null && debut !== fin;
  return (
    <Fenetre
      titre={titre}
      icone={CalendarClock}
      description={
        valide && traduire("Durée : {duree}", { duree: formatDuree(dureeCreneau({ debut, fin })) })
      }
      onFermer={onFermer}
      pied={
        <>
          <ResumeRefus de={formulaire} />
          {creneau && (
            <Bouton variante="fantome" onClick={() => onChoisir(undefined)}>
              {traduire("Retirer")}
            </Bouton>
          )}
          <Bouton variante="fantome" onClick={onFermer}>
            {traduire("Annuler")}
          </Bouton>
          <BoutonFormulaire de={formulaire}>{traduire("Valider")}</BoutonFormulaire>
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        <ChoixRapides
          options={TYPES.map((type) => ({ libelle: type.join("–"), valeur: type.join("–") }))}
          actif={`${debut}–${fin}`}
          onChoisir={(type) => {
            // The label doubles as the value, so the split must use the same en dash as the join
            // above. The empty defaults satisfy the type checker, which can't know that there are
            // two parts.
            const [de = "", a = ""] = type.split("–");
            // Sets both times together and doesn't touch the post already typed.
            formulaire.changer({ debut: de, fin: a });
          }}
        />
        <div className="grid grid-cols-2 gap-4">
          <ChampDe de={formulaire} nom="debut" libelle={traduire("Début")}>
            {(champ) => <SaisieHeure {...champ} />}
          </ChampDe>
          <ChampDe
            de={formulaire}
            nom="fin"
            libelle={traduire("Fin")}
            aide={traduire("Avant le début : le créneau passe minuit.")}
          >
            {(champ) => <SaisieHeure {...champ} />}
          </ChampDe>
        </div>
        <ChampDe de={formulaire} nom="poste" libelle={traduire("Poste (facultatif)")}>
          {(champ) => (
            <SaisieTexte {...champ} maxLength={40} placeholder={traduire("Ex. : Caisse, Réserve")} />
          )}
        </ChampDe>
      </CadreFormulaire>
    </Fenetre>
  );
}
