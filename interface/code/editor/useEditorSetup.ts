/*
 * Builds the list of CodeMirror extensions for the code editor, with its key bindings. The
 * bindings hold no action themselves: each looks up editor.commands when pressed, which
 * useCodePane fills after its renders. Whether a binding answers true or false decides if
 * CodeMirror tries the next one for the same key.
 */
import type { Extension } from "@codemirror/state";
import { indentationMarkers } from "@replit/codemirror-indentation-markers";
import { useMemo } from "react";
import {
  baseEditorExtensions,
  codeEditorExtensions,
  editorPalette,
  hasCells,
  type BaseEditorOptions,
  type LanguageRecord,
} from "../../shared/editor";
import { cellMarkerDecoration } from "./cellMarkers";
import type { CodeFile } from "./file/CodeFile";
import { openGoToLine } from "./goToLine";
import type { EditorCommands, LiveEditor } from "./useLiveEditor";

interface EditorSetup {
  language: LanguageRecord;
  grammar: Extension;
  server: Extension | null;
  lineWrapping: boolean;
  lint: BaseEditorOptions["lintSource"];
  editor: LiveEditor;
  file: CodeFile;
}

/**
 * In milliseconds.
 */
const LINT_AFTER = 750;

const guides = indentationMarkers({
  markerType: "codeOnly",
  thickness: 1,
  highlightActiveBlock: true,
  colors: {
    light: editorPalette.indentGuide,
    dark: editorPalette.indentGuide,
    activeLight: editorPalette.indentGuideActive,
    activeDark: editorPalette.indentGuideActive,
  },
});

/** The code editor's extensions: a new list only when what it is made of changes. */
export function useEditorSetup({
  language,
  grammar,
  server,
  lineWrapping,
  lint,
  editor,
  file,
}: EditorSetup): Extension {
  // The memo depends on these values and not on the record, so another language with equal ones
  // does not cause a new list by itself.
  const { cells, tabSize, run } = language;
  const isPython = run === "python";
  return useMemo(() => {
    // Answers true even while no commands are set, so the key counts as handled and no later
    // binding gets it.
    const always = (command: keyof EditorCommands) => () => {
      editor.commands?.[command]();
      return true;
    };
    // Outside Python this answers false, which leaves the key to other bindings. With
    // preventDefault set, the browser's own action is still held back.
    const inPython = (command: keyof EditorCommands) => () => isPython && always(command)();
    return [
      grammar,
      server ?? [],
      file.listener,
      editor.listener,
      codeEditorExtensions,
      guides,
      cellMarkerDecoration(cells),
      baseEditorExtensions({
        lineWrapping,
        tabSize,
        goToLine: openGoToLine,
        lintSource: isPython ? lint : undefined,
        lintDelay: LINT_AFTER,
        extraKeys: [
          { key: "Shift-Alt-f", run: inPython("format") },
          { key: "Mod-Enter", run: always("run"), preventDefault: true },
          { key: "Mod-s", run: always("save"), preventDefault: true },
          {
            key: "Shift-Enter",
            // The text is made into one string only for Python. Without cells the answer is false,
            // and Shift-Enter goes on to the bindings after this one.
            run: ({ state }) => isPython && hasCells(state.doc.toString(), cells) && always("runCell")(),
          },
          { key: "Mod-Shift-Enter", run: inPython("runSelectedLines"), preventDefault: true },
        ],
      }),
    ];
  }, [grammar, server, cells, tabSize, isPython, lineWrapping, lint, editor, file]);
}
