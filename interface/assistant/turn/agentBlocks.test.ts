/*
 * Checks how paper questions, plans and reports are read out of plain text, and what remains of a
 * report in the history.
 */
import { expect, it } from "vitest";
import { paperQuery, parsePlan, parseReport, shortenForHistory } from "./agentBlocks";

// The prefix is cut at the start of the text alone, so the second question is searched for as a
// whole. The third mentions papers without a phrase that asks for them.
it.each([
  ["Find papers about spin glasses", "spin glasses"],
  ["Any key papers on CRISPR?", "Any key papers on CRISPR?"],
  ["Explain the papers", null],
])("searches papers for %j", (text, query) => {
  expect(paperQuery(text)).toBe(query);
});

// Without labels or numbers, each line replaces the goal in turn, so "three" is left, while the
// steps are the lines after the first. In the JSON case the empty step is named by its position.
it.each([
  [
    "Goal: Map the phase diagram\n1. Collect data\n2) Fit model",
    "Map the phase diagram",
    ["Collect data", "Fit model"],
  ],
  ["one\ntwo\nthree", "three", ["two", "three"]],
  ['{"goal": "G", "steps": [{"name": "N"}, {}]}', "G", ["N", "Step 2"]],
])("reads the plan %j", (body, goal, titles) => {
  const plan = parsePlan(`Text\n\`\`\`plan\n${body}\n\`\`\``);
  expect([plan?.goal, plan?.steps.map((step) => step.title)]).toEqual([goal, titles]);
});

it("takes a report out of an answer, and its body out of the history", () => {
  const answer = 'Done.\n```research:report\n{"title": "Heat", "content": "<p>long</p>"}\n```\nBye';
  expect(parseReport(answer)).toEqual({ title: "Heat", content: "<p>long</p>" });
  expect(shortenForHistory(answer)).toMatch(
    /^Done\.\n```research:report\n\{"summary": "HTML.*"\}\n```\nBye$/,
  );
  expect(parseReport("```html\n<h1>Page</h1>\n```")).toEqual({ title: "Page", content: "<h1>Page</h1>" });
});
