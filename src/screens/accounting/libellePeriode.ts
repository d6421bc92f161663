import type { Jour } from "@/core/data/documents/formes";
import { formaterJour } from "@/core/settings/fuseaux";
import { finDeMois, moisDe, type Periode } from "@/core/settings/jours";

export const dateComptable = (jour: Jour): string =>
  formaterJour(jour, { day: "numeric", month: "short", year: "numeric" });

/** A whole year or month by its name, other periods by their ends. */
export function libellePeriode({ du, au }: Periode): string {
  if (du === au) return dateComptable(du);
  if (au === `${du.slice(0, 4)}-12-31` && du.endsWith("-01-01")) return du.slice(0, 4);
  if (du.endsWith("-01") && au === finDeMois(moisDe(du)))
    return formaterJour(du, { month: "long", year: "numeric" });
  return `${dateComptable(du)} – ${dateComptable(au)}`;
}
