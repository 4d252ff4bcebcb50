/*
 * Checks the clipboard helpers against a faked bridge and navigator: text falls back from the host
 * to the page, and a failed PDF copy gives its reason.
 */
import { afterEach, expect, it, vi } from "vitest";
import { copyPdfFile, copyText } from "./clipboard";

afterEach(() => {
  globalThis.desktopBridge = undefined;
  vi.unstubAllGlobals();
});

// In the first row the page refuses, so it passes only through the host.
it.each([
  { host: async () => true, page: false, reached: true },
  { host: () => Promise.reject(new Error("No display")), page: true, reached: true },
  { host: () => Promise.reject(new Error("No display")), page: false, reached: false },
])("copies through the host or the page: $reached", async ({ host, page, reached }) => {
  globalThis.desktopBridge = { copyToClipboard: host };
  const writeText = async (): Promise<void> => {
    if (!page) throw new Error("Not allowed");
  };
  vi.stubGlobal("navigator", { clipboard: { writeText } });
  expect(await copyText("x")).toBe(reached);
});

it("says why a PDF did not reach the clipboard", async () => {
  expect(await copyPdfFile("/p/a.pdf")).toMatchObject({ ok: false });
  // The `missing` flag outranks the host's own error text, so "Gone." is not in the answer.
  globalThis.desktopBridge = {
    copyPdfToClipboard: async () => ({ success: false, error: "Gone.", missing: true }),
  };
  expect(await copyPdfFile("/p/a.pdf")).toEqual({ ok: false, error: "the PDF does not exist yet" });
});
