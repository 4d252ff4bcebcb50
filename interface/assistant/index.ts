import { lazyPane } from "../shared/panes/lazyPane";

export { contextFileOf, type ContextFile } from "./attachments/contextFiles";
export type { ChatTitle } from "./conversation/ChatSession";
export type { ChatHostProps, ChatPanelProps } from "./panel/props";
export type { ChatTabProps } from "./panel/ChatTab";

/** The conversation beside the workspace. Keep it mounted while it is closed. */
export const ChatPanel = lazyPane("Loading chat", () => import("./panel/ChatPanel"));

/** A conversation as a tab. */
export const ChatTab = lazyPane("Loading chat", () => import("./panel/ChatTab"));
