/** What is costly to make, such as editors, comes one at a time, whenever the page has nothing else to do. */

type Work = () => void;

const waiting = new Set<Work>();
/** A busy page gets on with it all the same, in ms. */
const PATIENCE = 250;

/** Answers a function that gives the turn up. */
export function takeTurn(work: Work): () => void {
  if (waiting.size === 0) requestIdleCallback(next, { timeout: PATIENCE });
  waiting.add(work);
  return () => waiting.delete(work);
}

function next(): void {
  const [work] = waiting;
  if (!work) return;
  work();
  waiting.delete(work);
  if (waiting.size > 0) requestIdleCallback(next, { timeout: PATIENCE });
}
