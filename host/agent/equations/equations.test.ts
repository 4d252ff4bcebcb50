import { describe, expect, it } from "vitest";
import { testHostForEach } from "../testHost";

const test = testHostForEach();

/** What the page learns about the equations of an answer, as "kind status". */
async function accountOf(text: string): Promise<string[]> {
  test.models.reply({ text });
  const { equationProvenance = {} } = await test.ask("Derive", 3);
  return Object.values(equationProvenance).map(({ kind, status }) => `${kind} ${status}`.trim());
}

describe("the equations of an answer", () => {
  it("are marked as far as they can be checked", async () => {
    const cases: [string, string][] = [
      [String.raw`\sin^2 x + \cos^2 x = 1`, "derived PASS"],
      [String.raw`f(x) = (x+1)^2 = x^2 + 2x + 1`, "derived PASS"],
      [String.raw`\ln(ab) = \ln a + \ln b`, "derived PASS"],
      [String.raw`F = 9.81 \cdot 2 = 19.6`, "derived UNPROVEN"],
      [String.raw`p = \frac{2}{3} \times 10^{-3} = 6.67 \times 10^{-4}`, "derived UNPROVEN"],
      [String.raw`2 + 2 = 5`, "derived FAIL"],
      [String.raw`g(x) = (x+1)^2 = x^2 + 2x + 2`, "derived FAIL"],
      // Nothing can be said about definitions, conditions, rounded factors and what has two readings.
      [String.raw`E = mc^2`, "unaccounted"],
      [String.raw`a = \frac{2}{3} x = 0.667 x`, "unaccounted"],
      [String.raw`f(a+b) + f(a-b) = f(2a)`, "unaccounted"],
      [String.raw`k = h/2\pi = \frac{h}{2\pi}`, "unaccounted"],
      [String.raw`A = \begin{pmatrix} 1 & 2 \\ 3 & 4 \end{pmatrix} = 5`, "unaccounted"],
      [String.raw`\sum_i a_i = 1`, "unaccounted"],
      [String.raw`\log 100 = 2`, "unaccounted"],
    ];
    const text = cases.map(([source]) => `$$${source}$$`).join("\n\n");
    expect(await accountOf(text)).toEqual(cases.map(([, account]) => account));
  }, 20_000);

  it("are not called wrong when the text puts a condition on them", async () => {
    const step = "$$H = p^2 + q^2 = 1 - 2pq$$";
    expect(await accountOf(`As $p + q = 1$:\n${step}`)).toEqual(["unaccounted"]);
  }, 20_000);

  it("have a map only when they follow from each other", async () => {
    const text = String.raw`\begin{align} f(x) &= (x+1)^2 \\ &= x^2 + x + x + 1 \\ &= x^2 + 2x + 1 \end{align}`;
    test.models.reply({ text });
    const { derivationGraph } = await test.ask("Derive", 3);
    expect(derivationGraph?.counts).toEqual({
      results: 2,
      base: 1,
      approximations: 0,
      failed: 0,
      implicit: 0,
    });
    expect(derivationGraph?.nodes[1]?.label).toBe("x^2 + x + x + 1");
    expect(derivationGraph?.nodes[0]).toMatchObject({ label: "(x+1)^2", equations: ["T3.1"] });
    test.models.reply({ text: "$$E = mc^2$$" });
    expect(await test.ask("And?", 4)).not.toHaveProperty("derivationGraph");
  }, 20_000);
});
