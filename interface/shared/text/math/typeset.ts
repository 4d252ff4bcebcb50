import type { KatexOptions } from "katex";
import { useSyncExternalStore } from "react";
import type katex from "./typesetter";
import { normalizeDisplayMath, stripLabelsAndTags } from "./displayMath";

const TYPESET_MACROS = {
  "\\iiiint": "\\int\\!\\!\\!\\int\\!\\!\\!\\int\\!\\!\\!\\int",
  "\\idotsint": "\\int\\!\\cdots\\!\\int",
  "\\eqref": "\\text{(#1)}",
  "\\ref": "\\text{#1}",
  "\\ensuremath": "#1",
  "\\bm": "\\boldsymbol{#1}",
};
const CACHE_SIZE = 4000;
const LINK = /^(https?|mailto)$/;

let typesetter: typeof katex | null = null;
let loading: Promise<void> | null = null;
const waiting = new Set<() => void>();

/** The typesetter and its fonts load with the first formula; `typesetCached` answers null until then. */
export function loadTypesetter(): Promise<void> {
  loading ??= import("./typesetter").then(
    (module) => {
      typesetter = module.default;
      loadFonts();
      for (const tell of waiting) tell();
    },
    (error: unknown) => {
      loading = null;
      throw error;
    },
  );
  return loading;
}

/** Those of most formulas. One that came with the first formula that needs it would lay out all others anew. */
function loadFonts(): void {
  if (typeof document === "undefined") return;
  for (const font of document.fonts) {
    if (/KaTeX_(Main|Math|Size|AMS)/.test(font.family)) font.load().catch(() => undefined);
  }
}

/** Whether formulas can be typeset now; asks for the typesetter when not. */
export function useTypesetter(): boolean {
  return useSyncExternalStore(subscribe, () => typesetter !== null);
}

function subscribe(tell: () => void): () => void {
  if (typesetter) return () => {};
  waiting.add(tell);
  loadTypesetter().catch((error: unknown) => console.error("[Markdown] The typesetter did not load.", error));
  return () => waiting.delete(tell);
}

/** Markup by mode and TeX; null for what cannot be typeset, so that it is tried only once. */
const cache = new Map<string, string | null>();

/** The typesetter's markup for a formula, or null when it cannot be typeset in any way known. */
export function typesetCached(tex: string, displayMode: boolean): string | null {
  if (!typesetter) return null;
  const key = `${displayMode ? "B" : "I"}:${tex}`;
  const known = cache.get(key);
  if (known !== undefined) return known;
  const markup = typesetSomehow(tex, displayMode);
  const oldest = cache.size >= CACHE_SIZE ? cache.keys().next().value : undefined;
  if (oldest !== undefined) cache.delete(oldest);
  cache.set(key, markup);
  return markup;
}

function typesetSomehow(tex: string, displayMode: boolean): string | null {
  const direct = typesetTex(tex, displayMode);
  if (direct !== null) return direct;
  const cleaned = withoutReferences(tex);
  const second = cleaned === tex ? null : typesetTex(cleaned, displayMode);
  if (second !== null) return second;
  const plain = displayMode ? normalizeDisplayMath(cleaned) : stripLabelsAndTags(cleaned);
  return plain === "" || plain === tex ? null : typesetTex(plain, displayMode);
}

/** Why a formula cannot be typeset, in the typesetter's words. */
export function typesettingProblem(tex: string, displayMode: boolean): string {
  try {
    typesetter?.renderToString(tex, optionsFor(displayMode));
    return "";
  } catch (error) {
    return (error instanceof Error && error.message) || "Invalid LaTeX";
  }
}

function typesetTex(tex: string, displayMode: boolean): string | null {
  try {
    return typesetter?.renderToString(tex, optionsFor(displayMode)) ?? null;
  } catch {
    return null;
  }
}

function optionsFor(displayMode: boolean): KatexOptions {
  return {
    displayMode,
    throwOnError: true,
    strict: false,
    trust: (context) =>
      (context.command === "\\href" || context.command === "\\url") && LINK.test(context.protocol ?? ""),
    // A copy, so that a definition inside one formula reaches no other.
    macros: { ...TYPESET_MACROS },
  };
}

function withoutReferences(tex: string): string {
  const escaped = (name: string): string => name.replace(/[_#&%$]/g, "\\$&");
  return tex
    .replace(/\\label\s*\{[^{}]*\}/g, "")
    .replace(/\\(?:nonumber|notag)(?![A-Za-z])/g, "")
    .replace(/\\(?:begin|end)\s*\{subequations\}/g, "")
    .replace(/\\eqref\s*\{([^{}]*)\}/g, (_, name: string) => `(\\text{${escaped(name)}})`)
    .replace(/\\ref\s*\{([^{}]*)\}/g, (_, name: string) => `\\text{${escaped(name)}}`);
}
