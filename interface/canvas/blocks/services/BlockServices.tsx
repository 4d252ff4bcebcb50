/*
 * Starts the listeners and background jobs for an open notebook's blocks and renders nothing
 * itself. Each starter returns the function that ends it.
 */
import { useEffect } from "react";
import { useCanvas } from "../../state/canvas";
import { listenForBlocks } from "../insert/blockTransfers";
import { listenForInserts } from "../insert/insertEvent";
import { listenForPictures } from "../insert/pictureTransfers";
import { listenForText } from "../insert/textTransfers";
import { keepDrawingPictures } from "./drawingPictures";
import { fetchLinkPreviews } from "./linkPreviews";

/** What the blocks of an open notebook need while they are out of view. */
export function BlockServices() {
  const canvas = useCanvas();
  useEffect(() => {
    const endings = [
      listenForInserts(canvas),
      listenForBlocks(canvas),
      listenForText(canvas),
      listenForPictures(canvas),
      keepDrawingPictures(canvas),
      fetchLinkPreviews(canvas),
    ];
    // Runs on unmount and before the effect starts for another canvas, so two canvases are not
    // served at once.
    return () => {
      for (const end of endings) end();
    };
  }, [canvas]);
  return null;
}
