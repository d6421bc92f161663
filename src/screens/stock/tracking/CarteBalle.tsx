/*
 * Draws the card of one open bale from a report worked out elsewhere, and supplies the small
 * formatting helpers that go with it. The sign of the profit drives the display: from zero up the
 * bale counts as repaid, below zero the card shows the share recovered and the amount still to
 * bring in. The category name and the current time are read here, everything else comes from the
 * report. The labelled figure is exported too, and the closing window reuses it.
 */
import { useStore } from "zustand";
import type { Balle } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { JOUR_MS } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import { type BilanBalle, prixPourRentrer } from "@/domain/stock/balles";
import { BarreAvancement } from "@/ui/blocks/BarreAvancement";
import { Bouton } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";

export const dateBalle = (instant: string): string =>
  formaterDate(instant, { day: "numeric", month: "short" });

/**
 * Takes a fraction, not a percentage: 0.456 gives "46 %".
 */
export const pourcentBalle = (part: number): string => `${Math.round(part * 100)} %`;

/**
 * Rounds to the nearest day but never goes below 1: a bale opened five hours ago gives 0.2,
 * rounded to 0 and raised to 1, while 36 hours give 1.5, shown as 2. `fin` may be a date string or
 * a time in milliseconds.
 */
export const joursEnVente = ({ creeLe }: Pick<Balle, "creeLe">, fin: string | number): number =>
  Math.max(1, Math.round((new Date(fin).getTime() - Date.parse(creeLe)) / JOUR_MS));

interface Proprietes {
  bilan: BilanBalle;
  /** None for who may not close it. */
  onCloturer?: () => void;
}

/** An open bale: what came back of its cost, and what its pieces still have to bring. */
export function CarteBalle({ bilan, onCloturer }: Proprietes) {
  // A profit of exactly 0 counts as repaid. Below that the sign is flipped for display, so -12 000
  // appears as 12 000 still to bring in.
  const { balle, ca, pieces, part, benefice, restantes, moyen } = bilan;
  // Selecting the category itself redraws the card when that document is replaced, not at every
  // change in the store. If it can't be found, the card shows "?" for its name.
  const categorie = useStore(donneesLocales, ({ categories }) =>
    indexerParId(categories).get(balle.categorieId),
  );
  // The bale is still open, so its days run up to now.
  const jours = joursEnVente(balle, useMaintenant(60_000));
  // May be undefined, like `restantes`; the sentence at the bottom then leaves that part out. The
  // average is likewise shown only once a piece has been sold.
  const prix = prixPourRentrer(bilan);
  return (
    <li className="carte flex flex-col gap-3 p-4">
      <div className="flex flex-wrap items-start gap-x-3 gap-y-2">
        <div className="min-w-0 flex-[1_1_12rem]">
          <h3 className="flex flex-wrap items-center gap-2 font-semibold wrap-anywhere">
            <span className="text-encre-3">{balle.numero}</span>
            {balle.nom}
            <Pastille ton={benefice >= 0 ? "succes" : "neutre"}>
              {benefice >= 0 ? traduire("Remboursée") : pourcentBalle(part)}
            </Pastille>
          </h3>
          <p className="text-xs leading-4.5 text-encre-3">
            {joindre(
              categorie?.nom ?? "?",
              traduire("ouverte le {date}", { date: dateBalle(balle.creeLe) }),
              traduirePluriel(jours, "{n} jour", "{n} jours"),
              balle.fournisseur,
            )}
          </p>
        </div>
        {onCloturer && <Bouton onClick={onCloturer}>{traduire("Clôturer")}</Bouton>}
      </div>
      <BarreAvancement
        libelle={traduire("Coût récupéré : {part}", { part: pourcentBalle(part) })}
        fait={part}
        total={1}
      />
      <dl className="grid grid-cols-3 gap-3">
        <Chiffre libelle={traduire("Coût")} valeur={balle.cout} />
        <Chiffre libelle={traduire("Vendu")} valeur={ca} />
        {benefice >= 0 ? (
          <Chiffre libelle={traduire("Bénéfice")} valeur={benefice} couleur="text-succes" />
        ) : (
          <Chiffre libelle={traduire("À rentrer")} valeur={-benefice} couleur="text-alerte" />
        )}
      </dl>
      <p className="text-petit text-encre-2">
        {joindre(
          traduirePluriel(pieces, "{n} pièce vendue", "{n} pièces vendues"),
          pieces > 0 && traduire("{prix} en moyenne", { prix: formaterMontant(moyen) }),
          restantes !== undefined &&
            traduirePluriel(restantes, "environ {n} restante", "environ {n} restantes"),
          prix !== undefined &&
            traduire("à vendre en moyenne {prix} pour rentrer dans le coût", {
              prix: montantDansPhrase(prix),
            }),
        )}
      </p>
    </li>
  );
}

interface ProprietesChiffre {
  libelle: string;
  valeur: number;
  /**
   * Class for the text colour; without it the figure keeps the inherited one.
   */
  couleur?: string;
}

/**
 * Gives a term and its value, so it belongs inside a `dl`. The value is formatted as money, which
 * is why a number of pieces can't go through it.
 */
export const Chiffre = ({ libelle, valeur, couleur }: ProprietesChiffre) => (
  <div>
    <dt className="text-xs text-encre-3">{libelle}</dt>
    <dd className={`chiffres font-semibold ${couleur ?? ""}`}>{formaterMontant(valeur)}</dd>
  </div>
);
