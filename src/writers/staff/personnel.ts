import type { IdDe } from "@/core/data/documents/commun";
import type { Pointage } from "@/core/data/documents/personnel";
import { ecrireActe } from "../ecriture";

/** A punch of the time clock. `par` tells whether the person typed their code or a responsible noted it. */
export const enregistrerPointage = (
  employeId: string,
  sens: Pointage["sens"],
  parId: string,
  par: Pointage["par"],
  id: IdDe<"pointage">,
): Promise<Pointage> =>
  ecrireActe({
    _id: id,
    type: "pointage",
    employeId,
    sens,
    parId,
    par,
  });
