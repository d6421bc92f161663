import type { Fournisseur } from "@/core/data/documents/catalogue";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import { grouper, memoriser, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite, formaterNombre } from "@/core/settings/nombres";
import type { PropositionReappro } from "./analyseStock";

export const URGENCES_SUGGESTION = {
  rupture: { libelle: traduire("Rupture proche"), ton: "danger" },
  seuil: { libelle: traduire("Sous le seuil"), ton: "alerte" },
  prevision: { libelle: traduire("Prévision"), ton: "info" },
} as const;

export function texteJoursRestants(jours: number | null): string {
  if (jours === null) return "—";
  return jours < 1 ? traduire("< 1 j") : traduire("{n} j", { n: formaterNombre(Math.floor(jours)) });
}

/** One purchase order. */
export interface GroupeSuggestions {
  /** None for the articles that have no usual supplier. */
  fournisseur: Fournisseur | null;
  suggestions: readonly PropositionReappro[];
}

/** The supplier of the most urgent article first. */
export const grouperSuggestions = memoriser(
  (suggestions: readonly PropositionReappro[]): readonly GroupeSuggestions[] =>
    [...grouper(suggestions, ({ fournisseur }) => fournisseur?._id ?? "").values()].map((siennes) => ({
      fournisseur: siennes[0]?.fournisseur ?? null,
      suggestions: siennes,
    })),
);

/** What somebody makes of the suggestions, by article. */
export interface ChoixSuggestions {
  ecartes: ReadonlySet<string>;
  /** A quantity holds until more is on order: it was typed for what was missing then. Emptied, it is the suggested one. */
  quantites: ReadonlyMap<string, { quantite: number | undefined; enCommande: number }>;
}

const idArticle = ({ analyse }: PropositionReappro) => analyse.etat.article._id;

/** As its field shows it. */
export function quantiteSaisie(
  suggestion: PropositionReappro,
  { quantites }: Pick<ChoixSuggestions, "quantites">,
): number | undefined {
  const saisie = quantites.get(idArticle(suggestion));
  return saisie?.enCommande === suggestion.enCommande ? saisie.quantite : suggestion.quantite;
}

/** What the order of a group starts with, and what it costs at the last prices. */
export function commandeDuGroupe(
  suggestions: readonly PropositionReappro[],
  choix: ChoixSuggestions,
): { lignes: ConsommationArticle[]; valeur: number } {
  const retenues = suggestions.flatMap((suggestion) => {
    const quantite = arrondiQuantite(quantiteSaisie(suggestion, choix) ?? suggestion.quantite);
    const articleId = idArticle(suggestion);
    return quantite > 0 && !choix.ecartes.has(articleId)
      ? { articleId, quantite, cout: suggestion.analyse.etat.cout }
      : [];
  });
  return {
    lignes: retenues.map(({ articleId, quantite }) => ({ articleId, quantite })),
    valeur: sommeDe(retenues, ({ quantite, cout }) => Math.round(quantite * cout)),
  };
}
