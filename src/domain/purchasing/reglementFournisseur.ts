import type { ReglementFournisseur } from "@/core/data/documents/stock";
import { traduire } from "@/core/i18n/traduire";

export type SourceReglement = ReglementFournisseur["mode"];

/** Where the money comes from, in the order in which it is offered. */
export const SOURCES_REGLEMENT: Readonly<Record<SourceReglement, string>> = {
  especes: traduire("Espèces de la caisse"),
  momo: traduire("Mobile Money"),
  banque: traduire("Virement bancaire"),
  cheque: traduire("Chèque"),
};

export interface ReglementSaisi {
  fournisseur: string;
  montant: number;
  mode: SourceReglement;
  reference: string;
}

/** `tiroir`: cash in the drawer of whoever pays; nothing when they may not take any from it. */
export const refusReglement = (
  { fournisseur, montant, mode }: ReglementSaisi,
  tiroir: number | undefined,
): { [Nom in keyof ReglementSaisi]?: string | false } => ({
  fournisseur: !fournisseur.trim() && traduire("Indiquez le fournisseur."),
  montant:
    montant > 0
      ? mode === "especes" &&
        tiroir !== undefined &&
        montant > tiroir &&
        traduire("Le tiroir ne contient pas assez d’espèces.")
      : traduire("Indiquez le montant."),
  mode: mode === "especes" && tiroir === undefined && traduire("Ouvrez votre caisse pour payer en espèces."),
});
