import { dateCourteAnnee, formaterJour } from "@/core/settings/fuseaux";
import { finDeMois, moisDe, type Periode } from "@/core/settings/jours";

/** A whole year or month by its name, other periods by their ends. */
export function libellePeriode({ du, au }: Periode): string {
  if (du === au) return dateCourteAnnee(du);
  if (au === `${du.slice(0, 4)}-12-31` && du.endsWith("-01-01")) return du.slice(0, 4);
  if (du.endsWith("-01") && au === finDeMois(moisDe(du)))
    return formaterJour(du, { month: "long", year: "numeric" });
  return `${dateCourteAnnee(du)} – ${dateCourteAnnee(au)}`;
}
