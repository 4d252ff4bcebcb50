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

/** Longer code stays plain: colours are not worth holding the page for. */
const LONGEST = 50_000;

/** The code in coloured stretches, or null when no grammar has this name. */
export async function highlightCode(code: string, language: string): Promise<CodeSpan[] | null> {
  const name = language.trim().toLowerCase().split(":")[0] ?? "";
  const parser = code.length > LONGEST ? null : await parserFor(name);
  if (!parser) return null;
  const { highlightCode: walk, tagHighlighter, tags } = await import("@lezer/highlight");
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
