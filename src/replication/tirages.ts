/** What a device that starts, or that keeps more than before, asks the remote for: what it lacks, with its documents at once. */

import { type Base, baseOperations } from "@/core/data/bases";
import { collectionDe } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import { cleId, type DocumentBase, type IdDe, typeId } from "@/core/data/documents/commun";
import { type FenetreConservation, present, type Selecteur } from "@/core/data/documents/gardes";
import { indexer, indexerParId } from "@/core/data/listes";
import { lireListes } from "@/core/data/magasin";
import { idCommandeDossier } from "@/domain/bookings/dossiers";
import { ARRIVEES, DEPARTS, lireFenetre } from "./calculerFenetre";
import { parcourirFil, type Sequence } from "./fil";
import { type Derniers, derniersCherches, derniersPar, type Suite, suitesDesLiens } from "./liensConserves";
import { parLots, preparerRecus, rapatrier } from "./rapatrier";

/** The documents that match and that the device lacks, page by page. */
async function* lireManquants(distante: Base, selecteur: Selecteur, depuis: Sequence = 0) {
  for await (const page of parcourirFil(distante, { selecteur, depuis, documents: true })) {
    const proposes = page.results.map(({ id, doc, changes }) => ({
      id,
      doc,
      revs: changes.map(({ rev }) => rev),
    }));
    yield { ...page, documents: await preparerRecus(baseOperations, distante, proposes) };
  }
}

/** `surPage` hears after each page how far the feed is read, as a place in it and as a share of it. */
export async function copier(
  distante: Base,
  selecteur: Selecteur,
  depuis: Sequence,
  surPage: (lu: Sequence, part: number) => Promise<void> = async () => {},
): Promise<void> {
  let total = 0;
  for await (const { documents, results, last_seq, pending } of lireManquants(distante, selecteur, depuis)) {
    if (documents.length) await baseOperations.bulkDocs(documents, { new_edits: false });
    total = Math.max(total, pending + results.length);
    await surPage(last_seq, total ? 1 - pending / total : 1);
  }
}

/** Orders of these days, and what closed them. */
export const selecteurAdditions = (creeLe: Selecteur): Selecteur => ({
  type: { $in: ["commande", "cloture"] },
  creeLe,
});

/** Guests who were received, and who have left since, however long ago, and visits of which a part was paid ahead. */
export const DOSSIERS_ANCIENS: readonly Selecteur[] = [
  { type: "sejour_etape", etape: { $in: [...ARRIVEES, ...DEPARTS] } },
  { type: "rdv", commandeId: present },
];

const ID_ETAPE = /^sejour_etape:(.+):([a-z]+)$/;

/** Orders that nobody closed, stays that nobody ended and visits, as the remote's ids tell. */
async function ouvertsDistants(distante: Base, selecteurs: readonly Selecteur[]): Promise<string[]> {
  const ouverts = new Set<string>();
  const finis = new Set<string>();
  for await (const { results } of parcourirFil(distante, { selecteur: { $or: selecteurs }, depuis: 0 }))
    for (const { id } of results) {
      const [, sejour, etape = ""] = ID_ETAPE.exec(id) ?? [];
      if (sejour) (DEPARTS.has(etape) ? finis : ouverts).add(sejour);
      else if (id.startsWith("cloture:")) finis.add(cleId(id));
      else ouverts.add(id);
    }
  return [...ouverts].filter((id) => !finis.has(id));
}

const IDS_PAR_DEMANDE = 2_000;

/** Selectors of what names one of these ids, so many at a time: the remote reads its whole feed for each lot. */
function* selecteursSuites(suites: readonly Suite[]): Generator<Selecteur> {
  let place = IDS_PAR_DEMANDE;
  let $or: Selecteur[] = [];
  for (const { types, champ, concernes } of suites)
    for (const reste = [...new Set(concernes)]; reste.length; ) {
      const siens = reste.splice(0, place);
      $or.push({ ...(types && { type: { $in: types } }), [champ]: { $in: siens } });
      place -= siens.length;
      if (place) continue;
      yield { $or };
      place = IDS_PAR_DEMANDE;
      $or = [];
    }
  if ($or.length) yield { $or };
}

/**
 * The open orders of these days, whoever is there, and what the device needs beside what it holds when it keeps so many
 * days. All of it is written at once: a bill without its payments would be paid again.
 */
