/*
 * Builds the landing view of the staff section from one call to usePersonnel. With no active
 * employee it stops at an invitation to create the first file. Otherwise it works out each
 * person's situation for today once, and both the figures at the top and the list below read that
 * same array. A second list shows the points to watch, turned into words by texteAlerte. Rows in
 * both lists lead to the employee's file through ouvrir, and aller moves to the attendance tab.
 */
import { CalendarOff, Clock, Coins, UserPlus, UsersRound } from "lucide-react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { pointsASurveiller } from "@/domain/staff/alertesEmploye";
import { masseSalariale } from "@/domain/staff/cotisations";
import { NATURES_ABSENCE } from "@/domain/staff/libellesPersonnel";
import { type SituationEmploye, situationDuJour } from "@/domain/staff/situations";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide, TexteVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { usePersonnel } from "../usePersonnel";
import { LigneEmploye } from "./LigneEmploye";
import { posteEtHoraire } from "./posteEtHoraire";
import { texteAlerte } from "./texteAlerte";

/** Who is there today, what the team costs, and what to see to. */
export function OngletSynthese({ ouvrir, aller }: ProprietesOnglet) {
  const personnel = usePersonnel();
  // The whole personnel object is kept as well, because situationDuJour and pointsASurveiller take
  // it as their context.
  const { donnees, actifs, aujourdhui, reglages, libelles } = personnel;
  // An empty team would give a row of zeros and two empty cards, so the screen ends here. The
  // return comes after the only hook of the component; a hook added below it would break React's
  // rule of a constant hook order.
  if (!actifs.length)
    return (
      <CadreCarte>
        <EtatVide
          icone={UsersRound}
          titre={traduire("Ajoutez votre équipe")}
          description={traduire(
            "Une fiche par employé, avec ou sans compte de caisse : contrat, salaire, présences, congés et paie au même endroit.",
          )}
          action={
            <Bouton variante="principal" icone={UserPlus} onClick={() => ouvrir({ genre: "ficheEmploye" })}>
              {traduire("Nouvel employé")}
            </Bouton>
          }
        />
      </CadreCarte>
    );

  // One entry per active employee, in the same order, whatever the person's state. The number of
  // rows in the list of today therefore equals the headcount.
  const situations = actifs.map((employe) => situationDuJour(donnees, employe, aujourdhui, personnel));
  // present holds the arrival time while the person is there, as Etat shows by formatting it. It
  // is tested here as a yes or no: with 5 active employees and 3 arrival times, the figure reads
  // "3 / 5".
  const presents = situations.filter(({ present }) => present).length;
  // Looks at the minutes alone and not at present, so somebody who came late and has since left is
  // still counted. The badge in the list shows the delay only while the person is present, so this
  // figure can be higher than the number of such badges.
  const enRetard = situations.filter(({ retard }) => retard.minutes > 0).length;
  // Gives two sums from the same employees: salaires is the main figure, and cout goes in the line
  // below it as the employer's cost.
  const masse = masseSalariale(actifs, reglages);
  // The day is added as jour on top of the shared context, after the spread, so it wins over a
  // property of the same name.
  const aSurveiller = pointsASurveiller(donnees, actifs, { ...personnel, jour: aujourdhui });
  // Shared by both lists, so a click on a person opens the same panel wherever it is made.
  const fiche = (employeId: string) => ouvrir({ genre: "employe", employeId });
  return (
    <>
      <BandeauChiffres libelle={traduire("Chiffres du personnel")}>
        <Indicateur
          accent
          icone={UsersRound}
          libelle={traduire("Effectif")}
          valeur={actifs.length}
          detail={traduire("{n} en CDI", {
            n: actifs.filter(({ contrat }) => contrat.type === "cdi").length,
          })}
        />
        <Indicateur
          icone={Clock}
          libelle={traduire("Présents en ce moment")}
          valeur={`${presents} / ${actifs.length}`}
          detail={
            enRetard
              ? traduirePluriel(enRetard, "{n} arrivé en retard", "{n} arrivés en retard")
              : traduire("Aucun retard aujourd’hui")
          }
        />
        <Indicateur
          icone={CalendarOff}
          libelle={traduire("Absents ou en congé")}
          valeur={situations.filter(({ absence }) => absence).length}
          detail={traduire("Aujourd’hui")}
        />
        <Indicateur
          icone={Coins}
          libelle={traduire("Masse salariale")}
          valeur={formaterMontant(masse.salaires)}
          detail={traduire("Par mois · coût employeur {montant}", { montant: formaterMontant(masse.cout) })}
          className="plie:grow-2"
        />
      </BandeauChiffres>
      <div className="grid items-start gap-4 lg:grid-cols-[3fr_2fr]">
        <CadreCarte>
          <EnteteCarte
            titre={traduire("Aujourd’hui")}
            sousTitre={traduire("Pointages, planning et absences")}
            actions={
              <Bouton taille="sm" variante="fantome" onClick={() => aller("presences")}>
                {traduire("Présences")}
              </Bouton>
            }
          />
          <ul className="divide-y divide-trait">
            {situations.map((situation) => (
              <LigneEmploye
                key={situation.employe.id}
                employeId={situation.employe.id}
                nom={situation.employe.nom}
                detail={posteEtHoraire(situation)}
                onOuvrir={() => fiche(situation.employe.id)}
              >
                <Etat {...situation} />
              </LigneEmploye>
            ))}
          </ul>
        </CadreCarte>
        <CadreCarte>
          <EnteteCarte
            titre={traduire("À surveiller")}
            sousTitre={traduire("Contrats, papiers, pointages, anniversaires")}
          />
          {aSurveiller.length ? (
            <ul className="divide-y divide-trait">
              {aSurveiller.map(({ employe, alerte }) => {
                // The alert itself carries only its nature and numbers; words, icon and colour are
                // chosen in texteAlerte. The name of the social fund comes from libelles, since it
                // is a setting of the labels and not fixed text.
                const { texte, icone, ton } = texteAlerte(alerte, libelles.caisse);
                // One person can have several alerts, so the id alone would repeat as a key.
                // Adding the nature makes it unique as long as an employee has at most one alert
                // of each nature.
                return (
                  <li key={`${employe.id} ${alerte.nature}`}>
                    <button
                      type="button"
                      onClick={() => fiche(employe.id)}
                      className="flex min-h-11 w-full items-center gap-3 px-4 py-1.5 text-left hover:bg-surface-2"
                    >
                      <TuileIcone icone={icone} ton={ton} className="size-8" />
                      <span className="min-w-0">
                        <span className="block text-sm font-medium">{employe.nom}</span>
                        <span className="block text-xs text-encre-3">{texte}</span>
                      </span>
                    </button>
                  </li>
                );
              })}
            </ul>
          ) : (
            <TexteVide>{traduire("Rien à signaler.")}</TexteVide>
          )}
        </CadreCarte>
      </div>
    </>
  );
}

