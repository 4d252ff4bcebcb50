/*
 * Types what passes between a page and the assistant's agent: events to listen to, approvals to
 * answer, stored permissions, notes, and the rewinding of a chat. Each method that begins with
 * "on" takes a callback and returns a Remover, while the others answer with a promise. An approval
 * needs both sides: the request brings an id, and the decision must be sent back under that same
 * id.
 */
import type { Outcome, Remover } from "./outcome";

/**
 * Sandbox and approval vary independently: the type admits full access together with never asking,
 * so neither can be inferred from the other.
 */
export interface AssistantPermissions {
  presetId: string;
  sandboxMode: "workspace-write" | "danger-full-access";
  approvalPolicy: "ask" | "never";
  extraPackages: string[];
  extraHosts: string[];
}

export interface ApprovalRequest {
  requestId: string;
  prompt: string;
}

export interface AgentNote {
  id: string;
  kind: string;
  /**
   * Text or null, not a boolean: compare with null, since an empty text would also count as false.
   */
  verified: string | null;
  /**
   * Can be absent as well as null, so a check has to cover both.
   */
  supersedes?: string | null;
  title: string;
  source?: string;
  created_by?: string;
  /**
   * Comes as a number or as text; bring both to one form before sorting or comparing notes.
   */
  created_at: number | string;
  body: string;
}

export interface AgentBridge {
  onDeepResearchOpenTab(
    callback: (request: {
      url?: string;
      filePath?: string;
      type?: string;
      tabId?: string;
      title?: string;
    }) => void,
  ): Remover;
  onAppOpenFile(callback: (request: { filePath: string }) => void): Remover;
  onScratchpadOpen(callback: (request: { filePath: string; title?: string }) => void): Remover;
  /** About once a second while a tool runs. */
  onToolProgress(
    callback: (progress: { tool: string; elapsed_s: number; limit_s?: number; tail: string }) => void,
  ): Remover;
  onAgentProgress(callback: (text: string) => void): Remover;
  onNativeToolUsed(callback: (text: string) => void): Remover;
  onApprovalRequest(callback: (request: ApprovalRequest) => void): Remover;
  /** "allowed-once" holds for the same file until the turn ends. Unknown ids are ignored. */
  respondToApproval(requestId: string, decision: "allowed-once" | "rejected"): Promise<void>;
  getPermissions(): Promise<AssistantPermissions>;
  /** Merges the given fields and answers the whole stored record. */
  setPermissions(fields: Partial<AssistantPermissions>): Promise<AssistantPermissions>;
  onPermissionsChanged(callback: (permissions: AssistantPermissions) => void): Remover;
  /** Files of the project are named by their place in it. */
  rewindPreview(
    chatId: string,
    turn: number,
  ): Promise<{ available: boolean; files: { status: string; path: string }[]; error?: string }>;
  /**
   * The chat and its files are separate choices. rewindPreview takes the same chat and turn, so
   * the files concerned can be shown before `restoreFiles` is decided.
   */
  rewindChat(chatId: string, turn: number, restoreFiles: boolean): Promise<Outcome>;
  aiDeleteSessionArtifacts(request: { chatId: string; projectDir: string }): Promise<void>;
  agentNotesList(request: { projectId: string }): Promise<{ notes: AgentNote[] }>;
  agentNotesSearch(request: { projectId: string; query: string }): Promise<{ notes: AgentNote[] }>;
  /**
   * Needs the project besides the note's id, and reports by an Outcome, unlike
   * aiDeleteSessionArtifacts, which answers with nothing.
   */
  agentNotesDelete(request: { id: string; projectId: string }): Promise<Outcome>;
}
