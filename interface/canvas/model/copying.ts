import { isFlowBlock } from "./flow";
import { moveObject } from "./lasso";
import { newObjectId, type CanvasObject } from "./objects";

/** Copies that stand on their own: moved, free to be moved further, and in front of `present`. */
export function copiesOf(
  originals: CanvasObject[],
  present: CanvasObject[],
  dx: number,
  dy: number,
): CanvasObject[] {
  const top = present.reduce((highest, object) => Math.max(highest, object.zIndex || 0), 0);
  return originals.map((object, index) => {
    const { supersededBy: _replaced, ...rest } = moveObject(object, dx, dy);
    const { texBlockId: _mirrored, ...content } = rest.content;
    return {
      ...rest,
      id: newObjectId(`dup${index}`),
      zIndex: top + 1 + index,
      content,
      isEditing: false,
      isLocked: false,
      ...(isFlowBlock(object) ? { flow: false } : {}),
    };
  });
}
