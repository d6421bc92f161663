import type { Jour } from "@/core/data/documents/formes";
import type { PlanComptable } from "@/core/settings/devises";
import type { CompteBalance } from "@/domain/accounting/balance";
import type { FenetreParmi, TableFenetres } from "@/ui/blocks/FenetreOuverte";
import type { Comptes } from "./comptes";

/** What each window of the screen is opened with. */
interface Ouvertures {
  /** `depuis`: the first day whose expenses follow what is chosen there. */
  comptesDepenses: { plan: PlanComptable; depuis: Jour };
  /** Everything on an account, or what one third party did there. */
  grandLivre: { comptes: Comptes; compte: CompteBalance; tiers?: string };
}

export type FenetreComptable = FenetreParmi<Ouvertures>;

export const FENETRES: TableFenetres<Ouvertures> = {
  comptesDepenses: () => import("./FenetreComptesDepenses").then((m) => m.FenetreComptesDepenses),
  grandLivre: () => import("./ledger/FenetreGrandLivre").then((m) => m.FenetreGrandLivre),
};
