/*
 * Defines the columns of the staff table together with the short texts and badges that fill their
 * cells. The cell functions close over the data, date and labels of the `Personnel` object they
 * are built from, so the list has to be built again when that object changes. Each cell receives
 * one employee and derives what it shows, such as access, leave balance or alerts, at that moment.
 */
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { dateCourteAnnee } from "@/core/settings/fuseaux";
import { moisEcoules } from "@/core/settings/jours";
import { type AlerteEmploye, alertesEmploye } from "@/domain/staff/alertesEmploye";
import { soldeConges } from "@/domain/staff/conges";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { dureeAnciennete, PERIODES_SALAIRE, TYPES_CONTRAT } from "@/domain/staff/libellesPersonnel";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { IdentiteLigne } from "@/ui/table/IdentiteLigne";
import type { Personnel } from "../usePersonnel";
import { accesEmploye } from "./acces";
import { PhotoEmploye } from "./PhotoEmploye";

export const Identite = ({ id, nom, poste }: Pick<EmployeCourant, "id" | "nom" | "poste">) => (
  <IdentiteLigne image={<PhotoEmploye employeId={id} nom={nom} taille="sm" />} nom={nom} detail={poste} />
);

/**
 * A departure takes precedence over the contract's end, which takes precedence over its start.
 * Somebody whose contract runs to 30 June but who left on 12 April is shown as having left on 12
 * April.
 */
function texteContrat({ contrat, sortie }: EmployeCourant): string {
  if (sortie) return traduire("parti le {date}", { date: dateCourteAnnee(sortie.date) });
  if (contrat.fin) return traduire("jusqu’au {date}", { date: dateCourteAnnee(contrat.fin) });
  return traduire("depuis le {date}", { date: dateCourteAnnee(contrat.debut) });
}

/**
 * The start is checked first, so that a future hire gets an arrival date instead of a count of
 * months. When a departure is recorded, the count stops at its date and no longer grows with
 * today's.
 */
export const texteAnciennete = ({ contrat, sortie }: EmployeCourant, aujourdhui: Jour): string =>
  contrat.debut > aujourdhui
    ? traduire("Arrive le {date}", { date: dateCourteAnnee(contrat.debut) })
    : dureeAnciennete(moisEcoules(contrat.debut, sortie?.date ?? aujourdhui));

function AlerteBreve({ alerte, caisse }: { alerte: AlerteEmploye; caisse: string }) {
  if (alerte.nature === "cnps") return <Pastille ton="info">{caisse}</Pastille>;
  if (alerte.nature === "essai") return <Pastille ton="alerte">{traduire("Fin d’essai")}</Pastille>;
  // Other kinds of alert draw nothing. For `cdd`, the sign of `jours` chooses the badge: -1 gives
  // the expired one, while 0 or 12 gives the one for an approaching end.
  if (alerte.nature !== "cdd") return null;
  return alerte.jours < 0 ? (
    <Pastille ton="danger">{traduire("CDD échu")}</Pastille>
  ) : (
    <Pastille ton="alerte">{traduire("Fin de CDD")}</Pastille>
  );
}

export function colonnesEffectif(personnel: Personnel): readonly Colonne<EmployeCourant>[] {
  const { donnees, aujourdhui, libelles } = personnel;
  return [
    {
      cle: "employe",
      titre: traduire("Employé"),
      cellule: (employe) => <Identite {...employe} />,
      tri: ({ nom }) => nom,
    },
    {
      cle: "contrat",
      titre: traduire("Contrat"),
      cellule: (employe) => (
        <span className="block py-1">
          {TYPES_CONTRAT[employe.contrat.type]}
          <span className="block text-xs text-encre-3">{texteContrat(employe)}</span>
        </span>
      ),
      largeur: 11,
    },
    {
      cle: "anciennete",
      titre: traduire("Ancienneté¦emploi"),
      cellule: (employe) => texteAnciennete(employe, aujourdhui),
      // Sorts on the number of months, because the displayed text would be ordered as words and
      // not by length of service.
      tri: ({ contrat, sortie }) => moisEcoules(contrat.debut, sortie?.date ?? aujourdhui),
      largeur: 11,
      carte: "absente",
    },
    {
      cle: "salaire",
      titre: traduire("Salaire"),
      cellule: ({ salaire }) => (
        <span className="chiffres block py-1 whitespace-nowrap">
          {formaterMontant(salaire.montant)}
          <span className="block text-xs text-encre-3">{PERIODES_SALAIRE[salaire.periode]}</span>
        </span>
      ),
      droite: true,
      largeur: 8,
      carte: "valeur",
    },
    {
      cle: "acces",
      titre: traduire("Accès au système"),
      cellule: (employe) => {
        const { libelle, ton } = accesEmploye(donnees.utilisateurs, employe);
        return <Pastille ton={ton}>{libelle}</Pastille>;
      },
      largeur: 11,
    },
    {
      cle: "conges",
      titre: traduire("Congés"),
      // Receives the whole `personnel` object, as in the employee's record, so that the balance is
      // worked out from the same inputs in both places.
      cellule: (employe) =>
        traduire("{n} j", {
          n: soldeConges(donnees, employe, personnel).solde,
        }),
      droite: true,
      largeur: 6,
    },
    {
      cle: "surveiller",
      titre: traduire("À surveiller"),
      cellule: (employe) => {
        // Birthdays are removed before the length is tested, so an employee with no other alert
        // gets an empty cell. The nature is also the React key below, which requires it to be
        // unique among one employee's alerts.
        const alertes = alertesEmploye(employe, aujourdhui).filter(({ nature }) => nature !== "anniversaire");
        return (
          alertes.length > 0 && (
            <span className="flex flex-wrap gap-1 py-1">
              {alertes.map((alerte) => (
                <AlerteBreve key={alerte.nature} alerte={alerte} caisse={libelles.caisse} />
              ))}
            </span>
          )
        );
      },
      largeur: 9,
    },
  ];
}
