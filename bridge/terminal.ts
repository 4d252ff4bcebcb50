import type { Remover } from "./outcome";

export interface TerminalBridge {
  /** Answers the terminal's id; rejects with a message fit to show. */
  terminalCreate(projectId: string, cwd: string): Promise<string>;
  terminalResize(id: string, columns: number, rows: number): Promise<void>;
  terminalWrite(id: string, data: string): Promise<void>;
  /** Tells that so many characters more have been shown: the shell waits when too many are on their way. */
  terminalSeen(id: string, characters: number): Promise<void>;
  /** Ends the shell and its children. */
  terminalKill(id: string): Promise<void>;
  /** One stream for all terminals of the page. */
  onTerminalData(callback: (chunk: { termId: string; data: string }) => void): Remover;
}
