import { useEffect, useState, type KeyboardEvent, type MouseEvent } from "react";
import { useStore } from "zustand";
import { baseName } from "../../../bridge/rules/paths";
import {
  CodeEditor,
  extensionOfPath,
  languageForExtension,
  replaceText,
  useCodeLanguage,
} from "../../shared/editor";
import { lazyPane } from "../../shared/panes/lazyPane";
import { PaneLoading } from "../../shared/status";
import { EditorAssist } from "./EditorAssist";
import { EditorStatusBar } from "./EditorStatusBar";
import { EditorToolbar } from "./EditorToolbar";
import { NoText } from "./file/NoText";
import { useCodeFile } from "./file/useCodeFile";
import { useFileSwitcher } from "./file/useFileSwitcher";
import { useLanguageServer } from "./lsp/useLanguageServer";
import { ProposedChange } from "./proposals/ProposedChange";
import { useProposal } from "./proposals/useProposal";
import { useRuff } from "./ruff/useRuff";
import { RunOutputPanel } from "./runs/RunOutputPanel";
import { saveFigure } from "./runs/saveFigure";
import { useRunFix } from "./runs/useRunFix";
import { useRuns } from "./runs/useRuns";
import { useTerminalRuns } from "./runs/useTerminalRuns";
import { sendSelectionToChat } from "./sendToChat";
import { SizedArea } from "./SizedArea";
import { useEditorSetup } from "./useEditorSetup";
import { useIsNarrow } from "./useIsNarrow";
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
/** Below it, the output stands under the text. */
const LEAST_WIDTH_FOR_TWO = 840;
const TerminalPanel = lazyPane("Loading terminal", () => import("../terminal/TerminalPanel"));

