import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "vite";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    /** Folder of the built application. */
    application: string;
  }
}

/** Before the journeys: the application as it stands, in a folder of this run that no other build touches. */
export default async function construire({ provide }: TestProject) {
  const dossier = mkdtempSync(join(tmpdir(), "mavek-parcours-"));
  await build({
    root: join(import.meta.dirname, "../.."),
    logLevel: "error",
    build: { outDir: dossier },
  });
  provide("application", dossier);
  return () => rmSync(dossier, { recursive: true, force: true });
}
