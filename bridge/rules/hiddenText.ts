/**
 * What a model writes for itself: thinking, tool calls and talk about what it is going to do. The page
 * and the host clean an answer with these same rules, so that both see the same text in it.
 */

/** Fences of the agent's own blocks, which are never shown. */
export const HIDDEN_BLOCK_LANGS: readonly string[] = [
  "python:run",
  "python_run",
  "plan",
  "task",
  "research:framework",
  "research_framework",
  "research:report",
  "research_report",
  "research:extract",
  "research_extract",
  "research:brainstorm",
  "research_brainstorm",
  "research:search",
  "research_search",
  "research:search_db",
  "research_search_db",
  "web:search",
  "web_search",
  "web",
  "web:fetch",
  "web_fetch",
  "file:list",
  "file_list",
  "file:read",
  "file_read",
  "file:write",
  "file_write",
  "html",
  "report",
  "thought",
];

/** Whether a fence with this info string holds something internal. */
export function isHiddenBlock(info: string): boolean {
  const name = info.trim().toLowerCase();
  return HIDDEN_BLOCK_LANGS.includes(name) || name.startsWith("research");
}

const OPENERS = ["<|channel>thought", "<think>", "<thought>"];
const CLOSERS = ["<channel|>", "</think>", "</thought>"];

const NARRATION = [
  /^i\s*(will|'ll|should|need to|can|'m|am|already|have to|want to|must)\b/i,
  /^let('?s| me| us)\s/i,
  /^(proceeding|moving|continuing|starting|beginning)\s+(to|with|on|by)\b/i,
  /^(searching|looking|fetching|analyzing|checking|reading|extracting|processing)\s+(for|at|from|the|this)\b/i,
  /^(ready|okay|ok|alright|right|done|perfect|great|good)[.!]?\s*$/i,
  /^(ready|okay|ok)\s+(to|now)\b/i,
  /^(hmm|wait|actually),?\s|^well,\s/i,
  /^one\s+(detail|more|small|last)\b|^final\s+(check|detail|note)\b/i,
  /^(also|additionally|furthermore),?\s+i\s/i,
  /^report\s+section|^sections?:/i,
  /^(using|with)\s+(the|a)\s+(research|web|file|python|report)/i,
  /^>\s*searching:\s/i,
  /^\[(tool\s+result|system|ipc|queue)\b/i,
  /^(processing\s+internally|cache\s+miss\s+for|code\s+success|execution\s+result|AGENT_TASK_COMPLETE)/i,
  /^(what\s+if|why\s+would|is\s+there|should\s+i|do\s+i|can\s+i|how\s+should)\b/i,
  /^(but\s+)?what\s+(if|about)\s/i,
  /^(so\s+)?(the\s+)?(file\s+uri|path|plot\s+path|plot\s+saved)\s+(is|at)\b/i,
  /^(executor|output)\s+(said|was|is)\b/i,
];
/** A line with mathematics in it says something, whatever words it begins with. */
const MATHEMATICS = /[$=]|\\[([]/;

function isNarration(line: string): boolean {
  return !MATHEMATICS.test(line) && NARRATION.some((rule) => rule.test(line));
}

export interface CleanedText {
  cleanContent: string;
  /** Whether anything internal was taken out. */
  hasThinking: boolean;
  /** What the model said about its work. An answer like "Done." has nothing else. */
  narration: string;
}

/** The text of an answer without what the model wrote for itself. */
export function stripInternalThinking(text: string): CleanedText {
  return new AnswerCleaner().add(text);
}

type Place = "text" | "code" | "hidden" | "thinking";

/**
 * Cleans an answer while it arrives, at the price of the new piece alone. After every piece the answer
 * is what `stripInternalThinking` makes of the whole text so far.
 */
export class AnswerCleaner {
  /** Everything up to the last line break, cleaned. */
  private done: Cleaning = { kept: "", gap: 0, place: "text", fence: 0, hasThinking: false, narration: "" };
  private lastLine = "";

  add(piece: string): CleanedText {
    const lines = (this.lastLine + piece).split("\n");
    this.lastLine = lines.pop() ?? "";
    for (const line of lines) takeLine(this.done, line);
    const now = { ...this.done };
    takeLine(now, this.lastLine);
    return { cleanContent: now.kept, hasThinking: now.hasThinking, narration: now.narration };
  }
}

interface Cleaning {
  kept: string;
  /** Empty lines met since the last line that was kept. */
  gap: number;
  place: Place;
  /** The length of the fence that opened the code: a shorter one inside belongs to the code. */
  fence: number;
  hasThinking: boolean;
  narration: string;
}

function takeLine(state: Cleaning, line: string): void {
  const trimmed = line.trim();
  const opens = OPENERS.some((opener) => trimmed.startsWith(opener));
  if (opens || state.place === "thinking") {
    const closer = CLOSERS.find((mark) => line.includes(mark));
    state.hasThinking = true;
    state.place = closer ? "text" : "thinking";
    const rest = closer ? (line.split(closer)[1] ?? "") : "";
    if (rest.trim() !== "") keep(state, rest);
    return;
  }
  const fence = /^`{3,}/.exec(trimmed)?.[0].length ?? 0;
  if (fence >= 3 && (state.place === "text" || fence >= state.fence)) {
    const isOpening = state.place === "text";
    const isHidden = state.place === "hidden" || (isOpening && isHiddenBlock(trimmed.slice(fence)));
    state.hasThinking ||= isHidden;
    state.place = isOpening ? (isHidden ? "hidden" : "code") : "text";
    state.fence = fence;
    if (isHidden) return;
  } else if (state.place === "hidden") {
    return;
  } else if (state.place === "text" && isNarration(trimmed)) {
    state.hasThinking = true;
    state.narration += (state.narration && "\n") + trimmed;
    return;
  }
  if (trimmed !== "<turn|>") keep(state, line);
}

function keep(state: Cleaning, line: string): void {
  if (line === "") {
    state.gap += 1;
    return;
  }
  if (state.kept !== "")
    state.kept += "\n".repeat(1 + (state.place === "code" ? state.gap : Math.min(state.gap, 1)));
  state.kept += line;
  state.gap = 0;
}
