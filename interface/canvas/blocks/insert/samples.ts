/** What new blocks hold, to show what they are for. */
export const samples = {
  markdown: "## Research Notes\n\nNotes with **bold** text, lists, and inline $E=mc^2$ or $$display$$ math.",
  text: "Type research notes here...",
  equation: "\\partial_t P = D \\nabla^2 P",
  header: "Header 1",
  code: 'import sympy as sp\nx = sp.Symbol("x")\nsp.diff(x**2, x)',
};

const texts = new Set(Object.values(samples));

/** A block's editor selects its sample, so that typing or pasting takes its place. */
export function selectSample({
  currentTarget,
}: {
  currentTarget: HTMLInputElement | HTMLTextAreaElement;
}): void {
  if (isSample(currentTarget.value)) currentTarget.select();
}

export function isSample(text: string): boolean {
  return texts.has(text);
}
