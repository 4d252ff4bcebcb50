/*
 * Joins the parts of a code editor's pane into one object that its views can draw from. The hooks
 * are called in order of need: the live editor and the file come first, then the services that
 * read them, then the extensions built from all of these. Results flow back through a few shared
 * ends: the services report through showNotice, terminal runs write into the output of runs, and a
 * fix combines runs with proposals. Key presses take another way, through the commands set on the
 * editor after a render.
 */
import { useEffect, useState } from "react";
import { baseName } from "../../../bridge/rules/paths";
import { extensionOfPath, languageForExtension, useCodeLanguage } from "../../shared/editor";
import { useCodeFile } from "./file/useCodeFile";
import { useFileSwitcher } from "./file/useFileSwitcher";
import { useLanguageServer } from "./lsp/useLanguageServer";
import { useProposal } from "./proposals/useProposal";
import { useRuff } from "./ruff/useRuff";
import { useRunFix } from "./runs/useRunFix";
import { useRuns } from "./runs/useRuns";
import { useTerminalRuns } from "./runs/useTerminalRuns";
import { sendSelectionToChat } from "./sendToChat";
import { useEditorSetup } from "./useEditorSetup";
import { useLiveEditor } from "./useLiveEditor";
import { usePaneNotice } from "./usePaneNotice";
import { useReveal } from "./useReveal";

export interface CodeEditorPaneProps {
  /** Without one, the text lives only in the pane. */
  filePath?: string;
  title: string;
  initialCode?: string;
  projectId?: string;
  projectDir?: string;
}

const DEFAULT_CODE = "# Write your code here\n";

/** Everything that stands behind a code editor's pane, joined: its file, its services and its runs. */
export function useCodePane({
  filePath,
  title,
  initialCode = DEFAULT_CODE,
  projectId = "default-project",
  projectDir,
}: CodeEditorPaneProps) {
  // An empty path, or one without a base name, falls back to the title.
  const name = (filePath && baseName(filePath)) || title;
  const extension = extensionOfPath(filePath ?? title) || "py";
  const language = languageForExtension(extension);
  const [isWrapped, setIsWrapped] = useState(false);
  const [isAssistOpen, setIsAssistOpen] = useState(false);
  const [notice, showNotice] = usePaneNotice();

  const editor = useLiveEditor();
  const file = useCodeFile(filePath, name, initialCode);
  const switcher = useFileSwitcher(projectDir, filePath);
  const grammar = useCodeLanguage(language.grammar);
  const server = useLanguageServer(
    { filePath, projectId, projectDir, grammar: language.grammar },
    showNotice,
  );
  const ruff = useRuff({ projectId, projectDir, filePath }, showNotice);
  // A function, because editor.view is a plain field that changes without a render: whoever calls
  // this gets the view of that moment, not the one from the last draw.
  const subject = () => ({ view: editor.view, fileName: name, filePath, projectDir });
  const runs = useRuns(() => ({ ...subject(), language, projectId, save: () => file.keep() }));
  const terminal = useTerminalRuns(
    () => ({ language, extension, fileName: name, filePath, save: () => file.save() }),
    runs.setOutput,
  );
  const proposals = useProposal(() => ({ ...subject(), language: extension }), filePath, showNotice);
  const fix = useRunFix(runs, proposals.request);
  useReveal(editor, filePath);

  // Languages that do not run as Python go to the terminal. That way saves through file.save,
  // while runs uses file.keep.
  const run = language.run === "python" ? runs.runWholeFile : () => void terminal.runFile();
  const format = () => void ruff.format(editor.view);
  const extensions = useEditorSetup({
    language,
    grammar,
    server: server.extension,
    lineWrapping: isWrapped,
    lint: ruff.lint,
    editor,
    file,
  });
  // Without a dependency list this runs after every render, so the keys reach functions that know
  // the current file and language. The extensions look the commands up at each key press and need
  // not be rebuilt for it.
  useEffect(() => {
    const { runCell, runSelectedLines } = runs;
    editor.setCommands({ save: () => void file.save(), format, run, runCell, runSelectedLines });
  });

  /** What closes gives the cursor back to the text. */
  function toggleTerminal(): void {
    terminal.toggle();
    if (terminal.isOpen) editor.view?.focus();
  }

  function toggleAssist(): void {
    setIsAssistOpen(!isAssistOpen);
    // The value is still the one from before the toggle, so true means that the panel is closing
    // now.
    if (isAssistOpen) editor.view?.focus();
  }

  function toChat(): void {
    if (!editor.view) return;
    // Text without a path has no file to agree with, so it counts as unsaved even when nothing was
    // changed.
    const unsaved = !filePath || file.isDirty;
    const quoted = { filePath, projectDir, title, grammar: language.grammar, unsaved };
    const problem = sendSelectionToChat(editor.view.state, quoted);
    if (problem) showNotice(problem);
  }

  return {
    ...{ name, extension, language, filePath, projectId, projectDir },
    ...{ editor, extensions, grammar, file, switcher, server, ruff, runs, fix, terminal, proposals, notice },
    ...{ isWrapped, isAssistOpen, toggleWrap: () => setIsWrapped(!isWrapped), toggleAssist, toggleTerminal },
    ...{ run, format, toChat },
  };
}

export type CodePane = ReturnType<typeof useCodePane>;
