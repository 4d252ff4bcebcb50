/*
 * Draws the terminal panel: a header with the folder and its buttons, and below it the screen in
 * which `useTerminal` runs a shell. A restart gives the screen a new key, so React removes the old
 * one, whose cleanup ends its shell, and mounts a fresh one. What must outlast a restart is
 * therefore kept in the panel and handed down.
 */
import { RotateCcw, SquareTerminal, X } from "lucide-react";
import { useRef, useState } from "react";
import { Button, IconButton } from "../../shared/controls";
import { EmptyState, Spinner } from "../../shared/status";
import { useTerminal, type TerminalCommand } from "./useTerminal";

export interface TerminalPanelProps {
  projectId: string;
  /** Where the shell starts. */
  cwd: string;
  /** Shows a button that hides the panel. */
  onClose?(): void;
  command?: TerminalCommand;
}

/** A real shell of the user's in the project folder. It ends when the panel goes. */
export default function TerminalPanel({ projectId, cwd, onClose, command }: TerminalPanelProps) {
  // `count` is the key of the screen; `isTold` says whether the notice about starting covers it
  // meanwhile.
  const [start, setStart] = useState({ count: 0, isTold: true });
  // The highest command number typed so far. A command with `seq` 1 is typed into the first shell
  // and sets this to 1, so a shell started later does not run it again. Numbers must start above
  // 0.
  const [typed, setTyped] = useState(0);
  const startAgain = (isTold: boolean): void => setStart({ count: start.count + 1, isTold });
  return (
    <section aria-label="Terminal" className="flex h-full min-h-0 flex-col bg-page">
      <header className="flex h-9 shrink-0 items-center gap-2 border-b border-hairline bg-paper pr-1 pl-3">
        <SquareTerminal size={16} strokeWidth={1.75} aria-hidden className="shrink-0 text-slate-500" />
        <span className="font-medium">Terminal</span>
        <span className="min-w-0 flex-1 truncate font-mono text-secondary text-faint">{cwd}</span>
        <IconButton icon={RotateCcw} label="Restart shell" small onClick={() => startAgain(false)} />
        {onClose && <IconButton icon={X} label="Hide terminal  (Ctrl+`)" small onClick={onClose} />}
      </header>
      <TerminalScreen
        key={start.count}
        {...{ projectId, cwd, command, typed }}
        isStartTold={start.isTold}
        onTyped={setTyped}
        onRestart={() => startAgain(true)}
      />
    </section>
  );
}

function TerminalScreen({
  projectId,
  cwd,
  command,
  typed,
  isStartTold,
  onTyped,
  onRestart,
}: Omit<TerminalPanelProps, "onClose"> & {
  typed: number;
  isStartTold: boolean;
  onTyped(seq: number): void;
  onRestart(): void;
}) {
  // This element is there in every status, because the hook opens the terminal in it on mounting;
  // the notices only lie over it.
  const place = useRef<HTMLDivElement>(null);
  // `typed` counts only as this screen mounts; afterwards the hook keeps its own number and
  // reports each rise through `onTyped`.
  const { status, failure } = useTerminal(place, projectId, cwd, command, typed, onTyped);
  return (
    <div className="relative min-h-0 flex-1">
      <div ref={place} className="absolute inset-0 my-1.5 ml-3 overflow-hidden" />
      {status === "starting" && isStartTold && (
        <div
          role="status"
          className="absolute inset-0 flex items-center justify-center gap-2 bg-page text-soft"
        >
          <Spinner />
          Starting shell…
        </div>
      )}
      {status === "failed" && (
        <div className="absolute inset-0 bg-page">
          <EmptyState
            tone="problem"
            icon={SquareTerminal}
            title={failure}
            actions={<Button onClick={onRestart}>Try again</Button>}
          />
        </div>
      )}
    </div>
  );
}
