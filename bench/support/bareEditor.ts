/*
 * Bundles a small CodeMirror editor in memory and starts it on an empty page with the given text,
 * as a baseline for an editor inside an application.
 */
import type { Page } from "@playwright/test";
import { build } from "esbuild";

const SOURCE = `
import { python } from "@codemirror/lang-python";
import { basicSetup, EditorView } from "codemirror";
globalThis.openEditor = (doc) => {
  const size = EditorView.theme({ "&": { height: "760px", width: "700px" } });
  new EditorView({ doc, parent: document.body, extensions: [basicSetup, python(), size] }).focus();
};`;

/** The editor component with a grammar and its own basic set-up, on a page with nothing else. */
export async function openBareEditor(page: Page, text: string): Promise<void> {
  // The source has no file of its own, so resolveDir says where its imports are looked up: from
  // the folder the benchmarks run in. Without write: false the outputFiles would not be handed
  // back.
  const { outputFiles } = await build({
    stdin: { contents: SOURCE, resolveDir: process.cwd() },
    bundle: true,
    minify: true,
    write: false,
  });
  await page.setContent("<!doctype html><body></body>");
  await page.addScriptTag({ content: outputFiles[0]!.text });
  await page.evaluate((doc) => {
    (globalThis as unknown as { openEditor(doc: string): void }).openEditor(doc);
  }, text);
}
