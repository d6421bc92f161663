import type { ModeEncaissement, ModePaiement } from "@/core/data/documents/commun";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import type { Paiement } from "@/core/data/documents/ventes";
import { traduireStocke } from "@/core/i18n/traduire";
import { LIBELLES_MODES, MODES_PAIEMENT, MODES_PAIEMENT_DEFAUT } from "@/core/settings/moyensPaiement";

/** Modes that bring money. */
export const MODES_ENCAISSEMENT: readonly ModeEncaissement[] = [
  "especes",
  "momo",
  "carte",
  "virement",
  "cheque",
];

/** Notes suggested when the caller names none. */
const COUPURES_DEFAUT: readonly number[] = [500, 1000, 2000, 5000, 10000];

export function modesPaiementActifs(tresorerie?: ReglagesTresorerie): ModePaiement[] {
  const moyens = tresorerie?.moyens ?? [];
  const actifs = moyens.length
    ? moyens.filter(({ actif }) => actif).map(({ mode }) => mode)
    : (tresorerie?.modes ?? MODES_PAIEMENT_DEFAUT);
  return MODES_PAIEMENT.filter((mode) => mode === "especes" || actifs.includes(mode));
}

/** Transfers and cheques only show when some came in. */
export const modesAffiches = <M extends ModePaiement>(
  modes: readonly M[],
  montants: Readonly<Partial<Record<M, number>>>,
): M[] => modes.filter((mode) => (mode !== "virement" && mode !== "cheque") || (montants[mode] ?? 0) > 0);

/** How a payment is called: by the tile that was pressed, or by its mode. */
export const libelleReglement = ({ libelle, mode }: Pick<Paiement, "libelle" | "mode">): string =>
  (libelle && traduireStocke(libelle)) || LIBELLES_MODES[mode];

type PaiementLu = Readonly<{ mode: string; prepaye?: boolean }>;

/** Put on the client's tab. */
export const estArdoise = ({ mode, prepaye }: PaiementLu): boolean => mode === "ardoise" && !prepaye;

/** Taken from the credit that the client had paid beforehand. */
export const estPrepaye = ({ mode, prepaye }: PaiementLu): boolean => mode === "ardoise" && !!prepaye;

/** `du` is negative while the client holds credit. */
export const creditPrepaye = (compte: { du: number } | undefined): number => Math.max(0, -(compte?.du ?? 0));

export function repartirPrepaye(credit: number, montant: number): { prepaye: number; ardoise: number } {
  const prepaye = Math.max(0, Math.min(credit, montant));
  return { prepaye, ardoise: montant - prepaye };
}

/** What a customer is likely to hand over for an amount due in cash. */
export function montantsSuggeres(du: number, coupures: readonly number[] = COUPURES_DEFAUT): number[] {
  if (du <= 0) return [];
  const croissantes = [...coupures].sort((a, b) => a - b);
  const suggestions = new Set(croissantes.map((coupure) => Math.ceil(du / coupure) * coupure));
  for (const coupure of croissantes.filter((c) => c <= du).slice(-2))
    suggestions.add((Math.floor(du / coupure) + 1) * coupure);
  return [...suggestions]
    .filter((montant) => montant > du)
    .sort((a, b) => a - b)
    .slice(0, 5);
}
