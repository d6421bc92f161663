import type { Jour } from "@/core/data/documents/formes";
import { comparerFrancais } from "@/core/data/documents/ordres";
import type { Employe, FicheEmploye, ModifEmploye } from "@/core/data/documents/personnel";
import { indexer, indexerParId, memoriser, memoriserListes, trierParDate } from "@/core/data/listes";
import { jourDansFuseau } from "@/core/settings/fuseaux";

/** An employee's record as it stands, with every change applied. */
export interface EmployeCourant extends FicheEmploye {
  id: string;
  creeLe: string;
  modifieLe: string;
}

function champsFiche(document: Employe | ModifEmploye): FicheEmploye {
  const { _id, _rev, type, creeLe, appareil, parId, employeId, ...champs } = { employeId: "", ...document };
  return champs;
}

/** Every employee's current record, by id. */
export const fichesEmployes = memoriserListes(
  ({ employes, modifsEmployes }): ReadonlyMap<string, EmployeCourant> => {
    const fiches = new Map<string, EmployeCourant>();
    for (const employe of employes) {
      const { _id: id, creeLe } = employe;
      fiches.set(id, { ...champsFiche(employe), id, creeLe, modifieLe: creeLe });
    }
    // A change carries the whole record: a field that it lacks was emptied.
    for (const modif of trierParDate(modifsEmployes)) {
      const { id, creeLe } = fiches.get(modif.employeId) ?? {};
      if (id && creeLe) fiches.set(id, { ...champsFiche(modif), id, creeLe, modifieLe: modif.creeLe });
    }
    return fiches;
  },
);

const parNom = memoriser((fiches: ReadonlyMap<string, EmployeCourant>): readonly EmployeCourant[] =>
  [...fiches.values()].sort((a, b) => comparerFrancais(a.nom, b.nom)),
);

export const employesParNom = (donnees: Parameters<typeof fichesEmployes>[0]): readonly EmployeCourant[] =>
  parNom(fichesEmployes(donnees));

/** The day on which a person's salary last changed, when that was after a day. */
export function salaireModifieApres(
  { employes, modifsEmployes }: Parameters<typeof fichesEmployes>[0],
  employeId: string,
  jour: Jour,
  fuseau: string,
): Jour | undefined {
  const embauche = indexerParId(employes).get(employeId);
  let salaire = embauche?.salaire;
  let modifie: string | undefined;
  for (const modif of trierParDate(indexer(modifsEmployes, "employeId").get(employeId) ?? [])) {
    const { montant, periode } = modif.salaire;
    if (salaire && (montant !== salaire.montant || periode !== salaire.periode)) modifie = modif.creeLe;
    salaire = modif.salaire;
  }
  const le = modifie && jourDansFuseau(modifie, fuseau);
  return le && le > jour ? le : undefined;
}
