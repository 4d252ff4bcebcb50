import { Text } from "@codemirror/state";

/**
 * What a file has around its text. The editor itself knows only the text, with line feeds: read a file with
 * `documentOf` and write it with `contentOf`, and every line that nobody touched stays as it was.
 */
export interface TextForm {
  lineEnd: "\n" | "\r\n";
  /** Some programs begin a file with a mark that it is Unicode. No language takes it for code. */
  mark: "" | "\ufeff";
}

export function formOf(content: string): TextForm {
  const first = content.indexOf("\n");
  const isWindows = first > 0 && !/(^|[^\r])\n|\r(?!\n)/.test(content);
  return { lineEnd: isWindows ? "\r\n" : "\n", mark: content.startsWith("\ufeff") ? "\ufeff" : "" };
}

/** In a file with several kinds of line ends, the rare ones stay in the text as visible characters. */
export function documentOf(content: string): Text {
  const { lineEnd, mark } = formOf(content);
  return Text.of(content.slice(mark.length).split(lineEnd));
}

export function contentOf(document: Text, { lineEnd, mark }: TextForm): string {
  return mark + document.sliceString(0, document.length, lineEnd);
}
