/** A drawing of 24 by 24, for signs that many fonts lack. */
function drawn(path: string, color: string, fill = "none"): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="12" height="12" viewBox="0 0 24 24" fill="${fill}" stroke="${color}" stroke-width="2.25" stroke-linecap="round" stroke-linejoin="round"><path d="${path}"/></svg>`;
  // Encoding is needed: a bare "#" of a colour would begin the URL's fragment and cut the drawing
  // off, and a double quote would end the url("…") around it.
  return `url("data:image/svg+xml,${encodeURIComponent(svg)}")`;
}

/**
 * The drawings carry their colours in themselves, because a picture in CSS content doesn't take
 * the text colour of the page.
 */
const diamond = drawn("M12 5l7 7-7 7-7-7z", "#0f766e", "#0f766e");
const circledT = drawn("M12 2a10 10 0 1 0 0 20a10 10 0 1 0 0-20M8 8h8M12 8v9", "#a15c00");
const loopedSquare = drawn(
  "M15 6v12a3 3 0 1 0 3-3H6a3 3 0 1 0 3 3V6a3 3 0 1 0-3 3h12a3 3 0 1 0-3-3",
  "#b3261e",
);

/**
 * Signs have quotes within the quotes, since CSS content needs a string; drawings are a url() and
 * go without. Each name in a row becomes a rule of its own.
 */
const KINDS: [kinds: string[], content: string, color?: string][] = [
  [["keyword"], diamond],
  [["function", "method"], "'ƒ'", "#1f6feb"],
  [["variable"], "'α'", "#7048e8"],
  [["constant"], "'π'", "#b45309"],
  [["type", "class", "interface", "enum", "namespace"], circledT],
  [["property"], loopedSquare],
  [["operator"], "'±'", "#0369a1"],
  [["text"], "'¶'", "#6b7280"],
];

/** Tells what a completion is, in place of the component's own icons. */
export const completionIcons = {
  ".cm-completionIcon": { width: "1.2em", padding: "0", opacity: "1", textAlign: "center" },
  ...Object.fromEntries(
    KINDS.flatMap(([kinds, content, color]) =>
      kinds.map((kind) => [
        `.cm-completionIcon-${kind}::after`,
        { content, color, fontSize: "inherit", verticalAlign: "baseline" },
      ]),
    ),
  ),
};
