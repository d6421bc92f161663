/**
 * The translations of the interface.
 *   npm run texts                     what they lack, and what is wrong with them
 *   npm run -s texts -- src/screens/sale > lot.tsv
 *                                     the texts of some folders that lack a translation, as a table to fill
 *   npm run texts -- lot.tsv          brings a filled table into the catalogues
 */

import { readFileSync } from "node:fs";
import { type Espaces, ecrireEspaces, GABARITS, LANGUES, lireEspaces, type Traductions } from "./catalogues";
import { type Emploi, inutilises, lacunesTextes, lireEmplois, sansTraduction } from "./emploisTextes";
import { doutesTextes, fautesTextes } from "./verifierTextes";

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

function rapporter(espaces: Espaces) {
  const parties: [string, string[]][] = [
    ...lacunesTextes(espaces, lectures),
    ["that are wrong", fautesTextes(espaces)],
    ["to look at", doutesTextes(espaces)],
  ];
  for (const [quoi, lignes] of parties) {
    if (lignes.length) console.log(`\nTexts ${quoi}:\n  ${lignes.join("\n  ")}`);
  }
  console.log(`\nOf ${lectures.textes.length} texts:`);
  for (const [quoi, lignes] of parties) console.log(`${String(lignes.length).padStart(6)} ${quoi}`);
}

// `npm run texts | head` closes the pipe early.
process.stdout.on("error", () => process.exit());
const demandes = process.argv.slice(2);
const espaces = lireEspaces();
const lectures = lireEmplois();
const [premier] = demandes;
if (!premier) rapporter(espaces);
else if (premier.endsWith(".tsv")) apporter(espaces, lectures.textes, readFileSync(premier, "utf8"));
else lister(espaces, lectures.textes, demandes);
