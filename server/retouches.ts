import { createHash } from "node:crypto";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import type { BaseDocuments } from "./baseDocuments";

const libelles: Readonly<Record<string, string>> = LIBELLES_MODES;
/** Lists of articles and the like have no short form. */
const enClair = (valeur: unknown) =>
  typeof valeur === "object" ? "…" : (libelles[String(valeur)] ?? String(valeur ?? "…"));

/** Keeps the operations of an establishment as they were told, and tells its owner, in the journal, who tries otherwise. */
export function garderOperations(base: BaseDocuments, heure: () => string): void {
  base.surRetouche = (connue, changements) => {
    const creeLe = heure();
    const detail = changements.map(([avant, apres]) => `${enClair(avant)} → ${enClair(apres)}`).join(", ");
    // A device offers again what was refused.
    const cle = createHash("md5").update(`${connue._id} ${detail}`).digest("hex");
    base.ecrire([
      {
        _id: `audit:retouche:${cle}`,
        type: "audit",
        action: "operation.retouche",
        detail: `${connue.appareil} : ${detail}`,
        parId: connue.caissierId ?? connue.parId,
        creeLe,
        appareil: "serveur",
      },
    ]);
  };
}
