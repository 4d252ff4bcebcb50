/*
 * Lays out the pane for one code file: toolbar, text with its assist and proposal areas, run
 * output, terminal and status bar. useCodePane turns the props into one pane object, and the parts
 * drawn here take their data and actions from it. An unreadable or missing file replaces the whole
 * layout with a notice. Key and mouse events bubble to the outer div, where the shortcuts and the
 * focus rule are applied.
 */
import type { KeyboardEvent, MouseEvent } from "react";
import { useStore } from "zustand";
import { CodeEditor } from "../../shared/editor";
import { lazyPane } from "../../shared/panes/lazyPane";
import { PaneLoading } from "../../shared/status";
import { EditorAssist } from "./EditorAssist";
import { EditorStatusBar } from "./EditorStatusBar";
import { EditorToolbar } from "./EditorToolbar";
import { NoText } from "./file/NoText";
import { ProposedChange } from "./proposals/ProposedChange";
import { RunOutputPanel } from "./runs/RunOutputPanel";
import { saveFigure } from "./runs/saveFigure";
import { SizedArea } from "./SizedArea";
import { useCodePane, type CodePane, type CodeEditorPaneProps } from "./useCodePane";
import { useIsNarrow } from "./useIsNarrow";

/**
 * The import sits inside a function, so loading this module does not by itself load the terminal's
 * code.
 */
const TerminalPanel = lazyPane("Loading terminal", () => import("../terminal/TerminalPanel"));
/** Below it, the output stands under the text. */
const LEAST_WIDTH_FOR_TWO = 840;

/** Edits one code file, checks and runs it. */
export default function CodeEditorPane(props: CodeEditorPaneProps) {
  const pane = useCodePane(props);
  const { name, filePath, projectId, projectDir, language, editor, terminal, proposals, runs } = pane;
  // Selecting the phase alone keeps this subscription quiet while the saving state or the error
  // changes.
  const phase = useStore(pane.file.store, (state) => state.phase);
  const [area, isNarrow] = useIsNarrow(LEAST_WIDTH_FOR_TWO);

  // This return has to stay below the hooks, since React needs the same hooks in the same order on
  // each render. A buffer without a path has no file that could be missing, so it goes on to the
  // editor.
  if (filePath && (phase === "unreadable" || phase === "missing")) {
    return <NoText path={filePath} name={name} isMissing={phase === "missing"} />;
  }
  // Beside the text there is room to say what belongs here; below it, only what there is to see takes any.
  const hasOutput = runs.isRunning || runs.output || (language.run === "python" && !isNarrow);
  // One element serves two places, and isNarrow decides which SizedArea gets it; the other gets a
  // falsy child and draws nothing. A Python file that has not run yet thus shows an empty panel
  // when wide and none when narrow. Crossing the width mounts the panel anew, as its parent
  // changes.
  const output = hasOutput && <Output pane={pane} />;
  return (
    <div
      onKeyDown={(event) => onKeyDown(event, pane)}
      onMouseDown={(event) => onMouseDown(event, pane)}
      className="flex h-full min-h-0 flex-col bg-page"
    >
      <EditorToolbar pane={pane} />
      <div ref={area} className="flex min-h-[45%] flex-1">
        <div className="relative flex min-w-0 flex-1 flex-col">
          {phase === "loading" ? (
            <PaneLoading label={`Opening ${name}…`} variant="lines" />
          ) : (
            <SourceText pane={pane} />
          )}
          <EditorAssist pane={pane} />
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
                {...{ proposals, editor, grammar: pane.grammar }}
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
            onClose={pane.toggleTerminal}
          />
        )}
      </SizedArea>
      <EditorStatusBar pane={pane} />
    </div>
  );
}

function onKeyDown(event: KeyboardEvent, { switcher, file, toggleTerminal }: CodePane): void {
  // Shift and Alt combinations are left to others, and so is a key that something deeper, such as
  // the editor's keymap, has already handled.
  if (!(event.ctrlKey || event.metaKey) || event.altKey || event.shiftKey || event.defaultPrevented) return;
  // Caps Lock makes the key "S", hence the lower case. The backtick is also matched by its
  // physical key, for layouts where that key types something else.
  const key = event.key.toLowerCase();
  if (key === "p") switcher.setIsOpen(!switcher.isOpen);
  else if (key === "s") void file.save();
  else if (key === "`" || event.code === "Backquote") toggleTerminal();
  else return;
  // Reached only for a key handled above, so the browser does not also print or save the page.
  event.preventDefault();
}

/** A press on a button leaves the cursor in the text, so that the user can go on typing. */
function onMouseDown(event: MouseEvent, { editor }: CodePane): void {
  // Cancelling the press stops the focus from moving, while the click still reaches the button.
  // When the text has no focus, the button may take it as usual.
  if (editor.view?.hasFocus && (event.target as Element).closest("button")) event.preventDefault();
}

/**
 * CodeFile changes start only while no view is attached. With a view it edits the document in
 * place, so typing and reloading do not pass through this value.
 */
function SourceText({ pane: { name, editor, extensions, file } }: { pane: CodePane }) {
  const start = useStore(file.store, (state) => state.start);
  return (
    <CodeEditor
      value={start}
      extensions={extensions}
      label={name}
      onView={(view) => {
        // Both need the same view: the file replaces the text through it on a reload, and the
        // toolbar, status bar and assist reach it as editor.view.
        editor.attach(view);
        file.attach(view);
      }}
      className="flex-1"
    />
  );
}

/**
 * Clearing sets the output to null, which closes the whole area unless a run is going on or a wide
 * Python pane keeps it open.
 */
function Output({ pane: { name, projectDir, runs, fix } }: { pane: CodePane }) {
  return (
    <RunOutputPanel
      running={runs.isRunning}
      result={runs.output}
      fixBusy={fix.isBusy}
      onFixWithAi={() => void fix.ask()}
      onClear={() => runs.setOutput(null)}
      onSavePlot={(plot, index) => saveFigure(plot, index, name, projectDir)}
    />
  );
}
