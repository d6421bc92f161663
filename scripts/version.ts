/**
 * What devices store belongs to a version: they install only a higher one, and read again only what their own version kept
 * of a form. `npm version` runs this, which notes what the new one stores.
 */

import { execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { argv } from "node:process";
import { fileURLToPath } from "node:url";
import { fichiersSource } from "./fichiers";

const COMMENTAIRES_ET_BLANCS = /\/\*[\s\S]*?\*\/|^\s*\/\/.*$|\s+/gm;

function empreinteStockage(): string {
  const formes = fichiersSource("src/core/data/documents")
    .map((fichier) => readFileSync(fichier, "utf8"))
    .filter((texte) => texte.includes('from "./formes"'));
  const stocke = [...formes, readFileSync("src/core/device/travail.ts", "utf8")].join("\n");
  return createHash("sha256").update(stocke.replace(COMMENTAIRES_ET_BLANCS, "")).digest("hex").slice(0, 12);
}

export function verifierVersion(): string[] {
  const { version, stockage } = JSON.parse(readFileSync("package.json", "utf8"));
  return stockage === empreinteStockage()
    ? []
    : [`What devices store has changed since ${version}: npm version patch --no-git-tag-version`];
}

if (argv[1] === fileURLToPath(import.meta.url))
  execFileSync("npm", ["pkg", "set", `stockage=${empreinteStockage()}`]);
