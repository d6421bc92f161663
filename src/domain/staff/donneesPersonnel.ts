import type { Jour, Mois } from "@/core/data/documents/formes";
import { comparerFrancais } from "@/core/data/documents/ordres";
import type { Employe, FicheEmploye, LibelleMontant, ModifEmploye } from "@/core/data/documents/personnel";
import { identiques } from "@/core/data/identiques";
import { indexer, indexerParId, memoriser, memoriserListes, trierChangements } from "@/core/data/listes";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { decalerJour, moisDe } from "@/core/settings/jours";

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

/** Days between two contracts of somebody who never left. */
const ENTRE_CONTRATS = 3;

/**
 * Who has another contract after theirs, or one of another kind in its place, was hired when the first one began: it keeps
 * their pay and leave until then.
 */
function contratSuivi(avant: FicheEmploye["contrat"], contrat: FicheEmploye["contrat"]) {
  if (!avant || contrat.debut <= avant.debut) return contrat;
  const { type, debut, fin } = avant;
  const autre = contrat.type !== type || (fin && contrat.debut >= fin);
  const sansArret = !fin || contrat.debut <= decalerJour(fin, ENTRE_CONTRATS);
  return autre && sansArret ? { ...contrat, debut } : contrat;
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
      const avant = fiches.get(modif.employeId);
      if (!avant) continue;
      const { id, creeLe } = avant;
      const contrat = contratSuivi(avant.contrat, modif.contrat);
      fiches.set(id, { ...champsFiche(modif), contrat, id, creeLe, modifieLe: modif.creeLe });
    }
    return fiches;
  },
);

const parNom = memoriser((fiches: ReadonlyMap<string, EmployeCourant>): readonly EmployeCourant[] =>
  [...fiches.values()].sort((a, b) => comparerFrancais(a.nom, b.nom)),
);

export const employesParNom = (donnees: Parameters<typeof fichesEmployes>[0]): readonly EmployeCourant[] =>
  parNom(fichesEmployes(donnees));

/** A person's record as it was written each time. */
function fichesSuccessives(
  { employes, modifsEmployes }: Parameters<typeof fichesEmployes>[0],
  employeId: string,
): readonly (Employe | ModifEmploye)[] {
  const embauche = indexerParId(employes).get(employeId);
  return embauche
    ? [embauche, ...trierChangements(indexer(modifsEmployes, "employeId").get(employeId) ?? [])]
    : [];
}

/** What a person earns from a day on. */
export type SalaireDepuis = Required<FicheEmploye["salaire"]>;

const DE_TOUT_TEMPS: Jour = "0000-01-01";

/** Every salary of a person, oldest first. A new one stands for all days from its own on, whatever was said of them before. */
export function salairesEmploye(
  donnees: Parameters<typeof fichesEmployes>[0],
  employeId: string,
): readonly SalaireDepuis[] {
  let salaires: readonly SalaireDepuis[] = [];
  for (const { salaire } of fichesSuccessives(donnees, employeId)) {
    const { depuis = DE_TOUT_TEMPS } = salaire;
    salaires = [...salaires.filter((avant) => avant.depuis < depuis), { ...salaire, depuis }];
  }
  return salaires;
}

/** The one that pays a day. */
export const salaireDuJour = (salaires: readonly SalaireDepuis[], jour: Jour): SalaireDepuis =>
  salaires.findLast(({ depuis }) => depuis <= jour) ?? { montant: 0, periode: "mois", depuis: jour };

/**
 * What is taken from a person's pay of a month, besides what is typed for it. Others than before are taken from the month in
 * which they were written on, unless the record tells it.
 */
export function retenuesDuMois(
  donnees: Parameters<typeof fichesEmployes>[0],
  employeId: string,
  mois: Mois,
  fuseau: string,
): LibelleMontant[] {
  let derniere: FicheEmploye | undefined;
  let valables: LibelleMontant[] = [];
  for (const fiche of fichesSuccessives(donnees, employeId)) {
    const { creeLe, retenues = [], retenuesDepuis } = fiche;
    const changees =
      !derniere ||
      retenuesDepuis !== derniere.retenuesDepuis ||
      !identiques(retenues, derniere.retenues ?? []);
    if (changees && (retenuesDepuis ?? (derniere ? moisDe(jourDansFuseau(creeLe, fuseau)) : "")) <= mois)
      valables = retenues;
    derniere = fiche;
  }
  return valables;
}
