/** Waits for a model's answer until the user has enough of it, and then rejects with a sentence fit to show. */
export function unlessStopped<Answer>(answer: Promise<Answer>, signal: AbortSignal): Promise<Answer> {
  const stopped = new Promise<never>((_, reject) => {
    const stop = (): void => reject(new Error("Stopped. Nothing on the page was changed."));
    if (signal.aborted) stop();
    signal.addEventListener("abort", stop, { once: true });
  });
  return Promise.race([answer, stopped]);
}
