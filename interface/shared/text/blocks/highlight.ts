import type { StreamParser } from "@codemirror/language";
import type { Parser } from "@lezer/common";

/** A stretch of code with the classes of its colour. */
export interface CodeSpan {
  text: string;
  look: string;
}

const GRAMMAR_NAMES: Record<string, string> = {
  py: "python",
  js: "javascript",
  ts: "typescript",
  sh: "bash",
  shell: "bash",
  zsh: "bash",
  tex: "latex",
  "c++": "cpp",
  jl: "julia",
  html: "markup",
  xml: "markup",
  md: "markdown",
};

/** Grammars come with the code editor's languages and load when a text first shows their code. */
const GRAMMARS: Record<string, () => Promise<Parser>> = {
  python: async () => (await import("@codemirror/lang-python")).pythonLanguage.parser,
  javascript: async () => (await import("@codemirror/lang-javascript")).jsxLanguage.parser,
  typescript: async () => (await import("@codemirror/lang-javascript")).tsxLanguage.parser,
  json: async () => (await import("@codemirror/lang-json")).jsonLanguage.parser,
  c: async () => (await import("@codemirror/lang-cpp")).cppLanguage.parser,
  cpp: async () => (await import("@codemirror/lang-cpp")).cppLanguage.parser,
  css: async () => (await import("@codemirror/lang-css")).cssLanguage.parser,
  markup: async () => (await import("@codemirror/lang-html")).htmlLanguage.parser,
  markdown: async () => (await import("@codemirror/lang-markdown")).markdownLanguage.parser,
  bash: () => streamed(async () => (await import("@codemirror/legacy-modes/mode/shell")).shell),
  latex: () => streamed(async () => (await import("@codemirror/legacy-modes/mode/stex")).stex),
  r: () => streamed(async () => (await import("@codemirror/legacy-modes/mode/r")).r),
  julia: () => streamed(async () => (await import("@codemirror/legacy-modes/mode/julia")).julia),
};

async function streamed(load: () => Promise<StreamParser<unknown>>): Promise<Parser> {
  const { StreamLanguage } = await import("@codemirror/language");
  return StreamLanguage.define(await load()).parser;
}

/** Longer code stays plain: colours are not worth holding the page for. */
const LONGEST = 50_000;

/** The code in coloured stretches, or null when no grammar has this name. */
export async function highlightCode(code: string, language: string): Promise<CodeSpan[] | null> {
  const name = language.trim().toLowerCase().split(":")[0] ?? "";
  const grammar = GRAMMARS[GRAMMAR_NAMES[name] ?? name];
  if (!grammar || code.length > LONGEST) return null;
  const [parser, { highlightCode: walk, tagHighlighter, tags }] = await Promise.all([
    grammar(),
    import("@lezer/highlight"),
  ]);
  const highlighter = tagHighlighter([
    { tag: [tags.keyword, tags.operatorKeyword, tags.modifier], class: "text-violet-300" },
    { tag: [tags.string, tags.special(tags.string), tags.regexp], class: "text-amber-200" },
    { tag: [tags.number, tags.bool, tags.null, tags.atom], class: "text-orange-300" },
    { tag: tags.comment, class: "text-stone-400 italic" },
    {
      tag: [
        tags.function(tags.variableName),
        tags.function(tags.propertyName),
        tags.className,
        tags.typeName,
      ],
      class: "text-sky-300",
    },
    { tag: [tags.tagName, tags.heading, tags.standard(tags.variableName)], class: "text-emerald-300" },
    { tag: [tags.attributeName, tags.propertyName], class: "text-teal-200" },
  ]);
  const spans: CodeSpan[] = [];
  walk(
    code,
    parser.parse(code),
    highlighter,
    (text, look) => spans.push({ text, look }),
    () => spans.push({ text: "\n", look: "" }),
  );
  return spans;
}
