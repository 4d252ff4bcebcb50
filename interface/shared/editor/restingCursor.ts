import type { Extension } from "@codemirror/state";
import { EditorView, ViewPlugin } from "@codemirror/view";

const RESTS_AFTER = 500;

/**
 * Lets the cursor blink only while nothing is typed. The component begins the blinking anew with each key,
 * which takes the browser longer than all the rest.
 */
export const restingCursor: Extension = [
  ViewPlugin.fromClass(
    class {
      private timer: ReturnType<typeof setTimeout> | undefined;
      constructor(private readonly view: EditorView) {
        this.wait();
      }
      update(): void {
        this.wait();
      }
      destroy(): void {
        clearTimeout(this.timer);
      }
      private wait(): void {
        const { classList } = this.view.scrollDOM;
        classList.remove("cm-resting");
        clearTimeout(this.timer);
        this.timer = setTimeout(() => classList.add("cm-resting"), RESTS_AFTER);
      }
    },
  ),
  EditorView.theme({
    ".cm-scroller:not(.cm-resting) > .cm-cursorLayer": { animation: "none !important" },
  }),
];
