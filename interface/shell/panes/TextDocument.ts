import { bridge } from "../../shared/bridge/bridge";
import { Saver, type SaveState } from "../../shared/unsaved";

const SAVE_AFTER = 800;

/** A text file that is saved a moment after each change, unless another program has changed it meanwhile. */
export class TextDocument {
  readonly saver: Saver;
  private text = "";
  private onDisk = "";

  constructor(
    private readonly path: string,
    onState: (state: SaveState, error: string) => void,
  ) {
    this.saver = new Saver({ delay: SAVE_AFTER, write: () => this.write(), onState });
  }

  /** The text on the disk, null when there is none to read, or undefined while the user's own is newer. */
  async read(): Promise<string | null | undefined> {
    const found = (await bridge().readFile?.(this.path)) ?? null;
    if (this.saver.isDirty()) return undefined;
    this.text = this.onDisk = found ?? "";
    return found;
  }

  change(text: string): void {
    this.text = text;
    this.saver.changed();
  }

  private async write(): Promise<void> {
    const { text } = this;
    if ((await bridge().readFile?.(this.path)) !== this.onDisk) {
      throw new Error("Another program has changed this file, so nothing was written over it.");
    }
    const answer = await bridge().writeFile?.(this.path, text);
    if (!answer?.success) throw new Error(answer?.error ?? "Files can only be saved in the desktop app.");
    this.onDisk = text;
  }
}
