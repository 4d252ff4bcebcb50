/*
 * Builds a Markdown quote for the chat: where the lines come from, then the text in a code fence.
 */
import { relativeTo } from "../../../bridge/rules/paths";
import { formatMention } from "../../shared/chat/mention";
import type { GrammarName } from "../../shared/editor/languages";
import type { LineSpan } from "./lines";

interface Quote {
  filePath?: string;
  projectDir?: string;
  title: string;
  lines: LineSpan;
  grammar?: GrammarName;
  /** The file on the disk is not what is quoted. */
  unsaved: boolean;
  text: string;
}

/**
 * Only grammars whose fence tag differs from their name; others use the name itself.
 */
const TAGS: Partial<Record<GrammarName, string>> = {
  jsx: "javascript",
  tsx: "typescript",
  shell: "bash",
  octave: "matlab",
};

/** Lines of a file for the chat, with a word on where they come from. */
export function formatChatQuote({
  filePath,
  projectDir,
  title,
  lines,
  grammar,
  unsaved,
  text,
}: Quote): string {
  const { first, last } = lines;
  const which = first === last ? `line ${first}` : `lines ${first}-${last}`;
  // A buffer without a path is already called unsaved by placeOf.
  const note = filePath && unsaved ? " (edited, not saved: the file on disk differs)" : "";
  const body = text.replaceAll(/\r\n?/g, "\n").replace(/\n+$/, "");
  // The fence must be longer than the longest run of backticks inside, or the text would close it
  // early: a run of 3 gives 4, and none gives 3.
  const runs = [...body.matchAll(/`+/g)].map(([ticks]) => ticks.length);
  const fence = "`".repeat(runs.reduce((most, run) => Math.max(most, run + 1), 3));
  const tag = grammar ? (TAGS[grammar] ?? grammar) : "";
  return `From ${placeOf(filePath, projectDir, title)}, ${which}${note}:\n\n${fence}${tag}\n${body}\n${fence}`;
}

function placeOf(filePath: string | undefined, projectDir: string | undefined, title: string): string {
  if (!filePath) return `the unsaved buffer ${title}`;
  // Without a relative path the full one is used, with forward slashes.
  const relative = projectDir ? relativeTo(projectDir, filePath) : null;
  return relative ? formatMention(relative) : filePath.replaceAll("\\", "/").replace(/\/+$/, "");
}
