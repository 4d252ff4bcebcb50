/*
 * Splits a notebook file into parsed fields and objects that stay raw bytes, by walking a
 * `JsonCursor` through the text. Of an object only `id` and `type` are parsed, and the map keeps
 * the file's order. Whatever goes wrong on the way leaves as a `DamagedNotebook`.
 */
import { notebookFaults, objectFault } from "../../bridge/rules/notebookFile";
import { DamagedNotebook } from "./faults";
import { JsonCursor } from "./JsonCursor";

interface NotebookText {
  /** Everything but the objects. */
  fields: Record<string, unknown>;
  /** Each object, by its id, as the text that it is in the file. */
  objects: Map<string, Buffer>;
}

/** Takes a notebook's file apart. */
export function readNotebookText(text: Buffer): NotebookText {
  try {
    return readNotebook(new JsonCursor(text));
  } catch (error) {
    throw error instanceof DamagedNotebook ? error : new DamagedNotebook(notebookFaults.unreadable);
  }
}

function readNotebook(cursor: JsonCursor): NotebookText {
  const fields: Record<string, unknown> = {};
  let objects: Map<string, Buffer> | null = null;
  if (cursor.isAtRecord()) {
    cursor.record((name) => {
      // The name comes as JSON text, quotes included. An `objects` that is not a list lands in the
      // fields, and the file is then refused as foreign.
      if (name === '"objects"' && cursor.isAtList()) objects = readObjects(cursor);
      else fields[JSON.parse(name) as string] = cursor.read();
    });
  } else cursor.pass();
  cursor.end();
  if (!objects) throw new DamagedNotebook(notebookFaults.foreign);
  return { fields, objects };
}

function readObjects(cursor: JsonCursor): Map<string, Buffer> {
  const objects = new Map<string, Buffer>();
  cursor.list(() => {
    const known: { id?: unknown; type?: unknown } = {};
    const text = cursor.passed(() => {
      if (!cursor.isAtRecord()) return cursor.pass();
      cursor.record((name) => {
        if (name === '"id"') known.id = cursor.read();
        else if (name === '"type"') known.type = cursor.read();
        else cursor.pass();
      });
    });
    // Has to run before `set`, which would silently replace the first of two objects with the same
    // id.
    const fault = objectFault(known, objects);
    if (fault) throw new DamagedNotebook(fault);
    objects.set(known.id as string, text);
  });
  return objects;
}