/**
 * Picks one state to show, and the order of the tests is the rule: absence, then presence, then
 * departure, then nothing clocked. Moving a test changes what is shown for somebody who meets two
 * of them.
 */
function Etat({ absence, present, depart, prevu, retard }: SituationEmploye) {
  // Comes first, so a person on leave who clocked in all the same is shown as on leave.
  if (absence) {
    const { libelle, ton } = NATURES_ABSENCE[absence.nature];
    // Only the danger tone of a nature passes through; the others all become info, so that an
    // ordinary leave does not stand out in the list of the day.
    return <Pastille ton={ton === "danger" ? ton : "info"}>{libelle}</Pastille>;
  }
  // An arrival with 12 minutes of delay gives the alert badge with the hour and "12 min"; with 0
  // minutes the badge is green and gives the hour alone.
  if (present) {
    const heure = formaterHeure(present);
    return retard.minutes > 0 ? (
      <Pastille point ton="alerte">
        {traduire("Arrivé à {heure} · {n} min de retard", { heure, n: retard.minutes })}
      </Pastille>
    ) : (
      <Pastille point ton="succes">
        {traduire("Présent depuis {heure}", { heure })}
      </Pastille>
    );
  }
  // Reached only when present is empty, so a person who left and came back is shown as present if
  // the situation holds both times.
  if (depart) return <Pastille>{traduire("Parti à {heure}", { heure: formaterHeure(depart) })}</Pastille>;
  // Nobody clocked in. With a planned shift the person is still expected; without one the text
  // just says that there is no clocking.
  return (
    <span className="text-petit text-encre-3">
      {prevu ? traduire("Pas encore arrivé") : traduire("Pas de pointage")}
    </span>
  );
}
