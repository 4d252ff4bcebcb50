/*
 * Picks an icon and a text colour for a folder from the words in its name. The lookup walks an
 * ordered table and takes the first entry that fits, so the table's order is part of the rule.
 */
import {
  BookOpen,
  ChartNoAxesColumn,
  Database,
  FileText,
  FlaskConical,
  Folder,
  LockKeyhole,
  Newspaper,
  Notebook,
  NotebookPen,
} from "lucide-react";
import type { ComponentType } from "react";
import { TexGlyph } from "../../shared/icons/TexGlyph";

type Icon = ComponentType<{ size?: number; className?: string }>;

export interface FolderStyle {
  icon: Icon;
  colour: string;
}

/** The first word that occurs in a folder's name decides. */
const STYLES: [words: string[], icon: Icon, colour: string][] = [
  [["latex"], TexGlyph, "text-emerald-600"],
  [["notebook"], Notebook, "text-violet-600"],
  [["literature"], Notebook, "text-emerald-700"],
  [["paper"], FileText, "text-emerald-600"],
  [["data"], Database, "text-slate-900"],
  [["experiment"], FlaskConical, "text-rose-500"],
  [["markdown", "work", "draft", "note"], NotebookPen, "text-amber-500"],
  [["simulation"], FlaskConical, "text-violet-500"],
  [["result", "figure", "table"], ChartNoAxesColumn, "text-emerald-500"],
  [["publication"], Newspaper, "text-sky-500"],
  [["review"], Notebook, "text-emerald-500"],
  [["book"], BookOpen, "text-amber-700"],
  [["reference"], Database, "text-slate-700"],
];

/**
 * folderStyle does not return this one, so callers have to choose it themselves.
 */
export const privateFolderStyle: FolderStyle = { icon: LockKeyhole, colour: "text-slate-700" };

export function folderStyle(name: string): FolderStyle {
  const lower = name.toLowerCase();
  // Matches parts of words, in table order: "Notebooks" also contains "note" and "book", but the
  // "notebook" entry stands above both and wins.
  const found = STYLES.find(([words]) => words.some((word) => lower.includes(word)));
  return found ? { icon: found[1], colour: found[2] } : { icon: Folder, colour: "text-slate-400" };
}
