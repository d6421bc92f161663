import type { Collections } from "@/core/data/documents/collections";
import type { Employe, FicheEmploye, ModifEmploye } from "@/core/data/documents/personnel";
import { memoriser, trierParDate } from "@/core/data/listes";

/** An employee's record as it stands, with every change applied. */
export interface EmployeCourant extends FicheEmploye {
  id: string;
  creeLe: string;
  modifieLe: string;
}

function champsFiche(document: Employe | ModifEmploye): FicheEmploye {
  const { _id, _rev, type, creeLe, appareil, parId, employeId, ...champs } = document;
  return champs;
}

const plierFiches = memoriser((employes: readonly Employe[], modifs: readonly ModifEmploye[]) => {
  const fiches = new Map<string, EmployeCourant>();
  for (const employe of employes) {
    const { _id: id, creeLe } = employe;
    fiches.set(id, { ...champsFiche(employe), id, creeLe, modifieLe: creeLe });
  }
  // A change carries the whole record: a field that it lacks was emptied.
  for (const modif of trierParDate(modifs)) {
    const { id, creeLe } = fiches.get(modif.employeId) ?? {};
    if (id && creeLe) fiches.set(id, { ...champsFiche(modif), id, creeLe, modifieLe: modif.creeLe });
  }
  return fiches as ReadonlyMap<string, EmployeCourant>;
});

/** Every employee's current record, by id. */
export const fichesEmployes = ({
  employes,
  modifsEmployes,
}: Pick<Collections, "employes" | "modifsEmployes">): ReadonlyMap<string, EmployeCourant> =>
  plierFiches(employes, modifsEmployes);
