/*
 * Checks that colouring keeps the code's text intact, for names of languages and endings of files
 * alike.
 */
import { expect, it } from "vitest";
import { loadColouring } from "./highlight";

it.each(["python", "py", "ts", "sh", "julia", "c++", "tex", "json"])(
  "colours %s without changing it",
  async (name) => {
    const code = 'x = "1" # end\n\n% \\alpha if (x) { y }';
    const spans = (await loadColouring(name))?.(code);
    // Line breaks come as spans too, so joining them must restore the code exactly.
    expect(spans?.map((span) => span.text).join("")).toBe(code);
    expect(spans?.some((span) => span.look !== "")).toBe(true);
  },
);

it("leaves unknown languages plain", async () => {
  expect(await loadColouring("nothing")).toBeNull();
});
