import { useCallback, useEffect, useRef, useState, type RefObject } from "react";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import type { TerminalView } from "./terminalView";

/** A command that is typed into the shell; its owner raises `seq` for each new one. */
export interface TerminalCommand {
  seq: number;
  text: string;
}

interface Session {
  id: string;
  view: TerminalView;
}

/** A new shell prints its greeting and reads its settings first. */
const SHELL_SETTLES = 400;
/** How often the host learns what was shown, in characters. */
const TOLD_AFTER = 50_000;
/** The view reads a piece without a pause, so pieces are short. */
const PIECE = 4_000;

/** A shell in an element, from the moment it is there until it goes. */
export function useTerminal(
  place: RefObject<HTMLElement | null>,
  projectId: string,
  cwd: string,
  command: TerminalCommand | undefined,
  /** The last command that an earlier shell of the panel got: it is not typed again. */
  typedBefore: number,
  onTyped: (seq: number) => void,
) {
  const [status, setStatus] = useState<"starting" | "ready" | "failed">("starting");
  const [failure, setFailure] = useState("");
  const session = useRef<Session>(null);
  const typed = useRef(typedBefore);
  const latest = useRef(command);

  const typeCommand = useCallback(() => {
    const next = latest.current;
    if (!next || !session.current || next.seq <= typed.current) return;
    typed.current = next.seq;
    onTyped(next.seq);
    void bridge().terminalWrite?.(session.current.id, `${next.text}\r`);
    session.current.view.terminal.focus();
  }, [onTyped]);

  useEffect(() => {
    latest.current = command;
    typeCommand();
    // A command is known by its number; the object may be a new one each time.
  }, [command, typeCommand]);

  useEffect(() => {
    const endings: (() => void)[] = [];
    let isOver = false;
    const finish = (): void => {
      isOver = true;
      session.current = null;
      for (const end of endings.splice(0)) end();
    };

    async function start(): Promise<void> {
      const create = bridge().terminalCreate;
      if (!create) throw new Error("No terminal binding in this build.");
      const { openTerminalView } = await import("./terminalView");
      if (isOver || !place.current) return;
      const view = openTerminalView(place.current);
      endings.push(() => view.terminal.dispose());
      view.fit();
      const id = await create(projectId, cwd);
      endings.push(() => void bridge().terminalKill?.(id));
      if (isOver) return finish();
      endings.push(connect(id, view, place.current));
      const timer = setTimeout(() => {
        session.current = { id, view };
        typeCommand();
      }, SHELL_SETTLES);
      endings.push(() => clearTimeout(timer));
      setStatus("ready");
      // A terminal that comes back with its tab stays out of the way while another one is shown.
      if (place.current?.offsetWidth) view.terminal.focus();
    }

    start().catch((error: unknown) => {
      if (isOver) return;
      setFailure(messageOf(error) || "Could not start a shell.");
      setStatus("failed");
    });
    return finish;
  }, [place, projectId, cwd, typeCommand]);

  return { status, failure };
}

/** Carries output, typed input and the size between a view and its shell. */
function connect(id: string, { terminal, fit }: TerminalView, place: HTMLElement | null): () => void {
  const { onTerminalData, terminalSeen, terminalWrite, terminalResize } = bridge();
  let shown = 0;
  const stop = onTerminalData?.(({ termId, data }) => {
    if (termId !== id) return;
    for (let at = 0; at < data.length; at += PIECE) terminal.write(data.slice(at, at + PIECE));
    terminal.write("", () => {
      shown += data.length;
      if (shown < TOLD_AFTER) return;
      void terminalSeen?.(id, shown);
      shown = 0;
    });
  });
  terminal.onData((data) => void terminalWrite?.(id, data));
  terminal.onResize(({ cols, rows }) => void terminalResize?.(id, cols, rows));
  void terminalResize?.(id, terminal.cols, terminal.rows);
  const sizes = new ResizeObserver(fit);
  if (place) sizes.observe(place);
  return () => {
    sizes.disconnect();
    stop?.();
  };
}
