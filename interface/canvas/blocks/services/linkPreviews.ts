import type { LinkPreview } from "../../../../bridge/system";
import { bridge } from "../../../shared/bridge/bridge";
import type { CanvasObject } from "../../model/objects";
import type { Canvas } from "../../state/canvas";
import { offlineLinkPreview, type LinkContent } from "../link/webAddress";

type Link = CanvasObject & { content: LinkContent };

function waitsForPreview(object: CanvasObject | undefined): object is Link {
  const { url, previewFetched } = (object?.content ?? {}) as LinkContent;
  return object?.type === "link" && Boolean(url) && previewFetched !== true;
}

/**
 * Gives link blocks their previews, one page at a time. An answer belongs to its address: it reaches the
 * block whatever happened meanwhile, and a block that undo brings back.
 */
export function fetchLinkPreviews({ objects, store }: Canvas): () => void {
  const answers = new Map<string, Promise<LinkPreview>>();
  let last: Promise<unknown> = Promise.resolve();
  let isClosed = false;

  async function complete(id: string, url: string): Promise<void> {
    let answer = answers.get(url);
    if (!answer) {
      answer = last.then(() => (isClosed ? offlineLinkPreview(url) : fetchLinkPreview(url)));
      answers.set(url, answer);
      last = answer;
    }
    const preview = await answer;
    const block = objects.byId.get(id);
    if (isClosed || !waitsForPreview(block) || block.content.url !== url) return;
    const content = { ...block.content, preview, previewFetched: true };
    objects.replaceCurrentStep((list) => list.with(list.indexOf(block), { ...block, content }));
  }

  const look = (changed: CanvasObject[]): void => {
    for (const object of changed) {
      if (waitsForPreview(object)) void complete(object.id, object.content.url ?? "");
    }
  };
  look(store.getState().objects);
  const unsubscribe = objects.subscribe(({ added }) => look(added));
  return () => {
    isClosed = true;
    unsubscribe();
  };
}

async function fetchLinkPreview(url: string): Promise<LinkPreview> {
  // A page that cannot be read leaves the card as it is.
  const answer = await bridge()
    .linkPreview?.(url)
    .catch(() => null);
  return (answer?.success && answer.preview) || offlineLinkPreview(url);
}
