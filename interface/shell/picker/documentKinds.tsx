/*
 * Holds the table that describes each kind of document: its texts, glyph, accent and file endings.
 * The picker draws its entries from it and selects files by the endings. Because the table is a
 * Record over DocumentKind, a new kind does not compile until it has an entry; documentKindOrder
 * is a plain array and must be extended by hand.
 */
import type { ReactNode } from "react";
import type { AccentName } from "../../shared/accents/accents";
import { TexGlyph } from "../../shared/icons/TexGlyph";
import { scriptExtensions } from "../../shared/editor/languages/registry";

export type DocumentKind = "notebook" | "pdf" | "markdown" | "latex" | "code" | "jupyter";

export interface DocumentKindInfo {
  /**
   * Also used inside sentences, as in "Open PDF" or, in lower case, "Filter pdf files…".
   */
  label: string;
  about: string;
  glyph: ReactNode;
  /**
   * A key of accentPalette, from which the picker takes its colour classes.
   */
  accent: AccentName;
  /**
   * In lower case and without the dot, since they are compared with what follows the last dot of
   * the lowercased name: "Notes.MD" gives "md". A name without a dot is compared whole, so
   * "Dockerfile" matches "dockerfile".
   */
  extensions: readonly string[];
  /** Absent for documents that come from elsewhere. */
  createLabel?: string;
}

export const documentKinds: Record<DocumentKind, DocumentKindInfo> = {
  notebook: {
    label: "Notebook",
    about: "Object Canvas (.rnb)",
    glyph: "📓",
    accent: "violet",
    extensions: ["rnb"],
    createLabel: "New notebook…",
  },
  pdf: {
    label: "PDF",
    about: "Papers & documents",
    glyph: "📄",
    accent: "rose",
    extensions: ["pdf"],
  },
  markdown: {
    label: "Markdown",
    about: "Research Notes (.md)",
    glyph: "📝",
    accent: "amber",
    extensions: ["md", "markdown"],
    createLabel: "New markdown note…",
  },
  latex: {
    label: "LaTeX",
    about: "Editor & Compiler (.tex)",
    glyph: <TexGlyph size={14} className="text-emerald-600" />,
    accent: "emerald",
    extensions: ["tex"],
    createLabel: "New LaTeX document…",
  },
  code: {
    label: "Code",
    about: "Python / Script Editor",
    glyph: "🐍",
    accent: "sky",
    extensions: scriptExtensions,
    createLabel: "New script…",
  },
  jupyter: {
    label: "Jupyter notebook",
    about: "Python cells & outputs (.ipynb)",
    glyph: "📙",
    accent: "violet",
    extensions: ["ipynb"],
    createLabel: "New Jupyter notebook…",
  },
};

/** The order in which all kinds are offered together. */
export const documentKindOrder: DocumentKind[] = ["notebook", "latex", "pdf", "code", "markdown", "jupyter"];
