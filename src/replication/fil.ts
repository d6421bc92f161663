/**
 * The remote's feed of changes, with the documents themselves: the library asks for them apart, which takes twice the time
 * over a distant network.
 */

import type { Base } from "@/core/data/bases";
import type { Selecteur } from "@/core/data/documents/gardes";
import { estOccupe } from "./baseDistante";

export type Sequence = string | number;

export interface DocumentRecu {
  _id: string;
  _rev: string;
  _attachments?: object;
}

interface Changement {
  id: string;
  changes: readonly { rev: string }[];
  deleted?: boolean;
  doc?: DocumentRecu;
}

interface PageFil {
  results: Changement[];
  last_seq: Sequence;
  /** Changes after this page, whether they match or not. */
  pending?: number;
}

interface Demande {
  selecteur?: Selecteur;
  depuis: Sequence;
  limite: number;
  documents?: boolean;
}

async function lirePage(distante: Base, { selecteur, depuis, limite, documents }: Demande): Promise<PageFil> {
  const parametres = new URLSearchParams({
    style: "all_docs",
    since: String(depuis),
    limit: String(limite),
    // Only the last one serves, and each may be longer than a document.
    seq_interval: String(limite),
    ...(selecteur && { filter: "_selector" }),
    ...(documents && { include_docs: "true" }),
  });
  const { fetch } = distante as unknown as { fetch(chemin: string, options: RequestInit): Promise<Response> };
  const reponse = await fetch(`_changes?${parametres}`, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify(selecteur ? { selector: selecteur } : {}),
  });
  if (!reponse.ok) throw Object.assign(new Error(`_changes ${reponse.status}`), { status: reponse.status });
  return reponse.json();
}

/** Where the feed ends now. */
export const finDuFil = async (distante: Base): Promise<Sequence> =>
  (await lirePage(distante, { depuis: "now", limite: 1 })).last_seq;

const LIMITE_MIN = 100;
const LIMITE_MAX = 5_000;
/** A page that takes longer is lost too often where the network is poor. */
const DUREE_PAGE = 5_000;
/** In a row, without a page. */
const ESSAIS = 5;
const PAUSE = 2_000;

/** The server has understood the request, and won't answer another one like it either. */
const estRefus = (erreur: unknown): boolean => !!(erreur as { status?: number }).status && !estOccupe(erreur);

/**
 * Its living documents that match, page by page. The next page is on its way while one is used. A line that is cut all the
 * time never brings the whole feed at once: after a cut it goes on where it was, with smaller pages.
 */
export async function* parcourirFil(
  distante: Base,
  { depuis, ...demande }: Omit<Demande, "limite">,
): AsyncGenerator<Required<PageFil>> {
  let limite = demande.documents ? 200 : 500;
  let abandonne = false;
  const lire = async (seq: Sequence, essai = 1): Promise<PageFil & { finie: boolean }> => {
    const [debut, taille] = [performance.now(), limite];
    try {
      const page = await lirePage(distante, { ...demande, depuis: seq, limite: taille });
      const ideale = (taille * DUREE_PAGE) / (performance.now() - debut);
      limite = Math.round(Math.min(LIMITE_MAX, taille * 2, Math.max(LIMITE_MIN, ideale)));
      return { ...page, finie: page.results.length < taille };
    } catch (erreur) {
      if (essai === ESSAIS || estRefus(erreur) || navigator.onLine === false) throw erreur;
      limite = Math.max(LIMITE_MIN, Math.round(taille / 3));
      await new Promise((suite) => setTimeout(suite, PAUSE));
      if (abandonne) throw erreur;
      return lire(seq, essai + 1);
    }
  };
  let suivante: ReturnType<typeof lire> | undefined = lire(depuis);
  try {
    while (suivante) {
      const page: Awaited<ReturnType<typeof lire>> = await suivante;
      const { last_seq, pending = 0 } = page;
      suivante = page.finie ? undefined : lire(last_seq);
      // It may fail before anybody asks for it.
      suivante?.catch(() => {});
      yield { results: page.results.filter(({ deleted }) => !deleted), last_seq, pending };
    }
  } finally {
    abandonne = true;
  }
}
