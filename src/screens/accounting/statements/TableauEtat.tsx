/*
 * Turns the rows of a financial statement into a table: an optional reference, the heading, a
 * column of amounts for each period and an optional last column. The columns are built once and
 * kept until the reference, the names of the periods or `suite` change. Totals are set in bold,
 * ordinary rows are indented.
 */
import { type ReactNode, useMemo } from "react";
import { traduire } from "@/core/i18n/traduire";
import type { RubriqueChiffree } from "@/domain/accounting/statements/etat";
import type { Colonne } from "@/ui/table/colonnes";
import { type Rangee, TableauLignes } from "@/ui/table/TableauLignes";
import { classes } from "@/ui/theme/classes";
import { montantEtat } from "../montants";

type RangeeEtat = Rangee<RubriqueChiffree>;

interface Proprietes {
  titre: string;
  /** Heading of the references, where the chart has some. */
  reference?: string;
  rubriques: readonly RubriqueChiffree[];
  /** One for each amount. */
  periodes: readonly string[];
  /** What stands after the amounts. */
  suite?: Colonne<RangeeEtat>;
}

/**
 * Shared by the columns built here, so that a total is bold across them.
 */
const texte = ({ total }: RubriqueChiffree, contenu: ReactNode, className?: string | false) => (
  <span className={classes(total ? "font-semibold" : "font-normal", className)}>{contenu}</span>
);

/** The rows of a statement; totals stand out, and a loss too. */
export function TableauEtat({ titre, reference, rubriques, periodes, suite }: Proprietes) {
  // A caller may pass a new array at each render; joined into text, equal names compare as equal
  // and the columns are kept. The text is split again below, so a name must not contain "|".
  const noms = periodes.join("|");
  const colonnes = useMemo(
    (): readonly Colonne<RangeeEtat>[] => [
      ...(reference
        ? [
            {
              cle: "ref",
              titre: reference,
              largeur: 4,
              cellule: ({ ligne }: RangeeEtat) => texte(ligne, ligne.ref),
              carte: "sousTitre" as const,
            },
          ]
        : []),
      {
        cle: "rubrique",
        titre: traduire("Rubrique"),
        carte: "titre",
        cellule: ({ ligne }) => texte(ligne, ligne.libelle, !ligne.total && "sm:pl-3"),
      },
      ...noms.split("|").map(
        (nom, rang): Colonne<RangeeEtat> => ({
          cle: `montant${rang}`,
          titre: nom,
          droite: true,
          largeur: 12,
          carte: rang ? "detail" : "valeur",
          // `rang` ties the column to its amount, and a missing amount counts as zero. Zero leaves
          // an ordinary row blank but is written on a total. A total of −300 turns red, while a
          // charge of −300 keeps its colour, being negative by convention.
          cellule: ({ ligne }) => {
            const montant = ligne.montants[rang] ?? 0;
            return montant || ligne.total
              ? texte(ligne, montantEtat(montant), !!ligne.total && montant < 0 && "text-danger")
              : null;
          },
        }),
      ),
      ...(suite ? [suite] : []),
    ],
    [reference, noms, suite],
  );
  return <TableauLignes libelle={titre} lignes={rubriques} colonnes={colonnes} />;
}
