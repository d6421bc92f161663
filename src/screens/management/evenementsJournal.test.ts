import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { EVENEMENTS_JOURNAL } from "./evenementsJournal";

test("every action that the writers name has its words in the journal", () => {
  const dossier = join(import.meta.dirname, "../../writers");
  const sources = readdirSync(dossier, { recursive: true, encoding: "utf8" }).filter((nom) =>
    /(?<!\.test|\.types)\.ts$/.test(nom),
  );
  const actions = new Set(
    sources.flatMap((nom) =>
      [...readFileSync(join(dossier, nom), "utf8").matchAll(/"([a-z_]+\.[a-zA-Z_]+)"/g)].map(([, a]) => a),
    ),
  );
  expect(actions).toContain("caisse.ouverture");
  expect([...actions].filter((action) => !action || !EVENEMENTS_JOURNAL[action])).toEqual([]);
});
