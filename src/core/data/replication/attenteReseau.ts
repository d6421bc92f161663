import { useStore } from "zustand";
import { maintenantServeur } from "@/core/device/horloge";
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

const CLE_RECU = "mavek_recu_le";
const ABSENCE = 86_400_000;

/** Now this device holds what the others wrote. */
export function noterReception(): void {
  ecrireCle(CLE_RECU, String(maintenantServeur()));
  ecrireCle(CLE_RETOUR, null);
}

const CLE_RETOUR = "mavek_retour_le";

/** What the others wrote in an absence is on its way: until all of it is here, this device knows half a history. */
export const noterRetour = (instant: string): void => ecrireCle(CLE_RETOUR, instant);

export const retourEnCours = (): string | undefined => lireCle(CLE_RETOUR) ?? undefined;

/** Whether others have worked for more than a day without this device. */
export const revientDeLoin = (): boolean =>
  maintenantServeur() - Number(lireCle(CLE_RECU) ?? Infinity) > ABSENCE;

/** What is written now reaches nobody else for the moment. */
export const sansReseau = (): boolean => etatReplication.getState().sync === "hors-ligne";

const estCoupe = ({ sync }: Pick<EtatReplication, "sync">) => sync === "hors-ligne" || sync === "erreur";

/** True while what other devices do doesn't reach this one. */
export const useHorsReseau = (): boolean => useStore(etatReplication, estCoupe);

/** Whether a document is still on this device alone, and will be for a while. */
export const attendReseau = (
  { appareil, creeLe }: Pick<DocumentBase, "appareil" | "creeLe">,
  replication: Pick<EtatReplication, "sync">,
): boolean => estCoupe(replication) && envoyeLe !== "" && creeLe > envoyeLe && appareil === nomAppareil();
