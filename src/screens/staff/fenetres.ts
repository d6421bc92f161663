import type { Jour } from "@/core/data/documents/formes";
import type { Retard } from "@/core/data/documents/personnel";
import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";

/** What each window of the screen is opened with. */
interface Ouvertures {
  employe: { employeId: string };
  /** Without an employee: a new one. */
  ficheEmploye: { employeId?: string };
  depart: { employeId: string };
  absence: { employeId?: string; jour?: Jour };
  retard: { retard?: Partial<Pick<Retard, "employeId" | "jour" | "minutes" | "justifie" | "motif">> };
}

export type FenetrePersonnel = FenetreParmi<Ouvertures>;
export type SuiteFenetre = Suite<FenetrePersonnel>;

export const FICHES = ["employe"] as const;

export const FENETRES: TableFenetres<Ouvertures> = {
  employe: () => import("./employee/PanneauEmploye").then((m) => m.PanneauEmploye),
  ficheEmploye: () => import("./employee/FormulaireEmploye").then((m) => m.FormulaireEmploye),
  depart: () => import("./employee/DepartEmploye").then((m) => m.DepartEmploye),
  absence: () => import("./attendance/FenetreAbsence").then((m) => m.FenetreAbsence),
  retard: () => import("./attendance/FenetreRetard").then((m) => m.FenetreRetard),
};
