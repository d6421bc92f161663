/** The translations of `src/locales`: read, merged, and split in two by the build. */

import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join, relative } from "node:path";
import type { Plugin } from "vite";
import { fichiersDuDebut, SOURCES, textesDuDebut } from "./textesSource.ts";

export const LANGUES = ["en", "es", "pt"] as const;
export type Traductions = Record<(typeof LANGUES)[number], string>;

/** Translations by their French text; `gabarits` are those of texts that arrive already filled. */
interface Catalogue {
  textes: Record<string, string>;
  gabarits?: Record<string, string>;
}

const DOSSIER = join(SOURCES, "locales");
/** Added to the name of a namespace for its templates. */
export const GABARITS = ".gabarits";

const lireCatalogue = (fichier: string): Catalogue => JSON.parse(readFileSync(fichier, "utf8"));

/** French texts with their translations, by namespace. */
export type Espaces = Map<string, Map<string, Traductions>>;

export function lireEspaces(): Espaces {
  const espaces: Espaces = new Map();
  for (const langue of LANGUES)
    for (const nom of readdirSync(join(DOSSIER, langue))) {
      const { textes, gabarits } = lireCatalogue(join(DOSSIER, langue, nom));
      const espace = nom.replace(".json", "");
      for (const [cle, table] of [
        [espace, textes],
        [espace + GABARITS, gabarits],
      ] as const) {
        if (!table) continue;
        const entrees = espaces.get(cle) ?? new Map<string, Traductions>();
        espaces.set(cle, entrees);
        for (const [francais, texte] of Object.entries(table))
          entrees.set(francais, { en: "", es: "", pt: "", ...entrees.get(francais), [langue]: texte });
      }
    }
  return espaces;
}

/** Sorted by their French text, so that several people can add to them at once. */
export function ecrireEspaces(espaces: Espaces): void {
  const table = (espace: string, langue: keyof Traductions) =>
    Object.fromEntries(
      [...(espaces.get(espace) ?? [])]
        .sort(([a], [b]) => (a < b ? -1 : 1))
        .map(([cle, traductions]) => [cle, traductions[langue]]),
    );
  for (const langue of LANGUES)
    for (const espace of espaces.keys()) {
      if (espace.endsWith(GABARITS)) continue;
      const catalogue: Catalogue = { textes: table(espace, langue) };
      if (espaces.has(espace + GABARITS)) catalogue.gabarits = table(espace + GABARITS, langue);
      writeFileSync(join(DOSSIER, langue, `${espace}.json`), `${JSON.stringify(catalogue, null, 2)}\n`);
    }
}

/**
 * Of a catalogue, `?debut` is what the first screen says and `?suite` the rest; only the build needs them apart. Modules
 * translate their tables as they load: one that ran at the start without being part of it would stay in French.
 */
export function cataloguesEnDeux(): Plugin {
  let fichiers = new Set<string>();
  let duDebut = (_texte: string) => true;
  return {
    name: "catalogues-en-deux",
    enforce: "pre",
    configResolved({ command }) {
      if (command !== "build") return;
      fichiers = fichiersDuDebut();
      const debut = textesDuDebut();
      duDebut = (texte) => debut.has(texte);
    },
    generateBundle(_options, sortie) {
      const morceaux = Object.values(sortie).filter((morceau) => morceau.type === "chunk");
      const modules = (morceau: { moduleIds: string[] }) =>
        morceau.moduleIds.map((id) => relative(SOURCES, id));
      const courus = new Set(morceaux.filter((un) => modules(un).includes("app/start/principal.ts")));
      for (const morceau of courus)
        for (const un of morceaux) if (morceau.imports.includes(un.fileName)) courus.add(un);
      const enTrop = [...courus]
        .flatMap(modules)
        .filter((module) => /^[^.].*\.tsx?$/.test(module) && !fichiers.has(module));
      if (enTrop.length) this.error(`These would run before their translations: ${enTrop.join(", ")}`);
    },
    load: {
      filter: { id: /\/src\/locales\/.+\.json\?(debut|suite)$/ },
      handler(id) {
        const [fichier = "", part] = id.split("?");
        const { textes, gabarits } = lireCatalogue(fichier);
        const gardes = Object.entries(textes).filter(([cle]) => duDebut(cle) === (part === "debut"));
        const catalogue = { textes: Object.fromEntries(gardes), ...(part === "suite" && { gabarits }) };
        // Browsers read JSON faster than scripts.
        const code = `export default JSON.parse(${JSON.stringify(JSON.stringify(catalogue))})`;
        return { code, moduleType: "js" };
      },
    },
  };
}
