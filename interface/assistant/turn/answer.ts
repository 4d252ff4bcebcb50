/*
 * Turns the host's result for a turn into the messages that should stand in the conversation. The
 * first one returned replaces the answer in progress, and a second one, present after some
 * refusals, is to be appended. Errors and empty answers become readable warnings, while a good
 * answer is split into its visible text, plan, report and papers.
 */
import type { TurnAnswer } from "../../../bridge/assistant";
import type { PaperResult } from "../../../bridge/papers";
import { stripInternalThinking } from "../../../bridge/rules/hiddenText";
import { nextMessageId, WAITING, type ChatMessage } from "../conversation/messages";
import { parsePlan, parseReport } from "./agentBlocks";

export const WARNING = "\u26A0\uFE0F ";
const MOST_PAPERS = 6;

/** The message as the end of its turn leaves it, followed by a refusal that came after a part of the answer. */
export function finishedAnswer(
  message: ChatMessage,
  result: TurnAnswer,
  papers: readonly PaperResult[],
): ChatMessage[] {
  // Compared with undefined, so an empty error text also counts as a broken turn.
  if (result.error !== undefined) return brokenOff(message, result);
  if (!result.text) {
    return [
      {
        ...message,
        content: `${WARNING}The model returned no answer. Check the provider status or your network and try again.`,
      },
    ];
  }
  const { text, sdkHistory, equationProvenance, derivationGraph } = result;
  // The report and the plan are read from the full text, not from the cleaned one that is shown.
  const report = parseReport(text);
  const { cleanContent, narration } = stripInternalThinking(text);
  // Filtered before the cut, so papers without a PDF do not use up the six places.
  const open = papers.filter((paper) => paper.pdfUrl).slice(0, MOST_PAPERS);
  return [
    {
      ...message,
      content: cleanContent || narration,
      rawContent: text,
      ...(open.length > 0 && { papers: open }),
      plan: parsePlan(text),
      reportBlock: report && { ...report, status: "generating" },
      sdkHistory,
      equationProvenance,
      derivationGraph,
    },
  ];
}

function brokenOff(message: ChatMessage, { error, refusalReason, sdkHistory }: TurnAnswer): ChatMessage[] {
  // The waiting placeholder is no part of an answer.
  const hasPart = message.content.trim() !== "" && message.content !== WAITING;
  if (refusalReason) {
    const text = error?.trim() || "The assistant cannot use this provider right now.";
    const refusal = { content: text, refusal: { reason: refusalReason, text } };
    // Words already shown keep their message and the refusal gets its own. Otherwise the refusal
    // takes the place of the placeholder.
    return hasPart
      ? [
          { ...message, sdkHistory },
          { id: nextMessageId(), role: "assistant", ...refusal },
        ]
      : [{ ...message, ...refusal }];
  }
  const content = hasPart
    ? `${message.content}\n\n${WARNING}The turn stopped before it finished: ${error}`
    : `${WARNING}${error}`;
  return [{ ...message, content, sdkHistory }];
}
