/**
 * Whoever answers at the address of the establishment's local server can send any member and any settings. This device
 * therefore keeps what the central server itself last said of them, beside the catalogue: until that server is heard
 * again, what arrives may take rights away, and may bring new staff, but makes nobody an owner or a manager.
 */

import { lirePoste } from "@/core/device/poste";
import type { Base } from "./bases";
import { ordreCollection } from "./collections";
import type { Role, Utilisateur } from "./documents/catalogue";
import type { Collections } from "./documents/collections";
import type { DocumentBase } from "./documents/commun";
import type { AjustementsDroits, DocumentParametres } from "./documents/parametres";
import { estResponsable } from "./documents/roles";
import { lireDocument } from "./lireDocument";
import { indexerParId, memoriser } from "./listes";

const CLE = "_local/parole-serveur";

type Gardes = Pick<Collections, "utilisateurs" | "parametres">;
type Revisions = Readonly<Record<string, string | undefined>>;

interface Parole extends Gardes {
  /** What the device itself held of each document when the server spoke; nothing of one that it lacked. */
  revisions: Revisions;
}

/** What arrived of a document, or its deletion, as far as it may change what the central server said. */
type Borner<D> = (recu: D | undefined, connu: D | undefined) => D | undefined;

const bornerMembre: Borner<Utilisateur> = (recu, connu) => {
  // Somebody can always open the house.
  if (connu?.role === "proprietaire") return connu;
  if (!recu) return undefined;
  if (!connu) return estResponsable(recu.role) ? undefined : recu;
  const borne = { ...recu, actif: connu.actif && recu.actif, role: connu.role };
  if (!estResponsable(connu.role)) return borne;
  // Demoted or not: whoever got in with another code would be there when the role comes back.
  const { sel, pinHash } = connu;
  return { ...borne, sel, pinHash, ...(!estResponsable(recu.role) && { role: recu.role }) };
};

/** The known rights of each role, less those that the received ones refuse. */
function bornerDroits(
  recus: AjustementsDroits | undefined,
  connus: AjustementsDroits | undefined,
): AjustementsDroits {
  const bornes = { ...connus };
  for (const [role, droits] of Object.entries(recus ?? {}) as [Role, AjustementsDroits[Role]][])
    for (const [droit, niveau] of Object.entries(droits ?? {}))
      if (niveau === "non" || (niveau === "gerant" && connus?.[role]?.[droit] === "oui"))
        bornes[role] = { ...bornes[role], [droit]: niveau };
  return bornes;
}

/** Settings that the central server doesn't know would hide those that it does. */
const bornerReglages: Borner<DocumentParametres> = (recus, connus) =>
  connus && { ...(recus ?? connus), droits: bornerDroits(recus?.droits, connus.droits) };

/** The server's own documents, and in their place what has reached the device since it spoke, within bounds. */
function selonParole<D extends DocumentBase>(
  recus: readonly D[],
  dits: readonly D[],
  revisions: Revisions,
  borner: Borner<D>,
): D[] {
  const ici = indexerParId(recus);
  const connus = indexerParId(dits);
  return [...new Set([...ici.keys(), ...connus.keys()])].flatMap((id) => {
    const recu = ici.get(id);
    const connu = connus.get(id);
    if (recu?._rev === revisions[id] || recu?._rev === connu?._rev) return connu ?? [];
    return borner(recu, connu) ?? [];
  });
}

let parole: Parole | undefined;
let recus: Gardes = { utilisateurs: [], parametres: [] };

const membresSurs = memoriser((membres: Gardes["utilisateurs"], dite: Parole | undefined) =>
  dite
    ? selonParole(membres, dite.utilisateurs, dite.revisions, bornerMembre).sort(
        ordreCollection("utilisateurs"),
      )
    : membres,
);
const reglagesSurs = memoriser((reglages: Gardes["parametres"], dite: Parole | undefined) =>
  dite ? selonParole(reglages, dite.parametres, dite.revisions, bornerReglages) : reglages,
);

/** Members and settings as the device may believe them. */
export function selonServeur(lus: Gardes): Gardes {
  recus = lus;
  return {
    utilisateurs: membresSurs(lus.utilisateurs, parole),
    parametres: reglagesSurs(lus.parametres, parole),
  };
}

/** What the device holds by itself, whoever sent it. */
export const revisionsRecues = (): Revisions =>
  Object.fromEntries([...recus.utilisateurs, ...recus.parametres].map(({ _id, _rev }) => [_id, _rev]));

/** The documents that the central server last gave, by id. */
export const documentsDits = (): ReadonlyMap<string, DocumentBase> =>
  indexerParId<DocumentBase>([...(parole?.utilisateurs ?? []), ...(parole?.parametres ?? [])]);

/** Whether something has arrived that the central server hasn't spoken of yet. */
export function resteADire(): boolean {
  const dits = documentsDits();
  return Object.entries(revisionsRecues()).some(
    ([id, rev]) => rev !== parole?.revisions[id] && rev !== dits.get(id)?._rev,
  );
}

/** Takes what the central server says for the truth from now on, also after a restart. */
export async function noterParole(
  base: Base,
  documents: readonly DocumentBase[],
  revisions: Revisions,
): Promise<void> {
  const deType = <D extends DocumentBase>(type: D["type"]) =>
    documents.filter((document): document is D => document.type === type && !!lireDocument(document));
  parole = {
    utilisateurs: deType<Utilisateur>("utilisateur"),
    parametres: deType<DocumentParametres>("parametres"),
    revisions,
  };
  const ancienne = await base.get(CLE).catch(() => undefined);
  // Refused when another window has just noted the same, or on a full disk: it holds until the next start then.
  await base.put({ ...parole, _id: CLE, ...(ancienne && { _rev: ancienne._rev }) }).catch(() => {});
}

/** For a database that has just been opened. Its first content came from the central server. */
export async function reprendreParole(base: Base, lus: Gardes): Promise<void> {
  recus = lus;
  parole = undefined;
  if (!lirePoste()) return;
  parole = await base.get<Parole>(CLE).catch(() => undefined);
  if (!parole && lus.utilisateurs.length)
    await noterParole(base, [...lus.utilisateurs, ...lus.parametres], revisionsRecues());
}
