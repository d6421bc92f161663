import { ecrireCle, lireCle } from "@/core/device/stockage";
import type { DocumentBase } from "../documents/commun";
import { nomAppareil } from "../ecrireDocument";
import { type EtatReplication, etatReplication } from "./etatReplication";

const CLE = "mavek_envoye_le";

/** All that this device wrote before that instant has left it. */
let envoyeLe = lireCle(CLE) ?? "";

export function noterEnvoi(instant: string): void {
  envoyeLe = instant;
  ecrireCle(CLE, instant);
}

/** What is written now reaches nobody else for the moment. The replication takes a while to notice a cut. */
export const sansReseau = ({ sync }: Pick<EtatReplication, "sync"> = etatReplication.getState()): boolean =>
  sync === "hors-ligne" || (sync === "connecte" && !navigator.onLine);

/** Whether a document is still on this device alone, and will be for a while. */
export const attendReseau = (
  { appareil, creeLe }: Pick<DocumentBase, "appareil" | "creeLe">,
  { sync }: Pick<EtatReplication, "sync">,
): boolean =>
  (sansReseau({ sync }) || sync === "erreur") &&
  envoyeLe !== "" &&
  creeLe > envoyeLe &&
  appareil === nomAppareil();
