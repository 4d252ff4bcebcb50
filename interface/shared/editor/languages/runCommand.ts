import { languageForExtension } from "./registry";

export type ShellKind = "cmd" | "posix";

/** The shell that a terminal on this system has, told from the platform's name. "Darwin" is no Windows. */
export function shellKindOf(platform: string): ShellKind {
  return /^win/i.test(platform) ? "cmd" : "posix";
}

/** The command line that runs a file in a terminal; null for languages that don't run there. */
export function buildRunCommand(extension: string, filePath: string, shell: ShellKind): string | null {
  const { run } = languageForExtension(extension);
  if (!run || run === "python") return null;
  const file = shell === "cmd" ? filePath.replaceAll("/", "\\") : filePath;
  const out = file.replace(/\.[^./\\]*$/, "") + (shell === "cmd" ? ".exe" : "");
  const values: Record<string, string> = { "{file}": quote(file, shell), "{out}": quote(out, shell) };
  return run.command.replace(/\{file\}|\{out\}/g, (name) => values[name] ?? name);
}

function quote(path: string, shell: ShellKind): string {
  if (shell === "cmd") return `"${path.replaceAll('"', "")}"`;
  return `'${path.replaceAll("'", String.raw`'\''`)}'`;
}
