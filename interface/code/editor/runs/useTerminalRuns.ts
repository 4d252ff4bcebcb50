/*
 * Runs a file by handing a command to the terminal, and keeps whether that terminal is open.
 * runFile checks in turn for a language that can run, a path and a command, then saves before it
 * sends anything, because the command reads the file from disk. Where it cannot run, it explains
 * why in the output panel.
 */
import { useRef, useState } from "react";
import { buildRunCommand, shellKindOf, type LanguageRecord } from "../../../shared/editor";
import type { TerminalCommand } from "../../terminal/useTerminal";
import type { RunOutput } from "./useRuns";

interface TerminalRunSubject {
  language: LanguageRecord;
  extension: string;
  fileName: string;
  filePath?: string;
  save(): Promise<boolean>;
}

/** The terminal under an editor, which also runs the files of languages that have a command for it. */
export function useTerminalRuns(read: () => TerminalRunSubject, setOutput: (output: RunOutput) => void) {
  const [isOpen, setIsOpen] = useState(false);
  const [command, setCommand] = useState<TerminalCommand>();
  const commands = useRef(0);

  function toggle(): void {
    setIsOpen(!isOpen);
    // A terminal that is opened later is a new one, and would type the last command again.
    setCommand(undefined);
  }

  async function runFile(): Promise<void> {
    const { language, extension, fileName, filePath, save } = read();
    const { label } = language;
    if (!language.run) {
      // Without a path nothing is saved, and the message leaves out the part about saving.
      const isSaved = filePath !== undefined && (await save());
      const saved = isSaved ? ` Saved ${fileName} — use the terminal below.` : "";
      setOutput({ stdout: `There is no Run for ${label} files.${saved}` });
      return setIsOpen(true);
    }
    if (!filePath) {
      return setOutput({ stdout: `Save ${fileName} to a file first — ${label} runs from disk.` });
    }
    const text = buildRunCommand(extension, filePath, shellKindOf(navigator.platform));
    // Without a command nothing is saved; after a failed save nothing runs, as the disk would
    // still hold the old text.
    if (!text || !(await save())) return;
    setIsOpen(true);
    // The number rises with each run, so the same command sent twice still differs from the one
    // before.
    setCommand({ seq: (commands.current += 1), text });
    setOutput({
      stdout: `Running in the terminal below:\n\n  ${text}\n\nThis uses the ${label} toolchain on your PATH. If the command is not found, install it, then press Run again.`,
      scopeLabel: "terminal",
    });
  }

  return { isOpen, command, toggle, runFile };
}
