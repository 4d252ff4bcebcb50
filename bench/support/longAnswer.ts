/**
 * Writes a long Markdown text of fifty sections with one shape and lists its formulas beside it.
 * The state is a position for the words and the list of formulas itself; both start anew with each
 * call, so the result repeats. The parts of a section are evaluated from top to bottom, which
 * keeps the list in the order of the text.
 */
const FORMULAS = [
  (n: number) => String.raw`\frac{\partial^2 u_{${n}}}{\partial t^2} = c_{${n}}^2 \nabla^2 u_{${n}}`,
  (n: number) => String.raw`\int_0^{\infty} e^{-a_{${n}} x^2}\,dx = \frac{1}{2}\sqrt{\frac{\pi}{a_{${n}}}}`,
  (n: number) => String.raw`E_{${n}} = \hbar\omega\left(${n} + \tfrac12\right)`,
  (n: number) => String.raw`\alpha_{${n}}`,
  (n: number) => String.raw`x_{${n}}^2 + y_{${n}}^2`,
];
const WORDS =
  "the energy of the system decays slowly while the phase of the driving field moves ahead of the response and the amplitude follows the envelope that was measured before".split(
    " ",
  );

/** An answer of 100 kB with headings, lists, tables, code and 300 formulas, always the same. */
export function longAnswer(): { text: string; formulas: { tex: string; isDisplay: boolean }[] } {
  const formulas: { tex: string; isDisplay: boolean }[] = [];
  let at = 0;
  // The position runs on from call to call, so passages differ: it goes 0, 17, 544, and the first
  // two words are "the follows".
  const words = (count: number): string =>
    Array.from({ length: count }, () => WORDS[(at = (at * 31 + 17) % 997) % WORDS.length]).join(" ");
  const formula = (isDisplay = false): string => {
    // Counted before the push, so numbers start at 1, and formula 5 is the first to use the first
    // pattern. Six formulas a section against five patterns let each pattern come up as the
    // displayed one.
    const number = formulas.length + 1;
    const tex = FORMULAS[number % FORMULAS.length]?.(number) ?? "";
    formulas.push({ tex, isDisplay });
    return isDisplay ? `$$${tex}$$` : `$${tex}$`;
  };
  const sections = Array.from({ length: 50 }, (_, section) =>
    [
      `## Section ${section + 1}`,
      "",
      `${words(45)} ${formula()} ${words(35)} **${words(3)}** and ${formula()} ${words(40)}.`,
      "",
      formula(true),
      "",
      `- ${words(20)} ${formula()}`,
      `- *${words(4)}* ${words(30)}`,
      "",
      "| quantity | value |",
      "|---|--:|",
      `| ${formula()} | ${section}.5 |`,
      `| ${words(4)} | ${section} |`,
      "",
      "```python",
      `def step_${section}(x):`,
      `    """${words(8)}"""`,
      `    return x ** 2 + ${section}  # ${words(5)}`,
      "```",
      "",
      `${words(90)} ${formula()}.`,
      "",
    ].join("\n"),
  );
  return { text: sections.join("\n"), formulas };
}
