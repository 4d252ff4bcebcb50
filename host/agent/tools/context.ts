import type { Page } from "../../family";
import type { ConversationChanges } from "../rewind/changes";

/** What the tools of one turn may use. */
export interface ToolContext {
  page: Page;
  /** The project folder. */
  folder: string;
  projectId: string;
  turn: number;
  changes: ConversationChanges;
  /** The files that a call has written or removed, where its arguments don't name them. */
  touched: Map<string, string[]>;
  /** Ends with the turn. */
  signal: AbortSignal;
  /** Asks the user, unless the permissions or an earlier answer in this turn allow the subject. */
  mayChange(subject: string, prompt: string): Promise<boolean>;
  /** Shows what the assistant is doing. */
  tell(progress: string): void;
}

/** What the model is told instead of a result. */
export class ToolRefusal extends Error {}

export const NOT_ALLOWED = "The user did not allow this. Ask what to do instead.";
