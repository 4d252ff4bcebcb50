import { LatexText } from "../latex/LatexText";
import { MarkdownText } from "./MarkdownText";

/** The text of a block: Markdown with formulas, or passages of LaTeX. */
export function RichText({
  text,
  format,
  softBreaks,
}: {
  text: string;
  format?: string;
  softBreaks?: boolean;
}) {
  if (format === "latex") return <LatexText text={text} />;
  return text === "" ? null : <MarkdownText text={text} softBreaks={softBreaks} />;
}