/** Edits one code file, checks and runs it. */
export default function CodeEditorPane({
  filePath,
  title,
  initialCode = DEFAULT_CODE,
  projectId = "default-project",
  projectDir,
}: CodeEditorPaneProps) {
  const name = (filePath && baseName(filePath)) || title;
  const extension = extensionOfPath(filePath ?? title) || "py";
  const language = languageForExtension(extension);
  const [isWrapped, setIsWrapped] = useState(false);
  const [isAssistOpen, setIsAssistOpen] = useState(false);
  const [notice, showNotice] = usePaneNotice();
  const [area, isNarrow] = useIsNarrow(LEAST_WIDTH_FOR_TWO);

  const editor = useLiveEditor();
  const file = useCodeFile(filePath, name, initialCode);
  const phase = useStore(file.store, (state) => state.phase);
  const start = useStore(file.store, (state) => state.start);
  const switcher = useFileSwitcher(projectDir, filePath);
  const grammar = useCodeLanguage(language.grammar);
  const server = useLanguageServer(
    { filePath, projectId, projectDir, grammar: language.grammar },
    showNotice,
  );
  const ruff = useRuff({ projectId, projectDir, filePath }, showNotice);
  const subject = () => ({ view: editor.view, fileName: name, filePath, projectDir });
  const runs = useRuns(() => ({ ...subject(), language, projectId, save: () => file.keep() }));
  const terminal = useTerminalRuns(
    () => ({ language, extension, fileName: name, filePath, save: () => file.save() }),
    runs.setOutput,
  );
  /** What closes gives the cursor back to the text. */
  function toggleTerminal(): void {
    terminal.toggle();
    if (terminal.isOpen) editor.view?.focus();
  }
  function toggleAssist(): void {
    setIsAssistOpen(!isAssistOpen);
    if (isAssistOpen) editor.view?.focus();
  }
  const run = language.run === "python" ? runs.runWholeFile : () => void terminal.runFile();
  const proposals = useProposal(() => ({ ...subject(), language: extension }), filePath, showNotice);
  const fix = useRunFix(runs, proposals.request);
  useReveal(editor, filePath);

  const extensions = useEditorSetup({
    language,
    grammar,
    server: server.extension,
    lineWrapping: isWrapped,
    lint: ruff.lint,
    editor,
    file,
  });
  useEffect(() => {
    editor.setCommands({
      save: () => void file.save(),
      format: () => void ruff.format(editor.view),
      run,
      runCell: runs.runCell,
      runSelectedLines: runs.runSelectedLines,
    });
  });
  useEffect(() => file.showIn((content) => editor.view && replaceText(editor.view, content)), [file, editor]);

  function onKeyDown(event: KeyboardEvent): void {
    if (!(event.ctrlKey || event.metaKey) || event.altKey || event.shiftKey || event.defaultPrevented) return;
    const key = event.key.toLowerCase();
    if (key === "p") switcher.setIsOpen(!switcher.isOpen);
    else if (key === "s") void file.save();
    else if (key === "`" || event.code === "Backquote") toggleTerminal();
    else return;
    event.preventDefault();
  }

  /** A press on a button leaves the cursor in the text, so that the user can go on typing. */
  function onMouseDown(event: MouseEvent): void {
    if (editor.view?.hasFocus && (event.target as Element).closest("button")) event.preventDefault();
  }

  function toChat(): void {
    const { view } = editor;
    if (!view) return;
    const unsaved = !filePath || file.isDirty;
    const quoted = { filePath, projectDir, title, grammar: language.grammar, unsaved };
    const problem = sendSelectionToChat(view.state, quoted);
    if (problem) showNotice(problem);
  }

  // Beside the text there is room to say what belongs here; below it, only what there is to see takes any.
  const output = (runs.isRunning || runs.output || (language.run === "python" && !isNarrow)) && (
    <RunOutputPanel
      running={runs.isRunning}
      result={runs.output}
      fixBusy={fix.isBusy}
      onFixWithAi={() => void fix.ask()}
      onClear={() => runs.setOutput(null)}
      onSavePlot={(plot, index) => saveFigure(plot, index, name, projectDir)}
    />
  );
  if (filePath && (phase === "unreadable" || phase === "missing")) {
    return <NoText path={filePath} name={name} isMissing={phase === "missing"} />;
  }
  return (
    <div onKeyDown={onKeyDown} onMouseDown={onMouseDown} className="flex h-full min-h-0 flex-col bg-page">
      <EditorToolbar
        {...{ editor, file, filePath, name, extension, language, switcher }}
        {...{ runs, isWrapped, isAssistOpen }}
        isTerminalOpen={terminal.isOpen}
        isFormatting={ruff.isFormatting}
        onWrap={() => setIsWrapped(!isWrapped)}
        onAssist={toggleAssist}
        onTerminal={toggleTerminal}
        onToChat={toChat}
        onFormat={() => void ruff.format(editor.view)}
        onRun={run}
      />
      <div ref={area} className="flex min-h-[45%] flex-1">
        <div className="relative flex min-w-0 flex-1 flex-col">
          {phase === "loading" ? (
            <PaneLoading label={`Opening ${name}…`} variant="lines" />
          ) : (
            <CodeEditor
              value={start}
              extensions={extensions}
              label={name}
              onView={(view) => {
                editor.attach(view);
                if (view) file.adopt(view.state.doc);
              }}
              className="flex-1"
            />
          )}
          <EditorAssist
            editor={editor}
            open={isAssistOpen}
            onClose={toggleAssist}
            language={extension}
            fileName={name}
            {...{ filePath, projectDir }}
            onRequestEdit={proposals.requestEdit}
          />
          <SizedArea
            axis="y"
            label="Height of the proposal"
            start={300}
            least={140}
            most={Math.round(innerHeight * 0.75)}
            className="max-h-[65%]"
          >
            {proposals.proposal && (
              <ProposedChange
                {...{ proposals, editor, grammar }}
                proposal={proposals.proposal}
                tabSize={language.tabSize}
              />
            )}
          </SizedArea>
        </div>
        <SizedArea
          axis="x"
          label="Width of the output"
          start={420}
          least={220}
          most={900}
          className="max-w-[45%]"
        >
          {!isNarrow && output}
        </SizedArea>
      </div>
      <SizedArea axis="y" label="Height of the output" start={280} least={120} most={600}>
        {isNarrow && output}
      </SizedArea>
      <SizedArea axis="y" label="Height of the terminal" start={220} least={120} most={600}>
        {terminal.isOpen && (
          <TerminalPanel
            projectId={projectId}
            cwd={projectDir ?? "."}
            command={terminal.command}
            onClose={toggleTerminal}
          />
        )}
      </SizedArea>
      <EditorStatusBar
        {...{ editor, language, notice }}
        onTerminal={terminal.isOpen ? undefined : toggleTerminal}
        ruff={ruff.status}
        server={server.status}
      />
    </div>
  );
}
