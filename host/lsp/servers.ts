import { createRequire } from "node:module";
import path from "node:path";
import type { LspLanguage } from "../../bridge/lsp";
import type { Home } from "../home";
import { run } from "../processes";
import { environmentsOf } from "../python";
import { findProgram } from "../system/programs";

/** How to start a language's server. */
export interface ServerCommand {
  name: string;
  program: string;
  values: string[];
  env?: NodeJS.ProcessEnv;
}

interface InstalledServer {
  label: string;
  name: string;
  program: string;
  values: string[];
  /** Arguments that make the program fail when the server is not installed in it. */
  probe?: string[];
  install: string;
}

const INSTALLED: Record<Exclude<LspLanguage, "python">, InstalledServer> = {
  cpp: {
    label: "C/C++",
    name: "clangd",
    program: "clangd",
    // The index would be written into the project.
    values: ["--background-index=false", "--log=error"],
    install: "apt install clangd",
  },
  rust: {
    label: "Rust",
    name: "rust-analyzer",
    program: "rust-analyzer",
    values: [],
    // The toolchain puts a program of this name on the path that only tells how to install it.
    probe: ["--version"],
    install: "rustup component add rust-analyzer",
  },
  julia: {
    label: "Julia",
    name: "LanguageServer.jl",
    program: "julia",
    values: ["--startup-file=no", "--history-file=no", "-e", "using LanguageServer; runserver()"],
    probe: ["--startup-file=no", "-e", 'exit(isnothing(Base.find_package("LanguageServer")))'],
    install: `julia -e 'import Pkg; Pkg.add("LanguageServer")'`,
  },
  r: {
    label: "R",
    name: "languageserver",
    program: "R",
    values: ["--no-echo", "-e", "languageserver::run()"],
    probe: ["--no-echo", "-e", "quit(status = !requireNamespace('languageserver', quietly = TRUE))"],
    install: `R -e 'install.packages("languageserver")'`,
  },
};

/** The command that starts the server, or a sentence that says how to get it. */
export async function findServer(
  language: LspLanguage,
  projectId: string,
  home: Home,
): Promise<ServerCommand | string> {
  if (language === "python") return pythonServer(projectId, home);
  const { label, name, program, values, probe, install } = INSTALLED[language];
  const found = findProgram([program]);
  if (!found || (probe && (await run(found, probe, { timeout: 60_000 })).code !== 0)) {
    return `${label}: no language server. To get one: ${install}`;
  }
  return { name, program: found, values };
}

/** It finds the project's packages through the Python that is first on its path. */
async function pythonServer(projectId: string, home: Home): Promise<ServerCommand> {
  const python = await environmentsOf(home).program(projectId);
  const folders = [python && path.dirname(python.program), process.env.PATH];
  return {
    name: "pyright",
    program: process.execPath,
    values: [createRequire(import.meta.url).resolve("pyright/langserver.index.js"), "--stdio"],
    env: { ...process.env, PATH: folders.filter(Boolean).join(path.delimiter) },
  };
}
