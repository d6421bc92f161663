import type { Jour } from "@/core/data/documents/formes";
import type { Retard } from "@/core/data/documents/personnel";
import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";

/** What is known of a lateness that somebody notes, justifies or corrects. */
export type RetardPropose = Partial<Pick<Retard, "employeId" | "jour" | "minutes" | "justifie" | "motif">>;

/** What each window of the screen is opened with. */
interface Ouvertures {
  employe: { employeId: string };
  /** Without an employee: a new one. */
  ficheEmploye: { employeId?: string };
  depart: { employeId: string };
  absence: { employeId?: string; jour?: Jour };
  retard: { retard?: RetardPropose };
}

export type FenetrePersonnel = FenetreParmi<Ouvertures>;
export type SuiteFenetre = Suite<FenetrePersonnel>;

export const FICHES = ["employe"] as const;

export const FENETRES: TableFenetres<Ouvertures> = {
  employe: () => import("./employee/FenetreEmploye").then((m) => m.FenetreEmploye),
  ficheEmploye: () => import("./employee/FenetreSaisieEmploye").then((m) => m.FenetreSaisieEmploye),
  depart: () => import("./employee/FenetreDepartEmploye").then((m) => m.FenetreDepartEmploye),
  absence: () => import("./attendance/FenetreAbsence").then((m) => m.FenetreAbsence),
  retard: () => import("./attendance/FenetreRetard").then((m) => m.FenetreRetard),
};
