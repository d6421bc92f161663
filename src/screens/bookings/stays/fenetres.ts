import type { Jour } from "@/core/data/documents/formes";
import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";
import type { Versement } from "../FenetreVersement";

interface Ouvertures {
  sejour: { sejourId: string };
  /** Without a stay: a new one. `immediat`: the guest stands there. */
  saisie: { sejourId?: string; chambreId?: string; jour?: Jour; immediat?: boolean };
  versement: Versement;
  /** What is left to pay of a guest who leaves. */
  depart: { sejourId: string };
  /** Given up before the arrival. */
  annulation: { sejourId: string; etape: "absent" | "annule" };
}

export type FenetreSejours = FenetreParmi<Ouvertures>;
export type SuiteSejours = Suite<FenetreSejours>;

export const FICHES = ["sejour"] as const;

export const FENETRES: TableFenetres<Ouvertures> = {
  sejour: () => import("./FenetreSejour").then((m) => m.FenetreSejour),
  saisie: () => import("./FenetreSaisieSejour").then((m) => m.FenetreSaisieSejour),
  versement: () => import("../FenetreVersement").then((m) => m.FenetreVersement),
  depart: () => import("./FenetreDepart").then((m) => m.FenetreDepart),
  annulation: () => import("./FenetreAnnulerSejour").then((m) => m.FenetreAnnulerSejour),
};
