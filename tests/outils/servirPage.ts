import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build, type PreviewOptions, preview } from "vite";

const RACINE = join(import.meta.dirname, "../..");

/** A page of the tests in one file: each of them opens it anew, and hundreds of modules take seconds. */
export async function servirPage(page: string, proxy?: PreviewOptions["proxy"]) {
  const outDir = mkdtempSync(join(tmpdir(), "mavek-page-"));
  const input = join(RACINE, page, "index.html");
  const options = { root: RACINE, logLevel: "error" } as const;
  await build({
    ...options,
    build: { outDir, rolldownOptions: { input, output: { codeSplitting: false } } },
  });
  const serveur = await preview({ ...options, build: { outDir }, preview: { port: 4510, proxy } });
  return {
    adresse: `${serveur.resolvedUrls?.local[0]}${page}/`,
    async fermer() {
      await serveur.close();
      rmSync(outDir, { recursive: true, force: true });
    },
  };
}
