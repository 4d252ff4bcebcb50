import { stat } from "node:fs/promises";

/**
 * Files that a model did not take, as they were then. They stay in the conversation, where they would spoil
 * every later question too.
 */
export class RefusedFiles {
  private readonly known = new Set<string>();

  async add(model: string, paths: readonly string[]): Promise<void> {
    for (const path of paths) this.known.add(await nameOf(model, path));
  }

  async has(model: string, path: string): Promise<boolean> {
    return this.known.has(await nameOf(model, path));
  }
}

async function nameOf(model: string, path: string): Promise<string> {
  const about = await stat(path).catch(() => null);
  return [model, path, about?.size, about?.mtimeMs].join("\n");
}
