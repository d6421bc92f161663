import type { Jour } from "@/core/data/documents/formes";
import { comparerFrancais } from "@/core/data/documents/ordres";
import type { Employe, FicheEmploye, ModifEmploye } from "@/core/data/documents/personnel";
import { indexer, indexerParId, memoriser, memoriserListes, trierChangements } from "@/core/data/listes";

/** An employee's record as it stands, with every change applied. */
export interface EmployeCourant extends FicheEmploye {
  id: string;
  creeLe: string;
  modifieLe: string;
}

function champsFiche(document: Employe | ModifEmploye): FicheEmploye {
  const { _id, _rev, type, creeLe, appareil, parId, employeId, remplace, ...champs } = {
    employeId: "",
    remplace: "",
    ...document,
  };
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
    for (const modif of trierChangements(modifsEmployes)) {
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

/** What a person earns from a day on. */
export type SalaireDepuis = Required<FicheEmploye["salaire"]>;

const DE_TOUT_TEMPS: Jour = "0000-01-01";

/** Every salary of a person, oldest first. A new one stands for all days from its own on, whatever was said of them before. */
export function salairesEmploye(
  { employes, modifsEmployes }: Parameters<typeof fichesEmployes>[0],
  employeId: string,
): readonly SalaireDepuis[] {
  const embauche = indexerParId(employes).get(employeId);
  const modifs = trierChangements(indexer(modifsEmployes, "employeId").get(employeId) ?? []);
  let salaires: readonly SalaireDepuis[] = [];
  for (const { salaire } of embauche ? [embauche, ...modifs] : []) {
    const { depuis = DE_TOUT_TEMPS } = salaire;
    salaires = [...salaires.filter((avant) => avant.depuis < depuis), { ...salaire, depuis }];
  }
  return salaires;
}

/** The one that pays a day. */
export const salaireDuJour = (salaires: readonly SalaireDepuis[], jour: Jour): SalaireDepuis =>
  salaires.findLast(({ depuis }) => depuis <= jour) ?? { montant: 0, periode: "mois", depuis: jour };
