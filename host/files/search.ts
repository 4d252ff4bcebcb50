/*
 * Ranks the files of a tree that was already read by their names and paths, not their contents.
 * Query, names and paths are all lowercased before `scoreOf` compares them, and a score of 0 drops
 * a file.
 */
import type { FileMatch, FileTreeNode } from "../../bridge/files";
import { relativeTo } from "../../bridge/rules/paths";
import { filesOf } from "./tree";

const DOCUMENTS = /\.(pdf|md|tex|rnb|ipynb|py|txt|csv|docx?)$/i;

/** The files that fit a query best. Every word must occur; names count more than folders. */
export function searchFiles(
  nodes: FileTreeNode[],
  folder: string,
  query: string,
  limit: number,
): { files: FileMatch[]; matched: number; showing: number; truncated: boolean } {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  const scored: { file: FileMatch; score: number }[] = [];
  for (const node of filesOf(nodes)) {
    const relative = relativeTo(folder, node.path) ?? node.name;
    const score = scoreOf(node.name.toLowerCase(), relative.toLowerCase(), words);
    if (score > 0) scored.push({ file: { name: node.name, path: relative, abs: node.path }, score });
  }
  // At equal scores the shorter path comes first.
  scored.sort((a, b) => b.score - a.score || a.file.path.length - b.file.path.length);
  const files = scored.slice(0, Math.max(0, limit)).map((entry) => entry.file);
  return { files, matched: scored.length, showing: files.length, truncated: false };
}

/**
 * For "heat report", "reports/heat.md" gets 2 as a document, 8 for the start of its name and 1 for
 * its folder: 11.
 */
function scoreOf(name: string, relative: string, words: string[]): number {
  let score = DOCUMENTS.test(name) ? 2 : 1;
  // The lowest start is 0.5, still above 0, so an empty query matches every file.
  if (relative.startsWith("ai_workspace/")) score -= 0.5;
  for (const word of words) {
    if (name === word) score += 12;
    else if (name.startsWith(word)) score += 8;
    else if (name.includes(word)) score += 5;
    else if (relative.includes(word)) score += 1;
    else return 0;
  }
  return score;
}
