import type { GrammarName } from "./grammars";

/** "hash" for "# %%", "percent" for "%%", "slash" for "// %%". */
export type CellStyle = "hash" | "percent" | "slash";

/** What the workspace knows about the language of a file. */
export interface LanguageRecord {
  label: string;
  /** Absent for plain text. */
  grammar?: GrammarName;
  tabSize: 2 | 4;
  /**
   * "python" runs in the project's Python; the others by a command in a terminal, in which "{file}" and
   * "{out}" stand for the source and for the program made from it.
   */
  run?: "python" | { kind: "script" | "compile"; command: string };
  /** How lines that begin a code cell look; absent for languages without cells. */
  cells?: CellStyle;
}

function script(command: string): LanguageRecord["run"] {
  return { kind: "script", command };
}

function compile(command: string): LanguageRecord["run"] {
  return { kind: "compile", command };
}

const c = { grammar: "cpp", tabSize: 4 } as const;
const gcc = compile("gcc {file} -O2 -lm -o {out} && {out}");
const gpp = compile("g++ {file} -O2 -std=c++17 -o {out} && {out}");
const node = script("node {file}");
const python: LanguageRecord = {
  label: "Python",
  grammar: "python",
  tabSize: 4,
  run: "python",
  cells: "hash",
};
const module_: LanguageRecord = {
  label: "JavaScript",
  grammar: "javascript",
  tabSize: 2,
  run: node,
  cells: "slash",
};
const cpp: LanguageRecord = { label: "C++", ...c, run: gpp, cells: "slash" };
const wolfram: LanguageRecord = {
  label: "Wolfram",
  grammar: "mathematica",
  tabSize: 2,
  run: script("wolframscript -file {file}"),
};
const fortran: LanguageRecord = {
  label: "Fortran",
  grammar: "fortran",
  tabSize: 2,
  run: compile("gfortran {file} -O2 -o {out} && {out}"),
};
const shell: LanguageRecord = {
  label: "Shell",
  grammar: "shell",
  tabSize: 2,
  run: script("bash {file}"),
  cells: "hash",
};
const yaml: LanguageRecord = { label: "YAML", grammar: "yaml", tabSize: 2 };

/** By extension, in lower case and without the dot. */
const LANGUAGES = new Map<string, LanguageRecord>([
  ["py", python],
  ["pyw", python],
  ["js", { label: "JavaScript", grammar: "jsx", tabSize: 2, run: node, cells: "slash" }],
  ["jsx", { label: "JavaScript", grammar: "jsx", tabSize: 2 }],
  ["mjs", module_],
  ["cjs", module_],
  // Without "--yes", npx asks in the terminal before it fetches anything.
  [
    "ts",
    { label: "TypeScript", grammar: "typescript", tabSize: 2, run: script("npx tsx {file}"), cells: "slash" },
  ],
  ["tsx", { label: "TypeScript", grammar: "tsx", tabSize: 2 }],
  ["json", { label: "JSON", grammar: "json", tabSize: 2 }],
  ["md", { label: "Markdown", grammar: "markdown", tabSize: 2 }],
  ["html", { label: "HTML", grammar: "html", tabSize: 2 }],
  ["css", { label: "CSS", grammar: "css", tabSize: 2 }],
  ["c", { label: "C", ...c, run: gcc, cells: "slash" }],
  ["h", { label: "C header", ...c }],
  ["cpp", cpp],
  ["cc", cpp],
  ["cxx", cpp],
  ["hpp", { label: "C++ header", ...c }],
  [
    "rs",
    {
      label: "Rust",
      grammar: "rust",
      tabSize: 4,
      run: compile("rustc {file} -O -o {out} && {out}"),
      cells: "slash",
    },
  ],
  ["java", { label: "Java", grammar: "java", tabSize: 4, run: script("java {file}"), cells: "slash" }],
  ["go", { label: "Go", grammar: "go", tabSize: 4, run: script("go run {file}"), cells: "slash" }],
  ["cs", { label: "C#", grammar: "csharp", tabSize: 4 }],
  ["kt", { label: "Kotlin", grammar: "kotlin", tabSize: 4 }],
  ["scala", { label: "Scala", grammar: "scala", tabSize: 2 }],
  ["swift", { label: "Swift", grammar: "swift", tabSize: 4, run: script("swift {file}"), cells: "slash" }],
  ["jl", { label: "Julia", grammar: "julia", tabSize: 4, run: script("julia {file}"), cells: "hash" }],
  ["r", { label: "R", grammar: "r", tabSize: 2, run: script("Rscript {file}"), cells: "hash" }],
  [
    "m",
    {
      label: "MATLAB / Octave",
      grammar: "octave",
      tabSize: 4,
      run: script("octave --no-gui --quiet {file}"),
      cells: "percent",
    },
  ],
  ["wl", wolfram],
  ["wls", wolfram],
  ["f", fortran],
  ["f90", fortran],
  ["f95", fortran],
  ["lua", { label: "Lua", grammar: "lua", tabSize: 2, run: script("lua {file}") }],
  ["pl", { label: "Perl", grammar: "perl", tabSize: 4, run: script("perl {file}"), cells: "hash" }],
  ["rb", { label: "Ruby", grammar: "ruby", tabSize: 2, run: script("ruby {file}"), cells: "hash" }],
  ["hs", { label: "Haskell", grammar: "haskell", tabSize: 2, run: script("runghc {file}") }],
  ["sh", shell],
  ["bash", shell],
  ["zsh", { ...shell, run: script("zsh {file}") }],
  [
    "ps1",
    {
      label: "PowerShell",
      grammar: "powershell",
      tabSize: 4,
      run: script("powershell -NoProfile -ExecutionPolicy Bypass -File {file}"),
      cells: "hash",
    },
  ],
  ["sql", { label: "SQL", grammar: "sql", tabSize: 2 }],
  ["yaml", yaml],
  ["yml", yaml],
  ["toml", { label: "TOML", grammar: "toml", tabSize: 2 }],
  ["cmake", { label: "CMake", grammar: "cmake", tabSize: 2 }],
  ["dockerfile", { label: "Dockerfile", grammar: "dockerfile", tabSize: 2 }],
  ["txt", { label: "Plain text", tabSize: 2 }],
  ["tex", { label: "LaTeX", grammar: "latex", tabSize: 2 }],
  ["pyi", { label: "Python declarations", grammar: "python", tabSize: 4 }],
]);

const NOT_SCRIPTS = new Set(["md", "txt", "html", "css", "tex", "pyi"]);

/** The extensions of files that count as code. */
export const scriptExtensions: readonly string[] = [...LANGUAGES.keys()].filter(
  (key) => !NOT_SCRIPTS.has(key),
);

/** The key of a file in the table of languages: its extension, or a name that stands for one. */
export function extensionOfPath(path: string): string {
  const name = path.slice(Math.max(path.lastIndexOf("/"), path.lastIndexOf("\\")) + 1).toLowerCase();
  if (name === "dockerfile" || name.startsWith("dockerfile.")) return "dockerfile";
  if (name === "cmakelists.txt") return "cmake";
  const dot = name.lastIndexOf(".");
  return dot > 0 ? name.slice(dot + 1) : "";
}

/** An extension that nobody knows gives plain text. */
export function languageForExtension(extension: string): LanguageRecord {
  return LANGUAGES.get(extension) ?? { label: extension.toUpperCase() || "Plain text", tabSize: 2 };
}
