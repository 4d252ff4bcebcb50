/*
 * Checks, without any network, how typed text becomes an address, which addresses hold a video id,
 * and what a card shows before its page is read.
 */
import { expect, it } from "vitest";
import { normalizeWebUrl, offlineLinkPreview, youtubeVideoId } from "./webLinks";

it.each([
  [" arxiv.org/abs/1706.03762 ", "https://arxiv.org/abs/1706.03762"],
  ["HTTP://Example.org", "http://example.org/"],
  ["localhost", ""],
  ["two words.org", ""],
  ["", ""],
])("%j is the address %j", (text, url) => {
  // A host without a dot is refused, and a space in the host makes the URL parser throw; both end
  // as "".
  expect(normalizeWebUrl(text)).toBe(url);
});

it.each([
  "https://youtu.be/dQw4w9WgXcQ?t=3",
  "https://www.youtube.com/watch?list=x&v=dQw4w9WgXcQ",
  "https://m.youtube.com/shorts/dQw4w9WgXcQ",
  "https://www.youtube-nocookie.com/embed/dQw4w9WgXcQ",
])("finds the video of %s", (url) => {
  expect(youtubeVideoId(url)).toBe("dQw4w9WgXcQ");
});

it.each([
  "https://example.org/dQw4w9WgXcQ",
  "https://notyoutube.com/watch?v=dQw4w9WgXcQ",
  "https://www.youtube.com/feed/subscriptions",
  "dQw4w9WgXcQ",
])("finds no video in %s", (url) => {
  // A longer name that merely ends in the site's, such as "notyoutube.com", must not pass.
  expect(youtubeVideoId(url)).toBeNull();
});

it("titles the card of a page nobody looked at with its host", () => {
  expect(offlineLinkPreview("www.example.org/a")).toMatchObject({ kind: "web", title: "example.org" });
});
