import type { Session } from "@/core/data/documents/caisse";
import type { ModePaiement } from "@/core/data/documents/commun";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { type Coupure, type Devise, facteurDevise } from "@/core/settings/devises";
import { espacesInsecables, formaterMontantDevise } from "@/core/settings/montants";
import { COULEURS_MODES } from "@/core/settings/moyensPaiement";
import { libelleCompteTresorerie } from "@/domain/payments/canaux";

/** A note and a coin of the same value are counted apart. */
export const cleCoupure = ({ nature, valeur }: Coupure): string => `${nature}-${valeur}`;

export const totalComptage = (
  coupures: readonly Coupure[],
  comptes: Readonly<Record<string, number | undefined>>,
): number =>
  sommeDe(coupures, (coupure) => coupure.valeur * Math.max(0, Math.trunc(comptes[cleCoupure(coupure)] ?? 0)));

/** Largest balance that the till screens accept. */
export const montantMaxSolde = (devise: Pick<Devise, "decimales">): number =>
  1_000_000_000 * facteurDevise(devise);

/** Mobile Money that comes in or out must then say which phone it went through. */
export const suitSoldesTelephones = ({ momoDepart }: Pick<Session, "momoDepart">): boolean =>
  Object.keys(momoDepart ?? {}).length > 0;

/** Why Mobile Money can't leave without its phone, whose balance these tills follow. */
export const refusSansTelephone = (
  { mode, operateur }: { mode: string; operateur?: string | undefined },
  sessions: readonly Session[],
): string | undefined =>
  mode === "momo" && !operateur && sessions.some(suitSoldesTelephones)
    ? traduire(
        "Choisissez le téléphone d’où part l’argent (MTN ou Orange) : les soldes des téléphones sont suivis.",
      )
    : undefined;

/** A line may break between two accounts, never inside an amount. */
export const texteSoldes = (
  soldes: Readonly<Record<string, number>>,
  moyens: readonly MoyenPaiement[],
  monnaie: Devise,
): string =>
  Object.entries(soldes)
    .map(([cle, montant]) =>
      espacesInsecables(`${libelleCompteTresorerie(cle, moyens)} ${formaterMontantDevise(montant, monnaie)}`),
    )
    .join(" · ");

/** Badge of each mode: background at 15 % of its colour, icon in a darker or a lighter shade of it. */
export const COULEURS_MODES_PAIEMENT: Readonly<
  Record<ModePaiement, { fond: string; clair: string; sombre: string }>
> = {
  especes: { fond: COULEURS_MODES.especes, clair: "#067647", sombre: "#47CD89" },
  momo: { fond: COULEURS_MODES.momo, clair: "#B54708", sombre: "#FDB022" },
  carte: { fond: COULEURS_MODES.carte, clair: "#175CD3", sombre: "#53B1FD" },
  virement: { fond: COULEURS_MODES.virement, clair: "#107569", sombre: "#2ED3B7" },
  cheque: { fond: COULEURS_MODES.cheque, clair: "#344054", sombre: "#98A2B3" },
  ardoise: { fond: COULEURS_MODES.ardoise, clair: "#5925DC", sombre: "#9B8AFB" },
};
