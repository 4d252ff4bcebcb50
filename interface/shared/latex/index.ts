export { escapeLatexText, unescapeLatexText } from "./escape";
export {
  classifyMathSpan,
  endOfEnvironment,
  protectMathSpans,
  restoreMathSpans,
  splitMathSegments,
  splitProtectedText,
  unwrapMathSpan,
  type MathSpanKind,
  type TextPart,
} from "./mathSpans";
export { invertLatexToMarkdown, type InvertedLatex } from "./toMarkdown";
