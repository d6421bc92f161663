/**
 * The translations of the interface.
 *   npm run texts                     what they lack, and what is wrong with them
 *   npm run -s texts -- src/screens/sale > lot.tsv
 *                                     the texts of some folders that lack a translation, as a table to fill
 *   npm run texts -- lot.tsv          brings a filled table into the catalogues
 */

import { readFileSync } from "node:fs";
import { type Espaces, ecrireEspaces, GABARITS, LANGUES, lireEspaces, type Traductions } from "./catalogues";
import { fichiersApplication, lireFichier, type TextesSource } from "./textesSource";
import { doutesTextes, fautesTextes } from "./verifierTextes";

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
  /^(core\/(i18n\/traduire|settings\/formats|data\/replication\/refus|device\/(appelServeur|relais))|devices\/hosts\/serveurLocal|dialogs\/payments\/PanneauDemandeMomo|screens\/management\/(OngletJournal|texteJournal))\.tsx?$/;

interface Emploi {
  texte: string;
  /** Of a text that is stored filled, a template is looked for; of all others, the text itself. */
  stocke: boolean;
  lieu: string;
  fichiers: string[];
  espace: string;
}

const espaceDe = (fichier: string): string =>
  ESPACES.find(([motif]) => motif.test(fichier))?.[1] ?? /^\w+\/(\w+)\//.exec(fichier)?.[1] ?? "application";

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
      if (emploi.espace !== propre && emploi.espace !== "contextes") emploi.espace = "commun";
      trouves.set(texte, emploi);
    }
    for (const [texte, ligne] of stockes) {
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

const estTraduit = (espaces: Espaces, texte: string, stocke = false) =>
  [...espaces].some(([espace, textes]) => espace.endsWith(GABARITS) === stocke && textes.has(texte));

const sansTraduction = (espaces: Espaces, textes: readonly Emploi[]) =>
  textes.filter(({ texte, stocke }) => !estTraduit(espaces, texte, stocke));

const COLONNES = ["espace", "fr", ...LANGUES, "lieu"];

function lister(espaces: Espaces, textes: readonly Emploi[], dossiers: readonly string[]) {
  const voulus = dossiers.map((dossier) => dossier.replace(/^src(\/|$)|\/$/g, ""));
  console.log(COLONNES.join("\t"));
  for (const { texte, espace, lieu, fichiers } of sansTraduction(espaces, textes))
    if (fichiers.some((f) => voulus.some((dossier) => f.startsWith(dossier))))
      console.log([espace, texte, "", "", "", lieu].join("\t"));
}

/** Rows that are not filled in every language wait. A text that stands in several catalogues changes in all of them. */
function apporter(espaces: Espaces, textes: readonly Emploi[], table: string) {
  let [apportes, incomplets] = [0, 0];
  const connus = new Set([...espaces.keys(), ...textes.map(({ espace }) => espace)]);
  for (const ligne of table.split(/\r?\n/).slice(1)) {
    const [espace = "", francais = "", en = "", es = "", pt = ""] = ligne.split("\t");
    if (!francais) continue;
    if (!connus.has(espace)) throw new Error(`No catalogue is called ${JSON.stringify(espace)}.`);
    if (!en || !es || !pt) {
      incomplets++;
      continue;
    }
    const traductions: Traductions = { en, es, pt };
    const entrees = espaces.get(espace) ?? new Map<string, Traductions>();
    espaces.set(espace, entrees.set(francais, traductions));
    if (!espace.endsWith(GABARITS))
      for (const [nom, autres] of espaces)
        if (!nom.endsWith(GABARITS) && autres.has(francais)) autres.set(francais, traductions);
    apportes++;
  }
  for (const [espace, francais] of inutilises(espaces, textes)) espaces.get(espace)?.delete(francais);
  ecrireEspaces(espaces);
  console.log(`${apportes} texts are in, ${incomplets} wait for a language.`);
}

/** What no code says any more. */
function inutilises(espaces: Espaces, textes: readonly Emploi[]): [espace: string, francais: string][] {
  const dits = new Set(textes.flatMap(({ texte, stocke }) => (stocke ? [] : texte)));
  return [...espaces].flatMap(([espace, entrees]) =>
    RECUS.test(espace)
      ? []
      : [...entrees.keys()].flatMap((cle): [string, string][] => (dits.has(cle) ? [] : [[espace, cle]])),
  );
}

function rapporter(espaces: Espaces, textes: readonly Emploi[], sources: Map<string, TextesSource>) {
  const manquants = sansTraduction(espaces, textes);
  const inutiles = inutilises(espaces, textes).map(([espace, cle]) => `${espace} ${JSON.stringify(cle)}`);
  const moities = [...sources].flatMap(([fichier, { pluriels }]) =>
    pluriels
      .filter(([un, plusieurs]) => estTraduit(espaces, un) !== estTraduit(espaces, plusieurs))
      .map((paire) => `${fichier}: ${paire.map((cle) => JSON.stringify(cle)).join(" and ")}`),
  );
  const indirects = [...sources].flatMap(([fichier, { sansLitteral }]) =>
    SANS_LITTERAL.test(fichier) ? [] : sansLitteral.map((ligne) => `${fichier}:${ligne}`),
  );
  const parties: [string, string[]][] = [
    ["without a translation", manquants.map(({ texte, lieu }) => `${lieu}  ${JSON.stringify(texte)}`)],
    ["that no code says", inutiles],
    ["of which one half is translated", moities],
    ["that reach a translation call by a helper, or filled already", indirects],
    ["that are wrong", fautesTextes(espaces)],
    ["to look at", doutesTextes(espaces)],
  ];
  for (const [quoi, lignes] of parties) {
    if (lignes.length) console.log(`\nTexts ${quoi}:\n  ${lignes.join("\n  ")}`);
  }
  console.log(`\nOf ${textes.length} texts:`);
  for (const [quoi, lignes] of parties) console.log(`${String(lignes.length).padStart(6)} ${quoi}`);
}

// `npm run texts | head` closes the pipe early.
process.stdout.on("error", () => process.exit());
const demandes = process.argv.slice(2);
const espaces = lireEspaces();
const sources = new Map(fichiersApplication().map((fichier) => [fichier, lireFichier(fichier)]));
const textes = emplois(sources);
const [premier] = demandes;
if (!premier) rapporter(espaces, textes, sources);
else if (premier.endsWith(".tsv")) apporter(espaces, textes, readFileSync(premier, "utf8"));
else lister(espaces, textes, demandes);
