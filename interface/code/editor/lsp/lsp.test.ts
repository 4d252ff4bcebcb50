import { expect, test, vi } from "vitest";
import { parseDefinitionResult } from "./definition";
import { fileUriToPath, pathToFileUri, sameFilePath } from "./fileUris";
import { RequestTracker } from "./RequestTracker";
import { stoppedText } from "./status";

test.each([
  [String.raw`C:\Users\Ana Lee\proj`, "file:///C:/Users/Ana%20Lee/proj", "C:/Users/Ana Lee/proj"],
  ["/home/ana/x#1.py", "file:///home/ana/x%231.py", "/home/ana/x#1.py"],
  [String.raw`\\server\share\x.py`, "file:///server/share/x.py", "/server/share/x.py"],
])("%s has the address %s", (path, uri, back) => {
  expect(pathToFileUri(path)).toBe(uri);
  expect(fileUriToPath(uri)).toBe(back);
});

test("other addresses name no file, and a host stays part of the path", () => {
  expect(fileUriToPath("FILE://server/share/x.py")).toBe("//server/share/x.py");
  expect(fileUriToPath("file:///%zz")).toBeNull();
  expect(fileUriToPath("https://a/b")).toBeNull();
  expect(sameFilePath("file:///c%3A/Work/a.py", String.raw`C:\work\A.py`)).toBe(true);
});

test("a definition is read from each of the forms that servers use", () => {
  const range = { start: { line: 4, character: 2 } };
  const place = { uri: "file:///a", line: 4, character: 2 };
  expect(parseDefinitionResult({ uri: "file:///a", range })).toEqual(place);
  expect(
    parseDefinitionResult([{ targetUri: "file:///a", targetRange: {}, targetSelectionRange: range }]),
  ).toEqual(place);
  for (const nothing of [null, [], "x", { uri: "file:///a" }, { range }]) {
    expect(parseDefinitionResult(nothing)).toBeNull();
  }
});

test("the first slow request is reported once, and all that wait fail when the server is gone", () => {
  vi.useFakeTimers();
  const onSlow = vi.fn();
  const tracker = new RequestTracker(onSlow);
  tracker.sent('{"id":1,"method":"initialize"}');
  tracker.sent('{"method":"initialized"}');
  tracker.sent('{"id":2,"method":"textDocument/hover"}');
  tracker.received('{"id":1,"result":{}}');
  tracker.received('{"id":2,"method":"workspace/configuration"}');
  vi.advanceTimersByTime(9000);
  tracker.sent('{"id":3,"method":"textDocument/completion"}');
  vi.advanceTimersByTime(9000);
  expect(onSlow.mock.calls).toEqual([["textDocument/hover"]]);
  const failures = tracker.failAll("gone").map((json) => JSON.parse(json) as unknown);
  const error = { code: -32099, message: "gone" };
  expect(failures).toEqual([2, 3].map((id) => ({ jsonrpc: "2.0", id, error })));
  expect(tracker.failAll("gone")).toEqual([]);
  vi.useRealTimers();
});

test.each([
  [
    "python",
    "pyright language server exited with code 1",
    "Python: language server stopped (exited with code 1). Using ruff and the grammar.",
  ],
  ["cpp", "", "C/C++: language server stopped. Using the grammar only."],
] as const)("a stopped %s server says what is left", (language, reason, text) => {
  expect(stoppedText(language, reason)).toBe(text);
});
