import { traduire } from "@/core/i18n/traduire";

/** Where the rates of the employer are still 0. */
export const texteSansCharges = (): string =>
  traduire(
    "Charges patronales à renseigner avec votre comptable : sans elles, le coût employeur est le seul salaire brut.",
  );
