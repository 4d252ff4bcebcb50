import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { readdirSync, readFileSync } from "node:fs";
import { defineConfig, type Plugin } from "vite";

/** The PDF engine's worker, and the fonts, decoders and tables that it loads when a document needs them. */
function pdfEngineFiles(): Plugin {
  const engine = new URL("node_modules/pdfjs-dist/", import.meta.url);
  return {
    name: "pdf-engine-files",
    apply: "build",
    generateBundle() {
      const emit = (fileName: string, from: string): void => {
        const source = readFileSync(new URL(from, engine));
        this.emitFile({ type: "asset", fileName: `pdf-engine/${fileName}`, source });
      };
      emit("pdf.worker.min.mjs", "build/pdf.worker.min.mjs");
      for (const folder of ["cmaps", "standard_fonts", "wasm", "iccs"]) {
        for (const name of readdirSync(new URL(folder, engine)))
          emit(`${folder}/${name}`, `${folder}/${name}`);
      }
    },
  };
}

export default defineConfig({
  root: "interface",
  base: "./",
  plugins: [react(), tailwindcss(), pdfEngineFiles()],
  worker: { format: "es" },
  build: {
    outDir: "../dist/interface",
    emptyOutDir: true,
    target: "es2023",
    // The page's policy allows no inline data in scripts, and small files load from this computer.
    assetsInlineLimit: 0,
    modulePreload: { polyfill: false },
    chunkSizeWarningLimit: 4000,
  },
});
