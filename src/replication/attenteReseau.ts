import { useStore } from "zustand";
import type { DocumentBase } from "@/core/data/documents/commun";
import { horodatage, nomAppareil } from "@/core/data/ecrireDocument";
import { maintenantServeur } from "@/core/device/horloge";
import type { SanteRelais } from "@/core/device/relais";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { type EtatReplication, etatReplication } from "./etatReplication";

const JOUR = 86_400_000;

/** When the local server last said that the house has no Internet. */
const CLE_MAISON = "mavek_maison_coupee_le";
let relaisJoint = false;

/** `sante`: what the local server answers; nothing while it is out of reach. */
export function noterRelais(sante: SanteRelais | null): void {
  relaisJoint = !!sante;
  if (sante) ecrireCle(CLE_MAISON, sante.plateforme?.liaison === "hors-ligne" ? horodatage() : null);
}

/** What another device wrote since then has reached the central server: the house has its Internet back. */
export function noterVenusDeCentrale(documents: readonly Partial<DocumentBase>[]): void {
  const coupeeLe = lireCle(CLE_MAISON);
  const ailleurs = new Set([undefined, "serveur", nomAppareil()]);
  if (coupeeLe && documents.some(({ appareil, creeLe = "" }) => !ailleurs.has(appareil) && creeLe > coupeeLe))
    ecrireCle(CLE_MAISON, null);
}

/** Whether what reaches the central server reaches nobody in the house. Whoever works there hears its local server every day. */
export const maisonCoupee = (): boolean =>
  !relaisJoint && Date.parse(lireCle(CLE_MAISON) ?? "") > maintenantServeur() - JOUR;

const CLE = "mavek_envoye_le";

/** All that this device wrote before that instant has reached the others, or will by itself. */
let envoyeLe = lireCle(CLE) ?? "";

export function noterEnvoi(instant: string): void {
  if (maisonCoupee()) return;
  envoyeLe = instant;
  ecrireCle(CLE, instant);
}

/** What is written now reaches nobody else for the moment. */
export const sansReseau = (): boolean => ["hors-ligne", "isole"].includes(etatReplication.getState().sync);

const estCoupe = ({ sync }: Pick<EtatReplication, "sync">) =>
  sync === "hors-ligne" || sync === "isole" || sync === "erreur";

/** True while what other devices do doesn't reach this one. */
export const useHorsReseau = (): boolean => useStore(etatReplication, estCoupe);

/** True while something that other devices did may be missing here. */
export const useManqueAutres = (): boolean =>
  useStore(etatReplication, (etat) => estCoupe(etat) || !!etat.enRetard);

/** Whether a document is still on this device alone, and will be for a while. */
export const attendReseau = (
  { appareil, creeLe }: Pick<DocumentBase, "appareil" | "creeLe">,
  replication: Pick<EtatReplication, "sync">,
): boolean => estCoupe(replication) && envoyeLe !== "" && creeLe > envoyeLe && appareil === nomAppareil();
