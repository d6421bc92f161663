/*
 * Edits a stock quantity that the parent holds as one number of units. Without a pack of more than
 * one unit it is a single field; otherwise there are two, packs and loose units, and their sum
 * goes to `onChange`. The split as it was typed stays in local state and is shown only while its
 * sum equals `valeur`, so the parent's number wins as soon as the two differ.
 */
import { type ComponentProps, useState } from "react";
import type { Article } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";
import { decomposerQuantite, uniteAccordee } from "@/domain/stock/unites";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { classes } from "@/ui/theme/classes";

interface Proprietes extends Omit<ComponentProps<typeof SaisieDecimale>, "decimales" | "max" | "suffixe"> {
  article: Pick<Article, "unite" | "conditionnement"> | undefined;
  /** Of the units; that of the packs names them too. */
  "aria-label": string;
  /** Under one another on a phone. */
  colonne?: boolean;
}

/** A quantity in stock, in units: what is bought by the pack is counted as "3 casiers + 9". */
export function SaisieQuantiteStock({ article, valeur, onChange, colonne, ...champ }: Proprietes) {
  const taille = article?.conditionnement?.quantite ?? 0;
  const [tapee, setTapee] = useState(() => decomposerQuantite(valeur, taille));
  // Two empty fields give undefined, which is no quantity rather than 0; a single empty field
  // counts as 0. With packs of 12, 3 and 9 give 3 × 12 + 9 = 45.
  const sommer = ({ lots, unites }: typeof tapee) =>
    lots === undefined && unites === undefined
      ? undefined
      : arrondiQuantite((lots ?? 0) * taille + (unites ?? 0));
  // 15 typed beside 3 crates of 12 stays 15, until somebody else changes the quantity.
  const montree = sommer(tapee) === valeur ? tapee : decomposerQuantite(valeur, taille);
  const unite = article && uniteAccordee(article.unite, 2);
  if (!article?.conditionnement || taille <= 1)
    return <SaisieDecimale {...champ} valeur={valeur} onChange={onChange} suffixe={unite} />;
  // Starts from the split on screen, not from the one last typed: after a change from outside, the
  // field that isn't touched must keep what it shows now.
  const changer = (changement: Partial<typeof tapee>) => {
    const suivante = { ...montree, ...changement };
    setTapee(suivante);
    onChange(sommer(suivante));
  };
  const lots = uniteAccordee(article.conditionnement.nom, 2);
  const { "aria-label": libelle } = champ;
  return (
    <span className={classes("flex min-w-0 gap-1.5 *:min-w-0 *:flex-1", colonne && "max-sm:flex-col")}>
      <SaisieDecimale
        {...champ}
        aria-label={traduire("{libelle}, en {lots}", { libelle, lots })}
        decimales={0}
        valeur={montree.lots}
        onChange={(nombre) => changer({ lots: nombre })}
        suffixe={lots}
      />
      <SaisieDecimale
        {...champ}
        autoFocus={false}
        valeur={montree.unites}
        onChange={(nombre) => changer({ unites: nombre })}
        suffixe={unite}
      />
    </span>
  );
}
