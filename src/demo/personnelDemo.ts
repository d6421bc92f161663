import type { Absence, Employe, Planning, Pointage } from "@/core/data/documents/personnel";
import { heureMinutes } from "@/core/settings/dates";
import { decalerJour, lundiSemaine } from "@/core/settings/jours";
import type { Chronique } from "./chronique";
import { generateurAleatoire } from "./generateurAleatoire";
import { cleDe } from "./metier";
import { PREMIER_JOUR } from "./recit";

const UTC_PLUS_1 = 60;
const GRAINE_POINTAGES = 31;

/** The staff file, who came when, the leave under way and the weeks' planning. */
export function personnelDemo(chronique: Chronique): void {
  const { metier, equipe } = chronique.catalogue;
  const { gerant } = chronique;
  const [ouverture, fermeture] = metier.activite.horaires;
  const tirer = generateurAleatoire(GRAINE_POINTAGES);
  const embauche = chronique.instant(59, 600);
  const employes = metier.equipe.map(({ nom, role, fonction, salaire }, i) =>
    chronique.noter<Employe>("employe", `demo-${cleDe(nom)}`, embauche, {
      nom,
      poste: fonction ?? role,
      telephone: `23760000${String(3001 + i)}`,
      contrat: { type: i > 4 ? "cdd" : "cdi", debut: chronique.jour(400 + i * 97) },
      salaire: { montant: salaire, periode: "mois" },
      paiement: i % 2 ? { mode: "momo", numero: `23760000${String(3001 + i)}` } : { mode: "especes" },
      utilisateurId: equipe[i]?._id,
      parId: gerant,
    }),
  );
  // The owner comes and goes; the last one hired is on leave since yesterday.
  const presents = employes.filter(({ salaire }) => salaire.montant > 0);
  const absent = presents.at(-1);
  for (let jour = PREMIER_JOUR; jour >= 0; jour--)
    for (const [i, employe] of presents.entries()) {
      const repos = (jour + i) % 7 === 0 || (jour < 2 && employe === absent);
      if (repos) continue;
      const retard = Math.floor(tirer() * 14) - 9 + (jour === 6 && i === 2 ? 35 : 0);
      pointer(chronique, employe, "arrivee", chronique.instant(jour, ouverture - 10 + retard));
      pointer(chronique, employe, "depart", chronique.instant(jour, fermeture + 8 + (i % 3)));
    }
  if (absent)
    chronique.noter<Absence>("absence", chronique.cle(), chronique.instant(3, 610), {
      employeId: absent._id,
      nature: "conge",
      du: chronique.jour(1),
      au: chronique.jour(-3),
      jours: 5,
      payee: true,
      motif: "Congé annuel",
      parId: gerant,
    });
  const semaine = lundiSemaine(chronique.jour(0));
  for (const lundi of [decalerJour(semaine, -7), semaine])
    chronique.noter<Planning>("planning", `${lundi}:demo`, chronique.instant(13, 620), {
      semaine: lundi,
      creneaux: presents.flatMap(({ _id: employeId }, i) =>
        Array.from({ length: 7 }, (_, j) => j)
          .filter((j) => j !== i % 7)
          .map((j) => ({
            employeId,
            jour: decalerJour(lundi, j),
            debut: heureMinutes(ouverture + UTC_PLUS_1),
            fin: heureMinutes((fermeture + UTC_PLUS_1) % 1440),
          })),
      ),
      parId: gerant,
    });
}

function pointer(chronique: Chronique, { _id, utilisateurId }: Employe, sens: Pointage["sens"], le: string) {
  if (Date.parse(le) > chronique.maintenant) return;
  const parId = utilisateurId ?? chronique.gerant;
  chronique.noter<Pointage>("pointage", chronique.cle(), le, { employeId: _id, sens, parId, par: "code" });
}
