import { onFileChanged } from "../../shared/files/fileChanges";
import type { Canvas } from "./canvas";

const SHORTEST_PAUSE = 200;

/** Shows what other windows and programs write into an open notebook's file. Answers how to stop. */
export function followFile({
  place,
  pointer,
  saving,
  sections,
}: Pick<Canvas, "place" | "pointer" | "saving" | "sections">): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** Long notebooks are read again less often. */
  let pause = SHORTEST_PAUSE;

  const lookSoon = (): void => {
    timer ??= setTimeout(() => {
      timer = undefined;
      // Nothing moves under the pen.
      if (pointer.id !== null) lookSoon();
      // What is wrong with the file is told by the next save.
      else look().catch(() => undefined);
    }, pause);
  };

  async function look(): Promise<void> {
    const revision = await sections.refresh();
    const started = performance.now();
    if (revision !== undefined) await saving.catchUp(revision);
    pause = Math.max(SHORTEST_PAUSE, 20 * (performance.now() - started));
  }

  const stop = place.filePath === "" ? undefined : onFileChanged(place.filePath, lookSoon);
  return () => {
    clearTimeout(timer);
    stop?.();
  };
}
