import { userInfo } from "node:os";
import { findProgram } from "../system/programs";

/** The user's own shell, else one that every system has. */
export function userShell(): { program: string; values: string[] } {
  if (process.platform === "win32") {
    return { program: findProgram(["pwsh", "powershell"]) ?? "cmd.exe", values: [] };
  }
  const program = process.env.SHELL || userInfo().shell || findProgram(["bash", "sh"]) || "/bin/sh";
  // Windows of a Mac start without the settings that a login shell reads.
  return { program, values: process.platform === "darwin" ? ["-l"] : [] };
}

/** What npm and our own start added for the host, and would mislead the user's programs. */
const OURS = /^(npm_|QUILLMAR_|INIT_CWD$)/;

export function shellEnvironment(): Record<string, string> {
  const own = Object.entries(process.env).filter(
    ([name, value]) => !OURS.test(name) && !(name === "NODE_ENV" && value === "production"),
  );
  return {
    ...(Object.fromEntries(own) as Record<string, string>),
    TERM: "xterm-256color",
    COLORTERM: "truecolor",
    TERM_PROGRAM: "Quillmar",
  };
}
