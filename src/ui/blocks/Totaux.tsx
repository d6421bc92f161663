import type { ReactNode } from "react";
import { formaterMontant } from "@/core/settings/formats";
import { classes } from "@/ui/theme/classes";

interface ProprietesRangee {
  libelle: ReactNode;
  montant: number;
  deduit?: boolean;
}

/** One step from the articles of a bill to what it asks, inside a `dl`. */
export const RangeeMontant = ({ libelle, montant, deduit = false }: ProprietesRangee) => (
  <div className="flex justify-between gap-4 text-petit leading-5.5 text-encre-2">
    <dt className="min-w-0 wrap-anywhere">{libelle}</dt>
    <dd className={classes("chiffres shrink-0", deduit && "text-succes")}>
      {deduit && "− "}
      {formaterMontant(montant)}
    </dd>
  </div>
);

/** The one figure that decides, at the end of the same `dl`. */
export const GrandTotal = ({ libelle, montant }: { libelle: ReactNode; montant: number }) => (
  <div className="mt-1 flex items-baseline justify-between gap-4">
    <dt className="text-sm font-medium">{libelle}</dt>
    <dd aria-live="polite" className="chiffres text-3xl leading-9 font-bold tracking-tight">
      {formaterMontant(montant)}
    </dd>
  </div>
);
