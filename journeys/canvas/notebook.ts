/*
 * Gives the canvas journeys their notebook and the means to write in it and look at it. A notebook
 * is put on the disk as Ink.rnb and opened through the file tree; Pen then sends input through a
 * DevTools session, and hasInk reads the canvas pixels back. Places for both count from the corner
 * of the page in view, so a place that was written can be looked up unchanged.
 */
import { expect, type CDPSession, type Locator, type Page } from "@playwright/test";
import type { CanvasObject, NotebookCell } from "../../bridge/notebooks";
import { openProject, type Workspace } from "../support/workspace";

export type Place = [x: number, y: number];

/** The content of a notebook file. */
export interface NotebookFile {
  title: string;
  objects: CanvasObject[];
  cells?: Pick<NotebookCell, "id" | "title" | "level">[];
}

/** An object with the fields that every one has. */
export function object(
  id: string,
  type: string,
  place: Partial<CanvasObject>,
  content: object,
): CanvasObject {
  const common = { x: 40, y: 40, width: 400, height: 120, zIndex: 1, isEditing: false, createdAt: 1 };
  // The given place comes after the common fields, so it can override them.
  return { id, type, ...common, ...place, content: { ...content } };
}

/** Puts a notebook into the project and opens it. Answers its page. */
export async function openNotebook(
  page: Page,
  workspace: Workspace,
  content: Partial<NotebookFile> = {},
): Promise<Locator> {
  await workspace.write(
    "Ink.rnb",
    JSON.stringify({
      id: "nb_journey",
      title: "Ink",
      version: "2.0",
      updated_at: 1,
      objects: [],
      ...content,
    }),
  );
  await openProject(page, workspace);
  return reopenNotebook(page);
}

/**
 * Needs the project open with its file tree in view, and works in a second window too.
 */
export async function reopenNotebook(page: Page): Promise<Locator> {
  await page.getByRole("treeitem", { name: "Ink.rnb" }).click();
  const paper = page.getByRole("application", { name: "Notebook page" });
  await expect(paper).toBeVisible();
  return paper;
}

/**
 * Sees what has reached the disk, which may lag behind the page, so callers poll it after a
 * change.
 */
export async function readNotebook(workspace: Workspace): Promise<NotebookFile> {
  return JSON.parse(await workspace.read("Ink.rnb")) as NotebookFile;
}

/** A pen on the page. Places count from the page's corner in view. */
export class Pen {
  private constructor(
    private readonly session: CDPSession,
    private readonly corner: Place,
  ) {}

  /**
   * The corner is measured once; if the page moves within the window, a new pen is needed.
   */
  static async on(page: Page, paper: Locator): Promise<Pen> {
    const box = await paper.boundingBox();
    return new Pen(await page.context().newCDPSession(page), [box?.x ?? 0, box?.y ?? 0]);
  }

  /** Writes along the places, pressing harder towards the end. */
  async write(...places: Place[]): Promise<void> {
    // At least one place is required. A single one is pressed and released on the spot.
    const [first, ...others] = places as [Place, ...Place[]];
    await this.send("mousePressed", first, 0.2);
    for (const [index, place] of others.entries()) {
      // Twelve moves raise the force from about 0.26 at the first to 0.9 at the last.
      await this.send("mouseMoved", place, 0.2 + (0.7 * (index + 1)) / others.length);
    }
    await this.send("mouseReleased", others.at(-1) ?? first, 0);
  }

  private async send(
    type: "mousePressed" | "mouseMoved" | "mouseReleased",
    [x, y]: Place,
    force: number,
  ): Promise<void> {
    const [left, top] = this.corner;
    const buttons = type === "mouseReleased" ? 0 : 1;
    await this.session.send("Input.dispatchMouseEvent", {
      type,
      x: left + x,
      y: top + y,
      button: "left",
      buttons,
      clickCount: 1,
      pointerType: "pen",
      force,
    });
  }
}

/** Places along a straight line, as a hand would leave them. */
export function line([fromX, fromY]: Place, [toX, toY]: Place, steps = 12): Place[] {
  // Both ends are included, so 12 steps give 13 places; from x 200 to 320 they lie 10 apart.
  return Array.from({ length: steps + 1 }, (_, step): Place => {
    const part = step / steps;
    return [fromX + (toX - fromX) * part, fromY + (toY - fromY) * part];
  });
}

/** Whether ink is drawn at a place in view, counted from the page's corner. */
export function hasInk(paper: Locator, [x, y]: Place): Promise<boolean> {
  // The function runs in the browser and cannot see variables out here, so the place is passed in
  // as an argument.
  return paper.evaluate(
    (view, [x, y]) => {
      const corner = view.getBoundingClientRect();
      return [...view.querySelectorAll("canvas")].some((canvas) => {
        const box = canvas.getBoundingClientRect();
        // Canvas pixels may be finer than page pixels: a canvas of 1600 in a box of 800 gives 2,
        // and 100 from its left becomes 200.
        const scale = canvas.width / box.width;
        const left = (corner.left + x - box.left) * scale;
        const top = (corner.top + y - box.top) * scale;
        if (left < 0 || top < 0 || left >= canvas.width || top >= canvas.height) return false;
        const around = canvas.getContext("2d")?.getImageData(left - 2, top - 2, 5, 5).data ?? [];
        // Every fourth byte is a pixel's opacity. One pixel more than half opaque among the 5 by 5
        // around the place is enough, whatever its colour.
        return around.some((value, index) => index % 4 === 3 && value > 128);
      });
    },
    [x, y] as const,
  );
}
