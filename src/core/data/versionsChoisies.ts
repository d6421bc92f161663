/**
 * Two devices out of touch may count one till, or report one day. The database keeps either document by chance, and what
 * follows isn't known when they are written: the lists choose when they are read, alike on every device.
 */

import { baseOperations } from "./bases";
import { ordreCollection } from "./collections";
import type { Collections } from "./documents/collections";
import { type DocumentBase, typeId } from "./documents/commun";
import { departagerFermetures, departagerRapportsZ } from "./documents/departager";
import { integrer } from "./integrer";
import { grouper, memoriser } from "./listes";
import { lireEcarts, parcourirDisputes } from "./versionsEcartees";

type Choisies = Pick<Collections, "fermetures" | "rapportsZ">;
type Autres = ReadonlyMap<string, readonly DocumentBase[]>;

const TYPES = ["fermeture", "rapport_z"] as const;

const AUCUNE: Autres = new Map();
let autres = AUCUNE;

interface Note {
  _id: string;
  _rev?: string;
  /** How far the database was searched for them. */
  sequence: number;
  /** Under which more than one version stands. */
  ids: readonly string[];
}

const CLE = "_local/versions";
/** So many changes are searched while somebody waits. */
const RECHERCHE_COURTE = 5_000;
/** More wait until the start is over. */
const PAUSE = 20_000;

const lireNote = (): Promise<Note> =>
  baseOperations.get<Note>(CLE).catch(() => ({ _id: CLE, sequence: 0, ids: [] }));

/** Whether the long search is still to come, and whether it has found some. */
let prevue = false;
let trouve = false;

/**
 * Reads the other versions again when one of these types has arrived; `types` is nothing at the start, which doesn't wait
 * for the long search of a device that never did it: `surSuite` hears when that has found some.
 */
export async function relireAutresVersions(
  { types, sequence }: { types: ReadonlySet<string> | undefined; sequence: number },
  surSuite: () => void,
): Promise<void> {
  if (types && !trouve && !TYPES.some((type) => types.has(type))) return;
  trouve = false;
  const note = await lireNote();
  if (sequence - note.sequence < RECHERCHE_COURTE) await chercher(note);
  else if (!prevue) {
    prevue = true;
    setTimeout(async () => {
      trouve = await chercher(await lireNote()).catch(() => false);
      prevue = false;
      if (trouve) surSuite();
    }, PAUSE);
  }
  const ecarts = note.ids.length ? await lireEcarts({ keys: note.ids }) : [];
  autres = grouper(
    ecarts.map(({ ecartee }) => ecartee),
    ({ _id }) => _id,
  );
}

/** Notes under which ids more than one version stands; whether there are more of them than before. */
async function chercher(note: Note): Promise<boolean> {
  const connus = new Set(note.ids);
  const avant = connus.size;
  for await (const { ids, sequence } of parcourirDisputes(baseOperations, note.sequence)) {
    for (const id of ids) if ((TYPES as readonly string[]).includes(typeId(id))) connus.add(id);
    note.sequence = sequence;
  }
  note.ids = [...connus];
  // Another window may have noted the same.
  await baseOperations.put(note).catch(() => {});
  return connus.size > avant;
}

function remplacer<D extends DocumentBase>(
  collection: keyof Choisies,
  liste: readonly D[],
  choix: ReadonlyMap<D, D>,
): readonly D[] {
  const retires = [...choix].flatMap(([gardee, choisie]) => (choisie === gardee ? [] : gardee));
  if (!retires.length) return liste;
  const ajouts = retires.map((gardee) => choix.get(gardee) as D);
  return integrer(liste, ordreCollection(collection), retires, ajouts);
}

const fermeturesChoisies = memoriser((liste: Choisies["fermetures"], versions: Autres) =>
  remplacer(
    "fermetures",
    liste,
    new Map(
      liste.flatMap((gardee) => {
        const siennes = versions.get(gardee._id) as Choisies["fermetures"] | undefined;
        return siennes ? [[gardee, departagerFermetures([gardee, ...siennes])] as const] : [];
      }),
    ),
  ),
);

const rapportsChoisis = memoriser((liste: Choisies["rapportsZ"], versions: Autres) => {
  const choix = new Map<Choisies["rapportsZ"][number], Choisies["rapportsZ"][number]>();
  let suivant: Choisies["rapportsZ"][number] | undefined;
  // From the last one down: what follows is chosen first.
  for (const gardee of versions.size ? [...liste].sort((a, b) => b.numero - a.numero) : []) {
    const siens = versions.get(gardee._id) as Choisies["rapportsZ"] | undefined;
    const choisi = siens
      ? departagerRapportsZ([gardee, ...siens], suivant?.numero === gardee.numero + 1 ? suivant : undefined)
      : gardee;
    choix.set(gardee, choisi);
    suivant = choisi;
  }
  return remplacer("rapportsZ", liste, choix);
});

export const avecVersionsChoisies = ({ fermetures, rapportsZ }: Choisies): Choisies => ({
  fermetures: fermeturesChoisies(fermetures, autres),
  rapportsZ: rapportsChoisis(rapportsZ, autres),
});
