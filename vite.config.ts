import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";

export default defineConfig({
  base: "./",
  plugins: [react(), tailwindcss()],
  resolve: { tsconfigPaths: true },
  define: { global: "globalThis" },
  build: { target: "es2022", manifest: true, chunkSizeWarningLimit: 1500 },
});
