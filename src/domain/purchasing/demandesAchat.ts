import { parCreation } from "@/core/data/listes";

/** Something that the staff asks to buy; without article when it isn't followed in stock. */
export interface LigneDemande {
  articleId?: string;
  nom: string;
  quantite: number;
}

/** Group of the lines that name no stock article. */
export const GROUPE_LIBRES = "~libres";

/** Purchase order that a line goes to: its usual supplier, or the empty text for an article without one. */
export const groupeLigneDemande = (
  { articleId }: Pick<LigneDemande, "articleId">,
  fournisseurs: ReadonlyMap<string, string>,
): string => fournisseurs.get(articleId ?? "") ?? GROUPE_LIBRES;

export const memesLignesDemande = (
  a: readonly LigneDemande[] = [],
  b: readonly LigneDemande[] = [],
): boolean =>
  a.length === b.length &&
  a.every(
    ({ articleId, nom, quantite }, i) =>
      articleId === b[i]?.articleId && nom === b[i]?.nom && quantite === b[i]?.quantite,
  );

/** Expenses that the manager approved and that no till has paid yet, oldest first. */
export const depensesValideesAPayer = <
  E extends { demande: { nature: string; creeLe: string }; statut: string },
>(
  etats: readonly E[],
): E[] =>
  etats
    .filter(({ demande, statut }) => demande.nature === "depense" && statut === "validee")
    .sort((a, b) => parCreation(a.demande, b.demande));
