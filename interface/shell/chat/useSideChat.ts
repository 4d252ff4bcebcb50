import { create } from "zustand";
import { isPrivatePath, privateNotice } from "../../../bridge/rules/paths";
import type { ContextFile } from "../../assistant";
import { bridge } from "../../shared/bridge/bridge";
import { notice } from "../../shared/notices";
import { useProjects } from "../projects/useProjects";

interface SideChatState {
  isOpen: boolean;
  width: number;
  /** Pinned to the next messages. */
  contextFiles: readonly ContextFile[];
}

const NARROWEST = 300;
const WIDEST = 800;

/** The conversation beside the documents: its frame, and what the workspace hands to it. */
export const useSideChat = create<SideChatState>(() => ({ isOpen: false, width: 400, contextFiles: [] }));

export const sideChat = {
  open: () => useSideChat.setState({ isOpen: true }),
  close: () => useSideChat.setState({ isOpen: false }),
  toggle: () => useSideChat.setState(({ isOpen }) => ({ isOpen: !isOpen })),

  /** Pins a file and shows the chat. Private files are refused with a notice. */
  addFile(file: ContextFile): void {
    if (isPrivatePath(file.path, useProjects.getState().folder)) return notice(privateNotice(file.path));
    useSideChat.setState(({ contextFiles }) => ({
      isOpen: true,
      contextFiles: contextFiles.some(({ path }) => path === file.path)
        ? contextFiles
        : [...contextFiles, file],
    }));
  },
  removeFile: (path: string) =>
    useSideChat.setState(({ contextFiles }) => ({
      contextFiles: contextFiles.filter((file) => file.path !== path),
    })),
  /** Another project's files have no place in the next message. */
  removeFiles: () => useSideChat.setState({ contextFiles: [] }),

  resize(width: number): void {
    useSideChat.setState({ width });
    void bridge().saveAppData?.("chatWidth", width);
  },
};

export function keptWidth(width: number): number {
  return Math.min(WIDEST, Math.max(NARROWEST, width));
}
