/*
 * Writes the staff's side of the history: files, one leave, a planning per week and the clockings
 * that follow from it. Documents are noted directly with their own times instead of being
 * foreseen, so this does not depend on the queue being played. The employees come first, because
 * the leave, the plannings and the clockings refer to their ids. Each week's slots are then walked
 * through to work out who arrived and left when.
 */
import type { Jour } from "@/core/data/documents/formes";
import type { Absence, Creneau, Employe, Planning, Pointage } from "@/core/data/documents/personnel";
import { decalageFuseau, heureLocaleVersIso, heureMinutes } from "@/core/settings/fuseaux";
import { decalerJour, joursOuvres, lundiSemaine } from "@/core/settings/jours";
import type { Chronique } from "./chronique";
import { generateurAleatoire, tirerEntier } from "./generateurAleatoire";
import { cleDe } from "./metier";
import { PREMIER_JOUR } from "./recit";

/**
 * A sequence of its own: changing the staff or the clockings does not disturb the draws of the
 * sales.
 */
const GRAINE_POINTAGES = 31;
const JOURNEE = 8 * 60;

/** The staff file, the weeks' plannings, who came when, and the leave under way. */
export function personnelDemo(chronique: Chronique): void {
  const { metier, equipe, parametres } = chronique.catalogue;
  const { gerant } = chronique;
  const fuseau = parametres.parametres?.fuseau ?? "Africa/Douala";
  const embauche = chronique.instant(59, 600);
  // Files and accounts are matched by position, so `equipe` has to keep the order of
  // `metier.equipe`. From the sixth member on the contract has an end: for i = 5, 40 days after
  // the installation. Even positions are paid in cash, odd ones by `momo`.
  const employes = metier.equipe.map(({ nom, role, fonction, salaire }, i) =>
    chronique.noter<Employe>("employe", `demo-${cleDe(nom)}`, embauche, {
      nom,
      poste: fonction ?? role,
      telephone: `23760000${String(3001 + i)}`,
      // The newest ones still have to bring their number.
      cnps: i < metier.equipe.length - 1 ? `31-${String(4_120_038 + i * 7_919)}` : undefined,
      contrat: {
        debut: chronique.jour(400 + i * 97),
        ...(i > 4 ? { type: "cdd", fin: chronique.jour(-20 * (i - 3)) } : { type: "cdi" }),
      },
      salaire: { montant: salaire, periode: "mois" },
      paiement: i % 2 ? { mode: "momo", numero: `23760000${String(3001 + i)}` } : { mode: "especes" },
      utilisateurId: equipe[i]?._id,
      parId: gerant,
    }),
  );
  // The owner comes and goes; the last one hired is on leave since yesterday.
  const presents = employes.filter(({ salaire }) => salaire.montant > 0);
  // Undefined when nobody draws a salary; then there is no leave, and the slots below stay empty.
  const absent = presents.at(-1);
  // From yesterday to three days ahead, five calendar days, asked for on day 3.
  const conge = { du: chronique.jour(1), au: chronique.jour(-3) };
  if (absent)
    chronique.noter<Absence>("absence", chronique.cle(), chronique.instant(3, 610), {
      employeId: absent._id,
      nature: "conge",
      ...conge,
      jours: joursOuvres(conge.du, conge.au),
      payee: true,
      motif: "Congé annuel",
      parId: gerant,
    });

  // Minutes to add to a UTC minute to get the local one. The offset of the installation day serves
  // for all the weeks.
  const decalage = decalageFuseau(fuseau, chronique.debutJour) / 60_000;
  const [ouverture, fermeture] = metier.activite.horaires;
  /** Half of the team opens and half closes, by turns; the cashier opens the till. */
  const semaineDe = (lundi: Jour, tour: number): Creneau[] =>
    presents.flatMap((employe, i) => {
      const role = equipe.find(({ _id }) => _id === employe.utilisateurId)?.role;
      const bureau = role === "comptable";
      // Parity of position and week: whoever opens one week closes the next.
      const ferme = role !== "caissier" && (i + tour) % 2 > 0;
      // The closing shift starts eight hours before the doors shut, but not before they open. With
      // hours 420 to 1200 and an offset of 60, it starts at 60 + 720 = 780, 13:00 local time; the
      // next line rounds to the half hour.
      const prevu = decalage + (ferme ? Math.max(ouverture, fermeture - JOURNEE) : ouverture);
      const debut = bureau ? 8 * 60 : Math.round(prevu / 30) * 30;
      // Day 0 is Monday. The first employee is off on Monday and Tuesday, the fourth on Sunday and
      // Monday, the accountant at the weekend.
      const repos = bureau ? [5, 6] : [(i * 2) % 7, (i * 2 + 1) % 7];
      // A shift that passes midnight keeps the day it starts on: from 1080, the end is 1560 % 1440
      // = 120, written as 02:00. The last filter takes the days of leave away from the absent
      // employee alone.
      return Array.from({ length: 7 }, (_, j) => j)
        .filter((j) => !repos.includes(j))
        .map((j) => ({
          employeId: employe._id,
          jour: decalerJour(lundi, j),
          debut: heureMinutes(debut % 1440),
          fin: heureMinutes((debut + JOURNEE) % 1440),
        }))
        .filter(({ jour }) => employe !== absent || jour < conge.du || jour > conge.au);
    });

  const tirer = generateurAleatoire(GRAINE_POINTAGES);
  const premier = chronique.jour(PREMIER_JOUR);
  const courante = lundiSemaine(chronique.jour(0));
  // Starts on the Monday of the week of the oldest day, which may lie before that day, and
  // includes the current week. Days compare as text because they are written year first.
  for (
    let lundi = lundiSemaine(premier), tour = 0;
    lundi <= courante;
    lundi = decalerJour(lundi, 7), tour++
  ) {
    const creneaux = semaineDe(lundi, tour);
    // The plannings are all dated the day before the history begins, one minute apart.
    chronique.noter<Planning>("planning", `${lundi}:demo`, chronique.instant(PREMIER_JOUR + 1, 620 + tour), {
      semaine: lundi,
      creneaux,
      parId: gerant,
    });
    for (const { employeId, jour, debut } of creneaux) {
      // The first planning covers its whole week, but nobody clocks in before the history starts.
      // Skipped slots use no draw.
      if (jour < premier) continue;
      const rang = presents.findIndex(({ _id }) => _id === employeId);
      const prevu = heureLocaleVersIso(jour, debut, fuseau);
      // Minutes after the planned start, negative when early. Six days before the installation,
      // employees 0, 3, 6 and so on add 35: a draw of 4 makes 39.
      const retard = tirerEntier(tirer, -2, 6) + (jour === chronique.jour(6) && rang % 3 === 0 ? 35 : 0);
      // The third one often stays on.
      const reste = rang === 2 ? tirerEntier(tirer, 50, 90) : tirerEntier(tirer, -4, 0);
      const employe = presents[rang] as Employe;
      pointer(chronique, employe, "arrivee", chronique.apres(prevu, retard * 60));
      // Counted from the planned start and not from the arrival: with `reste` at -3, 477 minutes
      // after it, however late the employee came.
      pointer(chronique, employe, "depart", chronique.apres(prevu, (JOURNEE + reste) * 60));
    }
  }
}

function pointer(chronique: Chronique, { _id, utilisateurId }: Employe, sens: Pointage["sens"], le: string) {
  // What lies ahead is not written, so a person now at work has an arrival and no departure. The
  // draws were made before this point, so the hour of installation does not change them.
  if (Date.parse(le) > chronique.maintenant) return;
  // An employee without an account is clocked in the manager's name.
  const parId = utilisateurId ?? chronique.gerant;
  chronique.noter<Pointage>("pointage", chronique.cle(), le, { employeId: _id, sens, parId, par: "code" });
}