export async function tirerOuvertes(
  distante: Base,
  selecteurs: readonly Selecteur[],
  jours: number,
): Promise<void> {
  const lire = async () =>
    (await lireFenetre(jours)) as { donnees: Collections; fenetre: FenetreConservation };
  const ouverts = await ouvertsDistants(distante, selecteurs);
  let lues = await lire();
  // Many bookings have an order, and few of those are open.
  if (await rapatrier(baseOperations, distante, clotures(lues.fenetre))) lues = await lire();
  const { donnees, fenetre } = lues;
  const closes = indexer(donnees.clotures, "commandeId");
  const commandes = [
    ...[...ouverts.filter(estCommande), ...ouverts.filter(estSejour).map(idCommandeDossier)].filter(
      (id) => !closes.has(id),
    ),
    ...(fenetre.misesDeCote?.ouvertes ?? []),
  ];
  const dossiers = [
    ...ouverts.filter((id) => !estCommande(id)),
    ...(fenetre.bases ?? []).filter(manqueA(donnees)),
    // A visit has the key of its order.
    ...commandes.map((id) => `rdv:${cleId(id)}`),
  ];
  const suites: readonly Suite[] = [
    { champ: "commandeId", concernes: commandes },
    { champ: "_id", concernes: [...commandes, ...dossiers] },
    ...(["sejour", "rdv", "reservation"] as const).map((genre) => ({
      champ: `${genre}Id`,
      concernes: dossiers.filter((id) => typeId(id) === genre),
    })),
    ...suitesDesLiens(donnees, fenetre),
  ];
  const documents: object[] = [];
  for (const selecteur of selecteursSuites(suites))
    for await (const page of lireManquants(distante, selecteur)) documents.push(...page.documents);
  await baseOperations.bulkDocs(documents, { new_edits: false });
  lues = await lire();
  await rapatrierManquants(distante, lues.fenetre, lues.donnees);
}

const estCommande = (id: string) => typeId(id) === "commande";
const estSejour = (id: string): id is IdDe<"sejour"> => typeId(id) === "sejour";

/** Also of old orders that seem open: a purge may have taken their closing first. */
const clotures = ({ misesDeCote }: FenetreConservation): string[] =>
  [...new Set([...(misesDeCote?.toutes ?? []), ...(misesDeCote?.ouvertes ?? [])])].map(
    (id) => `cloture:${id}`,
  );

/** Documents that what is kept needs, and that never came or were purged. Returns how many came. */
export async function rapatrierManquants(
  distante: Base,
  fenetre: FenetreConservation,
  donnees: Collections,
): Promise<number> {
  const { misesDeCote, bases = [], liens = [] } = fenetre;
  const attendus = new Set([...bases, ...clotures(fenetre), ...(misesDeCote?.ouvertes ?? []), ...liens]);
  return rapatrier(baseOperations, distante, [...attendus].filter(manqueA(donnees)));
}

const manqueA =
  (donnees: Collections) =>
  (id: string): boolean => {
    const collection = collectionDe(id);
    return !collection || !indexerParId<DocumentBase>(donnees[collection]).has(id);
  };

const CLES_PAR_DEMANDE = 1_000;

const PAGE_DERNIERS = 200;

/** The last visit of each client, and what else is the last of its kind, older than what the device keeps. */
export async function tirerDerniers(distante: Base, historique: string): Promise<void> {
  for (const derniers of derniersCherches(await lireListes()))
    for (const cles of parLots(derniers.cles, CLES_PAR_DEMANDE))
      await chercherDerniers(distante, { ...derniers, cles }, historique);
}

/** Reads from the newest change back: whoever is found isn't asked for any more. */
async function chercherDerniers(
  distante: Base,
  { type, champ, cleDe, cles }: Derniers,
  historique: string,
): Promise<void> {
  const restants = new Set(cles);
  const ids: string[] = [];
  let fini = false;
  while (restants.size && !fini) {
    const { results } = await distante.changes<DocumentBase>({
      descending: true,
      include_docs: true,
      limit: PAGE_DERNIERS,
      selector: { type, creeLe: { $lt: historique }, [champ]: { $in: [...restants] } },
    });
    const trouves = derniersPar(
      results.flatMap(({ doc }) => doc ?? []),
      cleDe,
    );
    fini = results.length < PAGE_DERNIERS || !trouves.size;
    for (const [cle, { _id }] of trouves) {
      restants.delete(cle);
      ids.push(_id);
    }
  }
  await rapatrier(baseOperations, distante, ids);
}
