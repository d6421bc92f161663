import { traduire } from "@/core/i18n/traduire";
import { formaterMontantSansSymbole } from "@/core/settings/formats";

/** As accountants write it: columns of figures, a dash for nothing. */
export const montantOuTiret = (montant: number): string =>
  montant ? formaterMontantSansSymbole(montant) : "—";

/** A balance with its side. */
export const soldeDC = (montant: number): string =>
  montant
    ? `${formaterMontantSansSymbole(Math.abs(montant))} ${montant > 0 ? traduire("D") : traduire("C")}`
    : "—";

/** A charge or a loss has its minus sign, as wide as the plus. */
export const montantEtat = (montant: number): string =>
  `${montant < 0 ? "−\u202f" : ""}${formaterMontantSansSymbole(Math.abs(montant))}`;
