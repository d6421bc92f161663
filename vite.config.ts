import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { defineConfig, type Plugin } from "vite";

/** In the built page no script runs but the application's own files, whatever a text or a picture brings along. */
const scriptsDeLaPage: Plugin = {
  name: "scripts-de-la-page",
  apply: "build",
  transformIndexHtml: () => [
    {
      tag: "meta",
      attrs: {
        "http-equiv": "Content-Security-Policy",
        content: "script-src 'self'; object-src 'none'; base-uri 'none'",
      },
      injectTo: "head-prepend",
    },
  ],
};

export default defineConfig({
  plugins: [react(), tailwindcss(), scriptsDeLaPage],
  resolve: { tsconfigPaths: true },
  define: { global: "globalThis" },
  build: {
    target: "es2022",
    manifest: true,
    chunkSizeWarningLimit: 1500,
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            // One request for the 43 catalogues of a language.
            {
              debugName: "catalogues",
              name: (module) => /\/src\/locales\/(\w+)\//.exec(module)?.[1] ?? null,
              test: /\/src\/locales\//,
              includeDependenciesRecursively: false,
            },
          ],
        },
      },
    },
  },
});
