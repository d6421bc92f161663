import type { IdPersonne } from "@/core/data/documents/formes";
import { enHex } from "@/core/device/codePin";
import { maintenantServeur, SAUT_HORLOGE } from "@/core/device/horloge";
import { lirePoste } from "@/core/device/poste";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { type Base, type baseCatalogue, baseOperations } from "./bases";
import type { Audit } from "./documents/caisse";
import type { ADocument, IdDe } from "./documents/commun";
import type { Documents, TypeCatalogue, TypeDocument, TypeOperation } from "./documents/definitions";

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

/** A new id for a document. Whoever may have to try again draws it once, as a dialog does when it opens. */
export const tirerId = <T extends TypeDocument>(type: T): IdDe<T> => `${type}:${nouvelId()}`;

const CLE_APPAREIL = "mavek_appareil";

export function nomAppareil(): string {
  const poste = lirePoste();
  if (poste) return poste.poste.nom;
  if (!lireCle(CLE_APPAREIL)) ecrireCle(CLE_APPAREIL, `app-${nouvelId().slice(0, 8)}`);
  return lireCle(CLE_APPAREIL) || "app-inconnu";
}

let dernierActe = 0;

/**
 * Acts of a device keep their order, though two of them fall into one millisecond or its clock was just adjusted.
 * `auPlusTot`: for what follows something that another clock dated.
 */
export function estampille(auPlusTot = 0) {
  const maintenant = Math.max(maintenantServeur(), auPlusTot);
  const avance = dernierActe - maintenant;
  dernierActe = avance >= 0 && avance < SAUT_HORLOGE ? dernierActe + 1 : maintenant;
  return { creeLe: new Date(dernierActe).toISOString(), appareil: nomAppareil() };
}

type BaseDe<T extends TypeDocument> = T extends TypeCatalogue ? typeof baseCatalogue : typeof baseOperations;

/** Puts a new document, stamped here whatever the caller gave. An id already taken fails with a conflict. */
export async function ecrireDocument<T extends TypeDocument>(
  base: BaseDe<T>,
  document: { type: T } & ADocument<Documents[T]>,
): Promise<Documents[T]> {
  const ecrit = { ...document, ...estampille() } as unknown as Documents[T];
  await (base as Base).put(ecrit as object);
  return ecrit;
}

export type Operation = Documents[TypeOperation];

/**
 * Puts operations that only make sense together, in one write and with one instant. Those whose id is taken are already
 * recorded and stay as they are; any other refusal fails. `recit` tells them in the journal, unless all were there
 * before. Returns what this call recorded.
 */
export async function ecrireDocuments(
  documents: readonly ADocument<Operation>[],
  ...recit: readonly ADocument<Audit>[]
): Promise<Operation[]> {
  const neuf = !recit.length || !(await tousEcrits(documents));
  const marque = estampille();
  const ecrits = [...documents, ...(neuf ? recit : [])].map((document) => ({ ...document, ...marque }));
  const reponses = await baseOperations.bulkDocs(ecrits as object[]);
  const refus = reponses.find((reponse) => "error" in reponse && !estConflit(reponse));
  if (refus) throw refus;
  return ecrits.slice(0, documents.length).filter((_, i) => !("error" in (reponses[i] ?? {}))) as Operation[];
}

async function tousEcrits(documents: readonly { _id: string }[]): Promise<boolean> {
  const { rows } = await baseOperations.allDocs({ keys: documents.map(({ _id }) => _id) });
  return rows.every((row) => "value" in row && !row.value.deleted);
}

export const estConflit = (erreur: unknown): boolean =>
  (erreur as { status?: number } | null)?.status === 409;

/** What the journal says of an act, to be written with it. */
export const entree = (parId: IdPersonne, action: string, detail = ""): ADocument<Audit> => ({
  _id: `audit:${new Date().toISOString()}:${nouvelId().slice(0, 8)}`,
  type: "audit",
  action,
  detail,
  parId,
});

/** For what leaves no other document among the operations. */
export async function journaliser(...recit: Parameters<typeof entree>): Promise<void> {
  await ecrireDocument(baseOperations, entree(...recit));
}

/** The entry of what is already done: tried twice, then given up. */
export async function journaliserApres(...recit: Parameters<typeof entree>): Promise<void> {
  await journaliser(...recit)
    .catch(() => journaliser(...recit))
    .catch(() => {});
}
