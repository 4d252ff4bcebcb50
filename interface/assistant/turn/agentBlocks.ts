/*
 * Finds fenced blocks in an answer by regular expression and turns them into plans, reports and
 * scripts. Plans and reports are tried as JSON first and then as looser text or HTML, with default
 * names for what is absent. The same fences are rewritten in the other direction when old messages
 * go back to the model with shorter bodies.
 */
import type { Plan, ReportBlock } from "../conversation/messages";

/** Blocks that an answer carries besides its text, and the paper search that a question asks for. */

const PAPER_PHRASES =
  /find papers|search papers|recommend papers|suggest papers|key papers|research papers|find and suggest|literature on|literature about|literature review|papers about|papers on|papers related/i;
const PAPER_PREFIX =
  /^(?:find and suggest key research papers about: |write a brief literature review on: |find papers about |search papers on |papers about |papers on )/i;

/** What to search papers for, or null when the text asks for none. */
export function paperQuery(text: string): string | null {
  // The phrase may stand anywhere, while the prefix counts at the start alone: "Find papers about
  // spin glasses" becomes "spin glasses".
  if (!PAPER_PHRASES.test(text)) return null;
  return text.replace(PAPER_PREFIX, "").trim() || null;
}

function parseJson(text: string): Record<string, unknown> | null {
  try {
    const value: unknown = JSON.parse(text);
    // Numbers, strings and null are valid JSON but have no fields to read, so they count as a
    // failed parse.
    return typeof value === "object" && value !== null ? (value as Record<string, unknown>) : null;
  } catch {
    return null;
  }
}

function textOr(value: unknown, fallback: string): string {
  return typeof value === "string" && value !== "" ? value : fallback;
}

function steps(titles: readonly string[]): Plan["steps"] {
  return titles.map((title, index) => ({ id: `step-${index}`, title, description: "", status: "pending" }));
}

const UNNAMED_GOAL = "Research Task";
const GOAL_LINE = /^(?:goal|objective|task)\s*[:：]\s*(.+)$/i;
/**
 * Accepts "1. Fit", "2) Fit", "Step 3: Fit", "- Fit" and "* Fit", and captures "Fit" from each.
 */
const STEP_LINE = /^(?:\d+[.)]|step\s*\d+\s*[:：]|[-*]\s)\s*(.+)$/i;

export function parsePlan(answer: string): Plan | undefined {
  const body = /```plan\b([\s\S]*?)```/.exec(answer)?.[1]?.trim();
  if (!body) return undefined;
  const json = parseJson(body);
  if (json) {
    // A JSON plan without a list of steps is still a plan, with no steps. A text plan without
    // steps is undefined.
    const listed = Array.isArray(json.steps) ? (json.steps as Record<string, unknown>[]) : [];
    return {
      goal: textOr(json.goal, UNNAMED_GOAL),
      steps: listed.map((step, index) => ({
        id: textOr(step.id, `step-${index}`),
        title: textOr(step.title, textOr(step.name, `Step ${index + 1}`)),
        description: textOr(step.description, ""),
        status: "pending",
      })),
      currentStep: 0,
    };
  }
  // An empty line yields an empty array, which `flatMap` drops.
  const lines = body.split("\n").flatMap((line) => line.trim() || []);
  let goal = UNNAMED_GOAL;
  const titles: string[] = [];
  for (const line of lines) {
    const named = GOAL_LINE.exec(line)?.[1];
    const step = STEP_LINE.exec(line)?.[1];
    // A labelled goal counts wherever it stands. An unlabelled line counts as the goal until the
    // first step, and is ignored after it.
    if (named) goal = named.trim();
    else if (step) titles.push(step.trim());
    else if (titles.length === 0) goal = line;
  }
  // With no recognisable steps, the lines after the first serve as steps. A single line therefore
  // gives no plan.
  if (titles.length === 0) titles.push(...lines.slice(1));
  return titles.length === 0 ? undefined : { goal, steps: steps(titles), currentStep: 0 };
}

const UNNAMED_REPORT = "Research Report";

export function parseReport(answer: string): Pick<ReportBlock, "title" | "content"> | undefined {
  const body = /```(?:research:report|research_report)\b([\s\S]*?)```/.exec(answer)?.[1];
  // A report block that does not parse as an object falls through to the search for an HTML block.
  const json = body && parseJson(body);
  if (json) return { title: textOr(json.title, UNNAMED_REPORT), content: textOr(json.content, "") };
  const page = /```(?:html|report)\b([\s\S]*?)```/.exec(answer)?.[1];
  // A block without any tag is not taken for a page.
  if (!page?.includes("<")) return undefined;
  // The back-reference makes the closing tag match the opening one. A heading with tags inside it
  // does not match, and an empty title gets the default name.
  const title = /<(title|h1)[^>]*>([^<]*)<\/\1>/i.exec(page)?.[2]?.trim();
  return { title: title || UNNAMED_REPORT, content: page.trim() };
}

const REPORT_SENT = "HTML Report Generated (Content stripped for context efficiency)";

/** A message as it is sent back to the model: without the bodies of long blocks that it wrote before. */
export function shortenForHistory(text: string): string {
  // The replacements are functions, because in a replacement string a `$` from the topic could be
  // read as a pattern.
  return text
    .replace(/```research:report\b[\s\S]*?```/g, () => fence("research:report", { summary: REPORT_SENT }))
    .replace(/```research[:_]deep[:_-]start\b([\s\S]*?)```/g, (_, body: string) => {
      // A body that does not parse, or has no topic, leaves the status alone in the block.
      const topic = parseJson(body)?.topic;
      return fence("research:deep-start", {
        ...(topic === undefined ? {} : { topic: String(topic) }),
        status: "Initiated",
      });
    });
}

function fence(label: string, fields: Record<string, string>): string {
  // Keys and values are escaped as JSON, so line breaks in a topic cannot split the object over
  // several lines.
  const members = Object.entries(fields).map(
    ([key, value]) => `${JSON.stringify(key)}: ${JSON.stringify(value)}`,
  );
  return `\`\`\`${label}\n{${members.join(", ")}}\n\`\`\``;
}

/** The first Python script in an answer. */
export function scriptIn(answer: string): string | null {
  // The label must end its line, so "python3" does not match. An empty block gives null, like none
  // at all.
  return /```(?:python|py)(?::run)?[ \t]*\n([\s\S]*?)```/.exec(answer)?.[1]?.trim() || null;
}
