import { create } from "zustand";
import { baseName, isPrivatePath, privateNotice } from "../../../bridge/rules/paths";
import type { ChatPanelProps, ContextFile } from "../../assistant";
import { bridge } from "../../shared/bridge/bridge";
import { notice } from "../../shared/notices";
import { useProjects } from "../projects/useProjects";

interface SideChatState {
  isOpen: boolean;
  width: number;
  /** Pinned to the next messages. */
  contextFiles: readonly ContextFile[];
  /** Waits for the conversation to take it. */
  firstMessage: ChatPanelProps["initialMessage"];
}

const NARROWEST = 300;
const WIDEST = 800;

/** The conversation beside the documents: its frame, and what the workspace hands to it. */
export const useSideChat = create<SideChatState>(() => ({
  isOpen: false,
  width: 400,
  contextFiles: [],
  firstMessage: null,
}));

export const sideChat = {
  open: () => useSideChat.setState({ isOpen: true }),
  close: () => useSideChat.setState({ isOpen: false }),
  toggle: () => useSideChat.setState(({ isOpen }) => ({ isOpen: !isOpen })),

  /** Pins a file and shows the chat. Private files are refused with a notice, and the answer is false. */
  addFile(file: ContextFile): boolean {
    if (isPrivatePath(file.path, useProjects.getState().folder)) {
      notice(privateNotice(file.path));
      return false;
    }
    useSideChat.setState(({ contextFiles }) => ({
      isOpen: true,
      contextFiles: contextFiles.some(({ path }) => path === file.path)
        ? contextFiles
        : [...contextFiles, file],
    }));
    return true;
  },
  /** Asks the assistant to write a PDF of handwritten notes as LaTeX. */
  transcribe(path: string): void {
    const name = baseName(path) || "notes.pdf";
    if (!sideChat.addFile({ name, path, type: "pdf" })) return;
    const content = `Please transcribe the handwritten notes at "${path.replaceAll("\\", "/")}" (${name}) to LaTeX. After transcription, resolve any ambiguous symbols using web search or Wolfram Alpha, then write the final document to ai_workspace/transcription.tex and compile it to PDF.`;
    useSideChat.setState({ firstMessage: { role: "user", content } });
  },
  clearFirstMessage: () => useSideChat.setState({ firstMessage: null }),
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
