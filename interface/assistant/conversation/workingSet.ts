/*
 * Gathers paths from the arguments of file tool calls, from the files_touched lists in tool
 * responses, and from the JSON of a report block in a message's text. One Set takes them all, so a
 * path appears once, in the order first met, and anything that is not a non-empty string is
 * dropped.
 */
import type { ChatMessage } from "./messages";

interface HistoryPart {
  functionCall?: { name?: unknown; args?: Record<string, unknown> };
  functionResponse?: { response?: { content?: { files_touched?: unknown } } };
}

/**
 * "export" must be the whole tool name, while the other three words match anywhere in it.
 */
const FILE_TOOL = /^export$|file|report|latex/;
const REPORT = /```(?:research:report|research_report)([\s\S]*?)```/;

/** The files that a conversation created, read or edited, as far as its messages show. */
export function collectTouchedFiles(messages: readonly ChatMessage[]): string[] {
  const paths = new Set<string>();
  const add = (path: unknown): void => {
    if (typeof path === "string" && path !== "") paths.add(path);
  };
  for (const message of messages) {
    for (const entry of message.sdkHistory ?? []) {
      for (const part of (entry as { parts?: HistoryPart[] } | null)?.parts ?? []) {
        const { name, args = {} } = part.functionCall ?? {};
        if (typeof name === "string" && FILE_TOOL.test(name)) {
          add(args.relative_path || args.path || args.filename || args.filePath);
        }
        const touched = part.functionResponse?.response?.content?.files_touched;
        if (Array.isArray(touched)) touched.forEach(add);
      }
    }
    add(reportPath(message.content));
  }
  return [...paths];
}

function reportPath(content: string): unknown {
  // Only the first report block of a message is read.
  const body = REPORT.exec(content)?.[1];
  if (!body) return null;
  try {
    return (JSON.parse(body) as { path?: unknown } | null)?.path;
  } catch {
    return null;
  }
}
