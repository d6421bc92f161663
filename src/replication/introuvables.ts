import type { Base } from "@/core/data/bases";
import type { LectureGroupee } from "./operationsRecues";
import { lireNote, type Repere } from "./reperes";

interface Introuvables extends Repere {
  ids: string[];
}

const ESSAIS = 4;
const RELANCE_MIN = 60_000;
const RELANCE_MAX = 3_600_000;

/**
 * Documents that a remote lists and can't give, as after a fault of its disk. The library would ask for them for ever, and
 * never for what came later: after some tries its copy goes on without them, and they are asked for apart.
 */
export function sansIntrouvables(
  nom: string,
  locale: () => Base,
  lire: (docs: { id: string }[]) => Promise<LectureGroupee>,
) {
  const essais = new Map<string, number>();
  let relance: ReturnType<typeof setTimeout> | undefined;
  const lireIntrouvables = () =>
    lireNote<Introuvables>(locale(), { _id: `_local/introuvables:${nom}`, ids: [] });

  function relancer(delai = RELANCE_MIN): void {
    const encore = () => relancer(Math.min(RELANCE_MAX, delai * 2));
    clearTimeout(relance);
    relance = setTimeout(() => redemander().then((restent) => restent && encore(), encore), delai);
  }

  async function redemander(): Promise<boolean> {
    const note = await lireIntrouvables();
    if (!note.ids.length) return false;
    const { results } = await lire(note.ids.map((id) => ({ id })));
    const recus = results.flatMap(({ docs }) => docs.flatMap((lu) => ("ok" in lu ? lu.ok : [])));
    await locale().bulkDocs(recus, { new_edits: false });
    const venus = new Set(recus.map(({ _id }) => _id));
    const ids = note.ids.filter((id) => !venus.has(id));
    await locale().put({ ...note, ids });
    return ids.length > 0;
  }

  // Those of before the page was loaded.
  relancer();

  return async (lecture: LectureGroupee): Promise<LectureGroupee> => {
    const perdus: string[] = [];
    for (const resultat of lecture.results) {
      const { id, docs } = resultat;
      const rendus = docs.filter((lu) => "ok" in lu);
      const essai = rendus.length < docs.length ? (essais.get(id) ?? 0) + 1 : 0;
      essais.set(id, essai);
      if (!essai) essais.delete(id);
      if (essai < ESSAIS) continue;
      resultat.docs = rendus;
      perdus.push(id);
    }
    if (perdus.length) {
      const note = await lireIntrouvables();
      await locale().put({ ...note, ids: [...new Set([...note.ids, ...perdus])] });
      relancer();
    }
    return lecture;
  };
}
