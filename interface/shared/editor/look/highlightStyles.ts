/*
 * Assigns colours and font styles to the syntax tags that a grammar puts on a text, in one table
 * for code and one for LaTeX. A table has no effect until `syntaxHighlighting` makes an extension
 * of it. A tag without a rule takes that of the tag it descends from: a line comment, for one,
 * looks like `t.comment`. If there is none either, the text keeps the colour around it.
 */
import { HighlightStyle } from "@codemirror/language";
import { tags as t } from "@lezer/highlight";
import { editorPalette } from "./palette";

/**
 * Plain variable names have the text's own ink and therefore no rule: marking them would cost a third of
 * the time that a key takes.
 */
export const codeHighlightStyle = HighlightStyle.define([
  { tag: t.comment, color: "#8a8f98", fontStyle: "italic" },
  { tag: [t.keyword, t.moduleKeyword, t.controlKeyword], color: "#7048e8", fontWeight: "600" },
  { tag: [t.string, t.special(t.string)], color: "#0a7c5a" },
  { tag: [t.number, t.bool, t.null], color: "#b45309" },
  { tag: [t.propertyName, t.attributeName], color: "#0369a1" },
  { tag: [t.definition(t.variableName), t.definition(t.propertyName)], color: "#0b6bcb" },
  { tag: [t.function(t.variableName), t.function(t.propertyName)], color: "#1f6feb" },
  { tag: [t.className, t.typeName, t.namespace], color: "#a15c00", fontWeight: "600" },
  { tag: [t.operator, t.operatorKeyword], color: "#5f6368" },
  { tag: [t.bracket, t.paren, t.squareBracket, t.brace], color: "#6b7280" },
  { tag: [t.meta, t.annotation], color: "#8250df" },
  { tag: t.self, color: "#b3261e", fontStyle: "italic" },
  { tag: t.invalid, color: "#dc2626" },
  { tag: t.heading, color: "#b3261e", fontWeight: "700" },
  { tag: t.link, color: "#1f6feb", textDecoration: "underline" },
  { tag: t.emphasis, fontStyle: "italic" },
  { tag: t.strong, fontWeight: "700" },
]);

/**
 * The same tag may look different here: a keyword is #0f766e, but #7048e8 in code. Emphasis and
 * strong text have no rules of their own and fall back to `t.content`, thus to plain ink.
 */
export const latexHighlightStyle = HighlightStyle.define([
  { tag: t.comment, color: "#9aa0a6", fontStyle: "italic" },
  { tag: t.heading, color: "#b3261e", fontWeight: "700" },
  { tag: t.processingInstruction, color: "#7048e8", fontWeight: "600" },
  { tag: t.keyword, color: "#0f766e", fontWeight: "600" },
  { tag: t.propertyName, color: "#a15c00", fontWeight: "600" },
  { tag: t.macroName, color: "#1f6feb" },
  { tag: t.string, color: "#0a7c5a" },
  { tag: t.punctuation, color: "#0369a1" },
  { tag: t.number, color: "#b45309" },
  { tag: t.bracket, color: "#8b8680" },
  { tag: t.content, color: editorPalette.ink },
  { tag: t.invalid, color: "#dc2626" },
]);
