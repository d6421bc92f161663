/** Order of the floors of `src/`, from the bottom up: a file imports from lower floors and from its own, never in a circle. */

import { readFileSync } from "node:fs";
import { dirname, join, normalize, relative } from "node:path";
import { fichiersSource } from "./fichiers.ts";

/**
 * The place in this list is the height, whatever the folders look like: `core/data/documents`
 * stands below `core/data`, which contains it. A new folder outside these needs a row here, or
 * `verifierEtages` reports its files.
 */
const ETAGES = [
  "locales",
  "core/i18n",
  "core/data/documents",
  "core/device",
  "core/data",
  "core/access/tables",
  "core/settings",
  "core/access",
  "ui/theme",
  "ui",
  "domain/payments",
  "domain/catalogue",
  "domain/offers",
  "domain/stock",
  "domain/orders",
  "domain/till",
  "domain/customers",
  "domain/purchasing",
  "domain/documents",
  "domain/bookings",
  "domain/workshop",
  "domain/service",
  "domain/staff",
  "domain/settings",
  "domain/reports",
  "domain/accounting",
  "replication",
  "writers",
  "devices",
  "demo",
  "dialogs/approval",
  "dialogs/articles",
  "dialogs/categories",
  "dialogs/products",
  "dialogs/import",
  "dialogs/till",
  "dialogs/payments",
  "dialogs/customers",
  "dialogs/documents",
  "dialogs/purchasing",
  "dialogs/setup",
  "screens",
  "app",
  "main.ts",
];

/** Pure floors run in Node as they are: no view library, no storage. */
const INTERDITS_DOMAINE = /^(react|react-dom|react-router|pouchdb|zustand|lucide-react)/;

/** All that the application knows of what stands beside `src/`. */
const VERSION = "../package.json";

/** What changes by itself: a business rule is told it, and reaches it by no import, however far. */
const CHANGEANTS = [
  "core/device/horloge.ts",
  "core/data/donneesLocales.ts",
  "core/settings/reglagesEtablissement.ts",
];

/**
 * The longest match wins, so `core/data/documents/x.ts` is on `core/data/documents` and not on
 * `core/data`. The slash keeps a folder such as `uikit/` from passing for `ui`.
 */
function etageDe(fichier: string): string | undefined {
  return ETAGES.filter((etage) => fichier === etage || fichier.startsWith(`${etage}/`)).sort(
    (a, b) => b.length - a.length,
  )[0];
}

/**
 * Undefined for a file directly in `screens/` or outside it, which frees it from the rule between
 * areas.
 */
const aireEcran = (fichier: string) => /^screens\/([^/]+)\//.exec(fichier)?.[1];

interface Import {
  cible: string;
  dynamique: boolean;
  /**
   * True for `import type` and `export type` only; `import { type X }` counts as an import that
   * runs.
   */
  typeSeul: boolean;
}

export function importsDe(
  racine: string,
  fichier: string,
  connus: Set<string>,
): { internes: Import[]; externes: string[] } {
  const texte = readFileSync(join(racine, fichier), "utf8");
  const internes: Import[] = [];
  const externes: string[] = [];
  // The first half finds static imports at the start of a line, the second `import("…")` anywhere.
  // Quotes and semicolons are barred before `from`, so that an `export const` can't reach down to
  // the `from` of a later statement.
  const motif =
    /(?:^|\n)\s*(?:import|export)\s+(type\s+)?(?:[^"'`;]*?\sfrom\s+)?["']([^"']+)["']|import\(\s*["']([^"']+)["']\s*\)/g;
  for (const [, type, statique, dynamique] of texte.matchAll(motif)) {
    const chemin = (statique ?? dynamique) as string;
    if (!chemin.startsWith("@/") && !chemin.startsWith(".")) {
      externes.push(chemin);
      continue;
    }
    const base = chemin.startsWith("@/") ? chemin.slice(2) : normalize(join(dirname(fichier), chemin));
    // Tries the path as written, then with each ending, then as a folder with an index; only files
    // in `connus` count.
    const cible = [base, `${base}.ts`, `${base}.tsx`, `${base}/index.ts`].find((essai) => connus.has(essai));
    // What is found nowhere is kept only when it leads out of `src/`: from `app/x.ts`,
    // `../../package.json` becomes `../package.json`, the form that `VERSION` has. Other unknown
    // files, such as a style sheet, are dropped.
    if (cible) internes.push({ cible, dynamique: !!dynamique, typeSeul: !!type });
    else if (base.startsWith("../")) externes.push(base);
  }
  return { internes, externes };
}

