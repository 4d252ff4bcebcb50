import type { CanvasObject, ChangedObject, NotebookCell } from "../../bridge/notebooks";
import {
  isRecord,
  normalizeFileCells,
  notebookFileVersion,
  untitledNotebook,
} from "../../bridge/rules/notebookFile";
import { UnusableNotebook } from "./faults";
import { readNotebookText } from "./notebookText";

/** What one save changes, on the wire and in the journal. */
export interface Change {
  title?: string;
  projectId?: string;
  /** Left out when removed objects leave, changed ones keep their place and new ones come last. */
  order?: string[];
  /** Without `content` an object keeps what it had, so that moving a picture does not send it again. */
  changed?: ChangedObject[];
  removed?: string[];
  cells?: NotebookCell[];
}

/**
 * The content of one notebook file. Objects are kept as the text that the file holds for them, so that
 * opening and writing it cost little however much ink there is.
 */
export class NotebookPages {
  cells: NotebookCell[];
  private source: Buffer | null = null;

  private constructor(
    /** Everything in the file but objects and sections, fields of newer versions included. */
    private fields: Record<string, unknown>,
    private objects: Map<string, Buffer>,
    cells: unknown,
  ) {
    this.cells = readCells(cells);
  }

  static empty(id: string, title: string, projectId?: string): NotebookPages {
    const fields = { id, ...(projectId ? { projectId } : {}), title: title || untitledNotebook };
    return new NotebookPages(fields, new Map(), []);
  }

  static parse(text: Buffer): NotebookPages {
    const { fields, objects } = readNotebookText(text);
    const { cells, ...others } = fields;
    if (Number.parseInt(String(fields.version), 10) > Number.parseInt(notebookFileVersion, 10)) {
      throw new UnusableNotebook(
        "This notebook was written by a newer version of Quillmar. Update Quillmar to open it.",
      );
    }
    const pages = new NotebookPages(others, objects, cells);
    pages.source = text;
    return pages;
  }

  get id(): string {
    return typeof this.fields.id === "string" ? this.fields.id : "";
  }

  set id(id: string) {
    if (id === this.id) return;
    this.source = null;
    this.fields = { ...this.fields, id };
  }

  get title(): string {
    const { title } = this.fields;
    return typeof title === "string" && title.trim() !== "" ? title : untitledNotebook;
  }

  get projectId(): string | undefined {
    return typeof this.fields.projectId === "string" ? this.fields.projectId : undefined;
  }

  /** The notebook as JSON: the file's own text while nothing has changed. */
  currentText(): Buffer {
    return this.source ?? this.toText();
  }

  /** Whether a change names exactly the objects that it would leave here. */
  fits({ order, changed = [], removed = [] }: Change): boolean {
    if (changed.some(({ id, content }) => content === undefined && !this.objects.has(id))) return false;
    if (!order) return true;
    const next = new Set(this.objects.keys());
    for (const id of removed) next.delete(id);
    for (const { id } of changed) next.add(id);
    return order.length === next.size && order.every((id) => next.delete(id));
  }

  apply({ title, projectId, order, changed = [], removed = [], cells }: Change): void {
    this.source = null;
    if (title !== undefined) this.fields.title = title || untitledNotebook;
    if (projectId) this.fields.projectId = projectId;
    if (cells) this.cells = cells;
    for (const id of removed) this.objects.delete(id);
    for (const object of changed) {
      const known = this.objects.get(object.id);
      if (object.content !== undefined) this.objects.set(object.id, textOf(object));
      else if (known) this.objects.set(object.id, textOf({ ...object, content: objectIn(known).content }));
      // Without either it was moved here, and removed by another program meanwhile.
    }
    if (order && !isSameOrder(order, this.objects)) {
      const named = order.flatMap((id): [string, Buffer][] => {
        const object = this.objects.get(id);
        return object === undefined ? [] : [[id, object]];
      });
      // A file that was changed meanwhile can hold objects that this order does not know.
      const known = new Set(order);
      const rest = [...this.objects].filter(([id]) => !known.has(id));
      this.objects = new Map([...named, ...rest]);
    }
  }

  /** Of two objects that share an id the second gets its own, since readers would refuse the file. */
  replaceObjects(objects: CanvasObject[]): void {
    this.source = null;
    const next = new Map<string, Buffer>();
    for (const object of objects) {
      let { id } = object;
      for (let number = 2; next.has(id); number += 1) id = `${object.id}_${number}`;
      next.set(id, textOf({ ...object, id }));
    }
    this.objects = next;
  }

  /** The file's text, one object a line, which keeps differences between two versions readable. */
  toText(): Buffer {
    const { id, projectId, title, version, updated_at: _updated, ...others } = this.fields;
    const head = {
      id,
      projectId,
      title: title || untitledNotebook,
      version: version ?? notebookFileVersion,
      updated_at: Math.floor(Date.now() / 1000),
    };
    const cells = this.cells.map(
      ({ notebookId: _notebook, ordinal: _place, collapsed: _closed, ...cell }) => cell,
    );
    const tail = { ...(cells.length > 0 ? { cells } : {}), ...others };
    const more = JSON.stringify(tail).slice(1, -1);
    const parts: Buffer[] = [Buffer.from(`${JSON.stringify(head).slice(0, -1)},"objects":[`)];
    for (const object of this.objects.values()) parts.push(parts.length > 1 ? NEXT_LINE : NEW_LINE, object);
    parts.push(Buffer.from(`\n]${more && `,\n${more}`}}\n`));
    return Buffer.concat(parts);
  }
}

const NEW_LINE = Buffer.from("\n");
const NEXT_LINE = Buffer.from(",\n");

function textOf(object: ChangedObject): Buffer {
  return Buffer.from(JSON.stringify(object));
}

function objectIn(text: Buffer): CanvasObject {
  return JSON.parse(text.toString("utf8")) as CanvasObject;
}

function readCells(cells: unknown): NotebookCell[] {
  const known = new Map(
    (Array.isArray(cells) ? (cells as unknown[]) : []).filter(isRecord).map((cell) => [cell.id, cell]),
  );
  return normalizeFileCells(cells).map((cell, index) => ({
    ...known.get(cell.id),
    ...cell,
    ordinal: index + 1,
    collapsed: false,
  }));
}

function isSameOrder(order: string[], objects: Map<string, unknown>): boolean {
  let place = 0;
  for (const id of objects.keys()) if (order[place++] !== id) return false;
  return place === order.length;
}
