import { availableParallelism } from "node:os";
import { defineConfig } from "vitest/config";
import { BaseSequencer, type TestSpecification } from "vitest/node";
import { bibliothequeBases } from "./scripts/bibliothequeBases.ts";
import { cataloguesEnDeux } from "./scripts/catalogues.ts";

/** The longest first: begun last, they would keep everybody waiting for one or two of them. */
const LONGS = [
  "tests/saisies",
  "tests/ecrans",
  "tests/demo",
  "tests/blocs",
  "tests/entree",
  "tests/soiree",
  "tests/coupures",
  "tests/langue",
  "commerce/absences",
  "commerce/ateliers",
  "commerce/boutiques",
  "commerce/tables",
  "demo/documentsRecus",
  "replication/avantEcrans",
];

class LongsDabord extends BaseSequencer {
  override async sort(fichiers: TestSpecification[]) {
    const rang = ({ moduleId }: TestSpecification) => {
      const place = LONGS.findIndex((long) => moduleId.endsWith(`/${long}.test.ts`));
      return place < 0 ? LONGS.length : place;
    };
    return (await super.sort(fichiers)).sort((a, b) => rang(a) - rang(b));
  }
}

export default defineConfig({
  plugins: [bibliothequeBases, cataloguesEnDeux()],
  resolve: { tsconfigPaths: true },
  test: {
    // Timing depends on the machine. What needed its second try is named at the end of `npm test`.
    retry: 1,
    // A loaded machine is slow, not wrong.
    expect: { poll: { timeout: 20_000 } },
    testTimeout: 300_000,
    hookTimeout: 120_000,
    sequence: { sequencer: LongsDabord },
    projects: [
      {
        extends: true,
        test: {
          name: "unites",
          include: ["{src,server,scripts}/**/*.test.{ts,tsx}"],
          environment: "node",
          // As the application is built with it.
          server: { deps: { inline: ["pouchdb-browser"] } },
        },
      },
      {
        extends: true,
        test: {
          name: "parcours",
          include: ["tests/**/*.test.ts"],
          globalSetup: "tests/outils/construire.ts",
          // Each of them has a browser beside it.
          maxWorkers: Math.max(3, Math.floor(availableParallelism() / 2)),
        },
      },
    ],
  },
});
