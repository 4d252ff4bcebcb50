/*
 * Takes the user from a name to its definition. The server is asked about the cursor's position,
 * its answer is reduced to a single place, and that place is either selected in the same editor or
 * opened as another file through a window event and a request to reveal the line. Places count
 * lines from 0, while the editor and the reveal request count from 1. Failures and empty answers
 * end in a notice.
 */
import { LSPPlugin, type LSPClient } from "@codemirror/lsp-client";
import { EditorView } from "@codemirror/view";
import { baseName } from "../../../../bridge/rules/paths";
import { messageOf } from "../../../shared/bridge/bridge";
import { requestRevealLine } from "../../../shared/reveal/revealLine";
import { fileUriToPath, sameFilePath } from "./fileUris";

/** Counts from 0, like the servers. */
export interface Place {
  uri: string;
  line: number;
  character: number;
}

type Fields = Record<string, unknown>;

/** Reads the first place from any of the forms in which servers answer. */
export function parseDefinitionResult(result: unknown): Place | null {
  // An empty list gives undefined here, which `fieldsOf` turns into an empty record, so it ends as
  // null like any other answer without a place.
  const first = fieldsOf(Array.isArray(result) ? result[0] : result);
  const uri = first.targetUri ?? first.uri;
  // The narrowest range comes first: `targetSelectionRange` covers the name, `targetRange` the
  // whole definition. A plain location has just `range`.
  const range = first.targetSelectionRange ?? first.targetRange ?? first.range;
  const { line, character } = fieldsOf(fieldsOf(range).start);
  if (typeof uri !== "string" || !Number.isFinite(line) || !Number.isFinite(character)) return null;
  return { uri, line: Math.max(0, line as number), character: Math.max(0, character as number) };
}

function fieldsOf(value: unknown): Fields {
  return typeof value === "object" && value !== null ? (value as Fields) : {};
}

/** Goes to where the name at the cursor is defined, in this file or in another one. */
export async function goToDefinition(
  view: EditorView,
  client: LSPClient,
  label: string,
  notice: (text: string) => void,
): Promise<void> {
  const plugin = LSPPlugin.get(view);
  if (!plugin) return;
  // While the capabilities are not known, the question is asked anyway.
  if (client.serverCapabilities && !client.serverCapabilities.definitionProvider) {
    return notice(`${label}: the server has no go to definition`);
  }
  const { doc, selection } = view.state;
  // Sends pending edits first, so that the server reads the position against the text the user
  // sees.
  client.sync();
  let result: unknown;
  try {
    result = await client.request("textDocument/definition", {
      textDocument: { uri: plugin.uri },
      position: plugin.toPosition(selection.main.head),
    });
  } catch (error) {
    return notice(`Go to definition failed: ${reasonOf(error)}`);
  }
  const place = parseDefinitionResult(result);
  if (!place) return notice("No definition found");
  if (!sameFilePath(place.uri, plugin.uri)) return openPlace(place.uri, place.line);
  // Document texts are immutable, so a different object means an edit during the wait, after which
  // the answer's position may no longer fit. It matters for this file alone, hence the check after
  // the one for other files.
  if (view.state.doc !== doc) return notice("The file changed. Press F12 again.");
  const line = doc.line(Math.min(place.line + 1, doc.lines));
  const anchor = Math.min(line.from + place.character, line.to);
  view.dispatch({
    selection: { anchor },
    effects: EditorView.scrollIntoView(anchor, { y: "center" }),
    userEvent: "select.definition",
  });
  view.focus();
}

/** Opens another file at a line (from 0). */
export function openPlace(uri: string, line: number): void {
  const found = fileUriToPath(uri);
  if (found === null) return;
  // A path with a drive letter gets backslashes, so `C:/a/b.py` becomes `C:\a\b.py`; others stay
  // as they are.
  const path = /^[A-Za-z]:\//.test(found) ? found.replaceAll("/", "\\") : found;
  window.dispatchEvent(
    new CustomEvent("workspace:open-file", { detail: { path, title: baseName(path) || path } }),
  );
  requestRevealLine(path, line + 1);
}

/** Servers answer failures as plain records. */
function reasonOf(error: unknown): string {
  // A record that is not an Error can still have a message, which is used before falling back to
  // `messageOf`.
  const { message } = fieldsOf(error);
  return typeof message === "string" ? message : messageOf(error);
}
