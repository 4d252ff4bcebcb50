/*
 * Hands the report block of a message to the host, which writes the file, and records on the
 * message how that went. The block moves from generating to success with a path, or to error, and
 * a written file is opened at the end.
 */
import { baseName } from "../../../bridge/rules/paths";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import type { ChatSession } from "../conversation/ChatSession";
import type { ReportBlock } from "../conversation/messages";

/** Writes the report that an answer carries into the project and opens it. */
export async function makeReportFile(
  session: ChatSession,
  messageId: string,
  onOpenFile: (file: { name: string; path: string; type: "file" }) => void,
): Promise<void> {
  const report = session.state.messages.find((message) => message.id === messageId)?.reportBlock;
  if (!report) return;
  // Builds on the report as it was at the start, so each call replaces the fields that the call
  // before it set.
  const set = (fields: Partial<ReportBlock>): void =>
    session.update(messageId, (message) => ({ ...message, reportBlock: { ...report, ...fields } }));
  set({ status: "generating" });
  const path = await writeReport(session.project.projectDir, report);
  set(path ? { status: "success", path } : { status: "error" });
  if (path) onOpenFile({ name: baseName(path), path, type: "file" });
}

async function writeReport(projectDir: string, { title, content }: ReportBlock): Promise<string | null> {
  // Without a project folder or content the host is not asked, and the report ends as an error.
  if (!projectDir || !content) return null;
  try {
    const answer = await bridge().generateReport?.(projectDir, title, content);
    if (answer?.success) return answer.path;
    // Also reached when the host lacks the call, as `answer` is then undefined.
    console.error(`[Chat] Failed to generate report: ${answer?.error ?? "this host writes none"}`);
  } catch (error) {
    console.error(`[Chat] Failed to generate report: ${messageOf(error)}`);
  }
  return null;
}
