/*
 * Cuts Python source into a flat list of pieces, each with the classes that colour it, using
 * CodeMirror's Python parser and Lezer's highlighter. Joined in order, the pieces give the source
 * again, so a view can show them in place of the plain text.
 */
import { pythonLanguage } from "@codemirror/lang-python";
import { highlightCode, tagHighlighter, tags } from "@lezer/highlight";

export interface ColouredCode {
  text: string;
  /**
   * Class names, or an empty string for text without a colour and for line breaks, which the view
   * then leaves without a span.
   */
  look: string;
}

/** The colours of code in the notebook. */
export const LOOKS = tagHighlighter([
  { tag: tags.comment, class: "text-[#7d8799] italic" },
  { tag: tags.punctuation, class: "text-[#abb2bf]" },
  { tag: [tags.number, tags.bool, tags.null], class: "text-[#d19a66]" },
  { tag: [tags.string, tags.special(tags.string)], class: "text-[#98c379]" },
  { tag: tags.operator, class: "text-[#56b6c2]" },
  { tag: tags.keyword, class: "text-[#c678dd]" },
  { tag: tags.meta, class: "text-[#e5c07b]" },
  { tag: [tags.function(tags.variableName), tags.className], class: "text-[#61afef]" },
]);

/** Python in coloured stretches, line breaks included. */
export function colourPython(code: string): ColouredCode[] {
  const pieces: ColouredCode[] = [];
  // Both callbacks are called in the order of the source, so pushing to one list is enough. Breaks
  // come through the second one and would be lost without it.
  highlightCode(
    code,
    pythonLanguage.parser.parse(code),
    LOOKS,
    (text, look) => pieces.push({ text, look }),
    () => pieces.push({ text: "\n", look: "" }),
  );
  return pieces;
}
