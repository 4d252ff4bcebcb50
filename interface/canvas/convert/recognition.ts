/*
 * Turns a model's answer into Markdown and its engine string into a name for messages. An answer
 * that is not mixed becomes one display formula, and a mixed one becomes its notes followed by its
 * blocks in the order given.
 */
import type { RecognizedInk } from "../../../bridge/notebooks";

/** What a model has read, as the Markdown of a text block. Empty when it read nothing. */
export function recognitionToMarkdown(data: RecognizedInk | undefined): string {
  if (!data) return "";
  if (!data.isMixed || !Array.isArray(data.semanticBlocks)) return displayMath(data.latex);
  const notes = (data.directives ?? [])
    .map((directive) => directive.text?.trim())
    .filter(Boolean)
    .map((text) => `> **ink note:** ${text}`);
  const blocks = data.semanticBlocks.map(({ type, latex, text, level = 1 }) => {
    // An equation without latex falls through and is kept as plain words if it has text.
    if (type === "equation" && latex) return displayMath(latex);
    const words = text?.trim() ?? "";
    if (type !== "heading" || words === "") return words;
    // Headings come out as two or three hashes: level 1 gives ##, and level 2 or higher gives ###.
    return `${"#".repeat(Math.min(2, Math.max(1, level)) + 1)} ${words}`;
  });
  // Empty parts are dropped before joining, so blank blocks leave no extra empty lines.
  return [notes.join("\n"), ...blocks].filter(Boolean).join("\n\n");
}

function displayMath(latex: string | undefined): string {
  const source = latex?.trim() ?? "";
  // An empty source is returned as it is, so that no empty pair of $$ reaches the page.
  return source && `$$\n${source}\n$$`;
}

/**
 * The first match wins, so the order matters: a string with both "google" and "gemma" in it gets
 * the first name.
 */
const ENGINES: [part: string, name: string][] = [
  ["google", "Google Gemini"],
  ["anthropic", "Claude"],
  ["openai", "OpenAI"],
  ["gemma", "On-device Gemma"],
];

/** How a message names what has read the ink. */
export function engineName(engine: string | undefined): string {
  if (!engine) return "PC Engine";
  return ENGINES.find(([part]) => engine.toLowerCase().includes(part))?.[1] ?? "Cloud Vision";
}
