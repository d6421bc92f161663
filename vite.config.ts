import { createHash } from "node:crypto";
import { join, relative } from "node:path";
import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { defineConfig, type Plugin } from "vite";
import { bibliothequeBases } from "./scripts/bibliothequeBases.ts";
import { cataloguesEnDeux } from "./scripts/catalogues.ts";
import { melangesCouleurs } from "./scripts/melangesCouleurs.ts";
import { fichiersDuDebut, SOURCES } from "./scripts/textesSource.ts";

const empreinte = (script: string) => `'sha256-${createHash("sha256").update(script).digest("base64")}'`;

/**
 * In the built page no script runs but the application's own files and the few lines of `index.html`, whatever a text or
 * a picture brings along.
 */
const scriptsDeLaPage: Plugin = {
  name: "scripts-de-la-page",
  apply: "build",
  transformIndexHtml: {
    order: "post",
    handler(page) {
      const lignes = [...page.matchAll(/<script>(.*?)<\/script>/gs)].map(([, script = ""]) =>
        empreinte(script),
      );
      const sources = ["'self'", ...lignes].join(" ");
      return [
        {
          tag: "meta",
          attrs: {
            "http-equiv": "Content-Security-Policy",
            content: `script-src ${sources}; object-src 'none'; base-uri 'none'`,
          },
          injectTo: "head-prepend",
        },
      ];
    },
  },
};

const chargeur = join(import.meta.dirname, "src/core/device/fichiersApplication.ts");

/** In place of the bundler's own loader, which imports before the files are there. */
const fichiersAvantImport: Plugin = {
  name: "fichiers-avant-import",
  apply: "build",
  enforce: "pre",
  load: {
    filter: { id: /^\0vite\/preload-helper\.js$/ },
    handler: () => `
      import { importerAvecFichiers } from ${JSON.stringify(chargeur)};
      export const __vitePreload = importerAvecFichiers;
      export const __vitePreloadThunk = (...appel) => importerAvecFichiers(...appel).then((suite) => suite?.());
    `,
  },
};

let duDebut: Set<string> | undefined;

/** Another file that ran with them would translate its tables before its texts are there. */
function estDuDebut(module: string): boolean {
  duDebut ??= fichiersDuDebut();
  return duDebut.has(relative(SOURCES, module));
}

export default defineConfig({
  // Styles are fitted to old browsers once: at the end, for `build.target`.
  plugins: [
    react(),
    tailwindcss({ optimize: false }),
    bibliothequeBases,
    scriptsDeLaPage,
    fichiersAvantImport,
    cataloguesEnDeux(),
  ],
  optimizeDeps: { rolldownOptions: { plugins: [bibliothequeBases] } },
  css: { postcss: { plugins: [melangesCouleurs] } },
  resolve: { tsconfigPaths: true },
  define: { global: "globalThis" },
  build: {
    // The last web view of Windows 7 and 8, which many shops keep.
    target: "chrome109",
    manifest: true,
    // One sheet, which the page itself loads.
    cssCodeSplit: false,
    chunkSizeWarningLimit: 1500,
    rolldownOptions: {
      // What the PDF library would load to draw web pages, which nothing here asks of it.
      external: ["html2canvas", "dompurify", "canvg"],
      output: {
        codeSplitting: {
          groups: [
            // What starts the application, and can start it again after a cut, waits for nothing else.
            {
              name: "demarrage",
              tags: ["$initial"],
              test: /[\\/]src[\\/]|preload-helper/,
              includeDependenciesRecursively: false,
              priority: 2,
            },
            { name: "principal", test: estDuDebut, priority: 1 },
            // A screen would ask for some 200 small files otherwise.
            { name: "commun", test: /[\\/]src[\\/](?!locales)/, minShareCount: 5 },
            // What every screen needs and releases seldom change: the browser keeps it from one to the next.
            {
              name: "bibliotheques",
              test: /[\\/]node_modules[\\/](react|react-dom|react-router|scheduler|zustand|pouchdb-browser|spark-md5|vuvuzela|uuid|events)[\\/]/,
              priority: 3,
            },
            // Two requests for the 43 catalogues of a language.
            {
              debugName: "catalogues",
              name: (module) =>
                /\/src\/locales\/(\w+)\/\w+\.json(\?\w+)/.exec(module)?.slice(1).join("-").replace("?", "") ??
                null,
              test: /\/src\/locales\//,
              includeDependenciesRecursively: false,
            },
          ],
        },
      },
    },
  },
});
