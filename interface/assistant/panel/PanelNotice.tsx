/*
 * Shows the session's current notice and removes it after a while or on a click. The text lives in
 * the session's store, so clearing it there hides it.
 */
import { X } from "lucide-react";
import { useEffect } from "react";
import { useStore } from "zustand";
import { IconButton } from "../../shared/controls";
import type { ChatSession } from "../conversation/ChatSession";

/**
 * In milliseconds.
 */
const SHOWN_FOR = 4000;

/** What the panel has to say, for a moment. */
export function PanelNotice({ session }: { session: ChatSession }) {
  const notice = useStore(session.store, (state) => state.notice);
  useEffect(() => {
    if (!notice) return;
    const timer = setTimeout(() => session.store.setState({ notice: null }), SHOWN_FOR);
    // A new notice stops the old timer and gets its full time: one that replaces another after 3
    // seconds stays until second 7, not 4.
    return () => clearTimeout(timer);
  }, [notice, session]);
  if (!notice) return null;
  return (
    <div
      role="status"
      className="flex items-center gap-2 rounded-md bg-ink py-0.5 pr-0.5 pl-2.5 text-secondary text-paper"
    >
      <span className="min-w-0 flex-1 truncate" title={notice}>
        {notice}
      </span>
      <IconButton
        small
        icon={X}
        label="Dismiss"
        onClick={() => session.store.setState({ notice: null })}
        className="text-paper hover:bg-paper/15 hover:text-paper"
      />
    </div>
  );
}
