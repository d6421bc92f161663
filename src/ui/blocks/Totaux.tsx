import type { ReactNode } from "react";
import { formaterMontant } from "@/core/settings/formats";
import { classes } from "@/ui/theme/classes";
import { GrandChiffre, Montant } from "./Montant";

interface ProprietesRangee {
  libelle: ReactNode;
  montant: number;
  deduit?: boolean;
}

/** One step from the articles of a bill to what it asks, inside a `dl`. */
export const RangeeMontant = ({ libelle, montant, deduit = false }: ProprietesRangee) => (
  <div className="flex flex-wrap gap-x-4 text-petit leading-5.5 text-encre-2">
    <dt className="flex-[1_1_5rem] wrap-anywhere">{libelle}</dt>
    <dd className={classes("chiffres ml-auto whitespace-nowrap", deduit && "text-succes")}>
      {deduit && "− "}
      <Montant valeur={montant} />
    </dd>
  </div>
);

interface ProprietesGrandTotal {
  libelle: ReactNode;
  montant: number;
  /** What it holds. */
  detail?: ReactNode;
}

/** The one figure that decides, at the end of the same `dl`. */
export const GrandTotal = ({ libelle, montant, detail }: ProprietesGrandTotal) => (
  <div className="mt-1 flex flex-wrap items-baseline justify-between gap-x-4">
    <dt className="text-sm font-medium">{libelle}</dt>
    <dd aria-live="polite" className="flex-[1_1_9rem] text-right leading-9">
      <GrandChiffre valeur={formaterMontant(montant)} taille="3xl" />
      {detail && <span className="block text-xs leading-4 text-encre-3">{detail}</span>}
    </dd>
  </div>
);

/** What the amounts typed above add up to. */
export const TotalSaisi = ({ libelle, montant }: { libelle: ReactNode; montant: number }) => (
  <p className="flex w-full flex-wrap items-baseline justify-between gap-x-3">
    <span className="text-encre-2">{libelle}</span>
    <output className="flex-[1_1_9rem] text-right leading-8">
      <GrandChiffre valeur={formaterMontant(montant)} />
    </output>
  </p>
);
