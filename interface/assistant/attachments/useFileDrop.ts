/*
 * Tracks a drag over an element and passes the dropped data on. The handlers share one counter of
 * entered elements, and `isOver` is true while it is above zero. Drags that carry nothing
 * attachable are left to the browser.
 */
import { useEffect, useState, type DragEvent } from "react";
import { draggedPicture } from "../../shared/pictures/draggedPicture";

function carriesFiles(event: DragEvent): boolean {
  // Until the drop, the browser reveals only the types of the data, not its contents.
  const { types } = event.dataTransfer;
  return types.includes("Files") || types.includes("text/uri-list") || draggedPicture() !== null;
}

/** Lets files be dropped on an element, and tells whether some are held over it. */
export function useFileDrop(onDrop: (data: DataTransfer) => void): {
  isOver: boolean;
  handlers: Record<"onDragEnter" | "onDragOver" | "onDragLeave" | "onDrop", (event: DragEvent) => void>;
} {
  // Entering a child comes before leaving its parent, so the visits are counted.
  const [depth, setDepth] = useState(0);
  useEffect(() => {
    // A drag may end without a last leave event, which would leave the counter above zero.
    const end = (): void => setDepth(0);
    const events = ["dragend", "drop", "blur"];
    for (const event of events) window.addEventListener(event, end);
    return () => {
      for (const event of events) window.removeEventListener(event, end);
    };
  }, []);
  return {
    isOver: depth > 0,
    handlers: {
      onDragEnter: (event) => carriesFiles(event) && setDepth((last) => last + 1),
      onDragLeave: (event) => carriesFiles(event) && setDepth((last) => Math.max(0, last - 1)),
      onDragOver(event) {
        if (!carriesFiles(event)) return;
        // Without this the browser refuses the drop and `onDrop` never fires.
        event.preventDefault();
        event.dataTransfer.dropEffect = "copy";
      },
      onDrop(event) {
        if (!carriesFiles(event)) return;
        event.preventDefault();
        setDepth(0);
        onDrop(event.dataTransfer);
      },
    },
  };
}
