/*
 * Answers one request from a source editor by asking the model a single question and shaping its
 * reply by task. A private file and the "ink" task are turned away before the question is built. A
 * fix is read as replacement blocks and applied to the code that came with the request, while the
 * other tasks give back the reply's text. What goes wrong while asking or reading becomes an
 * answer with success false, not a rejection.
 */
import type { AssistantBridge, EditorAssistRequest } from "../../../bridge/assistant";
import { privateNotice } from "../../../bridge/rules/paths";
import type { Page } from "../../family";
import { isPrivateFile } from "../../files/privateFolder";
import { askModel } from "../ask";
import { applyReplacements, readReplacements, replacementFormat } from "./replacements";

type Answer = Awaited<ReturnType<AssistantBridge["aiEditorAssist"]>>;

/** Help for the source editors: the whole corrected file, a replacement, a new passage or an explanation. */
export async function assistEditor(page: Page, request: EditorAssistRequest): Promise<Answer> {
  const { task, filePath, code = "" } = request;
  if (filePath && (await isPrivateFile(filePath, page.project?.folder))) {
    return { success: false, error: privateNotice(filePath) };
  }
  if (task === "ink") {
    return { success: false, error: "Editing on the PDF is not part of this version yet." };
  }
  try {
    const { text, engine } = await askModel(page, {
      purpose: "editor",
      instruction: instructionFor(request),
      text: materialFor(request),
      signal: AbortSignal.timeout(180_000),
    });
    if (task === "fix") return { ...fixFrom(text, code), modelName: engine };
    // An explanation may hold code blocks, so its fences stay. The other texts go into the file,
    // so they are not trimmed: "```python\n  b = 3\n```" becomes "  b = 3" with its indentation.
    const answer = task === "explain" ? text.trim() : withoutFence(text);
    return answer === ""
      ? { success: false, error: "The model returned nothing." }
      : { success: true, text: answer, modelName: engine };
  } catch (error) {
    // AbortSignal.timeout aborts with an error of this name, which is how the 180 seconds running
    // out is told from other failures.
    const isLate = error instanceof Error && error.name === "TimeoutError";
    const message = error instanceof Error ? error.message : String(error);
    return { success: false, error: isLate ? "The model did not answer in time. Try again." : message };
  }
}

function instructionFor({ task, language = "", fileName = "the file" }: EditorAssistRequest): string {
  const where = `You help a researcher with ${fileName}${language ? ` (${language})` : ""}.`;
  switch (task) {
    case "fix":
      // fixFrom looks for this NOTE: line and readReplacements for the blocks of
      // replacementFormat, so wording and parsers must change together.
      return `${where} Correct what causes the error, and nothing else. First write one line that begins with NOTE: and says in a short sentence what was wrong. ${replacementFormat}`;
    case "edit":
      return `${where} Rewrite the selected passage as asked. Reply with the text that replaces it and nothing else: no code fence, no explanation. Keep its indentation, and leave alone what was not asked for.`;
    case "generate":
      return `${where} Write what is asked for, to be put at the cursor. Reply with that text and nothing else: no code fence, no explanation. Follow the style of the file.`;
    default:
      return `${where} Explain the selected passage, or the file when nothing is selected, briefly and in plain words. Write mathematics in LaTeX between dollar signs.`;
  }
}

function materialFor(request: EditorAssistRequest): string {
  // Parts that are missing or empty are filtered out and leave no heading behind. A long error log
  // keeps its last 20,000 characters.
  const { code, selection, errorLog, previousAttempt, instruction } = request;
  return [
    code && `The whole file:\n${code}`,
    selection && `The selected passage:\n${selection}`,
    errorLog && `The error:\n${errorLog.slice(-20_000)}`,
    previousAttempt && `Your last answer could not be used: ${previousAttempt}`,
    instruction && `The request: ${instruction}`,
  ]
    .filter(Boolean)
    .join("\n\n");
}

function fixFrom(reply: string, code: string): Answer {
  // \W* lets marks such as ** or # stand before NOTE:. The first such line counts, and without one
  // the note is undefined.
  const note = /^\W*NOTE:\s*(.+)$/m.exec(reply)?.[1]?.trim();
  const replacements = readReplacements(reply);
  // Blocks are matched against lines that end in \n, so a changed file comes back with \n
  // throughout, even where the code had \r\n.
  const text = applyReplacements(code.replaceAll("\r\n", "\n"), replacements);
  // Code in another form than the agreed one is a change too, only that nobody knows where it belongs.
  if (text === null || (replacements.length === 0 && reply.includes("```"))) {
    return { success: false, note, error: "The model's changes did not fit the file. Nothing was changed." };
  }
  // Without blocks the text can still differ from the code in its line endings, so the number of
  // blocks is asked first.
  return { success: true, text, note, unchanged: replacements.length === 0 || text === code };
}

/**
 * Unwraps a reply only when the fence encloses all of it. With a sentence before or after the
 * fence nothing matches, and the reply is returned as it came.
 */
function withoutFence(reply: string): string {
  return /^\s*```[^\n]*\n([\s\S]*?)\n?```\s*$/.exec(reply)?.[1] ?? reply;
}
