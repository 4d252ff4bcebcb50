import { Text } from "@codemirror/state";

export type LineEnd = "\n" | "\r\n";

/**
 * What a file's lines end in. The editor itself only knows line feeds: read a file with `documentOf` and
 * write it with `contentOf`, and every line that nobody touched stays as it was.
 */
export function lineEndOf(content: string): LineEnd {
  const first = content.indexOf("\n");
  return first > 0 && !/(^|[^\r])\n|\r(?!\n)/.test(content) ? "\r\n" : "\n";
}

/** In a file with several kinds of line ends, the rare ones stay in the text as visible characters. */
export function documentOf(content: string): Text {
  return Text.of(content.split(lineEndOf(content)));
}

export function contentOf(document: Text, lineEnd: LineEnd): string {
  return document.sliceString(0, document.length, lineEnd);
}
