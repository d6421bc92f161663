import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";

export default defineConfig({
  plugins: [react(), tailwindcss()],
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
