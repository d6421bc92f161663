/*
 * Shows the income statement of the period next to the preceding one. `compteResultat` works out
 * the rows with an amount for each of the two periods, and `TableauEtat` lays them out. When the
 * books are `comparable`, a last column tells how far each row has moved, coloured by whether the
 * change is favourable.
 */
import { TrendingUp } from "lucide-react";
import { useMemo } from "react";
import { traduire } from "@/core/i18n/traduire";
import { nomDevise } from "@/core/settings/formats";
import type { RubriqueChiffree } from "@/domain/accounting/statements/etat";
import { compteResultat } from "@/domain/accounting/statements/etats";
import { MODELES_ETATS } from "@/domain/accounting/statements/modeles";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import type { Colonne } from "@/ui/table/colonnes";
import type { Rangee } from "@/ui/table/TableauLignes";
import { libellePeriode } from "../libellePeriode";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { TableauEtat } from "./TableauEtat";

/** In whole percent of the earlier amount; a charge that grows has grown, though it is written as a negative amount. */
function variation({ montants: [montant = 0, avant = 0], charge }: RubriqueChiffree): number | undefined {
  // Zero on either side gives no percentage: there is nothing to divide by, or the row has no
  // amount left to compare.
  if (!montant || !avant) return undefined;
  // Charges are negative, so the subtraction is turned round: from −200 to −250 the gap is 50,
  // which reads as +25 %.
  const ecart = charge ? avant - montant : montant - avant;
  // Dividing by the absolute value keeps the direction when the earlier amount was a loss: from
  // −100 to 50 gives +150, not −150.
  return Math.round((ecart / Math.abs(avant)) * 100);
}

/**
 * Kept outside the component so that it stays the same object, as `TableauEtat` rebuilds its
 * columns when `suite` changes.
 */
const VARIATION: Colonne<Rangee<RubriqueChiffree>> = {
  cle: "variation",
  titre: traduire("Variation"),
  droite: true,
  largeur: 6,
  cellule: ({ ligne }) => {
    const n = variation(ligne);
    if (n === undefined) return null;
    // The sign tells the direction, the colour whether it is welcome: a charge up by 25 % shows
    // "+" in red, a sale up by 25 % "+" in green. No change counts as favourable.
    const favorable = ligne.charge ? n <= 0 : n >= 0;
    return (
      <span className={favorable ? "text-succes" : "text-danger"}>
        {n > 0 ? "+" : n < 0 ? "−" : ""}
        {traduire("{n} %", { n: Math.abs(n) })}
      </span>
    );
  },
};

/** What the period earned, beside the one before. */
export function OngletResultat({ comptes, periode, precedente }: ProprietesOnglet) {
  const { ecritures, plan, comparable } = comptes;
  // The amounts follow the order of the two periods given here, and the headings below have to
  // keep that order.
  const rubriques = useMemo(
    () => compteResultat(plan, ecritures, periode, precedente),
    [plan, ecritures, periode, precedente],
  );
  const { reference, resultat } = MODELES_ETATS[plan];
  // If only total rows are left, no heading has an amount behind it, and the empty state takes the
  // place of the table. An empty list has the same effect, since `every` holds for it.
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={TrendingUp}
        titre={resultat.titre}
        repete
        sousTitre={traduire("Produits et charges de la période, en {devise} ; charges en négatif", {
          devise: nomDevise(),
        })}
      />
      {rubriques.every(({ total }) => total) ? (
        <EtatVide icone={TrendingUp} titre={traduire("Aucune vente ni dépense sur la période.")} />
      ) : (
        <TableauEtat
          titre={resultat.titre}
          reference={reference}
          rubriques={rubriques}
          periodes={[libellePeriode(periode), libellePeriode(precedente)]}
          suite={comparable ? VARIATION : undefined}
        />
      )}
    </CadreCarte>
  );
}
