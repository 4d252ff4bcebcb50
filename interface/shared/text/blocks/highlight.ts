import type { Parser } from "@lezer/common";
import { languageForExtension, loadCodeLanguage, type GrammarName } from "../../editor/languages";

/** A stretch of code with the classes of its colour. */
export interface CodeSpan {
  text: string;
  look: string;
}

/** Names that stand at fences besides those of files' endings. */
const NAMES: Record<string, GrammarName> = {
  python: "python",
  javascript: "javascript",
  typescript: "typescript",
  bash: "shell",
  shell: "shell",
  zsh: "shell",
  latex: "latex",
  "c++": "cpp",
  julia: "julia",
  xml: "html",
  markdown: "markdown",
  rust: "rust",
  fortran: "fortran",
  matlab: "octave",
  mathematica: "mathematica",
};

/** The grammar is the code editor's. It is either a language or comes with support for one. */
async function parserFor(name: string): Promise<Parser | null> {
  const [extension] = await loadCodeLanguage(NAMES[name] ?? languageForExtension(name).grammar);
  const { parser, language } = (extension ?? {}) as { parser?: Parser; language?: { parser: Parser } };
  return language?.parser ?? parser ?? null;
}

/** Gives the code in coloured stretches, with each line break as one of its own. */
export type Colouring = (code: string) => CodeSpan[];

/** By the name at the fence; null where no grammar has it. */
const loaded = new Map<string, Colouring | null>();

/** The colouring for a language, undefined until `loadColouring` has been there. */
export function loadedColouring(language: string): Colouring | null | undefined {
  return loaded.get(nameOf(language));
}

export async function loadColouring(language: string): Promise<Colouring | null> {
  const name = nameOf(language);
  const parser = await parserFor(name);
  const colouring = parser && (await colouringWith(parser));
  loaded.set(name, colouring);
  return colouring;
}

function nameOf(language: string): string {
  return language.trim().toLowerCase().split(":")[0] ?? "";
}

async function colouringWith(parser: Parser): Promise<Colouring> {
  const { highlightCode, tagHighlighter, tags } = await import("@lezer/highlight");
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
    {
      tag: [tags.tagName, tags.macroName, tags.heading, tags.standard(tags.variableName)],
      class: "text-emerald-300",
    },
    { tag: [tags.attributeName, tags.propertyName], class: "text-teal-200" },
  ]);
  return (code) => {
    const spans: CodeSpan[] = [];
    highlightCode(
      code,
      parser.parse(code),
      highlighter,
      (text, look) => spans.push({ text, look }),
      () => spans.push({ text: "\n", look: "" }),
    );
    return spans;
  };
}
