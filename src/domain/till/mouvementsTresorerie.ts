/*
 * Sorts the money that moves outside of the tills into accounts and natures, names both for
 * people, and checks a movement before it is written. The table of natures is what the check goes
 * by: it tells which side, `de` or `vers`, a nature must have. The labels are records keyed by the
 * same types, so a new account or nature doesn't compile until it has its label.
 */
import type { MouvementTresorerie } from "@/core/data/documents/caisse";
import { parCreation } from "@/core/data/documents/ordres";
import { traduire } from "@/core/i18n/traduire";
import { type Devise, facteurDevise } from "@/core/settings/devises";
import { comparerTextes } from "@/core/settings/textes";

export const COMPTES_TRESORERIE = ["especes", "mtn", "orange", "momo", "banque"] as const;
export type CompteTresorerie = (typeof COMPTES_TRESORERIE)[number];

export const LIBELLES_COMPTES_TRESORERIE: Readonly<Record<CompteTresorerie, string>> = {
  especes: traduire("Espèces (caisse, coffre)"),
  mtn: traduire("MTN Mobile Money"),
  orange: traduire("Orange Money"),
  momo: traduire("Mobile Money (autre)"),
  banque: traduire("Banque"),
};

export type NatureTresorerie = MouvementTresorerie["nature"];

/** Accounts that each nature of movement needs. */
export const NATURES_TRESORERIE: Readonly<Record<NatureTresorerie, { de: boolean; vers: boolean }>> = {
  virement: { de: true, vers: true },
  frais: { de: true, vers: false },
  depense: { de: true, vers: false },
  sortie: { de: true, vers: false },
  apport: { de: false, vers: true },
  entree: { de: false, vers: true },
};

export const LIBELLES_NATURES_TRESORERIE: Readonly<Record<NatureTresorerie, string>> = {
  virement: traduire("Virement de fonds"),
  frais: traduire("Frais bancaires ou Mobile Money"),
  depense: traduire("Dépense payée hors caisse"),
  sortie: traduire("Autre sortie à justifier"),
  apport: traduire("Apport"),
  entree: traduire("Autre entrée à justifier"),
};

/**
 * Goes by the business day told in `jour`, not by the instant `le`, which only orders the list;
 * `parCreation` settles equal instants. `filter` makes a new array, so `sort` leaves the caller's
 * as it was.
 */
export const mouvementsTresorerieDuJour = (
  mouvements: readonly MouvementTresorerie[],
  jour: string,
): MouvementTresorerie[] =>
  mouvements
    .filter((mouvement) => mouvement.jour === jour)
    .sort((a, b) => comparerTextes(a.le, b.le) || parCreation(a, b));

/** "Espèces (caisse, coffre) → Banque", or the one account that the money left or entered. */
export const comptesMouvement = ({ de, vers }: Pick<MouvementTresorerie, "de" | "vers">): string =>
  [de, vers]
    .flatMap((cle) => COMPTES_TRESORERIE.filter((compte) => compte === cle))
    .map((compte) => LIBELLES_COMPTES_TRESORERIE[compte])
    .join(" → ");

/** Whole units of the currency. */
const MAX_MOUVEMENT_TRESORERIE = 100_000_000;

/** Why a movement is refused; null when it may be written. */
export function verifierMouvementTresorerie(
  {
    nature,
    montant,
    motif,
    de,
    vers,
  }: Pick<MouvementTresorerie, "montant" | "motif" | "de" | "vers"> & { nature: string },
  devise: Pick<Devise, "decimales">,
): "montant" | "compte" | "motif" | null {
  // `montant` is compared in the currency's smallest unit, so the limit is scaled to it: with a
  // factor of 100 it is 10 000 000 000.
  const maximum = MAX_MOUVEMENT_TRESORERIE * facteurDevise(devise);
  // `isInteger` also refuses NaN and Infinity; the maximum itself passes.
  if (!Number.isInteger(montant) || montant <= 0 || montant > maximum) return "montant";
  // `nature` may be any string here: without `hasOwn`, "toString" would find an inherited member
  // instead of nothing.
  const comptes = Object.hasOwn(NATURES_TRESORERIE, nature) && NATURES_TRESORERIE[nature as NatureTresorerie];
  // An account too many is refused like a missing one. The last test stops a `virement` from an
  // account to itself.
  if (!comptes || comptes.de !== !!de || comptes.vers !== !!vers || de === vers) return "compte";
  return motif.trim() ? null : "motif";
}
