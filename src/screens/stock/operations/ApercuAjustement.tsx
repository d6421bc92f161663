/*
 * Shows live what an adjustment being typed does to the level of its article. It subscribes to the
 * form's values, takes the signed change from variation, and derives from it the level afterwards
 * and the amount of money moved. It writes nothing, so it can be drawn again at each keystroke. A
 * result below zero colours the figure and adds a warning, but does not itself block the form.
 */
import { traduire } from "@/core/i18n/traduire";
import { montantSigne } from "@/core/settings/formats";
import { arrondiQuantite } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { coutUnitaire, type EtatStockArticle } from "@/domain/stock/niveaux";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { Encart } from "@/ui/blocks/Encart";
import type { Formulaire } from "@/ui/forms/formulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { type Ajustement, variation } from "./ajustement";

interface Proprietes {
  de: Formulaire<Ajustement>;
  etat: EtatStockArticle;
  /**
   * Whether the money amount may appear beside the change; the quantities are shown either way.
   */
  couts: boolean;
}

/** The level now, and once this is recorded. */
export function ApercuAjustement({ de, etat, couts }: Proprietes) {
  // The selector returns the whole set of values, because variation needs the complete entry and
  // not one field.
  const saisie = useValeurs(de, (valeurs) => valeurs);
  const { unite } = etat.article;
  const ecart = variation(saisie);
  // An empty quantity stays undefined and shows a dash, so that it is not mistaken for a typed 0.
  // The sum is rounded because adding decimals leaves residues, as 0.1 + 0.2 does.
  const apres = saisie.quantite === undefined ? undefined : arrondiQuantite(etat.quantite + ecart);
  // A price typed for an entry wins. An empty price or 0 falls through to the unit cost of the
  // current state, as do the other kinds.
  const valeur = (saisie.genre === "entree" && saisie.cout) || coutUnitaire(etat);
  // Rounds the magnitude and then puts the sign back, since Math.round takes halves upwards: a
  // change of -0.5 at 5 gives -3, where rounding -2.5 directly would give -2. Entries and exits of
  // the same size thus show the same amount.
  const montant = Math.round(Math.abs(ecart) * valeur) * Math.sign(ecart);
  return (
    <div aria-live="polite" className="flex flex-col gap-3">
      <div className="rounded-xl bg-surface-2 px-4 py-3">
        <dl className="grid grid-cols-2 gap-3">
          <Niveau libelle={traduire("Stock actuel")}>{quantiteAvecUnite(etat.quantite, unite)}</Niveau>
          <Niveau libelle={traduire("Après l’ajustement")} negatif={(apres ?? 0) < 0}>
            {apres === undefined ? "—" : quantiteAvecUnite(apres, unite)}
          </Niveau>
        </dl>
        {ecart !== 0 && (
          <p className="chiffres mt-2 text-petit text-encre-2">
            {joindre(
              (ecart > 0 ? "+" : "−") + quantiteAvecUnite(Math.abs(ecart), unite),
              couts && montant !== 0 && montantSigne(montant),
            )}
          </p>
        )}
      </div>
      {(apres ?? 0) < 0 && (
        <Encart ton="alerte">
          {traduire("Le stock deviendrait négatif : vérifiez la quantité ou faites un comptage.")}
        </Encart>
      )}
    </div>
  );
}

interface ProprietesNiveau {
  libelle: string;
  /**
   * Set for the level afterwards when it is below zero; it changes the colour alone.
   */
  negatif?: boolean;
  children: string;
}

const Niveau = ({ libelle, negatif, children }: ProprietesNiveau) => (
  <div>
    <dt className="text-xs text-encre-3">{libelle}</dt>
    <dd className={classes("chiffres text-titre font-semibold", negatif && "text-danger")}>{children}</dd>
  </div>
);
