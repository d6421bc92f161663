/** The texts that the code says, against the catalogues of their translations. */

import { type Espaces, GABARITS } from "./catalogues.ts";
import { fichiersApplication, lireFichier, type TextesSource } from "./textesSource.ts";

/** Catalogue of a text by the folder that says it, of a new area its own name; a text that several say is in `commun`. */
const ESPACES: readonly [RegExp, string][] = [
  [/^screens\/(sale|payments)|^(dialogs|domain|writers)\/(till|payments|orders)\//, "caisse"],
  [/^(screens|domain|writers)\/service\//, "service"],
  [/^(screens|domain|writers)\/catalogue\/|^dialogs\/(articles|categories|import)\//, "mode"],
  [/^(screens|domain|writers)\/stock\//, "stock"],
  [/^screens\/purchasing\/requests\//, "demandes"],
  [/\/purchasing\//, "achats"],
  [/^screens\/customers\/offers\/|^domain\/offers\//, "fidelite"],
  [/\/customers\//, "prepaye"],
  [/^(screens|dialogs|domain|writers)\/documents\/|^devices\/(tickets|pages)\//, "documents"],
  [/^screens\/reports\/evening\//, "soiree"],
  [/\/reports\//, "rapports"],
  [/^screens\/accounting\/(closing|flow)\//, "cloture"],
  [/\/accounting\//, "plansComptables"],
  [/^screens\/bookings\/stays\//, "hebergement"],
  [/^screens\/bookings\/events\//, "evenements"],
  [/\/bookings\//, "agenda"],
  [/^screens\/workshop\/(games|entrance)\//, "temps"],
  [/\/workshop\//, "atelier"],
  [/\/staff\//, "personnel"],
  [/\/management\//, "gestion"],
  [/^devices\/hosts\//, "serveurLocal"],
  [/^(app|core|demo|ui)\/|^devices\/|\/(approval|settings|setup)\//, "application"],
];

/** What the servers send, which the code never says itself. */
const RECUS = /^(serveur(Messages|Validation)?|journal)(\.gabarits)?$|\.gabarits$/;

/** These translate what a server sent, a document holds, or their own arguments. */
const SANS_LITTERAL =
  /^(core\/(i18n\/traduire|settings\/formats|device\/(appelServeur|relais))|replication\/refus|devices\/hosts\/serveurLocal|dialogs\/payments\/PanneauDemandeMomo|screens\/management\/(OngletJournal|texteJournal))\.tsx?$/;

export interface Emploi {
  texte: string;
  /** Of a text that is stored filled, a template is looked for; of all others, the text itself. */
  stocke: boolean;
  /**
   * File and line where the text was met first; later finds only add to `fichiers`.
   */
  lieu: string;
  fichiers: string[];
  /**
   * Namespace where its translation belongs. It can still change to `commun` while the files are
   * being gone through.
   */
  espace: string;
}

/**
 * The first pattern that matches wins, so narrow rows must stand before wide ones:
 * `screens/purchasing/requests/` gives "demandes" only because its row precedes `/purchasing/`.
 * Without a row, the second folder names the namespace: `screens/fleet/List.tsx` gives "fleet",
 * and `main.ts`, which has no folder, "application".
 */
const espaceDe = (fichier: string): string =>
  ESPACES.find(([motif]) => motif.test(fichier))?.[1] ?? /^\w+\/(\w+)\//.exec(fichier)?.[1] ?? "application";

/**
 * Turns the texts of each file into one entry per text, which gathers all the files that say it.
 */
function emplois(sources: ReadonlyMap<string, TextesSource>): Emploi[] {
  const trouves = new Map<string, Emploi>();
  for (const [fichier, { textes, stockes }] of sources) {
    const propre = espaceDe(fichier);
    for (const [texte, ligne] of textes) {
      const emploi = trouves.get(texte) ?? {
        texte,
        stocke: false,
        lieu: `${fichier}:${ligne}`,
        fichiers: [],
        espace: texte.includes("¦") ? "contextes" : propre,
      };
      emploi.fichiers.push(fichier);
      // A second area moves the text to `commun`: one said in `screens/stock/` and then in
      // `screens/service/` goes from "stock" to "commun", and stays there. A text with "¦" keeps
      // "contextes" however many areas say it.
      if (emploi.espace !== propre && emploi.espace !== "contextes") emploi.espace = "commun";
      trouves.set(texte, emploi);
    }
    for (const [texte, ligne] of stockes) {
      // The suffix in the key keeps a stored text apart from the same words said on screen: each
      // has its own entry, and is looked for in its own kind of namespace.
      const emploi = trouves.get(`${texte}${GABARITS}`) ?? {
        texte,
        stocke: true,
        lieu: `${fichier}:${ligne}`,
        fichiers: [],
        espace: `journal${GABARITS}`,
      };
      emploi.fichiers.push(fichier);
      trouves.set(`${texte}${GABARITS}`, emploi);
    }
  }
  return [...trouves.values()];
}

/**
 * Looks through all namespaces of one kind, templates or plain texts, not just the one where the
 * text belongs. Only the French key has to be there: this doesn't tell whether each language is
 * filled.
 */
const estTraduit = (espaces: Espaces, texte: string, stocke = false) =>
  [...espaces].some(([espace, textes]) => espace.endsWith(GABARITS) === stocke && textes.has(texte));

export const sansTraduction = (espaces: Espaces, textes: readonly Emploi[]) =>
  textes.filter(({ texte, stocke }) => !estTraduit(espaces, texte, stocke));

/** What no code says any more. */
export function inutilises(
  espaces: Espaces,
  textes: readonly Emploi[],
): [espace: string, francais: string][] {
  // Stored texts are left out because their templates stand in namespaces that `RECUS` skips: a
  // plain entry with the same words needs a said text to count as used.
  const dits = new Set(textes.flatMap(({ texte, stocke }) => (stocke ? [] : texte)));
  return [...espaces].flatMap(([espace, entrees]) =>
    RECUS.test(espace)
      ? []
      : [...entrees.keys()].flatMap((cle): [string, string][] => (dits.has(cle) ? [] : [[espace, cle]])),
  );
}

/**
 * `sources` goes along with the merged texts because `lacunesTextes` needs the plural pairs and
 * the indirect calls of each file, which the merge drops.
 */
export interface LecturesTextes {
  textes: Emploi[];
  sources: ReadonlyMap<string, TextesSource>;
}

export function lireEmplois(): LecturesTextes {
  // The paths must start below `src/`, as in `screens/stock/`: most patterns above are anchored
  // there, and would miss a full path.
  const sources = new Map(fichiersApplication().map((fichier) => [fichier, lireFichier(fichier)]));
  return { textes: emplois(sources), sources };
}

/** What stands between the texts and their translations, by kind. */
export function lacunesTextes(espaces: Espaces, { textes, sources }: LecturesTextes): [string, string[]][] {
  const manquants = sansTraduction(espaces, textes);
  // A pair is listed when just one of its halves has a translation, since the number would then
  // decide the language shown. Where both halves lack one, they are equal and the pair is passed
  // over.
  const moities = [...sources].flatMap(([fichier, { pluriels }]) =>
    pluriels
      .filter(([un, plusieurs]) => estTraduit(espaces, un) !== estTraduit(espaces, plusieurs))
      .map((paire) => `${fichier}: ${paire.map((cle) => JSON.stringify(cle)).join(" and ")}`),
  );
  const indirects = [...sources].flatMap(([fichier, { sansLitteral }]) =>
    SANS_LITTERAL.test(fichier) ? [] : sansLitteral.map((ligne) => `${fichier}:${ligne}`),
  );
  // All four kinds come back even when nothing is wrong, so a caller has to look at the length of
  // each list, not of the whole.
  return [
    ["without a translation", manquants.map(({ texte, lieu }) => `${lieu}  ${JSON.stringify(texte)}`)],
    [
      "that no code says",
      inutilises(espaces, textes).map(([espace, cle]) => `${espace} ${JSON.stringify(cle)}`),
    ],
    ["of which one half is translated", moities],
    ["that reach a translation call by a helper, or filled already", indirects],
  ];
}
