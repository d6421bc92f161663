/**
 * The translations of the interface.
 *   npm run texts                     what they lack, and what is wrong with them
 *   npm run texts -- src/screens/sale the texts of some folders that lack a translation, as a table to fill
 *   npm run texts -- lot.tsv          brings a filled table into the catalogues
 */

import { readFileSync } from "node:fs";
import { type Espaces, ecrireEspaces, GABARITS, LANGUES, lireEspaces, type Traductions } from "./catalogues";
import { fichiersApplication, lireFichier, type TextesSource } from "./textesSource";
import { doutesTextes, fautesTextes } from "./verifierTextes";

/** Catalogue of a text by the folder that says it; one that several say is in `commun`. */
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
  [/^/, "application"],
];

/** What the servers send, which the code never says itself. */
const RECUS = /^(serveur(Messages|Validation)?|journal)(\.gabarits)?$|\.gabarits$/;

/** These translate what a server sent, a document holds, or their own arguments. */
const SANS_LITTERAL =
  /^(core\/(i18n\/traduire|settings\/formats|data\/replication\/refus|device\/(appelServeur|relais))|devices\/hosts\/serveurLocal|dialogs\/payments\/PanneauDemandeMomo|screens\/management\/(OngletJournal|texteJournal))\.tsx?$/;

interface Emploi {
  lieu: string;
  fichiers: string[];
  espace: string;
}

function emplois(sources: ReadonlyMap<string, TextesSource>): Map<string, Emploi> {
  const trouves = new Map<string, Emploi>();
  for (const [fichier, { textes, stockes }] of sources) {
    const propre = ESPACES.find(([motif]) => motif.test(fichier))?.[1] as string;
    for (const [texte, ligne] of textes) {
      const emploi = trouves.get(texte) ?? { lieu: `${fichier}:${ligne}`, fichiers: [], espace: propre };
      emploi.fichiers.push(fichier);
      if (stockes.has(texte)) emploi.espace = `journal${GABARITS}`;
      else if (texte.includes("¦")) emploi.espace = "contextes";
      else if (emploi.espace !== propre) emploi.espace = "commun";
      trouves.set(texte, emploi);
    }
  }
  return trouves;
}

const estTraduit = (espaces: Espaces, texte: string) =>
  [...espaces.values()].some((textes) => textes.has(texte));

const COLONNES = ["espace", "fr", ...LANGUES, "lieu"];

function lister(espaces: Espaces, textes: ReadonlyMap<string, Emploi>, dossiers: readonly string[]) {
  const voulus = dossiers.map((dossier) => dossier.replace(/^src\/|\/$/g, ""));
  console.log(COLONNES.join("\t"));
  for (const [texte, { espace, lieu, fichiers }] of textes)
    if (!estTraduit(espaces, texte) && fichiers.some((f) => voulus.some((dossier) => f.startsWith(dossier))))
      console.log([espace, texte, "", "", "", lieu].join("\t"));
}

/** Rows that are not filled in every language wait. A text that stands in several catalogues changes in all of them. */
function apporter(espaces: Espaces, textes: ReadonlyMap<string, Emploi>, table: string) {
  let [apportes, incomplets] = [0, 0];
  for (const ligne of table.split(/\r?\n/).slice(1)) {
    const [espace = "", francais = "", en = "", es = "", pt = ""] = ligne.split("\t");
    const entrees = espaces.get(espace);
    if (!francais) continue;
    if (!entrees) throw new Error(`No catalogue is called ${JSON.stringify(espace)}.`);
    if (!en || !es || !pt) {
      incomplets++;
      continue;
    }
    const traductions: Traductions = { en, es, pt };
    entrees.set(francais, traductions);
    if (!espace.endsWith(GABARITS))
      for (const [nom, autres] of espaces)
        if (!nom.endsWith(GABARITS) && autres.has(francais)) autres.set(francais, traductions);
    apportes++;
  }
  for (const [espace, entrees] of espaces)
    for (const francais of entrees.keys())
      if (!RECUS.test(espace) && !textes.has(francais)) entrees.delete(francais);
  ecrireEspaces(espaces);
  console.log(`${apportes} texts are in, ${incomplets} wait for a language.`);
}

function rapporter(
  espaces: Espaces,
  textes: ReadonlyMap<string, Emploi>,
  sources: Map<string, TextesSource>,
) {
  const manquants = [...textes].filter(([texte]) => !estTraduit(espaces, texte));
  const inutiles = [...espaces].flatMap(([espace, entrees]) =>
    RECUS.test(espace)
      ? []
      : [...entrees.keys()]
          .filter((cle) => !textes.has(cle))
          .map((cle) => `${espace} ${JSON.stringify(cle)}`),
  );
  const moities = [...sources].flatMap(([fichier, { pluriels }]) =>
    pluriels
      .filter(([un, plusieurs]) => estTraduit(espaces, un) !== estTraduit(espaces, plusieurs))
      .map((paire) => `${fichier}: ${paire.map((cle) => JSON.stringify(cle)).join(" and ")}`),
  );
  const indirects = [...sources].flatMap(([fichier, { sansLitteral }]) =>
    SANS_LITTERAL.test(fichier) ? [] : sansLitteral.map((ligne) => `${fichier}:${ligne}`),
  );
  const parties: [string, string[]][] = [
    ["without a translation", manquants.map(([texte, { lieu }]) => `${lieu}  ${JSON.stringify(texte)}`)],
    ["that no code says", inutiles],
    ["of which one half is translated", moities],
    ["that reach a translation call by a helper, or filled already", indirects],
    ["that are wrong", fautesTextes(espaces)],
    ["to look at", doutesTextes(espaces)],
  ];
  for (const [quoi, lignes] of parties) {
    if (lignes.length) console.log(`\nTexts ${quoi}:\n  ${lignes.join("\n  ")}`);
  }
  console.log(`\nOf ${textes.size} texts:`);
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
