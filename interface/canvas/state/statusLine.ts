import type { CanvasStore } from "./canvasState";

const WORKING_FOR = 45_000;

/** How long a status text stays. One that ends in an ellipsis announces more to come. */
export function timeToRead(text: string): number {
  if (/(…|\.\.\.)\s*$/.test(text)) return WORKING_FOR;
  return Math.min(20_000, Math.max(7000, 60 * text.length));
}

/** The canvas says what happens in its own line, never in notices. */
export interface StatusLine {
  showStatus(text: string): void;
  /** Keeps the line while the work goes on. Work that can be stopped heeds the signal. */
  whileBusy<Result>(name: string, work: (signal: AbortSignal) => Promise<Result>): Promise<Result>;
  stop(name: string): void;
  dismiss(): void;
  close(): void;
}

export function createStatusLine(store: CanvasStore): StatusLine {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const running = new Map<string, AbortController>();
  const unsubscribe = store.subscribe((state, before) => {
    const same =
      state.status === before.status &&
      state.busyWith === before.busyWith &&
      state.lastExport === before.lastExport;
    if (same) return;
    clearTimeout(timer);
    if (state.status === "" || state.busyWith.size > 0 || state.lastExport) return;
    timer = setTimeout(() => store.setState({ status: "" }), timeToRead(state.status));
  });
  return {
    showStatus: (status) => store.setState({ status }),
    async whileBusy(name, work) {
      const controller = new AbortController();
      running.set(name, controller);
      store.setState(({ busyWith }) => ({ busyWith: new Set([...busyWith, name]) }));
      try {
        return await work(controller.signal);
      } finally {
        store.setState(({ busyWith }) => ({
          busyWith: new Set([...busyWith].filter((other) => other !== name)),
        }));
      }
    },
    stop: (name) => running.get(name)?.abort(),
    dismiss: () => store.setState({ status: "", lastExport: null }),
    close() {
      clearTimeout(timer);
      unsubscribe();
    },
  };
}
