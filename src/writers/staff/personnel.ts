import { baseOperations } from "@/core/data/bases";
import type { Pointage } from "@/core/data/documents/personnel";
import { ecrireDocument, nouvelId } from "@/core/data/ecrireDocument";

/** A punch of the time clock. `par` tells whether the person typed their code or a responsible noted it. */
export const enregistrerPointage = (
  employeId: string,
  sens: Pointage["sens"],
  parId: string,
  par: Pointage["par"],
): Promise<Pointage> =>
  ecrireDocument(baseOperations, {
    _id: `pointage:${nouvelId()}`,
    type: "pointage",
    employeId,
    sens,
    parId,
    par,
  });
