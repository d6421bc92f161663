/**
 * The past, on its way to a device that starts or that keeps more than before. What is open and what came lately come first;
 * of the rest, what ends something comes before it: nobody acts on half a history.
 */

import { type Base, baseOperations } from "@/core/data/bases";
import type { DocumentBase } from "@/core/data/documents/commun";
import { OPERATIONS, OUVRANTS } from "@/core/data/documents/definitions";
import { type Garde, parmi, type Selecteur, TOUJOURS } from "@/core/data/documents/gardes";
import { maintenantServeur } from "@/core/device/horloge";
import { HISTORIQUE_DEFAUT } from "@/core/settings/choixEtablissement";
import { debutJourUtc, JOUR_MS } from "@/core/settings/jours";
import { lireFenetre } from "./calculerFenetre";
import { type Etendue, noterConservation, type Rattrapage } from "./conservation";
import type { Sequence } from "./fil";
import { debutMoisPrecedent } from "./liensConserves";
import { repliquer } from "./repliquer";
import {
  optionsTirage,
  selecteurEtapesSejour,
  selecteurReplication,
  selecteursGardes,
} from "./selecteurReplication";
import { copier, DOSSIERS_ANCIENS, selecteurAdditions, tirerDerniers, tirerOuvertes } from "./tirages";

/** How long after the last Z report, or the last closing of a day, the next one still finds all since then at once. */
const JOURS_COMPTES = 7;

/** Yesterday, or the day of the last Z report and of the last closing: the next ones count from there. */
async function debutRecents(distante: Base): Promise<string> {
  const dernier = async (type: string) => {
    const plage = { startkey: `${type}:\ufff0`, endkey: `${type}:`, descending: true, limit: 1 };
    const { rows } = await distante.allDocs<DocumentBase>({ ...plage, include_docs: true });
    return Date.parse(rows[0]?.doc?.creeLe ?? "");
  };
  const maintenant = maintenantServeur();
  const derniers = await Promise.all([dernier("rapport_z"), dernier("cloture_journee")]);
  const comptes = derniers.filter((le) => le > maintenant - JOURS_COMPTES * JOUR_MS);
  return debutJourUtc(Math.min(maintenant - JOUR_MS, ...comptes));
}

export async function commencerRattrapage(
  distante: Base,
  origine: Sequence,
  connue?: Etendue,
): Promise<Rattrapage> {
  const commun = { source: distante.name, origine, lu: 0 };
  if (connue) return { ...commun, recents: connue.historique, etape: ETAPES_AVANT_ECRANS };
  return { ...commun, recents: await debutRecents(distante), etape: 0 };
}

/** What stays whatever its age, what is still to come, and all that came lately. */
export const selecteurEssentiels = (maintenant: number, recents: string): { $or: Selecteur[] } => ({
  $or: [
    { creeLe: { $gte: recents } },
    ...selecteursGardes({ historique: recents }),
    { type: "fusion" },
    selecteurEtapesSejour(maintenant),
    // Their numbers go on from the latest ones.
    { type: parmi(["sejour", "commande_client"]), creeLe: { $gte: debutMoisPrecedent(maintenant) } },
  ],
});

const TYPES_ESSENTIELS = [
  "fusion",
  ...Object.entries<{ garde: readonly Garde[] }>(OPERATIONS).flatMap(([type, { garde }]) =>
    garde.includes(TOUJOURS) ? type : [],
  ),
];

interface Tour {
  distante: Base;
  rattrapage: Rattrapage;
  surPage: (lu: Sequence, part: number) => Promise<void>;
}

/** What this device is to keep; of one that keeps everything, the usual days count as recent. */
async function lireVoulue() {
  const { fenetre } = await lireFenetre();
  const historique = fenetre?.historique ?? debutJourUtc(maintenantServeur() - HISTORIQUE_DEFAUT * JOUR_MS);
  return { fenetre, historique };
}

const joursDepuis = (debut: string): number =>
  (Date.parse(debutJourUtc(maintenantServeur())) - Date.parse(debut)) / JOUR_MS;

async function tirerPasse({ distante, rattrapage, surPage }: Tour, type: Selecteur): Promise<void> {
  const { fenetre } = await lireVoulue();
  const datee = fenetre && { ...fenetre, misesDeCote: undefined, bases: undefined };
  const selecteur = { creeLe: { $lt: rattrapage.recents }, type, ...(datee && selecteurReplication(datee)) };
  await copier(distante, selecteur, rattrapage.lu, surPage);
}

const ETAPES: readonly ((tour: Tour) => Promise<void>)[] = [
  ({ distante, rattrapage: { lu, recents }, surPage }) =>
    copier(distante, selecteurEssentiels(maintenantServeur(), recents), lu, surPage),
  async ({ distante, rattrapage: { recents } }) => {
    const { historique } = await lireVoulue();
    const additions = selecteurAdditions({ $gte: historique, $lt: recents });
    await tirerOuvertes(distante, [additions], joursDepuis(recents));
  },
  // The screens open here.
  async ({ distante }) => {
    const { historique } = await lireVoulue();
    const additions = selecteurAdditions({ $lt: historique });
    await tirerOuvertes(distante, [additions, ...DOSSIERS_ANCIENS], joursDepuis(historique));
  },
  (tour) => tirerPasse(tour, { $nin: [...OUVRANTS, ...TYPES_ESSENTIELS] }),
  (tour) => tirerPasse(tour, { $in: [...OUVRANTS] }),
  async ({ distante }) => tirerDerniers(distante, (await lireVoulue()).historique),
];
export const ETAPES_AVANT_ECRANS = 2;

interface Suivi {
  jusqua?: number;
  /** Told how much of it is done. */
  surAvance?: (part: number) => void;
  signal?: AbortSignal;
}

/** Goes on from where it was, also after the page was closed, and notes how far it has come. */
export async function avancerRattrapage(
  distante: Base,
  depart: Rattrapage,
  { jusqua = ETAPES.length, surAvance = () => {}, signal }: Suivi = {},
): Promise<Rattrapage> {
  let rattrapage = depart;
  const noter = async (suite: Partial<Rattrapage>, part = 0) => {
    signal?.throwIfAborted();
    rattrapage = { ...rattrapage, ...suite };
    await noterConservation(baseOperations, { rattrapage });
    surAvance((rattrapage.etape + part) / jusqua);
  };
  for (const etape of ETAPES.slice(rattrapage.etape, jusqua)) {
    await etape({ distante, rattrapage, surPage: (lu, part) => noter({ lu }, part) });
    await noter({ etape: rattrapage.etape + 1, lu: 0 });
  }
  return rattrapage;
}

/** One window of the device at a time fetches the past. Whoever is stopped leaves the place at once. */
export async function aSonTour<R>(signal: AbortSignal | undefined, travail: () => Promise<R>): Promise<R> {
  const verrous = globalThis.navigator?.locks;
  if (!verrous) return travail();
  const arret = new Promise<never>((_, echouer) =>
    signal?.addEventListener("abort", () => echouer(signal.reason), { once: true }),
  );
  arret.catch(() => {});
  return verrous.request(`mavek-passe-${baseOperations.name}`, { signal }, () =>
    Promise.race([travail(), arret]),
  );
}

/**
 * The live pull of an extent begins where the past ends: by itself it would bring all of it, what was opened before what closed it,
 * and today's operations last.
 */
export async function situerTirage(distante: Base, { origine }: Rattrapage, etendue: Etendue): Promise<void> {
  await repliquer(distante, baseOperations, { ...optionsTirage(etendue), since: origine });
}
