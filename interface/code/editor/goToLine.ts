/*
 * Turns a typed position into a cursor move. The dialog hands its text to `goTo`, which has it
 * parsed against the current line and the line count, then selects and centres the result. Parsing
 * keeps the line within the document, while the column is cut to the length of the line only when
 * the cursor is set.
 */
import { EditorView, getDialog, showDialog } from "@codemirror/view";

const CLASS = "cm-goto-line";

/**
 * Reads "42", "42:7", "+10", "-10", "50%", "+10%" and ":7". Lines and columns count from 1; null for
 * anything else.
 */
export function parseGoToLine(
  input: string,
  currentLine: number,
  lineCount: number,
): { line: number; column: number } | null {
  const parts = /^([+-])?(\d+)?(?::(\d+))?(%)?$/.exec(input.replaceAll(/\s+/g, ""));
  if (!parts) return null;
  const [, sign, digits, column, percent] = parts;
  // A sign or a percent needs digits, and without digits there must be a column: `+:5` and empty
  // input are refused, while `:5` stays on the current line.
  if (!digits && (sign || percent || !column)) return null;
  const count = Math.max(1, lineCount);
  const direction = sign === "-" ? -1 : 1;
  let line = currentLine;
  if (digits && percent) {
    const fraction = (direction * Number(digits)) / 100 + (sign ? currentLine / count : 0);
    line = Math.round(count * fraction);
  } else if (digits) {
    line = sign ? currentLine + direction * Number(digits) : Number(digits);
  }
  return { line: Math.min(Math.max(1, line), count), column: Math.max(1, Number(column ?? 1)) };
}

/** Asks for a line at the top of the editor. */
export function openGoToLine(view: EditorView): boolean {
  // A second call while the dialog is open selects its text instead of opening another one.
  const open = getDialog(view, CLASS);
  if (open) {
    const input = open.dom.querySelector("input");
    input?.focus();
    input?.select();
    return true;
  }
  const { doc, selection } = view.state;
  const { result } = showDialog(view, {
    label: `Go to line (1–${doc.lines})`,
    input: {
      type: "text",
      name: "line",
      value: String(doc.lineAt(selection.main.head).number),
      placeholder: "42 · 42:7 · +10 · 50%",
      autocomplete: "off",
      spellcheck: "false",
      "aria-label": "Line number, or line:column",
    },
    submitLabel: "Go",
    class: CLASS,
    focus: true,
    top: true,
  });
  void result.then((form) => {
    const input = form?.elements.namedItem("line");
    if (input instanceof HTMLInputElement) goTo(view, input.value);
  });
  return true;
}

function goTo(view: EditorView, input: string): void {
  const { doc, selection } = view.state;
  const target = parseGoToLine(input, doc.lineAt(selection.main.head).number, doc.lines);
  if (!target) return;
  const line = doc.line(target.line);
  const anchor = line.from + Math.min(target.column - 1, line.length);
  view.dispatch({
    selection: { anchor },
    effects: EditorView.scrollIntoView(anchor, { y: "center" }),
    userEvent: "select",
  });
}
