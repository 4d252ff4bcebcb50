import { prepareTextReaders } from "../document/textReader";
import { prepareWorker } from "../engine/engine";

/** Lets the workers of the next document load the engine when there is time, so that it opens at once. */
export function prepareNextDocument(): void {
  requestIdleCallback(() => {
    prepareWorker();
    prepareTextReaders();
  });
}
