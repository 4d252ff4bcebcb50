import { useCallback, useEffect, useRef, useState } from "react";
import { fileAddress, filePathOf, isFileAddress } from "../../../bridge/rules/fileAddress";
import { baseName } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { existingAddress } from "../../shared/files/existingAddress";
import { arriveAt, canGo, currentAddress, go, startHistory, visit, type FrameHistory } from "./frameHistory";

export interface WebFrameEvents {
  /** A page has been loaded at this address. */
  onVisit?(address: string): void;
  onTitle?(title: string): void;
  /** Undefined while the icon of a new page is not known. */
  onFavicon?(address: string | undefined): void;
}

export interface FrameProblem {
  title: string;
  reason: string;
}

/** What the frame holds: a new `load` is a new frame, so that it carries no history of its own. */
interface Shown {
  load: number;
  source: string;
  isFile: boolean;
}

export interface WebFrame {
  address: string;
  isLoading: boolean;
  shown: Shown | null;
  problem: FrameProblem | null;
  canGoBack: boolean;
  canGoForward: boolean;
  /** The page has gone on to an address that it does not tell. */
  wandered: boolean;
  open(address: string): void;
  back(): void;
  forward(): void;
  reload(): void;
  /** To be called with `shown.load` whenever the frame has loaded something. */
  onLoaded(load: number): void;
}

/** One web page or page of the project, with what a browser's buttons need. */
export function useWebFrame(first: string, events: WebFrameEvents): WebFrame {
  const [history, setHistory] = useState(() => startHistory(first));
  const [shown, setShown] = useState<Shown | null>(null);
  const [problem, setProblem] = useState<FrameProblem | null>(null);
  const [isLoading, setLoading] = useState(true);
  const latest = useRef({ history, events });
  const load = useRef(0);
  useEffect(() => {
    latest.current = { history, events };
  });

  const move = useCallback(async (next: FrameHistory) => {
    const number = ++load.current;
    const address = currentAddress(next);
    setHistory(next);
    setLoading(true);
    setProblem(null);
    if (!isFileAddress(address)) latest.current.events.onFavicon?.(undefined);
    const found = await look(address);
    if (number !== load.current) return;
    if ("reason" in found) {
      setShown(null);
      setProblem(found);
      setLoading(false);
      return;
    }
    setHistory(arriveAt(next, found.address));
    setShown({ load: number, source: found.source, isFile: isFileAddress(address) });
    if (found.title) latest.current.events.onTitle?.(found.title);
    if (found.favicon) latest.current.events.onFavicon?.(found.favicon);
  }, []);

  useEffect(() => {
    void move(startHistory(first));
    return () => {
      load.current += 1;
    };
  }, [first, move]);

  const arrived = useRef(0);
  const onLoaded = useCallback((number: number) => {
    if (number !== load.current) return;
    setLoading(false);
    // A frame loads once by itself; what comes after that was followed inside it.
    if (arrived.current === number) setHistory((now) => ({ ...now, wandered: true }));
    else latest.current.events.onVisit?.(currentAddress(latest.current.history));
    arrived.current = number;
  }, []);

  return {
    address: currentAddress(history),
    isLoading,
    shown,
    problem,
    canGoBack: canGo(history, -1),
    canGoForward: canGo(history, 1),
    wandered: history.wandered,
    open: (address) => void move(visit(history, address)),
    back: () => void move(go(history, -1)),
    forward: () => void move(go(history, 1)),
    reload: () => void move({ ...history, wandered: false }),
    onLoaded,
  };
}

type Found = { address: string; source: string; title?: string; favicon?: string };

/** In bytes. */
const LARGEST_PAGE = 200e6;

/** Finds out what an address leads to before it is put into a frame, which tells nothing about a failure. */
async function look(address: string): Promise<Found | FrameProblem> {
  if (isFileAddress(address)) {
    const existing = await existingAddress(address);
    const path = filePathOf(existing);
    const about = await bridge().statFile?.(path);
    if (about?.success === false) {
      return { title: `${baseName(path)} is not there`, reason: "It was moved, renamed or deleted." };
    }
    if (about && about.size > LARGEST_PAGE) {
      return {
        title: `${baseName(path)} is too large to be shown here`,
        reason: `It has ${Math.round(about.size / 1e6)} MB, which would stop the whole window.`,
      };
    }
    return { address: existing, source: bridge().getFileUrl?.(existing) ?? fileAddress(path) };
  }
  const check = await bridge().checkWebPage?.(address, navigator.userAgent);
  if (!check) return { address, source: address };
  if (!check.success) return { title: "This page could not be loaded", reason: check.error };
  if (!check.framable) {
    return {
      title: "This page cannot be shown here",
      reason: check.isPage
        ? "The site does not allow its pages to be shown inside another window."
        : "This address leads to a file that only a browser of its own can show or save.",
    };
  }
  return { address: check.url, source: check.url, title: check.title, favicon: check.favicon };
}
