/*
 * Turns the option ids picked for an article into what a sale line needs. The ids are first
 * matched against the product's groups, which restores menu order and drops ids that no longer
 * exist; both the check and the result start from that same match. Building the result doesn't
 * check the limits, so the check has to come first. The last helpers write choices as text and
 * scale a composition.
 */
import type { ChoixOption, Produit } from "@/core/data/documents/catalogue";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import type { OptionChoisie } from "@/core/data/documents/ventes";
import { sommeChamp } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";

/** Ids of the choices made, by id of the option group. */
export type ChoixFaits = Readonly<Record<string, readonly string[]>>;

/** In the order of the menu, not of the taps. */
const choixParGroupe = ({ options = [] }: Pick<Produit, "options">, choix: ChoixFaits) =>
  options.map((groupe) => ({
    groupe,
    faits: groupe.choix.filter(({ id }) => choix[groupe.id]?.includes(id)),
  }));

/** What keeps the choices from being complete; nothing when the article can be added. */
export function verifierOptions(produit: Pick<Produit, "options">, choix: ChoixFaits): string | undefined {
  // Stops at the first group at fault, so the user is asked for one thing at a time.
  for (const { groupe, faits } of choixParGroupe(produit, choix)) {
    const { nom, min, max } = groupe;
    // Counts the choices that still exist, not the ids received. With `min` 0 an untouched group
    // passes.
    if (faits.length < min)
      return min === 1
        ? traduire("Choisissez : {groupe}.", { groupe: nom.toLowerCase() })
        : traduire("Choisissez au moins {n} options pour « {groupe} ».", { n: min, groupe: nom });
    if (faits.length > max) return traduire("{n} choix au plus pour « {groupe} ».", { n: max, groupe: nom });
  }
  return undefined;
}

/**
 * Limits are not looked at here: too few or too many choices give a result all the same.
 */
export function optionsChoisies(
  produit: Pick<Produit, "options">,
  choix: ChoixFaits,
): { options: OptionChoisie[]; supplement: number; servis: ChoixOption[] } {
  // Flattening loses the groups, so each choice carries the name of its own.
  const faits = choixParGroupe(produit, choix).flatMap(({ groupe, faits }) =>
    faits.map((choisi) => ({ groupe: groupe.nom, choisi })),
  );
  // Names and supplements are copied instead of ids, so the text of a line can be written without
  // the menu.
  const options = faits.map(({ groupe, choisi }) => ({
    groupe,
    choix: choisi.nom,
    supplement: choisi.supplement,
  }));
  // `servis` keeps the full choices, as `options` has lost the `produitId` that tells which
  // product to serve.
  return {
    options,
    supplement: sommeChamp(options, "supplement"),
    servis: faits.map(({ choisi }) => choisi).filter(({ produitId }) => produitId),
  };
}

/**
 * A line without options gives an empty text.
 */
export const texteOptions = (options: readonly Pick<OptionChoisie, "choix">[] = []): string =>
  options.map(({ choix }) => choix).join(", ");

/**
 * An absent or empty composition gives `undefined`, not an empty list. Products are rounded
 * because binary decimals drift: 0.1 × 3 is 0.30000000000000004.
 */
export const compositionMultipliee = (
  composition: readonly ConsommationArticle[] | undefined,
  facteur: number,
): ConsommationArticle[] | undefined =>
  composition?.length
    ? composition.map(({ articleId, quantite }) => ({
        articleId,
        quantite: arrondiQuantite(quantite * facteur),
      }))
    : undefined;
