import { enHex } from "@/core/device/codePin";
import { maintenantServeur } from "@/core/device/horloge";
import { lirePoste } from "@/core/device/poste";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { type Base, baseOperations } from "./bases";

/** Current instant of the corrected clock, ISO 8601 in UTC. */
export const horodatage = (): string => new Date(maintenantServeur()).toISOString();

/** Random UUID, version 4. */
export function nouvelId(): string {
  // Missing outside secure contexts, as on a till served over plain HTTP by a local server.
  if (crypto.randomUUID) return crypto.randomUUID();
  const octets = crypto.getRandomValues(new Uint8Array(16));
  octets[6] = ((octets[6] ?? 0) & 0x0f) | 0x40;
  octets[8] = ((octets[8] ?? 0) & 0x3f) | 0x80;
  return enHex(octets).replace(/^(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
}

const CLE_APPAREIL = "mavek_appareil";

export function nomAppareil(): string {
  const poste = lirePoste();
  if (poste) return poste.poste.nom;
  if (!lireCle(CLE_APPAREIL)) ecrireCle(CLE_APPAREIL, `app-${nouvelId().slice(0, 8)}`);
  return lireCle(CLE_APPAREIL) || "app-inconnu";
}

export type Ecrit<D> = D & { creeLe: string; appareil: string };

const estampiller = <D extends object>(document: D, creeLe: string): Ecrit<D> => ({
  ...document,
  creeLe,
  appareil: nomAppareil(),
});

/** Puts a new document, stamped here whatever the caller gave. An id already taken fails with a conflict. */
export async function ecrireDocument<D extends { _id: string; type: string }>(
  base: Base,
  document: D,
): Promise<Ecrit<D>> {
  const ecrit = estampiller(document, horodatage());
  await base.put(ecrit);
  return ecrit;
}

/**
 * Puts new documents that only make sense together, in one write and with one instant. Those whose id is taken are
 * already recorded and stay as they are; any other refusal fails. Returns what this call recorded.
 */
export async function ecrireDocuments<D extends { _id: string; type: string }>(
  base: Base,
  documents: readonly D[],
): Promise<Ecrit<D>[]> {
  const creeLe = horodatage();
  const ecrits = documents.map((document) => estampiller(document, creeLe));
  const reponses = await base.bulkDocs(ecrits);
  const refus = reponses.find((reponse) => "error" in reponse && !estConflit(reponse));
  if (refus) throw refus;
  return ecrits.filter((_, i) => !("error" in (reponses[i] ?? {})));
}

export const estConflit = (erreur: unknown): boolean =>
  (erreur as { status?: number } | null)?.status === 409;

export async function journaliser(parId: string, action: string, detail = ""): Promise<void> {
  const _id = `audit:${new Date().toISOString()}:${nouvelId().slice(0, 8)}`;
  await ecrireDocument(baseOperations, { _id, type: "audit", action, detail, parId });
}

/** The entry of a business document already stored: tried twice, then given up, since the fact itself is recorded. */
export async function journaliserApres(parId: string, action: string, detail = ""): Promise<void> {
  await journaliser(parId, action, detail)
    .catch(() => journaliser(parId, action, detail))
    .catch(() => {});
}
