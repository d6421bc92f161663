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
  operateur?: ReglementFournisseur["operateur"];
  reference: string;
}
