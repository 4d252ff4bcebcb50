/*
 * Pins down what the link block's address helpers accept: which typed text becomes a full address,
 * which addresses yield a video id, and what a link card holds when no page was read.
 */
import { describe, expect, it } from "vitest";
import { normalizeWebUrl, offlineLinkPreview, siteHostName, youtubeVideoId } from "./webAddress";

const VIDEO = "dQw4w9WgXcQ";

describe("a typed address", () => {
  it.each([
    [" arxiv.org/abs/2101.1 ", "https://arxiv.org/abs/2101.1"],
    ["HTTP://A.org", "http://a.org/"],
    ["localhost", ""],
    ["not an address", ""],
    ["", ""],
  ])("%j is %j", (typed, expected) => expect(normalizeWebUrl(typed)).toBe(expected));

  // The host and the kind of path both count: a channel path gives null although its last part has
  // the form of an id, and so does a host that merely ends in the same letters.
  it.each([
    [`https://youtu.be/${VIDEO}?t=3`, VIDEO],
    [`https://m.youtube.com/watch?a=1&v=${VIDEO}`, VIDEO],
    [`https://www.youtube-nocookie.com/embed/${VIDEO}`, VIDEO],
    [`https://youtube.com/shorts/${VIDEO}`, VIDEO],
    [`https://youtube.com/channel/${VIDEO}`, null],
    [`https://notyoutube.com/watch?v=${VIDEO}`, null],
    [`https://example.org/${VIDEO}`, null],
  ])("%s leads to video %s", (url, id) => expect(youtubeVideoId(url)).toBe(id));

  it("has a card without the network", () => {
    expect(siteHostName("https://www.a.org/b")).toBe("a.org");
    expect(offlineLinkPreview("a.org/b")).toMatchObject({
      url: "https://a.org/b",
      kind: "web",
      title: "a.org",
    });
  });
});