export function verifierEtages(racine = join(import.meta.dirname, "../src")): string[] {
  const fichiers = fichiersSource(racine).map((f) => relative(racine, f));
  const connus = new Set(fichiers);
  const fautes: string[] = [];
  const graphe = new Map<string, string[]>();
  for (const fichier of fichiers) {
    if (fichier.includes(".test.")) continue;
    const etage = etageDe(fichier);
    if (!etage) {
      fautes.push(`${fichier}: stands on no known floor`);
      continue;
    }
    const { internes, externes } = importsDe(racine, fichier, connus);
    for (const externe of externes)
      if (externe.startsWith("../") && externe !== VERSION && !fichier.endsWith("Essai.ts"))
        fautes.push(`${fichier}: imports ${externe}, which is for tests and measures`);
    if (fichier.startsWith("domain/"))
      for (const externe of externes)
        if (INTERDITS_DOMAINE.test(externe))
          fautes.push(`${fichier}: a business rule may not import ${externe}`);
    for (const { cible } of internes) {
      // Types and dynamic imports obey this rule too. An equal height passes, which allows imports
      // within a floor.
      const etageCible = etageDe(cible);
      if (etageCible && ETAGES.indexOf(etageCible) > ETAGES.indexOf(etage))
        fautes.push(`${fichier}: imports ${cible}, which stands above it`);
      const [de, vers] = [aireEcran(fichier), aireEcran(cible)];
      // The screens of `management` may import from the other areas, but those may not import from
      // `management`.
      if (de && vers && de !== vers && de !== "management")
        fautes.push(`${fichier}: imports ${cible} of another area`);
    }
    // Only imports that run on loading make a circle: types are erased, and dynamic ones come
    // later.
    graphe.set(
      fichier,
      internes.filter((i) => !i.typeSeul && !i.dynamique).map((i) => i.cible),
    );
  }
  for (const fichier of graphe.keys())
    if (fichier.startsWith("domain/"))
      for (const cible of graphe.get(fichier) ?? []) {
        // A target within `domain/` is skipped because it has its own turn in this loop: the way
        // is reported once, at the file where it leaves the domain.
        const chemin = cible.startsWith("domain/") ? undefined : cheminVers(graphe, cible, CHANGEANTS);
        if (chemin)
          fautes.push(`${fichier}: a business rule is told the time and the settings: ${chemin.join(" → ")}`);
      }
  return [...fautes, ...cercles(graphe)];
}

/** The shortest way from a file to one of the others. */
function cheminVers(
  graphe: Map<string, string[]>,
  depart: string,
  arrivees: readonly string[],
): string[] | undefined {
  const vus = new Set([depart]);
  const chemins = [[depart]];
  // The loop also reads what is pushed while it runs, so the list serves as a queue and shorter
  // ways come first. If a imports b and c, and b imports c, the way from a to c is found as a → c.
  // Marking files in `vus` as they are pushed makes it end even on a circle.
  for (const chemin of chemins) {
    const dernier = chemin.at(-1) as string;
    if (arrivees.includes(dernier)) return chemin;
    for (const suivant of graphe.get(dernier) ?? [])
      if (!vus.has(suivant)) {
        vus.add(suivant);
        chemins.push([...chemin, suivant]);
      }
  }
}

function cercles(graphe: Map<string, string[]>): string[] {
  // "ouvert" is a file on the way being followed, "vu" one whose imports have all been followed.
  const etat = new Map<string, "ouvert" | "vu">();
  const trouves: string[] = [];
  const visiter = (fichier: string, chemin: string[]) => {
    if (etat.get(fichier) === "vu") return;
    if (etat.get(fichier) === "ouvert") {
      // The files that led to the circle are cut off: a → b → c → b is told as b → c → b.
      trouves.push(`circle: ${[...chemin.slice(chemin.indexOf(fichier)), fichier].join(" → ")}`);
      return;
    }
    etat.set(fichier, "ouvert");
    for (const suivant of graphe.get(fichier) ?? []) visiter(suivant, [...chemin, fichier]);
    // Set only after all its imports: set sooner, it would hide a circle that comes back to this
    // file. Later starts then stop here, so the same circle isn't told again.
    etat.set(fichier, "vu");
  };
  for (const fichier of graphe.keys()) visiter(fichier, []);
  return trouves;
}
