/*
 * Turns the diagnostics that a server publishes into lint marks in the open editor. The
 * notification handler converts them to offsets and dispatches them as an effect, the state field
 * stores them and moves them along with edits, and the lint source only reads that field. Nothing
 * is marked until the server has published.
 */
import { LSPPlugin, type LSPClientExtension } from "@codemirror/lsp-client";
import { forceLinting, linter, type Diagnostic } from "@codemirror/lint";
import { StateEffect, StateField } from "@codemirror/state";

type Position = Parameters<LSPPlugin["fromPosition"]>[0];

interface ServerProblem {
  range: { start: Position; end: Position };
  message: string;
  code?: string | number;
  source?: string;
}

interface PublishedProblems {
  uri: string;
  version?: number;
  diagnostics: ServerProblem[];
}

const setProblems = StateEffect.define<readonly Diagnostic[]>();

/** The problems stay with their text until the server has read the next version. */
const problems = StateField.define<readonly Diagnostic[]>({
  create: () => [],
  update(value, { effects, changes, docChanged }) {
    // A fresh list replaces the old one without mapping, because the transaction that brings it
    // changes no text.
    for (const effect of effects) if (effect.is(setProblems)) return effect.value;
    if (!docChanged || value.length === 0) return value;
    return value.map((problem) => {
      // Text typed at either edge stays outside the mark: two characters inserted at 4 move 4–8 to
      // 6–10. The maximum keeps `to` from falling before `from` when an empty mark gets text at
      // its place.
      const from = changes.mapPos(problem.from, 1);
      return { ...problem, from, to: Math.max(from, changes.mapPos(problem.to, -1)) };
    });
  },
});

/**
 * Marks what only a look at the project's other files can tell: imports that lead nowhere. Ruff tells the
 * rest, and a server's opinion on types is of little use to code whose libraries have none.
 */
export function projectProblems(): LSPClientExtension {
  return {
    clientCapabilities: { textDocument: { publishDiagnostics: { versionSupport: true } } },
    notificationHandlers: {
      "textDocument/publishDiagnostics"(client, { uri, version, diagnostics }: PublishedProblems) {
        const file = client.workspace.getFile(uri);
        const view = file?.getView();
        const plugin = view && LSPPlugin.get(view);
        // Positions that belong to another version would mark the wrong text, so such a list is
        // dropped.
        if (!plugin || (version !== undefined && version !== file?.version)) return true;
        // The server counts in the text it last received; the unsynced changes carry the offset on
        // to the text now in the view.
        const offset = (position: Position): number =>
          plugin.unsyncedChanges.mapPos(plugin.fromPosition(position, plugin.syncedDoc));
        const found = diagnostics.filter(isAboutImport).map(({ range, message, source }): Diagnostic => ({
          from: offset(range.start),
          to: offset(range.end),
          severity: "error",
          message,
          source,
        }));
        if (found.length === 0 && view.state.field(problems).length === 0) return true;
        view.dispatch({ effects: setProblems.of(found) });
        forceLinting(view);
        return true;
      },
    },
    editorExtension: [
      problems,
      linter(
        (view) => {
          // Sends pending edits so that the server can publish anew. Its answer comes later
          // through the handler; until then the stored marks are returned.
          LSPPlugin.get(view)?.client.sync();
          return view.state.field(problems);
        },
        {
          // Makes a lint pending when a list arrives without an edit. `forceLinting` runs only a
          // pending one, so it would do nothing without this.
          needsRefresh: ({ transactions }) =>
            transactions.some(({ effects }) => effects.some((effect) => effect.is(setProblems))),
        },
      ),
    ],
  };
}

function isAboutImport({ code, message }: ServerProblem): boolean {
  return code === "reportMissingImports" || /is unknown import symbol/.test(message);
}
