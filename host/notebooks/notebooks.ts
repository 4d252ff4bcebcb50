/*
 * Answers a page's notebook calls through the one `NotebookStore` that pages of the same home
 * share, and turns failures of the store into answers with `success: false`. Saves and several
 * other calls run inside `answered`, section edits go through `changeCells`, and `notebookLoad`
 * assembles its reply as text. Opening a page fetches or creates the store, and the page's leaving
 * flushes it. The two handwriting calls go to the ink functions and do not touch the store.
 */
import { randomBytes } from "node:crypto";
import path from "node:path";
import type { NotebookCell, NotebooksBridge } from "../../bridge/notebooks";
import { safeFileName } from "../../bridge/rules/fileNames";
import {
  deleteCell,
  insertCell,
  mergeCell,
  renameCell,
  reorderCell,
  type CellChange,
} from "../../bridge/rules/notebookCells";
import { untitledNotebook } from "../../bridge/rules/notebookFile";
import { projectFolders } from "../../bridge/rules/projectLayout";
import type { Family } from "../family";
import { writeNewFile } from "../files/newFile";
import type { Home } from "../home";
import { JsonText } from "../jsonText";
import { reasonOf } from "../sentence";
import { StaleNotebook, UnusableNotebook } from "./faults";
import { inkToSvg, recognizeInk } from "./ink/ink";
import { askHandwritingModel } from "./ink/model";
import { NotebookStore } from "./store";

/**
 * The weak key lets a home that nothing else holds be collected together with its store, even if
 * the store refers back to it.
 */
const stores = new WeakMap<Home, NotebookStore>();

/**
 * Nothing is awaited between `get` and `set`, so two pages that open at once cannot end up with
 * two stores for one home. Recovery is started but not awaited: the caller has the store at once.
 */
function storeOf(home: Home): NotebookStore {
  let store = stores.get(home);
  if (!store) {
    store = new NotebookStore(home);
    stores.set(home, store);
    void store.recover();
  }
  return store;
}

