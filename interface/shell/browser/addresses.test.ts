/*
 * Checks which typed texts count as addresses and which are searched for, and what a tab is called
 * before its page has given a title.
 */
import { expect, it } from "vitest";
import { START_PAGE, titleForUrl, toBrowserUrl } from "./addresses";

it.each([
  ["  ", START_PAGE],
  ["HTTP://a.org/x", "HTTP://a.org/x"],
  ["app-file:///home/a.html", "app-file:///home/a.html"],
  ["arxiv.org/abs/1706.03762?x=1#s", "https://arxiv.org/abs/1706.03762?x=1#s"],
  ["localhost:8888/lab", "https://localhost:8888/lab"],
  ["uni-münchen.de", "https://uni-münchen.de"],
])("%j is the address %s", (text, address) => {
  expect(toBrowserUrl(text)).toBe(address);
});

it.each(["entropy", "arxiv.org attention paper", "what is 1.5 / 2", "a & b?"])(
  "%j is searched for",
  (text) => {
    // Reading `q` back from the parsed address proves the encoding: a bare "&" would have cut "a &
    // b?" short.
    expect(new URL(toBrowserUrl(text)).searchParams.get("q")).toBe(text);
  },
);

// The first case also holds "arxiv.org" in its query; Google Scholar wins because it stands
// earlier in the list.
it.each([
  ["https://scholar.google.com/scholar?q=arxiv.org", "Google Scholar"],
  ["https://www.example.org/a", "www.example.org"],
  ["no address", "no address"],
])("a tab on %s is called %s", (address, title) => {
  expect(titleForUrl(address)).toBe(title);
});
