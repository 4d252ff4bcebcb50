/*
 * Reduces HTML to a small set of structural tags and cuts it to a number of characters of text.
 * Sanitizing comes first and yields a DOM fragment; the cut then edits text nodes inside a
 * detached div, so markup does not count towards the limit and tags stay balanced.
 */
import DOMPurify from "dompurify";

const KEPT =
  "p pre code span div em strong b i u s del sub sup kbd ul ol li br hr blockquote h1 h2 h3 h4 h5 h6 table thead tbody tr th td dl dt dd";
/**
 * These lose their contents as well. A tag in neither list, such as a link, is dropped while its
 * text stays.
 */
const REMOVED =
  "script style iframe frame frameset object embed applet img picture svg math link meta base form input button textarea select option video audio source track template canvas noscript portal webview dialog";

const LONGEST = 8000;

/** Makes a server's documentation safe to show: plain structure, no links or media, and no endless texts. */
export function sanitizeDocHtml(html: string, limit = LONGEST): string {
  const clean = DOMPurify.sanitize(html, {
    ALLOWED_TAGS: ["#text", ...KEPT.split(" ")],
    ALLOWED_ATTR: ["class"],
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
    FORBID_CONTENTS: REMOVED.split(" "),
    RETURN_DOM_FRAGMENT: true,
  });
  const body = document.createElement("div");
  if (clean) body.append(clean);
  if (shorten(body, limit)) {
    const note = document.createElement("p");
    note.className = "cm-lsp-doc-cut";
    note.textContent = "(documentation shortened)";
    body.append(note);
  }
  return body.innerHTML;
}

/** Keeps the first `limit` characters of an element's text. Answers whether something was cut. */
function shorten(body: HTMLElement, limit: number): boolean {
  const texts = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  let length = 0;
  for (let text = texts.nextNode() as Text | null; text; text = texts.nextNode() as Text | null) {
    if (length + text.data.length <= limit) {
      length += text.data.length;
      continue;
    }
    text.data = `${text.data.slice(0, limit - length)}…`;
    // Climbs from the cut text to the root and removes what follows at each level. With a limit of
    // 5, paragraphs "abc" and "defg" become "abc" and "de…".
    for (let node: Node = text; node !== body; node = node.parentNode!) {
      while (node.nextSibling) node.nextSibling.remove();
    }
    return true;
  }
  return false;
}