export const notebooksFamily: Family<NotebooksBridge> = {
  open(page) {
    const store = storeOf(page.home);
    page.onLeave(() => store.flush());

    // Hands back the store's answer as it comes, without adding `success: true` as `answered`
    // does.
    async function changeCells<Answer extends CellChange>(
      notebookId: string,
      work: (cells: NotebookCell[]) => Answer,
    ): Promise<Answer | Refusal> {
      try {
        return await store.changeCells(notebookId, work);
      } catch (error) {
        return refusal("The section could not be changed", error);
      }
    }

    return {
      notebookCreate: ({ projectId, projectDir, title }) =>
        answered("The notebook could not be made", async () => {
          // `||` and not `??`, so that an empty `projectDir` also falls back to the page's own
          // project.
          const project = projectDir || page.project?.folder;
          if (!project) throw new UnusableNotebook("Open a project first: notebooks are kept in its folder.");
          const folder = path.join(project, projectFolders.notebooks);
          const wanted = title.trim() || untitledNotebook;
          const name = `${safeFileName(wanted, untitledNotebook)}.rnb`;
          const write = async (filePath: string) => {
            // The title stays as it was typed only if the file got the name first asked for.
            // Otherwise it follows the file: a path ending in `Plan 2.rnb` is shown as `Plan 2`.
            const isFirst = path.basename(filePath) === name;
            const shownTitle = isFirst ? wanted : path.basename(filePath, ".rnb");
            // Drawn inside `write`, so that each call of it has an id of its own.
            const notebookId = `nb_${randomBytes(8).toString("hex")}`;
            await store.saveWhole(filePath, notebookId, { title: shownTitle, projectId, objects: [] });
            return { notebookId, filePath, title: shownTitle };
          };
          return writeNewFile(folder, name, write, project);
        }),

      async notebookLoad({ filePath }) {
        try {
          const { pages, revision } = await store.load(filePath);
          // The notebook's bytes are set between two pieces of JSON instead of being parsed and
          // written again, which matters with much ink. `currentText` therefore has to be a
          // complete JSON value; at revision 7 the reply ends in `,"revision":7}`.
          return new JsonText('{"success":true,"data":', pages.currentText(), `,"revision":${revision}}`);
        } catch (error) {
          return refusal("This notebook could not be opened", error);
        }
      },

      notebookSave: ({ notebookId, filePath, title, objects, projectId, baseRevision }) =>
        answered("The notebook could not be saved", () =>
          store.saveWhole(filePath, notebookId, { title, projectId, objects, base: baseRevision }),
        ),

      // Whatever the request holds besides the three named fields travels on as the change itself.
      notebookSaveDelta: ({ notebookId, filePath, baseRevision, ...change }) =>
        answered("The notebook could not be saved", () =>
          store.saveChange(filePath, notebookId, baseRevision, change),
        ),

      // The store's answer is spread last, so a field of the same name there replaces one of these
      // fixed values.
      notebookCellsList: ({ notebookId }) =>
        answered("The sections could not be read", async () => ({
          connected: false,
          splitDepth: "subsection",
          backfilled: 0,
          ...(await store.cells(notebookId)),
        })),

      // The id is made here and returned as `cellId`, so that the page learns which of the cells
      // is the new one.
      notebookCellsInsert: ({ notebookId, afterCellId, title, level }) => {
        const cellId = `cell_${randomBytes(6).toString("hex")}`;
        return changeCells(notebookId, (cells) => ({
          ...insertCell(cells, { id: cellId, title, level, notebookId }, afterCellId),
          cellId,
        }));
      },
      notebookCellsMerge: ({ notebookId, cellId }) =>
        changeCells(notebookId, (cells) => mergeCell(cells, cellId)),
      notebookCellsDelete: ({ notebookId, cellId }) =>
        changeCells(notebookId, (cells) => ({ ...deleteCell(cells, cellId), cellId, removedLines: 0 })),
      notebookCellsRename: ({ notebookId, cellId, title }) =>
        changeCells(notebookId, (cells) => renameCell(cells, cellId, title)),
      notebookCellsReorder: ({ notebookId, cellId, beforeCellId }) =>
        changeCells(notebookId, (cells) => reorderCell(cells, cellId, beforeCellId)),
      notebookCellsCollapse: ({ notebookId, cellId, collapsed }) =>
        answered("The section could not be changed", async () => {
          // Thrown as `UnusableNotebook`, so that `refusal` shows this sentence without a prefix.
          if (!(await store.collapse(notebookId, cellId, collapsed))) {
            throw new UnusableNotebook("That cell is no longer there.");
          }
          return {};
        }),

      notebookRecognizeInk: (request) => recognizeInk(page, askHandwritingModel(page), request),
      notebookInkToSvg: (request) => inkToSvg(page, askHandwritingModel(page), request),
    };
  },
};

type Refusal = { success: false; error: string; stale?: boolean };

/**
 * `work` is called inside the try, so an error thrown before its first `await` becomes a refusal
 * just like a later rejection.
 */
async function answered<Fields extends object>(
  what: string,
  work: () => Promise<Fields>,
): Promise<({ success: true } & Fields) | Refusal> {
  try {
    return { success: true, ...(await work()) };
  } catch (error) {
    return refusal(what, error);
  }
}

/**
 * The message of an `UnusableNotebook` is shown alone; other errors get `what` in front, as in
 * `The notebook could not be saved: …`. `stale` is present only for a `StaleNotebook`, which lets
 * the page tell an outdated revision from other failures.
 */
function refusal(what: string, error: unknown): Refusal {
  return {
    success: false,
    error: error instanceof UnusableNotebook ? error.message : `${what}: ${reasonOf(error)}`,
    ...(error instanceof StaleNotebook ? { stale: true } : {}),
  };
}
