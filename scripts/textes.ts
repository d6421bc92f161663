/** Lists the French texts of the code that have no translation, by language. `npm run texts -- en` keeps one language. */
import { readdirSync, readFileSync } from "node:fs";
import { join, relative } from "node:path";
import { type ESTree, parseSync, Visitor } from "vite";
import { fichiersSource } from "./fichiers";

const RACINE = join(import.meta.dirname, "..");
const LANGUES = ["en", "es", "pt"];
/** Which arguments of a call are French texts. */
const APPELS: Record<string, number[]> = { traduire: [0], traduirePluriel: [1, 2], ErreurApi: [2] };

/** The literals that an expression can give; a text that comes from elsewhere gives none. */
function litteraux(expression: ESTree.Node | undefined): string[] {
  switch (expression?.type) {
    case "Literal":
      return typeof expression.value === "string" ? [expression.value] : [];
    case "TemplateLiteral":
      return expression.expressions.length ? [] : [expression.quasis[0]?.value.cooked ?? ""];
    case "ConditionalExpression":
      return [...litteraux(expression.consequent), ...litteraux(expression.alternate)];
    case "LogicalExpression":
      return [...litteraux(expression.left), ...litteraux(expression.right)];
    default:
      return [];
  }
}

/** Each French text that a source passes to the translation calls, with the line of its first use. */
export function textesDe(nomFichier: string, source: string): Map<string, number> {
  const textes = new Map<string, number>();
  const { program } = parseSync(nomFichier, source);
  const noter = ({ callee, arguments: valeurs, start }: ESTree.CallExpression | ESTree.NewExpression) => {
    if (callee.type !== "Identifier") return;
    for (const rang of APPELS[callee.name] ?? [])
      for (const texte of litteraux(valeurs[rang]))
        if (!textes.has(texte)) textes.set(texte, source.slice(0, start).split("\n").length);
  };
  new Visitor({ CallExpression: noter, NewExpression: noter }).visit(program);
  return textes;
}

async function dictionnaire(langue: string): Promise<Set<string>> {
  const dossier = join(RACINE, "src/locales", langue);
  const catalogues = await Promise.all(readdirSync(dossier).map((nom) => import(join(dossier, nom))));
  return new Set(catalogues.flatMap((catalogue) => Object.keys(catalogue.default)));
}

async function lister(langues: string[]) {
  const emplois = new Map<string, string>();
  for (const fichier of fichiersSource(join(RACINE, "src")).filter((f) => !f.includes(".test.")))
    for (const [texte, ligne] of textesDe(fichier, readFileSync(fichier, "utf8")))
      if (!emplois.has(texte)) emplois.set(texte, `${relative(RACINE, fichier)}:${ligne}`);
  for (const langue of langues) {
    const traduits = await dictionnaire(langue);
    const manquants = [...emplois].filter(([texte]) => !traduits.has(texte));
    console.log(`\n${langue}: ${manquants.length} of ${emplois.size} texts lack a translation`);
    for (const [texte, lieu] of manquants) console.log(`  ${lieu}  ${JSON.stringify(texte)}`);
  }
}

if (import.meta.filename === process.argv[1]) {
  // `npm run texts | head` closes the pipe early.
  process.stdout.on("error", () => process.exit());
  const choisies = LANGUES.filter((langue) => process.argv.includes(langue));
  await lister(choisies.length ? choisies : LANGUES);
}
