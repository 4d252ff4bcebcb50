/*
 * Maps language names to CodeMirror grammars that are imported only when a text needs them. Some
 * come from language packages and are called directly; the others are legacy stream modes, which
 * `stream` wraps into an extension. `loadCodeLanguage` is the way in: it looks in the cache,
 * starts the import if there is none, and hands out a promise that resolves to a list even when
 * the import fails.
 */
import type { LanguageSupport, StreamParser } from "@codemirror/language";
import type { Extension } from "@codemirror/state";

/**
 * Four entries share this one package and differ only in the syntax that they switch on.
 */
const javascript = async (options: { jsx?: boolean; typescript?: boolean }): Promise<LanguageSupport> =>
  (await import("@codemirror/lang-javascript")).javascript(options);

/**
 * Fetches the wrapper and the mode side by side, as neither needs the other until both are there.
 */
async function stream(load: () => Promise<StreamParser<unknown>>): Promise<Extension> {
  const [{ StreamLanguage }, mode] = await Promise.all([import("@codemirror/language"), load()]);
  return StreamLanguage.define(mode);
}

/**
 * Each entry is a function, so listing a grammar here fetches nothing. `satisfies` checks the
 * entries but keeps their exact keys, from which `GrammarName` is derived; a type annotation with
 * `Record<string, ...>` would widen that to any string.
 */
const GRAMMARS = {
  python: async () => (await import("@codemirror/lang-python")).python(),
  javascript: () => javascript({}),
  jsx: () => javascript({ jsx: true }),
  typescript: () => javascript({ typescript: true }),
  tsx: () => javascript({ jsx: true, typescript: true }),
  json: async () => (await import("@codemirror/lang-json")).json(),
  markdown: async () => (await import("@codemirror/lang-markdown")).markdown(),
  html: async () => (await import("@codemirror/lang-html")).html(),
  css: async () => (await import("@codemirror/lang-css")).css(),
  cpp: async () => (await import("@codemirror/lang-cpp")).cpp(),
  rust: async () => (await import("@codemirror/lang-rust")).rust(),
  java: async () => (await import("@codemirror/lang-java")).java(),
  go: async () => (await import("@codemirror/lang-go")).go(),
  sql: async () => (await import("@codemirror/lang-sql")).sql(),
  yaml: async () => (await import("@codemirror/lang-yaml")).yaml(),
  julia: () => stream(async () => (await import("@codemirror/legacy-modes/mode/julia")).julia),
  r: () => stream(async () => (await import("@codemirror/legacy-modes/mode/r")).r),
  shell: () => stream(async () => (await import("@codemirror/legacy-modes/mode/shell")).shell),
  // The export's spelling differs from the key, as it does for `dockerfile`.
  powershell: () => stream(async () => (await import("@codemirror/legacy-modes/mode/powershell")).powerShell),
  toml: () => stream(async () => (await import("@codemirror/legacy-modes/mode/toml")).toml),
  fortran: () => stream(async () => (await import("@codemirror/legacy-modes/mode/fortran")).fortran),
  octave: () => stream(async () => (await import("@codemirror/legacy-modes/mode/octave")).octave),
  mathematica: () =>
    stream(async () => (await import("@codemirror/legacy-modes/mode/mathematica")).mathematica),
  // This and the next two are separate exports of one module.
  csharp: () => stream(async () => (await import("@codemirror/legacy-modes/mode/clike")).csharp),
  kotlin: () => stream(async () => (await import("@codemirror/legacy-modes/mode/clike")).kotlin),
  scala: () => stream(async () => (await import("@codemirror/legacy-modes/mode/clike")).scala),
  lua: () => stream(async () => (await import("@codemirror/legacy-modes/mode/lua")).lua),
  perl: () => stream(async () => (await import("@codemirror/legacy-modes/mode/perl")).perl),
  ruby: () => stream(async () => (await import("@codemirror/legacy-modes/mode/ruby")).ruby),
  swift: () => stream(async () => (await import("@codemirror/legacy-modes/mode/swift")).swift),
  haskell: () => stream(async () => (await import("@codemirror/legacy-modes/mode/haskell")).haskell),
  cmake: () => stream(async () => (await import("@codemirror/legacy-modes/mode/cmake")).cmake),
  dockerfile: () => stream(async () => (await import("@codemirror/legacy-modes/mode/dockerfile")).dockerFile),
  // The LaTeX grammar is the mode named `stex`.
  latex: () => stream(async () => (await import("@codemirror/legacy-modes/mode/stex")).stex),
} satisfies Record<string, () => Promise<Extension>>;

export type GrammarName = keyof typeof GRAMMARS;

/**
 * Holds promises rather than finished grammars, so editors that ask while a grammar is still
 * loading share one import. Later requests also get the identical array, which matters to
 * `CodeEditor`, as it compares its extensions by identity.
 */
const loaded = new Map<GrammarName, Promise<readonly Extension[]>>();

/**
 * The extensions that colour and structure text of a language, fetched on first use and shared by all
 * editors. An empty list is plain text; so is a grammar that could not be loaded, until the next request.
 */
export function loadCodeLanguage(name: GrammarName | undefined): Promise<readonly Extension[]> {
  if (!name) return Promise.resolve([]);
  const known = loaded.get(name);
  if (known) return known;
  // Both outcomes are handled here, so callers need no error handling for a grammar that fails.
  const loading = GRAMMARS[name]().then(
    (extension) => [extension],
    (error: unknown) => {
      console.warn(`[editor] grammar "${name}" failed to load; showing plain text`, error);
      // Forgets the failure so that the next request tries again. Callers already waiting on this
      // promise get the empty list.
      loaded.delete(name);
      return [];
    },
  );
  // Runs before either handler above, since promise handlers do not run until the current code is
  // done; a failed entry is therefore stored first and then deleted, not the other way round.
  loaded.set(name, loading);
  return loading;
}
